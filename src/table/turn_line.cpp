#include "table/turn_line.h"

#include "engine/text.h"

namespace cr {

void TurnLine::Say(std::string words) {
    mWords = std::move(words);
    Show();
}

void TurnLine::Remark(std::string words) {
    constexpr float kReading = 3.5f;
    mRemark = std::move(words);
    Show();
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
