/*
 * Decides which buttons and displays around the world map are shown, and what a tap on them opens.
 * Screens that open or close set a HudState through Follow and ChangeState; Arrange looks that
 * state up in kRows and shows or hides the parts by their bits. kWays ties buttons to screens, and
 * Take turns their taps into signals. An inventory update runs Arrange again, since what the
 * player holds can bring a button in or take it away. Two coroutines run beside this: _routine
 * holds the hint of the current state and stops when the state changes, while _lostRewards waits
 * for a quiet moment to offer rewards that found no room.
 */
#include "world/hud/BottomLockupController.h"

#include "app/screens/Screen.h"
#include "app/screens/ScreenHistoryManager.h"
#include "avatar/AvatarSignals.h"
#include "avatar/PersonRow.h"
#include "economy/EconomySignals.h"
#include "economy/rewards/LostRewards.h"
#include "guide/ModuleSpawner.h"
#include "guide/Tutorial.h"
#include "guide/Without.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/Feature.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "services/inventory/ClientFeatureFlags.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerProfileManager.h"
#include "services/season/SeasonUtility.h"
#include "world/effects/AchievementCollectionVFX.h"
#include "world/hud/ButtonPeeper.h"
#include "world/hud/HearthlightController.h"
#include "world/hud/HudSignals.h"
#include "world/hud/IQuestSidebar.h"
#include "world/hud/PlayerProfileXpRadial.h"
#include "world/objects/totems/TotemsController.h"

namespace Orvex {

// The map itself is no screen of its own.
static const ShownBy<> kRow{kWorldView, {.behind = Behind::World, .hud = HudState::WorldView}};

namespace {

// What shows in a state.
enum HudPart : uint32_t {
    // One bit each, so that a row can join parts with | and Arrange can test them with &. A new
    // part needs a free power of two.
    kBag = 1,
    kProfile = 2,
    kRanking = 4,
    kShop = 8,
    kJournal = 16,
    kCompass = 32,
    kResources = 64,
    kTotemProfile = 256,
    kTotemTokens = 512,
    kMap = 1024,
    kMenu = 2048,
    kBuildings = 4096,
    kHearthlight = 8192,
    kChatRooms = 16384,
    kSidebar = 128,  // all of it, and not only what concerns everybody
    kBoostBar = 32768,
};
struct HudRow {
    HudState state;
    uint32_t parts;  // with none, the whole of it leaves
};
// Arrange treats a state without a row like one with 0, so a new HudState stays blank until it
// gets a row here.
constexpr HudRow kRows[] = {
    {HudState::WorldView, kBag | kProfile | kRanking | kShop | kJournal | kCompass | kResources |
                              kTotemProfile | kMap | kMenu | kBoostBar | kBuildings | kHearthlight |
                              kChatRooms | kSidebar},
    {HudState::WorldViewTotem, kBag | kProfile | kRanking | kJournal | kCompass | kResources | kTotemProfile |
                                   kTotemTokens | kHearthlight},
    {HudState::TotemInteraction, kTotemTokens},
    {HudState::PoiInteraction, kTotemTokens},
    {HudState::PersonalSettlementView, kBag | kResources},
    {HudState::QuestStatus, kResources},
    {HudState::Workshop, kBag | kProfile | kShop | kMenu | kSidebar},
    {HudState::RewardsView, kBag},
    {HudState::SettlementView, 0},
    {HudState::FabledHarvest, 0},
    {HudState::Hidden, 0},
};

constexpr const char* kTotemsIntro = "TOTEMS_INTRO";
constexpr const char* kStrategyMapIntro = "STRATEGY_MAP_INTRO_START";
constexpr const char* kStrategyMapIntroEnd = "STRATEGY_MAP_INTRO_FINISH";
constexpr const char* kFindSettlementIntro = "STRATEGY_FIND_COMMUNITY_SETTLEMENT_START";

}  // namespace

// A way to another screen: the first one that can be opened. Without any, its button stays away.
struct BottomLockupController::Way {
    HudPart part;
    // A pointer to member, so that one static table serves every instance; it is resolved with
    // this->*way.button.
    Slot<Button> BottomLockupController::*button;
    // In order of preference. A row with one screen leaves the second view empty, which FirstOpen
    // can only turn into an empty result, and that counts as no screen.
    std::array<std::string_view, 2> screens;
    // When set, Arrange also wants this gate open before it shows the button.
    std::optional<Gate> gate = {};
};
// The order inside the braces matters: the profile button leads to kPlayerProfile if that can be
// opened, and otherwise to kCharacterCreation.
const BottomLockupController::Way BottomLockupController::kWays[] = {
    {kBag, &BottomLockupController::_inventoryButton, {kBackpack}},
    {kJournal, &BottomLockupController::_notificationButton, {kQuestInbox, kInbox}},
    {kProfile, &BottomLockupController::_playerProfileButton, {kPlayerProfile, kCharacterCreation}},
    {kRanking, &BottomLockupController::_rankingButton, {kSeasonStatus}},
    {kShop, &BottomLockupController::_iapStoreButton, {kIapShop}, Gate::Shop},
    {kMap, &BottomLockupController::_mapButton, {kSeasonStatus, kMapView}},
    {kMenu, &BottomLockupController::_menuButton, {kSlideOut}},
    {kBuildings, &BottomLockupController::_buildingsButton, {kBuildingTracker}},
    {kChatRooms, &BottomLockupController::_chatButton, {kChat}, Gate::Chat},
};
// Gives an empty string when none can be opened; Arrange reads that as a reason to hide the
// button.
std::string BottomLockupController::FirstOpen(std::span<const std::string_view> screens) const {
    const auto found =
        std::ranges::find_if(screens, [this](std::string_view id) { return CanOpen(*this, id); });
    return found == screens.end() ? "" : std::string(*found);
}

void BottomLockupController::OnJoin() { Host().GetOrAdd<Canvas>().SetOrder(-10); }  // behind all screens

void BottomLockupController::OnCreate() {
    // The lambdas keep a reference to the row, which holds because kWays has static storage and
    // outlives the buttons.
    for (const Way& way : kWays) (this->*way.button)->Clicked.Add(*this, [this, &way] { Take(way); });
    On(&BottomLockupController::OnOpenScreen);
    On(&BottomLockupController::OnCloseScreen);
    // Whatever there is of them: the map of the world, without a season to look at.
    On<RankingButtonSignal>([this] {
        // The same choice as in the kMap row. The ranking button itself needs kSeasonStatus to be
        // shown, but whoever fires the signal gets the fallback to the map.
        static constexpr std::string_view kScreens[] = {kSeasonStatus, kMapView};
        Fire(OpenScreenSignal{FirstOpen(kScreens)});
    });
    _hearthlightButton->Clicked.Add(*this, [this] { _hearthlight->Open(""); });
    On<HearthlightNews>([this](const HearthlightNews& news) {
        if (_hearthlight->IsAvailable())
            _hearthlightNews->Host().Create<HearthlightNotificationPopout>().Show(news);
    });
    _chatNews->Hide();
    On<ChatNews>([this](const ChatNews& news) {
        // A count of 0 hides the label, so the "0" written next isn't seen.
        _chatNews->Show(news.Count > 0);
        _chatNews->SetText(std::to_string(news.Count));
    });
    On<RewardsLeftBehind>([this] { ShowLostRewards(); });
    On<PlayerRewardsCollected>([this](const auto& signal) {
        if (signal.Rewards.has_forfeiting_rewards()) ShowLostRewards();
    });
    On<RewardsCollectedSignal>([this](const auto& signal) {
        const bool isFind = signal.Mode == signal.WorldSpace;  // which holds nobody up
        if (!isFind && signal.Rewards.has_forfeiting_rewards()) ShowLostRewards();
    });
    // Follow leaves RewardsView alone and just notes the state of the open screen in
    // _visibleState. This is where the noted state takes over.
    On<RewardsScreenComplete>([this] { ChangeState(_visibleState); });
    On<InventoryApiUpdatedSignal>(&BottomLockupController::OnInventoryUpdated);
    _friendNews->Hide();
    On<FriendsWaiting>([this](const FriendsWaiting& friends) { _friendNews->Show(friends.IsTrue); });
    Scale(_devCardsFull->Host(), glm::vec3(1.2f), 0.3f).SetEase(Ease::InOutQuad).SetLoops(-1, Loop::Yoyo);
    _bonusMultiplier->Hide();
    _bonusMultiplier->Clicked.Add(*this, [this] { Fire(OpenScreenSignal{kSeasonBonus}); });
    _totemTokens->Follow(Resource::TOTEM);
    _totemShop->Clicked.Add(*this, [this](const Touch&) {
        // CanOpen is asked first, so a tap that leads nowhere isn't taken from the limiter.
        if (CanOpen(*this, kIapShop) && _taps->TakeTap()) Fire(kIapShop.With({"general:minigames"}));
    });
    _online->ShowMeOnline();
    // The same flag makes Take open kSettings instead of the slide-out, so icon and target have to
    // change together.
    if (_gameMaster->IsFeatureEnabled(FeatureFlags::SETTINGS_V2)) _menuButton->SetIcon("settings");
    _inventoryButton->Host().Add<ButtonPeeper<InventoryButtonPeepSignal>>();
    _playerProfileButton->Host().Add<ButtonPeeper<PlayerProfileButtonPeepSignal>>();
    On<PlayerProfileItemCollectedSignal>([this] {
        constexpr const char* kJump = "PlayerProfileItemCollected";
        // Finishes a jump still under way before the position is read. Otherwise a second item at
        // the top of the first jump would take 20 units too high for the resting place, and the
        // button would stay up there.
        CompleteTweens(kJump);
        Button& button = *_playerProfileButton;
        const glm::vec2 place = button.Transform().AnchoredPosition();
        Sequence(*this)
            .Append(Scale(button.Host(), {1.5f, 0.8f, 1}, 0.05f))
            .Join(MoveAnchored(button, place + glm::vec2(0, 20), 0.05f))
            .Append(Scale(button.Host(), glm::vec3(1), 0.25f))
            .Join(MoveAnchored(button, place, 0.25f))
            .Run()
            .SetId(kJump);
    });
    _playerProfileButton->Host().Create<PlayerProfileXpRadial>().Host().SetSiblingIndex(1);  // around it
    Scope().Get<Effects>().bag.element = _bag->Transform();
    Scope().Get<AchievementCollectionVFX>("Achievement").ProfileButton.element =
        _playerProfileButton->Transform();
    // _state starts as Hidden, so this fills in texts and the season without starting a hint.
    // Follow comes last and moves on to the state of the open screen, which may start one.
    OnInventoryUpdated();
    Arrange();
    DelayedCall(*this, 0, [this] { Arrange(); });  // once the quests beside the map are there, too
    Follow(_history->CurrentScreenId());
}

// Ranking and map share RankingButtonSignal, so they end up on the same screen as any other sender
// of it. The rest choose their screen at the moment of the tap, not when the button was shown.
void BottomLockupController::Take(const Way& way) {
    if (!_taps->TakeTap()) return;
    if (way.part == kRanking || way.part == kMap)
        Fire(RankingButtonSignal{});
    else if (way.part == kMenu && _gameMaster->IsFeatureEnabled(FeatureFlags::SETTINGS_V2))
        Fire(OpenScreenSignal{kSettings});
    else
        Fire(OpenScreenSignal{FirstOpen(way.screens)});
}

// Some buttons are there only while they lead to something.
bool BottomLockupController::IsNeeded(const Way& way) const {
    // The sidebar takes the place of this button. It may turn up after OnCreate, hence the delayed
    // Arrange there.
    if (way.part == kJournal) return !IQuestSidebar::In(Scope());
    if (way.part == kBuildings)
        return !_inventory->Held().All<Inventory::TrackedBuildingSettlementProto>().empty();
    return true;
}

// --- States

// One that has left again at once is heard of after the one behind it.
void BottomLockupController::OnOpenScreen(const OpenScreenSignal&) { Follow(_history->CurrentScreenId()); }
void BottomLockupController::OnCloseScreen(const CloseScreenSignal& signal) {
    // Closing a warning leaves the state as it is, and so a running hint goes on.
    if (signal.Screen != kWarningView) Follow(_history->CurrentScreenId());
}
// _visibleState is updated even during RewardsView, so that RewardsScreenComplete finds the latest
// screen and not the one from before the rewards.
void BottomLockupController::Follow(std::string_view screen) {
    _visibleState = ScreenEntry::Of(screen).hud;
    if (_state != HudState::RewardsView) ChangeState(_visibleState);
}

void BottomLockupController::ChangeState(HudState nextState) {
    // Asking for the current state again does nothing, which keeps a running hint from starting
    // over.
    if (std::exchange(_state, nextState) == nextState) return;
    // The order matters: the old hint stops before the buttons change, and a new one starts after
    // Arrange, because the Wants... checks ask whether the ranking button is active.
    _routine.Stop();
    Arrange();
    if (_state == HudState::WorldView) _routine = GuideInWorld();
    if (_state == HudState::WorldViewTotem) _routine = GuideToRanking();
    if (_state == HudState::SettlementView) ShowLostRewards();
}

void BottomLockupController::Arrange() {
    // Can be called at any time, as it works everything out afresh from _state, the gates and the
    // inventory.
    const auto row = std::ranges::find(kRows, _state, &HudRow::state);
    const uint32_t parts = row == std::end(kRows) ? 0 : row->parts;
    _content->SetShown(parts != 0);
    // Comes before the early return below, since the sidebar has to be told even when no part is
    // left.
    if (IQuestSidebar* sidebar = IQuestSidebar::In(Scope()))
        sidebar->SetGlobalNotificationsOnly(!(parts & kSidebar));
    if (!parts) return;  // what it shows may peep out
    for (const Way& way : kWays) {
        // A button needs three things: its bit in the state, an open gate with a screen to go to,
        // and IsNeeded. In WorldView the shop has its bit, yet stays away while Gate::Shop is
        // closed.
        const bool isOpen = (!way.gate || _gates->IsOpen(*way.gate)) && !FirstOpen(way.screens).empty();
        (this->*way.button)->Show((parts & way.part) && isOpen && IsNeeded(way));
    }
    _resources->Host().SetActive(parts & kResources);
    // Compares the whole set and not one bit: true for TotemInteraction and PoiInteraction, which
    // show nothing but tokens, and false for WorldViewTotem, which shows them among other parts.
    _bannerRoom->Show(parts == kTotemTokens);
    _boosts->Host().SetActive(parts & kBoostBar);
    _compass->Host().SetActive(parts & kCompass);
    _totemProfile->Host().SetActive((parts & kTotemProfile) && _totems->IsTotemFeatureAvailable());
    _hearthlightButton->Show((parts & kHearthlight) && _hearthlight->IsAvailable());
    // At a PoiInteraction the tokens show even before the totem tutorial is done; the other states
    // wait for it.
    const bool knowsTokens = _state == HudState::PoiInteraction || _totems->IsTotemTutorialCompleteAndReady();
    _totemTokens->Show((parts & kTotemTokens) && knowsTokens);
    // RewardsView keeps the bag in sight, but it can't be pressed there.
    _inventoryButton->SetInteractable(_state != HudState::RewardsView);
    PlaceBackpack(_state == HudState::PersonalSettlementView);
}

// A settlement has buttons of its own where the bag stands on the map.
void BottomLockupController::PlaceBackpack(bool isInSettlement) {
    constexpr glm::vec2 kInSettlement{0, 420};
    RectTransform& bag = _inventoryButton->Transform();
    // Taken out of the row's layout first, which would otherwise set the position itself. Back on
    // the map the layout has it again, with no offset.
    bag.SetIgnoresLayout(isInSettlement);
    bag.Place(isInSettlement ? "bottom left" : "center");
    bag.SetAnchoredPosition(isInSettlement ? kInSettlement : glm::vec2(0));
}

void BottomLockupController::OnInventoryUpdated() {
    const bool isFull = _inventoryManager->DevCardsFull() || _inventoryManager->ResourceCardsFull() ||
                        _inventoryManager->MiniGameCardsFull();
    // Without an inventory the full mark stays off, whatever the limits say.
    _devCardsFull->Show(isFull && _inventory->HasInventory());
    _level->SetText(std::to_string(_inventory->Held().Get<Inventory::PlayerStatsProto>().level()));
    // Whether _root took touches tells whether there was a season at the last update, so it has to
    // be read before SetShown changes it. The signal goes out when a season appears, not at each
    // update.
    const bool hasSeason = _season->HasCurrentSeason(), hadSeason = _root->BlocksTouches();
    _root->SetShown(hasSeason);
    if (hasSeason && !hadSeason) Fire(BetweenSeasonsUIWorldViewLoaded{});
    Arrange();
    // A quest or a lesson may have made one of the hints due.
    if (_routine.Running() || Tutorial::IsRunning()) return;
    if (_state == HudState::WorldView) _routine = GuideInWorld();
    if (_state == HudState::WorldViewTotem) _routine = GuideToRanking();
}

void BottomLockupController::OnUpdate() {
    const float bonus = _season->CurrentMinigameBonusMultiplier();
    const bool shown = bonus > 1 && _state != HudState::Hidden;
    // Still inactive means that it appears in this frame. The animations are set up once, because
    // Show below makes it active before the next frame.
    if (shown && !_bonusMultiplier->Host().Active()) {
        _bonusMultiplier->SetAlpha(0);
        Fade(*_bonusMultiplier, 1, 0.5f);
        ShakeRotation(_bonusMultiplier->Host(), {0, 0, 25}, 0.75f, 50, 50)
            .SetEase(Ease::InOutQuad)
            .SetDelay(1.5f);
        PunchScale(_bonusMultiplier->Host(), glm::vec3(0.2f), 0.75f).SetDelay(1.5f);
    }
    if (shown != _bonusMultiplier->Host().Active()) _bonusMultiplier->Show(shown);
    // The text is written when the number changes, not every frame. The cast drops the decimals
    // that to_string would add: 3.0 gives "3x".
    if (shown && std::exchange(_lastBonus, bonus) != bonus)
        _bonusMultiplier->SetText(std::to_string(int(bonus)) + "x");
}

Node* BottomLockupController::GetQuestBubbleObj(std::string_view uid) const {
    IQuestSidebar* sidebar = IQuestSidebar::In(Scope());
    return sidebar ? sidebar->GetQuestBubbleObj(uid) : nullptr;
}

// --- Rewards without room

bool BottomLockupController::LostRewardsUIActive() const {
    return _history->CurrentScreenId() == kLostRewards;
}
// Holds the signal back while the lost rewards are open, even if the state is still WorldView.
bool BottomLockupController::CanSendLevelUpSignal() const {
    return _state == HudState::WorldView && !LostRewardsUIActive();
}

// One member holds the offer, so a new call replaces one that still waits, and its delay begins
// again.
void BottomLockupController::ShowLostRewards() { _lostRewards = OfferLostRewards(); }

Task<> BottomLockupController::OfferLostRewards() {
    co_await Seconds(1.2);
    // The server is asked just when nothing is known locally; the checks below then go by what
    // came back.
    if (!_inventoryManager->LostRewardsExists()) co_await _inventory->RequestInventoryAndPoiCollection(true);
    // A new level, the day's recap or the shop comes first.
    co_await Until([this] {
        // Ends at once if the screen is already open, and isDue then sees to it that nothing more
        // happens. Otherwise the HUD must take touches and the open screen must not be busy.
        return LostRewardsUIActive() ||
               (_content->BlocksTouches() && !ScreenEntry::Of(_history->CurrentScreenId()).isBusy);
    });
    // Asked twice, as collecting takes time and changes the answer: if everything fitted in,
    // LostRewardsExists is false afterwards and the screen stays closed.
    const auto isDue = [this] {
        const bool isInTheWay = Tutorial::IsRunning() || LostRewardsUIActive() || _totems->IsLoading();
        return !isInTheWay && _inventoryManager->LostRewardsExists() && CanOpen(*this, kLostRewards);
    };
    if (isDue() && _inventoryManager->HasRoomForLostRewards()) co_await CollectLostRewards(*this, false);
    if (isDue()) Fire(OpenScreenSignal{kLostRewards});
}

// --- Hints

Task<> BottomLockupController::GuideInWorld() {
    if (_quests->Version() == MainQuestVersion::Old) {
        if (_gameMaster->IsFeatureEnabled(FeatureFlags::TOTEMS_FEATURE) &&
            !_inventoryManager->IsTutorialStepCompleted(kTotemsIntro))
            co_await PointAtTotem();
        co_return;
    }
    // A single nudge: the step is completed right after it, without waiting for a tap.
    if (_inventoryManager->IsClientFeatureAvailable(ClientFeatureFlags::MAP_VIEW_SCORES) &&
        !_inventoryManager->IsTutorialStepCompleted(MainTutorialSteps::INTRO_SCORE_BUTTON)) {
        PunchScale(_rankingButton->Host(), glm::vec3(0.25f), 1);
        _quests->CompleteTutorialStep(MainTutorialSteps::INTRO_SCORE_BUTTON);
    }
    const char* trade = MainTutorialSteps::TRADE_WITH_FRIEND;
    // Started here but awaited last, so that the hint at the profile can stand while the ranking
    // hints run. Without the trade step it stays empty.
    Flow friends;
    if (_quests->CanTutorialStepStart(trade) && _quests->HasStartedTutorialStep(trade))
        friends = _modules->Click(*_playerProfileButton);
    co_await GuideToRanking();
    co_await friends;
}

// With nothing beside it that leads elsewhere.
Task<> BottomLockupController::PointAtTotem() {
    // This and the hand are locals of the coroutine, so both last as long as the wait below.
    const Without map(*_mapButton, *_rankingButton);
    const TutorialHand hand = _modules->Hand(_totemProfile->Host(), 1, TutorialHand::kUrgent);
    co_await Until([this] { return _inventoryManager->IsTutorialStepCompleted(kTotemsIntro); });
}

Task<> BottomLockupController::GuideToRanking() {
    if (WantsStrategyMapIntro()) co_await PointAtRanking(kStrategyMapIntro);
    // Checked after the first hint has ended. It needs kStrategyMapIntroEnd done, and the first
    // needs it undone, so both run in one go just when that step is completed in between.
    if (WantsFindSettlementIntro()) co_await PointAtRanking(kFindSettlementIntro);
}

// Takes the step by value, so that the coroutine owns its text across the wait.
Task<> BottomLockupController::PointAtRanking(std::string step) {
    // Completed before the click is awaited, so a hint cut short by another state counts as given.
    _quests->CompleteTutorialStep(step);
    co_await _modules->Click(*_rankingButton);
}

bool BottomLockupController::WantsStrategyMapIntro() const {
    const auto done = [this](const char* step) { return _inventoryManager->IsTutorialStepCompleted(step); };
    // Needs V3 quests, a visible ranking button and the totem intro done. If the closing step is
    // already complete, the opening one is no longer offered.
    return _quests->Version() == MainQuestVersion::V3 && _rankingButton->Host().Active() &&
           _inventoryManager->IsClientFeatureAvailable(ClientFeatureFlags::STRATEGY_MAP) &&
           !done(kStrategyMapIntro) && done(kTotemsIntro) && !done(kStrategyMapIntroEnd);
}
bool BottomLockupController::WantsFindSettlementIntro() const {
    const auto has = [this](ClientFeatureFlags feature) {
        return _inventoryManager->IsClientFeatureAvailable(feature);
    };
    // Follows on from the strategy map intro: its closing step must be done, and settlements must
    // be available on the map.
    return _quests->Version() == MainQuestVersion::V3 && _rankingButton->Host().Active() &&
           has(ClientFeatureFlags::STRATEGY_MAP) && has(ClientFeatureFlags::MAP_VIEW_SETTLEMENTS) &&
           _gameMaster->IsFeatureEnabled("NEAREST_SETTLEMENT_FEATURE") &&
           _inventoryManager->IsTutorialStepCompleted(kStrategyMapIntroEnd) &&
           !_inventoryManager->IsTutorialStepCompleted(kFindSettlementIntro);
}

}  // namespace Orvex
