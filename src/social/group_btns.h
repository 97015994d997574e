#pragma once
#include "core/button_warp.h"
#include "engine/image.h"

namespace cr {

class GroupBtns;

/// One of several buttons of which the last pressed looks chosen.
class GroupBtn : public ButtonWarp {
public:
    using Look = std::function<void(bool isChosen)>;

    static GroupBtn* Get(Node* ob, GroupBtns& group, Look look);
    void SetBtnState(eBtnState) override {}  ///< it can always be pressed
    ButtonWarp* SetClickFunc(PointerCall click) override;
    void Show(bool isChosen) const {
        if (mLook) mLook(isChosen);
    }

    /// The text is one whose colours follow the picture; it may be missing.
    static Look ChangeSprite(Image* image, std::string chosen, std::string plain, Text* text = nullptr);
    static Look ChangeBackAlpha(Image* image);

private:
    Ref<GroupBtns> mGroup;
    Look mLook;
};

class GroupBtns : public Tracked {
public:
    void Select(GroupBtn* button);

private:
    Ref<GroupBtn> mNow;
};

}  // namespace cr
