/*
 * Keeps the lists behind both kinds of services and empties them. Each ReleaseAll walks a copy of
 * its list, because releasing a service may change the list itself, and removes only what then
 * reports itself released.
 */
#include "core/singleton.h"

#include <cxxabi.h>

#include <cstdlib>

namespace cr {

std::string TypeName(const std::type_info& type) {
    int status = 0;
    std::unique_ptr<char, void (*)(void*)> text(abi::__cxa_demangle(type.name(), nullptr, nullptr, &status), std::free);
    std::string name = text ? text.get() : type.name();
    // The search goes back from the first '<', so template arguments keep their namespaces:
    // cr::Box<cr::Node> gives Box<cr::Node>.
    size_t colon = name.rfind("::", name.find('<'));
    return colon == std::string::npos ? name : name.substr(colon + 2);
}

std::vector<std::shared_ptr<SingleBase>>& SingleBase::Singles() {
    static std::vector<std::shared_ptr<SingleBase>> singles;
    return singles;
}

void SingleBase::Drop(SingleBase* s) {
    s->EndLife();
    auto& all = Singles();
    for (size_t i = 0; i < all.size(); ++i)
        if (all[i].get() == s) {
            if (Engine::Exists()) Engine::Get().KeepUntilFrameEnd(all[i]);
            all.erase(all.begin() + static_cast<long>(i));
            return;
        }
}

void SingleBase::ReleaseAll() {
    // A service may make or release others while it goes.
    auto walk = Singles();
    // All let go first. IsRelease is asked afterwards, since for a Singleton it turns true only
    // once sInstance points elsewhere.
    for (auto& s : walk) s->ReleaseIns();
    for (auto& s : walk)
        if (s->IsRelease()) Drop(s.get());
}

std::vector<Ref<MonoSingletonBase>>& MonoSingletonBase::Singles() {
    static std::vector<Ref<MonoSingletonBase>> singles;
    return singles;
}

void MonoSingletonBase::ReleaseAll() {
    auto walk = Singles();
    for (auto& s : walk)
        if (auto* live = s.Get()) live->ReleaseIns();
    std::erase_if(Singles(), [](auto& s) { return !s || s->isRelease(); });
}

}  // namespace cr
