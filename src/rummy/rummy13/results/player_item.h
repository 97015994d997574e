#pragma once
#include "core/ui_base.h"
#include "core/view_nodes.h"
#include "engine/text.h"
#include "rummy/cards/hand_groups.h"

namespace gin::game {
class PlayerSettle;
}

namespace cr {

/// One player's row in the result of a round: who it is, what the round brought, and the hand as it lay at the end.
class PlayerItem : public Component {
public:
    struct sizeConfig {
        float mMarginOffset, mCardWidth, mCardInter, mGroupInter, mCardHeight;
        float mSeconds;  ///< of a card's flight
    };

    PlayerItem() : PlayerItem(sizeConfig{10, 54, 32, 15, 78, .4f}) {}

    void OnCreate() override { mNodes = kNodes.Find(GetNode()); }
    void SetPlayerData(const gin::game::PlayerSettle& settle, bool needAni, int joker, int gameType);
    void ShowHouseShare();  ///< the line below what was won

protected:
    explicit PlayerItem(const sizeConfig& size) : mSize(size) {}

private:
    void FreshInfo(const gin::game::PlayerSettle& settle, int gameType);
    void GroupMoveCor(const GinVodiGroups& hand, float interval);
    void SetGroupOuterColor(const GinVodiGroup& group, float left, float width, float wait);
    /// The melds as they are, all stray cards together at the end.
    static std::vector<GinVodiGroup> GetShownGroups(const GinVodiGroups& hand);

    const sizeConfig mSize;
    struct Nodes {
        Ref<Image> ground, red, green, face, sign, box;
        Ref<Text> name, purse, title, points, sum, total, note;
        Ref<Node> own, sumGround, strip, outline;
    } mNodes;
    static const ViewNodes<Nodes> kNodes;
    static const ViewPaths kInPrix;  ///< the tournament's template has them too
};

/// A tournament's row has larger cards.
class PrixPlayerItem : public PlayerItem {
public:
    PrixPlayerItem() : PlayerItem(sizeConfig{10, 90, 32, 15, 130, .5f}) {}
};

}  // namespace cr
