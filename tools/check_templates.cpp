#include <cstdio>

#include "core/shared_widgets.h"
#include "engine/engine.h"
#include "engine/template.h"

/// Lists the faults of all view templates; 1 when there are any.
int main(int count, char** words) {
    cr::EngineConfig config;
    if (count > 1) config.assetFolder = words[1];
    cr::Engine engine(config);
    cr::RegisterCoreWidgets();
    auto faults = cr::CheckTemplates(engine.GetAssets());
    for (auto& fault : faults) std::puts(fault.c_str());
    return faults.empty() ? 0 : 1;
}
