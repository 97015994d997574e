#include "games/redblack/chips.h"

#include <algorithm>

#include "engine/assets.h"
#include "engine/canvas.h"
#include "engine/engine.h"
#include "engine/tween.h"
#include "games/redblack/red_black_view.h"
#include "lobby/view_parts.h"

namespace cr {
namespace {

constexpr float kSize = 46, kMargin = kSize / 2;
constexpr float kThrow = 1;         // seconds
constexpr float kToEmblem = .208f;  // seconds for a squared unit of the world
constexpr float kLongest = .8f;     // the next flight begins then

}  // namespace

Vec2 RBChips::Chip::At() const {
    const float t = seconds > 0 ? std::min(1.f, age / seconds) : 1;
    return from + (to - from) * Ease(eEase::eOutCubic, t);
}

RBChips* RBChips::Of(const RedBlackFightData& data) {
    return data.mView && data.mView->mNodes.Coins_tr ? data.mView->mNodes.Coins_tr->Get<RBChips>() : nullptr;
}

void RBChips::Setup(std::span<const Ref<Node>> areas) {
    SetTakesTouches(false);
    for (size_t i = 0; i < mAreas.size(); ++i) {
        const Rect r = areas[i]->GetRect();
        const Vec2 from(GetNode()->ToLocal(areas[i]->ToWorld(Vec3(r.Min(), 0))));
        const Vec2 to(GetNode()->ToLocal(areas[i]->ToWorld(Vec3(r.Max(), 0))));
        mAreas[i] = {from.x, from.y, to.x - from.x, to.y - from.y};
    }
    for (size_t i = 0; i < mSprites.size(); ++i)
        mSprites[i] = Engine::Get().GetAssets().GetSprite(fmt::format("ui_atlas/redblack/coin{}", i));
}

Vec2 RBChips::GetPlace(size_t area) const {
    auto& random = Engine::Get().GetRandom();
    const Rect& r = mAreas[area];
    auto in = [&](float from, float length) {
        return from + kMargin + std::uniform_real_distribution(0.f, std::max(1.f, length - 2 * kMargin))(random);
    };
    return {in(r.x, r.w), in(r.y, r.h)};
}

void RBChips::Throw(Vec3 from, size_t area, int chip, bool isOwn) {
    if (GetCount(area) >= kMost) mChips.erase(std::ranges::find(mChips, static_cast<int>(area), &Chip::area));
    mChips.push_back({Vec2(GetNode()->ToLocal(from)), GetPlace(area), 0, kThrow, static_cast<int>(area), chip, isOwn});
}

void RBChips::TakeBack(size_t area, int chip) {
    const auto i = std::ranges::find_if(
        mChips, [&](auto& c) { return c.isOwn && c.area == static_cast<int>(area) && c.kind == chip; });
    if (i == mChips.end()) return;
    mChips.erase(i);
    SetDirty();
}

size_t RBChips::GetCount(size_t area) const {
    return static_cast<size_t>(std::ranges::count(mChips, static_cast<int>(area), &Chip::area));
}

void RBChips::Fly(Chip& chip, Vec2 to, float speed) {
    const Vec2 from = chip.At();
    const float way = glm::length(to - from) / kPixelsPerUnit;
    chip.from = from;
    chip.to = to;
    chip.age = 0;
    chip.seconds = std::min(kLongest, way * way * speed);
}

void RBChips::LostToEmblem(int winner, Vec3 emblem) {
    const Vec2 to(GetNode()->ToLocal(emblem));
    for (Chip& chip : mChips)
        if (chip.area != winner) Fly(chip, to, kToEmblem);
}

void RBChips::LostToWinner(int winner) {
    for (Chip& chip : mChips)
        if (chip.area != winner) Fly(chip, GetPlace(static_cast<size_t>(winner)), 2 * kToEmblem);
}

/// Each seat gets as many; the last one also what is left over.
void RBChips::ToSeats(const std::vector<Vec3>& seats) {
    const size_t each = mChips.size() / seats.size();
    for (size_t i = 0; i < mChips.size(); ++i) {
        const size_t seat = each ? std::min(i / each, seats.size() - 1) : seats.size() - 1;
        Fly(mChips[i], Vec2(GetNode()->ToLocal(seats[seat])), kToEmblem / 2);
    }
}

void RBChips::Clear() {
    mChips.clear();
    SetDirty();
}

void RBChips::OnUpdate() {
    const auto passed = static_cast<float>(Engine::Get().GetDeltaTime());
    for (Chip& chip : mChips) {
        if (chip.age >= chip.seconds) continue;
        chip.age += passed;
        SetDirty();
    }
}

void RBChips::Build(Mesh& mesh) {
    for (const Chip& chip : mChips) {
        if (!mSprites[static_cast<size_t>(chip.kind)]) continue;
        const Vec2 at = chip.At();
        mesh.AddQuad({at.x - kMargin, at.y - kMargin, kSize, kSize}, mSprites[static_cast<size_t>(chip.kind)]->uv,
                     mColor);
    }
}

TexturePtr RBChips::GetTexture() const {
    return mSprites[0] ? mSprites[0]->texture : nullptr;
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
