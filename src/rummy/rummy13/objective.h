#pragma once
#include "engine/image.h"
#include "engine/text.h"
#include "rummy/table/bus_model.h"

namespace cr {

/// What a hand needs before it can be declared, ticked off as it gets there: an open panel, or folded to three marks.
class Gin13ObjectiveModel : public BusModel, public Tracked {
public:
    Gin13ObjectiveModel() : BusModel({eMsg::eCalcedGin13Groups, eMsg::eHideObjective}) {}
    void Open(bool open, bool animate);

    struct Nodes {
        Ref<Node> Helper_tr, Helper1_tr, HelpRightBtn_tr, HelpLeftBtn_tr;
        Ref<Text> HelpPure_txt, HelpSeq_txt, HelpScore_txt;
        Ref<Image> HelpPure_img, HelpSeq_img, HelpScore_img, HelpPureTog_img, HelpSeqTog_img, HelpScoreTog_img;
        Ref<Image> HelpGreen_img, HelpGray_img, TogGreen_img,
            TogGray_img;  ///< how a mark looks when it is met, and not
    };

private:
    /// A pure sequence, a second one, nothing left over.
    struct Goals {
        bool pure = false, second = false, score = false;
    };
    static constexpr float mPosHide = -300, mPosShow = 296;

    void OnInit(game_view& view) override;
    void OnClose() override { mTween_.Kill(); }
    void OnMsg(eMsg id, const Extra& extra) override;
    void Click(bool open);
    void FreshHelp();
    void popShow();
    void FreshDisplay() const;
    static Goals GetGoals();

    Nodes mNodes;
    Tween mTween_;  ///< opens the panel for a moment
    Goals mShown_;  ///< those it was last opened for
    bool mIsOpen = false;
};

/// Whether the panel stays open, on this device; a bubble tells about it once.
class Gin13AssistantModel : public IGameViewFunctionModel {
public:
    void Init(game_view& view) override;
    void Close() override {}
    static bool HasAssist();

private:
    static void GetAssitPopItem(game_view& view);
};

/// Only some tables show the discards and the objectives.
class Gin13ViewOpt : public IGameViewFunctionModel {
public:
    void Init(game_view& view) override;
    void Close() override {}
};

/// The last minutes of the day's tournament.
class countdownModel : public IGameViewFunctionModel {
public:
    void Init(game_view& view) override;
    void Close() override {}
};

}  // namespace cr
