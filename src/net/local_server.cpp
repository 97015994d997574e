/*
 * Replays a recorded table script to the client, and makes such scripts from a connection's
 * traffic. BeginGuid loads a script through ParseJsonData, copies it and starts a repeating tween.
 * Step looks at the current entry, fits it to the watching player once, and has Send pass it to
 * the client's handlers when its timer ends or the awaited client message has come. In the other
 * direction SaveWebInfo hooks a connection, collects what arrives and saves it as JSON when a
 * chosen message comes. Both directions share the Rewrites table, which swaps player ids and gold
 * inside the hexadecimal bodies.
 */
#include "net/local_server.h"

#include <filesystem>
#include <nlohmann/json.hpp>

#include "contracts/common.pb.h"
#include "contracts/game_rummy.pb.h"
#include "contracts/game_rummy500.pb.h"
#include "contracts/game_table.pb.h"
#include "core/room_hooks.h"
#include "engine/assets.h"
#include "engine/engine.h"
#include "engine/log.h"
#include "engine/store.h"
#include "net/local_server_web.h"

namespace cr {

using Json = nlohmann::ordered_json;

// Found by the JSON library, so not in the nameless namespace.
static void from_json(const Json& j, MsgData& d) {
    // handleType and msg must be present: at() throws without them, and ParseJsonData turns that
    // into its result 2. The other keys fall back to defaults.
    d.handleType = static_cast<eServerHandleType>(j.at("handleType").get<int>());
    d.clientMs = static_cast<eMsgId>(j.value("clientMs", 0));
    d.waitTime = j.value("waitTime", 0);
    // ToJson writes null for an empty name, which value() would refuse to convert to text, so only
    // a real string is taken.
    if (auto name = j.find("onlineChangeData"); name != j.end() && name->is_string()) d.onlineChangeData = *name;
    d.msg = static_cast<eMsgId>(j.at("msg").get<int>());
    d.data = j.value("data", "");
    d.errorCode = j.value("errorCode", uint16_t(0));
}

namespace {

std::optional<std::string> ReadAsset(const std::string& name) {
    Assets& assets = Engine::Get().GetAssets();
    return assets.Has(name) ? assets.GetBytes(name) : std::nullopt;
}

bool WriteAsset(const std::string& name, std::string_view text) {
    const std::string file = Engine::Get().GetConfig().assetFolder + "/" + name;
    // A folder that could not be made shows up as a failed write below, and that is the result the
    // caller sees.
    std::error_code ignored;
    std::filesystem::create_directories(std::filesystem::path(file).parent_path(), ignored);
    return WriteFileWhole(file, text);
}

Json ToJson(const MsgData& d) {
    return {{"handleType", d.handleType},
            {"clientMs", d.clientMs},
            {"waitTime", d.waitTime},
            {"onlineChangeData", d.onlineChangeData.empty() ? Json() : Json(d.onlineChangeData)},
            {"msg", d.msg},
            {"data", d.data},
            {"errorCode", d.errorCode}};
}

// --- Who is who in a message. Recording takes the player's id out, playing puts the watcher's in.

struct Exchange {
    // Differs by direction: ChangeMsgData passes the replay's own isSelfId, Change2GuidData the
    // local player's.
    std::function<bool(std::string_view)> isSelf;
    std::string to;                                ///< the id in its place
    const gin::common::PlayerInfo* own = nullptr;  ///< playing: the watcher, with this much gold
    int gold = 0, totalMoney = 0;
};

using Rewrite = std::function<void(std::string& hex, const Exchange& x)>;

// Turns a change to one message type into a rewrite of hexadecimal text: decode, change, encode.
// If the body cannot be decoded, or not encoded again, the text stays as it was.
template <class M, class F>
Rewrite In(F change) {
    return [change](std::string& hex, const Exchange& x) {
        M m;
        if (!Decode(LocalServerUtil::hexString2Byte(hex), m)) return LogError("{}: damaged", m.GetTypeName());
        change(m, x);
        if (auto body = Encode(m)) hex = LocalServerUtil::byte2HexString(*body);
    };
}

/// One text that names a player.
template <class M>
Rewrite Id(std::string* (M::*field)(), const std::string& (M::*value)() const) {
    return In<M>([=](M& m, const Exchange& x) {
        if (x.isSelf((m.*value)())) *(m.*field)() = x.to;
    });
}

template <class M>
void ChangePlayers(M& m, const Exchange& x) {
    for (auto& p : *m.mutable_players()) {
        if (!x.isSelf(p.info().roleid())) continue;
        // While playing, the watcher's whole info replaces the recorded one, id included. Gold is
        // set after the copy, which would otherwise overwrite it. While recording, only the id
        // changes.
        if (x.own) {
            *p.mutable_info() = *x.own;
            p.mutable_info()->set_gold(x.gold);
        } else {
            p.mutable_info()->set_roleid(x.to);
        }
    }
}

// The amounts are fixed, whatever was recorded: 1080 for the self player, -1200 for the others.
// Only the self player's total depends on the direction: 7080 when playing, 101080 when recording.
void ChangeOver(gin::game::Over& m, const Exchange& x) {
    if (x.isSelf(m.winerid())) m.set_winerid(x.to);
    for (auto& s : *m.mutable_settles()) {
        if (x.isSelf(s.id())) {
            s.set_id(x.to);
            s.set_gold(1080);
            s.set_totalmoney(x.totalMoney);
        } else {
            s.set_gold(-1200);
            s.set_misc(12);
            s.set_totalmoney(872418);
        }
    }
}

void ChangeDeclare(gin::game::DeclareRsp& m, const Exchange& x) {
    if (x.isSelf(m.winner())) m.set_winner(x.to);
    for (auto& d : *m.mutable_declares())
        if (x.isSelf(d.id())) d.set_id(x.to);
}

// Stops at the first item that matches, where ChangePlayers goes through the whole list.
void ChangeEnd(gin::game::PersianRummyEnd& m, const Exchange& x) {
    for (auto& i : *m.mutable_items()) {
        if (!x.isSelf(i.role())) continue;
        if (x.own) {
            i.set_avator(x.own->headinfo().avator());
            i.set_icon(x.own->headinfo().icon());
            i.set_name(x.own->headinfo().name());
        }
        i.set_role(x.to);
        return;
    }
}

#define CR_ID(Type, field) Id<gin::game::Type>(&gin::game::Type::mutable_##field, &gin::game::Type::field)

/// By message name. Only the first seven are also changed while recording.
const std::vector<std::pair<std::string_view, Rewrite>>& Rewrites() {
    using namespace gin::game;
    static const std::vector<std::pair<std::string_view, Rewrite>> all = {
        {"CMD_S2C_GAME_ENTER", In<EnterGameRsp>(ChangePlayers<EnterGameRsp>)},
        {"CMD_S2C_GAME_NOTIFY_BEGIN", In<NotifyBegin>(ChangePlayers<NotifyBegin>)},
        {"CMD_S2C_GAME_TURN", CR_ID(Turn, id)},
        {"CMD_S2C_GAME_OVER", In<Over>(ChangeOver)},
        {"CMD_S2C_GAME_DECLARE", In<DeclareRsp>(ChangeDeclare)},
        {"CMD_S2C_GAME_BEGIN", CR_ID(Begin, bankerid)},
        {"CMD_S2C_GAME_RIVAL_SHOWTIME", CR_ID(RivalDeclareShowTime, id)},
        {"CMD_S2C_GAME_RUMMY500_TURN", CR_ID(TurnPersianRummy, id)},
        {"CMD_S2C_GAME_RUMMY500_PICK", CR_ID(PickCardPersianRummyS2C, role)},
        {"CMD_S2C_GAME_RUMMY500_STICK", CR_ID(StickCardPersianRummyS2C, role)},
        {"CMD_S2C_GAME_RUMMY500_DISCARD", CR_ID(DisCardPersianRummyS2C, role)},
        {"CMD_S2C_GAME_RUMMY500_END", In<PersianRummyEnd>(ChangeEnd)},
    };
    return all;
}
// Change2GuidData searches only this many entries from the top of Rewrites. An entry that should
// also work while recording must go in among them and raise this count; one added further down
// works for playing only.
constexpr size_t kRecorded = 7;

#undef CR_ID

// A name without an entry leaves the text alone.
void Apply(std::string_view name, size_t among, std::string& hex, const Exchange& x) {
    for (size_t i = 0; i < among; ++i)
        if (Rewrites()[i].first == name) return Rewrites()[i].second(hex, x);
}

}  // namespace

// --- Playing

void LocalServer::Init() {
    mDatas_.clear();
    mClientCurrentSend_.reset();
}

void LocalServer::ReleaseIns() {
    // The tweens call back into this object, so they are stopped before the base releases it.
    ClearProgressData();
    Singleton::ReleaseIns();
}

int LocalServer::BeginGuid(int type, const std::string& dataPath) {
    // Loading comes before clearing, so a failed start leaves a running replay untouched. Missing
    // and damaged scripts both end as 1 here.
    if (ParseJsonData(type, dataPath) != 0) {
        LogError("没有找到对应的数据：{}", dataPath);
        return 1;
    }
    ClearProgressData();
    // A copy, because Step rewrites entries in place. The loaded script keeps its recorded ids and
    // can be fitted afresh when it is played again.
    mServerData_ = mDatas_[type];
    LocalServerChangeDataOnline::Instance()->guidSelfId = mServerData_.mSelfId;
    mFrameTween_ = After(0.033333335f, {}).SetLoops(-1).OnStep({this, &LocalServer::Step});
    return 0;
}

int LocalServer::ParseJsonData(int type, const std::string& dataPath) {
    // The type alone is the key: once it is loaded, a call with the same type reads nothing, even
    // with another dataPath. A failed load stores nothing, so the next call tries again.
    if (mDatas_.count(type)) return 0;
    auto text = ReadAsset("lua_txt/" + dataPath);
    if (!text) {
        LogError("没有对应的文件:{}", dataPath);
        return 1;
    }
    LocalServerData script;
    try {
        const Json j = Json::parse(*text);
        if (auto id = j.find("mSelfId"); id != j.end() && id->is_string()) script.mSelfId = *id;
        script.mDatas = j.at("mDatas").get<std::vector<MsgData>>();
    } catch (const std::exception& e) {
        LogError("{}", e.what());
        return 2;
    }
    if (script.mDatas.empty()) {
        LogError("文件解析错误：{}", dataPath);
        return 2;
    }
    mDatas_[type] = std::move(script);
    return 0;
}

void LocalServer::ClientSend(eMsgId id) {
    LogInfo("Send to Server:{}======================", MsgName(id));
    // Only the latest message is remembered; a second one sent before the next step replaces the
    // first.
    mClientCurrentSend_ = id;
}

void LocalServer::ClearProgressData() {
    mFrameTween_.Kill();
    mDelay.Kill();
    mStarIdx_ = 0;
    mTaken = false;
    mClientCurrentSend_.reset();
}

void LocalServer::Step() {
    if (mStarIdx_ >= mServerData_.mDatas.size()) return EndGuid();
    MsgData& entry = mServerData_.mDatas[mStarIdx_];
    // The exchange yields false only on the first step at this entry, so the rewrite and the timer
    // happen once and later steps just wait. A waitTime of 500 becomes 0.5 seconds, counted from
    // that first step.
    if (!std::exchange(mTaken, true)) {
        LocalServerChangeDataOnline::Instance()->ChangeMsgData(entry);
        if (entry.handleType == eTimeTrigger)
            mDelay = After(static_cast<float>(entry.waitTime) * 0.001f, {this, &LocalServer::Send});
    }
    // Timed entries leave mClientCurrentSend_ alone, so a message the client sends during such a
    // wait can still set off the client entry that follows.
    if (entry.handleType == eClientTrigger && mClientCurrentSend_ == entry.clientMs) {
        // Forgotten before sending: the handler may call ClientSend with the answer for the next
        // entry, and a reset afterwards would wipe that out.
        mClientCurrentSend_.reset();
        Send();
    }
}

void LocalServer::Send() {
    // The next turn comes first: the client may answer, end or begin a replay from inside its handler.
    const MsgData entry = mServerData_.mDatas[mStarIdx_++];
    // Makes the next Step treat the new place as fresh. The entry sent below is a copy, since a
    // handler that begins another replay replaces mServerData_.
    mTaken = false;
    LogInfo("receive Ms:{}======================", MsgName(entry.msg));
    S2CMsgData data = S2CMsgData::Make(entry.msg, LocalServerUtil::hexString2Byte(entry.data), 0, entry.errorCode);
    data.size = 0;
    FakeServerUtil::SendServerData(data);
}

void LocalServerChangeDataOnline::ChangeMsgData(MsgData& data) const {
    const gin::common::PlayerInfo* own = RoomHooks::Get().lobby.getPlayer();
    // Without a known player or a rewrite name the entry goes out as recorded.
    if (!own || data.onlineChangeData.empty()) return;
    Apply(data.onlineChangeData, Rewrites().size(), data.data,
          {[this](std::string_view id) { return isSelfId(id); }, own->roleid(), own, initGold, 7080});
}

// --- Recording

void LocalServerUtil::SaveWebInfo(IWebFuction& connection, const std::string& fileName, eMsgId saveMsg) {
    struct Record {
        std::string journal;
        std::vector<MsgData> entries;
        int64_t last = 0;
        void Note(eMsgId id, std::string_view mark) {
            const int64_t now = Engine::Get().GetUtcMillis();
            journal += fmt::format("{}{}{}\n", MsgName(id), mark, now - std::exchange(last, now));
        }
    };
    // Both hooks share this record and keep it alive. Its last starts at 0, so the first journal
    // line shows the whole clock value and later ones the milliseconds since the line before.
    auto record = std::make_shared<Record>();
    connection.mGetMsgHook = [record, fileName, saveMsg](const S2CMsgData& data) {
        record->Note(data.ms, "-----------------------");
        // Noted in the journal, but kept out of the script.
        if (data.ms == eMsgId::CMD_S2C_GAME_UPLOAD_CARD) return;
        record->entries.push_back(ToMsgData(data));
        LogError("{}................................", MsgName(data.ms));
        // Recording goes on after a save: if saveMsg comes again, the file is rewritten with all
        // entries so far.
        if (data.ms != saveMsg) return;
        SaveMsgs(record->entries, fileName);
        const std::string& folder = Engine::Get().GetConfig().dataFolder;
        if (!folder.empty()) WriteFileWhole(folder + "/localServerHelper.txt", record->journal);
    };
    connection.mSendMsgHook = [record](eMsgId id) {
        // Returns before last is touched, so the time on the next journal line spans the skipped
        // heartbeat.
        if (MsgName(id).find("KEEPALIVE") != std::string::npos) return;
        record->journal += "\n";
        record->Note(id, "++++++++++++++++++++++++");
    };
}

int LocalServerUtil::SaveMsgs(const std::vector<MsgData>& entries, const std::string& fileName) {
    if (entries.empty()) return 1;
    return Save({"", entries}, fileName) == 0 ? 0 : 2;
}

int LocalServerUtil::Save(const LocalServerData& script, const std::string& fileName) {
    LogError("begin save localSeverData............................");
    Json entries = Json::array();
    for (const MsgData& d : script.mDatas) entries.push_back(ToJson(d));
    const Json j = {{"mSelfId", script.mSelfId.empty() ? Json() : Json(script.mSelfId)}, {"mDatas", entries}};
    if (WriteAsset("lua_txt/" + fileName, j.dump(2))) return 0;
    LogError("{}: cannot be written", fileName);
    return 1;
}

void LocalServerUtil::Change2GuidData(LocalServerData& script) {
    // Looks the rewrite up by the message's own name, where playing goes by onlineChangeData. The
    // id becomes "guid", which isSelfId accepts whatever guidSelfId holds.
    for (MsgData& d : script.mDatas)
        Apply(MsgName(d.msg), kRecorded, d.data, {LocalPlayer::IsSelfId, "guid", nullptr, 0, 101080});
}

MsgData LocalServerUtil::ToMsgData(const S2CMsgData& data) {
    // The trigger fields keep their defaults, a client trigger with clientMs 0, so a recorded
    // script needs its triggers set before it plays as intended.
    MsgData d;
    d.msg = data.ms;
    d.data = byte2HexString(data.Bytes());
    d.errorCode = data.errorCode;
    return d;
}

std::string LocalServerUtil::byte2HexString(std::string_view bytes) {
    static constexpr char kDigits[] = "0123456789abcdef";
    std::string text;
    text.reserve(bytes.size() * 2);
    // The unsigned type keeps b >> 4 between 0 and 15; a negative char would index outside the
    // table. Byte 0x0a gives "0a".
    for (unsigned char b : bytes) (text += kDigits[b >> 4]) += kDigits[b & 15];
    return text;
}

std::string LocalServerUtil::hexString2Byte(std::string_view text) {
    if (text.size() % 2) {
        LogError("s的长度不是2的倍数，不能转换为byte[],s:{}", text.size());
        return {};
    }
    auto digit = [](char c) {
        if (c >= '0' && c <= '9') return c - '0';
        // Setting bit 0x20 lowers capitals: F (0x46) becomes f (0x66), which gives 15. A character
        // that is no hexadecimal digit counts as 0 and raises no error.
        c = static_cast<char>(c | 0x20);
        return c >= 'a' && c <= 'f' ? c - 'a' + 10 : 0;
    };
    std::string bytes;
    bytes.reserve(text.size() / 2);
    for (size_t i = 0; i < text.size(); i += 2) bytes += static_cast<char>(digit(text[i]) << 4 | digit(text[i + 1]));
    return bytes;
}

SaveCardData SaveCardData::Load() {
    SaveCardData data;
    // mValue stays empty when the asset is missing, without a log line from here, and also when
    // the text is damaged or lacks the key, with one.
    try {
        if (auto text = ReadAsset("saveCard.json")) Json::parse(*text).at("mValue").get_to(data.mValue);
    } catch (const std::exception& e) {
        LogError("{}", e.what());
    }
    return data;
}

}  // namespace cr
