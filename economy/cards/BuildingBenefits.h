#pragma once

#include "engine/core/Scoped.h"
#include "protocol/Forward.h"
#include "runtime/data/Mappings.h"

namespace Orvex::PlatformAPI {
class LocalizationManager;
}

namespace Orvex {

class CardApi;
class GameMasterTemplateUpdate;
class HarvestApi;

// What is gained, with its icon.
struct Benefit {
    std::string icon, text, description = {};
};
// All that comes at the same occasion.
struct BenefitGroup {
    std::string title;
    std::vector<Benefit> benefits;
};

// Which effects are told, and how.
struct EffectListing {
    int level = 1;
    bool hasBonuses = true;          // victory points that later levels add
    bool hasShortTitles = false;     // on one line each
    std::vector<int> excluded = {};  // kinds of effects: BuildingEffect::kGrantXpEffect; never victory points
};

// Tells the player what a building or the town centre is good for.
class BuildingBenefits : public Service {
public:
    // All that it does at a level. Victory points are told apart.
    std::vector<Benefit> Effects(const Building::BuildingProto& building, int level) const;
    // The same by occasion, victory points included.
    std::vector<BenefitGroup> Groups(const Building::BuildingProto& building,
                                     const EffectListing& listing = {}) const;
    // Amounts only: those it gives now and, in brackets, with the next level if that changes them. One that
    // isn't built is of level 0. Its victory points include those for the card that builds it.
    std::vector<Benefit> Amounts(const Building::BuildingProto& building, int level,
                                 int pointsForCard = 0) const;
    std::vector<Benefit> OfTownHall(int level) const;
    // What the town is called then, as a key.
    static const char* TownName(int level);

private:
    const Card::CardProto* GameFrom(const Building::BuildingEffect& effect, int gift) const;
    std::string IconOf(const Building::BuildingEffect& effect, int gift = 0) const;
    bool IsListed(const Building::BuildingEffect& effect, const EffectListing& listing) const;
    Benefit Describe(const Building::BuildingEffect& effect, int level) const;
    Benefit BonusOf(const Building::BuildingEffect& effect) const;

    Inject<BuildingEffectMappings> _mappings;
    // Of single effects, by the id that their building gives them and the rarity and resource of what they
    // bring: "_RARE_ORE".
    Inject<InsertionMap<std::string, std::string>> _icons{"EffectIcons"};
    Inject<CardApi> _cards;
    Inject<HarvestApi> _harvests;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<PlatformAPI::LocalizationManager> _texts;
};

}  // namespace Orvex
