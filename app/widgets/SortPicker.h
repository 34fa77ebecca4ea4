#pragma once

#include "engine/ui/Dropdown.h"

namespace Engine {
class StoredSettings;
}

namespace Orvex {

// How a list is sorted; the player's choice is remembered on the device.
//   _sort->SetUp("Orv.Sort.Cards", {"ABC", "Rarity"}, [this](int sort) { Sort(sort); });
class SortPicker : public Dropdown {
public:
    // Tells about the choice at once and whenever it changes.
    void SetUp(std::string saveName, std::vector<std::string> names, std::function<void(int)> then);

private:
    Inject<Engine::StoredSettings> _settings;
};

}  // namespace Orvex
