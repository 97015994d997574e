/*
 * Puts the offline table on the screen, from building its prefab to the settlement of a round.
 * Make adds the component that hands the node tree to GameCenter and releases it at the end.
 * During play PosWarp shows the hand as card widgets, found by card value, and GenUI turns clicks
 * into calls and messages. At the end both hands are packed as integers with their meld tags,
 * LayVodi splits them into melds and deadwood again, and a coroutine lays them out card by card in
 * rows that CardRow has measured.
 */
#include "rummy/gin10/offline_view.h"

#include "core/button_warp.h"
#include "core/view_nodes.h"
#include "engine/engine.h"
#include "rummy/gin10/offline_ui.h"
#include "rummy/table/hand.h"
#include "rummy/table/no_cards.h"
#include "table/flight.h"

namespace cr {
namespace {

// The fourth number is the share of the colour that is mixed into the white card face.
constexpr GroupColor kTagColors[] = {{1, 0, 0, .2f}, {0, 1, 0, .2f}, {0, 0, 1, .2f}};

}  // namespace

OfflineNodes OfflineNodes::Of(Node* root) {
    using N = OfflineNodes;
    // The path table is static and built once; the lookup below runs per call, so each caller gets
    // the nodes of its own root.
    static const ViewNodes<N> kNodes("offline_table", {{"Hook", &N::playing},
                                                       {"Hook/getCard", &N::deck},
                                                       {"Hook/Gen", &N::gin},
                                                       {"Hook/Kike", &N::knock},
                                                       {"Hook/Turn", &N::turn},
                                                       {"Vodi/stackPos", &N::pile},
                                                       {"Vodi/root", &N::hand},
                                                       {"Vodi/root/circle", &N::circle},
                                                       {"Vodi/Down", &N::sorting},
                                                       {"Vodi/Down/777", &N::bySet},
                                                       {"Vodi/Down/123", &N::bySequence},
                                                       {"Vodi/Down/Auto", &N::byBoth},
                                                       {"Vodi/Down/Play", &N::play},
                                                       {"JieSuan/names", &N::names},
                                                       {"JieSuan/SelfOri", &N::ownMelds},
                                                       {"JieSuan/SelfDead", &N::ownRest},
                                                       {"JieSuan/OtherOri", &N::otherMelds},
                                                       {"JieSuan/OtherDead", &N::otherRest},
                                                       {"JieSuan/OtherVodiPoint", &N::other},
                                                       {"again_btn", &N::again}});
    return kNodes.Find(root);
}

// --- Cards

GinVodiMono* ShowCard(const VodiData& card, Node* parent, const Node* start) {
    // Has to be asked before GetSingleCard, which makes the widget if there is none. A card
    // already on the screen keeps its position and so moves on from there; a new one begins at
    // start, if given.
    const bool isNew = !GinVodiMono::IsContainCard(card.mGinVodiData);
    GinVodiMono* widget = GinVodiMono::GetSingleCard(card.mGinVodiData, parent);
    if (isNew && start) widget->GetNode()->SetPosition(start->GetPosition());
    widget->SetPureData(card.mGinVodiData);
    widget->SetTranseColor();
    if (card.mTag) {
        // Tag 0 means no meld and keeps the plain look. Tag 1 picks the green entry: the face
        // becomes 1 + (0 - 1) * .2 = .8 in red and blue and stays 1 in green. The circle gets the
        // same colour at full opacity.
        GroupColor tint = kTagColors[card.mTag % 3], face{1, 1, 1, 1};
        for (size_t i = 0; i < 3; ++i) face[i] += (tint[i] - 1) * tint[3];
        tint[3] = 1;
        widget->SetGroupColor(face);
        widget->SetCircleColor(tint);
    }
    return widget;
}

void LayCard(const VodiData& card, Node* parent, float x, float seconds, const Node* start) {
    Node* n = ShowCard(card, parent, start)->GetNode();
    // The card leaves the hand's row before it flies, so that the row no longer arranges it.
    CardOperatorManager::Instance()->Remove(n);
    // Later cards are drawn over earlier ones, as the rows overlap.
    n->SetAsLast();
    FlyTo(n, {{x, 0, 0}, Quat(1, 0, 0, 0)}, seconds, true).SetEase(eEase::eOutQuad);
    ScaleTo(n, Vec3(1), seconds);
}

void HideCard(CardValue card) {
    const GinVodiData data(card);
    // Without the check, GetSingleCard would create a widget just to put it away.
    if (GinVodiMono::IsContainCard(data)) GinVodiCache::Instance()->Add2Cache(GinVodiMono::GetSingleCard(data));
}

PosWarp::PosWarp(Node* root) : mNodes(OfflineNodes::Of(root)) {
    mNodes.circle->SetAnchoredPosition({0, -CardOperatorManager::Radius});
}

void PosWarp::FreshCard(const VodiList& cards) {
    // The reference is empty once the page's nodes are gone.
    if (!mNodes.circle) return;
    std::vector<Ref<Node>> nodes;
    for (const VodiData& card : cards)
        nodes.push_back(ShowCard(card, mNodes.circle.Get(), mNodes.deck.Get())->GetNode());
    // The manager gets the complete row in the order of the cards, so this one call serves
    // drawing, discarding and sorting alike.
    CardOperatorManager::Instance()->RefreshCardList(nodes);
}

void PosWarp::PlayCard() {
    CardOperatorManager::Instance()->DiscardCardFromHandCards();
}

// Computes the left edge and the step of a row centred on zero. inner counts the steps within
// groups, and each further group adds one more: 9 cards in 3 groups give inner 6 and 6 + 2 = 8
// steps. The free width is divided among them and held between kLeast and kMost.
CardRow CardRow::GetOriX(float length, int inner, int groups) {
    constexpr float kLeast = 10, kMost = 76;
    const float n = static_cast<float>(groups), t = static_cast<float>(inner);
    const float steps = n - 1 + t;
    // A single card has 0 steps, and a row without groups has -1; both take kMost instead of
    // dividing.
    const float step = steps > 0 ? std::clamp((length - n * kCard - (n - 1) * kOverlap) / steps, kLeast, kMost) : kMost;
    return {-(t * step + n * kCard + (n - 1) * (step - kOverlap)) / 2, step};
}

// --- The end of a round

std::vector<int> OfflineResult::CreatList(const VodiList& cards) {
    std::vector<int> list;
    for (const VodiData& card : cards) list.push_back(VodiUtil::EncodeTag(card.mValue, card.mTag));
    return list;
}

LayVodi::LayVodi(const std::vector<int>& list) {
    for (int value : list) {
        const int tag = VodiUtil::DecodeTag(value, true);
        mCards.emplace_back(value).mTag = tag;
        // Untagged cards stay in mCards alone. Cards of a meld must follow one another in the
        // list, because a group is continued only while the tag equals the last group's: tags 1 1
        // 1 2 2 2 0 give two groups and one loose card.
        if (!tag) continue;
        if (mInner.empty() || mInner.back().mTag != tag) mInner.emplace_back().mTag = tag;
        mInner.back().mPokes.push_back(value);
    }
}

// Call it after the discard has been erased from mCards, or that card would be laid out as well.
void LayVodi::Split() {
    for (const VodiData& card : mCards) (card.mTag ? mConnectVodi : mNoConnectVodi).push_back(card);
}

GenUI::GenUI(Node* root) : GameEntity(UI), mRoot(root), mNodes(OfflineNodes::Of(root)) {
    const std::pair<Ref<Node>, void (GenUI::*)()> kClicks[] = {
        {mNodes.deck, &GenUI::GetCardClick},
        {mNodes.gin, &GenUI::GenClick},
        {mNodes.knock, &GenUI::KikeClick},
        {mNodes.bySet, &GenUI::SameSortClick},
        {mNodes.bySequence, &GenUI::ConnectSortClick},
        {mNodes.byBoth, &GenUI::AutoSortClick},
        {mNodes.play, &GenUI::PlayCardClick},
    };
    for (auto& [button, click] : kClicks) ButtonWarp::Get(button.Get(), kClick)->SetClickFunc({this, click});
    // Neither declaration is on offer until the hand sends a message for it.
    ShowDeclare(false, false);
}

void GenUI::ShowDeclare(bool gen, bool kike) {
    mNodes.gin->SetActive(gen);
    mNodes.knock->SetActive(kike);
}

void GenUI::GetCardClick() {
    GameCenter::Instance()->GetEntity<Player>(SELFPLAYER)->Draw(false);
}

void GenUI::PlayCardClick() {
    auto* self = GameCenter::Instance()->GetEntity<Player>(SELFPLAYER);
    // Out of turn, or with ten cards before the draw, the button does nothing.
    if (self->isCanPlayCard()) self->Row().PlayCard();
}

bool GenUI::HandleMsg(int, eMsg id, const Extra& extra) {
    // A message may still arrive when the page has been destroyed; the nodes below would then be
    // gone.
    if (!mRoot) return false;
    switch (id) {
        case eMsg::eTurnSelf:
        case eMsg::eTurnOther:
            mNodes.turn->SetText(id == eMsg::eTurnSelf ? "YouTurn" : "");
            break;
        case eMsg::eShowGen:
        case eMsg::eShowKike:
        case eMsg::eHideGenAKike:
            // One call covers all three messages: gin alone, knock alone, or neither. The two
            // buttons are therefore not shown together.
            ShowDeclare(id == eMsg::eShowGen, id == eMsg::eShowKike);
            break;
        case eMsg::eGen:
        case eMsg::eKike:
            // Gin and knock carry the same record, and its mType tells them apart.
            if (auto* data = Read<eMsg::eGen>(extra)) DoJieSuan(*data);
            break;
        case eMsg::eJieSuan:
            if (auto* box = NoCardsMessageBox::Instance()) box->Show();
            // A deck that has run out comes without a record, so it is made here from the hands as
            // they stand.
            DoJieSuan(MakeJieSuan(JieSuanData::eNone));
            break;
        default:
            break;
    }
    return false;
}

GenUI::JieSuanData GenUI::MakeJieSuan(JieSuanData::eWinType type) const {
    auto* center = GameCenter::Instance();
    // A copy, so that sorting and tagging leave the other side's real hand alone. The own hand is
    // not sorted again: it counts with the melds it has on the screen.
    VodiList other = center->GetEntity<OtherPlayerL>(OTHERPLAYER)->mHandCard;
    AutoVodiStrategy strategy(10);
    strategy.Begin(other);
    strategy.Sort(true);
    return {type, JieSuanData::CreatList(other),
            JieSuanData::CreatList(center->GetEntity<Player>(SELFPLAYER)->mPlayerHandSortVodi)};
}

void GenUI::SendServerJieSuan(JieSuanData::eWinType type) {
    GameCenter::Instance()->GetEntity<Player>(SELFPLAYER)->Declare(MakeJieSuan(type));
}

void GenUI::DoJieSuan(const JieSuanData& data) {
    // Stops input on the cards before the routine begins, since its first step waits for the next
    // frame.
    CardOperatorManager::Instance()->MaskAllCardsAction();
    mSettling = mRoot->Get<OfflineTable>()->StartRoutine(ShowJieSuan_cor(data));
}

Routine GenUI::ShowJieSuan_cor(JieSuanData data) {
    co_await NextFrame();
    LayVodi self(data.mPlayerList), other(data.mOtherList);
    // The own side declares before discarding and so still has 11 cards. With 10 it is treated as
    // the defender, which is also the case when the deck has run out.
    const bool isOwn = self.mCards.size() > 10;
    LayVodi &declarer = isOwn ? self : other, &defender = isOwn ? other : self;
    CardValue discard = 0;
    if (CalcResult::ThrowCard(declarer.mInner, declarer.mCards, discard, true)) {
        declarer.mCards.erase(std::ranges::find(declarer.mCards, discard, &VodiData::mValue));
        // The discard has to leave three places: the list to be laid out, the player's own hand
        // and the screen.
        Send(SELFPLAYER, eMsg::eRemoveCard, discard);
        HideCard(discard);
        CardOperatorManager::Instance()->MaskAllCardsAction();  // the row is a new one
    }
    self.Split();
    other.Split();
    // Laying off applies to a knock only, and it needs Split first, which fills the defender's
    // loose cards.
    if (data.mType == JieSuanData::eKike) {
        VodiList laidOff = defender.mNoConnectVodi;  // they stay where they are, too
        AutoVodiStrategy::UnionNoConnectVodi(laidOff, declarer.mInner);
        defender.mNoConnectVodi = laidOff;
    }
    for (auto* part : {&mNodes.playing, &mNodes.sorting, &mNodes.pile}) (*part)->SetActive(false);
    mNodes.names->SetActive(true);
    co_await NextFrame();
    // The hand slides out along y, and the wait below matches its .6 s, so that cards start flying
    // from a hand at rest.
    MoveLocalTo(mNodes.hand.Get(), {0, -362, 0}, .6f, eAxis::eY).SetEase(eEase::eOutBack);
    co_await Seconds(.6f);
    co_await NextFrame();
    // One side after the other: the second call starts when the first has laid its last card. The
    // own cards fly from where they are, while new cards of the other side start at its point.
    co_await LaySide(self, mNodes.ownMelds, mNodes.ownRest, {});
    co_await LaySide(other, mNodes.otherMelds, mNodes.otherRest, mNodes.other);
}

Routine GenUI::LaySide(LayVodi side, Ref<Node> melds, Ref<Node> deadwood, Ref<Node> start) {
    constexpr float kFlight = .5f, kPause = .4f, kHalf = CardRow::kCard / 2;
    int inner = 0;
    // Melds of 4, 3 and 3 cards have 3 + 2 + 2 = 7 inner steps.
    for (const VodiInnerData& meld : side.mInner) inner += static_cast<int>(meld.mPokes.size()) - 1;
    CardRow row = CardRow::GetMeldOri(inner, static_cast<int>(side.mInner.size()));
    for (const VodiInnerData& meld : side.mInner) {
        for (CardValue value : meld.mPokes) {
            // What the other side laid off keeps its place free.
            auto card = std::ranges::find(side.mConnectVodi, value, &VodiData::mValue);
            if (card != side.mConnectVodi.end()) {
                // origin is the left edge of the place, and the card is positioned by its centre,
                // hence the half card.
                LayCard(*card, melds.Get(), row.origin + kHalf, kFlight, start.Get());
                co_await Seconds(kPause);
            }
            row.origin += row.step;
        }
        // The last card has already moved the edge on by one step; this adds the rest of a card's
        // width, less the overlap, before the next meld.
        row.origin += CardRow::kCard - CardRow::kOverlap;
    }
    // The number of steps is one less than the number of cards, so an empty deadwood row passes -1
    // and the loop below does nothing.
    row = CardRow::GetDeadWoodOri(static_cast<int>(side.mNoConnectVodi.size()) - 1);
    for (const VodiData& card : side.mNoConnectVodi) {
        LayCard(card, deadwood.Get(), row.origin + kHalf, kFlight, start.Get());
        row.origin += row.step;
        co_await Seconds(kPause);
    }
}

// --- The page

void OfflineTable::Make(Node* page) {
    if (Node* root = Engine::Get().GetAssets().Make("prefab/ui/offline_table", page)) root->Add<OfflineTable>();
}

void OfflineTable::OnCreate() {
    // Begin comes first: it sets up the entities on this tree.
    GameCenter::Instance()->Begin(GetNode());
    ButtonWarp::Get(OfflineNodes::Of(GetNode()).again.Get(), kClick)->SetClickFunc({this, &OfflineTable::Again});
}

void OfflineTable::OnDestroy() {
    GameCenter::Release();
    // Card widgets are found by value and not through the page, so they are put back for the next
    // table to use.
    GinVodiCache::Instance()->AddSingleCard2Cache();
}

void OfflineTable::Again() {
    // The parent is read before the node is destroyed. Make is static and uses nothing of this
    // object, which may be gone by then.
    Node* page = GetNode()->GetParent();
    GetNode()->Destroy();
    Make(page);
}

}  // namespace cr
