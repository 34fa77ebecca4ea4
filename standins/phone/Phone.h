#pragma once

#include <nlohmann/json.hpp>

#include "engine/core/Container.h"
#include "engine/device/StoredSettings.h"

namespace Engine {
class Device;
}

namespace Orvex::StandIns {

// The phone around the game: its address book, what it lets the game do, and the text messages that leave it.
// It asks the player once for each permission; from then on only its settings help.
class Phone {
public:
    // The file remembers what was allowed.
    Phone(const std::filesystem::path& content, std::filesystem::path file);
    // For the game's scope; this outlives it.
    void Install(Container& scope);

    struct Permission {
        const char *system, *question;
    };
    static const Permission kContacts, kLocation, kNotifications;
    bool Allows(const Permission& permission) const;
    void SetAllowed(const Permission& permission, bool isAllowed);
    bool HasAsked(const Permission& permission) const { return _answers.HasKey(permission.system); }

    int androidVersion = 33;
    nlohmann::json contacts;                                 // as the phone's side tells them
    std::vector<std::pair<std::string, std::string>> texts;  // sent so far: number and words

private:
    StoredSettings _answers;
    Device* _device = nullptr;
};

}  // namespace Orvex::StandIns
