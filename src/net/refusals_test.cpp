/*
 * Checks that a refusal reaches the player: error 0 goes unreported, error 135 shows its localized
 * tip, and a maintenance answer opens a box. The protobuf body holds a localization key, and the
 * box shows the text found under it.
 */
#include "net/refusals.h"

#include "contracts/game_table.pb.h"
#include "core/localization.h"
#include "core/shared_widgets.h"
#include "core/tips_message.h"
#include "engine/text.h"
#include "net/net_test.h"

namespace cr {
namespace {

TEST_F(NetTest, RefusalsAreToldAsTheyCome) {
    RegisterCoreWidgets();
    Localization::ChangeLanguage("eng");
    auto answer = [](uint16_t error, std::string body = "") {
        return S2CMsgData::Make(eMsgId::CMD_S2C_ROLE_MATCH, std::move(body), 0, error);
    };
    EXPECT_FALSE(SwitchTableErrorHandle(answer(0)));
    EXPECT_TRUE(SwitchTableErrorHandle(answer(135)));
    EXPECT_TRUE(TipsMessage::IsHas(Localization::GetStr("SERVER_ERROR_135")));

    gin::game::MaintenanceInfo info;
    info.set_maintenancemsg("NET_7");
    int left = 0;
    // The callback has to run once before the handler returns, since the count is read right
    // after.
    ServerMaintainHandle(answer(169, *Encode(info)), [&] { ++left; });
    EXPECT_EQ(left, 1);
    Node* box = UIManager::Instance()->UiParent()->Find("maintainNotify_view");
    ASSERT_TRUE(box);
    EXPECT_EQ(box->Find<Text>("ViewNode_tr/contentNode/Mask/content_txt")->GetText(), Localization::GetStr("NET_7"));
}

}  // namespace
}  // namespace cr
