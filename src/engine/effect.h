#pragma once
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/graphic.h"
#include "engine/tween.h"

namespace cr {

/// Named time lines over the nodes below: the moving table effects. They are written in the template:
///     effect = { win = { length = 1.2, { node = "star", what = "scale", keys = { {0, 0}, {0.3, 1.2}, {0.5, 1} } } } }
/// Values count from the pose before the first play: places and turns are added to it, scales and alpha multiply it.
class Effect : public Component {
public:
    struct Track {
        std::string node;  ///< path from here; a missing one is skipped
        enum eWhat { eX, eY, eScaleX, eScaleY, eScale, eTurn, eAlpha, eVisible, eSprite } what = eX;
        Curve curve;
        std::vector<std::pair<float, SpritePtr>> sprites;  ///< each from its time on
    };
    struct Line {
        float length = 0;
        std::vector<Track> tracks;
    };
    std::shared_ptr<const std::map<std::string, Line>> lines;

    /// A missing name is harmless: false, and `then` is not called.
    bool Play(const std::string& name, bool loop = false, Action then = {});
    void Reset();  ///< stops, and every node is as it was before the first play
    bool IsPlaying() const { return !mName.empty(); }
    float speed = 1;

    void OnUpdate() override;
    void OnCloned(const CloneMap& map) override;

private:
    struct Pose {
        Ref<Node> node;
        Vec3 position, scale, euler;
        float alpha;
        bool active;
        SpritePtr sprite;
    };
    const Line* Find(const std::string& name) const;
    const Pose& GetPose(Node* n);
    void Apply(float time);
    std::string mName;
    float mTime = 0;
    bool mLoop = false;
    Action mThen;
    std::vector<Pose> mPoses;
};

}  // namespace cr
