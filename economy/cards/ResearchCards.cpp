/*
 * Shows the building cards open to research, sells them for research points and leads the player
 * through the first one. Gather keeps the current list and the one before it, so that Next can
 * pick out a card that has just come up. Act notes whether this is the quest's lesson before it
 * asks for the card, and Explain, TeachReading and Teach go by that note afterwards. Introduce
 * runs before any of this and leaves a hand on the action button, which Act takes away.
 */
#include "economy/cards/CardExhibition.h"
#include "economy/cards/LockedDevCardVisuals.h"
#include "guide/ModuleSpawner.h"
#include "guide/Tutorial.h"
#include "guide/TutorialSignals.h"
#include "guide/Without.h"
#include "protocol/player/Card.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "rpc/gamemaster/KnownIds.h"

namespace Orvex {

// Buildings that the player may learn now.
class ResearchCards : public BuildingExhibition {
    void OnEnable() override {
        On<TutorialSignals::ForceUnlockCard>([this] { Host().Get<Showcase>()->ActionButton().Click(); });
        _cardDeals->GiveFirstGame();
    }
    std::string Title() const override { return "Research"; }
    CraftingUtility::Cards List() const override { return _crafting->CurrentResearchableCards(); }

    std::vector<std::string> Gather(const std::string& id) override {
        std::vector<std::string> ids = BuildingExhibition::Gather(id);
        // _before takes the list of the last call and _offered the new one. On the first call
        // _before ends up empty, so every card counts as new.
        _before = std::exchange(_offered, ids);
        return ids;
    }
    // One that has just come up, or the first.
    size_t Next(const std::vector<std::string>& ids, size_t) const override {
        // With _before = {A, B} and ids = {B, C} the result is 1, for C. If nothing is new, or ids
        // is empty, it is 0, so a caller must check for an empty list before using it as an index.
        const auto isNew = [&](const std::string& id) { return !std::ranges::count(_before, id); };
        const auto next = std::ranges::find_if(ids, isNew);
        return next == ids.end() ? 0 : size_t(next - ids.begin());
    }

    // Both the lock on the card and the price in the exhibit come from here, so the two can't
    // differ.
    int Price(const std::string& id) const {
        return int(_crafting->GetResearchRpCostForRarity(Find(id).rarity()));
    }
    void Fill(CardView& view, const std::string& id) override {
        CardExhibition::Fill(view, id);
        view.SetLocked(Price(id));
    }
    Exhibit Tell(const std::string& id) override {
        Exhibit exhibit = BuildingExhibition::Tell(id);
        exhibit.price.set_research(Price(id));
        exhibit.action = "Research it";
        return exhibit;
    }

    Task<BasePlatformApiResponse> Act(const std::string& id, int) override {
        _hand.End();
        // Must be set before the request: TeachReading completes UNLOCK_CARD, and from then on
        // IsLesson can no longer tell that this card was the lesson.
        _isLesson = IsLesson();  // the quest ends with the card
        return _cardDeals->Research(id);
    }

    // Part of the main story?
    bool IsLesson() const {
        return _chain->CanTutorialStepStart(MainTutorialSteps::UNLOCK_CARD, MainQuestVersion::V3);
    }
    // The result of Find is used unchecked, so the name must belong to an element under this
    // screen's host.
    Element& Part(const char* name) const { return *Host().Find(name)->Get<Element>(); }

    Task<> Introduce() override {
        // For the older quest this screen only announces that the tutorial is due and waits until
        // none is running. `hidden` lives in the coroutine, so it covers that whole wait.
        if (_gameMaster->IsFeatureEnabled(FeatureFlags::STREAMLINED_FTUE) &&
            _chain->CanTutorialStepStart(MainTutorialSteps::UNLOCK_CARD, MainQuestVersion::Old)) {
            const Without hidden(Part("backButton"), Part("screenTitle"));
            Fire(ResearchTutorialDue{});
            co_await Until([] { return !Tutorial::IsRunning(); });
            co_return;
        }
        // Another tutorial that is running keeps this one from starting, and the hand isn't shown
        // then either.
        if (Tutorial::IsRunning() || !IsLesson()) co_return;
        {
            // The inner block ends the tutorial, the hidden parts and the highlight before the
            // hand appears, so the player can then act on the full screen.
            const Tutorial tutorial(*this);
            const Without hidden(Part("backButton"), Part("screenTitle"));
            co_await _modules->Dialogue("Here you research new cards.");
            const TutorialHighlight points = _modules->Highlight(Part("research").Host());
            co_await _modules->Dialogue(
                "That costs <tag>research points<off>. You find them in quests and games.");
        }
        _hand = _modules->Hand(Host().Get<Showcase>()->ActionButton().Host());
    }

    // The card's way into the backpack, held while there is something to be said of it.
    Task<> Explain(std::string id) override {
        _only.clear();  // what comes up now was on nobody's list
        // Comes before the reveal is created, so the player reads the rows of the card first and
        // sees it move only afterwards.
        if (_isLesson) co_await TeachReading();
        auto& visuals = Host().Create<LockedDevCardVisuals>();
        // Paused before PlayReveal and let go only after Teach, so the card waits while the
        // dialogue runs. Awaiting the reveal before Destroy keeps the visuals alive until it has
        // finished.
        visuals.PauseAnimation(true);
        const int remaining = _isLesson ? 0 : int(_crafting->CurrentResearchableCards().size());
        Task<> reveal = visuals.PlayReveal(Find(id), remaining);
        // Gives id away, so it has to stay behind Find(id) above.
        co_await Teach(std::move(id));
        visuals.PauseAnimation(false);
        co_await reveal;
        visuals.Host().Destroy();
        if (_isLesson) Fire(CloseScreenSignal{Host().Name()});
    }
    Task<> TeachReading() {
        const auto say = [this](const char* line) {
            constexpr bool kAtTop = true;  // all that is read stands below
            return _modules->Dialogue(line, ModuleSpawner::Display::Continue, "", kAtTop);
        };
        const Tutorial tutorial(*this);
        // Done before the first line is spoken and before the early return, so the quest step
        // counts as done even if there are no rows to explain.
        _chain->CompleteTutorialStep(MainTutorialSteps::UNLOCK_CARD);
        const auto lines = Part("contents").Host().GetAllInChildren<FactRow>();
        if (lines.empty()) co_return;
        co_await say("Your first card! Let me show you how to read it.");
        const auto facts = Part("facts").Host().GetAllInChildren<Label>();
        // Three targets for three texts: the first row, the last row and the first label of the
        // facts. Each CycleTargets goes with the next text, so a new text needs its target at the
        // same place in this list.
        TutorialHighlight light =
            _modules->Highlight({lines.front()->Host(), lines.back()->Host(), facts.front()->Host()});
        co_await say("This is what the building does once it stands.");
        light.CycleTargets();
        co_await say("This is what it takes to build it.");
        light.CycleTargets();
        co_await say("The rarer a card, the more it does.");
    }
    Task<> Teach(std::string id) {
        if (_isLesson) {
            const Tutorial tutorial(*this);
            co_await _modules->Dialogue("Researched cards can be crafted as often as you like.");
            co_await _modules->Dialogue("Play one in a town, and there the building stands, or grows.");
            co_await _modules->Dialogue("Enjoy your new card!");
        } else if (id == Known::Cards.TownCenter) {
            const Tutorial tutorial(*this);
            co_await _cardDeals->GiveFirstGame();
            co_await _modules->Dialogue("With this card your town center grows.");
            co_await _modules->Dialogue("The larger it is, the more you can build around it.");
            if (!_crafting->CurrentResearchableCards().empty())
                co_await _modules->Dialogue("Now draw the next card and see what you get.");
            _chain->CompleteTutorialStep(MainTutorialSteps::UNLOCK_SETTLEMENT_UPGRADE_CARD);
        }
    }

    Inject<ModuleSpawner> _modules;
    Inject<QuestChainController> _chain;
    // _offered is the latest list from Gather, _before the one it replaced.
    std::vector<std::string> _offered, _before;
    TutorialHand _hand;
    bool _isLesson = false;
};
static const ExhibitedIn<ResearchCards> kRow{kResearchCards, {.behind = Behind::Sun, .music = std::nullopt}};

}  // namespace Orvex
