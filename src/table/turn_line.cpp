/*
 * Shows one line of text: the standing words of Say(), covered for 3.5 seconds by a remark, such
 * as the one after eForceDiscard. With both empty the node is hidden.
 */
#include "table/turn_line.h"

#include "core/localization.h"
#include "engine/text.h"
#include "table/table_web.h"

namespace cr {

void TurnLine::OnCreate() {
    MsgMgr::Instance()->Regist(eMsg::eForceDiscard, this);
}

bool TurnLine::HandleMsg(int, eMsg, const Extra&) {
    if (!TableWeb::IsRebuild()) Remark(Localization::GetStr("TURN_TIME_OUT"));
    return false;
}

void TurnLine::Say(std::string words) {
    mWords = std::move(words);
    Show();
}

void TurnLine::Remark(std::string words) {
    constexpr float kReading = 3.5f;
    mRemark = std::move(words);
    Show();
    // A second remark within the 3.5 seconds must stop the first one's timer, or that would clear
    // the new words too early.
    mPause.Kill();
    mPause = After(kReading, [this] {
                 mRemark.clear();
                 Show();
             }).SetOwner(GetNode());
}

void TurnLine::Show() {
    const std::string& words = mRemark.empty() ? mWords : mRemark;
    GetNode()->SetActive(!words.empty());
    if (auto* text = GetNode()->GetInChildren<Text>(true); text && !words.empty()) text->SetText(words);
}

}  // namespace cr
