/*
 * Counts unread lines and tells of each change; handing in a function clears both counts, while an
 * empty one keeps them and returns to one per line.
 */
#include "lobby/chat_red_point.h"

#include "core/msg_mgr.h"

namespace cr {

void ChatRedPoint::Add(int& count) {
    count += mGetChat ? mGetChat() : 1;
    Tell(eMsg::eGameChatInput);
}

void ChatRedPoint::AddWordChat() {
    Add(wordChat);
}

void ChatRedPoint::AddGameChat() {
    Add(gameChat);
}

void ChatRedPoint::SetChatDataAction(std::function<int()> getChat) {
    mGetChat = std::move(getChat);
    if (mGetChat) wordChat = gameChat = 0;
    Tell(eMsg::eGameChatInput);
}

}  // namespace cr
