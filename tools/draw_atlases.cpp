#include <cstdio>
#include <set>

#include "engine/assets.h"
#include "engine/engine.h"

/// A sprite of each folder is enough: its whole atlas is drawn and kept.
int main(int count, char** words) {
    if (count != 2) {
        std::fputs("usage: draw_atlases ASSETS\n", stderr);
        return 2;
    }
    cr::EngineConfig config;
    config.assetFolder = words[1];
    cr::Engine engine(config);
    std::set<std::string> drawn;
    for (const std::string& file : engine.GetAssets().List("ui_atlas")) {
        if (!file.ends_with(".svg") || !drawn.insert(file.substr(0, file.rfind('/'))).second) continue;
        if (!engine.GetAssets().GetSprite(file.substr(0, file.size() - 4))) return 1;
    }
    return 0;
}
