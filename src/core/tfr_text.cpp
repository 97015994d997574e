/*
 * Turns quad tags into image markup for the base text, and posts an event after each new text and
 * each build, for listeners to add their part.
 */
#include "core/tfr_text.h"

#include <fmt/format.h>

#include <regex>

#include "core/local_proxy.h"
#include "core/room_hooks.h"

namespace cr {

void TFRText::SetText(std::string_view t) {
    static const std::regex kQuad(
        R"(<quad name=(\w+) size_x=([0-9]+) size_y=([0-9]+) x=0.[0-9] y=0.[0-9] size=[0-9]+ width=[0-9]+ />)");
    if (RoomHooks::Get().lessons.isRunning()) SetUndimmed(true);  // its hints stay bright on the darkened screen
    std::string out;
    if (t.find("<quad ") != t.npos) {
        // A quad named chip of 32 by 32 becomes the image ui_atlas/img_textfix/chip at 32x32; its
        // x, y, size and width are dropped.
        std::regex_replace(std::back_inserter(out), t.begin(), t.end(), kQuad, "<img=ui_atlas/img_textfix/$1 $2x$3>");
        t = out;
    }
    Text::SetText(t);
    LocalProxy::Post(this, "UpdateQuadImage", "TFRText");
}

void TFRText::Build(Mesh& mesh) {
    Text::Build(mesh);
    mToFill = &mesh;
    LocalProxy::Post(this, "OnPopulateMesh", "TFRText");
    mToFill = nullptr;
}

}  // namespace cr
