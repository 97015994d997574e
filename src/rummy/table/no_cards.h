#pragma once
#include "core/message_box.h"

namespace cr {

/// Says that the stock has run out. It closes by itself.
class NoCardsMessageBox : public messagebox_model {
public:
    static NoCardsMessageBox* Instance();  ///< the open one, or a new one; none where there is no interface
    static void Drop();                    ///< the table has gone
    void Show();                           ///< again: counts anew
    void Close();
    void OnCreate() override;

private:
    void BeginTimeDown();
    Ref<Text> mTimeTxt;
    static inline Ref<NoCardsMessageBox> mInstance_;
};

}  // namespace cr
