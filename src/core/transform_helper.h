#pragma once
#include <string_view>

#include "engine/log.h"
#include "engine/node.h"

namespace cr {

class Text;

/// Lists of like objects, all made from the first child of their parent.
struct TransformHelper {
    /// Shows `count` children and calls action(index, its component of type T) for each; the others are hidden, or
    /// destroyed.
    template <class T, class F>
    static void GenList(Node* parent, int count, F action, bool isDestroy) {
        GenChildren(parent, count, isDestroy, [&](int i, Node* child) {
            if constexpr (!std::is_null_pointer_v<F>) action(i, child->Get<T>());
        });
    }
    /// action(index, child)
    template <class F>
    static void GenList(Node* parent, int count, F action) {
        GenChildren(parent, count, false, [&](int i, Node* child) {
            if constexpr (!std::is_null_pointer_v<F>) action(i, child);
        });
    }
    static int ActiveCount(const Node* target);  ///< children that can be seen
    /// The first hidden child, shown, or a new one.
    static Node* ListAddOne(Node* parent);

private:
    static Node* Template(const Node* parent);
    template <class F>
    static void GenChildren(Node* parent, int count, bool isDestroy, F use) {
        Node* original = Template(parent);
        if (!original) return;
        for (int i = 0; i < count; ++i) {
            Node* child = i < parent->GetChildCount() ? parent->GetChild(i) : original->Clone(parent);
            child->SetActive(true);
            use(i, child);
        }
        for (int i = parent->GetChildCount() - 1; i >= std::max(count, 0); --i)
            if (isDestroy)
                parent->GetChild(i)->Destroy();
            else
                parent->GetChild(i)->SetActive(false);
    }
};

struct TextHelper {
    /// Shows as much of the detail as fits, followed by ext when it was cut. A width of -1: the text's own.
    static void SetDetailToSimplify(Text* text, std::string_view detail, float width, std::string_view ext);
};

}  // namespace cr
