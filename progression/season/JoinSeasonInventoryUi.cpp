/*
 * Lets the player pick cards for the next season and join it. A tap on a card goes through
 * SeasonStarters::Toggle, and Refresh then redraws the cards and the count from that service, so
 * this screen holds no choice of its own. Join asks first, then joins, and leaves the screen only
 * when that worked.
 */
#include "engine/text/Format.h"
#include "progression/almanac/AlmanacDisplayUi.h"
#include "progression/season/BetweenSeasonsUi.h"
#include "progression/season/SeasonStarters.h"
#include "protocol/player/Card.pb.h"

namespace Orvex {

// The cards with which the player begins the next season.
class JoinSeasonInventoryUi : public Screen {
    void OnCreate() override;
    void OnOpen() override { Refresh(); }

    void Refresh();
    Task<> Join();

    Slot<Button> _backButton{this, "backButton"}, _joinButton{this, "joinButton"};
    Slot<Label> _selectionCount{this, "selectionCount"}, _notice{this, "notice"};
    Slot<AlmanacDisplayUi> _cards{this, "cards"};
    Inject<SeasonStarters> _starters;
};
static const ShownBy<JoinSeasonInventoryUi> kRow{kJoinSeasonInventory, {.isBusy = true}};

void JoinSeasonInventoryUi::OnCreate() {
    OnTap(_backButton, &JoinSeasonInventoryUi::GoBack);
    OnTap(_joinButton, &JoinSeasonInventoryUi::Join);
    _notice->Hide();
    _cards->Selected.Add(*this, [this](const Card::CardProto& card) {
        _starters->Toggle(card.id());
        // Toggle refuses a new card at the limit, so the display is read back rather than assumed.
        Refresh();
    });
    _cards->Asked.Add(*this, [this](const Card::CardProto& card) { Open(kAlmanacCard, {card.id()}); });
}

void JoinSeasonInventoryUi::Refresh() {
    _cards->ShowStarters();
    _selectionCount->SetText(Format("{0} / {1}", _starters->Chosen().size(), _starters->Most()));
}

Task<> JoinSeasonInventoryUi::Join() {
    const bool isSure = co_await _starters->IsSure(*this);
    if (!isSure) co_return;
    _notice->Hide();
    // Going back is blocked while the answer is awaited; after a failure the notice shows and the
    // screen stays open.
    _backButton->SetInteractable(false);
    const bool isJoined = co_await _starters->Join();
    _backButton->SetInteractable(true);
    _notice->Show(!isJoined);
    if (isJoined) GoBack();
}

}  // namespace Orvex
