#pragma once
#include <string>
#include <string_view>

#include "core/singleton.h"

namespace cr {

/// The player's switches and language. A change is stored and takes effect at once.
class SystemSetting : public Singleton<SystemSetting> {
public:
    static constexpr const char* sound_key = "sound";
    static constexpr const char* vibration_key = "vibration";
    static constexpr const char* music_key = "music";
    static constexpr const char* notifications_key = "notifications";
    static constexpr const char* friendsRequest_key = "friendsRequest";
    static constexpr const char* challengeRequest_key = "challengeRequest";
    static constexpr const char* anti_key = "anti";
    static constexpr const char* LANGUAGE = "LANGUAGE";

    bool Sound() const { return sound && !mIsMuted; }
    bool Vibration() const { return vibration; }
    bool Music() const { return music; }
    bool Notifications() const { return notifications; }
    bool FriendsRequest() const { return friendsRequest; }
    bool ChallengeRequest() const { return challengeRequest; }
    bool Anti() const { return anti; }
    void SetSound(bool on);   ///< off also ends what is heard
    void MuteSound(bool on);  ///< for a moment: nothing is stored
    void SetVibration(bool on);
    void SetMusic(bool on);
    void SetNotifications(bool on);
    void SetFriendsRequest(bool on);
    void SetChallengeRequest(bool on);
    void SetAnti(bool on);  ///< smooth edges

    bool GetValue(std::string_view name) const;  ///< as stored; on when it never was
    void SetValue(std::string_view key, bool isOpen);

    /// The name of a language table; at first the device's language, or English.
    std::string Language();
    void SetLanguage(std::string_view name);
    /// The device's, as the configuration counts languages (see LangueType); -1: none of them.
    static int SystemLanguage();

    void Init() override;

private:
    friend Singleton;
    SystemSetting() = default;
    void Keep(bool& field, const char* key, bool on);

    bool sound = true, vibration = true, music = true, notifications = true, friendsRequest = true,
         challengeRequest = true, anti = true;
    bool mIsMuted = false;
};

}  // namespace cr
