#pragma once
#include <string_view>

#include "core/ui_base.h"
#include "core/view_nodes.h"
#include "engine/tween.h"

namespace cr {

/// The end of a whole game: a page for who has won it, one for everybody else, and another game if the player likes.
/// After a while it leaves the table by itself.
class GameResultView : public UIBase {
public:
    void OnCreate() override;

protected:
    /// settleTime: the key of the seconds in the table "single_value".
    explicit GameResultView(const char* settleTime) : mSettleTime(settleTime) {}

    /// The winner's page shows the own head, and counts the coins.
    void Fill(bool hasWonPage, int64_t coins);
    /// Where no other game can follow.
    void OfferOnlyToLeave();
    void ShowView();
    void ClosePage();
    /// Both close the page too.
    virtual void Leave() = 0;
    virtual void NewGame() = 0;

private:
    void AskToLeave();
    void CountDown();

    struct Nodes {
        Ref<Node> won, rest, stars, light, coins;
        std::array<Ref<Node>, 2> leave, again;
        std::array<Ref<Text>, 2> seconds;
        Ref<Image> head;
    } mNodes;
    static const ViewNodes<Nodes> kNodes;
    static const ViewPaths kInGin;  ///< gin's template has them too
    const char* const mSettleTime;
    Tween surplusTween;
    int mSeconds = 0;
};

}  // namespace cr
