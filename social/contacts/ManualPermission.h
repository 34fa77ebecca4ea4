#pragma once

#include "app/screens/Dialog.h"
#include "engine/ui/Widgets.h"
#include "social/contacts/NativeRequestService.h"

namespace Engine {
class Files;
}

namespace Orvex {

class AppInfoList;
class SocialTexts;

struct ManualPermissionInstruction {
    std::string InstructionSprite, InstructionTextKey;
};
using ManualPermissionInstructions = std::vector<ManualPermissionInstruction>;

// How the player gives the game a permission in the phone's settings, as content/permissions.json tells it
// for each kind of phone.
class ManualPermissionInfoList : public Service {
public:
    struct PermissionInfo {
        std::string PermissionType, TitleKey, DescriptionKey;
    };
    struct VersionInfo {
        std::string PermissionType;
        bool IsDefault = false;
        int minOsVersion = 0, maxOsVersion = 0;  // Android
        std::vector<std::string> OsVersions;     // iOS
        ManualPermissionInstructions Instructions;
    };
    std::vector<PermissionInfo> PermissionInfoList;
    std::vector<VersionInfo> AndroidInfoList, IosInfoList;

    void OnCreate() override;
    const PermissionInfo* GetPermissionInfo(PermissionType type) const;
    // Of several that fit the last one counts, and without any the default.
    ManualPermissionInstructions GetAndroidInstructions(PermissionType type, int osVersion) const;
    ManualPermissionInstructions GetIosInstructions(PermissionType type, std::string_view osVersion) const;

private:
    Inject<Files> _files;
};

// Tells that, and leads to the phone's settings. False if the player doesn't want to go there.
class ManualPermission : public Dialog {
public:
    Task<bool> Run(PermissionType type);

private:
    Slot<Label> _title{this, "title"}, _description{this, "description"};
    Slot<Column> _steps{this, "steps"};
    Slot<Button> _settingsButton{this, "phoneSettingsButton"}, _declineButton{this, "declineButton"};
    Inject<AppInfoList> _apps;
    Inject<ManualPermissionInfoList> _infos;
    Inject<NativeRequestService> _phone;
    Inject<SocialTexts> _texts;
};

}  // namespace Orvex
