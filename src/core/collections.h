#pragma once
#include <algorithm>
#include <map>
#include <unordered_map>
#include <vector>

namespace cr {

/// A list that knows where each element stands. Removal moves the last element into the gap.
template <class T>
class IndexedSet {
public:
    explicit IndexedSet(int capacity = 0) {
        mList.reserve(static_cast<size_t>(capacity));
        mIndex.reserve(static_cast<size_t>(capacity));
    }
    bool AddUnique(T t) {
        if (!mIndex.emplace(t, Count()).second) return false;
        mList.push_back(std::move(t));
        return true;
    }
    bool Add(T t) { return AddUnique(std::move(t)); }
    bool Remove(const T& t) {
        int i = IndexOf(t);
        if (i >= 0) RemoveAt(i);
        return i >= 0;
    }
    void RemoveAt(int i) {
        mIndex.erase(mList[static_cast<size_t>(i)]);
        if (i != Count() - 1) {
            mList[static_cast<size_t>(i)] = std::move(mList.back());
            mIndex[mList[static_cast<size_t>(i)]] = i;
        }
        mList.pop_back();
    }
    template <class P>
    void RemoveAll(P holds) {
        for (int i = 0; i < Count();)
            if (holds(mList[static_cast<size_t>(i)]))
                RemoveAt(i);
            else
                ++i;
    }
    template <class P>
    int Find(P holds) const {
        auto i = std::find_if(mList.begin(), mList.end(), holds);
        return i == mList.end() ? -1 : static_cast<int>(i - mList.begin());
    }
    int IndexOf(const T& t) const {
        auto i = mIndex.find(t);
        return i == mIndex.end() ? -1 : i->second;
    }
    bool Contains(const T& t) const { return mIndex.count(t) > 0; }
    const T& operator[](int i) const { return mList[static_cast<size_t>(i)]; }
    void Set(int i, T t) {
        mIndex.erase(mList[static_cast<size_t>(i)]);
        mIndex[t] = i;
        mList[static_cast<size_t>(i)] = std::move(t);
    }
    /// before(a, b): a belongs in front of b.
    template <class F>
    void Sort(F before) {
        std::sort(mList.begin(), mList.end(), before);
        for (int i = 0; i < Count(); ++i) mIndex[mList[static_cast<size_t>(i)]] = i;
    }
    void Clear() {
        mList.clear();
        mIndex.clear();
    }
    int Count() const { return static_cast<int>(mList.size()); }
    auto begin() const { return mList.begin(); }
    auto end() const { return mList.end(); }

private:
    std::vector<T> mList;
    std::unordered_map<T, int> mIndex;
};

/// Always sorted by compare(a, b): negative when a belongs before b. Equals go behind.
template <class T>
class BenarySearchList {
public:
    using Compare = int (*)(const T&, const T&);
    BenarySearchList(int capacity, Compare compare) : mCompare(compare) {
        mList.reserve(static_cast<size_t>(capacity));
    }
    void Add(T t) {
        auto place =
            std::upper_bound(mList.begin(), mList.end(), t, [this](auto& a, auto& b) { return mCompare(a, b) < 0; });
        mList.insert(place, std::move(t));
    }
    /// The last one for which it holds.
    template <class P>
    void Remove(P theSame) {
        auto i = std::find_if(mList.rbegin(), mList.rend(), theSame);
        if (i != mList.rend()) mList.erase(std::next(i).base());
    }
    void RemoveAt(int i) { mList.erase(mList.begin() + i); }
    void Clear() { mList.clear(); }
    int Count() const { return static_cast<int>(mList.size()); }
    const T& operator[](int i) const { return mList[static_cast<size_t>(i)]; }

private:
    std::vector<T> mList;
    Compare mCompare;
};

template <class K1, class K2, class V>
class MultiKeyDictionary {
public:
    std::map<K2, V>& operator[](const K1& k) { return mInner[k]; }
    bool ContainsKey(const K1& a, const K2& b) const {
        auto i = mInner.find(a);
        return i != mInner.end() && i->second.count(b) > 0;
    }

private:
    std::map<K1, std::map<K2, V>> mInner;
};

template <class T>
class WarpList {
public:
    explicit WarpList(int capacity = 0) { mItems.reserve(static_cast<size_t>(capacity)); }
    template <class P>
    void AddOrFresh(T t, P same) {
        int i = GetItemIndex(same);
        if (i < 0)
            mItems.push_back(std::move(t));
        else
            mItems[static_cast<size_t>(i)] = std::move(t);
    }
    template <class P>
    T* GetItem(P same) {
        int i = GetItemIndex(same);
        return i < 0 ? nullptr : &mItems[static_cast<size_t>(i)];
    }
    template <class P>
    int GetItemIndex(P same) const {
        auto i = std::find_if(mItems.begin(), mItems.end(), same);
        return i == mItems.end() ? -1 : static_cast<int>(i - mItems.begin());
    }
    template <class P>
    void RemoveItem(P same) {
        std::erase_if(mItems, same);
    }
    std::vector<T>& GetItems() { return mItems; }
    T& operator[](int i) { return mItems[static_cast<size_t>(i)]; }
    void Clear() { mItems.clear(); }
    int Count() const { return static_cast<int>(mItems.size()); }

private:
    std::vector<T> mItems;
};

}  // namespace cr
