/*
 * Checks listed names, a number with two names, and the decimal fallback for unlisted ids.
 */
#include "contracts/msg_id.h"

#include <gtest/gtest.h>

namespace cr {

TEST(MsgId, NamesServeLogLines) {
    EXPECT_EQ(MsgName(eMsgId::CMD_C2S_ACCOUNT_LOGIN), "CMD_C2S_ACCOUNT_LOGIN");
    EXPECT_EQ(MsgName(eMsgId{12293}), "CMD_C2S_ROLE_KEEPALIVE");
    EXPECT_EQ(MsgName(eMsgId{0x6040}), "CMD_S2C_GAME_BLACKRED_RECORD");
    // None is also 24637, so the listed name is found.
    EXPECT_EQ(MsgName(eMsgId::None), "CMD_C2S_REQ_PLAYER");
    EXPECT_EQ(MsgName(eMsgId{0}), "0");
    EXPECT_EQ(MsgName(eMsgId{12298}), "12298");
    EXPECT_EQ(MsgName(eMsgId{65535}), "65535");
}

}  // namespace cr
