#pragma once
#include <memory>
#include <vector>

namespace cr {

/// One stage of a round: what it shows when it begins, it undoes when it ends, at whatever instant that is.
struct IGameStage {
    virtual ~IGameStage() = default;
    virtual int stageName() const = 0;
    virtual void begin() = 0;
    virtual void end() = 0;
    virtual bool CanRepeat() const { return false; }  ///< asked for while it runs, it ends and begins anew
};

/// Can go back to the start of a table.
struct IGameRecovery {
    virtual ~IGameRecovery() = default;
    virtual void Recovery() = 0;
};

struct IGameStageMgr : IGameRecovery {
    virtual void PlayStage(int stagePro) = 0;
    virtual void EndStage() = 0;
    virtual IGameStage* GetCurrentStage() const = 0;
};

/// Runs one stage at a time. A stage may ask for the next one from inside its own begin: it is then ended there.
/// Made by MakeStageMgr, since the list comes from the derived class.
class StageMgrBase : public IGameStageMgr {
public:
    void PlayStage(int stagePro) override;
    void EndStage() override;
    IGameStage* GetCurrentStage() const override { return mCurrentStage; }
    void Recovery() override;

    virtual void InitStage() = 0;  ///< fills mStages
    virtual IGameStage* GetStage(int stage);
    virtual int GetRecoverStage() const { return 0; }  ///< the last one that Recovery plays

protected:
    virtual const char* StageName(int stage) const { return nullptr; }  ///< for the log; none: the number
    std::vector<std::unique_ptr<IGameStage>> mStages;

private:
    IGameStage* mCurrentStage = nullptr;
};

template <class T, class... A>
std::shared_ptr<T> MakeStageMgr(A&&... a) {
    auto manager = std::make_shared<T>(std::forward<A>(a)...);
    manager->InitStage();
    return manager;
}

}  // namespace cr
