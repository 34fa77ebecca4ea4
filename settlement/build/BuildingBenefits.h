#pragma once

#include "engine/core/Scoped.h"
#include "runtime/data/Mappings.h"

namespace Orvex::Building {
class BuildingEffect;
class BuildingProto;
}  // namespace Orvex::Building
namespace Orvex::PlatformAPI {
class LocalizationManager;
}

namespace Orvex {

class CardApi;
class GameMasterTemplateUpdate;

// What is gained, with its icon.
struct Benefit {
    std::string icon, text, description = {};
};
// All that comes at the same occasion.
struct BenefitGroup {
    std::string title;
    std::vector<Benefit> benefits;
};

// Tells the player what a building or the town centre is good for.
class BuildingBenefits : public Service {
public:
    // Of all it does at a level, a line each. Victory points are told apart.
    std::vector<Benefit> Lines(const Building::BuildingProto& building, int level) const;
    // All of them with their descriptions, by occasion, and the victory points that later levels add.
    std::vector<BenefitGroup> Groups(const Building::BuildingProto& building, int level) const;
    // Amounts only: those it gives now and, in brackets, with the next level. One that isn't built is of
    // level 0.
    std::vector<Benefit> Amounts(const Building::BuildingProto& building, int level) const;
    std::vector<Benefit> OfTownHall(int level) const;
    // What the town is called then, as a key.
    static const char* TownName(int level);

private:
    std::string IconOf(const Building::BuildingEffect& effect) const;
    bool IsListed(const Building::BuildingEffect& effect) const;
    Benefit Describe(const Building::BuildingEffect& effect, int level) const;
    Benefit BonusOf(const Building::BuildingEffect& effect) const;

    Inject<BuildingEffectMappings> _mappings;
    Inject<CardApi> _cards;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<PlatformAPI::LocalizationManager> _texts;
};

}  // namespace Orvex
