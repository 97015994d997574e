/*
 * Gives small tools for trying out cards, which put their buttons on the node they are added to
 * and answer in the log. NewGroupTest parses a typed line into a wild rank and a hand, runs the
 * grouping on it and prints the groups. GenerateCardOrgData turns lists of cards into values and
 * one value back into suit and rank. The last function changes the scale factors of the hand's
 * cards around a tapped one.
 */
#include "rummy/table/devtools/card_tools.h"

#include <regex>
#include <sstream>

#include "core/button_warp.h"
#include "engine/assets.h"
#include "engine/engine.h"
#include "engine/log.h"
#include "engine/widgets.h"
#include "rummy/cards/auto_grouping.h"
#include "rummy/cards/strategy_util.h"
#include "rummy/table/hand.h"

namespace cr {
namespace {

Node* AddWidgets(Node* parent, const char* tool) {
    Node* all = Engine::Get().GetAssets().GetTemplate("prefab/gallery/card_tools");
    return all ? all->Find(tool)->Clone(parent) : nullptr;
}

// A rank is its index in the list of names. An unknown word gives the length of the list, so the
// callers let a regex check the spelling first.
int ReadRank(const std::string& word) {
    const auto& names = GinVodiData::mRankStrs;
    return static_cast<int>(std::ranges::find(names, word) - names.begin());
}

const char* NameOfGroup(int type) {
    // Asked before the others, so a type that is both pure and a run is named Pure.
    if (eNGroupType::isPure(type)) return "Pure";
    return eNGroupType::isRun(type) ? "Run" : eNGroupType::isSet(type) ? "Set" : "None";
}

std::string Pack(const std::vector<GenerateCardOrgData::Card>& cards) {
    std::string values;
    for (auto [stack, suit, rank] : cards)
        values += fmt::format("{} ,", GinVodiUtil::StackSuitRank2Value(stack, suit, rank));
    return values;
}

}  // namespace

// --- Groups

void NewGroupTest::OnCreate() {
    if (Node* n = AddWidgets(GetNode(), "NewGroupTest")) {
        ButtonWarp::Get(n->Find("group_btn"), kClick)->SetClickFunc({this, &NewGroupTest::Group});
        mField = n->Find<TextField>("hand_tr");
    }
}

void NewGroupTest::Group() {
    if (!mField) return;
    const std::string typed = mField->GetText() + " ";  // the last card needs no blank of its own
    std::smatch found;
    if (!std::regex_search(typed, found, std::regex("joker:([2-9JQKA]|10)"))) return LogInfo("no joker......");
    LogInfo("joker:   {}", found.str(1));
    // Set before the cards below are made and grouped. It is static, so it stays in force after
    // the test.
    GinVodiData::mDefalutJokerV = ReadRank(found[1]);
    // Takes 1 to 14 cards, each with a blank after it, and stops at the first that doesn't fit: of
    // 16 cards the first 14 are read, and "cards:1:A 1:2 x" gives two.
    if (!std::regex_search(typed, found, std::regex("cards:(([0-4]:([2-9JQKA]|10) ){1,14})")))
        return LogInfo("no cards......");
    LogInfo("vodi:    {}", found.str(1));

    CardList cards;
    std::istringstream words(found[1]);
    // For "4:10" the first character gives suit 4, and the text from index 2, "10", gives the
    // rank.
    for (std::string word; words >> word;)
        cards.emplace_back(GinVodiUtil::SuitRank2Value(word[0] - '0', ReadRank(word.substr(2))));
    std::vector<NGroupData> groups;
    NGroup().NewSrategyWithSplit(cards, groups);
    for (auto& group : groups) {
        std::string names;
        // A group is a range within the hand: lIdx 3 with a count of 4 prints the cards at 3 to 6.
        for (auto& card : CardSpan(cards).subspan(group.lIdx, group.Count())) names += card.ToString() + " ";
        LogInfo("{}:{}:  {}", group.mSeqType, NameOfGroup(group.mSeqType), names);
    }
}

// --- Values

void GenerateCardOrgData::OnCreate() {
    if (Node* n = AddWidgets(GetNode(), "GenerateCardOrgData")) {
        ButtonWarp::Get(n->Find("generate_btn"), kClick)->SetClickFunc({this, &GenerateCardOrgData::Generate});
        ButtonWarp::Get(n->Find("revert_btn"), kClick)->SetClickFunc({this, &GenerateCardOrgData::RevertCards});
    }
}

void GenerateCardOrgData::Generate() {
    LogError("handCards :{}", Pack(handCards));
    LogError("stickCards :{}", Pack(strickCards));
}

void GenerateCardOrgData::RevertCards() {
    const GinVodiData card(strategyUtil::GetRealPreData(codeCard));
    LogError("_suit :{}", card.mSuit);
    LogError("_rank :{}", card.mRank);
}

// --- The hand

void UpdateScaleFactorWhenClick(const CardOperator* card) {
    using Manager = CardOperatorManager;
    const auto& cards = Hand().CardsList();
    const auto found = std::ranges::find(cards, card, &Ref<CardOperator>::Get);
    const auto tapped = found == cards.end() ? cards.begin() : found;
    for (auto i = cards.begin(); i != cards.end(); ++i) {
        // Distance in places from the tapped card. With the card at 3 tapped, 3 gets kSelected, 2
        // and 4 get kBesideGap and the rest kUnselected. An empty entry is skipped but still
        // counts as a place.
        const auto away = std::abs(i - tapped);
        const float factor = away == 0 ? Manager::kSelected : away == 1 ? Manager::kBesideGap : Manager::kUnselected;
        if (*i) (*i)->curScaleFactor = Vec2(factor);
    }
}

}  // namespace cr
