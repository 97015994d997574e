#pragma once
#include <string>
#include <vector>

#include "engine/input.h"
#include "engine/tween.h"

namespace cr {

/// Easing curves that come with a template; others read them by place.
class AnimationCurveRepositor : public Component {
public:
    std::vector<std::shared_ptr<const Curve>> mCurves;
};

/// Turns for ever: about its upright axis like a coin, unless the speed says otherwise.
class Rotate : public Component {
public:
    Vec3 angle{0}, speed{0, 100, 0};  ///< degrees, and degrees a second
    void OnStart() override { angle = GetNode()->GetLocalEuler(); }
    void OnUpdate() override;
};

/// Clicks when it is pressed, unless its ButtonWarp does.
class ClickSound : public Component, public IPointerClick {
public:
    void OnPointerClick(PointerEvent&) override;
};

/// The picture beside it comes softly whenever it is switched on.
class ComesSoftly : public Component {
public:
    float seconds = .25f;
    void OnEnable() override;
    void OnDisable() override;

private:
    float mAlpha = -1;  ///< its own, while it comes
};

/// For languages that are written from the right: its children change sides, also those that come later, and its row or
/// grid begins at the right. A picture without children turns round: an arrow points on.
///
/// One rule for code. Things stand on their side from the moment they are made, and change it in the call that changes
/// the language. So an anchored place that code remembers, or takes from a number, is one as the template writes it,
/// from the left, and passes through Place on its way from the node and to it.
class Mirrored : public Component {
public:
    static bool IsRightToLeft();  ///< the player's language
    static Vec2 Place(const Node* n, Vec2 anchored);
    static void FollowLanguage();  ///< all that there is, shown or not

    void OnCreate() override;
    void OnChildrenChanged() override;

private:
    void Turn(bool fromRight);
    bool mIsPicture = false, mIsMirrored = false;
};

/// The same for one thing whose surroundings stay as they are: a cross stands where lines end.
class ChangesSide : public Component {
public:
    void OnCreate() override;
};

/// Keeps drags from what lies above its object.
class MaskDrag : public Component, public IDragBegin, public IDrag, public IDragEnd {
public:
    void OnDragBegin(PointerEvent&) override {}
    void OnDrag(PointerEvent&) override {}
    void OnDragEnd(PointerEvent&) override {}
};

/// The words of the sensitive-word filter that begin with the same letter, without it.
struct WordGroup {
    std::vector<std::string> groupList;
    void Add(std::string word) { groupList.push_back(std::move(word)); }
    int Count() const { return static_cast<int>(groupList.size()); }
    const std::string& GetWord(int index) const { return groupList.at(static_cast<size_t>(index)); }
};

}  // namespace cr
