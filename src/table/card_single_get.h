#pragma once
#include <string_view>
#include <unordered_map>

#include "cards/card_value.h"
#include "core/pools.h"
#include "engine/delegate.h"

namespace cr {

/// A card object that knows its card.
struct IGinVodiData {
    virtual ~IGinVodiData() = default;
    virtual int CardValue() const = 0;
    virtual void CardValue(int value) = 0;
};

class CardValueMono : public Component, public IGinVodiData {
public:
    int CardValue() const override { return mValue; }
    void CardValue(int value) override { mValue = value; }

private:
    int mValue = 0;
};

/// Where a view gets its cards: one object for each card.
struct ICardSingleGet {
    virtual ~ICardSingleGet() = default;
    virtual Node* GetSingleCard(int card, const Delegate<void(Node*)>& onNew = {}) = 0;
    virtual void ReleaseCard(int card) = 0;
    virtual void ReleaseAllCard() = 0;
};

struct CardObjects {
    static void ResetAnchor(Node* card);  ///< to the middle
    /// Draws the face on the image at a path, and notes the card on its object.
    static void InitCard(Node* card, std::string_view face, int value);
};

/// Takes plain objects from the pool of a game's cards (Tag) and keeps one for each card that is on the table. The view
/// gives all back before it goes.
template <class Tag>
class CardSingleGet : public ICardSingleGet, public CardObjects {
public:
    Node* GetSingleCard(int card, const Delegate<void(Node*)>& onNew = {}) override {
        if (const auto i = mCards_.find(card); i != mCards_.end()) {
            if (i->second) return i->second.Get();
            LogError("cardSingleGet没有清理,导致view删除后Card也删除了");
        }
        Node* made = GetCardSaveCache(card);
        if (made && onNew) onNew(made);
        return made;
    }
    void ReleaseCard(int card) override {
        const auto i = mCards_.find(card);
        if (i == mCards_.end()) return;
        GiveBack(i->second.Get());
        mCards_.erase(card);
    }
    void ReleaseAllCard() override {
        for (auto& [value, card] : std::exchange(mCards_, {})) GiveBack(card.Get());
    }

protected:
    virtual Node* GetCard(int card) { return GameObjectPool<Tag>::Get(); }
    virtual void ResetOb(Node* card) {}  ///< what the pool doesn't restore
    Node* GetCardSaveCache(int card) {
        Node* made = GetCard(card);
        mCards_[card] = made;
        return made;
    }

    std::unordered_map<int, Ref<Node>> mCards_;

private:
    void GiveBack(Node* card) {
        if (!card) return;
        GameObjectPool<Tag>::Release(card);
        ResetOb(card);
    }
};

}  // namespace cr
