#pragma once
#include <string>

#include "core/xlua_mgr.h"
#include "engine/image.h"
#include "engine/node.h"
#include "engine/text.h"
#include "engine/tween.h"
#include "shop/purchase_mgr.h"

namespace cr {

constexpr float kBetweenTaps = 0.6f;  ///< quicker ones are taken for one

/// Struck out by the line that is the text's child.
void ShowOldAmount(const Ref<Text>& text, std::string_view amount);

/// A pack for money: slides into its place, and asks the server to sell it.
class StoreRow : public Component {
public:
    /// What every pack has.
    struct Parts {
        Ref<Node> content, buy;
        Ref<Text> price;
    };

    int mId = 0;
    /// Of the phone's store, once it has told; a pack that it does not name keeps its price.
    void ShowPrice(const PurchaseMgr::Prices& prices);
    Tween SlideIn(int place);
    void SlideOut();

protected:
    void Setup(int id, const lua_table_interface& table, const Parts& parts);
    int Get(std::string_view field) const { return mTable->GetInt(mId, field); }
    std::string GetWords(std::string_view field) const { return mTable->GetStr(mId, field); }
    virtual const char* What() const = 0;  ///< for the log

private:
    void OnClickBuy();
    const lua_table_interface* mTable = nullptr;
    std::string mProduct;
    Parts mParts;
};

class storeBuyGoldsItem : public StoreRow {
public:
    struct Nodes : Parts {
        Ref<Image> ground, picture, badge;
        Ref<Node> oneLine, twoLines;
        Ref<Text> line, upper, lower;        ///< on the badge
        std::array<Ref<Node>, 3> firstTime;  ///< only with the first purchase
        Ref<Node> withBonus, withoutBonus;
        Ref<Text> firstPlain, plain, all, amount;
    };

    void Setup(int id);
    void Refresh();  ///< the first purchase may have been made

private:
    void ShowFirstOffer();
    void ShowNormal();
    void ShowBadge(const char* sprite, const std::string& above, const std::string& below = "");
    const char* What() const override { return "buyGolds"; }
    Nodes mNodes;
};

class storeBuyGemsItem : public StoreRow {
public:
    void Setup(int id, bool isLast);

private:
    const char* What() const override { return "buyGems"; }
};

/// Gold for gems: no phone's store, no questions.
class storeBuyGemToGoldItem : public Component {
public:
    void Setup(int id);
    void Show(int place);
    void Reset();

private:
    int mId = 0;
};

}  // namespace cr
