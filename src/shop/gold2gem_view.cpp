/*
 * Shows three offers of gems for gold and carries out the one the player picks. OnShow fills the
 * offers from the exchange table and starts listening; a click asks for confirmation, the
 * confirmed action checks the gold and sends the request, and OnChanged closes the view on
 * success. Prices turn grey or back whenever the player's head info is refreshed. OnHide ends the
 * listening.
 */
#include "shop/gold2gem_view.h"

#include "contracts/common.pb.h"
#include "contracts/role_shop.pb.h"
#include "core/button_warp.h"
#include "core/localization.h"
#include "core/ui_manager.h"
#include "core/ui_render_util.h"
#include "core/view_nodes.h"
#include "core/xlua_mgr.h"
#include "engine/log.h"
#include "lobby/game_lobby.h"
#include "lobby/money_check.h"
#include "lobby/offers.h"
#include "lobby/view_parts.h"

namespace cr {
namespace {

std::string Cost(int gold) {
    return NumberShow::GetShowNumber(gold, true, true);
}

}  // namespace

// The {} takes the index within the array, so btn_0 fills the first element of each.
const ViewNodes<gold2gem_view::Nodes> gold2gem_view::kNodes(
    "gold2gem_view", {{"mask_tr", &Nodes::mask},
                      {"ViewNode_tr/constNode/btnClose_tr", &Nodes::close},
                      {"ViewNode_tr/constNode/btnMenu_tr/btn_{}", &Nodes::buttons},
                      {"ViewNode_tr/constNode/btnMenu_tr/btn_{}/cost", &Nodes::prices},
                      {"ViewNode_tr/constNode/btnMenu_tr/btn_{}/cost/value", &Nodes::costs},
                      {"ViewNode_tr/constNode/btnMenu_tr/btn_{}/gems_txt", &Nodes::gems}});

void gold2gem_view::OnCreate() {
    PopPage::OnCreate();
    mNodes = kNodes.Find(GetNode());
    CloseBy({mNodes.mask, mNodes.close});
}

void gold2gem_view::OnShow(const Args& args) {
    PopPage::OnShow(args);
    // Answers are heard only while the view is shown; OnHide drops the object.
    mAnswers = std::make_unique<Answers>();
    mAnswers->On(eMsgId::CMD_S2C_GOLD_CHANGE_GEM, this, &gold2gem_view::OnChanged);
    const auto& table = XLuaMgr::Instance()->exchange_gem;
    for (int i = 0; i < 3; ++i) {
        // Rows of the table count from 1, buttons from 0. The key is used for the table, the costs
        // and the request alike.
        const int key = i + 1;
        _costDic[key] = table.GetInt(key, "expend_gold");
        ShowText(mNodes.costs[i], Cost(_costDic[key]));
        ShowText(mNodes.gems[i], Localization::Format("BUY_L_12", table.GetInt(key, "show_gem")));
        ButtonWarp::Get(mNodes.buttons[i].Get(), kClick)->SetClickFunc([this, key] { OnClickChange(key); });
    }
    // Has to follow the loop: a cost not yet entered would read as 0, and everything would look
    // affordable.
    ShowAffordable();
    MsgMgr::Instance()->Regist(eMsg::eRefreshHeadInfo, this);
}

void gold2gem_view::OnHide() {
    PopPage::OnHide();
    mAnswers.reset();
    MsgMgr::Instance()->UnRegist(eMsg::eRefreshHeadInfo, this);
}

bool gold2gem_view::HandleMsg(int, eMsg, const Extra&) {
    // The id needs no check, since the view registers for this one message.
    ShowAffordable();
    return false;
}

/// The others look pale. They can be pressed all the same, and tell where gold comes from.
void gold2gem_view::ShowAffordable() {
    const int64_t gold = GameLobby::Instance()->GetPlayer().gold();
    // Gold equal to the cost is enough: with 20,000 in the purse an offer at 20,000 stays bright,
    // with 19,999 it turns grey.
    for (int i = 0; i < 3; ++i) UIRenderUtil::GrayAll(mNodes.prices[i].Get(), gold < _costDic[i + 1]);
}

void gold2gem_view::OnClickChange(int key) {
    // The gold is compared on confirmation and not on the click, as it may change while the box is
    // open. The view may be gone by then, so it is held by a Ref and tested before use.
    const Action change = [self = Ref(this), key, cost = _costDic[key]] {
        if (GameLobby::Instance()->GetPlayer().gold() < cost)
            return OpenTipsWhenMoneyLess(eMoneyEnum::eGold, "TIPS_LACK_GOLD_4", true, [self] {
                if (self) self->Close();
            });
        gin::role::GoldChangeGemReq ask;
        ask.set_changetype(key);
        GameLobby::Instance()->SendNetMsg(eMsgId::CMD_C2S_GOLD_CHANGE_GEM, ask);
    };
    const int gems = XLuaMgr::Instance()->exchange_gem.GetInt(key, "show_gem");
    UIManager::Instance()->OpenMessageBox(Localization::GetStr("EXCHANGE_GEM_TITLE_1"),
                                          Localization::Format("EXCHANGE_GEM_CONTENT_1", Cost(_costDic[key]), gems),
                                          change, Localization::GetStr("SHARED_18"));
}

void gold2gem_view::OnChanged(const gin::role::GoldChangeGemRes& answer) {
    // Any ret but 0 is a failure: it is logged, and the view stays open.
    if (answer.ret()) return LogError("金币换钻石失败 error ID: {}", answer.ret());
    // Stored before the message goes out, so that listeners find the new end time.
    Offers::Get().mCoolEndTime = answer.coolendtime();
    Close();
    Tell(eMsg::eLobbyFreshGoldToGemCool);
}

}  // namespace cr
