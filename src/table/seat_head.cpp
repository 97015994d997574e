/*
 * Fills a seat's head and runs the ring of its turn. SetPlayer has to come before a turn, as the
 * stored role id decides whether the own player is called. ShowTurn replaces a ring that still
 * runs, starts a routine on the picture's node and then calls the player; DisableTime stops the
 * ring and takes the toast back. The key kept in mCall ties the two together, so that the toast
 * withdrawn is the one last asked for.
 */
#include "table/seat_head.h"

#include <cmath>

#include "boot/avator.h"
#include "contracts/common.pb.h"
#include "core/fit_text.h"
#include "core/localization.h"
#include "core/msg_mgr.h"
#include "core/tips_message.h"
#include "core/transform_helper.h"
#include "core/ui_base.h"
#include "core/view_nodes.h"
#include "engine/canvas.h"
#include "engine/engine.h"
#include "engine/input.h"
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

/// The store, or whatever else lies over the own head, hides that the player is awaited.
void CallBackFromPage(const Node* head, const char* call) {
    // The head's centre is tested as if it were touched. If what lies in front there belongs to
    // another page than the head, the toast opens; with no hit, or one outside any page, it does
    // not.
    const Vec2 place = WorldToScreen(head, head->ToWorld(Vec3(head->GetRect().Center(), 0)));
    const auto hits = Engine::Get().GetInput().HitTest(place);
    const auto* front = hits.empty() ? nullptr : hits.front()->GetInParents<UIBase>();
    if (front && front != head->GetInParents<UIBase>()) TipsMessage::Open(Localization::GetStr(call));
}

// Goes on once a frame while the ring exists; reaching zero does not end it, StopTime does. With a
// total of 20 the limit is 4: it is late from 4.0 on, or with bySeconds from just below 5, since
// 4.9 is cut to 4. The arguments are held by value, as the routine outlives the call that starts
// it.
Routine ShowTimeLeft(Ref<Image> ring, float left, float total, bool bySeconds, std::function<bool()> isMyTurn) {
    bool isWarned = false;
    while (ring) {
        left -= Engine::Get().GetDeltaTime();
        const bool isLate = (bySeconds ? std::trunc(left) : left) <= .2f * total;
        if (isLate && !isWarned && isMyTurn && isMyTurn()) {
            isWarned = true;
            CallBackFromPage(ring->GetNode(), "YOUR_TURN");
            Tell(eMsg::eTurnTimeWarn);
            // Whoever hears the warning may have removed the head, so the ring is asked for again
            // before it is used.
            if (!ring) co_return;
        }
        // A total of 0 shows an empty ring instead of dividing by zero.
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
    // Ring and robot sign stay as they are when a player is set; only an empty seat clears the
    // sign.
    mPlayerId = player->roleid();
    HeadImgLoad::FreshHead({mHead.Get(), false, player->headinfo().avator(), player->headinfo().icon()});
    // The own name is not written here, and stays what the node already shows.
    if (name && !RoleInfo::Instance()->isSelfId(mPlayerId))
        TextHelper::SetDetailToSimplify(name.Get(), PlayerName(player->headinfo().name(), kNameOnHead), -1, "");
}

void SeatHead::ShowTurn(float seconds) {
    StopTime();
    // The ring starts where the turn is by now: of 20 seconds with 5 spent, 15 are left and it is
    // three quarters full. More spent than given counts as 0, and without a table nothing is taken
    // off.
    const float left = std::max(0.f, seconds - (TableWeb::Now() ? TableWeb::Now()->GetTurns().GetSpent() : 0));
    if (!Tutorial::IsInTutorial() && mHead && mTime)
        mTimeCor = mHead->StartRoutine(ShowTimeLeft(mTime, left, seconds, mWarnsBySeconds, mIsMyTurn));
    Call("YOUR_TURN");
}

void SeatHead::Call(const char* words) {
    // Kept even if no toast follows, as DisableTime reads it later. Only the pointer is stored, so
    // the words must live as long as the head, as literals do.
    mCall = words;
    if (Tutorial::IsInTutorial() || !RoleInfo::Instance()->isSelfId(mPlayerId)) return;
    for (const char* early : {"TIPS_PJ_001", "SERVER_ERROR_135"}) TipsMessage::Withdraw(Localization::GetStr(early));
    if (mHead) CallBackFromPage(mHead->GetNode(), words);
}

void SeatHead::StopTime() {
    mTimeCor.Stop();
    mTimeCor = {};
    if (mTime) mTime->SetFill(0);
}

void SeatHead::DisableTime() {
    StopTime();
    if (RoleInfo::Instance()->isSelfId(mPlayerId)) TipsMessage::Withdraw(Localization::GetStr(mCall));
}

void SeatHead::SetRobotState(bool on) {
    ShowNode(mRobot, on);
}

}  // namespace cr
