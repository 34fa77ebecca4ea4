/*
 * Shows one kind of boost: its remaining time and, at a place, who started it, or else a button to
 * use a card or to buy one. Show sets the kind and the place, after which signals lead to Refresh
 * for the buttons and the starter, while a timer calls the cheaper Tick for time and bar alone.
 * Refresh calls Tick first, because all it shows depends on the `_left` that Tick stores. The info
 * panel hangs on the widget and gets its time from Tick too.
 */
#include "economy/boosts/BoostWidget.h"

#include "economy/EconomySignals.h"
#include "economy/cards/CardDeals.h"
#include "economy/cards/CardText.h"
#include "economy/cards/CardView.h"
#include "economy/cards/DevCardCollection.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "rpc/PingApi.h"
#include "rpc/UntilAnswered.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "services/inventory/CardApi.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerApi.h"

namespace Orvex {

std::string BoostTimeText(int seconds) {
    // From an hour on, seconds are dropped: 3725 becomes 62 minutes and reads "1:02". Below that
    // they are kept: 125 reads "2:05", and 3599 still "59:59".
    const int whole = seconds >= 3600 ? seconds / 60 : seconds;  // of which 60 make the next
    return Format("{0}:{1:00}", whole / 60, whole % 60);
}

void BoostInfoPanel::OnCreate() {
    _closeButton->Clicked.Add(*this, [this] { Host().SetActive(false); });
}

// One panel is open at a time across all widgets, as `_open` is shared: the previous one is
// switched off first, which also kills its timer through OnDisable. The time isn't set here but
// arrives with the widget's next Tick that sees a change.
void BoostInfoPanel::Show(const Card::CardProto& card) {
    if (_open && _open.Get() != this) _open->Host().SetActive(false);
    _open = this;
    Host().SetActive(true);
    _title->SetTextKey(TitleOf(card));
    _text->SetText(DescriptionOf(card, *_texts, *_gameMaster));
    _picture->SetIcon(MarkOf(card));
    constexpr float kSeconds = 5;
    _life = DelayedCall(*this, kSeconds, [this] { Host().SetActive(false); });
}

void BoostWidget::OnCreate() {
    _info->Host().SetActive(false);
    _useButton->Clicked.Add(*this, &BoostWidget::Use);
    _purchaseButton->Clicked.Add(*this,
                                 [this] { Fire(kIapShopDetail.With({BoostKindOf(_type).storeItemId})); });
    // The face opens and closes the panel. Without a card there is nothing to tell, so a tap then
    // opens nothing.
    _face->Clicked.Add(*this, [this] {
        if (_info->Host().Active())
            _info->Host().SetActive(false);
        else if (_card)
            _info->Show(*_card);
    });
}

void BoostWidget::Show(Modifier::ModifierType type, PlaceEntity place) {
    _type = type;
    _place = std::move(place);
    const auto& cards = _cards->CardList();
    const auto card = std::ranges::find(cards, type, &Card::CardProto::modifier_type);
    _card = card == cards.end() ? nullptr : &*card;
    _mark->SetIcon(_card ? MarkOf(*_card) : "boost");
    Refresh();
}

void BoostWidget::OnEnable() {
    On<InventoryApiUpdatedSignal>(&BoostWidget::Refresh);
    On(&BoostWidget::OnPlace);
    On(&BoostWidget::OnActivity);
    // Twice a second, so that a new second is shown at most about half a second late.
    DelayedCall(*this, 0.5f, [this] { Tick(); }).SetLoops(-1);
    Refresh();
}

void BoostWidget::OnPlace(const StaticMapEntityUpdated& signal) {
    const PlaceEntity& known = signal.Response.Success() ? signal.Entity : signal.FallbackEntity;
    if (!known) return Log::Error("PoiBoost OnMapEntityUpdated failed");
    if (!_place || known->id() != _place->id()) return;
    _place = known;
    Refresh();
}

void BoostWidget::Refresh() {
    Tick();
    // An inactive card counts as not held, so its boost is offered for purchase and not for use.
    const int held = _card && !_card->inactive() ? _collection->CountHeld(_card->id()) : 0;
    _useButton->Show(!_left && held > 0);
    _useButton->SetText("×" + std::to_string(held));
    _purchaseButton->Show(!_left && !held);

    const auto* boost = _left && _place ? _boosts->Find(_type, *_place) : nullptr;
    const std::string starter = boost ? boost->player_id() : "";
    _userName->Show(boost);
    _userFaction->Show(boost);
    // Refresh runs on every inventory change, so the player is asked for only when the starter is
    // a different one.
    if (std::exchange(_starter, starter) != starter && boost) LoadPlayer(starter);
}

// The id is taken by value because it must outlive the caller while the answer is awaited.
Task<> BoostWidget::LoadPlayer(std::string playerId) {
    const auto ask = [&] { return _playerApi->GetPlayerInfo({&playerId, 1}); };
    const auto reply = co_await UntilAnswered(*this, ask);
    // Meanwhile the boost may have ended or been started by somebody else; a late answer must not
    // overwrite the newer name.
    if (playerId != _starter) co_return;
    const bool isKnown = reply.Success() && reply->players_size() > 0;
    _userName->SetText(isKnown ? reply->players(0).nickname() : "");
    if (isKnown) _userFaction->SetFaction(reply->players(0).faction());
}

void BoostWidget::Tick() {
    const int before = std::exchange(_left, _boosts->SecondsLeft(_type, _place));
    // True only on the one tick at which the time reaches zero, so the fresh inventory is
    // requested once and not twice a second.
    if (before && !_left) _inventory->RequestInventoryAndPoiCollection();
    _time->Show(_left > 0);
    _fill->Show(_left > 0);
    if (!_left || before == _left) return;
    const std::string time = BoostTimeText(_left);
    _time->SetText(time);
    if (_info->Host().Active()) _info->SetTime(time);
    // With 900 seconds left of a lifetime of 3600 the bar stands at 0.25. The lower bound of 1
    // prevents a division by zero when no lifetime is known.
    _fill->SetValue(float(_left) / float(std::max(_gameMaster->GetBoostLifetime(_type), 1)));
}

void BoostWidget::Use() {
    const auto uids = _collection->UidsOf(_card ? _card->id() : "", 1);
    if (uids.empty()) return;
    // Hidden before the deal starts, so that a second tap can't spend another copy; the next
    // Refresh decides whether it is shown again.
    _useButton->Hide();
    _cardDeals->Boost(uids[0], _place);
}

void BoostWidget::OnActivity(const BoostActivitySignal& signal) {
    constexpr double kMinInterval = 0.15;
    const double now = Loop().clock.realTime;
    // Signals in quick succession are thinned out: after a ripple, those within 0.15 seconds are
    // dropped. `_lastRipple` starts at -1, so the first one passes even at time 0.
    if (signal.Type != _type || now - _lastRipple < kMinInterval) return;
    _lastRipple = now;
    PunchScale(_face->Host(), glm::vec3(0.1f), 0.3f);
    _ripple->Seconds = signal.Duration;
    _ripple->Host().SetLocalScale(glm::vec3(signal.Scale));
    _ripple->CreateRipple({0, 0});
}

}  // namespace Orvex
