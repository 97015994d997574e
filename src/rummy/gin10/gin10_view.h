#pragma once
#include <map>

#include "core/msg_mgr.h"
#include "core/ui_base.h"
#include "rummy/table/game_view.h"

namespace cr {

/// A table for two, with both heads in its template. The 10-card game is played at the table of all rummy games; this
/// one only finds its things and lays them out.
class gin10_view : public UIBase, public IMsg {
public:
    static inline Ref<gin10_view> mIns;

    Node* GetPart(std::string_view name) const;  ///< of the template, by its own name
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;
    void OnCreate() override;
    void OnRelease() override;

private:
    std::map<std::string, Ref<Node>, std::less<>> mParts;
    const Gin3DPosModel m3DPoses_;
};

}  // namespace cr
