/*
 * Declares one day's tile and the page that holds seven of them. The page reads the sign-in state
 * and passes it to the tiles, which keep copies and change only when RefreshData is called.
 */
#pragma once
#include <memory>
#include <vector>

#include "core/msg_mgr.h"
#include "core/pop_page.h"
#include "core/view_nodes.h"
#include "engine/image.h"
#include "engine/text.h"
#include "engine/tween.h"
#include "net/answers.h"

namespace gin::role {
class RetSignIn;
}

namespace cr {

/// One of the seven days, 1 to 7.
class sevenDaySignItem : public Component {
public:
    // Set from a zero-based index in InitData; the page compares it with the chosen day to place
    // the frame.
    int selfIndex = 1;
    void InitData(Node* parent, int index, int shouldGain, bool signedToday);
    void RefreshData(int shouldGain, bool signedToday);
    void SetFrameShow(bool on);

private:
    void UpdateShow();
    struct Nodes {
        Ref<Image> ground;
        Ref<Node> past, light, taken, frame;
        Ref<Text> day, reward;
        Ref<Image> coins;
    } mNodes;
    static const ViewNodes<Nodes> kNodes;
    int mCurShouldGainDayIndex = 1;
    bool mCurDaySigned = false;
};

/// Gold for coming back, day by day; twice as much for who watches a video.
class sevenDayDaily_view : public PopPage, public IMsg {
public:
    bool IsFullScreenView() const override { return false; }
    void OnCreate() override;
    void OnShow(const Args& args) override;
    void OnRelease() override;
    // Also logs a departure that leaves the reward behind.
    void Close() override;
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;

private:
    void InitData();
    void ReadDay();
    void ShowToday();
    // Shows the amounts for the given day, which need not be today; canCollect decides whether the
    // buttons work.
    void RefreshDataShow(int day, bool canCollect);
    void FreshAdmobItem();
    void ShowVideo(bool loaded);
    void RefreshData();
    void OnClickReward();
    void OnClickVideo();
    void ResponseGetRewards(const gin::role::RetSignIn& answer);
    void OnClickSignItem(int day);

    struct Nodes {
        Ref<Node> mask, close;
        Ref<Text> title;
        Ref<Node> days, collect;
        Ref<Text> reward;
        Ref<Node> more, watch;
        Ref<Text> twice;
        Ref<Node> loading;
        Ref<Text> loadingWords;
    } mNodes;
    static const ViewNodes<Nodes> kNodes;
    // Filled in InitData in order of days and emptied in OnRelease.
    std::vector<Ref<sevenDaySignItem>> sevenDaySignItemList;
    // Today's day from 1. It stays the same after signing; nowSigned then tells that it is done.
    int curShoudSignIndex = 1;
    bool nowSigned = false;
    // Runs only while a video is awaited and today is unsigned.
    Tween _loadingAdTween;
    std::unique_ptr<Answers> mAnswers;
};

}  // namespace cr
