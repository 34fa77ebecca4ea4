/*
 * Draws treasure map cards, describes them and carries out their action. A card item is tied to
 * its map by treasure_map_id; an item without a map is new, and Open asks the server for one. Show
 * puts the pieces over the photo and turns a held piece into a reveal request. Tell and LeadTo
 * both judge a map by its revealed pieces and its remaining seconds.
 */
#include "economy/cards/TreasureMaps.h"

#include "economy/Showcase.h"
#include "engine/device/Device.h"
#include "engine/device/StoredSettings.h"
#include "protocol/inventory/CardActions.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/Card.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/Epoch.h"
#include "runtime/data/ProtoUtils.h"
#include "services/inventory/CardApi.h"
#include "services/inventory/Deals.h"
#include "services/inventory/HarvestApi.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "sightframe/kit/ARCapabilityChecker.h"

namespace Orvex {

using Inventory::CardItemProto;
using Inventory::TreasureMapProto;

static constexpr int kPieces = 9;

const TreasureMapProto* TreasureMaps::MapOf(const CardItemProto& item) const {
    return item.has_treasure_map_id() ? _inventory->Held().Find<TreasureMapProto>(item.treasure_map_id())
                                      : nullptr;
}

// Falls below zero once the map has been held longer than the allowed time.
int64_t TreasureMaps::SecondsLeft(const TreasureMapProto& map) const {
    return _gameMaster->MapExpirationSeconds() - Utils::Epoch::SecondsElapsed(map.acquisition_time());
}

bool TreasureMaps::LeadTo(const std::string& poiId) const {
    // Maps are looked up by the same key as in MapOf, so the place's id doubles as the map's id.
    const TreasureMapProto* map = _inventory->Held().Find<TreasureMapProto>(poiId);
    return map && map->pieces_revealed() == kPieces && SecondsLeft(*map) > 0;
}
// A setting that was never stored counts as 1, that is, switched on.
bool TreasureMaps::CanBeHunted() const { return _phone->ARReady() && _settings->GetInt("ArCamera", 1) == 1; }

void TreasureMaps::Show(CardView& view, const CardItemProto& item) {
    const auto* card = _cardApi->GetCardProtoById(item.id());
    CardLook look = LookOf(card ? *card : Card::CardProto::default_instance(), *_buildings);
    // The uid names this very item rather than its kind of card. The reveal handler below reads it
    // back through CardId.
    look.id = item.uid();
    const TreasureMapProto* map = MapOf(item);
    if (map) look.photo = map->image_url();
    view.Show(look);
    if (!map) return;
    const auto costs = _gameMaster->MapTileRevealCosts();
    // The price rises with the pieces already revealed, and the last entry holds for all further
    // ones: with costs {10, 20, 30} and 5 revealed the index is 2 and the price 30. The check for
    // an empty list also keeps size() - 1 from wrapping around.
    const int cost = costs.empty() ? 0 : costs[std::min(size_t(map->pieces_revealed()), costs.size() - 1)];
    // A piece missing from the indices is as covered as one marked false.
    const auto isCovered = [&](int piece) {
        const auto known = map->indices().find(piece);
        return known == map->indices().end() || !known->second;
    };
    view.SetPieces(kPieces, isCovered, cost, _inventory->Balances().research() >= cost);
    // Show can run again on the same view, and a second handler would send each reveal twice. The
    // handler asks the view for its card when a piece is held, so it still fits after the view has
    // changed cards.
    if (view.PieceHeld.Empty())
        view.PieceHeld.Add(*this, [this, &view](int piece) {
            _deals->Make([api = Ref<HarvestApi>(*_harvestApi), card = std::string(view.CardId()), piece] {
                return api->RevealTreasureMap(card, piece);
            });
        });
}

void TreasureMaps::Tell(Exhibit& exhibit, const CardItemProto& item) const {
    const TreasureMapProto* map = MapOf(item);
    if (!map) {
        exhibit.action = "Open";
        return;
    }
    if (map->pieces_revealed() == kPieces)
        exhibit.action = "Get directions";
    else
        exhibit.text =
            _texts->Text("Tap and hold on map sections to research the location of hidden treasures.");
    const int64_t left = SecondsLeft(*map);
    exhibit.facts.push_back({"clock", left < 0 ? "<color=\"red\">" + _texts->Text("EXPIRED") + "</color>"
                                               : _texts->Format("Expires: {0}", _texts->FormatTime(left))});
    exhibit.isTimed = true;
    // From here on the hunt isn't possible: if the phone is ready, the setting must be the reason,
    // and that decides the notice.
    if (CanBeHunted()) return;
    exhibit.notice = _texts->Text(
        _phone->ARReady() ? "Treasure hunts are switched off in the settings. Look for the chest in the town."
                          : "Your phone can't show the treasure. Look for the chest in the town.");
    exhibit.isOnlyTold = true;
}

// item is a reference that is kept across the wait, so the caller must keep it alive until the
// task is done.
CardDeals::Done TreasureMaps::Open(const CardItemProto& item) {
    const TreasureMapProto* map = MapOf(item);
    if (!map) co_return co_await _deals->Make([&] { return _harvestApi->InitTreasureMap(item.uid()); });
    ProtoUtils::OpenNavigationToLatLng(*_device, map->lat_degrees(), map->lon_degrees());
    co_return BasePlatformApiResponse();
}

}  // namespace Orvex
