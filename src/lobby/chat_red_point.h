#pragma once
#include <functional>

#include "core/singleton.h"

namespace cr {

/// Lines of chat that came while nobody read them, for the red points on the tables' buttons.
class ChatRedPoint : public Singleton<ChatRedPoint> {
public:
    void AddWordChat();  ///< of the lobby
    void AddGameChat();  ///< of the table
    /// How much a line counts from now on, and all that was counted is read. None: one, as at first.
    void SetChatDataAction(std::function<int()> getChat);

    int wordChat = 0, gameChat = 0;
    int Count() const { return wordChat + gameChat; }

private:
    friend Singleton;
    ChatRedPoint() = default;
    void Add(int& count);
    std::function<int()> mGetChat;
};

}  // namespace cr
