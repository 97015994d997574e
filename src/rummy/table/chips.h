#pragma once
#include "rummy/table/game_view.h"

namespace cr {

/// A pile of chips on the table, and the amount that rides below it. A part of the amount's node.
class ChipNumber : public Component {
public:
    /// Both appear hidden. The chips become this object's: they go with it.
    static ChipNumber* CreateChipNumber(Node* chip, Node* number);

    void mNum(int64_t amount);
    void mEnable(bool on);       ///< chips and amount
    void EnableNumber(bool on);  ///< the amount alone
    Node* mChip() const { return mChip_.Get(); }
    Text* GetText() const { return mText_.Get(); }
    Sequence GetShowSeq();  ///< the pile grows out of the table, then its amount shows
    void ShowEffect();
    void DestroyChip() { GetNode()->Destroy(); }

    void OnCreate() override;
    void OnLateUpdate() override;
    void OnDestroy() override;

private:
    Ref<Node> mChip_;
    Ref<Text> mText_;
    static constexpr Vec3 kNowhere{1e9f};
    Vec3 mFollowed = kNowhere;
};

/// The chips of a round, for who takes them at its end. Each table view begins a new one.
struct Chip3dInfo : IGlobalData {
    std::vector<Ref<ChipNumber>> mEachChips;
    Ref<ChipNumber> mDropNum;  ///< the one pile of all who dropped or left
    int getGlobalDataKey() const override { return eChipNumber; }
    static std::shared_ptr<Chip3dInfo> Get() { return GlobalData::Instance()->GetSingleData<Chip3dInfo>(eChipNumber); }
};

/// In front of a player's head; none when there is one already.
ChipNumber* CreatePlayerChipNumber(game_view& view, GameViewHeadInfo& head);

}  // namespace cr
