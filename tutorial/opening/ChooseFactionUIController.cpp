/*
 * Shows three banners over a picture of three totems, which a camera of its own renders into a
 * texture. A tap goes through OnTeamChosen, which marks the choice and moves the totems only if
 * the choice is new. Confirming locks the buttons and sends the choice to the server; a failed
 * reply unlocks them again, a good one leads to FactionChosenSignal once the player data holds a
 * faction. The table of choices ties it together, so OnCreate fills it before it hooks up the taps
 * and places the totems.
 */
#include "tutorial/opening/ChooseFactionUIController.h"

#include "avatar/AvatarSignals.h"
#include "avatar/AvatarStudio.h"
#include "engine/core/Euler.h"
#include "engine/render/Camera.h"
#include "engine/render/Texture.h"
#include "engine/text/Format.h"
#include "guide/ModuleSpawner.h"
#include "guide/TutorialSteps.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "services/inventory/Deals.h"
#include "services/inventory/InventoryApi.h"
#include "services/player/PlayerApi.h"
#include "world/looks/MapLook.h"

namespace Orvex {

using Faction::FactionColor;

static const ShownBy<ChooseFactionUIController> kRow{kChooseFaction};

constexpr const char* kSelect = "Select";
constexpr const char* kConfirm = "Confirm";
constexpr const char* kIsThisYours = "Is this your faction?";

void ChooseFactionUIController::OnCreate() {
    _factionBanners = {{Faction::RED, &_red, 8.3f, -0.84f},  // beyond the eagle's wings
                       {Faction::BLUE, &_blue, -8.3f, 0.71f},
                       {Faction::YELLOW, &_yellow, 0, 0}};
    _red->Show(Faction::RED, "They stick together.");
    _blue->Show(Faction::BLUE, "They never give up.");
    _yellow->Show(Faction::YELLOW, "They see far ahead.");
    // The colour is copied into the handler, because `choice` is gone by the time somebody taps.
    for (const Choice& choice : _factionBanners)
        OnTap((*choice.banner)->button, [this, faction = choice.faction] { OnTeamChosen(faction); });
    OnTap(_btnConfirm, &ChooseFactionUIController::OnConfirmPressed);
    KeepFromSecondTap(*_btnConfirm, 30);  // from those who tap on through the words before it
    _btnConfirm->SetTextKey(kSelect);
    _btnConfirm->Hide();
    PlaceTotems();
    _inventoryApi->AddPlayerCompletedTutorialStep(std::string(MainTutorialSteps::CORE_FTUE_FACTION_CHOSEN) +
                                                  "_START");
}

void ChooseFactionUIController::OnStart() {
    // Yellow is chosen in advance, so there is something to confirm from the start. This comes
    // before _trackTaps is set and so isn't reported as a tap.
    OnTeamChosen(Faction::YELLOW);
    _hand = _modules->Hand(_yellow->foot->Host(), 0.5f);
    _trackTaps = true;
}

void ChooseFactionUIController::OnDestroy() {
    if (_stage) _stage->Destroy();
}

void ChooseFactionUIController::PlaceTotems() {
    _stage = _studio->AddStage("ChooseFaction");
    _stage->SetLocalRotation(FromEuler({0, 180, 0}));  // into the light: totems look to the south
    auto& camera = _stage->Create<Camera>();
    camera.Host().SetLocalPosition({0, 6.2f, -28});
    camera.Host().SetLocalRotation(FromEuler({7, 0, 0}));
    camera.fieldOfView = 30;
    camera.clear = Camera::Clear::Color;
    camera.background = kClear;
    camera.shadows = false;
    camera.target = Texture::CreateTarget({1080, 620}, 4);
    _totems->SetTexture(camera.target);
    // Not const: the totem is written back into the table, where DoOnSelect3dTotemAnimation finds
    // it.
    for (Choice& choice : _factionBanners) {
        const auto model = _look->Model(&MapModels::Totem, MapModels::Animal(choice.faction));
        choice.world3dTotem = _look->Put(*_stage, model, Use::Now, choice.faction);
        choice.world3dTotem->SetLocalPosition({choice.home, 0, 0});
    }
}

void ChooseFactionUIController::OnTeamChosen(FactionColor faction) {
    if (_trackTaps)
        _inventoryApi->AddPlayerCompletedTutorialStep(
            Format(MainTutorialSteps::CORE_FTUE_FACTION_TYPE_TAPPED, FactionColor_Name(faction)));
    // Still zero on the call from OnStart, when there is no hand to end yet. From the next choice
    // on, the hand has done its work.
    if (_factionChoice) _hand.End();
    _factionChoice = faction;
    _btnConfirm->Show();
    bool isNew = false;
    for (const Choice& choice : _factionBanners) {
        const bool chosen = choice.faction == faction;
        // Has to be asked before SetSelected, which would make the chosen banner look as if it had
        // been selected all along.
        isNew |= chosen && !(*choice.banner)->IsSelected();
        (*choice.banner)->SetSelected(chosen);
    }
    // A second tap on the same banner ends here, though it has been reported above.
    if (!isNew) return;
    _selectedState = SelectState::Selected;
    DoOnSelect3dTotemAnimation();
    _txtDescription->SetTextKey(kIsThisYours);
    _btnConfirm->SetTextKey(kConfirm);
    _btnConfirm->SetInteractable(true);
}

void ChooseFactionUIController::DoOnSelect3dTotemAnimation() {
    for (const Choice& choice : _factionBanners) {
        const bool chosen = choice.faction == _factionChoice;
        (*choice.banner)->SetFocus(chosen);
        // The chosen totem comes four units nearer to the camera, which stands at z -28, and a
        // little aside. Red goes from x 8.3 to 8.3 - 0.84 = 7.46, while the other two return to
        // their homes.
        MoveLocal(*choice.world3dTotem, {choice.home + (chosen ? choice.forward : 0), 0, chosen ? -4 : 0},
                  0.3f);
    }
}

void ChooseFactionUIController::SetChoosing(bool choosing) {
    for (const Choice& choice : _factionBanners) (*choice.banner)->button->SetInteractable(choosing);
    _btnConfirm->SetInteractable(choosing);
}

Task<> ChooseFactionUIController::OnConfirmPressed() {
    _hand.End();
    _txtDescription->SetTextKey("One moment ...");
    _selectedState = SelectState::Unconfirmed;
    SetChoosing(false);
    // OnTeamChosen can change the member during the waits below. The signal has to name the
    // faction that was sent.
    const FactionColor faction = _factionChoice;
    const auto reply = co_await _playerApi->ChangeFaction(faction);
    if (!reply.Success()) {
        _deals->TellIfLost(reply);
        // Put back by hand: the banner is still selected, so another tap on it would return early
        // in OnTeamChosen and leave the waiting text.
        _txtDescription->SetTextKey(kIsThisYours);
        SetChoosing(true);
        _selectedState = SelectState::Selected;
        co_return;
    }
    co_await _playerApi->GetPlayer(true);
    // Opening reads PlayerFaction() right after the signal, so a good reply alone isn't enough.
    // Asks again each second, without a limit, and the buttons stay locked meanwhile.
    while (!_playerApi->PlayerFaction()) {  // the settlement comes with it
        co_await Seconds(1);
        co_await _playerApi->GetPlayer(true);
    }
    Fire(FactionChosenSignal{faction});
}

}  // namespace Orvex
