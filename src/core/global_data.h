#pragma once
#include <map>
#include <memory>

#include "core/singleton.h"
#include "engine/log.h"

namespace cr {

enum eGlobalData {
    eRoundInfo,
    eDeclareInfo,
    eGameInvoke,
    eEnterGameInfo,
    eGameData,
    eEnterGameConfig,
    eChipNumber,
    ePoolPoint,
    eAndroidBack,
    eRummy13,
    eTeenPartty,
    eRummy500,
    eRedBlackFight,
    eTexas,
    eMalayRy,
};

/// A record that several rooms share; a type always reports the same key.
struct IGlobalData {
    virtual ~IGlobalData() = default;
    virtual int getGlobalDataKey() const = 0;
};

class GlobalData : public Singleton<GlobalData> {
public:
    /// Replaces the record of its key. -1 for none.
    int SetData(std::shared_ptr<IGlobalData> data);
    void AddOrFreshGlobalData(std::shared_ptr<IGlobalData> data);
    std::shared_ptr<IGlobalData> GetData(int key) const;
    /// None when the record is of another type; never makes one.
    template <class T>
    std::shared_ptr<T> GetData(int key) const {
        return std::dynamic_pointer_cast<T>(GetData(key));
    }
    /// Made when absent.
    template <class T>
    std::shared_ptr<T> GetSingleData(int key) {
        if (auto old = GetData(key)) return std::dynamic_pointer_cast<T>(old);
        auto made = std::make_shared<T>();
        if (made->getGlobalDataKey() != key) {
            LogError("对应的T:{}，getKey() != {}", TypeName(typeid(T)), key);
            return nullptr;
        }
        SetData(made);
        return made;
    }

private:
    friend Singleton;
    GlobalData() = default;
    std::map<int, std::shared_ptr<IGlobalData>> mGlobalData;
};

}  // namespace cr
