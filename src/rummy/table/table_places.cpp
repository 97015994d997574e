/*
 * Puts the things of a rummy table where the scene's table of places wants them. Flat things take
 * a world place; the buttons and the info are set by the screen position of the discards and then
 * moved by an offset. Null nodes are skipped.
 */
#include "rummy/table/table_places.h"

#include "core/xlua_mgr.h"

namespace cr {

void GameViewUtil::PlaceOnTable(const TableThings& t) {
    auto at = [](e3DPos pos) -> auto& {
        return SceneUIInfoMgr::Instance()->mScenePos()[static_cast<size_t>(pos)];
    };
    const std::pair<Node*, e3DPos> flat[] = {
        {t.pileCard, e3DPos::pilePos},           {t.joker, e3DPos::jokePos},     {t.discards, e3DPos::throwCardPos},
        {t.declareArea, e3DPos::declareCardPos}, {t.pointer, e3DPos::centerPos}, {t.glow, e3DPos::throwCardPos},
        {t.ginLock, e3DPos::centerPos}};
    for (auto& [node, pos] : flat)
        if (node) SetWorldPos(at(pos), node);
    // This and the pile card's move must follow the loop, which sets both nodes and would undo
    // them.
    if (t.pointer) t.pointer->SetPosition(t.pointer->GetPosition() + Vec3(0, .049f, 0));
    if (t.pileCard) t.pileCard->SetPosition(at(e3DPos::centerPos).pos);
    const std::pair<Node*, Vec3> over[] = {{t.buttons, {-80, 0, 0}},
                                           {t.info, XLuaMgr::Instance()->mViewEffect.GetVector3("tableOffset")}};
    for (auto& [node, offset] : over) {
        if (!node) continue;
        SetScrPos(at(e3DPos::throwCardPos).pos, node);
        node->SetLocalPosition(node->GetLocalPosition() + offset);
    }
}

}  // namespace cr
