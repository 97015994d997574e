#pragma once
#include <array>
#include <vector>

#include "core/msg_mgr.h"
#include "core/view_nodes.h"
#include "rummy/gin10/results/gin_results.h"
#include "table/card_widget.h"

namespace cr {

/// The end of a round, replayed on the table: both hands are laid out, cards are laid off, the points go to the winner.
/// Then the next round follows, or the result of the game. It can be closed, and the table can go, at any moment.
///
/// The stage that ends the round makes the template "ginJiesuanView", adds this and calls InitData, once.
class ginJiesuanView : public Component, public IMsg {
public:
    static inline Ref<ginJiesuanView> mIns;  ///< the last one made

    void InitData(const ginJiesuanData& round);
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;

private:
    struct JieSuanCardItem {
        Ref<GinVodiMono> mIns;
        int mFixCardIndex = -1;  ///< the layoff it belongs to
        bool mIsCopy = false;    ///< keeps the place of a laid-off card in the declarer's meld
    };
    /// A player's part of the board.
    struct Side {
        std::vector<std::vector<JieSuanCardItem>> mMeldGroup;
        std::vector<JieSuanCardItem> mDeadwoodGroup;
        Ref<Node> mMeldArea, mDeadwoodArea, mChipPoint, mWinnerMark, mLoserMark, mScore;
        Ref<Text> mChipPoints, mScorePoints;
        Ref<Image> mHead;
        int mPointValue = 0, mTotalPointValue = 0;
        Vec2 mPointOrgPos{0}, mPointTargetPos{0};
        std::shared_ptr<const Curve> mPointAniCurve;
    };
    struct Nodes {
        Ref<Node> felt, close, share, layoffs, gin, undercut, jackpot, next;
        Ref<Text> title, reason, worth, seconds;
    } mNodes;
    static const ViewNodes<Nodes> kNodes;
    static ViewNodes<Side> SideNodes(const std::string& cards, const std::string& head);
    static const std::array<ViewNodes<Side>, 2> kSides;

    struct Row {
        float mWidth, mStep;
        Vec2 At(int card) const;
    };

    void BindCom();
    void InitJieSuanCardsData(const ginJiesuanData& round);
    void InitShow(const ginJiesuanData& round);
    static std::vector<Vec2> GetMeldPlaces(const std::vector<std::vector<JieSuanCardItem>>& groups);
    static Row GetRow(int cards, const Node* area);
    void Place(const JieSuanCardItem& card, Node* area, Vec2 to, bool isSelf, float delay);
    Wait Pause(float seconds) const { return Seconds(mIsHurried ? 0 : seconds); }

    /// From the first card to what comes after the round.
    Routine Show();
    Routine InitShowArea(bool isSelf);
    Routine FixCardAni();
    Routine ChipPointAni();
    Routine GinEffectAni();
    Routine JackpotAni();
    Routine NextRoundSurplusAni();
    void ShowTotal(const Side& side, int points);
    void ShowResult();
    void GoOn();
    void ReleaseData();
    void OnClickClose();

    Side& Of(bool isSelf) { return mSides[isSelf]; }
    Side& Winner() { return Of(mIsWin); }
    Side& Loser() { return Of(!mIsWin); }

    std::array<Side, 2> mSides;  ///< the opponent's, the own
    std::vector<std::shared_ptr<const Curve>> mCurves;
    bool mIsHurried = false;  ///< touched: only the outcome is of interest
    bool mIsJieSuan = false, mIsWin = false, mIsGin = false, mIsRoundEnd = false;
    int mTotalChipValue = 0, mFixCount = 0;
};

}  // namespace cr
