/*
 * Fills the profile screen from what is held locally and opens other screens from its buttons.
 * OnCreate wires the taps; OnOpen runs Refresh first and then starts the tasks for season points
 * and the friend count, which fill in their own labels once answers come. Refresh also decides
 * whether achievements show as a page here, as a button or not at all, so OnOpen may follow a wish
 * for that tab only after it. Inventory changes run Refresh again, but not those tasks.
 */
#include "progression/profile/PlayerProfileUi.h"

#include "app/localization/LocalizationManager.h"
#include "app/widgets/FactionVisuals.h"
#include "avatar/AvatarSignals.h"
#include "avatar/PersonRow.h"
#include "economy/Goods.h"
#include "engine/text/Format.h"
#include "guide/ModuleSpawner.h"
#include "guide/Tutorial.h"
#include "progression/profile/AchievementListItem.h"
#include "progression/profile/BannerEditorUI.h"
#include "progression/profile/PreferredResource.h"
#include "progression/rankings/SeasonPoints.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/ClientEntity.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/progression/Season.pb.h"
#include "rpc/UntilAnswered.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/InventorySignals.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerApi.h"
#include "services/player/PlayerProfileManager.h"
#include "services/player/Standings.h"
#include "services/season/SeasonUtility.h"
#include "services/social/SocialApi.h"
#include "world/hud/HudSignals.h"

namespace Orvex {

static const ShownBy<PlayerProfileUi> kRow{kPlayerProfile, {.title = "Profile", .icon = "person"}};

void PlayerProfileUi::OnCreate() {
    OnTap(_backButton, &PlayerProfileUi::GoBack);
    OnTap(_settingsButton, [this] { Open(kSettings); });
    OnTap(_avatarButton, [this] { Open(kCharacterCreation, Choosing::Anew); });
    OnTap(_bannerButton, [this] { Open(kBannerEditor); });
    OnTap(_allGamesButton, [this] { Open(kMyCorvaneProfile, ""); });
    _allGamesButton->Show(CanOpen(*this, kMyCorvaneProfile));
    // The button's text and icon come from the inventory, so Refresh has to wait until the dialog
    // has ended.
    OnTap(_wishButton, [this]() -> Task<> {
        co_await Ask<PreferredResource>(*this);
        Refresh();
    });
    _online->ShowMeOnline();
    OnTap(_achievementsButton, [this] { Open(kAchievements); });
    OnTap(_almanacButton, [this] { Open(kAlmanac); });
    OnTap(_friendsButton, [this] { Open(kFriends); });
    _friendsButton->Show(CanOpen(*this, kFriends));
}
void PlayerProfileUi::OnEnable() { On<InventoryApiUpdatedSignal>(&PlayerProfileUi::Refresh); }

void PlayerProfileUi::OnOpen(const std::string& tab) {
    Refresh();
    LoadPoints();
    CountFriends();
    // The lesson runs for as long as it needs, so an opening in the meantime must not begin it a
    // second time.
    if (!_lesson.Running()) _lesson.Begin([this] { return GuideToFriends(); });
    // A prefix is enough here, while "Achievements" below must match exactly.
    if (tab.starts_with("Friends")) return Open(kFriends);
    const char* tour = MainTutorialSteps::PLAYER_PROFILE_ACHIEVEMENTS;
    // A tutorial step that has started and may go on leads to the achievements even when no tab
    // was asked for.
    const bool isLed = _chain->CanTutorialStepStart(tour) && _chain->HasStartedTutorialStep(tour);
    if (tab != "Achievements" && !isLed) return;
    // Refresh has made at most one of the two active: the button leads to a screen of its own, the
    // page lies further down on this one. With the gate closed neither is, and the profile stays
    // as it is.
    if (_achievementsButton->Host().Active()) return Open(kAchievements);
    if (!_achievementsPage->Host().Active()) return;
    DelayedCall(*this, 0.1f, [this] {
        _scroll->ScrollToTop(*_achievementsPage->Host().AsRect(), 0.25f);
        _achievementsPage->Introduce();
    });
}

void PlayerProfileUi::Refresh() {
    const auto& stats = _inventory->Held().Get<Inventory::PlayerStatsProto>();
    const auto faction = _playerApi->PlayerFaction();
    _avatar->SetAvatar(_inventoryManager->Avatar(), faction);
    _name->SetText(_playerApi->HasNickname() ? _playerApi->Player().nickname() : "");
    _faction->Show(faction);
    _walked->SetText(Format("{0:N1} km", stats.total_distance_walked() / 1000));
    _level->SetText(_texts->Format("Level {0}", stats.level()));
    // Experience counts from the start of the level. With a start of 1000, a next level at 3000
    // and 1500 points, it shows 500 of 2000. A span of zero or less means that no level follows.
    const int begin = stats.limits().level_start_exp(), span = stats.limits().next_level_exp() - begin;
    _experience->SetText(span > 0 ? Format("{0:N0} / {1:N0}", stats.experience_points() - begin, span)
                                  : _texts->Text("The highest there is"));
    const float progress = _gates->ProgressToNextLevel();
    // The exchange remembers the new value even when nothing moves, so a Refresh with the same
    // progress starts no animation. The first one runs up from 0.
    if (const float before = std::exchange(_progress, progress); before != progress)
        Animate(*_xpBar, before, progress, 0.6f, [this](float value) {
            _xpBar->SetValue(value);
        }).SetEase(Ease::OutCubic);
    // The gate says whether there are achievements at all, the feature flag in which form. The
    // banner's frame follows the flag alone, its button the gate alone.
    const bool hasAchievements = _gates->IsOpen(Gate::Achievements),
               isPage = _gameMaster->IsFeatureEnabled(FeatureFlags::ACHIEVEMENTS_V2);
    _achievementsPage->Host().SetActive(hasAchievements && isPage);
    _achievementsButton->Show(hasAchievements && !isPage);
    _bannerFrame->Show(isPage);
    _bannerButton->Show(hasAchievements);
    // GoodOf's result is dereferenced, so the wish must be a resource that it knows.
    const Good& wish = *GoodOf(PreferredResource::Of(*_inventory));
    _wishButton->SetIcon(wish.icon);
    _wishButton->SetText(_texts->Format("My wish: {0}", _texts->Text(wish.name)));
    _banner->Show(_inventory->Held().Get<Badge::BannerProto>(), faction,
                  SortedAchievements(*this, SortType::Alphabet));
}

Task<> PlayerProfileUi::CountFriends() {
    const auto ask = [this] { return Scope().Get<SocialApi>().ReadFriendIds(); };
    const auto friends = co_await UntilAnswered(*this, ask);
    // No answer and no friends look the same: the label stays without a number. Three friends give
    // "Friends: 3".
    const size_t count = friends ? friends->size() : 0;
    _friendsButton->SetText(_texts->Text("Friends") + (count ? Format(": {0}", count) : ""));
}

Task<> PlayerProfileUi::GuideToFriends() {
    const char* step = MainTutorialSteps::TRADE_WITH_FRIEND;
    if (!_friendsButton->Host().Active() || !_chain->CanTutorialStepStart(step) ||
        !_chain->HasStartedTutorialStep(step))
        co_return;
    co_await _guide->Click(*_friendsButton);
    // The step is completed before the closing words, so it counts even if the player leaves while
    // they are still showing.
    _chain->CompleteTutorialStep(step);
    co_await _guide->Dialogue("Here are your friends. Send one of them a box, and you will get one back!");
}

Task<> PlayerProfileUi::LoadPoints() {
    // A copy, which lives in the coroutine and so still holds after the wait for the points below.
    const std::string season = _season->Current().id();
    auto& scores = _playerApi->GetFactionScores(LeaderboardRankingType::Global, "", season);
    const auto show = [this](const ScoreResponse& scores) {
        _red->Show(Faction::RED, scores.Score(Faction::RED));
        _blue->Show(Faction::BLUE, scores.Score(Faction::BLUE));
        _yellow->Show(Faction::YELLOW, scores.Score(Faction::YELLOW));
        const Standings standings(scores);
        _standing->SetIcon(UI::FactionColors::Icon(standings.Leader()));
        _standing->SetText(SeasonClockUi::Standing(*_texts, standings));
    };
    // The scores at hand show at once, and the same function then serves each update. Only the
    // player's own points have to be waited for.
    show(scores);
    scores.Updated.Add(*this, show);
    const std::string points = co_await SeasonPoints(*_playerApi, season);
    _points->SetText(points);
}

}  // namespace Orvex
