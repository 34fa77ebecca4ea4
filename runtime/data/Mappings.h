#pragma once

#include "engine/core/Container.h"
#include "engine/data/InsertionMap.h"

namespace Orvex::Faction {
enum FactionColor : int;
}
namespace Orvex::Resource {
enum ResourceType : int;
}

// What the game's values look like. Pictures go by the names of their sprites, templates by their content
// files.
namespace Orvex {

template <class T>
using ByFaction = InsertionMap<Faction::FactionColor, T>;
template <class T>
using ByResource = InsertionMap<Resource::ResourceType, T>;

struct BuildingMappingsEntry {
    std::string SettlementTemplate, PreviewTemplate;
    std::string RenderedSprite;
    std::string AudioKey;  // how its building sounds
};
// By building id, for settlements of all kinds. "house" stands in for every building that is not there.
using BuildingMappings = InsertionMap<std::string, BuildingMappingsEntry>;
// The picture of the monument in each faction's colours; bound under the id "MonumentIcons".
using MonumentMappings = ByFaction<std::string>;

// Binds both, as content/mappings.json has them.
void InstallMappings(Container& scope);

}  // namespace Orvex
