/*
 * Keeps the chips that lie on the betting areas and moves them when a round is settled. Setup must
 * come first, because it measures the areas in which Throw finds its places. LostToEmblem sets
 * mAreLeaving, so that a resized window no longer puts the chips back, and this lasts until Clear.
 * The system below sets up the chips when the view is created, writes the amounts, and takes back
 * own chips that were refused.
 */
#include "games/redblack/chips.h"

#include <algorithm>

#include "engine/canvas.h"
#include "engine/engine.h"
#include "engine/image.h"
#include "engine/tween.h"
#include "engine/when_resized.h"
#include "games/redblack/red_black_view.h"
#include "lobby/view_parts.h"

namespace cr {
namespace {

constexpr float kSize = 46, kMargin = kSize / 2;

/// The further, the longer: speed is in seconds for a squared unit of the world.
void Fly(Node* chip, Vec2 to, float speed) {
    constexpr float kLongest = .8f;  // the next flight begins then
    // The time grows with the square of the way. At kToEmblem, one unit takes .208 seconds, while
    // two would take .832 and are cut to .8.
    const float way = glm::length(to - Vec2(chip->GetLocalPosition())) / kPixelsPerUnit;
    KillTweens(chip);
    MoveLocalTo(chip, Vec3(to, 0), std::min(kLongest, way * way * speed));
}
constexpr float kToEmblem = .208f;

// Both parts lie between 0 and 1 and are shares of an area, not positions. A chip can therefore
// find its place again when the area has changed its size.
Vec2 Anywhere() {
    std::uniform_real_distribution<float> part;
    return {part(Engine::Get().GetRandom()), part(Engine::Get().GetRandom())};
}

}  // namespace

RBChips* RBChips::Of(const RedBlackFightData& data) {
    return data.mView && data.mView->mNodes.Coins_tr ? data.mView->mNodes.Coins_tr->Get<RBChips>() : nullptr;
}

/// The areas grow and shrink with the window.
void RBChips::OnCreate() {
    GetNode()->Add<WhenResized>([this] {
        Measure();
        if (mAreLeaving) return;
        for (Chip& chip : mChips) {
            // A chip still in flight would otherwise go on to its old place.
            KillTweens(chip.node.Get());
            chip.node->SetLocalPosition(Vec3(GetPlace(static_cast<size_t>(chip.area), chip.part), 0));
        }
    });
}

void RBChips::Setup(std::span<const Ref<Node>> areas) {
    mAreaNodes.assign(areas.begin(), areas.end());
    Measure();
}

void RBChips::Measure() {
    for (size_t i = 0; i < mAreas.size(); ++i) {
        const Rect r = mAreaNodes[i]->GetRect();
        // The corners go through the world into this node's own space, because the chips are its
        // children and are placed there.
        const Vec2 from(GetNode()->ToLocal(mAreaNodes[i]->ToWorld(Vec3(r.Min(), 0))));
        const Vec2 to(GetNode()->ToLocal(mAreaNodes[i]->ToWorld(Vec3(r.Max(), 0))));
        mAreas[i] = {from.x, from.y, to.x - from.x, to.y - from.y};
    }
}

Vec2 RBChips::GetPlace(size_t area, Vec2 part) const {
    const Rect& r = mAreas[area];
    // The margin keeps whole chips inside. In an area 146 wide, the middles lie between 23 and 123
    // from its edge. An area smaller than a chip still gets a span of 1.
    return r.Min() + kMargin + part * glm::max(Vec2(1), r.Size() - 2 * kMargin);
}

void RBChips::Throw(Vec3 from, size_t area, int chip, bool isOwn) {
    constexpr float kSeconds = 1;
    constexpr size_t kMost = 250;
    // One place is made free before the new chip comes, so an area never has more than 250 after a
    // throw.
    KeepLast(kMost - 1, area);
    Node* node = Node::CreateRect("chip", GetNode(), Vec2(kSize));
    auto* image = node->Add<Image>();
    image->SetSprite(fmt::format("ui_atlas/redblack/coin{}", chip));
    image->SetTakesTouches(false);
    node->SetPosition(from);
    const Vec2 part = Anywhere();
    MoveLocalTo(node, Vec3(GetPlace(area, part), 0), kSeconds).SetEase(eEase::eOutCubic);
    mChips.push_back({node, static_cast<int>(area), chip, isOwn, part});
}

void RBChips::KeepLast(size_t count, size_t area) {
    // New chips are added at the end of the list, so the first one found is the oldest of its
    // area.
    for (size_t n = GetCount(area); n > count; --n)
        Remove(std::ranges::find(mChips, static_cast<int>(area), &Chip::area));
}

void RBChips::Remove(std::vector<Chip>::iterator chip) {
    chip->node->Destroy();
    mChips.erase(chip);
}

void RBChips::TakeBack(size_t area, int chip) {
    const auto i = std::ranges::find_if(
        mChips, [&](auto& c) { return c.isOwn && c.area == static_cast<int>(area) && c.kind == chip; });
    if (i != mChips.end()) Remove(i);
}

size_t RBChips::GetCount(size_t area) const {
    return static_cast<size_t>(std::ranges::count(mChips, static_cast<int>(area), &Chip::area));
}

void RBChips::LostToEmblem(int winner, Vec3 emblem) {
    constexpr size_t kMoved = 50;  // those on top: nobody sees the others
    for (size_t area = 0; area < kRBAreas; ++area) KeepLast(kMoved, area);
    mAreLeaving = true;
    const Vec2 to(GetNode()->ToLocal(emblem));
    for (Chip& chip : mChips)
        if (chip.area != winner) Fly(chip.node.Get(), to, kToEmblem);
}

void RBChips::LostToWinner(int winner) {
    // The lost chips spread over the winner's area, at twice the time for the same way. Their own
    // area stays as it was, so they still count as lost.
    for (Chip& chip : mChips)
        if (chip.area != winner) Fly(chip.node.Get(), GetPlace(static_cast<size_t>(winner), Anywhere()), 2 * kToEmblem);
}

/// Each seat gets as many; the last one also what is left over.
void RBChips::ToSeats(const std::vector<Vec3>& seats) {
    // Ten chips for three seats make three each, and the tenth goes to the last seat. With fewer
    // chips than seats this is 0, and all go to the last seat. There must be at least one seat.
    const size_t each = mChips.size() / seats.size();
    for (size_t i = 0; i < mChips.size(); ++i) {
        const size_t seat = each ? std::min(i / each, seats.size() - 1) : seats.size() - 1;
        Fly(mChips[i].node.Get(), Vec2(GetNode()->ToLocal(seats[seat])), kToEmblem / 2);
    }
}

void RBChips::Clear() {
    for (Chip& chip : mChips) chip.node->Destroy();
    mChips.clear();
    mAreLeaving = false;
}

// --- The system

std::span<const eMsg> RedBlackFightChipSystem::Hears() const {
    static constexpr eMsg kHeard[] = {eMsg::eGameViewCreate, eMsg::eRBFreshGolds};
    return kHeard;
}

bool RedBlackFightChipSystem::HandleMsgSub(int, eMsg id, const Extra&) {
    if (!mData.mView) return false;
    if (id == eMsg::eGameViewCreate) {
        mData.mView->mNodes.Coins_tr->GetOrAdd<RBChips>()->Setup(mData.mView->mAreaRects);
        ShowAmounts();
        return false;
    }
    ShowAmounts();
    auto* chips = RBChips::Of(mData);
    // A cell is the area times kRBChips plus the kind of chip, so the division gives the area and
    // the remainder the kind. One own chip is removed for each that was refused, as long as there
    // is one.
    for (size_t cell = 0; chips && cell < mData.mRefused.size(); ++cell)
        for (int n = mData.mRefused[cell]; n > 0; --n)
            chips->TakeBack(cell / kRBChips, static_cast<int>(cell % kRBChips));
    return false;
}

void RedBlackFightChipSystem::ShowAmounts() {
    auto& view = *mData.mView;
    for (size_t area = 0; area < kRBAreas; ++area) {
        view.mTotalCoins[area]->SetText(Amount(mData.GetTotal(area)));
        view.mSelfCoins[area]->SetText(Amount(mData.GetOwn(area)));
        view.mSelfMarks[area]->SetLocalScale(mData.GetOwn(area) > 0 ? 1 : 0);
    }
}

}  // namespace cr
