/*
 * Lets the player build a banner by putting in cards, and sends them as one contribution. Two
 * flows run side by side and meet in _buildState. StateMachine watches the swiper on each frame,
 * raises the banner and then waits for a result; meanwhile the swiper's Completed handler gathers
 * the resources, the cards are collected, and Submit asks the server and sets Success or Fail.
 * That state also decides which signal goes out when the view is destroyed.
 */
#include "settlement/focus/OutpostFocusedView.h"

#include "economy/Goods.h"
#include "engine/core/FrameLoop.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "runtime/media/SoundManager.h"
#include "services/inventory/Currency.h"
#include "services/inventory/InventoryApi.h"
#include "services/inventory/InventoryManager.h"
#include "services/player/PlayerApi.h"
#include "settlement/SettlementActions.h"
#include "settlement/focus/CraftedBanner.h"
#include "settlement/map/OutpostSettlementPOI.h"
#include "settlement/scene/SettlementScene.h"

namespace Orvex {

static constexpr const char* kBannerPlanted = "SETTLEMENT_BANNER_PLANTED";

OutpostFocusedView::OutpostFocusedView() : _resources(std::make_unique<Resource::CurrencyProto>()) {}
OutpostFocusedView::~OutpostFocusedView() = default;

void OutpostFocusedView::OnOpen(const InFocus& outpost) {
    // std::get throws if the variant holds anything else, so this view must be opened with an
    // outpost, even if the reference is empty.
    _outpost = std::get<Ref<OutpostSettlementPOI>>(outpost);
    _outpost ? Initialize() : GoBack();
}

void OutpostFocusedView::OnDestroy() {
    // The banner hangs under the camera and not under this view, so it would outlive the view.
    if (_banner) _banner->Host().Destroy();
    // Everything short of Success counts as cancelled: leaving early, a refusal, or an outpost
    // that was built before.
    if (_buildState == BuildState::Success)
        Fire(OutpostBuildSuccessSignal{});
    else
        Fire(OutpostBuildCanceledSignal{});
    FocusedView::OnDestroy();
    if (_outpost && _scene->IsOpen()) _outpost->ExitView();
}

void OutpostFocusedView::Initialize() {
    _contributionsSubmitted = 0;
    _maxContributions = _baseContributions = 1;
    ShowBanner();
    if (_outpost->IsConstructed()) {
        _title->SetTextKey("MAX LEVEL\n<size=65%>Banner Built!</size>");
        ShowMaxTitle(Text("Outpost"));
    } else {
        _title->SetTextKey("Build Your Banner");
        _cardSwiper->Initialize(kCards);
        if (_cardSwiper->WarningResourcesNotEnough()) ShowToastWarning(Text("Resources Missing"));
        _sound->PlaySfx("bc_settlement_discovered");
    }
    // Having no faction is enough to count as a tutorial, whatever steps are completed.
    _isTutorial = !_playerApi->PlayerFaction() || !_inventoryManager->IsTutorialStepCompleted(kBannerPlanted);
    // Whoever learns it stays until it is built, unless that is impossible.
    const bool canBuild = !_outpost->IsConstructed() && !_cardSwiper->WarningResourcesNotEnough();
    _closeButton->Show(!_isTutorial || !canBuild);
    // Has to come after ShowBanner, because the signal carries the banner's node.
    if (_isTutorial) Fire(OutpostTutorialDue{_banner->Host()});
    StateMachine();
}

// Held before the camera.
void OutpostFocusedView::ShowBanner() {
    Node& banner = _scene->View().Lens().Host().AddChild("CraftedBanner");
    banner.SetLocalPosition({-2, -1, 34});
    _banner = banner.Add<CraftedBanner>();
    _banner->Paint(_playerApi->PlayerFaction());
    FocusOn(banner, _outpost->RestingPlace());
}

void OutpostFocusedView::HandleOutpostBuildingSfx(int currentState) {
    constexpr const char* kSounds[] = {"bc_banner_pole_erect", "bc_banner_pole_flag", "bc_banner_pole_pins",
                                       "bc_banner_pole_paint"};
    // Steps 1 to 4 take sounds 0 to 3. Any other number plays only the card sound below.
    if (currentState >= 1 && currentState <= int(std::size(kSounds)))
        _sound->PlaySfx(kSounds[currentState - 1]);
    _sound->PlaySfx("gn_resource_card_deal");
}

// Each card is a step; the fifth has to reach the server.
Task<> OutpostFocusedView::StateMachine() {
    using enum BuildState;
    _buildState = Collecting;
    int count = 0;
    while (_buildState == Collecting && count != kCards) {
        co_await NextFrame();
        const int now = _cardSwiper->ResourcesSubmitted();
        // The exchange stores the new count and compares it with the old, so a frame without a new
        // card is skipped. The last card is skipped too: the loop ends, but the banner stays one
        // step short until the server has answered.
        if (std::exchange(count, now) == now || now == kCards) continue;
        _banner->SetSequencePosition(now);
        HandleOutpostBuildingSfx(now);
    }
    if (_buildState == Collecting) {
        _banner->Glow(0.6f);
        _sound->PlaySfx("bc_cards_collect_and_success");
    }
    // Submitting has to be waited out as well, since it only means that the cards have been
    // collected and the request is under way.
    co_await Until([this] { return _buildState != Collecting && _buildState != Submitting; });
    _banner->Dim();
    const bool isBuilt = _buildState == Success;
    // A failure folds the banner up again. The view then closes too, only sooner.
    _banner->SetSequencePosition(isBuilt ? CraftedBanner::kSteps : 0);
    if (isBuilt) {
        _scene->Light().Lighten(1);
        _sound->PlaySfx("rg_resource_sign_land");
    }
    PlayHide();
    CloseAfter(isBuilt ? 2.75f : 0.4f);
}

void OutpostFocusedView::OnCardSwiperCompleted() {
    // The same message serves each contribution, so old amounts must go first. It is filled before
    // the base handler starts the collecting that ends in Submit.
    _resources->Clear();
    for (const auto type :
         {Resource::ORE, Resource::WOOL, Resource::LUMBER, Resource::BRICK, Resource::GRAIN})
        AddAmount(*_resources, type, _cardSwiper->ResourcesSubmitted(type) * kPiecesPerCard);
    FocusedView::OnCardSwiperCompleted();
}

void OutpostFocusedView::OnCollectFlyingCardsComplete() {
    // Set before the request goes out, so that the answer is what replaces it.
    _buildState = BuildState::Submitting;
    Submit();
}

Task<> OutpostFocusedView::Submit() {
    const bool isBuilt = co_await _actions->BuildOutpost(*_resources);
    // The step is recorded only after a success, so a failed attempt leaves the tutorial due.
    if (isBuilt && _isTutorial) _inventoryApi->AddPlayerCompletedTutorialStep(kBannerPlanted);
    // The outpost is checked again because the reference may have become empty during the wait.
    if (isBuilt && _outpost) {
        _outpost->Init(_playerApi->PlayerFaction(), true);
        _outpost->Show(true);
    }
    // Comes last because it releases StateMachine: by then the outpost already shows its new
    // state.
    _buildState = isBuilt ? BuildState::Success : BuildState::Fail;
}

}  // namespace Orvex
