/*
 * Finds out what is new among friends, requests and sent boxes and announces it on the map.
 * FriendNews refreshes the list at the start and again after spells of map time, FriendMemory
 * compares the result with what it knew, and the differences queue up in `_notices`. The map's
 * moments ask IsDue and play Tell, which takes a notice from the queue and shows it as a toast.
 * Marks in the stored settings outlast a session; opening the friends screen deletes them and
 * empties the queue. The memory has to be loaded before the first look, or known friends couldn't
 * be told from new ones.
 */
#include "social/FriendNews.h"

#include <nlohmann/json.hpp>

#include "app/localization/LocalizationManager.h"
#include "engine/core/FrameLoop.h"
#include "engine/core/Log.h"
#include "engine/device/StoredSettings.h"
#include "engine/ui/Tweens.h"
#include "protocol/economy/Trading.pb.h"
#include "protocol/telemetry/OrvexClientTelemetry.pb.h"
#include "runtime/math/Random.h"
#include "services/season/SeasonUtility.h"
#include "telemetry/OrvexTelemetry.h"
#include "world/hud/MapMoments.h"

namespace Orvex {

static constexpr const char *kFriendCache = "KEY_FRIEND_LIST_CACHE",
                            *kBoxCache = "KEY_TRADEBOX_SENT_TO_ME_CACHE",
                            *kFriendMark = "KEY_NOTIFICATION_PIP_FRIENDSHIP",
                            *kBoxMark = "KEY_NOTIFICATION_PIP_TRADEBOX";

// --- Memory

// A box of theirs that the player hasn't answered.
static bool HasNewBox(const Friend& one) {
    const auto* theirs = one.BoxToMe();
    if (!theirs) return false;
    // If both have sent a box, the higher version is the later one: theirs at 5 against 4 of the
    // player's is unanswered. Without a box of the player's, theirs counts until it is accepted.
    return one.BoxFromMe() ? one.toMe->version() > one.fromMe->version()
                           : theirs->status() != Inventory::TradeBoxProto::ACCEPTED;
}

// Returns the differences and takes the new state over in the same call, so the same lists give
// nothing a second time.
std::vector<FriendNotice> FriendMemory::Compare(const std::vector<Friend>& friends,
                                                const std::vector<Acquaintance>& invitations,
                                                const std::vector<FriendElsewhere>& elsewhere) {
    std::vector<FriendNotice> news;
    // The insertion stands first in the condition, so ids are remembered even on the first call,
    // when nothing is told. They are not dropped again: a request repeated by the same person
    // stays quiet while this memory lives.
    for (const Acquaintance& one : invitations)
        if (_invitations.insert(one.id).second && _knowsInvitations)
            news.push_back({FriendNotice::Asks, one.name});
    _knowsInvitations = true;

    // Collected apart, so that `_friends` still holds the old list while `meet` searches it. Both
    // kinds of friends share one list, and whoever moves from one to the other isn't news.
    std::vector<std::string> ids;
    const auto meet = [&](const auto& one) {
        ids.push_back(one.id);
        if (_knowsFriends && !std::ranges::count(_friends, one.id))
            news.push_back({FriendNotice::IsFriend, one.name});
    };
    for (const FriendElsewhere& one : elsewhere) meet(one);
    for (const Friend& one : friends) {
        meet(one);
        if (!HasNewBox(one)) continue;
        const auto [box, isNew] = _boxes.try_emplace(one.id, one.toMe->version());
        // For a known friend the exchange stores the new version and yields the old: 3 followed by
        // 4 is told, another 4 is not.
        if (isNew || std::exchange(box->second, one.toMe->version()) != one.toMe->version())
            news.push_back({FriendNotice::HasSentBox, one.name});
    }
    _friends = std::move(ids);
    _knowsFriends = true;
    // Needs the new `_friends`. Forgetting the versions of former friends lets a box be told again
    // if they come back.
    std::erase_if(_boxes, [&](const auto& box) { return !std::ranges::count(_friends, box.first); });
    return news;
}

void FriendMemory::Load(const StoredSettings& settings) {
    const auto read = [&](const char* key, const auto& take) {
        const std::string text = settings.GetString(key);
        if (text.empty()) return;
        try {
            take(nlohmann::json::parse(text));
        } catch (const nlohmann::json::exception&) {
            Log::Warning(std::string("What was known of friends can't be read: ") + key);
        }
    };
    read(kFriendCache, [&](const nlohmann::json& friends) {
        _friends = friends.get<std::vector<std::string>>();
        // Set once the list has been read. A broken entry thus counts as never seen; taken as an
        // empty list it would announce each friend as new.
        _knowsFriends = true;
    });
    read(kBoxCache, [&](const nlohmann::json& boxes) {
        for (const auto& box : boxes)
            _boxes[box.at("PlayerName").get<std::string>()] = box.at("TradeboxVersion").get<int>();
    });
}

void FriendMemory::Save(StoredSettings& settings) const {
    auto boxes = nlohmann::ordered_json::array();
    // "PlayerName" holds the friend's id, the key of `_boxes`, and Load reads it back as such.
    // Invitations aren't stored.
    for (const auto& [id, version] : _boxes)
        boxes.push_back({{"PlayerName", id}, {"TradeboxVersion", version}});
    settings.SetString(kFriendCache, nlohmann::json(_friends).dump());
    settings.SetString(kBoxCache, boxes.dump());
    settings.Save();
}

// --- On the map

void FriendToast::OnJoin() { Host().GetOrAdd<Canvas>().SetOrder(-5); }  // over the map's buttons
void FriendToast::OnCreate() {
    _face->Clicked.Add(*this, [this] { Fire(OpenScreenSignal{kFriends}); });
}

// Slides in from 400 units off its laid-out place, stays for 3 seconds, slides back and destroys
// its own node. The task ends after that, so Tell waits about 3.5 seconds for it.
Task<> FriendToast::Play(const char* icon, std::string title, std::string text) {
    constexpr float kOut = 400;
    _icon->SetIcon(icon);
    _title->SetText(title);
    _text->SetText(text);
    const glm::vec2 place = _face->Transform().AnchoredPosition();
    _face->Transform().SetAnchoredPosition(place + glm::vec2(0, kOut));
    co_await MoveAnchored(*_face, place, 0.3f).SetEase(Ease::OutCubic);
    co_await Seconds(3);
    co_await MoveAnchored(*_face, place + glm::vec2(0, kOut), 0.2f).SetEase(Ease::InCubic);
    Host().Destroy();
}

void FriendNews::OnCreate() {
    _memory.Load(*_settings);
    _moments->Add(*this, {.isDue = [this] { return IsDue(); }, .play = [this] { return Tell(); }});
    On<OpenScreenSignal>([this](const OpenScreenSignal& signal) {
        if (signal.Screen != kFriends) return;
        _notices.clear();  // all of it stands there
        for (const char* mark : {kFriendMark, kBoxMark}) _settings->DeleteKey(mark);
        Fire(FriendsWaiting{false});
    });
    DelayedCall(*this, 0, [this] {
        // Without a season the first look is left to IsDue, whose pause starts at 6 seconds of map
        // time.
        if (_season->HasCurrentSeason()) _looking = Look();
        if (_settings->HasKey(kFriendMark) || _settings->HasKey(kBoxMark)) Fire(FriendsWaiting{true});
    });
}

// Asked while the map is in front: only that time counts.
bool FriendNews::IsDue() {
    constexpr double kBetween = 60, kLongestGap = 1;
    // A gap of a second or more means that nobody asked in between, so it isn't counted: questions
    // at 10.0 and 10.5 add 0.5, the next at 95 adds nothing.
    const double now = Loop().clock.realTime, passed = now - std::exchange(_lastAsked, now);
    if (passed < kLongestGap) _onMap += passed;
    if (_onMap > _pause && !_looking.Running() && _season->HasCurrentSeason()) {
        _onMap = 0;
        // Between 48 and 96 whole seconds, drawn anew for each look.
        _pause = std::floor(OrvRandom::Range(0.8f, 1.6f) * kBetween);
        _looking = Look();
    }
    return !_notices.empty();
}

Task<> FriendNews::Look() {
    const bool isHeard = co_await _all->Refresh();
    // Nothing is compared after a failed refresh, so the next look still finds the changes.
    if (!isHeard) co_return;
    for (const FriendNotice& notice : _memory.Compare(_all->All(), _all->Invitations(), _all->Elsewhere())) {
        if (notice.kind == FriendNotice::HasSentBox && !_all->MayTrade()) continue;
        _notices.push_back(notice);
        _settings->SetInt(notice.kind == FriendNotice::HasSentBox ? kBoxMark : kFriendMark, 1);
        if (notice.kind == FriendNotice::IsFriend)
            _telemetry->Record<Ledgerline::Proto::AddedFriendTelemetryProto>(
                [&](auto& event) { event.set_current_friend_count(int32_t(_all->Count())); });
    }
    // Saved before the notices are shown. If the game ends first, they aren't told again, but
    // their marks remain.
    _memory.Save(*_settings);
}

Task<> FriendNews::Tell() {
    // Indexed by FriendNotice::Kind, so the rows have to keep the order of that enum.
    static constexpr struct {
        const char *icon, *text;
    } kKinds[] = {{"addFriend", "Wants to be friends"},
                  {"people", "You are friends now"},
                  {"crate", "Has sent you a box"}};
    // Relies on IsDue having found a notice. It is copied and removed before the toast plays,
    // since opening the friends screen meanwhile clears the queue.
    const FriendNotice notice = _notices.front();
    _notices.pop_front();
    std::string title = notice.name, text = _texts->GetTextByKey(kKinds[notice.kind].text);
    const auto& asking = _all->Invitations();
    if (const size_t count = asking.size(); notice.kind == FriendNotice::Asks && count > 1) {
        // One toast speaks for all open requests, so the others waiting in the queue are dropped.
        // With 3 open it names the latest and "2 others".
        std::erase_if(_notices, [](const FriendNotice& other) { return other.kind == FriendNotice::Asks; });
        const std::string& latest = std::ranges::max_element(asking, {}, &Acquaintance::sinceMs)->name;
        title = _texts->Format("You have {0} Friend Requests", count);
        text = count == 2 ? _texts->Format("From {0} and one other.", latest)
                          : _texts->Format("From {0} and {1} others.", latest, count - 1);
    }
    auto& toast = Scope().Get<Node>().Create<FriendToast>();
    co_await toast.Play(kKinds[notice.kind].icon, title, text);
    Fire(FriendsWaiting{true});
}

}  // namespace Orvex
