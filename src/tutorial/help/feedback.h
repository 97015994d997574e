#pragma once
#include "core/msg_mgr.h"
#include "core/pop_page.h"
#include "core/singleton.h"
#include "core/view_nodes.h"
#include "engine/text.h"

namespace cr {

class TextField;

/// Asks for a rating, once the player knows the card room: not on the first visit to the lobby, and after two games.
/// Who closes it is asked again by the next lobby.
class FeedBackModel : public Singleton<FeedBackModel>, public IMsg {
public:
    void Init() override;
    void ReleaseIns() override;
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;
    bool isFirstTimeCreate() const { return mTimes < 1; }

private:
    friend Singleton;
    FeedBackModel() = default;
    int mTimes = 0;  ///< that the lobby has opened in this run
};

/// Up to five stars and a few words, for some gold.
class feedback_view : public PopPage {
public:
    bool IsFullScreenView() const override { return false; }
    void OnCreate() override;

private:
    void StarsOnClick(int star);
    void OkBtnOnClick();
    struct Nodes {
        Ref<Node> close;
        Ref<Text> reward;
        Ref<TextField> words;
        Ref<Node> send;
        std::array<Ref<Node>, 5> stars, litStars;
    } mNodes;
    static const ViewNodes<Nodes> kNodes;
    int mStar = 0;
};

}  // namespace cr
