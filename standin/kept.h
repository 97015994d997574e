#pragma once
#include <nlohmann/json.hpp>
#include <type_traits>

#include "standin/lobby_server.h"

namespace cr::standin {

/// What a service remembers of each player, kept with the accounts. One line in the service:
///     Kept<Mailbox> mMailboxes{mLobby, "mail"};
/// A text, a message, or whatever JSON can hold: numbers, lists, and structures that NLOHMANN_DEFINE_TYPE_… describes.
template <class T>
class Kept {
public:
    Kept(LobbyServer& lobby, const char* name) : mPlayers(lobby.GetPlayers()), mName(name) {}

    T Get(const std::string& role) const {
        const std::string text = mPlayers.GetNote(role, mName);
        if constexpr (std::is_same_v<T, std::string>) {
            return text;
        } else if constexpr (std::is_base_of_v<google::protobuf::Message, T>) {
            T value;
            return value.ParsePartialFromString(text) ? value : T();
        } else {
            const auto json = nlohmann::json::parse(text, nullptr, false);
            try {
                return json.is_discarded() ? T() : json.get<T>();
            } catch (const nlohmann::json::exception&) {  // of another version
                return T();
            }
        }
    }
    void Set(const std::string& role, const T& value) {
        if constexpr (std::is_same_v<T, std::string>)
            mPlayers.SetNote(role, mName, value);
        else if constexpr (std::is_base_of_v<google::protobuf::Message, T>)
            mPlayers.SetNote(role, mName, value.SerializePartialAsString());
        else
            mPlayers.SetNote(role, mName, nlohmann::json(value).dump());
    }

private:
    Players& mPlayers;
    const char* mName;
};

}  // namespace cr::standin
