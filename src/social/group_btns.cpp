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
        const PointerCall then = click;
        if (mGroup) mGroup->Select(this);
        then(e, ob);
    });
}

GroupBtn::Look GroupBtn::ChangeSprite(Image* image, std::string chosen, std::string plain, Text* text) {
    return [image = Ref(image), text = Ref(text), chosen = std::move(chosen), plain = std::move(plain)](bool on) {
        if (image) image->SetSprite(on ? chosen : plain);
        if (!text) return;
        constexpr Color kChosen{1, .773f, .212f, 1}, kShade{0, 0, 0, .5f}, kLight{.78f, .549f, .369f, 1};
        text->SetColor(on ? kChosen : Color::Black());
        text->SetShadow(on ? kShade : kLight, {0, -1});
    };
}

GroupBtn::Look GroupBtn::ChangeBackAlpha(Image* image) {
    return [image = Ref(image)](bool on) {
        constexpr Color kChosen{.945f, .561f, .224f, .3f}, kPlain{1, 1, 1, 0};
        if (image) image->SetColor(on ? kChosen : kPlain);
    };
}

void GroupBtns::Select(GroupBtn* button) {
    if (mNow.Get() == button) return;
    if (mNow) mNow->Show(false);
    mNow = button;
    if (button) button->Show(true);
}

}  // namespace cr
