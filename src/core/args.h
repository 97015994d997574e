#pragma once
#include <any>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/delegate.h"

namespace cr {

/// A value kept for a view: a number (also bool and enumerations), a text, an action, or any object that can be copied.
class Arg {
public:
    Arg(std::nullptr_t = nullptr) {}
    template <class T>
    requires(!std::is_same_v<std::decay_t<T>, Arg>) Arg(T&& v) {
        using V = std::decay_t<T>;
        if constexpr (std::is_integral_v<V> || std::is_enum_v<V>)
            mValue = static_cast<int64_t>(v);
        else if constexpr (std::is_floating_point_v<V>)
            mValue = static_cast<double>(v);
        else if constexpr (std::is_convertible_v<const V&, std::string_view>)
            mValue = std::string(std::string_view(v));
        else if constexpr (std::is_constructible_v<Action, V>)
            mValue = Action(std::forward<T>(v));
        else
            mValue = std::forward<T>(v);
    }
    const std::any& Get() const { return mValue; }

private:
    std::any mValue;
};

/// What a view is opened with, by place. A place that is missing, or holds something else, reads as nothing.
class Args {
public:
    Args() = default;
    Args(std::initializer_list<Arg> list) : mArgs(list) {}
    explicit Args(std::vector<Arg> list) : mArgs(std::move(list)) {}

    size_t Count() const { return mArgs.size(); }
    const Arg& At(size_t i) const { return mArgs.at(i); }
    const std::any& operator[](size_t i) const {
        static const std::any kNone;
        return i < mArgs.size() ? mArgs[i].Get() : kNone;
    }
    template <class T>
    const T* As(size_t i) const {
        return std::any_cast<T>(&(*this)[i]);
    }
    int64_t Number(size_t i, int64_t otherwise = 0) const { return Value(i, otherwise); }
    int Int(size_t i, int otherwise = 0) const { return static_cast<int>(Number(i, otherwise)); }
    bool Flag(size_t i) const { return Number(i) != 0; }
    double Real(size_t i) const {
        auto* d = As<double>(i);
        return d ? *d : static_cast<double>(Number(i));
    }
    std::string Text(size_t i) const { return Value(i, std::string()); }
    Action GetAction(size_t i) const { return Value(i, Action()); }

private:
    template <class T>
    T Value(size_t i, T otherwise) const {
        auto* v = As<T>(i);
        return v ? *v : otherwise;
    }
    std::vector<Arg> mArgs;
};

}  // namespace cr
