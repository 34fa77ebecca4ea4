#pragma once

#include "app/safety/WarningUi.h"
#include "app/startup/LoadingGraphic.h"

namespace Orvex {

class GameMasterTemplateUpdate;

// Tells of the strikes against the account, and the server that the player has read about them.
class WarningUiCheatAck : public WarningUi {
public:
    WarningUiCheatAck() : WarningUi(WarningType::CheatAcknowledgement) {}
    void OnCreate() override;
    void OnOk() override { Acknowledge(); }

private:
    std::string_view StrikeSentence() const;
    Task<> Acknowledge();

    Slot<Button> _moreInfoButton{this, "moreInfoButton"};
    Slot<LoadingDots> _progress{this, "progress"};
    Slot<CanvasGroup> _error{this, "error"};
    Inject<GameMasterTemplateUpdate> _gmt;
};

}  // namespace Orvex
