#pragma once
#include <optional>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <unordered_map>
#include <vector>

#include "core/msg_id.h"
#include "core/singleton.h"

namespace cr {

template <class T>
constexpr bool kIsOptional = false;
template <class T>
constexpr bool kIsOptional<std::optional<T>> = true;

/// What comes with a bus message: a number (also bool and enumerations), a text, or any object, looked at in place.
/// Valid during the call only. A handler reads it with Read.
class Extra {
public:
    Extra() = default;
    template <class T>
    Extra(const T& value) {
        if constexpr (std::is_integral_v<T> || std::is_enum_v<T>) {
            mKind = eNumber;
            mNumber = static_cast<int64_t>(value);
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

    int64_t Number() const { return mNumber; }       ///< 0 when it is none
    std::string_view Text() const { return mText; }  ///< empty when it is none
    /// The object posted (by value or by pointer), when it was posted as a T.
    template <class T>
    T* As() const {
        return mKind == eObject && *mType == typeid(T) ? static_cast<T*>(mObject) : nullptr;
    }

    /// As the type in a message's row says: a number or a text as it is, an object as a pointer.
    template <class T>
    auto Get() const {
        if constexpr (kIsOptional<T>)
            return mKind == eNone ? T() : T(Get<typename T::value_type>());
        else if constexpr (std::is_same_v<T, std::string_view>)
            return Text();
        else if constexpr (std::is_integral_v<T> || std::is_enum_v<T>)
            return static_cast<T>(Number());
        else
            return As<T>();
    }
    /// Whether Get finds what it looks for.
    template <class T>
    bool Holds() const {
        if constexpr (std::is_void_v<T>)
            return mKind == eNone;
        else if constexpr (kIsOptional<T>)
            return mKind == eNone || Holds<typename T::value_type>();
        else if constexpr (std::is_same_v<T, std::string_view>)
            return mKind == eText;
        else if constexpr (std::is_integral_v<T> || std::is_enum_v<T>)
            return mKind == eNumber;
        else
            return mKind == eObject;
    }

private:
    template <class T>
    void Keep(const T* object) {
        mObject = const_cast<T*>(object);
        mType = &typeid(T);
    }

    enum { eNone, eNumber, eText, eObject } mKind = eNone;
    int64_t mNumber = 0;
    std::string_view mText;
    void* mObject = nullptr;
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
    /// Unchecked: Tell is the way to say something.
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

/// Whether a T (void: nothing) may come with a message whose row says Wanted.
template <class T, class Wanted>
consteval bool Fits() {
    if constexpr (kIsOptional<Wanted>)
        return std::is_void_v<T> || Fits<T, typename Wanted::value_type>();
    else if constexpr (std::is_void_v<T> || std::is_void_v<Wanted>)
        return std::is_same_v<T, Wanted>;
    else if constexpr (std::is_same_v<Wanted, std::string_view>)
        return std::is_convertible_v<const T&, std::string_view>;
    else if constexpr (std::is_integral_v<Wanted> && !std::is_same_v<Wanted, bool>)
        return (std::is_integral_v<T> && !std::is_same_v<T, bool>) || std::is_enum_v<T>;
    else
        return std::is_same_v<std::remove_cv_t<std::remove_pointer_t<T>>, Wanted>;
}

/// The id of a message that may carry a T. Where the compiler refuses one, its notes show the row that says otherwise.
template <class T>
class MsgWith {
public:
    operator eMsg() const { return mId; }
    consteval MsgWith(eMsg id) : mId(id) {
        switch (id) {
#define CR_ROW(number, name, carries, said)                                           \
    case eMsg::name:                                                                  \
        if (!Fits<T, carries>()) throw "this message carries what the row here says"; \
        break;
            CR_MESSAGES(CR_ROW)
#undef CR_ROW
        }
    }

private:
    eMsg mId;
};

/// Everyone who listens: `Tell(eMsg::eFreshTurn)`, `Tell(eMsg::eFreshCards, card)`; with an object of a derived class,
/// `Tell<UIBase*>(eMsg::eGetGameViewIns, view)`.
inline void Tell(MsgWith<void> id) {
    MsgMgr::Instance()->SendMsg(0, id);
}
template <class T>
void Tell(std::type_identity_t<MsgWith<T>> id, const T& value) {
    MsgMgr::Instance()->SendMsg(0, id, value);
}

/// What came with this message: `Read<eMsg::eFreshCards>(extra)`. An object comes as a pointer, null if a script has
/// sent something else.
template <eMsg id>
auto Read(const Extra& extra) {
    using T = typename Payload<id>::Type;
    static_assert(!std::is_void_v<T>, "this message carries nothing: see its row in core/msg_id.h");
    return extra.Get<T>();
}

/// What a script or a lesson says, whose values no compiler has seen: one that doesn't fit leaves a line in the log,
/// and is read as 0, no text or no object.
void TellFromScript(int sender, eMsg id, const Extra& extra = {});

}  // namespace cr
