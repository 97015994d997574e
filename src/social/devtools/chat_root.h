#pragma once
#include <string>

#include "engine/image.h"
#include "engine/text.h"

namespace cr {

/// On the panel of a table's quick chat: its widgets, for who builds another chat on that template.
class ChatRoot : public Component {
public:
    struct Tab {
        Ref<Image> button;
        Ref<Text> label;
        Ref<Node> item, scroll, content;
    };
    Tab mPhrases, mEmoji, mAnimoji;

    void OnCreate() override {
        mPhrases = Find("Phrases", "PhraseItem_tr", "phrasesScroll_tr", "phrasesScrollcontent_tr");
        mEmoji = Find("Emoji", "emojiItem_tr", "emojiScroll_tr", "emojiScrollContent_tr");
        mAnimoji = Find("Animoji", "animojiItem_tr", "animojiScroll_tr", "animojiScrollContent_tr");
    }

private:
    Tab Find(const std::string& tab, const char* item, const std::string& scroll, const char* content) const {
        Node* n = GetNode();
        return {n->Find<Image>(tab + "_img"), n->Find<Text>(tab + "_img/" + tab + "_txt"), n->Find(item),
                n->Find(scroll), n->Find(scroll + "/view/" + content)};
    }
};

}  // namespace cr
