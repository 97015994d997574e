#include "profile/season_tip.h"

#include "contracts/common.pb.h"
#include "core/animation_holder.h"
#include "core/msg_mgr.h"
#include "core/ui_manager.h"
#include "engine/engine.h"
#include "engine/store.h"
#include "engine/template.h"
#include "engine/tween.h"
#include "lobby/game_lobby.h"
#include "profile/season.h"

namespace cr {
namespace {

const ViewPaths kPaths("prefab/ui/newseasontip_view",
                       {"maskBg_tr", "headPos_tr", "ViewNode_tr/btnClose_tr", "ViewNode_tr/detailNode/btnConfirm_tr"});

class SeasonWatch : public IMsg {
public:
    bool HandleMsg(int, eMsg, const Extra&) override {
        constexpr const char* kKey = "SEASON";
        Store& store = Engine::Get().GetStore();
        const int now = SeasonManager::Instance()->GetMySeasonInfo().seasonid(), last = store.GetInt(kKey, 0);
        if (!now || now == last) return false;
        store.SetInt(kKey, now);
        if (last)  // a newcomer has missed nothing
            GameLobby::Instance()->AddShowLobbyViewAction(
                "newseasontip_view", [] { StackUIManager::Instance()->AddUi("newseasontip_view"); });
        return false;
    }
};

}  // namespace

void newseasontip_view::OnCreate() {
    PageView::OnCreate();
    CloseBy({"maskBg_tr", "ViewNode_tr/btnClose_tr", "ViewNode_tr/detailNode/btnConfirm_tr"});
}

void newseasontip_view::Fold(Action gone) {
    constexpr float kCloseTime = .5f;
    Node* panel = GetNode()->Find("ViewNode_tr");
    Sequence s;
    s.Insert(0, ScaleTo(panel, Vec3(0), kCloseTime).SetEase(eEase::eInOutSine));
    s.Insert(
        0,
        MoveLocalTo(panel, GetNode()->Find("headPos_tr")->GetLocalPosition(), kCloseTime).SetEase(eEase::eInOutSine));
    s.CallAt(kCloseTime, gone);
    SingleAnimation::Get(panel)->ShowAni(s);
}

void WatchSeasons() {
    static SeasonWatch watch;
    MsgMgr::Instance()->Regist(eMsg::eLoginSuc, &watch);
}

}  // namespace cr
