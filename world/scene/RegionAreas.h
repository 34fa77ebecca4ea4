#pragma once

#include <map>

#include "engine/core/Node.h"
#include "engine/render/Mesh.h"
#include "protocol/Forward.h"

namespace Engine {
class Material;
}

namespace Orvex {

class Map;

// The regions of the strategy map as areas on the ground, each in a colour of its own. The one that was asked
// for last stands out.
class RegionAreas : public Component {
public:
    void OnCreate() override;

    void DisplayRegionArea(const Rpc::RegionMapObjectProto& region, const Color& tint);
    void UpdateRegionColor(const std::string& regionId, const Color& tint);
    void Clear();

    // The area within a loop (x and z), with a border of that width whose `uv.x` goes from 1 at its inner
    // edge to 0.
    static Mesh MapRegionMesh(std::span<const glm::vec3> loop, float border);

private:
    struct Area {
        std::vector<Ref<Node>> nodes;
        std::shared_ptr<Material> material;
    };
    void Focus(Area& area, bool focused);

    Inject<Map> _map;
    std::map<std::string, Area> _areas;
};

}  // namespace Orvex
