/*
 * Flattens cameras and their lists into one order of drawing, so that a spot in it is a pair of
 * list and item.
 */
#include "engine/gl/scene.h"

namespace cr::gl {

void Scene::Collect(const std::vector<Camera*>& cameras, const DrawTree& tree, const Color& dims) {
    passes.clear();
    lists.clear();
    dimming = dims;
    for (const Camera* camera : cameras) {
        for (DrawTree::List* l : tree.GetLists())
            if (l->camera == camera) lists.push_back(l);
        // The size so far is where this pass ends: two lists and then three give 2 and 5.
        passes.push_back({camera->GetViewProjection(), camera->clears, camera->background, lists.size()});
    }
}

Scene::Level Scene::GetLowestChange() const {
    for (size_t i = 0; i < lists.size(); ++i)
        if (lists[i]->firstChanged != DrawTree::kNone) return {i, lists[i]->firstChanged};
    return kEnd;
}

std::pair<Scene::Level, const void*> Scene::FindModel() const {
    // The loop has no break, so the topmost list with a model wins; without one, the pointer stays
    // null.
    std::pair<Level, const void*> end;
    for (size_t i = 0; i < lists.size(); ++i)
        if (const size_t n = lists[i]->modelEnd) end = {{i, n}, lists[i]->items[n - 1].graphic};
    return end;
}

}  // namespace cr::gl
