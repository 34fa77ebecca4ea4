/*
 * Gathers invitations to a fabled harvest and mentions in chat from two sources. Push messages are
 * taken on creation, when the world view opens and when the app resumes there; the inbox of the
 * social service is polled without end. Invitations from both meet in the shared
 * LatestFabledHarvestInviteData, which is marked ready once a start time is known. Mentions from
 * the inbox are fired as news, while a link in a push message is opened at once.
 */
#include "quests/journal/PushNotificationGetter.h"

#include <nlohmann/json.hpp>

#include "app/localization/LocalizationManager.h"
#include "app/screens/ScreenHistoryManager.h"
#include "engine/core/FrameLoop.h"
#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/player/FabledHarvestRpc.pb.h"
#include "protocol/social/SocialNotificationClient.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/Epoch.h"
#include "runtime/math/Random.h"
#include "services/inventory/ClientFeatureFlags.h"
#include "services/inventory/HarvestApi.h"
#include "services/inventory/InventoryManager.h"
#include "services/social/OrvexPushNotifications.h"
#include "services/social/SocialApi.h"
#include "world/hud/HearthlightController.h"
#include "world/hud/HearthlightNotificationPopout.h"

namespace Orvex {

static constexpr std::string_view kInvitation = "fabled_harvest_invite",
                                  kMention = "hearthlight_chat_mention", kLink = "HEARTHLIGHT_LINK";

void PushNotificationGetter::OnCreate() {
    On<OpenScreenSignal>([this](const OpenScreenSignal& signal) {
        if (signal.Screen == kWorldView) GetNotifications();
    });
    GetNotifications();
    Poll();
}

// Whoever taps a message comes back with it.
void PushNotificationGetter::OnPause(bool paused) {
    if (!paused && _screens->CurrentScreenId() == kWorldView) GetNotifications();
}

// --- Push messages

// Names and values: [{"n": "GAME_ID", "l": "7"}]. None when it isn't such a list.
static std::optional<std::vector<std::pair<std::string, std::string>>> EntriesOf(const std::string& json) {
    std::vector<std::pair<std::string, std::string>> entries;
    // With exceptions switched off, broken JSON gives a discarded value, which is no array and so
    // ends in the line below.
    const auto list = nlohmann::json::parse(json, nullptr, false);
    if (!list.is_array()) return std::nullopt;
    for (const auto& entry : list) {
        if (!entry.is_object()) continue;
        const auto name = entry.find("n"), value = entry.find("l");
        // Entries of another shape are skipped one by one, and the rest of the list still counts.
        if (name != entry.end() && value != entry.end() && name->is_string() && value->is_string())
            entries.emplace_back(name->get<std::string>(), value->get<std::string>());
    }
    return entries;
}

void PushNotificationGetter::GetNotifications() {
    // Takes the messages out of the shared list, so that each is handled once however often this
    // is called.
    auto messages = std::exchange(_push->Messages, {});
    for (auto& message : messages) {
        const auto entries = EntriesOf(message["v"]);
        if (!entries) continue;
        if (message["t"] == kInvitation) {
            // Has to be set before the invitation is taken, since the start time request reads it
            // to let a known game through again.
            LatestFabledHarvestInviteData.ForceOpenFromPushNotification = true;
            TakeInvitation({entries->begin(), entries->end()});
        } else {
            for (const auto& [name, value] : *entries)
                if (name == kLink) _hearthlight->Open(value);
        }
    }
}

void PushNotificationGetter::TakeInvitation(const Values& values) {
    auto& invitation = LatestFabledHarvestInviteData;
    for (const auto& [name, field] :
         {std::pair("POI_ID", &invitation.POI_ID), std::pair("GAME_ID", &invitation.GAME_ID),
          std::pair("SENDER_ID", &invitation.SENDER_ID)})
        if (const auto value = values.find(name); value != values.end()) *field = value->second;
    GetFabledHarvestStartTime();
}

Task<> PushNotificationGetter::GetFabledHarvestStartTime() {
    // The copy lives through the wait, in which another invitation may overwrite the shared one.
    // If the game differs afterwards, the late answer is dropped.
    const std::string game = LatestFabledHarvestInviteData.GAME_ID;
    if (game.empty()) co_return;
    const auto reply = co_await _harvest->GetFabledHarvestEvents(std::span(&game, 1));
    auto& invitation = LatestFabledHarvestInviteData;
    if (!reply.Success() || reply->events().empty() || game != invitation.GAME_ID) co_return;
    const auto& rooms = reply->events(0).rooms();
    invitation.StartTime = rooms.empty() ? 0 : rooms[0].value().start_time_s();
    // The social service tells of it until it has begun.
    const bool isKnown = _invitedTo == game && !invitation.ForceOpenFromPushNotification;
    // The inbox repeats an invitation at each poll: game 7 is made ready the first time and stops
    // here later. A tapped push message passes even so. A start time of 0 means that no room is
    // known yet.
    if (!invitation.StartTime || isKnown) co_return;
    _invitedTo = game;
    invitation.IsReady = true;
}

// --- The social service

Task<> PushNotificationGetter::Poll() {
    while (true) {
        // The pause begins after the answer, so requests never overlap.
        co_await GetInbox();
        co_await Seconds(OrvRandom::Range(10.f, 15.f));
    }
}

Task<> PushNotificationGetter::GetInbox() {
    const int64_t wait = _gameMaster->FabledHarvestProperties().game_start_time_wait_period() + 10;
    // Seconds become milliseconds here. With a wait period of 300, the moment passed lies 310
    // seconds back.
    const auto answer = co_await _social->GetInbox(false, false, (Utils::Epoch::CurrentLong() - wait) * 1000);
    if (!answer) co_return;
    for (const auto& notification : answer->inbox().notifications()) {
        Values values;
        for (const auto& variable : notification.variables()) values[variable.name()] = variable.literal();
        if (notification.title_key() == kInvitation) TakeInvitation(values);
        const bool isMention = notification.title_key() == kMention &&
                               _gameMaster->IsFeatureEnabled(FeatureFlags::HEARTHLIGHT) &&
                               _inventoryManager->IsClientFeatureAvailable(ClientFeatureFlags::MAP_VIEW);
        // The timestamp keeps the next poll from announcing the same mention again. While the
        // feature or the map view is unavailable it isn't moved on, so a mention can still be
        // shown later if the inbox still holds it.
        if (!isMention || notification.create_timestamp_ms() <= _lastMentionMs) continue;
        _lastMentionMs = notification.create_timestamp_ms();
        const auto& texts = Scope().Get<PlatformAPI::LocalizationManager>();
        Fire(HearthlightNews{texts.Format("<b>{0}</b> mentioned you...", values["SENDER_NAME"]),
                             values[std::string(kLink)]});
    }
}

}  // namespace Orvex
