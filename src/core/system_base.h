#pragma once
#include <map>
#include <memory>
#include <span>

#include "core/msg_mgr.h"

namespace cr {

/// A logic system of a table game; talks to the others only through the bus. Made by MakeSystem, which registers it;
/// the end of the game takes it off the bus.
class SystemBase : public IMsg, public Tracked {
public:
    using Tracked::EndLife;
    ~SystemBase() override = default;
    bool HandleMsg(int sender, eMsg id, const Extra& extra) final;
    virtual bool HandleMsgSub(int sender, eMsg id, const Extra& extra) = 0;
    /// What it hears on the bus, besides the game's end; always the same.
    virtual std::span<const eMsg> Hears() const { return {}; }
    /// Overrides call the base, then listen elsewhere, such as to the server.
    virtual void RegistMsg();
    virtual void UnRegistMsg();
    virtual void EndGame() { UnRegistMsg(); }

protected:
    /// For the buttons of a view that may outlive this system: does nothing once it has ended.
    template <class F>
    auto WhileHere(F click) {
        return [self = Ref<SystemBase>(this), click = std::move(click)]() mutable {
            if (self) click();
        };
    }
};

/// Registration needs the finished object: a base constructor would reach only the base's own RegistMsg.
/// The last owner to let go leaves the memory to the frame's end, since systems end inside their own handlers.
template <class T, class... A>
std::shared_ptr<T> MakeSystem(A&&... a) {
    std::shared_ptr<T> s(new T(std::forward<A>(a)...), [](T* t) {
        t->EndLife();
        if (Engine::Exists())
            Engine::Get().KeepUntilFrameEnd(std::shared_ptr<T>(t));
        else
            delete t;
    });
    s->RegistMsg();
    return s;
}

/// One redrawn part of a table's screen.
struct IUIFre {
    virtual ~IUIFre() = default;
    virtual void Fresh() = 0;       ///< when something changed
    virtual void ForceFresh() = 0;  ///< in any case
    virtual void Dispose() = 0;
};

/// A game's screen parts by id.
class FuncUiBase {
public:
    virtual ~FuncUiBase() = default;
    IUIFre* GetUiModule(int id) const;
    void SetUi(int id, std::shared_ptr<IUIFre> ui) { Uis[id] = std::move(ui); }
    int GetUiModuleEleCount() const { return static_cast<int>(Uis.size()); }

protected:
    std::map<int, std::shared_ptr<IUIFre>> Uis;
};

}  // namespace cr
