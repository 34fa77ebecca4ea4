/*
 * Chooses and runs the screen shown between two seasons. OnOpen starts Play, which alternates
 * ceremony and results where the layout has a ceremony, and has FollowSeason repeat every second
 * to set the countdown and the join button from the season data. Join holds that upkeep off
 * through _isJoining while it works, then either goes back or hands over to FollowSeason again.
 * Explorer points are claimed after the first ceremony, or after joining where there is none.
 */
#include "progression/season/BetweenSeasonsUi.h"

#include "app/localization/LocalizationManager.h"
#include "app/screens/Tapped.h"
#include "progression/season/SeasonStarters.h"
#include "progression/season/SeasonStatusController.h"
#include "protocol/progression/Season.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/Epoch.h"
#include "services/player/PlayerProfileManager.h"
#include "services/season/SeasonUtility.h"

namespace Orvex {

static const ScreenEntry kRow{kBetweenSeasons,
                              [](Node& node) -> Screen& {
                                  // The gate is asked first, so a player without seasons gets the
                                  // locked screen whatever the feature flag says.
                                  if (!node.Scope().Get<PlayerProfileManager>().IsOpen(Gate::Seasons))
                                      return node.Add<BetweenSeasonsLockedUi>();
                                  const auto& settings = node.Scope().Get<GameMasterTemplateUpdate>();
                                  if (settings.IsFeatureEnabled(FeatureFlags::BETWEEN_SEASONS_V2))
                                      return node.Add<BetweenSeasonsUi>();
                                  return node.Add<BetweenSeasonsUi_V1>();
                              },
                              {.isBusy = true}};

void BetweenSeasonsUi::OnCreate() {
    OnTap(_joinButton, &BetweenSeasonsUi::Join);
    KeepFromSecondTap(*_joinButton);  // whoever has joined can't take cards along any more
    if (_shareButton) OnTap(_shareButton, [this] { Open(kSeasonShare); });
    if (_cardsButton) OnTap(_cardsButton, [this] { Open(kJoinSeasonInventory); });
    if (_explorerPoints) _explorerPoints->Host().SetActive(false);
    _notice->Hide();
}

void BetweenSeasonsUi::OnOpen() {
    _title->SetText(_texts->Format("{0} has ended", _texts->Text(_season->Ended().title())));
    if (_own) _own->Show();
    if (_ceremony) Play();
    FollowSeason();
    DelayedCall(*this, 1, [this] { FollowSeason(); }).SetLoops(-1);
}

// From the choice of cards, perhaps with the season joined.
void BetweenSeasonsUi::OnReturn() {
    if (_season->IsJoined()) DelayedCall(*this, 0, [this] { GoBack(); });
}

// Back and forth between the ceremony and the results.
Task<> BetweenSeasonsUi::Play() {
    // Copies, because the loop stays suspended for long stretches and the season data can be read
    // anew meanwhile.
    const std::string season = _season->Ended().id(), title = _texts->Text(_season->Ended().title());
    for (bool isFirst = true;; isFirst = false) {
        _results->SetAlpha(0);
        _results->SetShown(false);
        _ceremony->Host().SetActive(true);
        co_await _ceremony->Celebrate(season, title);
        // Replaying the ceremony must not count the points again.
        if (isFirst) co_await ClaimExplorerPoints(season);
        _results->SetShown(true);
        _results->SetAlpha(0);
        AwaitSecondTap();
        Tween covering = Fade(*_results, 1, 0.5f);
        // The ceremony stays active beneath the results until they have faded in completely, so no
        // gap shows between the two.
        covering.OnComplete([this] { _ceremony->Host().SetActive(false); });
        co_await Tapped(*this, *_ceremonyButton);
        // On a tap within the half second of the fade, its completion would otherwise hide the
        // ceremony that the next round has just activated.
        covering.Kill();
    }
}

Task<> BetweenSeasonsUi::ClaimExplorerPoints(std::string season) {
    if (_gates->IsOpen(Gate::ExplorerPoints)) co_await CountExplorerPoints(season);
}
// Shows the panel in place of the ceremony and waits until the player is through with it. A layout
// without the panel skips the step.
Task<> BetweenSeasonsUi::CountExplorerPoints(std::string season) {
    if (!_explorerPoints) co_return;
    _explorerPoints->Host().SetActive(true);
    if (_ceremony) _ceremony->Host().SetActive(false);
    co_await _explorerPoints->Claim(season);
    _explorerPoints->Host().SetActive(false);
}

// The first generation knows no last season.
bool BetweenSeasonsUi::IsFinal() const {
    return _ceremony && _gameMaster->IsFeatureEnabled(FeatureFlags::FINAL_SEASON);
}

void BetweenSeasonsUi::FollowSeason() {
    // The season may already count as joined while Join is still showing the explorer points;
    // going back now would cut them off.
    if (_isJoining) return;
    if (_season->IsJoined()) return GoBack();  // from the choice of cards, late
    if (IsFinal()) {
        _next->SetText("");
        _countdown->Hide();
        _cardsButton->Hide();
        return _joinButton->SetTextKey("Finish");
    }
    const auto& next = _season->Upcoming();
    const int64_t now = Utils::Epoch::CurrentLong(), wait = next.start_time() - now;
    // An upcoming season that has already ended means the data is stale. It is read anew, and the
    // Running check keeps the one-second timer from starting a second read on top of the first.
    const bool isOver = !next.id().empty() && next.end_time() <= now;
    if (isOver && !_reading.Running()) _reading = _season->ReadAnew();
    // With a start at 1000, a time of 940 leaves a wait of 60: known, but not yet open, so the
    // countdown runs. At 1000 the wait is 0 and joining opens. An empty id counts as unknown.
    const bool isKnown = !next.id().empty() && !isOver, canJoin = isKnown && wait <= 0;
    const std::string title = _texts->Text(next.title());
    _next->SetText(canJoin   ? _texts->Format("{0} has begun", title)
                   : isKnown ? _texts->Format("{0} begins in", title)
                             : _texts->Text("The next season will be announced soon."));
    _countdown->Show(isKnown && !canJoin);
    _countdown->SetText(
        _texts->ToShortDHMS(std::chrono::seconds(std::max<int64_t>(wait, 0)), "<size=60%>{0}</size>"));
    _joinButton->SetInteractable(canJoin);
    _joinButton->SetText(canJoin ? _texts->Text("Join the season") : _texts->Text("Waiting") + "...");
    if (_cardsButton) _cardsButton->SetInteractable(canJoin);
}

Task<> BetweenSeasonsUi::Join() {
    if (IsFinal()) {
        _notice->SetStyle("center");
        _notice->SetTextKey("That was the last season. Thank you for playing!");
        _notice->Show();
        co_return;
    }
    if (_cardsButton) {
        // Asked only where cards can be taken along. Declining leaves before anything has changed.
        const bool isSure = co_await _starters->IsSure(*this);
        if (!isSure) co_return;
    }
    _isJoining = true;
    _notice->Hide();
    _joinButton->SetInteractable(false);
    // Taken before joining, so the claim below is for the season shown here, whatever joining does
    // to the season data.
    const std::string ended = _season->Ended().id();
    const bool isJoined = co_await _starters->Join();
    // With a ceremony, Play has this job; without one, this is the place where the points are
    // claimed.
    if (isJoined && !_ceremony) co_await ClaimExplorerPoints(ended);
    // Must be cleared before FollowSeason, which would otherwise return at once and leave the
    // button disabled after a failed attempt.
    _isJoining = false;
    _notice->Show(!isJoined);
    if (isJoined)
        GoBack();
    else
        FollowSeason();
}

void BetweenSeasonsUi_V1::OnCreate() {
    BetweenSeasonsUi::OnCreate();
    _places->Host().SetActive(false);
}

// Leaves the panel up when done, since Join goes back right afterwards.
Task<> BetweenSeasonsUi_V1::CountExplorerPoints(std::string season) {
    _places->Host().SetActive(true);
    co_await _places->Claim(season);
}

}  // namespace Orvex
