/*
 * Puts the player's hometown on the map, lets it drop into place with a sound, and repairs missing
 * tutorial steps when it is entered. Creation starts the landing and doesn't wait for it; entering
 * and the hand both ask the inventory which steps are done.
 */
#include "settlement/map/GoldenSettlementPoi.h"

#include "engine/core/Log.h"
#include "guide/QuestChainController.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "runtime/media/SoundManager.h"
#include "services/inventory/InventoryApi.h"
#include "services/inventory/InventoryManager.h"
#include "services/player/IPlayer.h"
#include "world/effects/VellumarEasterEgg.h"
#include "world/objects/MapObjects.h"

namespace Orvex {

using namespace MapModels;

Place::Form GoldenSettlementPoi::GetForm() {
    return {_look->Model(&Tile, 0xF2C95C, kPlaceRadius), _look->Model(&HomeTown),
            _playerApi->PlayerFaction()};
}

void GoldenSettlementPoi::OnCreate() {
    SettlementMarker::OnCreate();
    Host().Create<VellumarEasterEgg>().Host().SetLocalPosition({0, 0, 15});
    Land();
}

Task<> GoldenSettlementPoi::Land() {
    constexpr float kDelay = 1;
    // The sound has to wait for the drop to end, or it would be heard before the town touches the
    // ground.
    co_await MapObjects::Drop(*Host().Parent(), kDelay);
    _sound->PlaySfx("rg_resource_sign_land");
}

// Who has a hometown knows how to place one, whatever the server remembers.
void GoldenSettlementPoi::Enter() {
    // HOMETOWN_INTRO is looked at only when HOMETOWN_PLACEMENT is missing; then whichever of the
    // two is not completed gets added.
    if (!_inventoryManager->IsTutorialStepCompleted("HOMETOWN_PLACEMENT"))
        for (const char* step : {"HOMETOWN_PLACEMENT", "HOMETOWN_INTRO"}) {
            if (_inventoryManager->IsTutorialStepCompleted(step)) continue;
            Log::Warning(std::string("The player enters a hometown without the tutorial step ") + step);
            _inventoryApi->AddPlayerCompletedTutorialStep(step);
        }
    Visit();
}

// From its first day until the player has been welcomed there.
bool GoldenSettlementPoi::NeedsHand() {
    constexpr const char* kEntering = MainTutorialSteps::GOLDEN_SETTLEMENT_INTERNAL_INTRO;
    return _quests->HasStartedTutorialStep(kEntering) &&
           !_inventoryManager->IsTutorialStepCompleted(kEntering);
}

}  // namespace Orvex
