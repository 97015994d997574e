/*
 * Keeps the player's switches both in fields and in the engine's store. Each stored change goes
 * through Keep, after which sound, music and smooth edges are also passed on to the audio or the
 * renderer. The getters answer from the fields, which hold the stored values once Init has run.
 * The language has no field: it is read from the store at each call.
 */
#include "core/system_setting.h"

#include "core/audio_mgr.h"
#include "core/localization.h"
#include "core/small_widgets.h"
#include "core/xlua_mgr.h"
#include "engine/platform.h"
#include "engine/renderer.h"
#include "engine/store.h"

namespace cr {

static Store& Settings() {
    return Engine::Get().GetStore();
}

// Only loads. No setter runs, so neither the audio nor the renderer is told anything here.
void SystemSetting::Init() {
    sound = GetValue(sound_key);
    vibration = GetValue(vibration_key);
    music = GetValue(music_key);
    notifications = GetValue(notifications_key);
    friendsRequest = GetValue(friendsRequest_key);
    challengeRequest = GetValue(challengeRequest_key);
    anti = GetValue(anti_key);
}

bool SystemSetting::GetValue(std::string_view name) const {
    return Settings().GetInt(name, 1) != 0;
}

// Goes through the setters, so a switch named by its key has the same effects as a direct call. An
// unknown key changes nothing.
void SystemSetting::SetValue(std::string_view key, bool isOpen) {
    using Set = void (SystemSetting::*)(bool);
    static constexpr std::pair<std::string_view, Set> kSwitches[] = {
        {sound_key, &SystemSetting::SetSound},
        {vibration_key, &SystemSetting::SetVibration},
        {music_key, &SystemSetting::SetMusic},
        {notifications_key, &SystemSetting::SetNotifications},
        {friendsRequest_key, &SystemSetting::SetFriendsRequest},
        {challengeRequest_key, &SystemSetting::SetChallengeRequest},
        {anti_key, &SystemSetting::SetAnti},
    };
    for (auto& [name, set] : kSwitches)
        if (name == key) (this->*set)(isOpen);
}

void SystemSetting::Keep(bool& field, const char* key, bool on) {
    field = on;
    Settings().SetInt(key, on);
}

void SystemSetting::SetSound(bool on) {
    Keep(sound, sound_key, on);
    AudioMgr::Instance()->EnableEffectSound(on);
}
void SystemSetting::MuteSound(bool on) {
    mIsMuted = on;
    if (on) AudioMgr::Instance()->EnableEffectSound(false);
}
void SystemSetting::SetVibration(bool on) {
    Keep(vibration, vibration_key, on);
}
void SystemSetting::SetMusic(bool on) {
    Keep(music, music_key, on);
    AudioMgr::Instance()->EnableBackgroundSound(on);
}
void SystemSetting::SetNotifications(bool on) {
    Keep(notifications, notifications_key, on);
}
void SystemSetting::SetFriendsRequest(bool on) {
    Keep(friendsRequest, friendsRequest_key, on);
}
void SystemSetting::SetChallengeRequest(bool on) {
    Keep(challengeRequest, challengeRequest_key, on);
}
void SystemSetting::SetAnti(bool on) {
    Keep(anti, anti_key, on);
    Engine::Get().GetRenderer().SetMultisampling(on ? 2 : 0);
}

// Compares the first two letters, so "hi-IN" finds "hi" and gives 2. An empty or unlisted language
// gives -1.
int SystemSetting::SystemLanguage() {
    static constexpr std::string_view kCodes[] = {"zh", "en", "hi", "gu", "mr", "bn", "ur"};  // as in LangueType
    const std::string device = Platform::Get().device->GetLanguage();
    const auto* code = std::find(std::begin(kCodes), std::end(kCodes), std::string_view(device).substr(0, 2));
    return code == std::end(kCodes) ? -1 : static_cast<int>(code - kCodes);
}

// The first call settles the language and stores it; from then on a change of the device's
// language no longer matters.
std::string SystemSetting::Language() {
    std::string name = Settings().GetText(LANGUAGE);
    if (!name.empty()) return name;
    name = XLuaMgr::Instance()->language_country.GetStr(SystemLanguage(), "language");
    if (name.empty()) name = "eng";  // a language that we do not speak
    // So this getter can write to the store and call FollowLanguage, though only while no name is
    // stored.
    SetLanguage(name);
    return name;
}

void SystemSetting::SetLanguage(std::string_view name) {
    Settings().SetText(LANGUAGE, name);
    Mirrored::FollowLanguage();
}

}  // namespace cr
