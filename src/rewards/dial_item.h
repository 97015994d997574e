/*
 * Holds what one card of the wheel shows, its tilt and place, and the state of its flight and its
 * floating.
 */
#pragma once
#include "core/view_nodes.h"
#include "engine/delegate.h"
#include "engine/image.h"
#include "engine/node.h"
#include "engine/text.h"

namespace cr {

/// One result of the wheel: it flies from above to its place, and floats there.
class diaRewardItem : public Component {
public:
    enum eKind { eGold, eTimes, eAgain, eTable };
    struct Data {
        eKind type = eGold;
        // For gold the amount, for eTimes the factor, shown as X and the number. The other kinds
        // do not show it.
        int contNum = 0;
    };

    void InitData(const Data& data, int slot, Vec3 place, Action arrived);
    void SetCombineItemData(int64_t amount);  ///< what both results are together
    void SetFloating(bool on);
    void Straighten();
    bool IsAnimationFinished() const { return isCurAniFinish; }
    const Data& GetData() const { return mCurItemData; }
    void OnUpdate() override;

private:
    void ShowLooks();
    void SetGround(int ground, int halo);
    void StartAniamition(Action arrived);

    struct Nodes {
        Ref<Image> ground, halo;
        Ref<Node> onlyText;
        Ref<Text> content;
        Ref<Node> withPicture;
        Ref<Image> picture;
        Ref<Text> amount;
    } mNodes;
    static const ViewNodes<Nodes> kNodes;
    Data mCurItemData;
    // 0 tilts and circles one way, another slot the other way; -1 until InitData.
    int itemIndex = -1;
    // The tilt is in degrees, the angle on the circle in radians.
    float rotateOffest = 5, _tmpAngle = 0;
    Vec3 itemInitPos{0}, orgCenterPos{0};
    bool isCurAniFinish = false, mIsFloating = false;
};

}  // namespace cr
