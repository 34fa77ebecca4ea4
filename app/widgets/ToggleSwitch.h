#pragma once

#include "app/widgets/OwnLooks.h"
#include "engine/ui/Toggle.h"

namespace Orvex {

// A switch that says how it stands. Layouts may give it other "texts" and "icons", for off and on.
class ToggleSwitch : public Toggle {
public:
    void Configure(const nlohmann::json& look) override {
        _looks.Configure(look);
        _told.reset();
    }
    void OnUpdate() override {
        if (_told == IsOn()) return;
        _told = IsOn();
        SetTextKey(std::string(_looks.Text(IsOn(), IsOn() ? "ON" : "OFF")));
        SetIcon(_looks.Icon(IsOn(), ""));
    }

private:
    UI::OwnLooks _looks;
    std::optional<bool> _told;
};

}  // namespace Orvex
