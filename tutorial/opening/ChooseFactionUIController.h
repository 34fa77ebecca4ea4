/*
 * Keeps what the faction choice has to remember between taps. A table ties each colour to its
 * banner and its totem, so that one loop serves all three, while the current choice and the state
 * tell how far the player has come.
 */
#pragma once

#include "app/screens/Screen.h"
#include "guide/TutorialHandSequencer.h"
#include "tutorial/opening/FactionBanner.h"

namespace Engine {
class Camera;
class Texture;
}  // namespace Engine

namespace Orvex {

class AvatarStudio;
class Deals;
class InventoryApi;
class MapLook;
class ModuleSpawner;
class PlayerApi;

// Newcomers choose their faction. Whoever opened the screen closes it after `FactionChosenSignal`.
class ChooseFactionUIController : public Screen {
public:
    enum class SelectState { Unselected, Selected, Unconfirmed, Confirmed };

    void OnTeamChosen(Faction::FactionColor faction);
    SelectState State() const { return _selectedState; }

    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;
    // Does nothing, so the back key can't leave the choice unmade.
    void OnBackKey() override {}

private:
    struct Choice {
        Faction::FactionColor faction;
        // Points at one of the slots below, so it holds only as long as this screen.
        Slot<FactionBanner>* banner;
        float home;     // where its totem stands
        float forward;  // how far it moves aside while it is in front
        // Empty until PlaceTotems has run.
        Ref<Node> world3dTotem = {};
    };

    void PlaceTotems();
    void DoOnSelect3dTotemAnimation();
    Task<> OnConfirmPressed();
    void SetChoosing(bool choosing);

    Slot<Picture> _totems{this, "totems"};
    Slot<FactionBanner> _blue{this, "blue"}, _yellow{this, "yellow"}, _red{this, "red"};
    Slot<Label> _txtDescription{this, "txtDescription"};
    Slot<Button> _btnConfirm{this, "btnConfirm"};
    Inject<AvatarStudio> _studio;
    Inject<Deals> _deals;
    Inject<InventoryApi> _inventoryApi;
    Inject<MapLook> _look;
    Inject<ModuleSpawner> _modules;
    Inject<PlayerApi> _playerApi;

    std::vector<Choice> _factionBanners;
    Ref<Node> _stage;
    TutorialHand _hand;
    // Zero until the first OnTeamChosen.
    Faction::FactionColor _factionChoice{};
    SelectState _selectedState = SelectState::Unselected;
    // Set at the end of OnStart, after the choice made in advance.
    bool _trackTaps = false;
};

}  // namespace Orvex
