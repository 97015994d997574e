#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/log.h"
#include "engine/node.h"
#include "engine/template.h"

namespace cr {

/// The nodes that a view works with: told once, they are found when the view is created, named in the log when they are
/// missing, and known to the check of all templates.
///     struct Nodes { Ref<Node> deck; Ref<Text> pot; } mNodes;
///     static const ViewNodes<Nodes> kNodes("poker_view", {{"table_tr/deck_tr", &Nodes::deck},
///                                                         {"table_tr/pot_txt", &Nodes::pot}});
///     kNodes.Find(GetNode(), mNodes);
template <class Nodes>
class ViewNodes {
public:
    struct Entry {
        template <class T>
        Entry(std::string_view path, Ref<T> Nodes::*place)
            : path(path), find([place](Node* n, Nodes& nodes) {
                  if constexpr (std::is_same_v<T, Node>)
                      nodes.*place = n;
                  else
                      nodes.*place = n ? n->Get<T>() : nullptr;
                  return static_cast<bool>(nodes.*place);
              }) {}
        std::string path;
        std::function<bool(Node*, Nodes&)> find;
    };

    /// The template's name, in "prefab/ui/".
    ViewNodes(std::string view, std::vector<Entry> entries)
        : mView(std::move(view)), mEntries(std::move(entries)), mPaths("prefab/ui/" + mView, GetPaths()) {}

    void Find(Node* view, Nodes& nodes) const {
        for (auto& entry : mEntries)
            if (!entry.find(view->Find(entry.path), nodes)) LogError("{}: \"{}\" is missing", mView, entry.path);
    }

private:
    std::vector<std::string> GetPaths() const {
        std::vector<std::string> paths;
        for (auto& entry : mEntries) paths.push_back(entry.path);
        return paths;
    }
    const std::string mView;
    const std::vector<Entry> mEntries;
    const ViewPaths mPaths;
};

}  // namespace cr
