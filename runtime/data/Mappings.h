#pragma once

#include "engine/core/Container.h"
#include "engine/data/InsertionMap.h"
#include "protocol/Forward.h"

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

struct BadgeMappingsEntry {
    std::string HintName;  // what the badge is for, in a word
    std::string UISprite;
};
// By achievement.
struct BadgeSpriteMappings : InsertionMap<std::string, BadgeMappingsEntry> {};

// One pattern in the colours of all factions.
struct BannerCustomizationSprite {
    std::string blue, red, yellow;
};
// By pattern; "BANNERDEFAULT" stands in for all that is not there.
struct BannerCustomizationMappings : InsertionMap<std::string, BannerCustomizationSprite> {};

// A kind of a building's effect, whatever a single building says of it. Values stand for [VALUE].
struct BuildingEffectDescriptor {
    std::string EffectIcon, Title, Description, ShortDesc, ShortDescWithTitle;
    bool IsResearchedCard = false;
};
// By the effect's case in its message: `mappings.find(effect.effect_case())`.
struct BuildingEffectMappings : InsertionMap<int, BuildingEffectDescriptor> {};

// How the daily recap shows what the player has done.
struct ScoreTypeMappingDescriptor {
    bool Enabled = true;
    std::string Title, TitleLocKey, Measure, MeasureLocKey, Icon;
    int32_t MedalPts = 0, PerActions = 1;
};
// Some scores have no task of their own.
struct ScoreTypeMappings : InsertionMap<Leaderboard::ScoreType, ScoreTypeMappingDescriptor> {};

// Binds them, as content/mappings.json has them.
void InstallMappings(Container& scope);

}  // namespace Orvex
