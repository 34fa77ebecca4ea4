/*
 * Presents the first researchable building cards once, as a step of the tutorial.
 * BuildingCardsWatch registers a moment on the map; when it is due, it opens the screen and waits
 * until that has closed. The screen deals up to three cards face down, turns them one after
 * another, completes the step and closes itself.
 */
#include "progression/levels/GrantBuildingCards.h"

#include "app/screens/Screen.h"
#include "app/screens/ScreenHistoryManager.h"
#include "app/widgets/ButtonBurstVFX.h"
#include "economy/cards/CardView.h"
#include "engine/core/FrameLoop.h"
#include "guide/QuestChainController.h"
#include "protocol/player/Card.pb.h"
#include "runtime/media/CommonSkipButton.h"
#include "runtime/media/SoundManager.h"
#include "services/inventory/ClientFeatureFlags.h"
#include "services/inventory/CraftingUtility.h"
#include "services/inventory/InventoryManager.h"
#include "world/hud/MapMoments.h"

namespace Orvex {

static constexpr const char* kStep = MainTutorialSteps::GRANT_BUILDING_CARDS;

// The first ones turn round before the player, who can research them from now on.
class GrantBuildingCards : public Screen {
    void OnOpen() override { Play(); }
    void OnReturn() override {}
    // The back key hurries the show along instead of closing it, so the step is still completed.
    void OnBackKey() override { _skip->ForceBeginSkipping(); }
    void OnDisable() override {
        // Unset if the screen is disabled before Play has fetched the button.
        if (_skip) _skip->StopSkipping();
    }
    Task<> Play();

    Slot<Row> _cards{this, "cards"};
    Ref<CommonSkipButton> _skip;  // while it is offered
    Inject<CraftingUtility> _crafting;
    Inject<QuestChainController> _chain;
    Inject<SoundManager> _sound;
};
static const ShownBy<GrantBuildingCards> kRow{kGrantBuildingCards, {.behind = Behind::World, .isBusy = true}};

Task<> GrantBuildingCards::Play() {
    constexpr size_t kMost = 3;
    constexpr float kWidth = 300, kBefore = 0.7f, kApart = 0.15f, kToBeSeen = 2.5f;
    static const CardLook kBack{.id = "back", .picture = "cards", .style = "art symbol"};
    _chain->StartTutorialStep(kStep);
    _skip = Scope().Get<CommonSkipButton>();
    _skip->AllowSkipping();
    _sound->PlaySfx("tut_scrolls_show");
    // Copies, since Play waits several times before it reveals the last card and should not depend
    // on the crafting list staying unchanged.
    std::vector<Card::CardProto> cards;
    for (const Card::CardProto* card : _crafting->CurrentResearchableCards())
        if (cards.size() < kMost) cards.push_back(*card);
    std::vector<Ref<CardView>> views;
    _cards->Show<CardView>(cards.size(), [&](CardView& view, size_t i) {
        view.Show(kBack);
        view.Host().AsRect()->SetWidth(kWidth);
        view.Host().SetLocalScale(glm::vec3(0.01f));
        // Cards pop up 0.15 seconds apart. The third starts at 0.3 and is done at 0.65, just
        // before the pause of 0.7 below ends and the first one turns.
        Scale(view.Host(), glm::vec3(1), 0.35f).SetEase(Ease::OutBack).SetDelay(kApart * float(i));
        views.push_back(view);
    });
    co_await Seconds(kBefore);
    for (size_t i = 0; i < views.size(); ++i) {
        co_await views[i]->Reveal(cards[i]);
        co_await Seconds(kApart);
    }
    Host().Create<ButtonBurstVFX>();
    co_await Seconds(kToBeSeen);
    _chain->CompleteTutorialStep(kStep);
    GoBack();
}

// --- When

void BuildingCardsWatch::OnCreate() {
    _moments->Add(*this, {.isDue = [this] { return IsDue(); }, .play = [this] { return Grant(); }});
}

// Asks for researchable cards as well, so the screen does not open with nothing to show.
bool BuildingCardsWatch::IsDue() const {
    return _chain->CanTutorialStepStart(kStep) &&
           _inventoryManager->IsClientFeatureAvailable(ClientFeatureFlags::BUILDING_CARDS_DECK) &&
           !_crafting->CurrentResearchableCards().empty();
}

Task<> BuildingCardsWatch::Grant() {
    _chain->DisableTutorialStep(kStep);  // once in a game
    Fire(OpenScreenSignal{kGrantBuildingCards});
    // The moment lasts as long as the screen is open, not merely until it has been asked for.
    co_await Until([this] { return !_history->IsOpen(kGrantBuildingCards); });
}

}  // namespace Orvex
