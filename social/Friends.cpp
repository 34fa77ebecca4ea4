/*
 * Holds the friends, the requests in both directions and the details of people, and fires
 * FriendsChanged when they change. Refresh replaces the lists with the server's, while LookAt
 * queues ids whose details ReadDetails fetches in pages and writes into the existing entries. Keep
 * carries those details over into new lists. The SOCIAL_V2 flag picks the calls for both the list
 * and the details. Entries are replaced by a refresh, so a pointer from Find or FindElsewhere must
 * not be held across one.
 */
#include "social/Friends.h"

#include "app/localization/LocalizationManager.h"
#include "protocol/chat/Chat.pb.h"
#include "protocol/economy/Trading.pb.h"
#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/social/SocialV2.pb.h"
#include "rpc/gamemaster/FeatureFlags.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/Epoch.h"
#include "runtime/data/ProtoUtils.h"
#include "services/social/SocialApi.h"
#include "services/social/TradeboxApi.h"

namespace Orvex {

using Corvane::Platform::Protos::FriendDetailsProto;
using Corvane::Platform::Protos::SocialV2Enum;
using Trading::OrvexTradingMessageProto;

// The box lies inside the trade message, so the pointer is good for as long as that message is
// held.
static const Inventory::TradeBoxProto* BoxOf(const std::shared_ptr<const OrvexTradingMessageProto>& trade) {
    return trade && trade->has_trade_offer() ? &trade->trade_offer().trade_box() : nullptr;
}
const Inventory::TradeBoxProto* Friend::BoxFromMe() const { return BoxOf(fromMe); }
const Inventory::TradeBoxProto* Friend::BoxToMe() const { return BoxOf(toMe); }

// Everything that others wrote or chose enters here.
Acquaintance AcquaintanceOf(const Corvane::Platform::Protos::PlayerSummaryProto& player) {
    const auto shown = ProtoUtils::GetFriendDisplayDataProto(player);
    Acquaintance person{.id = player.player_id()};
    // The name shown in the game goes first, then the codename, and "no name" keeps the field from
    // being empty.
    person.name = !shown.name().empty()        ? shown.name()
                  : !player.codename().empty() ? player.codename()
                                               : "no name";
    // The player's team wins over the faction in the display data. A name that can't be parsed
    // leaves the faction at its default.
    Faction::FactionColor_Parse(player.team().empty() ? shown.faction() : player.team(), &person.faction);
    person.level = shown.level();
    person.prefers = TradeboxApi::WishOf(shown.preferred_resource());
    if (shown.has_avatar()) person.avatar = std::make_shared<Inventory::AvatarProto>(shown.avatar());
    return person;
}
static Friend Read(const Corvane::Platform::Protos::GetFriendsListOutProto::FriendProto& entry) {
    Friend person;
    person.id = entry.player_id();
    person.name = entry.codename();
    Faction::FactionColor_Parse(entry.team(), &person.faction);
    person.sinceMs = entry.created_ms();
    // Both trades then stay null, which StateOf answers with an empty state.
    if (!entry.has_shared_data()) return person;
    const auto read = [](const std::string& bytes) {
        // A message is made even from empty bytes, so `fromMe` and `toMe` are either both set or
        // both null.
        auto trade = std::make_shared<OrvexTradingMessageProto>();
        ParseMessage(bytes, *trade);
        return trade;
    };
    person.fromMe = read(entry.shared_data().data_from_me());
    person.toMe = read(entry.shared_data().data_to_me());
    const auto shared = ParseMessage<Trading::OrvexTradingSharedProto>(entry.shared_data().shared_data());
    if (shared && shared->has_friendship()) {
        person.hearts = shared->friendship().current_level();
        person.points = shared->friendship().friendship_points();
        person.nextPoints = shared->friendship().next_level_xp();
    }
    return person;
}

// All that is known of somebody but since when they are a friend.
static void Learn(Friend& one, const Acquaintance& person, bool isOnline) {
    // Put aside because the assignment replaces the whole base part, and details from
    // AcquaintanceOf carry no such time.
    const int64_t sinceMs = one.sinceMs;
    static_cast<Acquaintance&>(one) = person;
    one.sinceMs = sinceMs;
    one.isOnline = isOnline;
}

const Friend* Friends::Find(std::string_view id) const {
    const auto found = std::ranges::find(_friends, id, &Friend::id);
    return found == _friends.end() ? nullptr : &*found;
}

const FriendElsewhere* Friends::FindElsewhere(std::string_view id) const {
    const auto found = std::ranges::find(_elsewhere, id, &FriendElsewhere::id);
    return found == _elsewhere.end() ? nullptr : &*found;
}

// True for friends as well, not just for people with an open request.
bool Friends::HasAsked(std::string_view id) const {
    return Find(id) || std::ranges::count(_asked, id, &Acquaintance::id);
}

bool Friends::HasRoom() const {
    const size_t limit = _gameMaster->PlayerProperties().social_friend_limit();
    return limit == 0 || Count() + 1 < limit;
}

bool Friends::MayTrade() const { return _gameMaster->IsFeatureEnabled(FeatureFlags::TRADEBOX_TRADING); }

TradeState Friends::StateOf(const Friend& other) const {
    // Both trades are dereferenced below, so one alone isn't enough.
    if (!MayTrade() || !other.fromMe || !other.toMe) return {};
    return TradeStateOf(*other.fromMe, *other.toMe, Utils::Epoch::GetCurrentLocalTime(),
                        int(_gameMaster->PlayerProperties().daily_stats_starting_hour()));
}

std::string Friends::Since(const Acquaintance& person) const {
    const int64_t days = (Utils::Epoch::CurrentLong() - person.sinceMs / 1000) / Utils::Epoch::DAY;
    // A time of 0 is unknown and would otherwise read as decades of months. A time ahead of the
    // clock gives less than a day and also ends here.
    if (days < 1 || !person.sinceMs) return _texts->GetTextByKey("today");
    const auto ago = [this](int64_t count, const char* one, const char* many) {
        return _texts->Format(count == 1 ? one : many, count);
    };
    // Whole units, rounded down: 7 days are still days, 8 make 1 week, 29 make 4 weeks, 30 make 1
    // month and 400 make 13 months.
    if (days < 8) return ago(days, "{0} day ago", "{0} days ago");
    return days < 30 ? ago(days / 7, "{0} week ago", "{0} weeks ago")
                     : ago(days / 30, "{0} month ago", "{0} months ago");
}

// The game's settings say which of the two lists the service keeps.
Task<bool> Friends::ReadList(Lists& friends) {
    if (_gameMaster->IsFeatureEnabled(FeatureFlags::SOCIAL_V2)) {
        const auto list = co_await _social->GetCrossGameFriendsList();
        if (!list || list->result() != list->SUCCESS) co_return false;
        // Whoever has data of this game is a full friend here; the others come with just an id and
        // a name.
        for (const auto& summary : list->friend_summary())
            if (summary.has_calling_game_data())
                friends.here.push_back(Read(summary.calling_game_data()));
            else
                friends.elsewhere.push_back({summary.player_id(), summary.profile().name()});
        co_return true;
    }
    const auto list = co_await _social->GetFriendsList();
    if (!list || list->result() != list->SUCCESS) co_return false;
    for (const auto& entry : list->friend_()) friends.here.push_back(Read(entry));
    co_return true;
}

void Friends::LookAt(const std::string& id) {
    // `_seen` also holds ids that are queued or being read, so repeated calls for one person cost
    // nothing.
    if (!_seen.insert(id).second) return;
    _unread.push_back(id);
    // One reader is enough: its loop goes on while `_unread` has ids, including those added while
    // it waits for a page.
    if (!_reading.Running()) _reading = ReadDetails();
}
Task<> Friends::LookAtAll() {
    for (const Friend& one : _friends) LookAt(one.id);
    for (const FriendElsewhere& one : _elsewhere) LookAt(one.id);
    co_await Until([this] { return !_reading.Running(); });
}

// Whose details don't come is shown with what the list says, until somebody looks again.
Task<> Friends::ReadDetails() {
    constexpr size_t kPage = 20;
    co_await NextFrame();  // others come into sight with the first
    while (!_unread.empty()) {
        // 45 waiting ids are read as 20, 20 and 5.
        const auto end = _unread.begin() + ptrdiff_t(std::min(kPage, _unread.size()));
        const std::vector<std::string> ids(_unread.begin(), end);
        // Taken out before the wait, since LookAt may add to `_unread` meanwhile and would make
        // `end` invalid.
        _unread.erase(_unread.begin(), end);
        const bool isHeard = co_await ReadPage(ids);
        // After a failure the ids leave `_seen` but aren't queued again: LookAt can ask for them
        // anew, and the loop still ends while the server can't be reached.
        if (isHeard)
            Fire(FriendsChanged{});
        else
            for (const std::string& id : ids) _seen.erase(id);
    }
}

// `ids` refers to the vector in ReadDetails, which lives on because that coroutine waits for this
// one.
Task<bool> Friends::ReadPage(std::span<const std::string> ids) {
    const auto take = [this](const auto& player, FriendDetailsProto::OnlineStatus status) {
        // Searched once the reply is there, because a refresh during the wait may have replaced
        // the list. Whoever is gone from it is skipped.
        const auto person = std::ranges::find(_friends, player.player_id(), &Friend::id);
        if (person != _friends.end())
            Learn(*person, AcquaintanceOf(player), status == FriendDetailsProto::STATUS_ONLINE);
    };
    if (!_gameMaster->IsFeatureEnabled(FeatureFlags::SOCIAL_V2)) {
        const auto details = co_await _social->GetFriendDetails(ids);
        if (!details) co_return false;
        for (const auto& entry : details->friend_()) take(entry.player(), entry.online_status());
        co_return true;
    }
    const auto details = co_await _social->GetFriendDetailsForCrossGameFriendList(ids);
    if (!details) co_return false;
    for (const auto& entry : details->friend_details()) {
        take(entry.calling_game_data().player(), SocialApi::GetOnlineStatus(entry));
        const auto person = std::ranges::find(_elsewhere, entry.player_id(), &FriendElsewhere::id);
        if (person == _elsewhere.end()) continue;
        // An empty profile name leaves the one from the list in place.
        if (!entry.profile().profile_name().empty()) person->name = entry.profile().profile_name();
        // Counts an invitation that is still open and leads to this game; those to other games
        // don't matter here.
        person->isInvited = std::ranges::any_of(entry.outgoing_game_invite_status(), [](const auto& invite) {
            return invite.app_key() == kThisGame && invite.invitation_status() == SocialV2Enum::INVITED;
        });
    }
    co_return true;
}

// Whoever has been looked at stays known: the list itself tells no level.
void Friends::Keep(Lists friends) {
    // Has to run before the new lists move in, as Find still searches the old ones. A level above
    // 0 shows that details had come, because Read sets none.
    for (Friend& one : friends.here)
        if (const Friend* before = Find(one.id); before && before->level > 0)
            Learn(one, *before, before->isOnline);
    // The old entry is taken whole, which preserves `isInvited`; ReadList doesn't fill that in.
    for (FriendElsewhere& one : friends.elsewhere)
        if (const FriendElsewhere* before = FindElsewhere(one.id)) one = *before;
    _friends = std::move(friends.here);
    _elsewhere = std::move(friends.elsewhere);
    _areKnown = true;
}

Task<bool> Friends::Refresh() {
    Lists friends;
    const bool isHeard = co_await ReadList(friends);
    // Without the list nothing is touched and no signal is fired, so the earlier state stays in
    // use.
    if (!isHeard) co_return false;
    const auto incoming = co_await _social->GetIncomingFriendInvites();
    const auto outgoing = co_await _social->GetOutgoingFriendInvites();
    const auto read = [](const auto& reply, std::vector<Acquaintance>& people) {
        // A failed reply keeps the earlier people of that list, and the refresh still counts as
        // heard.
        if (!reply || reply->result() != reply->SUCCESS) return;
        people.clear();
        for (const auto& invite : reply->invites()) {
            people.push_back(AcquaintanceOf(invite.player()));
            // The time of the request, by which FriendNews picks the latest one to name.
            people.back().sinceMs = invite.invite().created_ms();
        }
    };
    // Nothing waits from here on, so friends and requests change together before FriendsChanged is
    // fired.
    Keep(std::move(friends));
    read(incoming, _invitations);
    read(outgoing, _asked);
    Fire(FriendsChanged{});
    co_return true;
}

}  // namespace Orvex
