/*
 * Ranks what the player could do next in the open settlement and tells listeners of it. The town
 * hall, standing buildings and unpurchased tiles are gathered as BuildableObjects, using the model
 * and the player's inventory. Suggestions() then drops what can't be helped or is finished, scores
 * the others, adds held cards that could become new buildings while a plot is free, and sorts the
 * lot. Two signals set this off, and nothing is kept between calls, so each list shows the state
 * at the time it was asked for.
 */
#include "settlement/BuildingSuggestionAI.h"

#include "app/localization/LocalizationManager.h"
#include "economy/cards/CardKinds.h"
#include "economy/cards/CardTakers.h"
#include "engine/core/Log.h"
#include "protocol/gamemaster/HexBuilding.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/Card.pb.h"
#include "protocol/world/SettlementInfo.pb.h"
#include "services/inventory/CardApi.h"
#include "services/inventory/Currency.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/settlements/BuildingApi.h"
#include "settlement/SettlementSignals.h"
#include "settlement/board/BoardRules.h"
#include "settlement/scene/HexTile.h"

namespace Orvex {

using Type = BuildableObjectType;

void BuildingSuggestionAI::OnCreate() {
    const auto tell = [this] {
        // IsHeard() is tested before the list is built, so nothing is worked out when nobody
        // listens. The signal holds a reference to a temporary list that is gone after Fire()
        // returns; a listener that needs the suggestions later must copy them.
        if (_model->IsOpen() && _model->Kind().hasPoints && IsHeard<BuildingSuggestionAISignal>(*this))
            Fire(BuildingSuggestionAISignal{Suggestions()});
    };
    On<SettlementUpdated>(tell);
    On<BuildingSuggestionInitSignal>(tell);
}

// Counts inventory entries by the building they lead to, so two different crafted cards for the
// same building count as 2. Ids without a known card are passed over.
int BuildingSuggestionAI::CountHeld(const std::string& buildingId) const {
    return int(
        std::ranges::count_if(_inventory->Held().All<Inventory::CardItemProto>(), [&](const auto& item) {
            const Card::CardProto* card = _cards->GetCardProtoById(item.id());
            return card && IsCrafted(*card) && card->building_id() == buildingId;
        }));
}

// A plot's record, or that of the town hall.
std::optional<BuildableObject> BuildingSuggestionAI::Describe(const std::string& buildingId,
                                                              const auto& record) const {
    // An unknown building gives an empty optional, and the callers then leave the object out of
    // their list.
    const auto* building = _buildings->GetBuildingProto(buildingId);
    if (!building) {
        Log::Warning("Building Proto for " + buildingId + " is null");
        return {};
    }
    const int held = CountHeld(buildingId);
    const int needed = record.required_contributions() - record.contributed();
    // The share of the missing contributions that the held cards cover: 3 held for 8 needed is
    // 37.5, cut to 37, while 5 for 4 would be 125 and is clamped to 100. With nothing held the
    // division is skipped, since 0/0 would be NaN, which clamp lets through to the cast.
    const float share = held ? float(held) / float(needed) * 100 : 0;
    return BuildableObject{.ID = buildingId,
                           .BuildableType = Type::Building,
                           .BuildingName = _texts->GetTextByKey(building->title_loc_key(), building->title()),
                           .NumContributionsThatCouldBeMade = held,
                           .NumContributionsNeededForCompletion = needed,
                           .TotalPercentageAbleToContribute = int(std::clamp(share, 0.f, 100.f)),
                           .RarityLevel = building->tier(),
                           .CurrentLevel = record.level(),
                           .MaxLevel = building->max_level(),
                           .UnderConstruction = record.is_upgrading(),
                           .EnoughResourceCardsToComplete = true};
}

// Lists hall, buildings and tiles whether or not the player can add anything to them;
// Suggestions() does that filtering.
std::vector<BuildableObject> BuildingSuggestionAI::AllBuildableObjects() const {
    std::vector<BuildableObject> objects;
    const Rpc::TownHallProto& hall = _model->TownHall();
    // Describe() marks whatever it is given as a Building, so the hall's type is set afterwards.
    // ScoreOf() relies on it.
    if (auto object = _model->Kind().isShared ? Describe(hall.building_id(), hall) : std::nullopt) {
        object->BuildableType = Type::TownCenter;
        objects.push_back(std::move(*object));
    }
    const FactionColor own = _model->PlayerFaction();
    // The plot's place is the key of the map and not known to Describe(), so it is filled in here.
    for (const auto& [vertex, plot] : _model->Plots())
        if (!plot.building_id().empty() && plot.faction() == own)
            if (auto object = Describe(plot.building_id(), plot)) {
                object->PlotVert = vertex;
                objects.push_back(std::move(*object));
            }

    const auto& recipe = HexTile::ContributionRecipe();
    // Worked out once from the whole balance and not shared out among the tiles: if 2
    // contributions are affordable, two open tiles both report 2, and 10 resource cards.
    const int affordable = MaxContributionsPossibleForRecipe(_inventory->Balances(), recipe);
    // Tiles are offered up to one level above the hall: a hall at level 3 lets in tiles up to
    // level 4. Their own level fields stay at 0, which Suggestions() has to allow for.
    for (const auto& [face, tile] : _model->Tiles())
        if (!tile.purchased() && tile.faction() == own && hall.level() >= tile.level() - 1)
            objects.push_back({.PlotFace = face,
                               .BuildableType = Type::ResourceHex,
                               .NumContributionsThatCouldBeMade = affordable,
                               .NumResourceCardsThatCouldBeContributed = 5 * affordable,
                               .NumResourceCardsNeededForCompletion = ResourceTotal(recipe)});
    return objects;
}

// Each that the player holds, as long as nothing like it stands here.
std::vector<IdentifiedBuildingCard> BuildingSuggestionAI::CardsAbleToBuild() const {
    std::vector<IdentifiedBuildingCard> cards;
    for (const auto& item : _inventory->Held().All<Inventory::CardItemProto>()) {
        const Card::CardProto* card = _cards->GetCardProtoById(item.id());
        // A card's rarity must lie below the hall's level: with a hall at level 3, rarity 2 passes
        // and rarity 3 is skipped.
        if (!card || !IsCrafted(*card) || card->type() == Card::TOWN_HALL_CARD ||
            card->rarity() > _model->TownHall().level() - 1)
            continue;
        // A plot without a faction blocks the card just as one of the player's own does. The same
        // building under another faction doesn't.
        const bool stands = std::ranges::any_of(_model->Plots(), [&](const auto& entry) {
            const Rpc::BuildPlotProto& plot = entry.second;
            return plot.building_id() == card->building_id() &&
                   (!plot.faction() || plot.faction() == _model->PlayerFaction());
        });
        // This goes by inventory entry: two copies of a card, with no other card for that
        // building, give two results, both with AmountCards 2.
        if (!stands)
            cards.push_back({item.id(), card->building_id(), _texts->Text(TitleOf(*card)), item.rarity(),
                             CountHeld(card->building_id())});
    }
    return cards;
}

// The 1000 lifts standing buildings far above tiles. A tier 2 building at 37 percent that isn't
// being upgraded gets 1037 + 10 + 20 = 1067; a tile with 3 affordable contributions gets 15 + 50 =
// 65, and would need about 190 of them to come near.
static int ScoreOf(const BuildableObject& object, bool isAllLandClaimed) {
    const int begun = object.TotalPercentageAbleToContribute + 1000;
    switch (object.BuildableType) {
        case Type::ResourceHex:
            return object.NumResourceCardsThatCouldBeContributed + 50;
        case Type::TownCenter:
            // Here a higher tier lowers the score, unlike for other buildings. Tier 2 at 37
            // percent, with all land claimed and no upgrade running, gives 1037 + 20 - 10 + 50 +
            // 25 = 1122.
            return begun + 20 - 5 * object.RarityLevel + (isAllLandClaimed ? 50 : 0) +
                   (object.UnderConstruction ? 0 : 25);
        default:
            return begun + 5 * object.RarityLevel + (object.UnderConstruction ? 0 : 20);
    }
}

std::vector<AISuggestion> BuildingSuggestionAI::Suggestions() const {
    std::vector<AISuggestion> suggestions;
    const auto objects = AllBuildableObjects();
    // True when no tile got into the list. That is also the case when the unpurchased ones left
    // are too high for the hall's level.
    const bool isAllLandClaimed =
        !std::ranges::count(objects, Type::ResourceHex, &BuildableObject::BuildableType);
    for (const BuildableObject& object : objects) {
        // Tiles are exempt because both their levels are 0, which would make them look finished.
        const bool isFinished =
            object.BuildableType != Type::ResourceHex && object.CurrentLevel == object.MaxLevel;
        if (object.NumContributionsThatCouldBeMade && !isFinished)
            suggestions.push_back({ScoreOf(object, isAllLandClaimed), object});
    }
    // The last free plot stands for all new buildings, so several suggestions can point at the
    // same one. They score low beside standing buildings: rarity 2 with 3 cards held gives 13.
    if (const auto free = BoardRules::BuildableVerts(*_model); !free.empty())
        for (const IdentifiedBuildingCard& card : CardsAbleToBuild())
            suggestions.push_back({5 * card.RarityLevel + card.AmountCards,
                                   {.PlotVert = free.back(), .BuildableType = Type::Building},
                                   card});
    // New buildings have their title in BuildingCard and leave BuildingName unset, so those with
    // equal scores keep the order of the inventory, which is why the sort is stable.
    std::ranges::stable_sort(suggestions, [](const AISuggestion& a, const AISuggestion& b) {
        if (a.SuggestionScore != b.SuggestionScore) return a.SuggestionScore > b.SuggestionScore;
        return Culture::Current().Compare(a.Buildable.BuildingName, b.Buildable.BuildingName) > 0;
    });
    return suggestions;
}

// --- For developers

std::string ToText(const AISuggestion& suggestion) {
    const BuildableObject& object = suggestion.Buildable;
    const auto& card = suggestion.BuildingCard;
    // The invariant culture keeps the numbers in the log alike, whatever language the player uses.
    const auto write = [](std::string_view pattern, const auto&... values) {
        return Format(Culture::Invariant(), pattern, values...);
    };
    std::string text =
        write("Score : {0}\nType : {1}\n", suggestion.SuggestionScore, EnumName(object.BuildableType));
    if (card) text += write("Name : {0}\nID : {1}\n", card->Title, card->BuildingID);
    if (object.BuildableType == Type::ResourceHex) text += write("Pos : {0}\n", object.PlotFace);
    text += write(
        "=====FULL DETAILS BELOW=====\n=====ALL BUILDABLE DATA=====\n"
        "ID:{0}\nPlotVert:{1}\nPlotFace:{2}\nBuildableType:{3}\nBuildingName:{4}\n"
        "NumContributionsThatCouldBeMade:{5}\nNumContributionsNeededForCompletion:{6}\n"
        "TotalPercentageAbleToContribute:{7}\nNumResourceCardsThatCouldBeContributed:{8}\n"
        "NumResourceCardsNeededForCompletion:{9}\nRarityLevel:{10}\nCurrentLevel:{11}\nMaxLevel:{12}\n"
        "UnderConstruction:{13}\nEnoughResourceCardsToComplete:{14}\n=====ALL BUILDINGCARD DATA=====\n",
        object.ID, object.PlotVert, object.PlotFace, EnumName(object.BuildableType), object.BuildingName,
        object.NumContributionsThatCouldBeMade, object.NumContributionsNeededForCompletion,
        object.TotalPercentageAbleToContribute, object.NumResourceCardsThatCouldBeContributed,
        object.NumResourceCardsNeededForCompletion, object.RarityLevel, object.CurrentLevel, object.MaxLevel,
        object.UnderConstruction, object.EnoughResourceCardsToComplete);
    if (card)
        text += write("CardID:{0}\nBuildingID:{1}\nTitle:{2}\nRarityLevel:{3}\nAmountCards:{4}\n",
                      card->CardID, card->BuildingID, card->Title, card->RarityLevel, card->AmountCards);
    return text;
}

// Works the list out afresh, so the log shows the present state and not what listeners were last
// told.
void BuildingSuggestionAI::DebugSuggestions() const {
    std::string text = "AI Suggestions:\n";
    for (const AISuggestion& suggestion : Suggestions()) text += ToText(suggestion) + "\n";
    Log::Info(text);
}

}  // namespace Orvex
