#pragma once
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <unordered_map>
#include <vector>

#include "core/msg_id.h"
#include "core/singleton.h"

namespace cr {

/// What a bus message carries: a number (also bool and enumerations), a text, or any object, looked at in place.
/// Valid during the call only.
class Extra {
public:
    Extra() = default;
    Extra(std::nullptr_t) {}
    template <class T>
    Extra(const T& value) {
        if constexpr (std::is_integral_v<T> || std::is_enum_v<T>) {
            mKind = eNumber;
            mNumber = static_cast<int64_t>(value);
        } else if constexpr (std::is_floating_point_v<T>) {
            mKind = eReal;
            mReal = value;
        } else if constexpr (std::is_convertible_v<const T&, std::string_view>) {
            mKind = eText;
            mText = value;
        } else if constexpr (std::is_pointer_v<T>) {
            mKind = value ? eObject : eNone;
            if (value) Keep(value);
        } else {
            mKind = eObject;
            Keep(&value);
        }
    }

    explicit operator bool() const { return mKind != eNone; }
    bool IsNumber() const { return mKind == eNumber; }
    bool IsText() const { return mKind == eText; }
    int64_t Number(int64_t otherwise = 0) const {
        return mKind == eNumber ? mNumber : mKind == eReal ? static_cast<int64_t>(mReal) : otherwise;
    }
    int Int(int otherwise = 0) const { return static_cast<int>(Number(otherwise)); }
    bool Flag() const { return Number() != 0; }
    double Real() const { return mKind == eReal ? mReal : static_cast<double>(Number()); }
    std::string_view Text() const { return mKind == eText ? mText : std::string_view(); }
    /// The object posted (by value or by pointer), when it is a T or of a class derived from it.
    template <class T>
    T* As() const {
        return static_cast<T*>(Find(typeid(T)));
    }

private:
    template <class T>
    void Keep(const T* object) {
        mObject = const_cast<T*>(object);
        if constexpr (std::is_polymorphic_v<T>) mObject = dynamic_cast<void*>(const_cast<T*>(object));
        mType = &typeid(*object);
    }
    void* Find(const std::type_info& type) const;

    enum { eNone, eNumber, eReal, eText, eObject } mKind = eNone;
    int64_t mNumber = 0;
    double mReal = 0;
    std::string_view mText;
    void* mObject = nullptr;  ///< the whole of it, whichever base it was posted as
    const std::type_info* mType = nullptr;
};

/// A handler of bus messages; true ends the round. Lists of handlers keep its handle: it leaves them when it ends.
struct IMsg {
    virtual bool HandleMsg(int sender, eMsg id, const Extra& extra) = 0;

    /// Ends with the object that this is a part of (a component, a service), else with this.
    Ref<IMsg> GetHandle() {
        auto* whole = dynamic_cast<const Tracked*>(this);
        return {this, whole ? whole : &mLife};
    }

protected:
    virtual ~IMsg() = default;

private:
    struct Life final : Tracked {};
    Life mLife;
};

/// The one way between rooms. Synchronous; handlers run in the order in which they registered. A round walks over a
/// copy: a handler taken out meanwhile is still called, one put in or ended is not.
class MsgMgr : public Singleton<MsgMgr> {
public:
    void Regist(eMsg id, IMsg* handle);
    void UnRegist(eMsg id, IMsg* handle);
    void SendMsg(int sender, eMsg id, const Extra& extra = {});

    /// The direct route to one entity; who keeps entities says where they are.
    void SendMsg(int sender, int receiver, eMsg id, const Extra& extra);
    void SetEntitySource(IMsg* (*find)(int id)) { mFindEntity = find; }

    void ReleaseIns() override {}

private:
    friend Singleton;
    MsgMgr() = default;
    std::unordered_map<eMsg, std::vector<Ref<IMsg>>> mHandles;
    std::vector<std::vector<Ref<IMsg>>> mRounds;  ///< copies, reused by depth
    size_t mDepth = 0;
    IMsg* (*mFindEntity)(int id) = nullptr;
};

/// Everyone who listens.
inline void Tell(eMsg id, const Extra& extra = {}) {
    MsgMgr::Instance()->SendMsg(0, id, extra);
}

}  // namespace cr
