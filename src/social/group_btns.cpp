/*
 * Keeps one button of a group looking chosen. A click first goes to GroupBtns::Select, which gives
 * the former button its plain look and the new one its chosen look, and then to the action of the
 * button itself.
 */
#include "social/group_btns.h"

namespace cr {

GroupBtn* GroupBtn::Get(Node* ob, GroupBtns& group, Look look) {
    auto* button = ob->GetOrAdd<GroupBtn>();
    button->mGroup = &group;
    button->mLook = std::move(look);
    return button;
}

ButtonWarp* GroupBtn::SetClickFunc(PointerCall click) {
    return ButtonWarp::SetClickFunc([this, click](PointerEvent& e, Node* ob) {
        // Copied first, because the selection or the action may replace this handler while it
        // still runs.
        const PointerCall then = click;
        if (mGroup) mGroup->Select(this);
        then(e, ob);
    });
}

GroupBtn::Look GroupBtn::ChangeSprite(Image* image, std::string chosen, std::string plain, Text* text) {
    return [image = Ref(image), text = Ref(text), chosen = std::move(chosen), plain = std::move(plain)](bool on) {
        if (image) image->SetSprite(on ? chosen : plain);
        if (!text) return;
        constexpr Color kInk{.263f, .149f, .059f, 1}, kCream{1, .965f, .886f, 1};
        text->SetColor(on ? kInk : kCream);
    };
}

GroupBtn::Look GroupBtn::ChangeBackAlpha(Image* image) {
    return [image = Ref(image)](bool on) {
        constexpr Color kChosen{.945f, .561f, .224f, .3f}, kPlain{1, 1, 1, 0};
        if (image) image->SetColor(on ? kChosen : kPlain);
    };
}

void GroupBtns::Select(GroupBtn* button) {
    // Pressing the chosen button again changes no look, though its action still runs.
    if (mNow.Get() == button) return;
    if (mNow) mNow->Show(false);
    mNow = button;
    if (button) button->Show(true);
}

}  // namespace cr
