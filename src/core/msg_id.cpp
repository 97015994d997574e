/*
 * Turns a message's exact name into its id, row by row.
 */
#include "core/msg_id.h"

namespace cr {

eMsg MsgByName(std::string_view name) {
#define CR_ROW(number, id, carries, said) \
    if (name == #id) return eMsg::id;
    CR_MESSAGES(CR_ROW)
#undef CR_ROW
    return eMsg::eNone;
}

}  // namespace cr
