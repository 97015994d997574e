/*
 * Fills the panel of discarded cards, a row for each suit. OnInit finds the rows and empties them.
 * OnMsg then counts the server's whole list anew on every message, so nothing carries over from an
 * earlier one, gives each row its ranks and sizes the panel to the longest row.
 */
#include "rummy/rummy13/statistics.h"

#include <set>

#include "contracts/game_rummy.pb.h"
#include "core/localization.h"
#include "core/view_nodes.h"
#include "core/xlua_mgr.h"
#include "rummy/rummy13/gin13_rummy.h"

namespace cr {

namespace {

struct DropRows {
    std::array<Node*, 4> rows;
};
const ViewNodes<DropRows> kDropRows("game_view",
                                    {{"firstView_tr/TableInfoRoot_tr/TableInfo_tr/Item{}_tr", &DropRows::rows, 1}});
struct DropRow {
    Text* none;
    Node* cells;
};
// Described by the path of the first row but looked up below whichever row Init is given, so all
// four must be built alike.
const ViewNodes<DropRow> kDropRow("game_view", "firstView_tr/TableInfoRoot_tr/TableInfo_tr/Item1_tr",
                                  {{"NoCard", &DropRow::none}, {"CardsInfo", &DropRow::cells}});

}  // namespace

// Both lists get an entry for each cell, empty if the part is missing, so that one index fits
// both. Without a row they stay empty and FreshInfo does nothing.
void DropCardTableItem::Init(Node* row) {
    if (!row) return;
    const auto [none, cells] = kDropRow.Find(row);
    mNoCard = none;
    for (int i = 0; cells && i < cells->GetChildCount(); ++i) {
        Node* cell = cells->GetChild(i);
        Node* line = cell->GetChild(0);
        mCards.push_back(cell->Get<Text>());
        mLines.push_back(line ? line->Get<Image>() : nullptr);
    }
}

// Two copies give the rank's string twice with a line break between them; none give an empty text.
std::string DropCardTableItem::GetDes(const CardStaticInfo& card) {
    std::string lines;
    for (int i = 0; i < card.num; ++i) {
        if (i) lines += '\n';
        lines += GinVodiData::mRankStrs[static_cast<size_t>(card.rank)];
    }
    return lines;
}

void DropCardTableItem::FreshInfo(std::vector<CardStaticInfo> cards, int columns) {
    // Highest first, with the ace above the king: ranks 1, 5 and 13 come out as 1, 13, 5.
    std::ranges::sort(cards, std::greater(), [](auto& card) { return card.rank == 1 ? 14 : card.rank; });
    for (size_t i = 0; i < mCards.size(); ++i) {
        if (!mCards[i]) continue;
        // Cells up to the common column count stay on even without a card, so the rows are equally
        // wide. With 0, as from OnInit, all are off.
        mCards[i]->GetNode()->SetActive(static_cast<int>(i) < columns);
        mCards[i]->SetText(i < cards.size() ? GetDes(cards[i]) : "");
        // A line only parts two cards: for three cards the first two cells show theirs.
        if (mLines[i]) mLines[i]->SetAlpha(i + 1 < cards.size() ? 1 : 0);
    }
    if (mNoCard) mNoCard->SetText(cards.empty() ? Localization::GetStr("NoCard") : "");
}

void DropCardStaticsTableModel::OnInit(game_view& view) {
    const DropRows n = kDropRows.Find(view.GetNode());
    for (size_t i = 0; i < mItems.size(); ++i) {
        mItems[i].Init(n.rows[i]);
        mItems[i].FreshInfo({}, 0);
    }
}

void DropCardStaticsTableModel::OnMsg(eMsg, const Extra&) {
    const auto dropped = Gin13Rummy::Instance()->mAllDropCard();
    if (!dropped) return;
    std::array<std::array<int, 14>, 4> counts{};
    const auto& cards = dropped->dropcard().cards();
    for (CardValue value : std::set(cards.begin(), cards.end())) {  // one may have been taken and thrown again
        const GinVodiData card(value, 0);
        // Whatever has no place in the counts must be skipped here, before suit and rank become
        // indexes. Ranks index directly, so slot 0 stays unused; suits are moved down by one.
        if (value < 0 || card.mSuit < GinVodiData::Club || card.mSuit > GinVodiData::Heart || card.mRank < 1 ||
            card.mRank > 13)
            continue;
        ++counts[static_cast<size_t>(card.mSuit - 1)][static_cast<size_t>(card.mRank)];
    }
    std::array<std::vector<DropCardTableItem::CardStaticInfo>, 4> suits;
    size_t columns = 4;
    for (size_t suit = 0; suit < suits.size(); ++suit) {
        for (int rank = 1; rank <= 13; ++rank)
            if (const int num = counts[suit][static_cast<size_t>(rank)]) suits[suit].push_back({rank, num});
        columns = std::max(columns, suits[suit].size());
    }
    for (size_t suit = 0; suit < suits.size(); ++suit)
        mItems[suit].FreshInfo(std::move(suits[suit]), static_cast<int>(columns));
    const auto& looks = XLuaMgr::Instance()->mViewEffect;
    // Ten columns ask for 230 plus tableWidth; a sum below 193 is raised to 193.
    if (Node* panel = mView->mNodes.TableInfo_tr.Get())
        panel->SetSize({std::max(static_cast<float>(columns) * 23 + looks.GetFloat("tableWidth"), 193.f),
                        looks.GetFloat("tableHeight")});
}

}  // namespace cr
