#pragma once
#include "core/view_nodes.h"
#include "engine/node.h"
#include "engine/text.h"

namespace cr {

/// The wheel's tasks at a table: a panel that slides down from the top.
class innerDial_view : public Component {
public:
    static innerDial_view* Instance();  ///< made on first use
    static innerDial_view* Find() { return _instance.Get(); }
    void DisplayShow() { isShow ? Hide() : Open(); }
    void Open();
    void Hide();
    static void Close();
    void InitData();  ///< the tasks as they are now

private:
    static constexpr int kRows = 3;

    void ShowTasks(const std::array<Ref<Node>, kRows>& rows, int first, Color done);

    struct Nodes {
        Ref<Node> mask, close;
        std::array<Ref<Node>, 2> tabs, tabMarks, pages;  ///< of the inner ring, and of the outer one
        std::array<Ref<Text>, 2> titles;
        std::array<Ref<Node>, kRows> insideRows, outsideRows;
    } mNodes;
    static const ViewNodes<Nodes> kNodes;
    bool isShow = false;
    static inline Ref<innerDial_view> _instance;
};

}  // namespace cr
