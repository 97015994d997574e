#pragma once
#include <memory>
#include <vector>

#include "core/msg_mgr.h"
#include "core/pop_page.h"
#include "engine/tween.h"
#include "net/answers.h"

namespace gin::role {
class RetSignIn;
}

namespace cr {

/// One of the seven days, 1 to 7.
class sevenDaySignItem : public Component {
public:
    int selfIndex = 1;
    void InitData(Node* parent, int index, int shouldGain, bool signedToday);
    void RefreshData(int shouldGain, bool signedToday);
    void SetFrameShow(bool on);

private:
    void UpdateShow();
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
    void Close() override;
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;

private:
    void InitData();
    void ReadDay();
    void ShowToday();
    void RefreshDataShow(int day, bool canCollect);
    void FreshAdmobItem();
    void ShowVideo(bool loaded);
    void RefreshData();
    void OnClickReward();
    void OnClickVideo();
    void ResponseGetRewards(const gin::role::RetSignIn& answer);
    void OnClickSignItem(int day);

    std::vector<Ref<sevenDaySignItem>> sevenDaySignItemList;
    int curShoudSignIndex = 1;
    bool nowSigned = false;
    Tween _loadingAdTween;
    std::unique_ptr<Answers> mAnswers;
};

}  // namespace cr
