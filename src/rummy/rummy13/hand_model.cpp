/*
 * Shows the own hand the way the 13-card rules see it, and passes picked and thrown cards on to
 * the group bars. The first model reads the groups that the table has calculated and turns them
 * into colours, points and the offer to declare, leaving the other events to HandLook. The second
 * changes the bars first and then lets the base class do its part; the bars may be absent, so it
 * checks before it touches them.
 */
#include "rummy/rummy13/hand_model.h"

#include "core/localization.h"
#include "rummy/rummy13/gin13_rummy.h"
#include "rummy/table/group_bars.h"
#include "rummy/table/hand.h"
#include "table/card_widget.h"

namespace cr {

void Gin13ViewHandleModel::OnMsg(eMsg id, const Extra& extra) {
    id == eMsg::eDeclaringTime ? ShowFailDeclaring() : HandLook::OnMsg(id, extra);
}

int Gin13ViewHandleModel::GetPoints() const {
    return Gin13Rummy::Instance()->mGroups().InvalidNum();
}

bool Gin13ViewHandleModel::MayClickPile() const {
    if (!Gin13Rummy::Instance()->isDroped()) return true;
    Tip("TIPS_PJ_005");
    return false;
}

void Gin13ViewHandleModel::FreshGroupCol() {
    size_t melds = 0;
    for (auto& group : Gin13Rummy::Instance()->mGroups().GetGroups()) {
        // Only valid groups use up a colour, so an invalid one in between doesn't shift the rest.
        // The remainder starts over when the colours run out: with four of them, the fifth meld
        // would look like the first.
        const bool isMeld = group.isValid();
        const GroupColor& face = isMeld ? GinVodiGroups::mGroupColors[melds++ % GinVodiGroups::mGroupColors.size()]
                                        : GinVodiGroups::mTranseColor;
        for (auto& card : group.mPokes)
            if (auto* widget = GinVodiMono::GetSingleCard(card)) {
                widget->SetGroupColor(face);
                widget->SetCircleColor(isMeld ? group.GetCircleColor() : GinVodiGroups::mTranseColor);
            }
    }
}

/// Only with the picked card: before, there is none to show with.
void Gin13ViewHandleModel::ShowGin() {
    auto* game = Gin13Rummy::Instance();
    const GinVodiGroups& groups = game->mGroups();
    // The hand must hold exactly 14 cards, so with 13 the offer stays hidden even if the groups
    // would allow it. The call below is made either way, as it also takes an earlier offer away.
    const bool show = game->isCanDiscardCard(-1) && std::ssize(game->mCards()) == game->mCanDiscardCardsNums() &&
                      (groups.CanGin() || groups.CanKike());
    mView->EnableGinKikeInfo(show, groups.InvalidNum(), Localization::GetStr(groups.IsNormalGen() ? "GV_8" : "GV_13"));
}

void Gin13ViewHandleModel::ShowFailDeclaring() {
    auto* game = Gin13Rummy::Instance();
    auto self = game->mSelfPlayer();
    // The event reaches everyone at the table, but who has dropped, left or already declared has
    // nothing more to declare.
    if (!self || self->mActionState() != ePlayerActionState::eDeclaring) return;
    auto& nodes = mView->mNodes;
    if (nodes.MaskImge_tr) nodes.MaskImge_tr->SetActive(true);
    if (nodes.selfDeclare_tr) nodes.selfDeclare_tr->SetActive(!game->isWatcher());
    if (auto* text = nodes.selfDeclare_tr ? nodes.selfDeclare_tr->GetInChildren<Text>(true) : nullptr)
        text->SetText(Localization::GetStr("GV_8"));
}

void Gin13CardGroupFunctionModel::Close() {
    CardGroupManager::StaticRelease();
}

void Gin13CardGroupFunctionModel::PickCard(const GinVodiData& card) {
    // The table's operator decides whether there are bars at all; without one, or if it needs no
    // groups, only the base class learns of the card.
    const ICardOperator* center = CardOperatorManager::Instance()->mOperCenter;
    if (center && center->mIsNeedGroup()) CardGroupManager::Instance()->AddCard(card);
    CardGroupFunctionModel::PickCard(card);
}

void Gin13CardGroupFunctionModel::ForceDiscardCard(const GinVodiData& card) {
    // Asked through Exists, because a table without bars discards cards too.
    if (CardGroupManager::Exists()) CardGroupManager::Instance()->RemoveCard(card);
    CardGroupFunctionModel::ForceDiscardCard(card);
}

void Gin13CardGroupFunctionModel::DestoryAll() {
    if (CardGroupManager::Exists()) CardGroupManager::Instance()->DestroyAll();
}

}  // namespace cr
