/*
 * Runs the ceremony for a season that has ended. The first Celebrate loads the standings through
 * Begin, which also hangs the labels, the winner and the end of the show on events of the podium.
 * From then on those events drive what appears, while Celebrate only waits for taps. Both share
 * two flags: one keeps the setup from happening twice, the other says whether a tap hurries the
 * podium or leaves.
 */
#include "progression/season/SeasonsEndCeremonyController.h"

#include "app/localization/LocalizationManager.h"
#include "app/screens/Tapped.h"
#include "progression/season/FinalStandings.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "runtime/media/SoundManager.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerApi.h"

namespace Orvex {

Task<> SeasonsEndCeremonyController::Celebrate(std::string seasonId, std::string title) {
    _continueButton->SetInteractable(false);
    _ended->SetText(_texts->Format("{0} has ended", title));
    // The flag is set before the wait, so a second call doesn't hang the same handlers on the
    // podium again.
    if (!std::exchange(_hasBegun, true)) co_await Begin(seasonId);
    _continueButton->SetInteractable(true);
    for (bool hasSeenEnough = false; !hasSeenEnough;) {
        co_await Tapped(*this, *_continueButton);
        // Before "Over" a tap only hurries the podium and the loop waits for another. The flag
        // stays set afterwards, so on a later visit one tap is enough.
        hasSeenEnough = _continueExitsScreen;
        if (!hasSeenEnough) _podium->Hurry();
    }
    _podium->Dim();
    for (const char* sound : {"gn_season_end_celebration_intro", "gn_season_end_celebration_intro_banner"})
        _sound->StopSfx(sound);
}

Task<> SeasonsEndCeremonyController::Begin(std::string seasonId) {
    const std::pair<const char*, FactionScore*> labels[] = {
        {"First", _first.Get()}, {"Second", _second.Get()}, {"Third", _third.Get()}};
    for (Element* part : {static_cast<Element*>(_podium.Get()), static_cast<Element*>(_winner.Get())})
        part->SetAlpha(0);
    for (const auto& [event, label] : labels) label->SetAlpha(0);
    _continueButton->SetTextKey("Go on");

    co_await _inventory->RequestInventoryAndPoiCollection();
    const Standings standings = co_await FinalStandings(*this, LeaderboardRankingType::Global, "", seasonId);
    const auto own = _playerApi->PlayerFaction();
    const Inventory::AvatarProto somebody;
    // Only the guest of the player's own faction wears the player's avatar, the others get an
    // empty one.
    const auto guest = [&](size_t i) {
        const auto faction = standings.places[i].faction;
        return Podium::Guest{faction == own ? _inventoryManager->Avatar() : somebody, faction};
    };
    _podium->Show({guest(0), guest(1), guest(2)}, standings.Leader());
    for (size_t i = 0; i < std::size(labels); ++i) {
        const auto& [event, label] = labels[i];
        label->Show(standings.places[i].faction, standings.places[i].score);
        _podium->Event(event).Add(*this, [label] { Fade(*label, 1, 0.25f); });
    }
    // The standings are copied into the handler, as the event can come when this coroutine and its
    // locals are gone.
    _podium->Event("Winner").Add(*this, [this, standings] { ShowWinner(standings); });
    _podium->Event("Over").Add(*this, [this] {
        _continueExitsScreen = true;
        _continueButton->SetTextKey("See what you did");
    });
    Fade(*_podium, 1, 0.5f);
}

void SeasonsEndCeremonyController::ShowWinner(const Standings& standings) {
    const auto winner = standings.Leader();
    _winner->SetText(winner ? _texts->Format("{0} win!", _texts->GetTeamNameByColor(winner))
                            : _texts->Text("It's a tie!"));
    Fade(*_winner, 1, 0.25f);
    PunchScale(_winner->Host(), glm::vec3(0.2f), 0.6f);
    _podium->Celebrate(winner);
}

}  // namespace Orvex
