#pragma once
#include "engine/node.h"

namespace cr {

/// The wheel's tasks at a table: a panel that slides down from the top.
class innerDial_view : public Component {
public:
    enum class pageType { inside, outside };

    static innerDial_view* Instance();  ///< made on first use
    static innerDial_view* Find() { return _instance.Get(); }
    void DisplayShow() { isShow ? Hide() : Open(); }
    void Open();
    void Hide();
    static void Close();
    void InitData();  ///< the tasks as they are now

private:
    void ShowTasks(const char* page, int first, Color done);
    void SetPage(pageType page);

    bool isShow = false;
    static inline Ref<innerDial_view> _instance;
};

}  // namespace cr
