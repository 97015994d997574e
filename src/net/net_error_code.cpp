/*
 * Answers questions about server error codes from two constant tables: whether a message id's
 * handlers want to see errors, and what a code means to a developer. The text for players comes
 * from the localization instead, so it does not depend on these tables.
 */
#include "net/net_error_code.h"

#include "core/localization.h"

namespace cr {
namespace {

// Searched from front to back, so the order does not matter and a new id can go anywhere.
constexpr eMsgId kHandled[] = {
    eMsgId::CMD_S2C_GAME_PICK,
    eMsgId::CMD_S2C_GAME_DISCARD,
    eMsgId::CMD_S2C_GAME_DECLARE,
    eMsgId::CMD_S2C_GAME_SWITCH_TABLE,
    eMsgId::CMD_S2C_GAME_ENTER,
    eMsgId::CMD_S2C_GAME_RATIO_CARD,
    eMsgId::CMD_S2C_ROLE_MATCH,
    eMsgId::CMD_S2C_ROLE_GIN_MATCH_RET,
    eMsgId::CMD_S2C_ROLE_LOGIN,
    eMsgId::CMD_S2C_ROLE_RECHARGE_RESULT,
    eMsgId::CMD_S2C_ROLE_SEND_FRIEND_GIFT,
    eMsgId::CMD_S2C_ROLE_COLLECT_BLESS_GIFT,
    eMsgId::CMD_S2C_ROLE_RET_DOLLOE_REWAD,
    eMsgId::CMD_S2C_ROLE_RET_CLICK_COREWARD,
    eMsgId::CMD_S2C_LOBBY_MAINTENANCE,
    eMsgId::CMD_S2C_GAME_MAINTENANCE,
};

// Must stay in ascending order of code, because GetErrorText searches it by halves; an entry out
// of place could make others unfindable. Gaps are allowed, such as 3 or 32 to 126.
constexpr std::pair<int, std::string_view> kTexts[] = {
    {0, " 成功"},
    {1, "认证失败"},
    {2, "解析数据包失败"},
    {4, "找不到访问的路径"},
    {5, "内部错误"},
    {6, "访问数据错误"},
    {7, "参数错误"},
    {8, "处理超时"},
    {9, "获取缓存错误"},
    {10, "解析数-svr数据失败"},
    {11, "解析db数据包失败"},
    {12, "解析子据库数据失败"},
    {13, "找不到处理函数"},
    {14, "找不到缓存数据"},
    {15, "解析缓存数据失败"},
    {16, "db-svr超时"},
    {17, "db-svr同步数据失败"},
    {18, "redis错误"},
    {19, "mysql查不到数据"},
    {20, "道具数量不足"},
    {21, "缓存数据不一致"},
    {22, "内部配置错误"},
    {23, "http请求错误"},
    {24, "http请求异常"},
    {25, "解析http响应错误"},
    {26, "序列化子请求失败"},
    {27, "序列号proto失败"},
    {28, "角色不存在"},
    {29, "异常"},
    {30, "访问服务器需要授权"},
    {31, "服务器超时"},
    {127, "不能打牌"},
    {128, "游戏不存在"},
    {129, "游戏认证失败"},
    {130, "游戏id错误"},
    {131, "玩家不存在"},
    {132, "服务器不存在"},
    {133, "创建牌桌失败"},
    {134, "手牌不一致"},
    {135, "轮次错误"},
    {136, "抓牌错误"},
    {137, "不能摸弃牌joker"},
    {138, "等待对方添加好友"},
    {139, "好友添加成功"},
    {140, "双方已经是好友"},
    {141, "好友已经达到上限"},
    {142, "允许发送好友请求"},
    {143, "好友请求不存在"},
    {144, "添加好友失败"},
    {155, "删除好友成功"},
    {156, "删除好友失败"},
    {157, "不能赠送金币"},
    {158, "赠送金币失败"},
    {159, "谷歌订单签名验证失败"},
    {160, "订单失败"},
    {161, "没有Mysql数据库"},
    {162, "账号被锁定"},
    {163, "账号已经登录"},
    {164, "私有房时间购买失败"},
    {165, "私有房游戏失败"},
    {166, "金币不足"},
    {167, "写入数据失败"},
    {168, "不能打的牌"},
    {169, "服务器维护"},
    {170, "游戏已经开始"},
    {171, "游戏人数上限"},
    {172, "游戏牌局解散"},
    {173, "游戏服没有开启"},
    {174, "游戏服务不返回客户端数据"},
    {175, "游戏Session错误"},
    {176, "prix奖励还没领取"},
    {177, "玩家已经报名"},
    {178, "报名还没开始"},
    {179, "报名阶段，没有排名"},
    {180, "prix还未开赛"},
    {181, "玩家已经报名"},
    {182, "玩家已经被淘汰"},
    {183, "报名已满，请下次参加"},
    {184, "没有prix奖励"},
};

}  // namespace

bool NetErrorCode::NeedHandleError(eMsgId id) {
    return std::find(std::begin(kHandled), std::end(kHandled), id) != std::end(kHandled);
}

std::string_view NetErrorCode::GetErrorText(int code) {
    // Finds the first entry whose code is not below the one asked for, so the code still has to be
    // compared. Asking for 3 stops at 4 and gives an empty text; asking for 200 runs to the end.
    // The view returned points to a literal and does not expire.
    auto i = std::lower_bound(std::begin(kTexts), std::end(kTexts), code, [](auto& t, int c) { return t.first < c; });
    return i != std::end(kTexts) && i->first == code ? i->second : std::string_view();
}

std::string NetErrorCode::GetNetErrorStr(int code) {
    // The code becomes part of the key: 162 looks up "SERVER_ERROR_162".
    return Localization::GetStr(fmt::format("SERVER_ERROR_{}", code));
}

}  // namespace cr
