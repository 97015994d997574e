#pragma once
#include "rummy/table/heads.h"

namespace cr {

/// With the player's money and a sign across the head.
class GameView13HeadInfo : public GameViewHeadInfo {
public:
    explicit GameView13HeadInfo(Node* root);
    void SetHead(WarpPlayer* player) override;

    Ref<Node> mObserver;  ///< only watches
};

class GameViewPRIX13HeadInfo : public GameView13HeadInfo {
public:
    using GameView13HeadInfo::GameView13HeadInfo;
};

/// With the points of the pool.
class GameViewPool13HeadInfo : public GameViewHeadInfo {
public:
    explicit GameViewPool13HeadInfo(Node* root);
    void SetHead(WarpPlayer* player) override;

    Ref<Node> pointRoot;
    Ref<Text> pointTxt, mLostPointTxt;
};

}  // namespace cr
