#pragma once
#include <utility>
#include <vector>

namespace cr {

/// Keeps the memory of lists that are made and dropped again and again. Each thread keeps its own: servers judge hands
/// too.
template <class T>
class ListPool {
public:
    /// An empty list, with the memory of a returned one when there is any.
    static std::vector<T> Get() {
        if (mSpare.empty()) return {};
        std::vector<T> list = std::move(mSpare.back());
        mSpare.pop_back();
        return list;
    }
    static void Release(std::vector<T>&& list) {
        if (!list.capacity()) return;
        list.clear();
        mSpare.push_back(std::move(list));
    }
    /// Takes the inner lists back and empties the outer one.
    static void ReleaseInner(std::vector<std::vector<T>>& lists) {
        for (auto& list : lists) Release(std::move(list));
        lists.clear();
    }

private:
    static inline thread_local std::vector<std::vector<T>> mSpare;
};

}  // namespace cr
