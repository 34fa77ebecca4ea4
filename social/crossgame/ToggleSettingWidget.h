#pragma once

#include "engine/ui/Toggle.h"

namespace Orvex {

// A switch that moves only once the server has agreed:
//   _codeName->SetUp(isOn, [this](bool on) { return Save(on); });
class ToggleSettingWidget : public Toggle {
public:
    // Whether it was saved.
    using Save = std::function<Task<bool>(bool on)>;
    void SetUp(bool isOn, Save save);

    void OnCreate() override { Changed.Add(*this, &ToggleSettingWidget::Try); }

private:
    Task<> Try(bool on);
    Save _save;
};

}  // namespace Orvex
