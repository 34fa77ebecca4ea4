/*
 * Shows the player how to switch on a permission by hand in the phone's settings.
 * ManualPermissionInfoList reads titles and steps from a shipped file when it is created and picks
 * the ones for a permission and a system version. ManualPermission fills its dialog from them and
 * ends with true if the player chose to go to the settings. That says nothing of the permission
 * itself, which the caller has to check again.
 */
#include "social/contacts/ManualPermission.h"

#include "engine/core/Log.h"
#include "engine/device/Files.h"
#include "engine/device/Json.h"
#include "runtime/math/FirstOrNull.h"
#include "social/crossgame/AppInfoList.h"
#include "social/crossgame/SocialTexts.h"

namespace Orvex {

using InfoList = ManualPermissionInfoList;
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(ManualPermissionInstruction, InstructionSprite,
                                                InstructionTextKey)
static void from_json(const nlohmann::json& json, InfoList::PermissionInfo& info) {
    info = {json.value("PermissionType", ""), json.value("TitleKey", ""), json.value("DescriptionKey", "")};
}
static void from_json(const nlohmann::json& json, InfoList::VersionInfo& info) {
    // The values go in by position and must follow the order of the fields in VersionInfo. Keys
    // are matched by exact case, and a missing one gets the default given here, while a value of
    // the wrong type throws.
    info = {json.value("PermissionType", ""),
            json.value("IsDefault", false),
            json.value("minOsVersion", 0),
            json.value("maxOsVersion", 0),
            json.value("OsVersions", std::vector<std::string>()),
            json.value("Instructions", ManualPermissionInstructions())};
}

void ManualPermissionInfoList::OnCreate() {
    const auto file = LoadJson(_files->Shipped() / "permissions.json");
    // Without a proper file the lists stay as they were, and so does any single list the file
    // lacks.
    if (!file.is_object()) return;
    PermissionInfoList = file.value("PermissionInfoList", PermissionInfoList);
    AndroidInfoList = file.value("AndroidInfoList", AndroidInfoList);
    IosInfoList = file.value("IosInfoList", IosInfoList);
}

const InfoList::PermissionInfo* ManualPermissionInfoList::GetPermissionInfo(PermissionType type) const {
    // The file spells a permission by the name of its enum value, so renaming that value cuts it
    // off from its entries.
    return FirstOrNull(PermissionInfoList,
                       [&](const auto& info) { return info.PermissionType == EnumName(type); });
}

template <class Fits>
static ManualPermissionInstructions Choose(const std::vector<InfoList::VersionInfo>& all, PermissionType type,
                                           Fits fits) {
    // The last fitting entry wins: with ranges 29 to 30 and 30 to 33, version 30 gets the steps of
    // the second. The default steps in when nothing fits, and also when the chosen entry has no
    // steps.
    ManualPermissionInstructions found, otherwise;
    for (const auto& info : all) {
        if (info.PermissionType != EnumName(type)) continue;
        if (info.IsDefault) otherwise = info.Instructions;
        if (fits(info)) found = info.Instructions;
    }
    return found.empty() ? otherwise : found;
}
ManualPermissionInstructions ManualPermissionInfoList::GetAndroidInstructions(PermissionType type,
                                                                              int osVersion) const {
    return Choose(AndroidInfoList, type, [&](const VersionInfo& info) {
        return info.minOsVersion <= osVersion && osVersion <= info.maxOsVersion;
    });
}
ManualPermissionInstructions ManualPermissionInfoList::GetIosInstructions(PermissionType type,
                                                                          std::string_view osVersion) const {
    return Choose(IosInfoList, type, [&](const VersionInfo& info) {
        // Versions are compared as whole strings, so an entry for "16.1" doesn't cover "16.1.2".
        return std::ranges::count(info.OsVersions, osVersion) > 0;
    });
}

Task<bool> ManualPermission::Run(PermissionType type) {
    const auto version = co_await _phone->GetNativeVersion();
    const std::string game = _texts->Text(_apps->ThisGame().GameTitleKey);
    if (const auto* info = _infos->GetPermissionInfo(type)) {
        _title->SetText(_texts->Text(info->TitleKey));
        _description->SetText(_texts->Format(info->DescriptionKey, game));
    }
    // An unknown version counts as 0, which leads to the default steps unless an entry's range
    // includes 0.
    const auto steps = _infos->GetAndroidInstructions(type, version ? *version : 0);
    // The dialog still opens without steps, and its buttons work as usual.
    if (steps.empty()) Log::Error("Instruction list is null for manual permission " + EnumText(type));
    _steps->Show<Label>(steps.size(), [&](Label& step, size_t i) {
        step.SetStyle("well");
        step.SetIcon(steps[i].InstructionSprite);
        step.SetText(_texts->Format(steps[i].InstructionTextKey, game));
    });
    // Anything but the settings button counts as declining.
    const bool goes = co_await Choice(*_settingsButton, *_declineButton) == &*_settingsButton;
    if (goes) _phone->OpenAppSettings();
    co_return goes;
}

}  // namespace Orvex
