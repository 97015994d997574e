#include "engine/gl/software_renderer.h"

namespace cr::gl {
namespace {

constexpr float kCalmScreens = 1.5f;

}  // namespace

SoftwareRenderer::SoftwareRenderer(Window& window, bool shown, std::unique_ptr<WarmMemory> memory)
    : GlRenderer(window, shown, memory.get()),
      mMemory(std::move(memory)),
      mCopy(shown ? WindowCopy::Find(window) : nullptr) {}

TexturePtr SoftwareRenderer::MakeTexture(const Picture& p, bool smooth) {
    mMemory->Use(size_t{4} * p.width * p.height);
    return GlRenderer::MakeTexture(p, smooth);
}

void SoftwareRenderer::Update(const TexturePtr& t, int x, int y, const Picture& part) {
    mParts.push_back({t, x, y, part});
}

// --- The frame

void SoftwareRenderer::BeginFrame() {
    mMemory->Fill();
    if (mCopy && IsDone(mUnderWay[mTurn])) mCopy->Show(mScreen, mSize, mContext);
}

void SoftwareRenderer::ShowAllAgain() {
    GlRenderer::ShowAllAgain();
    if (mCopy) mCopy->Add(kWholeScreen);
}

bool SoftwareRenderer::IsDone(GLsync& s) {
    if (!s) return true;
    if (glClientWaitSync(s, 0, 0) == GL_TIMEOUT_EXPIRED) return false;
    glDeleteSync(std::exchange(s, nullptr));
    return true;
}

/// The driver takes a few targets and then blocks until they are drawn. Two frames are enough; one where the next
/// changes what is not yet shown or read, or has more targets than one.
bool SoftwareRenderer::IsBusy() {
    const bool isAlone = mCopy || mModel.IsHalf() || !mParts.empty() || mLowest < mModel.GetEnd();
    if (!IsDone(mUnderWay[!mTurn]) || (isAlone && !IsDone(mUnderWay[mTurn]))) return true;
    return std::exchange(mIsFirst, false) && !mIsLate && !mParts.empty();
}

void SoftwareRenderer::DrawFrame() {
    Rehearse();
    if (!DrawHalf()) {
        Draw();
        if (!mCopy) Present();
    }
    mTurn = !mTurn;
    mUnderWay[mTurn] = glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
    glFlush();
}

void SoftwareRenderer::Rehearse() {
    const DrawTree::List* piece = mChanged.IsAll() ? nullptr : mRehearsal.GetPiece(mTree);
    if (!piece) return;
    mModel.MakeTargets(mSize, mSamples, mContext);
    mRehearsal.Next(*piece, mPainter.GetPrograms(), mScreen, mModel, mContext);
}

/// Smoothing a whole model would wait until it is drawn: the rest comes with the next frame.
bool SoftwareRenderer::DrawHalf() {
    if (mModel.IsHalf() || !DoesModelChange()) return false;
    Send();
    mModel.DrawHalf(mPainter, mNow, mSize, mChanged);
    mCalm.lowestChange = {};
    ForgetChanges();
    return true;
}

// --- Drawing

void SoftwareRenderer::Send() {
    if (mLowest < mCalm.end) mCalm.end = {};
    for (const Part& p : mParts)
        if (const TexturePtr t = p.texture.lock()) mFiller.Fill(*t, p.x, p.y, p.picture);
    mParts.clear();
    GlRenderer::Send();
}

GlRenderer::Level SoftwareRenderer::DrawGround() {
    if (mCalm.end <= mModel.GetEnd()) return GlRenderer::DrawGround();
    mPainter.Fill(*mCalm.picture.texture);
    return mCalm.end;
}

void SoftwareRenderer::AfterDrawing() {
    for (const DrawTree::Box& b : mChanged) {
        const Area part = Area::Of(b, mSize);
        if (!part.IsEmpty()) mCalm.pixels += (part.max.x - part.min.x) * (part.max.y - part.min.y);
        if (mCopy) mCopy->Add(b);
    }
    KeepCalm();
}

/// Makes a picture of what lies below all that moved for some time, when that will soon have paid.
void SoftwareRenderer::KeepCalm() {
    mCalm.lowestChange = std::min(mCalm.lowestChange, mLowest);
    if (mCalm.pixels <= kCalmScreens * mSize.x * mSize.y) return;
    const Level end = std::exchange(mCalm.lowestChange, Scene::kEnd), from = std::max(mCalm.end, mModel.GetEnd());
    mCalm.pixels = 0;
    if (end <= from) return;
    const Area all{{0, 0}, mSize};
    mCalm.picture.Make(all.max.x, all.max.y, mContext);
    Begin(mCalm.picture.frame, mSize);
    SetScissor(all);
    if (mCalm.end <= mModel.GetEnd()) GlRenderer::DrawGround();
    mPainter.Draw(mNow, mSize, from, end, all);
    mCalm.end = end;
}

}  // namespace cr::gl
