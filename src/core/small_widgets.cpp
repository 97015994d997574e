#include "core/small_widgets.h"

#include "engine/engine.h"

namespace cr {

void Rotate::OnUpdate() {
    angle.y += 100 * Engine::Get().GetDeltaTime();
    GetNode()->SetLocalEuler(angle);
}

}  // namespace cr
