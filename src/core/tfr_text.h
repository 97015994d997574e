#pragma once
#include "engine/delegate.h"
#include "engine/text.h"

namespace cr {

/// A text with small pictures in it, for hints: "<quad name=chip size_x=32 size_y=32 x=0.5 y=0.5 size=32 width=1 />".
/// The pictures come from ui_atlas/img_textfix.
class TFRText : public Text {
public:
    TFRText() { SetMarkup(true); }
    void SetText(std::string_view t) override;
    void Build(Mesh& mesh) override;
    Mesh* mToFill = nullptr;  ///< while it is built
};

}  // namespace cr
