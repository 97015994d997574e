/*
 * Finds a message's name by binary search in a table made from the same list as the enum.
 */
#include "contracts/msg_id.h"

#include <algorithm>
#include <string_view>

namespace cr {
namespace {

struct Entry {
    eMsgId id;
    std::string_view name;
};

constexpr Entry kNames[] = {
#define CR_MSG(name, value) {eMsgId::name, #name},
#include "contracts/msg_id.inc"
#undef CR_MSG
};
// The search needs ascending ids; an entry out of order stops the build.
static_assert(std::ranges::is_sorted(kNames, {}, &Entry::id));

}  // namespace

std::string MsgName(eMsgId id) {
    const auto* found = std::ranges::lower_bound(kNames, id, {}, &Entry::id);
    if (found != std::end(kNames) && found->id == id) return std::string(found->name);
    return std::to_string(static_cast<int32_t>(id));
}

}  // namespace cr
