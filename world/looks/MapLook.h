#pragma once

#include <array>
#include <map>

#include "engine/core/Node.h"
#include "engine/core/Scoped.h"
#include "engine/render/Material.h"
#include "engine/render/MeshRenderer.h"
#include "world/looks/MapModels.h"

namespace Orvex {

// Whether something on the map can be used: now, after some steps, or after some time.
enum class Use { Now, Away, Resting };

// What the things on the map are drawn with. Meshes and materials are few and shared, so that equal things
// are drawn together, whatever their state.
class MapLook : public Service {
public:
    MapLook();

    // Faction 0 is nobody's.
    const std::shared_ptr<Material>& Of(Use use, int faction = 0) const {
        return _made[int(use)][std::clamp(faction, 0, 3)];
    }
    std::shared_ptr<Material> rim;   // glows around a place in reach
    std::shared_ptr<Material> dial;  // of a place that rests; "_Progress" from 0 to 1

    // A model that is made once: `look.Model(&MapModels::Bundle, BRICK, 2)`.
    template <class... P>
    std::shared_ptr<Mesh> Model(Mesh (*make)(P...), std::type_identity_t<P>... parts) {
        auto& made = _models[{reinterpret_cast<uintptr_t>(make), {double(parts)...}}];
        if (!made) made = std::make_shared<Mesh>(make(parts...));
        return made;
    }
    // Shows it on a child of the node.
    Node& Put(Node& node, std::shared_ptr<Mesh> model, Use use, int faction = 0) const;

private:
    std::shared_ptr<Material> _made[3][4];
    std::map<std::pair<uintptr_t, std::array<double, 2>>, std::shared_ptr<Mesh>> _models;
};

}  // namespace Orvex
