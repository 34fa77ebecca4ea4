/*
 * Works out which lesson of the main story is due and leads a hand to the next thing to tap for
 * it. PointTheWay() is the way in: it leaves a running walk alone, then looks at a card waiting
 * for its introduction, at the trade quest and at the lesson table, in that order. The due lesson
 * is computed afresh at each call, so the caller has to call again after a tab or a card has
 * changed. Introductions run as coroutines in _walk, and the hand is taken away before they begin.
 */
#include "economy/cards/InventoryTutorialController.h"

#include "app/localization/LocalizationManager.h"
#include "economy/Goods.h"
#include "economy/cards/Backpack.h"
#include "economy/cards/CardDeals.h"
#include "economy/cards/CardText.h"
#include "economy/cards/LiftedCard.h"
#include "engine/ui/Ui.h"
#include "guide/SelectedTutorial.h"
#include "guide/Tutorial.h"
#include "guide/Without.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/Card.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "rpc/gamemaster/KnownIds.h"
#include "runtime/media/SoundManager.h"
#include "services/inventory/CardApi.h"
#include "services/inventory/ClientFeatureFlags.h"
#include "services/inventory/CraftingUtility.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerProfileManager.h"

namespace Orvex {

using namespace MainTutorialSteps;

// One row of the table. An empty feature skips the feature check, empty words mean a hand without
// speech, and a card method that returns an empty string makes Due() pass over the row.
struct InventoryTutorialController::Lesson {
    const char *step, *feature;
    int tab;
    std::string (InventoryTutorialController::*card)() const;
    bool isAlone = false;
    float delay = 0.25f;
    const char* words = "";
};
// The order is the priority, since Due() takes the first row that fits. UNLOCK_CARD and
// UNLOCK_BUILDING_CARDS ask for the same card and differ in their step and feature, so only these
// tell them apart.
const InventoryTutorialController::Lesson InventoryTutorialController::kLessons[] = {
    {UNLOCK_CARD, "BACKPACK_UNLOCK_TAB", Backpack::Buildings, &InventoryTutorialController::FirstToResearch,
     true},
    {CRAFT_CARD, "BACKPACK_CRAFT_TAB", Backpack::Buildings, &InventoryTutorialController::FirstToCraft, true},
    {UNLOCK_BUILDING_CARDS, "BUILDING_CARDS_DECK", Backpack::Buildings,
     &InventoryTutorialController::FirstToResearch},
    {PLAY_3_DICE_MINIGAMES, "", Backpack::Games, &InventoryTutorialController::FirstGame, false, 2,
     "Your games are in here. Each brings you something to build with."},
    {PERSONAL_PARK_PLACEMENT, "", Backpack::Special, &InventoryTutorialController::Garden},
    {GOLDEN_SETTLEMENT_PLACEMENT, "", Backpack::Special, &InventoryTutorialController::Hometown}};

// Indexed by the tab of a lesson, so the order has to match the values of the Backpack tabs.
static constexpr const char* kTabs[] = {"buildingsToggle", "gamesToggle", "specialToggle", "goodsToggle"};

void InventoryTutorialController::OnEnable() {
    _chain->CompleteTutorialStep(FIRST_BACKPACK_OPEN);
    _cardDeals->GiveFirstGame();
    On<OpenScreenSignal>([this] { PointAt(nullptr, 0, ""); });  // what comes has hands of its own
}
// _toUnlock is kept, so an introduction that is still owed is not lost when the backpack closes.
void InventoryTutorialController::OnDisable() {
    _walk.Stop();
    PointAt(nullptr, 0, "");
}

InventoryTutorialController::Wish InventoryTutorialController::Due() const {
    for (const Lesson& lesson : kLessons) {
        if (!_chain->CanTutorialStepStart(lesson.step)) continue;
        if (*lesson.feature && !_inventoryManager->IsClientFeatureAvailable(lesson.feature)) continue;
        // A lesson without a card does not block those after it: with nothing to research,
        // CRAFT_CARD gets its turn if its step may start.
        if (std::string card = (this->*lesson.card)(); !card.empty()) return {&lesson, std::move(card)};
    }
    return {};
}
// True for the tab of the due lesson alone, and just for the rows that set isAlone, which are
// UNLOCK_CARD and CRAFT_CARD.
bool InventoryTutorialController::IsAlone(int tab) const {
    const Lesson* lesson = Due().lesson;
    return lesson && lesson->isAlone && lesson->tab == tab;
}

std::string InventoryTutorialController::FirstToResearch() const {
    const auto offered = _crafting->CurrentResearchableCardIds();
    return offered.empty() ? "" : offered[0];
}
// Takes the first card whose whole cost the balances cover, so the hand does not lead to one that
// the player cannot pay for. Fabled cards are passed over.
std::string InventoryTutorialController::FirstToCraft() const {
    for (const Card::CardProto* card : _crafting->ResearchedBuildingCards())
        if (_inventoryManager->IsCardResearched(card->id()) && card->type() != Card::FABLED_CARD &&
            !FindMissing(card->cost().resource_bundle(), _inventory->Balances()))
            return card->id();
    return "";
}
std::string InventoryTutorialController::FirstGame() const {
    const auto games = _collection->Cards(DevCardFilter::Minigames);
    return games.empty() ? "" : games[0].card->id();
}
std::string InventoryTutorialController::Garden() const {
    const bool isHeld = _collection->CountHeld(Known::Cards.Garden);
    return isHeld && _gameMaster->IsFeatureEnabled(FeatureFlags::PERSONAL_PARK_PLAY) ? Known::Cards.Garden
                                                                                     : "";
}
std::string InventoryTutorialController::Hometown() const {
    const bool isReady = _collection->CountHeld(Known::Cards.Hometown) && _gates->IsOpen(Gate::Hometown);
    return isReady ? Known::Cards.Hometown : "";
}
// Kept out of the lesson table because it leads to a tab and has no card to point at.
bool InventoryTutorialController::IsTradeDue() const {
    return _quest->QuestId == MainQuestIds.WENDRA_TRADE && _chain->CanTutorialStepStart(WENDRA_TRADE) &&
           _inventoryManager->IsClientFeatureAvailable(ClientFeatureFlags::WENDRA_TRADE);
}

// --- Pointing

CardView* InventoryTutorialController::ViewOf(const std::string& card) const {
    // Null when no view below the backpack shows that card. PointTheWay() then removes the hand,
    // and ShowUnlockedCard() ends early.
    for (CardView* view : Host().GetAllInChildren<CardView>())
        if (view->CardId() == card) return view;
    return nullptr;
}
// The name must belong to a node with a Button, as both results are dereferenced unchecked.
Button& InventoryTutorialController::Part(const char* name) const {
    return *Host().Find(name)->Get<Button>();
}

// The reward waits outside.
bool InventoryTutorialController::HasPlayedEnough() const {
    const auto quests = _inventory->Held().All<Inventory::QuestStatusProto>();
    return std::ranges::any_of(quests, [](const auto& quest) {
        return quest.id() == MainQuestIds.GET_ROLLING && quest.completed();
    });
}

void InventoryTutorialController::PointTheWay(int tab) {
    // A walk shows words and highlights of its own, which a hand would disturb.
    if (_walk.Running()) return;
    // An earlier call led the hand to this card and noted it. Once the step is completed the card
    // is introduced, and the exchange empties the note so that this happens once.
    if (!_toUnlock.empty() && _inventoryManager->IsTutorialStepCompleted(UNLOCK_CARD)) {
        PointAt(nullptr, 0, "");
        return _walk.Begin([&] { return ShowUnlockedCard(std::exchange(_toUnlock, "")); });
    }
    // Goes before all lessons. On the goods tab itself the hand has done its work and is removed.
    if (IsTradeDue())
        return PointAt(tab == Backpack::Goods ? nullptr : Host().Find("goodsToggle"), 0.25f, "");
    const auto [lesson, card] = Due();
    if (!lesson) return PointAt(HasPlayedEnough() ? &Part("backButton").Host() : nullptr, 0.25f, "");
    // The tab comes first and the card with a later call: with the dice lesson due on the
    // buildings tab, the hand goes to gamesToggle, and to a game once this is called for the games
    // tab.
    if (lesson->tab != tab) return PointAt(Host().Find(kTabs[lesson->tab]), 0.25f, "");
    // The string_view makes this compare the text; two plain char pointers would compare
    // addresses.
    if (lesson->step == std::string_view(UNLOCK_BUILDING_CARDS)) {
        PointAt(nullptr, 0, "");
        return _walk.Begin([this] { return ShowBuildingCards(); });
    }
    if (lesson->step == std::string_view(UNLOCK_CARD)) _toUnlock = card;
    // Has to be read before the step is started below. Without a view the step is not started, so
    // the words are still to come at a later call.
    const bool isNew = *lesson->words && !_chain->HasStartedTutorialStep(lesson->step);
    // Any game will do.
    const CardView* view = tab == Backpack::Games ? Host().GetInChildren<CardView>() : ViewOf(card);
    PointAt(view ? &view->frame->Host() : nullptr, lesson->delay, isNew ? lesson->words : "");
    if (view && isNew) _chain->StartTutorialStep(lesson->step);
}

void InventoryTutorialController::PointAt(Node* target, float delay, const char* words) {
    // Repeated calls with the same target leave the hand and the words running instead of starting
    // them over. New words for an unchanged target are therefore not spoken.
    if (_pointedAt.Get() == target) return;
    _pointedAt = target;
    _hand.End();
    _words.Stop();
    if (target) _hand = _modules->Hand(*target, delay);
    if (*words) _words = _modules->Dialogue(words, ModuleSpawner::Display::ContinueAllowInput);
}

// --- New cards

Task<> InventoryTutorialController::ShowUnlockedCard(std::string card) {
    // The card is passed by value because it has to last across the waits. Both guards hold until
    // the coroutine ends, also when it returns early.
    const Tutorial tutorial(*this);
    const Without exit(Part("backButton"));
    co_await Seconds(0.5);
    const CardView* view = ViewOf(card);
    if (!view) co_return;
    // Scrolled into sight first, so that the highlight falls on a card that can be seen.
    view->Host().GetInParents<ScrollView>()->Reveal(*view->Host().AsRect());
    const TutorialHighlight light = _modules->Highlight(view->frame->Host());
    co_await _modules->Dialogue("This is how you build: pick a card and a place.");
}

Task<> InventoryTutorialController::ShowBuildingCards() {
    constexpr size_t kCards = 3;
    constexpr float kApart = 332, kAbove = 866, kSeconds = 0.5f;
    const Tutorial tutorial(*this);
    const Without exit(Part("backButton"));
    std::vector<CardView*> cards;
    // At most three cards, in the order of the research offer; those without a view are left out.
    for (const std::string& id : _crafting->CurrentResearchableCardIds())
        if (CardView* view = cards.size() < kCards ? ViewOf(id) : nullptr) cards.push_back(view);
    for (size_t i = 0; i < cards.size(); ++i) {
        // Places count from each card's own slot. With three cards the offsets are 332, 0 and
        // -332, all 866 up, and from there each glides home to zero after half a second.
        cards[i]->frame->Transform().SetAnchoredPosition({kApart * (1 - float(i)), kAbove});
        MoveAnchored(*cards[i]->frame, {0, 0}, kSeconds).SetEase(Ease::OutCubic).SetDelay(kSeconds);
    }
    co_await _modules->Dialogue("Look, these buildings are new! You can research each of them.");
    for (CardView* card : cards) co_await Lift(*card);
    co_await _modules->Dialogue("Choose well, and have fun!");
    // Comes last, so a walk that is stopped halfway leaves the step open.
    co_await _chain->CompleteTutorialStep(UNLOCK_BUILDING_CARDS);
}

// To the front, while she tells what it does.
Task<> InventoryTutorialController::Lift(CardView& card) {
    constexpr float kSeconds = 0.5f, kLarge = 1.8f;
    const LiftedCard lifted(card);
    Scope().Get<SoundManager>().PlaySfx("sfx_intro_tutorial_card_move");
    const glm::vec2 size = card.frame->Transform().WorldArea().Size() * kLarge;
    const glm::vec2 middle = Ui::In(Scope()).ScreenSize() * glm::vec2(0.5f, 0.62f);
    // Not awaited, so the words begin while the card is still on its way.
    lifted.MoveTo(lifted.Over(Rect::Around(middle, size)), kSeconds, Ease::OutCubic);
    {
        constexpr glm::vec2 kTight{-40, -40};  // other cards are behind it
        // The inner block ends the light with the dialogue, before the card moves back.
        const TutorialHighlight light = _modules->Highlight({HighlightTarget(card.frame->Host(), kTight)});
        co_await _modules->Dialogue(
            DescriptionOf(*_cards->GetCardProtoById(card.CardId()), *_texts, *_gameMaster));
    }
    co_await lifted.MoveTo({}, kSeconds, Ease::OutQuad);
    co_await Seconds(0.125f);
}

}  // namespace Orvex
