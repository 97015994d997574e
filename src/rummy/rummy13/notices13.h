#pragma once
#include "rummy/table/pop_ups.h"
#include "rummy/table/sounds.h"
#include "table/watcher_tip.h"

namespace cr {

/// Who only watches may go to another table.
class Gin13ObserverModel : public BusModel {
public:
    Gin13ObserverModel() : BusModel({eMsg::eObserver, eMsg::eGameOverCallback, eMsg::eDeclaringTime}) {}

private:
    void OnMsg(eMsg id, const Extra& extra) override;
    std::unique_ptr<ObserverTips> mUIs_;
};

/// The first pure sequence, and the first second one.
class Gin13PureSequenceSounds : public HandleCardSound::ISoundComp {
public:
    bool HandleMsg(eMsg id, const HandleCardSound& sound) override;

private:
    bool mPlayedPureSound = false, mPlayedHas2Seq = false;
};

/// These know what the 13-card game asks of a hand.
std::shared_ptr<HandleCardSound> MakeCardSounds13();
std::shared_ptr<GinThrowCardBlink> MakeCardBlink13();
std::shared_ptr<GinShowPickWarn> MakePickWarn13();
std::shared_ptr<GameViewShowPopModel> MakeShowPop13();

}  // namespace cr
