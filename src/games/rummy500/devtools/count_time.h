#pragma once
#include "core/localization.h"
#include "engine/engine.h"
#include "engine/text.h"
#include "games/rummy500/rummy500_view.h"
#include "table/waiting_words.h"

namespace cr {

/// Another way to wait: ten seconds run down in the banner, with dots. The banner's next words end it, as they end a
/// count of players.
class CountTime : public WaitingWords {
public:
    static void SetCountTime(rummy500_view& view) {
        view.mBanner.Show("TIPS_PJ_006");
        if (const Text* words = view.mBanner.GetWords()) words->GetNode()->Add<CountTime>();
    }
    void OnUpdate() override {
        constexpr double kTick = .5;
        const int ticks = static_cast<int>((Engine::Get().GetTime() - mBegan) / kTick), left = 10 - (ticks + 2) / 3;
        Get<Text>()->SetText(fmt::format("{}({}){}", Localization::GetStr("TIPS_PJ_006"), std::max(left, 0),
                                         std::string(ticks % 3, '.')));
    }

private:
    const double mBegan = Engine::Get().GetTime();
};

}  // namespace cr
