/*
 * Gives Lua scripts their way into the lobby. RegistLobbyScripts only fills the hooks in
 * RoomHooks; InstallLobby, stored there as one of them, adds the Lua tables once it is called with
 * a state. The functions behind the tables work straight on shared singletons such as GameChoice,
 * Offers, RoleInfo and Visit, so a script and the C++ code see the same values. Many entries are
 * reader and writer in one: the type of the argument decides, and the current value is returned
 * either way.
 */
#include "boot/avator.h"
#include "contracts/codec.h"
#include "contracts/role_lobby.pb.h"
#include "contracts/role_shop.pb.h"
#include "core/lua_bind.h"
#include "core/lua_helper.h"
#include "core/room_hooks.h"
#include "core/ui_lua.h"
#include "lobby/count_down.h"
#include "lobby/entry_util.h"
#include "lobby/game_choice.h"
#include "lobby/game_invoke.h"
#include "lobby/game_lobby.h"
#include "lobby/lobby_handlers.h"
#include "lobby/offers.h"
#include "lobby/role_info.h"
#include "lobby/visit.h"

namespace cr {
namespace {

/// GameLobby.mCurKnockAndGin() reads, GameLobby.mCurKnockAndGin(1) writes.
template <int GameChoice::*Field>
int64_t Number(Arg value) {
    int& field = GameChoice::Get().*Field;
    // Only an integer writes. Any other argument, or none, leaves the field alone and so works as
    // a read; after a write the new value is returned.
    if (auto* number = std::any_cast<int64_t>(&value.Get())) field = static_cast<int>(*number);
    return field;
}

/// Reads as a handler's message does, and writes what a script gives.
template <class M>
std::string Answer(std::shared_ptr<M>& kept, const Arg& body) {
    if (const auto* bytes = std::any_cast<std::string>(&body.Get())) {
        // Decoding goes into a fresh message, so a damaged body leaves the kept one whole and only
        // logs an error.
        auto answer = std::make_shared<M>();
        if (Decode(*bytes, *answer))
            kept = answer;
        else
            LogError("a script's {} is damaged", answer->GetTypeName());
    }
    // Empty text stands both for nothing kept and for a message that fails to encode.
    return kept ? LuaHelper::BytesText(Encode(*kept).value_or("")) : "";
}

/// GinEntryUtil.mMatchInfo() reads as a handler's message does, GinEntryUtil.mMatchInfo(body) writes.
std::string Match(bool isForGin, const Arg& body) {
    auto kept = isForGin ? GinEntryUtil::mGinMatchInfo() : GinEntryUtil::mMatchInfo();
    // Answer replaces the pointer only after a good decode, so comparing pointers tells a write
    // from a read or a refused body, even if the new content equals the old.
    const auto before = kept;
    const std::string now = Answer(kept, body);
    if (kept != before) Visit::Get().SetSeat(kept, isForGin);
    return now;
}

/// A table's wishes are a list: game, level of the stake, jokers, knocking, condition. Of an unknown game it is empty.
using Wish = std::vector<int>;
Wish ToList(const SetInfo& s) {
    return {s.gameType, s.point, s.allowJoker, s.knockAndGin, s.settleCondition};
}
Wish GetSetInfo(int game) {
    const auto s = RoleInfo::Instance()->GetSetInfo(static_cast<PlayMethodType>(game));
    return s ? ToList(*s) : Wish();
}
void SetSetInfoItem(Wish wish) {
    // Pads a short list with zeros and cuts a long one, so the five indexes below exist: {2, 1, 1}
    // becomes {2, 1, 1, 0, 0}.
    wish.resize(5);
    RoleInfo::Instance()->SetSetInfoItem({wish[0], wish[1], wish[2], wish[3], wish[4]});
}
std::vector<Wish> GetSetInfoList() {
    std::vector<Wish> all;
    for (auto& s : RoleInfo::Instance()->setInfoList) all.push_back(ToList(s));
    return all;
}
void SetSetInfoList(std::vector<Wish> all) {
    // The old list goes first, so games missing from the new one lose their wish.
    RoleInfo::Instance()->setInfoList.clear();
    for (Wish& wish : all) SetSetInfoItem(std::move(wish));
}

/// One that a script gives runs from now on.
std::string SpecialOffer(Arg body) {
    Offers& offers = Offers::Get();
    const auto before = offers.SpecialOffer;
    const std::string now = Answer(offers.SpecialOffer, body);
    // The message gives the seconds left, not a date: 60 means a minute from now. It is turned
    // into a moment only when a new offer came in, else each read would start the time again.
    if (offers.SpecialOffer != before) offers.mSpecialOfferEnd = MomentIn(offers.SpecialOffer->endtime());
    return now;
}

int64_t CoolEndTime(Arg value) {
    int64_t& end = Offers::Get().mCoolEndTime;
    if (auto* number = std::any_cast<int64_t>(&value.Get())) end = *number;
    return end;
}
std::vector<int> GetMaskSkipDetails() {
    std::vector<int> all;
    for (eSkipDetail entry : Offers::Get().mMaskSkipDetails) all.push_back(static_cast<int>(entry));
    return all;
}
// Replaces the whole list; an empty one masks nothing. The numbers are cast without a range check.
void SetMaskSkipDetails(std::vector<int> entries) {
    auto& masked = Offers::Get().mMaskSkipDetails;
    masked.clear();
    for (int entry : entries) masked.push_back(static_cast<eSkipDetail>(entry));
}

void InstallLobby(lua_State* l) {
    LuaServices(l, "RoleInfo")
        .Add("mSelfId", [] { return RoleInfo::Instance()->mSelfId(); })
        .Add("isSelfId", [](std::string id) { return RoleInfo::Instance()->isSelfId(id); })
        .Add("GetPlayMehodPointIndex",
             [](int game) { return RoleInfo::Instance()->GetPlayMehodPointIndex(static_cast<PlayMethodType>(game)); })
        .Add<GetSetInfo>("GetSetInfo")
        .Add<SetSetInfoItem>("SetSetInfoItem")
        .Add<GetSetInfoList>("GetSetInfoList")
        .Add<SetSetInfoList>("SetSetInfoList");
    LuaServices(l, "GinEntryUtil")
        .Add("mMatchInfo", [](Arg body) { return Match(false, body); })
        .Add("mGinMatchInfo", [](Arg body) { return Match(true, body); });
    LuaServices(l, "GameLobby")
        .Add("AddEnterLobbyAction",
             [](std::string name, Action ac) { GameLobby::Instance()->AddEnterLobbyAction(name, ac); })
        .Add("AddShowLobbyViewAction",
             [](std::string name, Action ac) { GameLobby::Instance()->AddShowLobbyViewAction(name, ac); })
        .Add(
            "AddReleaseAction",
            [](Action ac) { GlobalData::Instance()->GetSingleData<GameInvoke>(eGameInvoke)->mReleaseAc.push_back(ac); })
        .Add("EnterLobby", [] { GameLobby::Instance()->EnterLobby(); })
        .Add("ShowLobbyView", [] { GameLobby::Instance()->ShowLobbyView(); })
        .Add<SpecialOffer>("SpecialOffer")
        .Add<GetMaskSkipDetails>("GetMaskSkipDetails")
        .Add<SetMaskSkipDetails>("SetMaskSkipDetails")
        .Add<CoolEndTime>("mCoolEndTime")
        .Add<&Number<&GameChoice::mCurAllowJoker>>("mCurAllowJoker")
        .Add<&Number<&GameChoice::mCurKnockAndGin>>("mCurKnockAndGin")
        .Add<&Number<&GameChoice::mCurSettleCondition>>("mCurSettleCondition");
    InstallPeopleScripts(l);
    LuaServices(l, "LuaHelper").Add("GetGameLobby", [] {
        // The table is looked up at each call, so the script gets whatever the global holds then.
        return LuaViews::Instance()->luaEnv->GetGlobal("GameLobby");
    });
}

}  // namespace

void RegistLobbyScripts() {
    auto& scripts = RoomHooks::Get().scripts;
    scripts.RegistNet = [](int id, RoomHooks::Scripts::Body handler, bool single) {
        // The handler is copied into the closure because it outlives this call; it gets just the
        // bytes of the message.
        NetMgr::Instance()->RegistLuaHandle(
            static_cast<eMsgId>(id), [handler](const S2CMsgData& data) { handler(data.Bytes()); }, single);
    };
    scripts.UnRegistNet = [](int id) { NetMgr::Instance()->UnRegistLuaHandle(static_cast<eMsgId>(id)); };
    scripts.SendNetMsg = [](int id, std::string_view body) {
        GameLobby::Instance()->SendNetMsg(id, std::string(body));
    };
    scripts.SetAvatorImage = [](Image* head, const std::string& icon, const std::string& url, bool save) {
        // Text that is no number gives icon 0.
        AvatorSetUtil::Instance()->SetImage(head, std::atoi(icon.c_str()), url, save);
    };
    scripts.Install = InstallLobby;
}

}  // namespace cr
