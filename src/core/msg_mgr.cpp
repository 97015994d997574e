#include "core/msg_mgr.h"

#include "engine/log.h"

namespace cr {

// Far beyond any honest chain of posts: a handler that answers its own message for ever must not end the program.
static constexpr size_t kDeepest = 200;

void MsgMgr::Regist(eMsg id, IMsg* handle) {
    if (!handle) return;
    auto& list = mHandles[id];
    std::erase(list, nullptr);
    auto ref = handle->GetHandle();
    if (std::find(list.begin(), list.end(), ref) == list.end()) list.push_back(std::move(ref));
}

void MsgMgr::UnRegist(eMsg id, IMsg* handle) {
    // Compared by address: a handler that calls from its destructor is no longer what it was.
    if (auto i = mHandles.find(id); i != mHandles.end())
        std::erase_if(i->second, [&](auto& h) { return !h || h.Get() == handle; });
}

void MsgMgr::SendMsg(int sender, eMsg id, const Extra& extra) {
    auto i = mHandles.find(id);
    if (i == mHandles.end() || i->second.empty()) return;
    if (mDepth >= kDeepest) {
        LogError("bus message {} answers itself without end: dropped", static_cast<int>(id));
        return;
    }
    if (mRounds.size() <= mDepth) mRounds.resize(mDepth + 1);
    mRounds[mDepth] = i->second;
    // By index: a nested post may grow mRounds.
    const size_t depth = mDepth++;
    struct Leave {
        size_t& d;
        ~Leave() { --d; }
    } leave{mDepth};
    for (size_t k = 0; k < mRounds[depth].size(); ++k)
        if (IMsg* h = mRounds[depth][k].Get(); h && h->HandleMsg(sender, id, extra)) break;
}

void MsgMgr::SendMsg(int sender, int receiver, eMsg id, const Extra& extra) {
    if (IMsg* entity = mFindEntity ? mFindEntity(receiver) : nullptr) entity->HandleMsg(sender, id, extra);
}

/// What the row of the id says, when this isn't it.
static const char* Misfit(eMsg id, const Extra& extra) {
    switch (id) {
#define CR_ROW(number, name, carries, said) \
    case eMsg::name:                        \
        return extra.Holds<carries>() ? nullptr : #name " carries " #carries;
        CR_MESSAGES(CR_ROW)
#undef CR_ROW
    }
    return nullptr;  // a number between scripts
}

void TellFromScript(int sender, eMsg id, const Extra& extra) {
    if (const char* row = Misfit(id, extra)) LogWarning("a script's message brings something else: {}", row);
    MsgMgr::Instance()->SendMsg(sender, id, extra);
}

}  // namespace cr
