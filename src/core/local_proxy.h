#pragma once
#include <algorithm>
#include <string_view>
#include <vector>

#include "engine/delegate.h"

namespace cr {

class Component;

/// Some widgets report what they have just done, by the names of the step and of their kind: LocalizeText, TFRText,
/// FrameAnimation and ShadowImage. So a step can be added to all of a kind, from outside:
///     LocalProxy::RegistProxy({this, &Ruby::OnStep});
class LocalProxy {
public:
    using Receiver = Delegate<void(Component* widget, std::string_view func, std::string_view tName)>;

    /// They are called in this order, each once.
    static void RegistProxy(Receiver receiver) {
        if (receiver && !std::ranges::count(mProxys, receiver)) mProxys.push_back(std::move(receiver));
    }
    static void UnRegistProxy(const Receiver& receiver) { std::erase(mProxys, receiver); }
    static void Post(Component* widget, std::string_view func, std::string_view tName) {
        if (mProxys.empty()) return;  // as a rule, and some report each frame
        for (const Receiver& receiver : std::vector(mProxys)) receiver(widget, func, tName);
    }

private:
    static inline std::vector<Receiver> mProxys;
};

}  // namespace cr
