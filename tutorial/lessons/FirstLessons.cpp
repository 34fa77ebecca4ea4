/*
 * Guides a player through first visits, one coroutine per lesson. OnCreate ties each lesson to a
 * signal and hands it to Begin, which drops it while another lesson or tutorial runs. Where the
 * player has to act, a flow that listens for the signal is usually created before the words appear
 * and awaited afterwards, so that a quick answer isn't missed. Flows that are held but not
 * awaited, such as words or a way, last as long as the variable that holds them. The solo
 * settlement, backpack and research lessons also start and complete steps on the quest chain.
 */
#include "tutorial/lessons/FirstLessons.h"

#include "app/localization/LocalizationManager.h"
#include "app/screens/ScreenEntry.h"
#include "app/screens/ScreenHistoryManager.h"
#include "app/widgets/TextPulser.h"
#include "economy/EconomySignals.h"
#include "guide/ModuleSpawner.h"
#include "guide/TutorialSignals.h"
#include "guide/TutorialState.h"
#include "guide/Without.h"
#include "minigames/dicetoss/DiceTossGame.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/world/SettlementInfo.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "rpc/gamemaster/KnownIds.h"
#include "runtime/media/SoundManager.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/inventory/RewardSignals.h"
#include "services/player/IPlayer.h"
#include "settlement/SettlementSignals.h"
#include "settlement/construction/BuildingCompleteResultsView.h"
#include "settlement/workshop/WorkshopSignals.h"
#include "tutorial/lessons/WalkingGuides.h"
#include "tutorial/stage/LessonScreen.h"

namespace Orvex {

using namespace MainTutorialSteps;
using State = TutorialState;

static const ShownBy<> kRow{kWorkshopTutorial, {.behind = Behind::Screen | Behind::World}};

void FirstLessons::OnCreate() {
    On<SoloSettlementIntroDue>([this] { Begin([this] { return ShowSoloSettlement(); }); });
    // This signal comes for other screens as well, so the id is compared first and the chain is
    // asked only about the dice game. The handlers for due signals ask nothing more: whoever sends
    // those has decided already.
    On<OpenScreenSignal>([this](const OpenScreenSignal& opened) {
        if (opened.Screen == kDiceTossGame && _chain->CanTutorialStepStart(PLAY_DICE_MINIGAME))
            Begin([this] { return ShowFirstGame(); });
    });
    On<BackpackTutorialDue>([this] { Begin([this] { return ShowBackpack(); }); });
    On<PlacementTutorialDue>([this] { Begin([this] { return ShowPlacement(); }); });
    On<ResearchTutorialDue>([this] { Begin([this] { return ShowResearch(); }); });
}

// --- In the workshop

bool FirstLessons::HasBuilt() const {
    // A plot counts as soon as its building id isn't empty, whatever stands there. One filled plot
    // among several empty ones gives true, and a settlement without plots gives false.
    const auto& plots = _inventoryManager->SoloSettlement().settlement().plots();
    return std::ranges::any_of(plots, [](const auto& plot) { return !plot.value().building_id().empty(); });
}

Task<> FirstLessons::ShowSoloSettlement() {
    constexpr bool kAtTop = true;  // there the buttons are below
    // Lead takes the stops as a span, which copies nothing, so the array has to outlive the flow
    // that reads it. Being static, it does.
    static constexpr Stop kWay[] = {
        {kWorkshopTutorial, "Your town is on the table. Tap it!", "soloSettlementButton", false, 1,
         State::WorkshopSettlementIntroClickSettlement},
        {kSoloView, "Here you build. Go on!", "buildButton", kAtTop, 1,
         State::WorkshopSettlementIntroSettlementView},
        {kBuildScreen, "The monument, of course. Put it up!", "confirmButton", kAtTop, 1,
         State::WorkshopSettlementIntroSettlementBuild}};
    // The step is started here and completed in the last line, so a lesson that is broken off in
    // between leaves it open.
    _chain->StartTutorialStep(SOLO_SETTLEMENT_INTRO);
    Tutorial::At(State::WorkshopSettlementIntroStart);
    const LessonScreen table(*this, kWorkshopTutorial);
    Fire(AnimateTutorialIntro{});
    co_await Seconds(0.4);
    Fire(AnimateTutorialSlideIn{});
    // Goes round until the inventory shows a building. Who has built before skips the loop and
    // comes straight to the end; who starts a build but has nothing to show for it is led along
    // the way once more.
    while (!HasBuilt()) {
        Flow building = Heard<StartBuildActionSignal>(*this);
        {
            // The way has no end of its own. Closing this block drops the flow, and the words and
            // the hand go with it before the card is played.
            const Flow way = Lead(kWay);
            co_await building;
        }
        Tutorial::At(State::WorkshopSettlementIntroSettlementPlayCard);
        // Both are listened for at once, because the next screen may open before the finish signal
        // has been dealt with. If listening for it began after that, the wait could be for a
        // screen that has already come.
        Flow told = Heard<OpenScreenSignal>(*this), built = Heard<FinishBuildActionSignal>(*this);
        // The end of a build action doesn't tell whether something now stands there, so the
        // inventory is asked right after it.
        co_await built;
        if (HasBuilt()) co_await told;
    }
    // This is a different step from the one started above. It is completed before the closing
    // scenes, so it doesn't depend on the player staying for them.
    _chain->CompleteTutorialStep(CORE_FTUE_MONUMENT_BUILT);
    Tutorial::At(State::WorkshopSettlementIntroSettlementExit);
    // The town only comes back to close.
    std::optional<Without> town;
    // Stays empty if the view isn't found. Otherwise it lives until the coroutine ends, past both
    // waits below.
    if (Node* screen = Host().Root().Find(kSoloView)) town.emplace(*screen->Get<Element>());
    Fire(CloseScreenSignal{kBuildScreen});  // so that its cards don't come again
    // The results come first: ForceClose goes out once the player has put them away, and not while
    // they are still being read.
    co_await Until([this] { return !_screens->IsOpen(kBuildResults); });
    Fire(TutorialSignals::ForceClose{});  // it is to be seen on the table as well
    // The lesson is tied to the screen that was current when it began, so closing the town doesn't
    // end it. The last words wait until the town is off the screen.
    co_await Until([this] { return !_screens->IsOpen(kSoloView); });
    co_await Seconds(0.5);
    const std::string team = _texts->GetTeamNameByColor(_playerApi->PlayerFaction());
    co_await _modules->Dialogue(_texts->Format("The {0} will talk about that tonight.", team));
    // Awaited, so the lesson counts as running until this is done, and Begin turns others away
    // meanwhile.
    co_await _chain->CompleteTutorialStep(SOLO_SETTLEMENT_INTRO);
}

// Beside the dice, as long as they fly.
Task<> FirstLessons::ShowFirstGame() {
    using namespace TutorialSignals;
    using namespace AudioEvents;
    constexpr bool kAtTop = true;
    co_await NextFrame();  // first the game is there
    Fire(DiceTossMinigameTutorialSignal{});
    Flow paid = Heard<TutorialCompleteSignal>(*this);
    // One variable holds whatever words are up. The listeners below get it by reference and
    // overwrite it, so a new line takes the place of the old one. It has to be declared before
    // them: locals are destroyed in reverse order, and the listeners must go first.
    Flow words = _modules->Dialogue("Swipe up to toss the dice onto the board.",
                                    ModuleSpawner::Display::WaitForInput, "", kAtTop);
    // These run side by side without being awaited, for as long as the array lives. Each answers
    // its own signal as often as it comes: after two throws into the ocean and one into the
    // desert, the desert line is up.
    const Flow lines[] = {
        SayWhen<TutorialFirstDiceDragSignal>(words, "Nice! Aim for the tiles you need."),
        SayWhen<TutorialNoRewardDesertSignal>(words, "The desert gives nothing. Try another tile."),
        SayWhen<TutorialNoRewardOceanSignal>(words, "Splash! Not quite so hard."),
        SayWhen<TutorialTryAgainSignal>(words, "Have another go!")};
    co_await paid;
    // An empty flow takes the words down and puts nothing in their place.
    words = Flow();
    // She is glad of what it has brought, until the player goes on.
    auto& sound = Scope().Get<SoundManager>();
    sound.PlayDialogueSfx(IntroTutorialVO::GroupName, IntroTutorialVO::IntroTutorialMiniResultGood);
    co_await Heard<TutorialEndGameSignal>(*this);
    // Stopped by the group it was started in, in case the player goes on before the clip is over.
    sound.StopDialogueSfx(IntroTutorialVO::GroupName);
}
// Loops until its flow is dropped, so both arguments must stay valid that long. The caller passes
// a local of its own, which outlives the flows, and string literals.
template <class Signal>
Task<> FirstLessons::SayWhen(Flow& words, const char* line) {
    for (;;) {
        co_await Heard<Signal>(*this);
        words = _modules->Dialogue(line, ModuleSpawner::Display::WaitForInput, "", true);
    }
}

// --- Cards

Task<> FirstLessons::ShowBackpack() {
    struct Tab {
        const char *name, *line;
        State moment;
    };
    static constexpr Tab kTabs[] = {
        {"buildingsToggle",
         "These are your buildings. Craft their cards here, then build them in settlements.",
         State::Phase8CraftCards},
        {"gamesToggle", "Dice games bring you resources. Play them wherever you are.",
         State::Phase8MiniGameCards},
        {"specialToggle", "Special cards are put down on the map, such as your own settlement.",
         State::Phase8UniqueCards},
        {"goodsToggle", "And here you see all your goods, and what each is for.",
         State::Phase8ResourceCards}};
    const auto step = "BACKPACK_TUTORIAL";
    const Tutorial tutorial(*this);
    _chain->StartTutorialStep(step);
    Tutorial::At(State::Phase8Introduction);
    co_await Seconds(0.5);
    std::vector<HighlightTarget> tabs;
    for (const Tab& about : kTabs)
        if (Node* tab = Host().Root().Find(about.name)) tabs.emplace_back(*tab);
    // Gets the tabs all together and lives to the end of the lesson. CycleTargets moves it on
    // after each line, in step with the loop.
    TutorialHighlight light = _modules->Highlight(tabs);
    constexpr int kBesideWords = 91;
    Node& canvas = Host().Root().AddChild("WalkingGuides");
    // A shared_ptr that holds null still calls its deleter, so the canvas is removed however the
    // coroutine ends, also when the lesson is broken off. The Ref is checked because the node may
    // be gone by then.
    const std::shared_ptr<void> end(nullptr, [canvas = Ref<Node>(canvas)](void*) {
        if (canvas) canvas->Destroy();
    });
    canvas.Add<Canvas>().SetOrder(kBesideWords);
    auto& guides = canvas.Add<WalkingGuides>();
    for (size_t i = 0; i < tabs.size(); ++i) {
        Tutorial::At(kTabs[i].moment);
        Ref<TextPulser> name;  // of the tab that she speaks of
        // The same means for a single round: the pulsing stops when the round ends or the lesson
        // is broken off during the words. It captures name by reference since that is set further
        // down, and name, declared first, is still alive when the deleter runs.
        const std::shared_ptr<void> said(nullptr, [&name](void*) {
            if (name) name->StopAnimation();
        });
        // If the tab has gone in the meantime, there is no switching, walking or pulsing, but the
        // line is spoken all the same.
        if (const Ref<Node>& tab = tabs[i].target.GetNode()) {
            tab->Get<Toggle>()->SetOn(true);
            guides.WalkTo(*tab->AsRect());
            name = tab->GetOrAdd<TextPulser>();
            name->DoAnimate(0.75f);
        }
        co_await _modules->Dialogue(kTabs[i].line, ModuleSpawner::Display::Continue, "", false,
                                    guides.Wendra());
        light.CycleTargets();
    }
    // Leaves the player on the first tab of the tour and not on the last one it opened.
    if (!tabs.empty()) tabs[0].target.GetNode()->Get<Toggle>()->SetOn(true);
    Tutorial::At(State::Phase8End);
    _chain->CompleteTutorialStep(step);
}

Task<> FirstLessons::ShowPlacement() {
    // Whatever screen opens next ends the lesson, and with it the words, which are held and not
    // awaited.
    Flow next = Heard<OpenScreenSignal>(*this);
    Tutorial::At(State::Phase7bStart);
    const Flow words =
        _modules->Dialogue("This is a settlement of your own! Put it down where you like to be.",
                           ModuleSpawner::Display::WaitForInput);
    constexpr float kButton = 160;  // she stands between it and the card
    // Looks for the controller of the words under the root, so it has to come after the call to
    // Dialogue.
    Host().Root().GetInChildren<TutorialDialogueTemplateController>()->MoveUp(kButton);
    co_await next;
}

Task<> FirstLessons::ShowResearch() {
    const Tutorial tutorial(*this);
    _chain->StartTutorialStep(UNLOCK_CARD);
    Tutorial::At(State::PhaseResearchIntroStart);
    co_await _modules->Dialogue("Every card here is a building that you could make. First you research it.");
    Tutorial::At(State::PhaseResearchIntroGrantTokens);
    const auto& given = _inventory->Held().Get<Inventory::PlayerStatsProto>().tutorial_loot_collected();
    // Worked out before the loot is handed over and kept as a bool. Asked afterwards, the list
    // could already hold the package from this very run, and a newcomer would be taken for someone
    // who had it before.
    const bool isGiven = std::ranges::count(given, Known::Loot.FirstResearchPoints);
    co_await _modules->Loot(Known::Loot.FirstResearchPoints,
                            "That takes research points. Here are your first ones!", "Thank you!");
    // Who has them from an earlier try sees them come all the same.
    if (const int price = int(_prices->ResearchCardRpCostCommon());
        isGiven && _inventory->Balances().research() >= price) {
        // No loot is requested here; a message is made up so that the points are seen. It shows
        // the price of one common card: at a price of 100, a balance of 250 shows 100, and a
        // balance of 60 shows nothing.
        Inventory::RewardsProto known;
        known.mutable_currencies()->set_research(price);
        Fire(RewardsCollectedSignal{known, RewardsCollectedSignal::ScreenSpace});
    }
    Tutorial::At(State::PhaseResearchIntroComplete);
    _chain->CompleteTutorialStep(UNLOCK_CARD);
}

}  // namespace Orvex
