#pragma once
#include "core/core_test.h"
#include "core/main_scene.h"
#include "core/ui_manager.h"

namespace cr {

/// The main scene, for views.
class UiTest : public CoreTest {
protected:
    explicit UiTest(EngineConfig c = {}) : CoreTest(std::move(c)) { MakeMainScene(); }
    ~UiTest() override { UIManager::Instance()->CloseAll(true); }
};

}  // namespace cr
