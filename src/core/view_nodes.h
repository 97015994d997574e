#pragma once
#include <array>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/image.h"
#include "engine/log.h"
#include "engine/node.h"
#include "engine/template.h"
#include "engine/text.h"

namespace cr {

enum eMayLack { kMayLack };  ///< a node that not every template of the view has

/// The nodes that a view works with: told once, they are found together, named in the log when they are missing, and
/// known to the check of all templates.
///     struct Nodes {
///         Ref<Node> deck;
///         Ref<Text> pot;
///         std::array<Ref<Image>, 4> heads;
///     };
///     const ViewNodes<Nodes> kNodes("poker_view", {{"table_tr/deck_tr", &Nodes::deck},
///                                                  {"table_tr/pot_txt", &Nodes::pot},
///                                                  {"seats_tr/{}/head_img", &Nodes::heads}});
///     mNodes = kNodes.Find(GetNode());
/// Plain pointers do for what is used at once, such as the parts of a row that is being filled.
template <class Nodes>
class ViewNodes {
public:
    class Entry {
    public:
        /// A node, or a component of it. Owner: Nodes, or what it derives from.
        template <class Place, class Owner>
        Entry(std::string_view path, Place Owner::*place) {
            Add(std::string(path), [place](Node* n, Nodes& nodes) { return Take(n, nodes.*place); });
        }
        template <class Place, class Owner>
        Entry(std::string_view path, Place Owner::*place, eMayLack) : Entry(path, place) {
            mMayLack = true;
        }
        /// Several: "{}" is their number.
        template <class Place, size_t N, class Owner>
        Entry(std::string_view path, std::array<Place, N> Owner::*places, int first = 0) {
            for (size_t i = 0; i < N; ++i) AddOne(path, places, i, static_cast<int>(i) + first);
        }
        /// Several: "{}" is their name.
        template <class Place, size_t N, class Owner>
        Entry(std::string_view path, std::array<Place, N> Owner::*places, const std::array<const char*, N>& names) {
            for (size_t i = 0; i < N; ++i) AddOne(path, places, i, names[i]);
        }

    private:
        friend class ViewNodes;
        using Taker = std::function<bool(Node*, Nodes&)>;

        /// False when there is none.
        template <class Place>
        static bool Take(Node* n, Place& place) {
            using T = std::remove_reference_t<decltype(*place)>;
            if constexpr (std::is_same_v<T, Node>)
                place = n;
            else
                place = n ? n->Get<T>() : nullptr;
            return static_cast<bool>(place);
        }
        template <class Places, class Owner, class Name>
        void AddOne(std::string_view path, Places Owner::*places, size_t i, Name name) {
            Add(fmt::format(fmt::runtime(path), name),
                [places, i](Node* n, Nodes& nodes) { return Take(n, (nodes.*places)[i]); });
        }
        void Add(std::string path, Taker take) { mParts.emplace_back(std::move(path), std::move(take)); }

        std::vector<std::pair<std::string, Taker>> mParts;
        bool mMayLack = false;
    };

    /// The template's name, in "prefab/ui/" when it names no folder.
    ViewNodes(std::string_view view, std::vector<Entry> entries) : ViewNodes(view, "", std::move(entries)) {}
    /// Of a part of the view, such as a row of which there are copies: `path` leads to it, the others begin there.
    ViewNodes(std::string_view view, std::string_view path, std::vector<Entry> entries)
        : mView((view.find('/') == view.npos ? "prefab/ui/" : "") + std::string(view)),
          mEntries(std::move(entries)),
          mPaths(mView, GetPaths(std::string(path), true)) {}

    Nodes Find(Node* view) const {
        Nodes nodes;
        Find(view, nodes);
        return nodes;
    }
    void Find(Node* view, Nodes& nodes) const {
        for (const Entry& entry : mEntries)
            for (auto& [path, take] : entry.mParts)
                if (!take(view->Find(path), nodes) && !entry.mMayLack) LogError("{}: \"{}\" is missing", mView, path);
    }

    /// For the check of another template that has them: ViewPaths kAlso("prefab/ui/…", kNodes.GetPaths());
    /// above: where they begin there.
    std::vector<std::string> GetPaths(const std::string& above = "") const { return GetPaths(above, false); }

private:
    std::vector<std::string> GetPaths(const std::string& above, bool withAll) const {
        std::vector<std::string> paths;
        for (const Entry& entry : mEntries)
            if (withAll || !entry.mMayLack)
                for (auto& [path, take] : entry.mParts)
                    paths.push_back(above.empty() || path.empty() ? above + path : above + "/" + path);
        return paths;
    }
    const std::string mView;
    const std::vector<Entry> mEntries;
    const ViewPaths mPaths;
};

}  // namespace cr
