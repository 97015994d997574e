#pragma once
#include "engine/platform.h"

namespace cr {

/// For tests, as long as it lives: the desktop's answers, but a language and a clipboard of its own, and no browser.
struct TestDevice : IDevice {
    std::string language = "en", clipboard;
    std::vector<std::string> opened;  ///< addresses

    TestDevice() {
        Platform all = mReal;
        all.device = this;
        Platform::Set(all);
    }
    TestDevice(const TestDevice&) = delete;
    ~TestDevice() override { Platform::Set(mReal); }

    std::string GetId() override { return mReal.device->GetId(); }
    std::string GetModel() override { return mReal.device->GetModel(); }
    std::string GetSystem() override { return mReal.device->GetSystem(); }
    std::string GetCountry() override { return mReal.device->GetCountry(); }
    std::string GetLanguage() override { return language; }
    int GetProcessorCount() override { return mReal.device->GetProcessorCount(); }
    std::string GetClipboard() override { return clipboard; }
    void SetClipboard(const std::string& text) override { clipboard = text; }
    void OpenAddress(const std::string& url) override { opened.push_back(url); }
    void Vibrate(int) override {}
    void GetPushToken(Delegate<void(std::string)> then) override { mReal.device->GetPushToken(then); }

private:
    const Platform mReal = Platform::Get();
};

}  // namespace cr
