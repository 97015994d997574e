#pragma once
#include <gtest/gtest.h>

#include "engine/robot.h"
#include "engine/text.h"

namespace cr {

/// For tests: what a player sees and presses. Views by their name, their parts by the path from there.
class AtScreen {
protected:
    explicit AtScreen(Engine& engine) : player(engine) {}

    static bool IsOpen(const std::string& view) { return Node::FindInScene("UGUI/Root/" + view) != nullptr; }
    static std::string TextAt(const std::string& path) {
        Node* n = Node::FindInScene("UGUI/Root/" + path);
        return n && n->Get<Text>() ? n->Get<Text>()->GetText() : "(none)";
    }
    static bool IsShown(const std::string& path) {
        Node* n = Node::FindInScene("UGUI/Root/" + path);
        return n && n->IsActive();
    }
    void Click(const std::string& path) { EXPECT_EQ(player.Do("click " + path), "ok"); }

    Robot player;
};

}  // namespace cr
