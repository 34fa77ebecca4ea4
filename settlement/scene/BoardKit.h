#pragma once

#include <map>

#include "engine/core/Scoped.h"
#include "engine/render/MeshRenderer.h"
#include "settlement/scene/BoardModels.h"

namespace Orvex {

// Meshes and materials that the pieces of a board share: what is equal is drawn together.
class BoardKit : public Service {
public:
    // A child that shows the mesh; its second range has the faction's colours.
    MeshRenderer& Show(Node& parent, std::shared_ptr<Mesh> mesh, Faction::FactionColor team = {});

    // Made when first asked for.
    std::shared_ptr<Mesh> Model(const std::string& key, const std::function<Mesh()>& make);
    std::shared_ptr<Mesh> TownHall(int level);
    // By its id; one without a model of its own looks like a house.
    std::shared_ptr<Mesh> Building(const std::string& id, int level);
    // Carries a building, or waits for one.
    std::shared_ptr<Mesh> Platform(bool isOpen);

    // What stands on a chit: a number, 0 for a tile that pays with every throw, and a star for one that a
    // boost has made wild.
    static constexpr int kWild = -1;
    std::shared_ptr<Material> Number(int value);
    std::shared_ptr<Material> Icon(const std::string& name);
    std::shared_ptr<Material> Plain(const Color& color);

private:
    std::map<std::string, std::shared_ptr<Mesh>> _meshes;
    std::map<int, std::shared_ptr<Material>> _numbers;
    std::map<std::string, std::shared_ptr<Material>> _icons;
    std::map<uint32_t, std::shared_ptr<Material>> _plain;
};

}  // namespace Orvex
