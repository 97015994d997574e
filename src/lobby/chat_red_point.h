#pragma once
#include <functional>

#include "core/msg_mgr.h"
#include "core/singleton.h"

namespace cr {

/// Lines of chat that came while nobody read them, for the red points on the tables' buttons.
class ChatRedPoint : public Singleton<ChatRedPoint> {
public:
    void AddWordChat() { Add(wordChat); }  ///< of the lobby
    void AddGameChat() { Add(gameChat); }  ///< of the table
    /// How much a line counts from now on, and all that was counted is read. None: one, as at first.
    void SetChatDataAction(std::function<int()> getChat) {
        mGetChat = std::move(getChat);
        if (mGetChat) wordChat = gameChat = 0;
        Tell(eMsg::eGameChatInput);
    }
    int Count() const { return wordChat + gameChat; }

private:
    friend Singleton;
    ChatRedPoint() = default;
    void Add(int& count) {
        count += mGetChat ? mGetChat() : 1;
        Tell(eMsg::eGameChatInput);
    }
    std::function<int()> mGetChat;
    int wordChat = 0, gameChat = 0;
};

}  // namespace cr
