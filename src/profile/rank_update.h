#pragma once
#include "core/pop_page.h"
#include "core/view_nodes.h"
#include "engine/text.h"
#include "profile/season.h"

namespace gin::game {
class SeasonInfoUpdateData;
}

namespace cr {

class Sequence;
class Slider;

/// Shows once how the last game has moved the player on the season's ladder, and goes by itself.
class rankUpdate_view : public PopPage {
public:
    static bool IsOpenRankUpdateView();  ///< the player is on another row now

    bool IsFullScreenView() const override { return false; }
    void OnCreate() override;
    void OnShow(const Args& args) override;
    void OnHide() override;

private:
    void ShowStart(const gin::game::SeasonInfoUpdateData& change, bool isUp);
    float ChangeTier(Sequence& s, int row, bool isUp);
    float ChangeStars(Sequence& s, int from, int to);
    void CountPoints(Sequence& s, const gin::game::SeasonInfoUpdateData& change);
    void MoveStars(int first, int end, bool isUp);
    void ShowPoints(int64_t points, int target);

    struct Nodes {
        Ref<Node> shade, head;
        std::array<Ref<Node>, SeasonManager::kStars> stars;
        Ref<Text> name, change, gold;
        Ref<Slider> bar;
        Ref<Text> points;
    } mNodes;
    static const ViewNodes<Nodes> kNodes;
};

}  // namespace cr
