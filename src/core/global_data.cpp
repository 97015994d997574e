#include "core/global_data.h"

namespace cr {

int GlobalData::SetData(std::shared_ptr<IGlobalData> data) {
    if (!data) return -1;
    auto& place = mGlobalData[data->getGlobalDataKey()];
    // The old record may be the one whose method is running.
    if (place && Engine::Exists()) Engine::Get().KeepUntilFrameEnd(place);
    place = std::move(data);
    return 0;
}

void GlobalData::AddOrFreshGlobalData(std::shared_ptr<IGlobalData> data) {
    if (SetData(std::move(data)) < 0) LogError("Add null Global Data");
}

std::shared_ptr<IGlobalData> GlobalData::GetData(int key) const {
    auto i = mGlobalData.find(key);
    return i == mGlobalData.end() ? nullptr : i->second;
}

}  // namespace cr
