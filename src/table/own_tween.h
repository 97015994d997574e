#pragma once
#include "engine/tween.h"

namespace cr {

/// For a show that calls back into who holds it: it stops when its holder goes, and when the next one takes its place.
class OwnTween : public Tween {
public:
    OwnTween() = default;
    OwnTween(const OwnTween&) = delete;
    OwnTween& operator=(const OwnTween&) = delete;
    ~OwnTween() { Kill(); }
    OwnTween& operator=(const Tween& next) {
        if (Get() != next.Get()) Kill();
        Tween::operator=(next);
        return *this;
    }
};

}  // namespace cr
