#pragma once

#include "protocol/Forward.h"
#include "settlement/focus/FocusedView.h"

namespace Orvex {

class CraftedBanner;
class InventoryApi;
class InventoryManager;
class OutpostSettlementPOI;
class PlayerApi;

// The player has left the panel of an outpost, with its banner built or without.
struct OutpostBuildSuccessSignal {};
struct OutpostBuildCanceledSignal {};
// Time to explain how a banner is built. Without a teacher the player finds out alone.
struct OutpostTutorialDue {
    Ref<Node> Banner;
};

// The panel of an outpost. Five resource cards of any kind make its banner, step by step before the player's
// eyes. Opened with a Ref to the OutpostSettlementPOI.
class OutpostFocusedView : public FocusedView {
public:
    enum class BuildState { Initialize, Collecting, Submitting, Success, Fail, Exiting };
    static constexpr int kCards = 5;

    OutpostFocusedView();
    ~OutpostFocusedView() override;
    void OnOpen(const InFocus& outpost) override;
    void OnDestroy() override;

private:
    void Initialize();
    void ShowBanner();
    Task<> StateMachine();
    Task<> Submit();
    void HandleOutpostBuildingSfx(int currentState);

    void OnCardSwiperCompleted() override;
    void OnCollectFlyingCardsComplete() override;
    void OnExitClicked() override { _buildState = BuildState::Exiting; }

    Inject<InventoryApi> _inventoryApi;
    Inject<InventoryManager> _inventoryManager;
    Inject<PlayerApi> _playerApi;

    Ref<OutpostSettlementPOI> _outpost;
    Ref<CraftedBanner> _banner;
    const std::unique_ptr<Resource::CurrencyProto> _resources;  // those that the player has put in
    BuildState _buildState = BuildState::Initialize;
    bool _isTutorial = false;
};

}  // namespace Orvex
