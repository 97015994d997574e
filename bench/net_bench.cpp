// What the road of a frame costs beside the bare parse of its body: cutting it out, queueing, dispatching, decoding.
#include <benchmark/benchmark.h>

#include "contracts/codec.h"
#include "contracts/game_table.pb.h"
#include "engine/engine.h"
#include "engine/log.h"
#include "net/net_mgr.h"

namespace cr {
namespace {

/// What a rummy table sends when a round begins.
std::string MakeBody() {
    gin::game::NotifyBegin m;
    m.set_gameid(123456789012);
    m.set_countdown(5);
    m.set_point2gold(10);
    m.set_round(3);
    for (int i = 0; i < 5; ++i) {
        auto* p = m.add_players();
        p->set_pos(i);
        auto* info = p->mutable_info();
        info->set_roleid("1000" + std::to_string(20000 + i));
        info->set_exp(15000 + i);
        info->set_gold(250000);
        info->set_gem(120);
        info->set_win(300);
        info->set_lost(280);
        info->set_area(66);
        auto* head = info->mutable_headinfo();
        head->set_name("Player " + std::to_string(i));
        head->set_icon(i);
        head->set_avator("https://pictures.example.com/heads/" + std::to_string(i) + ".png");
        head->set_level(12);
    }
    return *Encode(m);
}

constexpr int kFrames = 32;  // a busy moment

/// Handlers mostly decode into a record of their own; one that keeps it spares the memory that its texts need.
enum eRecord { eOwn, eKept };

template <class F>
void WithRecord(eRecord record, gin::game::NotifyBegin& kept, F f) {
    if (record == eKept) return f(kept);
    gin::game::NotifyBegin own;
    f(own);
}

void BareParse(benchmark::State& state, eRecord record) {
    const std::string body = MakeBody();
    gin::game::NotifyBegin kept;
    for (auto _ : state)
        for (int i = 0; i < kFrames; ++i)
            WithRecord(record, kept, [&](auto& m) {
                benchmark::DoNotOptimize(m.ParsePartialFromArray(body.data(), static_cast<int>(body.size())));
            });
    state.SetItemsProcessed(state.iterations() * kFrames);
}

void WholeRoad(benchmark::State& state, eRecord record) {
    SetLogSink([](eLogLevel, std::string_view) {});
    Engine engine;
    auto* hub = NetMgr::Instance();
    gin::game::NotifyBegin kept;
    int64_t good = 0;
    hub->RegistHandle(eMsgId::CMD_S2C_GAME_NOTIFY_BEGIN,
                      [&](const S2CMsgData& d) { WithRecord(record, kept, [&](auto& m) { good += d.Read(m); }); });
    const std::string frame = FrameHeader::Pack(eMsgId::CMD_S2C_GAME_NOTIFY_BEGIN, MakeBody(), 0);
    TcpConnectPack pack;
    for (auto _ : state) {
        for (int i = 0; i < kFrames; ++i) {
            bool hasData;
            hub->AddServerMsg(pack.GetData(frame, hasData));  // copied, as if out of the socket
        }
        hub->OnLateUpdate();
    }
    if (good != state.iterations() * kFrames) state.SkipWithError("frames were lost");
    state.SetItemsProcessed(state.iterations() * kFrames);
    SetLogSink(nullptr);
}

BENCHMARK_CAPTURE(BareParse, own, eOwn);
BENCHMARK_CAPTURE(WholeRoad, own, eOwn);
BENCHMARK_CAPTURE(BareParse, kept, eKept);
BENCHMARK_CAPTURE(WholeRoad, kept, eKept);

}  // namespace
}  // namespace cr
