/*
 * Declares the screen that joins one avatar to the controls that change it: three colour pickers,
 * tabs, a body shape panel and two sliding panels, one for buying and one for confirming. The
 * pickers, the pages and the premium panel know no avatar. They report through handler lists such
 * as Picked, Chosen, Bought and Closed, and the state that spans them, like the clothes on offer
 * and the unsaved mark, is kept here.
 */
#pragma once

#include "app/screens/Screen.h"
#include "avatar/AvatarSignals.h"
#include "avatar/CustomUiAvatar.h"
#include "avatar/creation/BodyShapePanel.h"
#include "avatar/creation/CharacterCreationCamera.h"
#include "avatar/creation/CharacterCreationColorPicker.h"
#include "avatar/creation/CharacterCreationConfirmPanel.h"
#include "avatar/creation/CharacterCreationPremiumPanel.h"
#include "avatar/creation/CharacterCreationTabController.h"
#include "engine/core/Flow.h"

namespace Orvex {

class Choices;
class InventoryManager;
class NewGame;
class OrvexTelemetry;
class PlayerApi;
class PlayerProfileManager;
class ProfileTextureGenerator;

// The player chooses what their figure looks like.
class CharacterCreation : public ScreenFor<Choosing> {
public:
    void OnCreate() override;
    void OnOpen(const Choosing& when) override;
    void OnReturn() override {}
    void OnBackKey() override;

private:
    using Clothes = std::vector<const Gmt::ClothingProto*>;

    // Goes through the slot at each call instead of keeping a pointer, so the slot must be filled
    // before the first use.
    AvatarContainer& Avatar() const { return *_currentAvatar->CharacterContainer(); }
    void InitializeColorPickers();
    void DrawPieces();
    Task<> DrawAnew();
    // Those for sale come first.
    Clothes ItemsOf(AvatarContainer::Channel channel) const;
    bool IsPremium(const Gmt::ClothingProto& item) const;
    void RefreshMarks();

    void ClothingItemSelected(const Gmt::ClothingProto& item);
    void BodyShapeSelected(int index);
    // Takes off what was only tried on.
    void ResetClothingItem();
    void Randomize();
    void Changed();

    void ConfirmClose();
    void ConfirmSave();
    Task<> Save();

    Slot<CustomUiAvatar> _currentAvatar{this, "currentAvatar"};
    // A picker keeps a pointer to the gradient it gets in Initialize, so that gradient has to
    // outlive it.
    Slot<CharacterCreationColorPicker> _skinColor{this, "skinColor"}, _hairColor{this, "hairColor"},
        _eyeColor{this, "eyeColor"};
    Slot<CharacterCreationTabController> _tabs{this, "tabs"};
    // Its Closed also runs when the store doesn't list the item, so a handler must expect it
    // without a tap.
    Slot<CharacterCreationPremiumPanel> _premiumPanel{this, "premiumPanel"};
    Slot<BodyShapePanel> _bodyShapePanel{this, "bodyShapePanel"};
    Slot<CharacterCreationConfirmPanel> _confirmPanel{this, "confirmPanel"};
    Slot<Button> _randomButton{this, "randomButton"}, _closeButton{this, "closeButton"},
        _saveButton{this, "saveButton"};

    Inject<BodyShapeMappings> _bodyShapes;
    Inject<Choices> _choices;
    Inject<ClothingMappings> _clothes;
    Inject<UniversalAvatarSettings> _colors;
    Inject<GameMasterTemplateUpdate> _gmt;
    Inject<InventoryManager> _inventoryManager;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<PlayerApi> _playerApi;
    Inject<PlayerProfileManager> _gates;
    Inject<NewGame> _newGame;
    Inject<OrvexTelemetry> _telemetry;

    Ref<ProfileTextureGenerator> _pictures;
    Ref<CharacterCreationCamera> _camera;
    std::vector<Ref<CharacterCreationTabUI>> _pages;  // one for each channel, then the body's shape
    std::array<Clothes, 4> _items;
    Flow _drawing;
    // A bare pointer that keeps nothing alive; null while there is nothing to go back to.
    const Gmt::ClothingProto* _beforePreview = nullptr;
    // With five shapes, 0 to 4 name a shape and 5 stands for a body of its own.
    int _bodyShape = 0;  // one past the last for a body of its own
    Faction::FactionColor _faction = Faction::UNSET_FACTION;
    bool _tutorial = false, _unsaved = false;
};

}  // namespace Orvex
