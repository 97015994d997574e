/*
 * A debug build that dereferences an empty Ref ends here: logged first, then aborted.
 */
#include "engine/ref.h"

#include <cstdlib>

#include "engine/log.h"

namespace cr {

void StopAtDeadRef(const std::type_info& type, bool wasSet) {
    LogError("a handle was used {}: {}", wasSet ? "after its object ended" : "that was never set", type.name());
    std::abort();
}

}  // namespace cr
