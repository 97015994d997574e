#pragma once
#include <unordered_map>

#include "cards/card_value.h"
#include "cards/group_color.h"
#include "core/collections.h"
#include "core/singleton.h"
#include "core/view_nodes.h"
#include "engine/image.h"
#include "engine/tween.h"
#include "table/stage.h"

namespace cr {

/// A face-up card. It is either idle in GinVodiCache, or live: known by its value to GinVodiMonoUtil, so that it stays
/// the same object from hand to pile to seat; or it belongs to whoever took it straight from the cache.
class GinVodiMono : public Component {
public:
    static constexpr float CARDWIDTH = 113, CARDHEIGHT = 163;

    GinVodiMono() = default;
    GinVodiMono(const GinVodiMono& o) : Component(o), value(o.value), mData(o.mData) {}

    CardValue value = 0;
    GinVodiData mData;

    void SetData(const GinVodiData& data);
    void SetPureData(const GinVodiData& data);  ///< for games without wild cards
    void EnableJoker(bool show);
    void SetGroupColor(const GroupColor& color);
    void SetCircleColor(const GroupColor& color);
    void SetBackGray() { SetGroupColor(CardColors::mGray); }
    void SetTranseColor();  ///< no tint, no marks
    void ShowBlink(bool show);
    void SetPosScaleRotateOri();
    void SetScaleRotateOri();

    static GinVodiMono* CreateCard(const GinVodiData& data);
    static bool IsContainCard(const GinVodiData& data);
    /// The live card, else one from the cache that is live from now on. Moved below the parent without leaving its
    /// place on the screen. A live card keeps everything else.
    static GinVodiMono* GetSingleCard(const GinVodiData& data, Node* parent = nullptr);

    void OnCreate() override;
    void OnCloned(const CloneMap&) override { OnCreate(); }

private:
    struct Nodes {
        Ref<Image> face, joker, topColor, circle;
    } mNodes;
    static const ViewNodes<Nodes> kNodes;
    Tween mTween_;
    Color mSavedGroupCol_ = Color::White();
};

/// The live cards, one for each value.
class GinVodiMonoUtil : public Singleton<GinVodiMonoUtil>, public IGameRecovery {
public:
    std::unordered_map<CardValue, Ref<GinVodiMono>> mCards;
    void Recovery() override { StaticRelease(); }

private:
    friend Singleton;
    GinVodiMonoUtil() = default;
};

/// The idle ones; the last to come is the next to go.
class GinVodiCache : public Singleton<GinVodiCache> {
public:
    void InitCache(int count);
    GinVodiMono* GetFromCache(const GinVodiData& data);
    void Add2Cache(GinVodiMono* card);
    void AddSingleCard2Cache();  ///< all live ones
    int Count() const { return mCache_.Count(); }
    void ReleaseIns() override;

private:
    friend Singleton;
    GinVodiCache() = default;
    Node* mCacheParent();
    IndexedSet<Ref<GinVodiMono>> mCache_;
    Ref<Node> mCacheParent_;
};

}  // namespace cr
