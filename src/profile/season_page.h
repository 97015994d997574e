#pragma once
#include <array>
#include <memory>

#include "core/view_nodes.h"
#include "engine/image.h"
#include "engine/node.h"
#include "engine/text.h"
#include "net/answers.h"
#include "profile/season.h"

namespace gin::common {
class SeasonGotStatus;
class SeasonRewardInfo;
}  // namespace gin::common
namespace gin::role {
class SeasonRankDataS2C;
}

namespace cr {

class RecyclingList;
class Slider;

/// The player's own season: how far up the ladder, what waits to be collected, and who leads.
class SeasonPage : public Component {
public:
    void OnCreate() override;
    void Ask();  ///< for the leaders, until they are known
    void SetBoxes(const gin::common::SeasonRewardInfo& boxes);

private:
    void ShowStanding();
    void ShowBox(int index);
    void Claim(int index);
    void ShowRules();
    void OnRanking(const gin::role::SeasonRankDataS2C& answer);
    void OnClaimed(const gin::common::SeasonGotStatus& answer);

    static constexpr int kBoxes = 4;
    struct Nodes {
        Ref<Node> head;
        Ref<Image> ground;
        Ref<Text> name, time, number;
        Ref<Slider> bar;
        Ref<Text> points;
        std::array<Ref<Node>, kBoxes> boxes;
        std::array<Ref<Image>, kBoxes> boxIcons;
        std::array<Ref<Node>, kBoxes> takenMarks;
        Ref<Text> place;
        Ref<Node> nobody;
        Ref<RecyclingList> list;
        Ref<Node> row;
    } mNodes;
    static const ViewNodes<Nodes> kNodes;
    Answers mAnswers;
    std::array<eSeasonRewardState, kBoxes> _finishState{};
    std::array<double, kBoxes> mClaimed{};  ///< until then, an answer may come
    std::shared_ptr<const gin::role::SeasonRankDataS2C> _rankListInfo;
};

}  // namespace cr
