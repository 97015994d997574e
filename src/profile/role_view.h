#pragma once
#include <memory>
#include <string>

#include "core/msg_mgr.h"
#include "core/pop_page.h"
#include "core/view_nodes.h"
#include "engine/image.h"
#include "engine/text.h"
#include "lobby/view_inputs.h"
#include "net/answers.h"

namespace gin::common {
class FriendRequestStatus;
}
namespace gin::role {
class GetSeasonData;
class ResultBlackList;
class SendFriendGiftRes;
}  // namespace gin::role

namespace cr {

class HeadPanel;
class SeasonPage;

/// One player: who they are, how they play, their season; and what the player may do with them, as giving gems.
/// Whoever opens it has chosen the player (RoleDisplayInfo::GetSelected).
class roleinfo_view_v2 : public PopPage, public IMsg {
public:
    bool IsFullScreenView() const override { return false; }
    void OnCreate() override;
    void OnShow(const Args& args) override;
    void OnRelease() override;
    void OnUpdate() override;
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;

    const RoleDisplayInfo& GetShown() const { return mShown; }
    void ShowCard(bool on);  ///< or a panel in its place
    void ShowHead();

private:
    enum eTabEnum { eInformation, ePerformance, eSeason, eSendGift, kTabs };

    bool IsSelf() const;
    void Fill(bool isFriend);
    void SelectTab(eTabEnum tab);
    void OnClickTab(eTabEnum tab);
    void ShowAmounts();
    void ShowTableTime();
    void ShowRedPoints();
    void Fold(Action gone) override;

    void OnClickLevel();
    void AddFriend();
    void RemoveFriend();
    void AddBlackList();
    void OnFriendStatus(const gin::common::FriendRequestStatus& answer);
    void OnFriendRemoved(const gin::common::FriendRequestStatus& answer);
    void OnBlackList(const gin::role::ResultBlackList& answer);
    void OnSeason(const gin::role::GetSeasonData& answer);

    void ShowGifts();
    bool MayGive();  ///< says why not
    void Give(int index);
    void OnGift(const S2CMsgData& data);

    struct Nodes {
        Ref<Node> mask, card, close;
        Ref<Text> title;
        std::array<Ref<Node>, kTabs> tabs, tabMarks, pages;
        Ref<Node> seasonPoint, head;
        Ref<Image> picture;
        Ref<Node> edit;
        Ref<Text> name, id;
        Ref<Node> star;
        Ref<Text> level;
        Ref<Node> befriend, unfriend, block;
        std::array<Ref<Node>, 2> purses;  ///< by the pages of the store
        Ref<Text> gold, gems, bestWin, rounds, tableTime;
        Ref<Image> tier;
        Ref<Text> tierName, played, won, lost, rate;
        std::array<Ref<Node>, 4> gifts;
        std::array<Ref<Text>, 4> giftGems;
        Ref<Node> aboutLevel;
        Ref<Text> levelWords;
        Ref<Node> heads;
    } mNodes;
    static const ViewNodes<Nodes> kNodes;
    RoleDisplayInfo mShown;
    std::unique_ptr<Answers> mAnswers;
    eTabEnum _curTab = eInformation;
    bool mIsFilled = false;
    bool mRemoves = false;   ///< the friend, when the server says so
    int64_t mTableTime = 0;  ///< seconds, as shown
    Ref<SeasonPage> mSeason;
    Ref<HeadPanel> mHeads;
};

}  // namespace cr
