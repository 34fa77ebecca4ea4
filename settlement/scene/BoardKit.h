#pragma once

#include "engine/render/ModelKit.h"
#include "settlement/scene/BoardModels.h"

namespace Orvex {

// What the pieces of a board are made of.
class BoardKit : public ModelKit {
public:
    // A child that shows the mesh; its second range has the faction's colours.
    MeshRenderer& Show(Node& parent, std::shared_ptr<Mesh> mesh, Faction::FactionColor team = {});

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

private:
    std::map<int, std::shared_ptr<Material>> _numbers;
    std::map<std::string, std::shared_ptr<Material>> _icons;
};

}  // namespace Orvex
