/*
 * Writes the message definitions as .proto text into a folder under the data folder. Init prepares
 * the folder and must run before ProtocInit, which builds one text for each of the namespaces
 * common, game and role from the compiled-in descriptors and passes it to SetFile. Without a data
 * folder mSaveDir stays empty and SetFile writes nothing.
 */
#include <google/protobuf/descriptor.h>

#include <filesystem>

#include "contracts/common.pb.h"
#include "contracts/game_betting.pb.h"
#include "contracts/game_malay.pb.h"
#include "contracts/game_redblack.pb.h"
#include "contracts/game_rummy.pb.h"
#include "contracts/game_rummy500.pb.h"
#include "contracts/game_table.pb.h"
#include "contracts/game_teenpatti.pb.h"
#include "contracts/game_texas.pb.h"
#include "contracts/role_compete.pb.h"
#include "contracts/role_lobby.pb.h"
#include "contracts/role_rewards.pb.h"
#include "contracts/role_shop.pb.h"
#include "contracts/role_social.pb.h"
#include "engine/engine.h"
#include "engine/log.h"
#include "engine/store.h"
#include "net/local_server_web.h"

namespace cr {

void LuaProtocWriter::Init() {
    const std::string& data = Engine::Get().GetConfig().dataFolder;
    if (data.empty()) return;
    mSaveDir = data + "/protoc/";
    std::error_code fault;
    // This overload reports through fault instead of throwing, and a folder that already exists is
    // no error.
    std::filesystem::create_directories(mSaveDir, fault);
    if (fault) LogError("{}: {}", mSaveDir, fault.message());
}

void LuaProtocWriter::ProtocInit() {
    // Made from the contracts themselves, so that they cannot differ; one text for each namespace.
    auto text = [](std::string_view name, std::initializer_list<const google::protobuf::Descriptor*> oneOfEach) {
        std::string t = "syntax = \"proto2\";\n";
        // The other texts may refer to types of common, which itself must not import its own file.
        if (name != "common") t += "import \"common.proto\";\n";
        t += fmt::format("package gin.{};\n\n", name);
        for (auto* type : oneOfEach) {
            // One type is enough to reach its whole file, whose top-level enums and messages are
            // then printed. The lists below therefore need one type from each contract file; a
            // second from the same file would print its definitions twice.
            const auto* file = type->file();
            for (int i = 0; i < file->enum_type_count(); ++i) t += file->enum_type(i)->DebugString();
            for (int i = 0; i < file->message_type_count(); ++i) t += file->message_type(i)->DebugString();
        }
        return t;
    };
    using namespace gin;
    SetFile("common", text("common", {common::KeepAlive::descriptor()}));
    SetFile("game", text("game", {game::EnterGame::descriptor(), game::Declare::descriptor(),
                                  game::AiC2SStickCards::descriptor(), game::C2SFold::descriptor(),
                                  game::AskName::descriptor(), game::DrawCard::descriptor(),
                                  game::BeginGameShow::descriptor(), game::WinningGoalsBetData::descriptor()}));
    SetFile("role", text("role", {role::ActiveClose::descriptor(), role::AddBlackList::descriptor(),
                                  role::BuyOneEmoji::descriptor(), role::AskBankrupt::descriptor(),
                                  role::CommonRole::descriptor()}));
}

void LuaProtocWriter::SetFile(const std::string& name, const std::string& text) {
    if (mSaveDir.empty()) return;
    if (text.empty())
        LogError("目标文件错误");
    else if (!WriteFileWhole(mSaveDir + name + ".proto", text))
        LogError("{}{}.proto: cannot be written", mSaveDir, name);
}

}  // namespace cr
