/*
 * Keeps friendships, requests for them, daily gifts and the ignored, and tells friends who comes
 * and goes. A friendship is a pair of bonds, one stored under each player, but regulars keep none,
 * so such a friendship is known from the player's side alone. Methods that change a bond load the
 * player's whole list, change this copy and store it again. Requests wait in memory until they are
 * answered or one of the two leaves, while bonds are kept. What regulars do in return happens
 * later, by timers, so the friendship is looked up again then.
 */
#include <algorithm>
#include <set>
#include <tuple>

#include "contracts/role_compete.pb.h"
#include "contracts/role_lobby.pb.h"
#include "contracts/role_social.pb.h"
#include "standin/lobby_service.h"
#include "standin/mailbox.h"
#include "standin/seasons.h"

namespace cr::standin {

/// One friend of a player, and the days (since 1970) of the last gifts; taken: of the one that was opened last. Gold
/// goes by mail.
struct Bond {
    std::string role;
    // 0 stands for never. When got is greater than taken, a gift waits to be opened; opening makes
    // them equal, and a gift on a later day makes got greater again.
    int given = 0, got = 0, taken = 0, mailed = 0;
    // A field that a stored bond lacks gets its default, so bonds stay readable when a field is
    // added.
    NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Bond, role, given, got, taken, mailed)
};

namespace {

using enum eMsgId;

/// Who is whose friend, who can be called to a table, gifts between friends, and who is ignored. Regulars are friendly:
/// newcomers know some of them from the start, and the others agree when asked.
class Friends : public LobbyService {
    using Bonds = std::vector<Bond>;

public:
    explicit Friends(LobbyServer& lobby) : LobbyService(lobby) {
        using gin::common::FriendRequest;
        On<gin::role::GetRoleInfo, gin::role::RetRoleInfo>(
            CMD_C2S_ROLE_GET_ROLE_INFO, CMD_S2C_ROLE_RET_ROLE_INFO, [this](auto&, auto& request, auto& answer) {
                // The company is asked here, since it finds regulars as well as players.
                const auto player = mLobby.GetCompany().Find(request.role());
                if (!player) return eNotAllowed;
                auto& info = *answer.mutable_baseinfo();
                info.set_role(player->roleid());
                *info.mutable_headinfo() = player->headinfo();
                info.set_hig_win(player->winmax());
                info.set_win(player->win());
                info.set_lost(player->lost());
                info.set_exp(static_cast<int32_t>(player->exp()));
                info.set_gold(player->gold());
                info.set_gems(player->gem());
                info.set_area(player->area());
                info.set_room_time(player->room_time());
                return eDone;
            });
        On<FriendRequest>(CMD_C2S_ROLE_GET_RECEIVE_FRIEND_REQUESTS,
                          [this](auto& role, auto& ask) { Ask(role, ask.fid()); });
        On<FriendRequest>(CMD_C2S_ROLE_GET_AGREE_ADD_FRIEND, [this](auto& role, auto& ask) {
            // The erase tells whether this request was still waiting. A second answer, or an
            // answer to something never asked, makes no friendship.
            if (mAsked.erase({ask.fid(), role})) Join(ask.fid(), role);
        });
        On<FriendRequest>(CMD_C2S_ROLE_GET_DEL_QUERY_FRIEND, [this](auto& role, auto& ask) {
            // The pair is stored as asker and asked, so the one who answers stands second. The
            // news goes to the asker and shows who declined.
            if (!mAsked.erase({ask.fid(), role})) return;
            gin::role::RetDelQueryFriend news;
            *news.mutable_name() = MakeFriend(role, {});
            news.set_success(true);
            mLobby.Send(ask.fid(), CMD_S2C_ROLE_RET_DEL_QUERY_FRIEND, news);
        });
        On<FriendRequest, gin::common::FriendRequestStatus>(
            CMD_C2S_ROLE_GET_FRIEND_STATUS, CMD_S2C_ROLE_RET_FRIEND_STATUS,
            [this](auto& role, auto& ask, auto& answer) { answer.set_success(IsFriend(role, ask.fid())); });
        // Here 0 means done and 1 refused, while the status above is true for a friend. The gift
        // answers below count like this one.
        On<FriendRequest, gin::common::FriendRequestStatus>(
            CMD_C2S_ROLE_DELETE_FRIEND_REQ, CMD_S2C_ROLE_DELETE_FRIEND_RETURN,
            [this](auto& role, auto& ask, auto& answer) { answer.set_success(Part(role, ask.fid()) ? 0 : 1); });
        On<gin::role::GetFriendRanking, gin::role::RetFriendRanking>(
            CMD_C2S_ROLE_GET_FRIEND_RANKING, CMD_S2C_ROLE_RET_FRIEND_RANKING,
            [this](auto& role, auto&, auto& answer) { Rank(role, answer); });
        On<gin::role::SendFriendGiftReq, gin::role::SendFriendGiftRes>(
            CMD_C2S_ROLE_SEND_FRIEND_GIFT, CMD_S2C_ROLE_SEND_FRIEND_GIFT, [this](auto& role, auto& ask, auto& answer) {
                const bool isGiven = ask.gifttype() == kBlessing ? Give(role, ask.frole())
                                     : ask.gifttype() == kGems   ? MailGems(role, ask.frole(), ask.gemlev())
                                                                 : MailGold(role, ask.frole());
                answer.set_success(isGiven ? 0 : 1);
                answer.set_frole(ask.frole());
                // Read after the gift was handled, so that a blessing given just now is already in
                // it.
                answer.set_blessstate(GetState(role, ask.frole()));
            });
        On<gin::role::CollectBlessGiftReq, gin::role::CollectBlessGiftRes>(
            CMD_C2S_ROLE_COLLECT_BLESS_GIFT, CMD_S2C_ROLE_COLLECT_BLESS_GIFT,
            [this](auto& role, auto& ask, auto& answer) { Take(role, ask.frole(), answer); });
        On<gin::role::PrivateGamePlayerReq, gin::role::PrivateGamePlayerResp>(
            CMD_C2S_ROLE_PRIVATE_GAME_PLAYER, CMD_S2C_ROLE_PRIVATE_GAME_PLAYER,
            [this](auto& role, auto&, auto& answer) {
                TellList(role);  // friends have sat down and left since
                for (auto& other : mLobby.GetCompany().GetOthers(role)) {
                    // Those who can be called are here and don't sit at a table.
                    if (!mLobby.GetCompany().IsHere(other.roleid()) || mLobby.GetTables().FindPlace(other.roleid()))
                        continue;
                    auto& info = *answer.add_list()->mutable_baseinfo();
                    info.set_role(other.roleid());
                    *info.mutable_headinfo() = other.headinfo();
                    info.set_exp(static_cast<int32_t>(other.exp()));
                    info.set_gold(other.gold());
                }
            });
        On<gin::role::GetBlackList, gin::role::BlackLists>(
            CMD_C2S_ROLE_BLACKDETAIL_INFO, CMD_S2C_ROLE_BLACKDETAIL_INFO, [this](auto& role, auto&, auto& answer) {
                // An ignored player who can't be found any more is left out of the answer but
                // stays in the stored list.
                for (auto& id : GetIgnored(role))
                    if (const auto player = mLobby.GetCompany().Find(id)) {
                        auto& item = *answer.add_players();
                        item.set_role(id);
                        *item.mutable_headinfo() = player->headinfo();
                        item.mutable_headinfo()->set_gold(player->gold());
                        item.mutable_headinfo()->set_level(GetLevel(player->exp()));
                    }
            });
        On<gin::role::AddBlackList, gin::role::ResultBlackList>(
            CMD_C2S_ROLE_BLACKLIST_ADD, CMD_S2C_ROLE_BLACKLIST_RESULT,
            [this](auto& role, auto& ask, auto& answer) { Ignore(role, ask.role(), true, answer); });
        On<gin::role::RemoveBlackList, gin::role::ResultBlackList>(
            CMD_C2S_ROLE_BLACKLIST_REMOVE, CMD_S2C_ROLE_BLACKLIST_RESULT,
            [this](auto& role, auto& ask, auto& answer) { Ignore(role, ask.role(), false, answer); });
        Wander();
    }

    void Welcome(const std::string& role) override {
        constexpr size_t kFirstFriends = 5;
        // Whether they have met is kept apart from the bonds, because an empty list of friends may
        // also mean that the player has parted from all of them. Those five must not come back
        // then.
        if (mMet.Get(role).empty()) {
            const auto& regulars = mLobby.GetCompany().GetRegulars();
            Bonds bonds;
            // There must be at least five regulars. The first two begin with a gift that came
            // today and was not opened, so newcomers are told of a gift at once.
            for (size_t i = 0; i < kFirstFriends; ++i)
                bonds.push_back({.role = regulars[i].roleid(), .got = i < 2 ? Today() : 0});
            mBonds.Set(role, bonds);
            mMet.Set(role, "yes");
        }
        TellList(role);
        if (std::ranges::any_of(mBonds.Get(role), [](const Bond& bond) { return bond.got > bond.taken; }))
            TellGift(role);
        // News about regulars is sent to the players in this set, as regulars have no list of
        // friends to go by.
        mHere.insert(role);
        TellFriends(role, true);
    }
    void Farewell(const std::string& role) override {
        // Requests from and to this player end here, so an answer that comes later finds nothing
        // to agree to.
        std::erase_if(mAsked, [&](auto& ask) { return ask.first == role || ask.second == role; });
        mPatience.erase(role);
        mHere.erase(role);
        TellFriends(role, false);
    }

private:
    // The result points into the given list and is valid as long as that list isn't changed in
    // size. To keep a change made through it, the caller must store the list. It is null when
    // there is no such friend.
    static Bond* Find(Bonds& bonds, const std::string& role) {
        const auto b = std::ranges::find(bonds, role, &Bond::role);
        return b == bonds.end() ? nullptr : &*b;
    }
    // Looks into the list of the first player alone. With a regular, the player must come first,
    // since a regular has no list and the answer would be no.
    bool IsFriend(const std::string& role, const std::string& other) const {
        Bonds bonds = mBonds.Get(role);
        return Find(bonds, other);
    }
    // Whole days since 1970, so what can be done once a day can be done again from midnight UTC.
    int Today() const { return static_cast<int>(mLobby.GetHost().GetDate() / 86'400); }
    /// A gift waits, also past midnight, until one has sent something back.
    gin::role::BlessState GetState(const Bond& b) const {
        // Say today is 20000. With got 19999 and taken 0 the state is ReceiveBless, and EachBless
        // once given is 20000. Opening sets taken to 19999, which isn't today, so SendBless
        // follows. Had the gift come today, it would be CollectBless.
        const int today = Today();
        if (b.got > b.taken) return b.given == today ? gin::role::EachBless : gin::role::ReceiveBless;
        if (b.taken == today) return gin::role::CollectBless;
        return b.given == today ? gin::role::SendBless : gin::role::DefaultBless;
    }
    gin::role::BlessState GetState(const std::string& role, const std::string& other) const {
        Bonds bonds = mBonds.Get(role);
        const Bond* bond = Find(bonds, other);
        return bond ? GetState(*bond) : gin::role::DefaultBless;
    }
    gin::role::FriendList MakeFriend(const std::string& role, const Bond& bond) const {
        gin::role::FriendList f;
        f.set_role(role);
        // 0 means here and 1 means away.
        f.set_isonline(mLobby.GetCompany().IsHere(role) ? 0 : 1);
        // This is seen from the owner of the bond. Callers without one pass an empty bond, which
        // gives DefaultBless.
        f.set_blessstate(GetState(bond));
        if (const auto info = mLobby.GetCompany().Find(role)) {
            *f.mutable_headinfo() = info->headinfo();
            f.set_exp(static_cast<int32_t>(info->exp()));
            f.set_gold(info->gold());
        }
        // The number stays unset for who sits at no table.
        if (const auto place = mLobby.GetTables().FindPlace(role)) f.set_roomnum(static_cast<int32_t>(place->id));
        return f;
    }

    void TellList(const std::string& role) {
        gin::role::RetFriendList friends;
        for (auto& bond : mBonds.Get(role)) *friends.add_data() = MakeFriend(bond.role, bond);
        mLobby.Send(role, CMD_S2C_ROLE_RET_FRIEND_LIST, friends);
    }

    // --- Friendship

    void Ask(const std::string& role, const std::string& other) {
        // The cheap refusals come first and are silent: oneself, a friend, or somebody unknown.
        // Patience is asked only about requests that get past them.
        if (role == other || IsFriend(role, other) || !mLobby.GetCompany().Find(other)) return;
        if (!mPatience[role].Allows(mLobby.GetHost().Now())) return;
        if (Company::IsRegular(other)) {
            // The names are copied, as the timer runs after this call has returned. Two such
            // timers may be pending for the same pair; Join does nothing for the second.
            mLobby.GetHost().After(2, [this, role, other] { Join(role, other); });
            return;
        }
        const auto ignored = GetIgnored(other);
        // The asker isn't told that the other ignores them.
        if (std::ranges::count(ignored, role)) return;
        mAsked.insert({role, other});  // again: the first may have come while another was answered
        gin::role::PushAddFriendQuery ask;
        ask.set_role(role);
        *ask.mutable_headinfo() = mLobby.GetPlayers().Find(role)->headinfo();
        mLobby.Send(other, CMD_S2C_ROLE_RET_RSP_FRIEND_REQUEST_STATUS, ask);
    }
    // Adds one side of a friendship. A bond that exists already keeps its days, so gifts can't be
    // had twice by adding a friend again.
    void Add(const std::string& role, const std::string& other) {
        if (Company::IsRegular(role)) return;
        Bonds bonds = mBonds.Get(role);
        if (!Find(bonds, other)) bonds.push_back({.role = other});
        mBonds.Set(role, bonds);
    }
    // The asker is always a player and not a regular, so looking at the asker's side is enough.
    // Both sides are stored before the messages go out, and each gets the data of the other.
    void Join(const std::string& asker, const std::string& other) {
        if (IsFriend(asker, other)) return;
        Add(asker, other);
        Add(other, asker);
        gin::role::RetFriendForAmInfo toAsker;  // who has waited for it
        gin::role::RetAgreAddFriend toOther;
        *toAsker.mutable_info() = MakeFriend(other, {});
        *toOther.mutable_info() = MakeFriend(asker, {});
        mLobby.Send(asker, CMD_S2C_ROLE_RET_FRIEND_FOR_AM_INFO, toAsker);
        mLobby.Send(other, CMD_S2C_ROLE_RET_AGREE_ADD_FRIEND, toOther);
    }
    bool Part(const std::string& role, const std::string& other) {
        if (!IsFriend(role, other)) return false;
        // Goes through both directions, so that neither keeps a bond to the other. The gift days
        // go with the bonds.
        for (auto [one, two] : {std::pair(role, other), {other, role}}) {
            Bonds bonds = mBonds.Get(one);
            std::erase_if(bonds, [&, gone = two](auto& b) { return b.role == gone; });
            mBonds.Set(one, bonds);
            gin::role::RetDelFriend news;
            *news.mutable_info() = MakeFriend(two, {});
            mLobby.Send(one, CMD_S2C_ROLE_DEL_FRIEND, news);
        }
        return true;
    }
    void Rank(const std::string& role, gin::role::RetFriendRanking& answer) const {
        const auto bonds = mBonds.Get(role);
        if (bonds.empty()) return;
        // The player is put in first and the sort is stable, so they stand before friends with the
        // same gold. Without friends the answer stays empty.
        std::vector<gin::role::FriendList> all{MakeFriend(role, {})};
        for (auto& bond : bonds) all.push_back(MakeFriend(bond.role, bond));
        std::ranges::stable_sort(all, std::greater(), &gin::role::FriendList::gold);
        for (auto& info : all) *answer.add_data() = info;
    }
    // A player's own list says whom to tell. For a regular it is the other way round: whoever is
    // here and has them as a friend is told.
    void TellFriends(const std::string& role, bool isHere) {
        gin::role::RetFriendOnLine news;
        news.set_role(role);
        news.set_success(isHere);
        if (Company::IsRegular(role)) {  // who keeps no list
            for (auto& other : mHere)
                if (IsFriend(other, role)) mLobby.Send(other, CMD_S2C_ROLE_RET_FRIEND_ONLINE, news);
        } else {
            for (auto& bond : mBonds.Get(role)) mLobby.Send(bond.role, CMD_S2C_ROLE_RET_FRIEND_ONLINE, news);
        }
    }
    /// The regulars have a life outside: now and then one comes back, and another goes.
    void Wander() {
        mLobby.GetHost().After(80, [this] {
            Company& company = mLobby.GetCompany();
            // Must be read before SetAway puts another in this place.
            const std::string back = company.GetAway();
            // The counter goes round the regulars in order, and the remainder brings it back to
            // the first after the last.
            const std::string& next = company.GetRegulars()[mWandered++ % company.GetRegulars().size()].roleid();
            // A regular who sits at a table isn't sent away. Then nobody is away until the next
            // time, and only the return is told.
            company.SetAway(mLobby.GetTables().FindPlace(next) ? "" : next);
            if (!back.empty()) TellFriends(back, true);
            if (!company.GetAway().empty()) TellFriends(next, false);
            Wander();
        });
    }

    // --- Gifts, one a day

    void TellGift(const std::string& role) {
        gin::role::BlessGiftNotify news;
        news.set_hasblessgift(true);
        mLobby.Send(role, CMD_S2C_ROLE_BLESS_GIFT_NOTIFY, news);
    }
    void Receive(const std::string& role, const std::string& from) {
        Bonds bonds = mBonds.Get(role);
        Bond* bond = Find(bonds, from);
        // The two may have parted before a regular's gift arrives, and then nothing is stored. A
        // second gift from the same friend on one day changes nothing either.
        if (!bond || bond->got == Today()) return;
        bond->got = Today();
        mBonds.Set(role, bonds);
        TellGift(role);
    }
    bool Give(const std::string& role, const std::string& other) {
        Bonds bonds = mBonds.Get(role);
        Bond* bond = Find(bonds, other);
        if (!bond || bond->given == Today()) return false;
        bond->given = Today();
        mBonds.Set(role, bonds);
        // Because given is today's date by now, the gift that a regular returns can be opened as
        // soon as it arrives.
        if (Company::IsRegular(other))
            mLobby.GetHost().After(4, [this, role, other] { Receive(role, other); });  // polite people
        else
            Receive(other, role);
        return true;
    }
    /// Polite people send it back here, too.
    bool MailGold(const std::string& role, const std::string& other) {
        constexpr int kGold = 500;  // as the clients announce it
        Bonds bonds = mBonds.Get(role);
        Bond* bond = Find(bonds, other);
        // The sender isn't charged for this gold, so one letter a day to each friend is what
        // limits it. The day is stored before the letter goes out.
        if (!bond || bond->mailed == Today()) return false;
        bond->mailed = Today();
        mBonds.Set(role, bonds);
        if (Company::IsRegular(other))
            mLobby.GetHost().After(10, [this, role, other] {
                // Ten seconds have passed, and who has parted from this regular meanwhile gets
                // nothing.
                if (IsFriend(role, other)) mMail.Reward(role, {.kind = Letter::eGold, .gold = kGold, .more = other});
            });
        else
            mMail.Reward(other, {.kind = Letter::eGold, .gold = kGold, .more = role});
        return true;
    }
    /// Paid for by the sender; a tenth stays with the house.
    bool MailGems(const std::string& role, const std::string& other, int size) {
        static constexpr int kSizes[] = {100, 500, 1'000, 5'000};
        // Sizes count from 1: size 2 takes 500 gems from the sender, and 450 arrive.
        if (size < 1 || size > std::ssize(kSizes) || !IsFriend(role, other)) return false;
        const int gems = kSizes[size - 1];
        // Payment comes first, so that no letter goes out which the sender can't pay for. If the
        // letter can't be delivered, the whole sum goes back, with the tenth.
        if (!mLobby.GetPlayers().Pay(role, 0, -gems)) return false;
        const Letter letter{.kind = Letter::eGems, .gems = gems * 9 / 10, .more = role};
        // A regular gets no letter, so this ends with the payment.
        if (Company::IsRegular(other) || mMail.Post(other, letter)) return true;
        std::ignore = mLobby.GetPlayers().Pay(role, 0, gems);  // their box is full
        return false;
    }
    void Take(const std::string& role, const std::string& other, gin::role::CollectBlessGiftRes& answer) {
        constexpr int kPoints = 10;
        Bonds bonds = mBonds.Get(role);
        Bond* bond = Find(bonds, other);
        // EachBless means that a gift waits and that the player has given one to this friend
        // today. A gift from yesterday can be opened too, after giving something today.
        const bool isDue = bond && GetState(*bond) == gin::role::EachBless;
        answer.set_success(isDue ? 0 : 1);
        if (!isDue) return;
        // Takes the day of the gift and not today: if yesterday's gift were marked with today, one
        // that arrives later today would not count as new.
        bond->taken = bond->got;
        mBonds.Set(role, bonds);
        AddSeasonPoints(mLobby, role, kPoints);
        answer.set_seasonscore(kPoints);
        answer.set_name(mLobby.GetCompany().Find(other)->headinfo().name());
    }

    // --- Who is not heard: kept where the log-in tells it, with a ";" between them

    std::vector<std::string> GetIgnored(const std::string& role) const {
        std::vector<std::string> all;
        const auto player = mLobby.GetPlayers().Find(role);
        std::string text = player ? player->annexs().blacklist() : "";
        // Each name needs its ";": "a;b;" gives a and b, while "a;b" gives a alone.
        for (size_t end; (end = text.find(';')) != text.npos; text.erase(0, end + 1))
            all.push_back(text.substr(0, end));
        return all;
    }
    void Ignore(const std::string& role, const std::string& other, bool on, gin::role::ResultBlackList& answer) {
        constexpr size_t kMost = 200;
        auto all = GetIgnored(role);
        // The name is taken out first in both cases. Adding it again then neither doubles it nor
        // counts it against the limit, and for a removal the result says whether it was there.
        const bool wasOn = std::erase(all, other) > 0;
        const bool isOk =
            on ? all.size() < kMost && role != other && mLobby.GetCompany().Find(other).has_value() : wasOn;
        answer.set_result(isOk ? 0 : -1);
        answer.set_targetrole(other);
        answer.set_type(on ? gin::role::ResultBlackList::OptAdd : gin::role::ResultBlackList::OptDel);
        if (!isOk) return;
        if (on) all.push_back(other);
        std::string text;
        // The last name gets its ";" too, or GetIgnored would lose it.
        for (auto& id : all) text += id + ";";
        auto player = *mLobby.GetPlayers().Find(role);
        player.mutable_annexs()->set_blacklist(text);
        mLobby.GetPlayers().Save(player);
    }

    enum { kGems = 1, kBlessing = 7 };  ///< kinds of gifts; any other is gold
    Mailbox mMail{mLobby};
    Kept<Bonds> mBonds{mLobby, "friends"};
    // What counts is whether this is empty, not the text.
    Kept<std::string> mMet{mLobby, "met the regulars"};
    std::set<std::pair<std::string, std::string>> mAsked;  ///< who, whom
    std::map<std::string, Patience> mPatience;
    std::set<std::string> mHere;
    size_t mWandered = 0;
};

const AddLobbyService<Friends> kFriends;

}  // namespace
}  // namespace cr::standin
