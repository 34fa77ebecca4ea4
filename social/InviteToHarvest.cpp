/*
 * Lets the player pick friends and call them into the harvest room the screen was opened with.
 * Load fetches the friends and their details, keeps those who have unlocked settlements and leaves
 * its own copy to Sort; tapping rows goes through Choose, and both end in ShowPeople. Send passes
 * on the chosen ids and leaves the screen on success. Who has been invited already is read from
 * SocialApi, not kept here.
 */
#include "social/InviteToHarvest.h"

#include "app/localization/LocalizationManager.h"
#include "avatar/ProfileTextureGenerator.h"
#include "engine/text/Culture.h"
#include "protocol/player/ClientEntity.pb.h"
#include "protocol/player/FabledHarvestRpc.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "rpc/UntilAnswered.h"
#include "services/player/PlayerApi.h"
#include "services/social/SocialApi.h"

namespace Orvex {

static const ShownBy<InviteToHarvest> kRow{kInviteToHarvest};

void InviteToHarvest::OnCreate() {
    _portraits = Host().Create<ProfileTextureGenerator>();
    _sendButton->Hide();
    _sentNote->Hide();
    OnTap(_backButton, &InviteToHarvest::GoBack);
    OnTap(_sendButton, &InviteToHarvest::Send);
    OnTap(_allButton, [this] {
        // Settled before the loop, as Choose changes _chosen. With one friend invited, one chosen
        // and one neither, a tap leaves the last two chosen; the next tap finds nobody to add and
        // clears both.
        const bool addsSome = std::ranges::any_of(
            _friends, [this](const Friend& one) { return !IsSent(one.id) && !_chosen.contains(one.id); });
        for (const Friend& one : _friends) Choose(one.id, addsSome);
    });
    _sort->SetUp("harvestInvitationOrder", {"ABC", "Online", "Hearts", "Faction"}, [this](int order) {
        _order = order;
        Sort();
    });
}

void InviteToHarvest::OnOpen(const HarvestRoom& room) {
    _room = room;
    Load();
}

// Who hasn't got as far as to settlements can't come.
Task<> InviteToHarvest::Load() {
    _allButton->SetInteractable(false);
    _face->ShowLoading();
    const bool isHeard = co_await _all->Refresh();
    if (!isHeard && _all->All().empty()) co_return _face->ShowFailed([this] { Load(); });
    // LookAtAll passes over people already looked at, so this comes first. The copy below is taken
    // after the wait, to have fresh levels, hearts and online marks.
    _all->LookAnew();
    co_await _all->LookAtAll();
    _friends = _all->All();
    std::vector<std::string> ids;
    for (const Friend& one : _friends) ids.push_back(one.id);
    const auto reply = co_await _playerApi->GetPlayerInfo(ids);
    // Without a successful reply nobody is left out. With one, a friend missing from it goes, as
    // does one without the unlock.
    if (reply.Success())
        std::erase_if(_friends, [&](const Friend& one) {
            const auto player =
                std::ranges::find(reply->players(), one.id, &Core::ClientPlayerProto::player_id);
            return player == reply->players().end() ||
                   !std::ranges::count(player->client_ui_unlocks(), "MAP_VIEW_SETTLEMENTS");
        });
    if (_friends.empty())
        _face->ShowEmpty("people", "Nobody to invite yet",
                         "Friends who have found their first settlement can come.");
    else
        _face->Hide();
    _allButton->SetInteractable(!_friends.empty());
    Sort();
}

// Who is online comes last.
void InviteToHarvest::Sort() {
    // Sorts in place and stably, so the former order breaks ties: after ABC, friends with equal
    // hearts stay in order of name.
    std::ranges::stable_sort(_friends, [this](const Friend& a, const Friend& b) {
        if (_order == 1) return a.isOnline < b.isOnline;
        if (_order == 2) return a.hearts > b.hearts;
        if (_order == 3) return a.faction < b.faction;
        return Culture::Current().Compare(a.name, b.name, true) < 0;
    });
    ShowPeople();
}

bool InviteToHarvest::IsSent(const std::string& id) const {
    // Room, game and id must all match the last invitation; one to another room doesn't count.
    return _social->LastInvitedFabledHarvestRoomId() == _room.roomId &&
           _social->LastInvitedFabledHarvest().game_id() == _room.gameId &&
           std::ranges::count(_social->LastInvitedFabledHarvest().player_ids(), id);
}

void InviteToHarvest::Choose(const std::string& id, bool isChosen) {
    // Whoever is invited already can't be chosen, so the button for all may pass everybody.
    if (isChosen && !IsSent(id))
        _chosen.insert(id);
    else
        _chosen.erase(id);
    ShowPeople();
}

void InviteToHarvest::ShowPeople() {
    _people->Show<PersonRow>(_friends.size(), [this](PersonRow& row, size_t i) {
        const Friend& person = _friends[i];
        const bool isSent = IsSent(person.id), isChosen = _chosen.contains(person.id);
        row.Show(person, *_portraits,
                 isSent ? _texts->GetTextByKey("Invited") : _texts->Format("Level {0}", person.level));
        row.ShowOnline(person.isOnline);
        row.hearts->Show();
        row.hearts->SetText(std::to_string(person.hearts));
        row.face->SetStyle(isChosen ? "item picked" : "item");
        row.face->SetInteractable(!isSent);
        row.face->Clicked.Add(*this, [this, id = person.id, isChosen] { Choose(id, !isChosen); });
    });
    _sendButton->Show(!_chosen.empty());
    _sendButton->SetText(_texts->Format("Send {0}", _chosen.size()));
}

Task<> InviteToHarvest::Send() {
    // Rows stay tappable during the wait, so the ids are fixed here.
    const std::vector<std::string> ids(_chosen.begin(), _chosen.end());
    _allButton->SetInteractable(false);
    _sendButton->SetInteractable(false);
    const auto invite = [&] {
        return _social->InviteToFabledHarvest(_room.gameId, _room.roomId, _room.poiId, ids);
    };
    const auto reply = co_await UntilAnswered(*this, invite);
    _allButton->SetInteractable(true);
    _sendButton->SetInteractable(true);
    // The choice is kept after a failure, so it can be sent again.
    if (!reply.Success()) co_return;
    _chosen.clear();
    ShowPeople();
    _sentNote->Show();
    co_await Seconds(1.25f);
    GoBack();
}

}  // namespace Orvex
