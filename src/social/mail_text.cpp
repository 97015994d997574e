/*
 * Turns the packed text of a mail into a title, a content, a date, rewards and a banner. Read
 * splits the text into fields, takes the rewards from the second, and lets the number in the first
 * decide how the others are worded. The pieces are only views into the mail's text, so the mail
 * must stay unchanged while it is read.
 */
#include "social/mail_text.h"

#include <charconv>
#include <ctime>

#include "contracts/common.pb.h"
#include "contracts/role_social.pb.h"
#include "core/fit_text.h"
#include "core/localization.h"
#include "core/small_widgets.h"
#include "core/xlua_mgr.h"
#include "engine/log.h"
#include "engine/text.h"
#include "lobby/people.h"
#include "lobby/view_parts.h"

namespace cr {
namespace {

// These numbers come with the mail as its first field, so they must not be shifted; the gap before
// 11 is meant to stay.
enum eKind {
    eGold = 1,
    eLevel,
    eInvited,
    eLetter,
    eTournament,
    eRecall,
    eSeason,
    eGoals,
    eGems = 11,
    eTournamentExtra,
    eQuizExtra
};
constexpr size_t kLongestName = 24, kLongestTitle = 80;

/// Parts that are not there read as empty.
class Parts {
public:
    // There is one part more than there are separators, so even an empty text gives one, empty
    // part.
    Parts(std::string_view text, std::string_view between) {
        for (size_t at; (at = text.find(between)) != text.npos; text.remove_prefix(at + between.size()))
            mParts.push_back(text.substr(0, at));
        mParts.push_back(text);
    }
    size_t Count() const { return mParts.size(); }
    std::string_view operator[](size_t i) const { return i < mParts.size() ? mParts[i] : std::string_view(); }
    std::string Text(size_t i) const { return std::string((*this)[i]); }
    // Gives 0 for a part that is missing, has no digits at its start or is too large; "12x" reads
    // as 12.
    int64_t Number(size_t i) const {
        int64_t n = 0;
        const std::string_view part = (*this)[i];
        std::from_chars(part.data(), part.data() + part.size(), n);
        return n;
    }

private:
    std::vector<std::string_view> mParts;
};

/// Seconds, whatever the server counts in.
std::string GetDate(int64_t times) {
    constexpr size_t kDigits = 10;
    if (times <= 0) return "";
    // The first ten digits are the seconds: 1700000000000 in milliseconds becomes 1700000000. The
    // day is then that of the device's own time zone.
    const std::time_t seconds = std::atoll(std::to_string(times).substr(0, kDigits).c_str());
    std::tm day{};
    localtime_r(&seconds, &day);
    char text[16];
    std::strftime(text, sizeof text, "%d/%m/%Y", &day);
    return text;
}

std::string Cut(const std::string& text) {
    constexpr size_t kMost = 90;
    const std::string begin = Text::Begin(text, kMost);
    return Text::GetCuts(begin).size() > kMost ? begin + "..." : text;
}

}  // namespace

MailText MailText::Read(const gin::role::CollcetMsg& mail, bool whole) {
    auto say = [](const char* key, const auto&... a) { return Localization::Format(key, a...); };
    // For example "1#*500##0##20##1#*ann" is kind 1 with 500 gold and 20 gems, and "ann" is the
    // role of the sender.
    const Parts fields(mail.annexs().fomattext(), "#*");
    const Parts rewards(fields[1], "##"), more(fields[2], "##");
    MailText m;
    m.title = say("EMAIL_OTHER");
    m.banner = "mail_banner1";
    m.date = GetDate(mail.annexs().times());
    // Pairs of an amount and its kind. An amount of "0" ends the list, a last amount without a
    // kind is left out, and of two pairs with the same kind the later one counts.
    for (size_t i = 0; i + 1 < rewards.Count() && rewards[i] != "0"; i += 2) {
        const int64_t amount = rewards.Number(i);
        if (rewards[i + 1] == "0") m.gold = amount;
        if (rewards[i + 1] == "1") m.gems = amount;
        if (rewards[i + 1] == "8") m.points = amount;
    }
    // Also fills in the sender, so only the kinds that call it have one. Someone who is not found
    // gets a general word, and the sender stays unset.
    auto getSender = [&] {
        const auto info = People::Get().GetFriendItemData(fields[2]);
        if (!info) return say("EMAIL_SOMEBODY");
        m.sender = info->role();
        return PlayerName(info->headinfo().name(), kLongestName);
    };
    // The first amount, whatever its kind.
    const std::string amount = Amount(rewards.Number(0));

    // A kind that is missing or not known keeps the general title and banner set above and has no
    // content.
    switch (fields.Number(0)) {
        case eGold:
            m.title = say("EMAIL_grab_1");
            m.content = say("EMAIL_grab_2", getSender(), amount);
            break;
        case eGems:
            m.title = say("EMAIL_SEND_GIFT_TITLE_1");
            m.content = say("EMAIL_SEND_GIFT_CONTENT_1", getSender());
            break;
        case eLevel: {
            const int level = static_cast<int>(fields.Number(2));
            m.banner = "mail_banner0";
            m.title = say("EMAIL_level_1", level);
            m.content = say("EMAIL_level_2", level, Amount(singleValue::GetInt("BASIC_GOLD_LEVEL_UP")),
                            Amount(XLuaMgr::Instance()->lvup_reward.GetInt(level, "gold_arg")));
            break;
        }
        case eInvited: {
            const std::string name = PlayerName(more[1], kLongestName);
            const bool isHost = more[0] == "1";
            m.banner = "mail_banner3";
            m.title = say(isHost ? "EMAIL_INVITE_TITLE_2" : "EMAIL_INVITE_TITLE_1");
            m.content = isHost ? say("EMAIL_INVITE_CONTENT_2", name, Amount(more.Number(2)), Amount(more.Number(3)))
                               : say("EMAIL_INVITE_CONTENT_1", name, Amount(more.Number(2)));
            break;
        }
        case eLetter:
            m.title = OneLine(more[0], kLongestTitle);
            // In the list a letter shows only its beginning; opened, it is whole.
            m.content = whole ? more.Text(1) : Cut(more.Text(1));
            break;
        case eTournament:
            m.banner = "mail_banner2";
            m.title = say("EMAIL_PRIX_1");
            // The highest part used below is 5, so six are needed; with fewer the mail keeps its
            // title but has no content.
            if (more.Count() < 6) {
                LogError("邮件消息字符串不合法");
                break;
            }
            // With 10 in part 4 and 3 in part 5, the text is given 3 and 7.
            m.content = say("EMAIL_PRIX_2", more[2], more.Number(5), more.Number(4) - more.Number(5),
                            Amount(more.Number(3)), more[0]);
            break;
        case eRecall:
            m.banner = "mail_banner2";
            m.title = say("EMAIL_OLD_PLAY_1");
            if (whole || (more.Count() == 2 && more.Number(0) >= 1 && more.Number(0) <= 4))
                m.content = say("EMAIL_OLD_PLAY_2", amount);
            break;
        case eSeason:
            m.banner = "mail_banner5";
            m.title = say("EMAIL_SEASON_1");
            m.content = say("EMAIL_SEASON_2", fields[3]);
            break;
        case eGoals:
            m.banner = "mail_banner2";
            m.title = say("EMAIL_CG_entry_16");
            m.content =
                say("EMAIL_CG_entry_17", fields[2], fields[3], say(fields[4] == "0" ? "WG_CONTENT_12" : "JS_UI_10"));
            break;
        case eTournamentExtra:
            m.banner = "mail_banner2";
            m.title = say("EMAIL_TOURNAMENT_REWARD_TITLE_1");
            m.content = say("EMAIL_TOURNAMENT_REWARD_CONTENT_1", more[1]);
            break;
        case eQuizExtra:
            m.banner = "mail_banner2";
            m.title = say("EMAIL_WINNINGCLUB_REWARD_TITLE_1");
            m.content = say("EMAIL_WINNINGCLUB_REWARD_CONTENT_1", more[1]);
            break;
        default:
            break;
    }
    // Comes last, when each kind has written its texts, so that the invisible marks are neither
    // cut off nor counted as letters.
    if (Mirrored::IsRightToLeft())  // also where a name or a letter begins otherwise
        for (auto* text : {&m.title, &m.content})
            // A letter keeps its own direction inside: else its full stops stand before it.
            *text = fields.Number(0) == eLetter ? "\u200F\u2068" + *text + "\u2069" : "\u200F" + *text;
    return m;
}

}  // namespace cr
