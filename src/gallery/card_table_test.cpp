#include "gallery/card_table.h"

#include <gtest/gtest.h>

#include "core/main_scene.h"
#include "engine/canvas.h"
#include "engine/engine.h"
#include "engine/renderer.h"
#include "engine/robot.h"
#include "engine/testing.h"

namespace cr {
TEST(CardTable, Shots) {
    for (auto [w, h] : {std::pair(1280, 720), std::pair(2400, 1080), std::pair(1024, 768)}) {
        EngineConfig c;
        c.width = w;
        c.height = h;
        c.drawing = EngineConfig::eOffscreen;
        c.assetFolder = "assets";
        c.clocks.seed = 5;
        Engine engine(c);
        Robot robot(engine);
        MakeMainScene();
        engine.GetRenderer().SetMultisampling(4);
        Node* canvas = Node::CreateRect("ui", nullptr);
        canvas->Add<Canvas>();
        CardTable::Make(canvas);
        robot.Do("advance 0.9");
        robot.Do(fmt::format("shot /tmp/tb/a{}.png", w));
        robot.Do("advance 4");
        robot.Do(fmt::format("shot /tmp/tb/b{}.png", w));
    }
}
}  // namespace cr
