#pragma once

#include "app/startup/LoadingGraphic.h"

namespace Orvex {

// In front of the dice: waits with the player for the server, and tells what is wrong.
class SettlementDiceTossErrorGuiController : public Component {
public:
    Slot<Label> ErrorTitleText{this, "errorTitleText"}, ErrorDescriptionText{this, "errorDescriptionText"};
    Slot<Label> WarningDescriptionText{this, "warningDescriptionText"};
    Slot<Button> CloseButton{this, "closeButton"};  // of the error

    void DisplayBuffer() { _loadingBuffer->Show(); }
    void HideBuffer() { _loadingBuffer->Hide(); }
    void DisplayError() { _errorGroup->SetShown(true); }
    void HideError() { _errorGroup->SetShown(false); }
    void DisplayWarning() { _warningGroup->SetShown(true); }
    void HideWarning() { _warningGroup->SetShown(false); }

    void OnCreate() override;

private:
    Slot<CanvasGroup> _errorGroup{this, "errorGroup"}, _warningGroup{this, "warningGroup"};
    Slot<Panel> _loadingBuffer{this, "loadingBuffer"};
    Slot<LoadingDots> _loadingGraphic{this, "loadingGraphic"};
};

}  // namespace Orvex
