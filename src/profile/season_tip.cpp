/*
 * Tells a returning player once that a new season has begun. WatchSeasons registers a watcher for
 * the login message; it compares the player's season number with the one kept in the local store
 * and, if that has changed, hands the lobby an action that opens the tip. The tip closes by
 * shrinking towards the head node.
 */
#include "profile/season_tip.h"

#include "contracts/common.pb.h"
#include "core/animation_holder.h"
#include "core/msg_mgr.h"
#include "core/ui_manager.h"
#include "core/view_nodes.h"
#include "engine/engine.h"
#include "engine/store.h"
#include "engine/tween.h"
#include "lobby/game_lobby.h"
#include "profile/season.h"

namespace cr {
namespace {

class SeasonWatch : public IMsg {
public:
    bool HandleMsg(int, eMsg, const Extra&) override {
        constexpr const char* kKey = "SEASON";
        Store& store = Engine::Get().GetStore();
        const int now = SeasonManager::Instance()->GetMySeasonInfo().seasonid(), last = store.GetInt(kKey, 0);
        // Number 0 means no season is known, and leaves the stored one untouched.
        if (!now || now == last) return false;
        // Stored before the tip is queued, so a season is announced at most once, even if the tip
        // never opens. With 6 stored, a login in season 7 stores 7 and queues the tip; with
        // nothing stored it only stores 7.
        store.SetInt(kKey, now);
        if (last)  // a newcomer has missed nothing
            GameLobby::Instance()->AddShowLobbyViewAction(
                "newseasontip_view", [] { StackUIManager::Instance()->AddUi("newseasontip_view"); });
        return false;
    }
};

}  // namespace

const ViewNodes<newseasontip_view::Nodes> newseasontip_view::kNodes("newseasontip_view",
                                                                    {{"maskBg_tr", &Nodes::mask},
                                                                     {"headPos_tr", &Nodes::head},
                                                                     {"ViewNode_tr", &Nodes::panel},
                                                                     {"ViewNode_tr/btnClose_tr", &Nodes::close},
                                                                     {"ViewNode_tr/detailNode/btnConfirm_tr",
                                                                      &Nodes::confirm}});

void newseasontip_view::OnCreate() {
    PageView::OnCreate();
    mNodes = kNodes.Find(GetNode());
    CloseBy({mNodes.mask, mNodes.close, mNodes.confirm});
}

void newseasontip_view::Fold(Action gone) {
    constexpr float kCloseTime = .5f;
    Node* panel = mNodes.panel.Get();
    Sequence s;
    s.Insert(0, ScaleTo(panel, Vec3(0), kCloseTime).SetEase(eEase::eInOutSine));
    // Head and panel are both direct children of the view, so the local position of one can serve
    // as the target of the other.
    s.Insert(0, MoveLocalTo(panel, mNodes.head->GetLocalPosition(), kCloseTime).SetEase(eEase::eInOutSine));
    // Both tweens start at 0 and last .5 seconds, so gone runs when the panel has shrunk to
    // nothing.
    s.CallAt(kCloseTime, gone);
    SingleAnimation::Get(panel)->ShowAni(s);
}

void WatchSeasons() {
    // Static, because MsgMgr is given its address and the watcher must outlive this call.
    static SeasonWatch watch;
    MsgMgr::Instance()->Regist(eMsg::eLoginSuc, &watch);
}

}  // namespace cr
