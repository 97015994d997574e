/*
 * Asks before a player gives up a seat, and keeps the question in step with its price. Ask goes at
 * once if nothing is lost; else Open puts up a box, kept in sBox, and a PriceWatch on the box's
 * node asks for the price at each update. Open closes an earlier question first, so that sBox
 * refers to the latest.
 */
#include "table/way_out.h"

#include "core/localization.h"
#include "core/message_box.h"
#include "core/pop_ui_animation.h"
#include "core/ui_manager.h"
#include "engine/canvas.h"
#include "lobby/view_parts.h"
#include "table/table_web.h"

namespace cr {
namespace {

constexpr const char *kLeaves = "ROOM_LEAVE", *kSwitches = "GV_12";

Ref<comPopWindow_view> sBox;

void Open(const char* title, const std::string& words, const char* button, Action go) {
    WayOut::Close();
    const auto text = Localization::GetStr;
    sBox = dynamic_cast<comPopWindow_view*>(UIManager::Instance()->OpenMessageBox(
        text(title), words, std::move(go), text(button), [] {}, text("GV_PLAY_ON")));
    // The cast gives null if no such box came up; Ask tests sBox again for the same reason.
    if (!sBox) return;
    sBox->WarnOfSure();
    sBox->Get<Canvas>()->SetOrder(AndroidBackMessageBox::kOrder);  // the key asks while a link is waited for, too
}

std::string Describe(WayOut::eWay way, const LeavingPrice& price) {
    // Goes before the sum, which may be out of date by then. With a known sum of 0, cards in hand
    // still get words of their own.
    if (price.isUnknown) return Localization::GetStr("EXIT_UNKNOWN");
    if (price.sum <= 0) return Localization::GetStr(price.hasCards ? "EXIT_CARDS" : "EXIT_FREE");
    // Indexed by LeavingPrice::eMoney, so the order must stay gold, gems, chips.
    constexpr const char* kSums[] = {"EMAIL_REWARD_2", "EMAIL_REWARD_3", "SUM_CHIPS"};
    const char* words = price.isPaid ? "EXIT_tips_3" : way == WayOut::eLeave ? "EXIT_tips_1" : "EXIT_tips_2";
    return Localization::Format(words, Localization::Format(kSums[price.money], Amount(price.sum)));
}

/// The table plays on behind the question, and the price with it.
class PriceWatch : public Component {
public:
    void Watch(WayOut::eWay way, std::function<LeavingPrice()> price) {
        mWay = way;
        mPrice = std::move(price);
        mShown = mPrice();
    }
    void OnUpdate() override {
        const LeavingPrice now = mPrice();
        // The whole price is compared: a change of hasCards or isUnknown alone renews the words,
        // too.
        if (now == mShown) return;
        Node* sure = GetNode()->Find("ViewNode_tr/btnSure_tr");
        // A rise from 100 to 150 calls ComeUp; a fall from 150 to 100 only changes the words.
        if (sure && now.sum > mShown.sum) ComeUp(sure);  // nobody has agreed to that yet
        mShown = now;
        GetNode()->Get<comPopWindow_view>()->ShowContent(Describe(mWay, now));
    }

private:
    WayOut::eWay mWay = WayOut::eLeave;
    std::function<LeavingPrice()> mPrice;
    LeavingPrice mShown;
};

}  // namespace

void WayOut::Ask(eWay way, std::function<LeavingPrice()> getPrice, Action go) {
    auto price = [getPrice = std::move(getPrice)] {
        LeavingPrice known = getPrice();
        const bool isCut = Visit::Get().Where() == Visit::eLinkLost;  // cards may be dealt meanwhile
        // Overwrites whatever the game has put there. IsHere is asked first, since Now is used
        // only where a connection to a table exists.
        known.isUnknown = TableWeb::IsHere() && (isCut || TableWeb::Now()->IsBack());
        return known;
    };
    const LeavingPrice now = price();
    if (now.IsFree()) return go();
    const bool leaves = way == eLeave;
    Open(leaves ? "GV_11" : "GV_12", Describe(way, now), leaves ? kLeaves : kSwitches, std::move(go));
    if (sBox) sBox->GetNode()->Add<PriceWatch>()->Watch(way, price);
}

void WayOut::AskFor(const std::string& words, Action go) {
    Open("GV_11", words, kLeaves, std::move(go));
}

void WayOut::Close() {
    if (sBox) UIManager::Instance()->CloseView(sBox->GetNode()->GetName(), sBox.Get());
}

}  // namespace cr
