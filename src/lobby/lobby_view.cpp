#include "lobby/lobby_view.h"

#include "boot/avator.h"
#include "boot/login_mgr.h"
#include "contracts/role_lobby.pb.h"
#include "core/button_warp.h"
#include "core/number_show.h"
#include "engine/image.h"
#include "engine/template.h"
#include "engine/text.h"
#include "lobby/game_lobby.h"
#include "lobby/role_info.h"

namespace cr {

static const ViewPaths kPaths("prefab/ui/lobby_view_v2",
                              {"top_tr/head_tr/mask_tr/head_img", "top_tr/name_txt", "top_tr/gold_tr/amount_txt",
                               "top_tr/gems_tr/amount_txt", "top_tr/net_img", "top_tr/logout_btn"});

void lobby_view_v2::OnCreate() {
    UIBase::OnCreate();
    if (Node* out = GetNode()->Find("top_tr/logout_btn"))
        ButtonWarp::Get(out, 2)->SetClickFunc([] { LoginMgr::Instance()->Logout(); });
}

void lobby_view_v2::OnShow(const Args& args) {
    UIBase::OnShow(args);
    const auto* answer = RoleInfo::Instance()->mLoginRsp();
    if (!answer) return;
    const auto& player = answer->playeinfo();
    const auto& head = player.headinfo();
    auto show = [this](const char* path, const std::string& text) {
        if (auto* t = GetNode()->Find<Text>(path)) t->SetText(text);
    };
    show("top_tr/name_txt", head.name());
    show("top_tr/gold_tr/amount_txt", NumberShow::GetShowNumber(player.gold(), true, false));
    show("top_tr/gems_tr/amount_txt", NumberShow::GetShowNumber(player.gem(), true, false));
    AvatorSetUtil::Instance()->SetImage(GetNode()->Find<Image>("top_tr/head_tr/mask_tr/head_img"), head.icon(),
                                        head.avator(), true);
}

void lobby_view_v2::OnUpdate() {
    const int now = static_cast<int>(GameLobby::Instance()->GetQuality());
    if (std::exchange(mQuality, now) == now) return;
    if (auto* net = GetNode()->Find<Image>("top_tr/net_img"))
        net->SetSprite(fmt::format("ui_atlas/cards/copy00_wifi{}", now + 1));
}

}  // namespace cr
