#pragma once

#include "app/startup/LoadingGraphic.h"
#include "settlement/SettlementSignals.h"

namespace Orvex {

using ConditionalEngineEvent = HandlerList<bool>;

// Keeps the player's fingers off the cards while one of them is built or contributed.
class PersonalSettlementViewBuffer : public LoadingBuffer {
public:
    ConditionalEngineEvent OnCompleteLoading;  // false when it comes, true when it goes

    void Show() override {
        LoadingBuffer::Show();
        OnCompleteLoading.Run(false);
    }
    void Hide() override {
        LoadingBuffer::Hide();
        OnCompleteLoading.Run(true);
    }

private:
    void InitializeSignalListeners() override {
        On<StartBuildActionSignal>([this] { Show(); });
        On<UpgradeActionSuccessSignal>([this] { Show(); });
        On<FinishBuildActionSignal>([this] { Hide(); });
        On<UpgradeActionSuccessAnimationDoneSignal>([this] { Hide(); });
    }
};

}  // namespace Orvex
