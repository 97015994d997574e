#include "contracts/role_social.pb.h"
#include "lobby/entry_rig.h"
#include "profile/profile.h"

namespace cr {
namespace {

struct Shape {
    int width, height;
    const char* language;
};

/// Every screen of this room, as players see it. Pictures are kept in the folder that PROFILE_SHOTS names.
class ProfileLook : public EntryRig, public testing::WithParamInterface<Shape> {
protected:
    ProfileLook() : EntryRig(Config()) {
        RegistProfile();
        Localization::ChangeLanguage(GetParam().language);
        log.Clear();
    }
    ~ProfileLook() override { EXPECT_EQ(log.Errors(), ""); }
    static EngineConfig Config() {
        static const TemporaryFolder kFolder;
        kFolder.Write("version_1.txt", R"({"mVersionNum": "v.1.4.2"})");
        EngineConfig c;
        c.dataFolder = kFolder.GetPath();
        c.width = GetParam().width;
        c.height = GetParam().height;
        c.drawing = EngineConfig::eOffscreen;
        return c;
    }
    void Shot(const std::string& name) {
        Wait(0.6);
        const char* folder = std::getenv("PROFILE_SHOTS");
        if (folder) {
            EXPECT_EQ(player.Do(fmt::format("shot {}/{}_{}.png", folder, name, GetParam().width)), "ok");
        }
    }
};

TEST_P(ProfileLook, Settings) {
    gin::role::RetFriendList friends;
    const char* names[] = {"Meera", "Arjun Raghunathan of the Western Hills", "फ़राह", "عائشہ", "Tom", "Nadia", "Li"};
    for (int i = 0; i < 7; ++i) {
        auto& f = *friends.add_data();
        f.set_role(std::to_string(i));
        f.mutable_headinfo()->set_name(names[i]);
        f.mutable_headinfo()->set_icon(i + 1);
        f.set_exp(1000 * i);
        f.set_gold(3'100'000'000 >> (2 * i));
    }
    Say(eMsgId::CMD_S2C_ROLE_RET_FRIEND_LIST, friends);
    UIManager::Instance()->OpenView("setting_view");
    gin::role::RetFirebaseFriend chosen;
    for (const char* role : {"1", "3", "4"}) chosen.add_frole(role);
    Say(eMsgId::CMD_S2C_ROLE_RET_ONLINE_PUSH_FRIEND_LIST, chosen);
    Shot("settings");
    Click("tabInviteCode_tr");
    Shot("settings_code");
    Click("tabNotification_tr");
    Shot("settings_friends");
    Click("tabUser_tr");
    Click("btnTermsOfService_tr");
    Shot("settings_terms");
}

INSTANTIATE_TEST_SUITE_P(Shapes, ProfileLook,
                         testing::Values(Shape{1280, 720, "eng"}, Shape{2400, 1080, "hin"}, Shape{1024, 768, "urd"}),
                         [](auto& shape) { return std::string(shape.param.language); });

}  // namespace
}  // namespace cr
