#include "engine/gl/scene.h"

#include "engine/node.h"

namespace cr::gl {

void Scene::Collect(const std::vector<Camera*>& cameras, const std::vector<MeshView*>& meshes, const DrawTree& tree,
                    const Color& dims) {
    passes.clear();
    solids.clear();
    lists.clear();
    dimming = dims;
    for (const Camera* camera : cameras) {
        for (bool solid : {true, false})  // what shines through comes last
            for (const MeshView* m : meshes)
                if (m->points && !m->points->empty() && (m->color.a >= 1) == solid &&
                    (camera->layers >> m->GetNode()->GetLayer() & 1))
                    solids.push_back({m->points, m->texture, m->GetNode()->GetMatrix(), m->color, m->lit});
        for (DrawTree::List* l : tree.GetLists())
            if (l->camera == camera) lists.push_back(l);
        passes.push_back(
            {camera->GetViewProjection(), camera->clears, camera->background, solids.size(), lists.size()});
    }
}

Scene::Cut Scene::GetLowestChange() const {
    for (size_t i = 0; i < lists.size(); ++i)
        if (lists[i]->firstChanged != DrawTree::kNone) return {i, lists[i]->firstChanged};
    return kEnd;
}

std::pair<Scene::Cut, const void*> Scene::FindModel() const {
    std::pair<Cut, const void*> end;
    size_t solid = 0, list = 0;
    for (const Pass& pass : passes) {
        if (std::exchange(solid, pass.solids) < pass.solids) end = {{list, 1}, solids[solid - 1].points.get()};
        for (; list < pass.lists; ++list)
            if (const size_t n = lists[list]->modelEnd) end = {{list, n}, lists[list]->items[n - 1].graphic};
    }
    return end;
}

}  // namespace cr::gl
