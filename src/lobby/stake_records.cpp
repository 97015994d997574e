/*
 * Keeps one item a game in memory and a copy of the list as JSON in the data folder. Read fills
 * the list, Find looks into it, and Set changes it and writes the whole file again. The static
 * WriteFile methods put Set off with After. The keys below are the format of the files: after
 * renaming one, existing files no longer load.
 */
#include "lobby/stake_records.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "engine/engine.h"
#include "engine/log.h"
#include "engine/store.h"
#include "engine/tween.h"

namespace cr {

using OrderedJson = nlohmann::ordered_json;

// --- The items as their files have them

static void to_json(OrderedJson& j, const GameDetailItem& i) {
    j = {{"_gameType", i._gameType}, {"_btnIndex", i._btnIndex}};
}
static void from_json(const OrderedJson& j, GameDetailItem& i) {
    // at() throws when a key is missing, and Read catches that.
    i = {j.at("_gameType"), j.at("_btnIndex")};
}
static void to_json(OrderedJson& j, const GameTypeItem& i) {
    j = {{"_gameType", i._gameType}, {"_extraType", i._extraType}};
}
static void from_json(const OrderedJson& j, GameTypeItem& i) {
    i = {j.at("_gameType"), j.at("_extraType")};
}
static void to_json(OrderedJson& j, const WinRateRankPlayerData& i) {
    j = {{"_rank", i._rank}, {"_headIcon", i._headIcon}, {"_headAvator", i._headAvator},
         {"_name", i._name}, {"_rate", i._rate},         {"_area", i._area}};
}
static void from_json(const OrderedJson& j, WinRateRankPlayerData& i) {
    i = {j.at("_rank"), j.at("_headIcon"), j.at("_headAvator"), j.at("_name"), j.at("_rate"), j.at("_area")};
}
static void to_json(OrderedJson& j, const WinRateRankItem& i) {
    // The players in the list go through their own conversions above.
    j = {{"_gameType", i._gameType}, {"_rankList", i._rankList}};
}
static void from_json(const OrderedJson& j, WinRateRankItem& i) {
    i = {j.at("_gameType"), j.at("_rankList")};
}

// Empty when there is no data folder; Set then keeps the item in memory only.
static std::string PathOf(const std::string& file) {
    const std::string& folder = Engine::Get().GetConfig().dataFolder;
    return folder.empty() ? "" : folder + "/" + file;
}

template <class Item>
void GameRecordFile<Item>::Read() {
    // A missing or empty file is passed over without a word. The list is assigned only after
    // everything has been converted, so a damaged file leaves it as it was.
    const auto text = ReadFileWhole(PathOf(mFile));
    if (text && !text->empty()) try {
            mItems = OrderedJson::parse(*text).at(mName).template get<std::vector<Item>>();
        } catch (const OrderedJson::exception& e) {
            LogError("{}: {}", mFile, e.what());
        }
}

template <class Item>
const Item* GameRecordFile<Item>::Find(int gameType) const {
    // The result points into the vector, so it must not be kept across a Set, which may move the
    // items.
    auto i = std::ranges::find(mItems, gameType, &Item::_gameType);
    return i == mItems.end() ? nullptr : &*i;
}

template <class Item>
void GameRecordFile<Item>::Set(const Item& item) {
    const Item* old = Find(item._gameType);
    // The items have no comparison of their own, so their JSON is compared.
    if (old && OrderedJson(*old) == OrderedJson(item)) return;
    // The distance from the start of the vector is the index: 2 for the third item.
    if (old)
        mItems[old - mItems.data()] = item;
    else
        mItems.push_back(item);
    const std::string path = PathOf(mFile);
    if (path.empty()) return;
    // Text that is not valid UTF-8, perhaps in a player's name, would make dump throw; `replace`
    // writes a substitute character instead.
    WriteFileWhole(path, OrderedJson{{mName, mItems}}.dump(4, ' ', false, OrderedJson::error_handler_t::replace), false,
                   false);
}

// The methods are defined in this file only, so each item type needs its line here to link.
template class GameRecordFile<GameDetailItem>;
template class GameRecordFile<GameTypeItem>;
template class GameRecordFile<WinRateRankItem>;

// --- The two records

void GameMenuDetailRecord::Init() {
    mDetails.Read();
    mTypes.Read();
}

void GameMenuDetailRecord::WriteFile(const GameDetailItem& item) {
    // The item is copied, as the caller's may be gone by the time this runs.
    After(0, [item] { Instance()->mDetails.Set(item); });
}

void GameMenuDetailRecord::WriteFile(const GameTypeItem& item) {
    After(0, [item] { Instance()->mTypes.Set(item); });
}

void WinRateRankRecord::WriteFile(const WinRateRankItem& item) {
    After(0, [item] { Instance()->mRanks.Set(item); });
}

}  // namespace cr
