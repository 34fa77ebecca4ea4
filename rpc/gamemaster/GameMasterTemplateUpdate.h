#pragma once

#include <array>

#include "engine/core/Task.h"
#include "protocol/Forward.h"
#include "rpc/BasePlatformApi.h"
#include "rpc/gamemaster/FeatureFlags.h"
#include "rpc/gamemaster/GameSettings.h"

#define DECLARE(Entry, Accessor, Payload, ...) class Payload;
namespace Orvex::Gmt {
class SeasonEndSettings;
class WorldExchangeRates;
GMT_TEMPLATES(DECLARE)
}  // namespace Orvex::Gmt
#undef DECLARE
#define DECLARE(Entry, Package, Payload, ...) \
    namespace Package {                       \
    class Payload;                            \
    }
GMT_LISTS(DECLARE)
#undef DECLARE

namespace Orvex {

#define NAME(Entry, ...) Entry,
enum class GmtType { GMT_ENTRIES(NAME, NAME) Count };
#undef NAME

NAMED_ENUM(GmtResponseType, int32_t, Unset, Queued, ConfigFound, ConfigNotFound, PropertyFound,
           PropertyNotFound)

// The server's settings: costs, limits, cooldowns, unlocks and switches that nearly every feature reads. They
// are there from the login on; until then, and for a template that the server lacks, payloads read as empty.
class GameMasterTemplateUpdate : public BasePlatformApi {
public:
    // Downloads everything anew. Ends also when that fails; IsInitialized tells. What was there before stays
    // until all of it has come.
    Task<> RequestClientGmts();
    // The last complete download had all that the game needs.
    bool IsInitialized() const { return _isInitialized; }
    GmtResponseType ResponseType(GmtType type) const { return _entries[size_t(type)].ResponseType; }

#define DECLARE(Entry, Accessor, Payload, ...) const Gmt::Payload& Accessor() const;
    GMT_TEMPLATES(DECLARE)
#undef DECLARE
#define DECLARE(Type, Accessor, ...) Type Accessor() const;
    GMT_SETTINGS(DECLARE)
#undef DECLARE
    // Read once, on the first call; a later download doesn't change them.
#define DECLARE(Entry, Package, Payload, ...)                                  \
    const std::vector<std::shared_ptr<const Package::Payload>>& Entry() const; \
                                                                               \
private:                                                                       \
    mutable std::vector<std::shared_ptr<const Package::Payload>> _list##Entry; \
                                                                               \
public:
    GMT_LISTS(DECLARE)
#undef DECLARE

    // Dice by the rarity of the mini-game.
    std::vector<uint32_t> DicePerMinigameRarity() const;
    std::vector<std::string> QuestNotificationOverrides() const;
    std::vector<std::string> NonInventoryCardTypes() const;
    std::vector<int32_t> MapTileRevealCosts() const;
    float ParkHarvestRadiusMultiplier() const;
    float ParkHarvestStrength() const;
    float PlentifulHarvestStrength() const;
    int32_t PlentifulHarvestCooldownReductionSeconds() const;

    // Throws for a rarity that cards do not have.
    int32_t GetSalvagedCardRp(Rarity::Rarity cardRarity) const;
    float GetGreaterRangeBoostPercent() const;
    // "50%"
    std::string GetGreaterRangeBoostPercentString() const;
    // In seconds; 0 for a boost that never ends.
    int32_t GetBoostLifetime(Modifier::ModifierType boostType) const;
    // Gold for the next level of a plot; 0 is an empty one.
    int32_t GetPersonalBuildingUpgradeCost(int32_t buildingLevel) const;

    // The switches are FeatureFlags, or features of the player's record.
    bool IsFeatureEnabled(std::string_view feature, int32_t supportedVersion = 0) const;
    template <NamedEnum Feature>
    bool IsFeatureEnabled(Feature feature, int32_t supportedVersion = 0) const {
        return IsFeatureEnabled(EnumName(feature), supportedVersion);
    }
    // -1 without a value.
    int32_t GetFeatureValue(FeatureFlags feature) const;

    // What a building's effect amounts to at a level; for victory points, if recursive, with all levels
    // below. Cards of that rarity were contributed to each level; below 0, none.
    int32_t GetAmountAtLevel(const Building::BuildingEffect& effect, int32_t buildingLevel, bool recursive,
                             int32_t rarity, int32_t requiredContributions) const;
    int32_t GetAmountAtLevel(const Building::BuildingEffect& effect, int32_t buildingLevel,
                             const Card::CardProto* card, bool recursive) const;
    // Victory points for each contributed card.
    int32_t GetContributionRarityVp(int32_t rarity, const Card::CardProto* card = nullptr) const;

private:
    using Template = std::shared_ptr<const Rpc::OrvexClientGameMasterTemplateProto>;
    struct Entry {
        GmtResponseType ResponseType = GmtResponseType::Queued;
        std::vector<std::shared_ptr<const Message>> Values;
    };

    void Resolve(const std::vector<Template>& templates);
    template <class Payload>
    const Payload& Get(GmtType type) const;
    template <class Payload>
    const std::vector<std::shared_ptr<const Payload>>& List(
        GmtType type, std::vector<std::shared_ptr<const Payload>>& list) const;
    bool Has(GmtType type) const { return !_entries[size_t(type)].Values.empty(); }

    std::array<Entry, size_t(GmtType::Count)> _entries;
    bool _isInitialized = false;
};

}  // namespace Orvex
