/*
 * Gathers what is known of the player into one PlayerState and records it as attributes, along
 * with events for limits that have just been reached. The four update methods each set a flag, but
 * only those for currency and inventory go on to RecordAttributesAndEvents, which does nothing
 * until all four flags are set. From there Ask collects the state through the Asked handlers and
 * Record sends it. ForceRecordAttributes takes the same two steps without looking at the flags or
 * the time, and leaves both as they are.
 */
#include "telemetry/game/TelemetryUtility.h"

#include "engine/core/FrameLoop.h"
#include "telemetry/Events.h"
#include "telemetry/OrvexTelemetry.h"

namespace Orvex {

constexpr double kMinDelayBetweenAttributeUpdates = 7;

// These three keep a known value apart from an unset one: false and 0 become -1, an empty text
// becomes "null".
static int32_t Flag(bool value) { return value ? 1 : -1; }
static int32_t Count(int32_t value) { return value ? value : -1; }
static std::string Text(const std::string& value) { return value.empty() ? "null" : value; }

UserAttributesProto AttributesOf(const PlayerState& player) {
    UserAttributesProto attributes;
    attributes.set_settlement_team(player.Faction);
    attributes.set_nickname(player.Nickname);
    attributes.set_player_level(player.Level);
    // Rounded down to whole percent: 0.375 gives 37, while 0.005 gives 0 and is therefore sent as
    // -1.
    attributes.set_percent_next_level(Count(int32_t(std::floor(player.NextLevelProgress * 100))));
    attributes.set_has_minigame_cards(Flag(player.HasMinigameCards));
    attributes.set_can_collect_daily_reward(Flag(player.CanCollectDailyReward));
    attributes.set_can_collect_quest_reward(Flag(player.HasCompletedQuests));
    attributes.set_onboarding_complete(Flag(player.OnboardingComplete));
    attributes.set_coins_count(Count(player.Gold));
    attributes.set_buildable_building(Text(player.BuildableBuilding));
    attributes.set_can_craft_building(Flag(player.CanCraftBuilding));
    attributes.set_can_unlock_building(Flag(player.CanUnlockBuilding));
    attributes.set_totem_at_poi(Flag(player.HasPersonalTotem));
    attributes.set_totem_token_count(Count(player.TotemTokens));
    attributes.set_has_sent_gift(Flag(player.HasSentTrade));
    attributes.set_gift_inventory_count(Count(player.TradeBoxes));
    // Unknown friends leave both fields unset, whereas a known count of 0 is sent as -1. The gift
    // has an unknown state of its own, even when the count is known.
    if (player.KnownFriends) {
        attributes.set_current_friend_count(Count(player.KnownFriends->Count));
        if (const auto gift = player.KnownFriends->HasUnopenedGift)
            attributes.set_has_unopened_gift(Flag(*gift));
    }
    return attributes;
}

// Records nothing by itself; the next currency or inventory update does. An empty value also
// counts as an answer, so that missing friends don't hold back the rest.
void TelemetryUtility::OnFriendListUpdated(std::optional<PlayerState::Friends> friends) {
    _friends = friends;
    _friendsReady = true;
}

void TelemetryUtility::OnPlayerStatsUpdated(int32_t level) {
    // The level is kept in the shared telemetry object, from which Ask reads it back.
    _telemetry->PlayerLevel = level;
    _statsReady = true;
}

void TelemetryUtility::OnCurrencyUpdated() {
    _currenciesReady = true;
    RecordAttributesAndEvents();
}

void TelemetryUtility::OnInventoryUpdated() {
    _inventoryReady = true;
    RecordAttributesAndEvents();
}

PlayerState TelemetryUtility::Ask() {
    PlayerState player{.Level = _telemetry->PlayerLevel, .KnownFriends = _friends};
    // The handlers write into this same object, so what none of them fills in keeps its default.
    Asked(player);
    return player;
}

void TelemetryUtility::Record(const PlayerState& player) {
    // The assignment replaces the whole message, including anything set in it before.
    _telemetry->Record<UserAttributesProto>([&](auto& event) { event = AttributesOf(player); });
}

void TelemetryUtility::RecordAttributesAndEvents() {
    const double now = Loop().clock.gameTime;
    // An update that comes too early is dropped and not made up for later. A limit that is reached
    // and left again between two recordings goes unnoticed.
    if (!_friendsReady || !_statsReady || !_currenciesReady || !_inventoryReady || now < _nextUpdateTime)
        return;
    const PlayerState player = Ask();
    Record(player);
    const bool isFirst = std::exchange(_firstUpdate, false);
    // The first recording doesn't start the waiting time. With a first one at 10 seconds, another
    // may follow at 10.5, and the next only from 17.5.
    if (!isFirst) {
        _nextUpdateTime = now + kMinDelayBetweenAttributeUpdates;
        if (player.HasCompletedQuests) _telemetry->RecordFirst<CompletedFirstQuestTelemetryProto>();
    }
    // What was full from the beginning is no news.
    const auto becomes = [&](bool& was, bool is) { return !std::exchange(was, is) && is && !isFirst; };
    // The new state is stored on each pass, even when no event follows. Cards that are full at the
    // first recording send nothing; once a later recording has seen them not full, the next one
    // that finds them full sends the event.
    if (becomes(_resourceCardsFull, player.ResourceCardsFull))
        _telemetry->RecordLevel<ReachedResourceCardCapTelemetryProto>();
    if (becomes(_devCardsFull, player.DevCardsFull))
        _telemetry->RecordLevel<ReachedDevCardCapTelemetryProto>();
    if (becomes(_goldExceeded, player.HasExceededDailyGoldEarning))
        _telemetry->RecordLevel<ReachedGoldCapTelemetryProto>();
}

// Sends made-up values straight away, without the flags or the waiting time, and leaves the
// remembered states alone.
void TelemetryUtility::TestRecordEvents() {
    auto& telemetry = *_telemetry;
    telemetry.RecordLevel<InitialOnboardCompleteTelemetryProto>();
    telemetry.RecordLevel<DiscoverFirstSettlementTelemetryProto>();
    telemetry.RecordLevel<DiscoverFirstResourceTelemetryProto>();
    telemetry.Record<LevelUpTelemetryProto>([](auto& event) { event.set_current_level(1); });
    telemetry.RecordLevel<CollectedDailyRewardTelemetryProto>();
    telemetry.RecordLevel<ReachedResourceCardCapTelemetryProto>();
    telemetry.RecordLevel<ReachedDevCardCapTelemetryProto>();
    telemetry.RecordLevel<ReachedGoldCapTelemetryProto>();
    telemetry.RecordLevel<PlayedFirstMiniGameTelemetryProto>();
    telemetry.RecordLevel<CollectedQuestRewardTelemetryProto>();
    telemetry.RecordLevel<BuildHometownTelemetryProto>();
    telemetry.Record<AddedFriendTelemetryProto>([](auto& event) { event.set_current_friend_count(42); });
    telemetry.RecordLevel<BuiltFirstBuildingTelemetryProto>();
    telemetry.RecordLevel<TappedFirstShrubTelemetryProto>();
    telemetry.RecordLevel<FirstParkPlayTelemetryProto>();
    telemetry.RecordLevel<CompletedFirstQuestTelemetryProto>();
    telemetry.Record<SettlementContributionTelemetryProto>([](auto& event) {
        event.set_settlement_name("TEST");
        event.set_building_contributed("TEST_BUILDING");
        event.set_constructing_player_nickname("TEST_PLAYER");
    });
}

}  // namespace Orvex
