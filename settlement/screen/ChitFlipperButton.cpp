/*
 * Offers the chit flipper and carries it out. A tap fires a ChitFlipperBoost that begins the
 * choice and opens the placement screen; a later signal with a tile id makes Flip send the
 * request. The beginning signal sets _isMayor, which then decides between the mayor's boost and a
 * card.
 */
#include "settlement/screen/ChitFlipperButton.h"

#include "app/screens/ScreenSignals.h"
#include "economy/EconomySignals.h"
#include "economy/boosts/BoostKinds.h"
#include "economy/boosts/ChitFlipperPlacementScreen.h"
#include "economy/cards/DevCardCollection.h"
#include "protocol/inventory/HexModifier.pb.h"
#include "protocol/player/ClientEntity.pb.h"
#include "protocol/world/SettlementInfo.pb.h"
#include "rpc/PingApi.h"
#include "rpc/UntilAnswered.h"
#include "rpc/gamemaster/KnownIds.h"
#include "services/inventory/CardApi.h"
#include "services/inventory/Deals.h"
#include "services/player/PlayerApi.h"
#include "settlement/board/SettlementModel.h"

namespace Orvex {

void ChitFlipperButton::OnCreate() {
    Clicked.Add(*this, [this] {
        Fire(ChitFlipperBoost{.Begin = true, .AsMayor = MayorsBoost() == Office::Due});
        Fire(OpenScreenSignal{kChitFlipperPlacement});
    });
    On(&ChitFlipperButton::OnBoost);
}

// None unless the player is first in the council list. Used once their tenure counts a boost,
// otherwise Due, also when they have no tenure entry.
ChitFlipperButton::Office ChitFlipperButton::MayorsBoost() const {
    const auto& town = _model->Record();
    const std::string& id = _playerApi->Player().player_id();
    if (town.city_council_player_ids().empty() || town.city_council_player_ids(0) != id) return Office::None;
    const auto tenure = town.tenure_per_player().find(id);
    return tenure != town.tenure_per_player().end() && tenure->second.num_boosts() ? Office::Used
                                                                                   : Office::Due;
}

void ChitFlipperButton::Offer(bool isOffered, bool isOneRunning) {
    const int held = _collection->CountHeld(Known::Cards.ChitWildcard);
    const Office boost = MayorsBoost();
    // A due boost counts even while another wildcard runs. With none running, a mayor who has used
    // theirs and holds no card still sees the button, but it reads "Used" and can't be pressed.
    const bool hasUse = boost == Office::Due || (!isOneRunning && (boost == Office::Used || held));
    Show(isOffered && _model->Kind().isShared && hasUse);
    SetInteractable(boost == Office::Due || held);
    _count->Show(boost != Office::Due);
    held ? _count->SetText("x" + std::to_string(held)) : _count->SetTextKey("Used");
}

void ChitFlipperButton::OnBoost(const ChitFlipperBoost& signal) {
    if (signal.Begin)
        _isMayor = signal.AsMayor;
    else if (!signal.TileId.empty())
        Flip(signal.TileId);
}

// Takes the id by value, as the signal it comes from may be gone after the first wait.
Task<> ChitFlipperButton::Flip(std::string tileId) {
    const std::string place = _model->PoiId();
    const auto uids = _collection->UidsOf(Known::Cards.ChitWildcard, 1);
    // A copy, since another signal may change _isMayor during the waits.
    const bool isMayor = _isMayor;
    BasePlatformApiResponse reply;
    if (isMayor)
        reply =
            co_await _deals->Make([&] { return _cards->ApplySettlementChitFlipperAsMayor(place, tileId); });
    else if (!uids.empty())
        reply =
            co_await _deals->Make([&] { return _cards->ApplySettlementChitFlipper(uids[0], place, tileId); });
    // Asks for the town anew before MayorsBoost is consulted again below: a boost still Due then
    // was not spent.
    const auto ask = [&] { return _ping->GetMapObjectById(place, nullptr); };
    co_await UntilAnswered(*this, ask);
    // What the mayor does costs nothing: the town tells whether it was done.
    if (!isMayor || MayorsBoost() == Office::Due) _deals->TellIfLost(reply);
}

}  // namespace Orvex
