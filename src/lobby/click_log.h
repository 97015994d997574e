#pragma once

namespace cr {

/// What players click is counted by the lobby's server, under these numbers.
enum class GeneralDataPoint {
    StoreLobby = 1,
    WatchAds,
    HeadInfoMyself,
    Friends,
    Tutorial,
    Mail,
    Help,
    Set,
    CloseSDL_NoRewards,
    Rank,
    DetailExit,
    DetailReady,
    Objective,
    Chat,
    Emoji,
    Store_Inner,
    Sounds,
    Vibration,
    Assist,
    Exit,
};

void LogClick(GeneralDataPoint what);

}  // namespace cr
