/*
 * Shows a settlement on the map and runs the visit to its panel. The kind of the entity, personal,
 * solo or community, decides the model, the panel and how the faction is found. GetForm remembers
 * the level it drew in _shownLevel, and OnEntityUpdated compares against that. _opened lasts from
 * Visit to Leave and keeps the place from being tapped meanwhile.
 */
#include "world/objects/places/SettlementPOI.h"

#include "protocol/world/Mapobjectentity.pb.h"
#include "services/player/IPlayer.h"
#include "world/WorldSignals.h"
#include "world/objects/PoiDepletedTimer.h"
#include "world/objects/places/BoostsVfxManager.h"
#include "world/scene/GPSProvider.h"

namespace Orvex {

using namespace MapModels;

static int LevelOf(const Rpc::Entity& entity) {
    // Keeps to the levels from 1 to 5: a level of 0, which is also what an unset field reads as,
    // becomes 1, and 7 becomes 5.
    return std::clamp(int(entity.static_object().settlement_info().town_hall().level()), 1, 5);
}

void SettlementPOI::OnCreate() {
    Place::OnCreate();
    Host().Create<BoostsVfxManager>().Show(*_entity);
}

// Whose it is: the player's, or that of the faction with the most victory points there.
int SettlementPOI::Faction() const {
    // Without a static object the settlement is the player's own, so the player's faction counts.
    if (!_entity->has_static_object()) return std::clamp(int(_playerApi->PlayerFaction()), 0, 3);
    int leader = 0;
    int64_t most = 0;
    // A protobuf map has no fixed order, so a tie goes to the lower number: with 500 points each,
    // factions 3 and 1 give 1 whichever comes first. Without any points it is 0.
    for (const auto& [faction, points] : _entity->static_object().settlement_info().faction_vp_amounts())
        if (points > most || (points == most && faction < leader)) leader = faction, most = points;
    return std::clamp(leader, 0, 3);
}

Place::Form SettlementPOI::GetForm() {
    if (_entity->has_personal_settlement())
        return {_look->Model(&Tile, 0xF2C95C, kPlaceRadius), _look->Model(&HomeTown), Faction()};
    if (_entity->has_solo_settlement())
        return {_look->Model(&Tile, 0xCFE3B4, kPlaceRadius), _look->Model(&Camp), Faction()};
    // Only communities have a level to remember, and OnEntityUpdated checks for the static object
    // before it compares.
    _shownLevel = LevelOf(*_entity);
    return {_look->Model(&Tile, 0x9CD07C, kPlaceRadius), _look->Model(&Community, _shownLevel), Faction()};
}

bool SettlementPOI::Rests() { return !_timer->IsHarvestable(PoiType::Settlement, _entity->id()); }
float SettlementPOI::RestProgress() { return _timer->CooldownProgress(_entity->id(), false); }

void SettlementPOI::OnEntityUpdated() {
    if (auto* boosts = Host().GetInChildren<BoostsVfxManager>()) boosts->Show(*_entity);
    // Both sides are clamped, so a rise from 5 to 6 rebuilds nothing, while one from 2 to 3 does.
    if (_entity->has_static_object() && _shownLevel != LevelOf(*_entity)) RefreshState(true);
}

void SettlementPOI::OnAsked(bool opened) {
    if (opened)
        Fire(SettlementInteractionOpened{_entity->has_personal_settlement(), Host()});
    else
        Fire(SettlementInteractionClosed{});
}

Task<> SettlementPOI::Visit() {
    if (std::exchange(_opened, true)) co_return;
    const bool personal = _entity->has_personal_settlement(), solo = _entity->has_solo_settlement();
    Fire(SettlementOpened{.Personal = personal, .Solo = solo, .Position = Host().Position(), .Transform = Host()});
    co_await OpenPanel(personal ? "GoldenSettlementViewUI" : solo ? "SoloSettlementViewUI" : "SettlementViewUI");
    Leave();
    RefreshState(true);
}

void SettlementPOI::Leave() {
    _opened = false;
    Fire(SettlementClosed{_entity->has_personal_settlement()});
}

void SettlementPOI::OnDestroy() {
    // A visit cut short here still gets its SettlementClosed; after a finished one _opened is
    // false and nothing is sent twice.
    if (_opened) Leave();
}

}  // namespace Orvex
