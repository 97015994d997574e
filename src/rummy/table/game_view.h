#pragma once
#include <array>
#include <memory>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "core/button_warp.h"
#include "core/msg_mgr.h"
#include "core/number_show_ani.h"
#include "core/ui_base.h"
#include "rummy/table/game_data.h"
#include "rummy/table/heads.h"
#include "table/scene.h"

namespace cr {

class game_view;
class Gin3DPosModel;
class GinTableModel;
class ShowPileAreaModel;

/// A part of a table's view. Parts are made by the game's creator, initialised and closed in their order, and react to
/// the bus in that order too.
struct IGameViewFunctionModel {
    virtual ~IGameViewFunctionModel() = default;
    virtual void Init(game_view& view) = 0;
    virtual void Close() = 0;
};

/// A panel in the middle of the table.
struct IGameCenter {
    virtual ~IGameCenter() = default;
    virtual void InitCenter(game_view& view) = 0;  ///< the table stands: take your place on it
    virtual void Show() = 0;
    virtual void Hide() = 0;
    virtual Node* GetPrint() const = 0;  ///< it keeps its size on the felt, whatever the screen
};

/// Hears from the view what happened to the hand.
struct IGroupCardFunc {
    virtual ~IGroupCardFunc() = default;
    virtual void ForceDiscardCard(const GinVodiData& card) = 0;
    virtual void PickCard(const GinVodiData& card) = 0;
    virtual void DiscardCard(const GinVodiData& card) = 0;
    virtual void DestoryAll() = 0;
};

/// Shows what players say, beside their heads.
struct IChatPop {
    virtual ~IChatPop() = default;
    virtual void ShowPop(const gin::game::RoomChat& chat) = 0;
};

using HeadParents = std::array<Node*, 6>;
using HeadInfos = std::array<std::unique_ptr<GameViewHeadInfo>, 6>;

/// What makes a table the one of its game.
struct IGameViewCreator {
    virtual ~IGameViewCreator() = default;
    virtual void Init(game_view& view) = 0;  ///< adds the game's parts
    virtual HeadInfos CreateHead(const HeadParents& parents) = 0;
};

/// The table of every rummy game. It knows no rules: it lays out what IGameData says, when the bus says so.
class game_view : public UIBase, public IMsg {
public:
    static inline Ref<game_view> mIns;

    /// The nodes of the template that several parts work with, by their names. What belongs to one part, it finds
    /// itself.
    struct Nodes {
        // On the table
        Ref<Node> secondView_tr, Head3_tr, circleBlure_tr, Pointer_tr, pileCard_tr, Table_tr, ThrowCardParent_tr,
            MaskImge_tr, GinLock_tr, InitCardPos_tr, CardPos_tr, warnPick_tr, backCardParent_tr, Clock_tr;
        Ref<Text> declareTime_txt, NotifyBegin_txt;
        // On the screen
        Ref<Node> firstView_tr, HeadParent_tr, Head0_tr, Sort_tr, Start_tr, Invite_tr, Group_tr, ChipNum_tr, OutBtns_tr,
            selfDeclare_tr, RecordBtn_tr, Drop_tr, helpBtn_tr, chatBtn_tr, emojiBtn_tr, GinHelpBtn_tr, TopEv_tr,
            Down_tr, switchAssist_tr, BtnSwitchTable_tr, TableInfo_tr, throwBack_img, turn_tr, popParent_tr;
    } mNodes;
    /// Those that only the view itself changes.
    struct OwnNodes {
        Ref<Node> Head1_tr, Head2_tr, Head4_tr, Head5_tr, area_declare_tr, Joker_tr, TableBtnRoot_tr, GroupPos_tr,
            pickCardPos_tr, points, chatPop_tr, TableInfoRoot_tr;
        Ref<Text> RemainCard_txt, Point_txt, Coin_txt, chatPop_txt, WaitRival_txt;
    };

    // For stages and parts.
    void ShowWaitRivalText();
    void EndShowWaitRivalText();
    void InitCardOperatorAndGroupOperator(ICardOperator* oper);
    const std::vector<Ref<Node>>& ReCreatCardObs();
    void FreshPokes(CardValue picked);  ///< below 0: none
    void SetCardJokerShow();
    void EnableHistoryCardBtn();
    void ShowGameCenter(bool show);
    const Scene3dPosWarpItem& GetScenePos(e3DPos slot) const;
    void HideHandCard(bool immediately);
    void SetPointTxtNum(int num);
    void EnableGinKikeInfo(bool show, int num, std::string_view text);
    void DisableTopUIs();  ///< what lies over the table closes: the round ends
    void DisableAllTableThing();
    void SetBottomIconActive(bool show);
    void SetHeadSrcPos();
    void HideSideSeats();                           ///< two play, face to face
    ButtonWarp* getButton(const Node* node) const;  ///< none unless the view made it a button
    void PrivaterGameBegin();
    void RefPrivateGameBtn();
    void DiscardCard();

    NumberShowAni* mPointTxt() const { return mPointTxt_.Get(); }
    NumberShowAni* mCoinTxt() const { return mCoinTxt_.Get(); }  ///< the own money; what the game is played for
    IGameViewHead* mGameHead() const { return mGameHead_; }
    const HeadInfos& mHeadInfo() const { return mHeadInfo_; }  ///< by place, the own one first

    // The parts.
    void AddStaticFunctionModel();
    /// In their order; a game may leave some out.
    void AddGameViewFunction(std::vector<std::shared_ptr<IGameViewFunctionModel>> models);
    /// In place of the first of type T; false: there is none.
    template <class T>
    bool ReplaceFunc(std::shared_ptr<IGameViewFunctionModel> model) {
        for (auto& m : mModelFunctions_)
            if (dynamic_cast<T*>(m.get())) {
                m = std::move(model);
                return true;
            }
        return false;
    }
    /// The first that is a T, or none.
    template <class T>
    T* GetFunctionModel() const {
        for (auto& m : mModelFunctions_)
            if (auto* t = dynamic_cast<T*>(m.get())) return t;
        return nullptr;
    }

    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;
    void OnCreate() override;
    void OnHide() override;
    void OnRelease() override;
    void OnEnable() override { ShowTable(true); }
    void OnDisable() override { ShowTable(false); }
    bool IsAutoDisable() const override { return false; }

private:
    void CreateFunctionModels();
    void SplitView();
    void FitTable();
    void Refit();               ///< to another screen
    void ShowTable(bool show);  ///< what has left the view for the table comes and goes with it
    void PlaceOnTable();
    void ReleaseHand();
    void FreshTurn();
    void PickCard();
    void ShowRemainCards();
    void ForceDiscard();
    void FreshChatRedPoint();

    std::unordered_map<const Node*, Ref<ButtonWarp>> mBtns_;
    OwnNodes mOwn;
    Ref<NumberShowAni> mPointTxt_, mCoinTxt_;
    std::vector<Ref<Node>> mCardsOb_;
    std::vector<std::shared_ptr<IGameViewFunctionModel>> mModelFunctions_;
    std::vector<IGameCenter*> mGameCenters;  // these all are models too
    HeadInfos mHeadInfo_;
    Gin3DPosModel* m3DPoses_ = nullptr;
    GinTableModel* mTable_ = nullptr;
    ShowPileAreaModel* mShowPile_ = nullptr;
    IChatPop* mChatPop_ = nullptr;
    IGroupCardFunc* mCardGroupFunc = nullptr;
    IGameViewHead* mGameHead_ = nullptr;
    Tween mPickFlight_;
    Vec3 mFittedTo_{0};    ///< the camera's place, when the table's canvas took its own
    bool mIsHost = false;  ///< of a private table
    bool mIsSplit_ = false;
    bool mIsAnnounced_ = false;  ///< the round begins in some seconds
    CardValue mFlying_ = -1;     ///< the picked card, not in the hand yet
};

namespace GameViewUtil {

/// What is won or lost floats up in colours that read well on wood.
inline void SetMoneyLook(NumberShowAni& money, float rise) {
    money.mPositiveCol_ = Color::Hex(0x9dff8a);
    money.mNegativeCol_ = Color::Hex(0xff9a86);
    money.mRise_ = rise;
}

/// A head below each parent, from a template of the views.
HeadInfos CreateHeadTool(const HeadParents& parents, std::string_view name,
                         std::unique_ptr<GameViewHeadInfo> (*make)(Node*));
template <class Head>
HeadInfos CreateHeadTool(const HeadParents& parents, std::string_view name) {
    return CreateHeadTool(
        parents, name, +[](Node* n) -> std::unique_ptr<GameViewHeadInfo> { return std::make_unique<Head>(n); });
}

}  // namespace GameViewUtil

/// The places of the table for the view's parts.
class Gin3DPosModel : public IGameViewFunctionModel {
public:
    void Init(game_view& view) override;
    void Close() override;
    const Scene3dPosWarpItem& GetPos(e3DPos pos) const;
    const std::array<Scene3dPosWarpItem, 6>& MCardPoses_() const { return mCardPoses_; }
    const std::array<Scene3dPosWarpItem, 6>& MChipPoses_() const { return mChipPoses_; }
    Node* M3DParent_() const { return m3DParent_.Get(); }  ///< of what the parts put on the table
    virtual Node* mChip() const;                           ///< to be copied

private:
    std::array<Scene3dPosWarpItem, 6> mCardPoses_, mChipPoses_;
    Ref<Node> m3DParent_;
};

}  // namespace cr
