/*
 * Fills lists by copying the first child of a parent, and cuts texts to a width. A list must keep
 * at least that child, since new entries are cloned from it; without one an error is logged and
 * nothing is made.
 */
#include "core/transform_helper.h"

#include "engine/text.h"

namespace cr {

Node* TransformHelper::Template(const Node* parent) {
    Node* first = parent ? parent->GetChild(0) : nullptr;
    if (!first) LogError("The list \"{}\" has no child to copy", parent ? parent->GetName() : "");
    return first;
}

int TransformHelper::ActiveCount(const Node* target) {
    int count = 0;
    for (Node* child : target->GetChildren()) count += child->IsActive();
    return count;
}

Node* TransformHelper::ListAddOne(Node* parent) {
    Node* original = Template(parent);
    if (!original) return nullptr;
    // Hidden children, the first included, are used again before a new one is cloned.
    for (Node* child : parent->GetChildren())
        if (!child->IsSelfActive()) {
            child->SetActive(true);
            return child;
        }
    Node* made = original->Clone(parent);
    made->SetActive(true);
    return made;
}

void TextHelper::SetDetailToSimplify(Text* text, std::string_view detail, float width, std::string_view ext) {
    if (!text) return;
    if (width == -1) width = text->GetNode()->GetSize().x;
    // Cut without an ending, so that a shorter result alone tells whether ext is due.
    std::string fitting = Text::Shorten(detail, text->GetStyle(), width, "");
    if (fitting.size() < detail.size()) fitting += ext;
    text->SetText(fitting);
}

}  // namespace cr
