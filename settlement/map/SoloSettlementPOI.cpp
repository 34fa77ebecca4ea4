/*
 * Shows the player's own settlement in the colours of the player's faction, and decides how an
 * approach leads into it and when it needs the tutorial's hand. With the feature on, it opens
 * directly in range and through OwnPlaces from elsewhere; otherwise the usual approach of Place
 * applies.
 */
#include "settlement/map/SoloSettlementPOI.h"

#include "economy/cards/CardKinds.h"
#include "economy/cards/RoomToCraft.h"
#include "guide/QuestChainController.h"
#include "guide/SelectedTutorial.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "rpc/gamemaster/KnownIds.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/IPlayer.h"
#include "world/objects/OwnPlaces.h"

namespace Orvex {

using namespace MapModels;

Place::Form SoloSettlementPOI::GetForm() {
    return {_look->Model(&Tile, 0xCFE3B4, kPlaceRadius), _look->Model(&Camp), _playerApi->PlayerFaction()};
}

void SoloSettlementPOI::Approach() {
    // Done first, so that the InRange test below doesn't go by an older position.
    Range().UpdateRange();
    if (!_gmt->IsFeatureEnabled(FeatureFlags::ACCESS_PERSONAL_SETTLEMENT_ANYWHERE))
        Place::Approach();
    else if (InRange())
        Enter();
    else
        _ownPlaces->OpenSoloSettlementFromAnywhere();
}

// There the player scores, builds the storehouse, and gets rid of cards.
bool SoloSettlementPOI::NeedsHand() {
    using namespace MainTutorialSteps;
    const auto holdsStorehouse = [this] {
        const auto cards = _inventory->Held().All<Inventory::CardItemProto>();
        return std::ranges::any_of(cards,
                                   [](const auto& card) { return card.id() == Known::Cards.StoreHouse; });
    };
    // One case is enough. The first two need their quest to be the selected one; the storehouse
    // counts whatever is selected, but needs its card in the inventory, which is searched last.
    return (_selected->QuestId == MainQuestIds.VICTORY_POINTS && _quests->CanTutorialStepStart(SCORE_VP)) ||
           (_selected->QuestId == MainQuestIds.CRAFTING_CARDS &&
            NeedsRoomToCraft(*_quests, Scope().Get<InventoryManager>())) ||
           (_quests->CanTutorialStepStart(BUILD_STOREHOUSE) && holdsStorehouse());
}

}  // namespace Orvex
