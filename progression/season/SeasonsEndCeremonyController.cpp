#include "progression/season/SeasonsEndCeremonyController.h"

#include "app/localization/LocalizationManager.h"
#include "app/screens/Tapped.h"
#include "app/widgets/ButtonBurstVFX.h"
#include "progression/season/FinalStandings.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "services/inventory/InventoryManager.h"
#include "services/player/PlayerApi.h"

namespace Orvex {

Task<> SeasonsEndCeremonyController::Celebrate(std::string seasonId, std::string title) {
    _continueButton->SetInteractable(false);
    _ended->SetText(_texts->Format("{0} has ended", title));
    const auto standings = co_await FinalStandings(*this, LeaderboardRankingType::Global, "", seasonId);
    const auto own = _players->PlayerFaction();
    const Inventory::AvatarProto somebody;
    const auto guest = [&](size_t i) {
        const auto faction = standings.places[i].faction;
        return Podium::Guest{faction == own ? _inventoryManager->Avatar() : somebody, faction};
    };
    _podium->Show({guest(0), guest(1), guest(2)});
    const std::string winner = _texts->GetTeamNameByColor(standings.places[0].faction);
    _winner->SetText(standings.Leader() ? _texts->Format("{0} win!", winner) : _texts->Text("It's a tie!"));
    FactionScore* const labels[] = {_first.Get(), _second.Get(), _third.Get()};
    for (size_t i = 0; i < 3; ++i) labels[i]->Show(standings.places[i].faction, standings.places[i].score);
    for (Element* part : {static_cast<Element*>(_podium.Get()), static_cast<Element*>(_winner.Get())}) {
        part->SetAlpha(0);
        Fade(*part, 1, 0.5f);
    }
    if (standings.Leader()) _winner->Host().Create<ButtonBurstVFX>();
    PunchScale(_winner->Host(), glm::vec3(0.12f), 0.6f).SetDelay(0.4f);
    _continueButton->SetInteractable(true);
    co_await Tapped(*this, *_continueButton);
}

}  // namespace Orvex
