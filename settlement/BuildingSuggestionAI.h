#pragma once

#include "engine/text/Format.h"
#include "settlement/board/SettlementModel.h"

namespace Orvex::PlatformAPI {
class LocalizationManager;
}

namespace Orvex {

class BuildingApi;
class CardApi;
class PlayerInventoryUpdate;

NAMED_ENUM(BuildableObjectType, int32_t, Nothing, ResourceHex, TownCenter, Building)

// What the player could contribute to.
struct BuildableObject {
    std::string ID = {};  // of the building
    HexVertIndex PlotVert = {};
    HexFaceIndex PlotFace = {};
    BuildableObjectType BuildableType = BuildableObjectType::Nothing;
    std::string BuildingName = {};
    int NumContributionsThatCouldBeMade = 0, NumContributionsNeededForCompletion = 0;
    int TotalPercentageAbleToContribute = 0;
    int NumResourceCardsThatCouldBeContributed = 0, NumResourceCardsNeededForCompletion = 0;
    int RarityLevel = 0, CurrentLevel = 0, MaxLevel = 0;
    bool UnderConstruction = false, EnoughResourceCardsToComplete = false;
};

// A card that could become a building.
struct IdentifiedBuildingCard {
    std::string CardID, BuildingID, Title;
    int RarityLevel = 0, AmountCards = 0;
};

struct AISuggestion {
    int SuggestionScore = 0;
    BuildableObject Buildable = {};
    std::optional<IdentifiedBuildingCard> BuildingCard = {};  // for a new building
};
std::string ToText(const AISuggestion& suggestion);

struct BuildingSuggestionAISignal {
    const std::vector<AISuggestion>& AISuggestions;
};
// Asks for the suggestions once more.
struct BuildingSuggestionInitSignal {};

// The older of the two that suggest what to do in a settlement: it prefers what has been begun, and knows
// nothing of dice. Whoever listens hears of its suggestions whenever the settlement has changed.
class BuildingSuggestionAI : public Service {
public:
    std::vector<BuildableObject> AllBuildableObjects() const;
    // The best first.
    std::vector<AISuggestion> Suggestions() const;
    void DebugSuggestions() const;

    void OnCreate() override;

private:
    int CountHeld(const std::string& buildingId) const;
    std::optional<BuildableObject> Describe(const std::string& buildingId, const auto& record) const;
    std::vector<IdentifiedBuildingCard> CardsAbleToBuild() const;

    Inject<SettlementModel> _model;
    Inject<CardApi> _cards;
    Inject<BuildingApi> _buildings;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<PlatformAPI::LocalizationManager> _texts;
};

}  // namespace Orvex
