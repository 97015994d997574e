#include "table/seat_head.h"

#include <cmath>

#include "boot/avator.h"
#include "contracts/common.pb.h"
#include "core/fit_text.h"
#include "core/localization.h"
#include "core/msg_mgr.h"
#include "core/pop_page.h"
#include "core/tips_message.h"
#include "core/transform_helper.h"
#include "core/ui_manager.h"
#include "core/view_nodes.h"
#include "engine/engine.h"
#include "lobby/role_info.h"
#include "lobby/view_parts.h"
#include "table/table_web.h"
#include "table/tutorial.h"

namespace cr {
namespace {

constexpr size_t kNameOnHead = 60;  // what others send may be any text
constexpr Color kGreen{.21568628f, .8039216f, .078431375f, .7f}, kRed{.68235296f, .05882353f, .05882353f, .7f};

// All games' heads are drawn by the same function of the theme.
const ViewNodes<SeatHead> kHeadNodes("gin13_head", {{"headImg", &SeatHead::mHead},
                                                    {"timeImg", &SeatHead::mTime},
                                                    {"name", &SeatHead::name},
                                                    {"bar", &SeatHead::mBar},
                                                    {"dec", &SeatHead::mDec},
                                                    {"emoji", &SeatHead::mEmojiPos},
                                                    {"pop", &SeatHead::mPopPos},
                                                    {"robot", &SeatHead::mRobot}});

/// The store, or whatever else lies over the table, hides that the player is awaited.
void CallBackFromPage() {
    if (UIManager::Instance()->HasWindow() || PageView::IsAnyLarge())
        TipsMessage::Open(Localization::GetStr("YOUR_TURN"));
}

Routine ShowTimeLeft(Ref<Image> ring, float left, float total, std::function<bool()> isMyTurn) {
    bool isWarned = false;
    while (ring) {
        left -= Engine::Get().GetDeltaTime();
        const bool isLate = std::max(0.f, std::trunc(left)) <= .2f * total;
        if (isLate && !isWarned && isMyTurn && isMyTurn()) {
            isWarned = true;
            CallBackFromPage();
            Tell(eMsg::eTurnTimeWarn);
            if (!ring) co_return;
        }
        ring->SetFill(total > 0 ? left / total : 0);
        ring->SetColor(isLate ? kRed : kGreen);
        co_await NextFrame();
    }
}

}  // namespace

SeatHead::SeatHead(Node* root) : mRoot(root) {
    kHeadNodes.Find(root, *this);
}

void SeatHead::SetPlayer(const gin::common::PlayerInfo* player) {
    if (!player) {
        mPlayerId.clear();
        HeadImgLoad::FreshHead({mHead.Get(), true});
        SetRobotState(false);
        if (name) name->SetText("");
        return;
    }
    mPlayerId = player->roleid();
    HeadImgLoad::FreshHead({mHead.Get(), false, player->headinfo().avator(), player->headinfo().icon()});
    if (name && !RoleInfo::Instance()->isSelfId(mPlayerId))
        TextHelper::SetDetailToSimplify(name.Get(), PlayerName(player->headinfo().name(), kNameOnHead), -1, "");
}

void SeatHead::ShowTime(float seconds, float of) {
    StopTime();
    if (!Tutorial::IsInTutorial() && mHead && mTime)
        mTimeCor = mHead->StartRoutine(ShowTimeLeft(mTime, seconds, std::max(seconds, of), mIsMyTurn));
}

void SeatHead::ShowTurn(float seconds) {
    const float spent = TableWeb::Now() ? TableWeb::Now()->GetTurns().GetSpent() : 0;
    ShowTime(std::max(0.f, seconds - spent), seconds);
    if (Tutorial::IsInTutorial() || !RoleInfo::Instance()->isSelfId(mPlayerId)) return;
    TipsMessage::Withdraw(Localization::GetStr("TIPS_PJ_001"));  // "Wait for your turn."
    CallBackFromPage();
}

void SeatHead::StopTime() {
    mTimeCor.Stop();
    mTimeCor = {};
    if (mTime) mTime->SetFill(0);
}

void SeatHead::DisableTime() {
    StopTime();
    if (RoleInfo::Instance()->isSelfId(mPlayerId)) TipsMessage::Withdraw(Localization::GetStr("YOUR_TURN"));
}

void SeatHead::SetRobotState(bool on) {
    ShowNode(mRobot, on);
}

}  // namespace cr
