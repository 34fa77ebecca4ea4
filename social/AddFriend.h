/*
 * Declares the friend code screen with its widgets and services. OnCreate wires the buttons and
 * the entry, OnOpen fills in the player and their code, and the tasks do what has to wait for an
 * answer.
 */
#pragma once

#include "app/screens/Screen.h"
#include "app/startup/Tolka2DController.h"
#include "app/widgets/FactionVisuals.h"
#include "engine/motion/Tween.h"
#include "social/CodeEntry.h"

namespace Engine {
class StoredSettings;
}

namespace Orvex {

// Names are enough for the Inject members here; AddFriend.cpp includes the full types.
class Friends;
class GameMasterTemplateUpdate;
class InventoryManager;
class PlayerApi;
class PlayerInventoryUpdate;
class ProfileTextureGenerator;
class SocialApi;

namespace PlatformAPI {
class LocalizationManager;
}

// The player's own code, and a field for somebody else's. A code has twelve digits.
class AddFriend : public Screen {
public:
    void OnCreate() override;
    void OnOpen() override;

private:
    void ShowOwner();
    // Even with makeNew false it may end in a new code, if the first request is refused.
    Task<> ShowCode(bool makeNew);
    Task<> ChangeCode();
    // Takes the code by value, since the task can outlast the caller's string.
    Task<> Send(std::string code);

    Slot<Button> _backButton{this, "backButton"}, _copyButton{this, "copyButton"},
        _newCodeButton{this, "newCodeButton"}, _privacyButton{this, "privacyButton"};
    Slot<Picture> _portrait{this, "portrait"};
    Slot<UI::FactionImage> _faction{this, "faction"};
    Slot<Label> _level{this, "level"}, _owner{this, "owner"}, _code{this, "code"},
        _sentNote{this, "sentNote"};
    Slot<CodeEntry> _entry{this, "entry"};
    Slot<Tolka2DController> _tolka{this, "tolka"};

    Inject<Device> _device;
    Inject<Friends> _all;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<InventoryManager> _inventoryManager;
    Inject<PlayerApi> _playerApi;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<PlatformAPI::LocalizationManager> _texts;
    Inject<SocialApi> _social;
    Inject<StoredSettings> _settings;
    // Empty until OnCreate makes it.
    Ref<ProfileTextureGenerator> _portraits;
    // Kept so that the next invitation can stop it.
    Tween _hidingNote;
};

}  // namespace Orvex
