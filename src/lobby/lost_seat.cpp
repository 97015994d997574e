/*
 * Tells a table that the player has left his seat, and repeats it until the table answers, he logs
 * out, or Visit no longer counts the seat as being given back. GiveBack starts a Goodbye, which
 * looks at its link over and over: it connects if need be, sends enter and quit, reads the
 * answers, and starts again with a new link when that fails. A refusal makes the seat current
 * again and leads the player to it. Find works differently: it leaves a callback in Visit and lets
 * the lobby reconnect.
 */
#include "lobby/lost_seat.h"

#include <algorithm>
#include <utility>

#include "contracts/account.pb.h"
#include "contracts/codec.h"
#include "contracts/game_table.pb.h"
#include "contracts/role_lobby.pb.h"
#include "core/localization.h"
#include "core/tips_message.h"
#include "engine/engine.h"
#include "engine/tween.h"
#include "lobby/entry_util.h"
#include "lobby/game_lobby.h"
#include "lobby/role_info.h"
#include "net/net_settings.h"
#include "net/web_link.h"

namespace cr {
namespace {

/// To one table. Its link's answers reach no handler: another table may be listening.
class Goodbye : public std::enable_shared_from_this<Goodbye> {
public:
    // A link that is handed over has carried the quit already, so mIsSaid starts as true and only
    // the answer is awaited. It is read from mLink, which is declared before it, since the
    // parameter has been moved from by then.
    Goodbye(Visit::Seat seat, bool isForGin, std::shared_ptr<WebLink> link)
        : mSeat(std::move(seat)), mIsForGin(isForGin), mLink(std::move(link)), mIsSaid(mLink != nullptr) {}
    ~Goodbye() { Close(); }
    // Kept out of the constructor because shared_from_this needs a shared_ptr that already owns
    // the object.
    void Begin() { LookAfter(0); }

private:
    // One step of the goodbye. Each way out of it either ends the matter or plans exactly one
    // further look.
    void Look() {
        if (!GameLobby::IsLoggedIn() || !Visit::Get().IsGivenBack(mSeat->gameid())) return Close();
        if (!mLink && !Connect()) return End();
        if (!mIsSaid && mLink->IsConnect()) Say();
        // Answers are read before the link's state is judged, so one that came just before the
        // link broke still counts.
        switch (Hear()) {
            case eAccepted:
                return End();
            case eRefused:
                return Return();
            case eNothing:
                break;
        }
        constexpr double kPatience = 5;
        if (mLink->HasEnded() || Engine::Get().GetRealTime() - mSince > kPatience) return TryAgain();
        LookAfter(0);
    }

    void LookAfter(float seconds) {
        // The waiting callback owns the object. Once no look is planned, the last reference goes
        // and the destructor closes the link.
        After(seconds, [self = shared_from_this()] { self->Look(); });
    }

    bool Connect() {
        const auto address = WebAddress::Parse(Schemed(WebUrl(mSeat->ip(), mSeat->port(), "/game")));
        // An address that cannot be read will not improve, so Look ends here instead of trying
        // again.
        if (!address) return false;
        mLink = std::make_shared<WebLink>(*address, eMsgId::CMD_S2C_GAME_KEEPALIVE);
        mLink->Connect();
        mSince = Engine::Get().GetRealTime();
        return true;
    }

    void Close() {
        // mLink is emptied before the link is closed, so a second Close, such as the destructor's,
        // finds nothing to do.
        if (auto link = std::exchange(mLink, nullptr)) link->Close();
    }

    /// A table hears only who has entered.
    void Say() {
        const auto* account = RoleInfo::Instance()->mAccountRsp();
        gin::game::EnterGame enter;
        enter.set_token(account ? account->token() : "");
        enter.set_gameid(mSeat->gameid());
        enter.set_gameinfo(mSeat->gameinfo());
        gin::game::Quit quit;
        if (mIsForGin) quit.set_quit(true);
        mLink->Send(eMsgId::CMD_C2S_GAME_ENTER, Encode(enter).value_or(""), NetMgr::GetSessionId());
        mLink->Send(eMsgId::CMD_C2S_GAME_QUIT, Encode(quit).value_or(""), NetMgr::GetSessionId());
        mIsSaid = true;
    }

    enum eAnswer { eNothing, eAccepted, eRefused };
    eAnswer Hear() {
        std::vector<S2CMsgData> all;
        mLink->TakeMessages(all);
        // The first decisive message settles it. An enter without an error says nothing yet; a
        // quit answer refuses only if it can be read and its result is not zero.
        for (const S2CMsgData& data : all) {
            if (data.ms == eMsgId::CMD_S2C_GAME_ENTER && data.errorCode) return eAccepted;  // he has no seat there
            if (data.ms != eMsgId::CMD_S2C_GAME_QUIT) continue;
            gin::game::QuitRsp answer;
            return data.Read(answer) && answer.result() ? eRefused : eAccepted;
        }
        return eNothing;
    }

    void End() {
        Close();
        Visit::Get().EndGivingBack(mSeat->gameid());
    }

    void TryAgain() {
        constexpr float kLongest = 30;
        Close();
        mIsSaid = false;
        // The pauses run 1, 2, 4, 8, 16 and then 30 seconds: exchange hands out the old value and
        // stores the doubled one, capped.
        LookAfter(std::exchange(mPause, std::min(2 * mPause, kLongest)));
    }

    /// The seat plays for his gold. Who is elsewhere by now leaves it as soon as he may.
    void Return() {
        if (Visit::Get().Where() != Visit::eLeaving || Visit::Get().IsAtTable()) return TryAgain();
        // Giving back has to end before the same seat becomes the current one again.
        End();
        Visit::Get().SetSeat(mSeat, mIsForGin);
        mIsForGin ? GinEntryUtil::Gin10MatchEnter() : GinEntryUtil::EnterGin13OrPool(mSeat);
        TipsMessage::Open(Localization::GetStr("TIPS_MALAY_RUMMY_1"), 5);
    }

    const Visit::Seat mSeat;
    const bool mIsForGin;
    std::shared_ptr<WebLink> mLink;
    bool mIsSaid;
    double mSince = Engine::Get().GetRealTime();  ///< this link has been tried
    float mPause = 1;
};

}  // namespace

void LostSeat::GiveBack(const gin::role::MatchRsp& seat, bool isForGin, std::shared_ptr<WebLink> link) {
    const bool hasServer = seat.gameid() && !seat.ip().empty();  // lessons have none
    if (hasServer && Visit::Get().GiveBack(seat.gameid()))
        std::make_shared<Goodbye>(std::make_shared<gin::role::MatchRsp>(seat), isForGin, std::move(link))->Begin();
    else if (link)
        link->Close();
}

void LostSeat::Find(Action none) {
    auto* lobby = GameLobby::IsLoggedIn() ? GameLobby::Instance() : nullptr;
    // A link that was given up stays so: another device may have taken the account.
    if (!lobby || lobby->IsGivenUp()) return none();
    // Stored before the reconnect starts, so that it is in place when the answer comes. If the
    // lobby is connecting already, that log-in serves as well.
    Visit::Get().mNoSeat = std::move(none);
    if (!lobby->IsConnecting()) lobby->OnReConnect();
}

}  // namespace cr
