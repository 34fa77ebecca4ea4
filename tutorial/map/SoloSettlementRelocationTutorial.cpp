/*
 * Shows three cards in front of the world, explains them in one dialogue, completes the relocation
 * step and closes itself. OnOpen starts the cards' entrance and the lesson together, and the
 * lesson is the one that leads out again. MapChapters opens the screen by its id and waits for it
 * to close.
 */
#include "app/screens/Screen.h"
#include "economy/cards/CardView.h"
#include "engine/core/Flow.h"
#include "engine/ui/Tweens.h"
#include "guide/ModuleSpawner.h"
#include "guide/Tutorial.h"
#include "protocol/player/Card.pb.h"
#include "rpc/gamemaster/KnownIds.h"
#include "services/inventory/CardApi.h"
#include "tutorial/map/MapChapters.h"

namespace Orvex {

// The cards with which what stands on the map can move.
class SoloSettlementRelocationTutorial : public Screen {
public:
    static constexpr const char* CardIds[] = {Known::Cards.SoloSettlement, Known::Cards.Garden,
                                              Known::Cards.Garden};

    void OnOpen() override {
        ShowCards();
        _lesson.Begin([this] { return Teach(); });
    }
    void OnReturn() override {}
    // Left empty so that the back key can't end the lesson before its step is completed.
    void OnBackKey() override {}

private:
    void ShowCards() {
        _cardParents->Show<CardView>(std::size(CardIds), [this](CardView& card, size_t i) {
            if (const auto* known = _cards->GetCardProtoById(CardIds[i])) card.Show(*known);
            // Starts almost invisible and grows to full size. The delays are 0.3, 0.4 and 0.5
            // seconds, so the last card has settled after 0.85.
            card.Host().SetLocalScale(glm::vec3(0.01f));
            Scale(card.Host(), glm::vec3(1), 0.35f).SetEase(Ease::OutBack).SetDelay(0.3f + 0.1f * float(i));
        });
    }

    Task<> Teach() {
        const Tutorial tutorial(*this);
        co_await _modules->Dialogue("Does something stand in the wrong place? These cards move it.");
        _chain->CompleteTutorialStep(MainTutorialSteps::SOLO_SETTLEMENT_RELO);
        // Into the backpack
        MoveAnchored(*_cardParents, {0, -1400}, 0.45f).SetEase(Ease::InBack);
        // Slightly longer than the 0.45 seconds of the slide, so the cards are gone before the
        // screen closes.
        co_await Seconds(0.5);
        GoBack();
    }

    Slot<Row> _cardParents{this, "cardParents"};
    Inject<CardApi> _cards;
    Inject<ModuleSpawner> _modules;
    Inject<QuestChainController> _chain;
    Flow _lesson;
};

static const ShownBy<SoloSettlementRelocationTutorial> kRow{kRelocationTutorial,
                                                            {.behind = Behind::World, .isBusy = true}};

}  // namespace Orvex
