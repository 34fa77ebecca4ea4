/*
 * Keeps the friends who may be chosen and the ids of those who are. Show sets the filter and the
 * first choice; after that a change of friends or a tap leads to ShowFriends, which rebuilds the
 * offer, prunes the choice, redraws the rows and runs Changed.
 */
#include "social/games/FriendPicker.h"

#include "avatar/ProfileTextureGenerator.h"

namespace Orvex {

void FriendPicker::OnCreate() {
    _portraits = Host().Create<ProfileTextureGenerator>();
    _rows->Show<PersonRow>(_offered, [this](PersonRow& row, const Friend& one) { ShowFriend(row, one); });
    On<FriendsChanged>([this] { ShowFriends(); });
    _friends->Refresh();
}

void FriendPicker::Show(std::function<bool(const Friend&)> isOffered, std::vector<std::string> chosen) {
    _isOffered = std::move(isOffered);
    _chosen = std::move(chosen);
    ShowFriends();
}

void FriendPicker::ShowFriends() {
    _offered.clear();
    // An empty filter counts as false, so before Show has run nobody is offered and the empty
    // function isn't called.
    for (const Friend& one : _friends->All())
        if (_isOffered && _isOffered(one)) _offered.push_back(one);
    // A choice can't outlive its offer: with a and b chosen but b and c offered, b alone stays
    // chosen.
    std::erase_if(_chosen,
                  [&](const std::string& id) { return !std::ranges::count(_offered, id, &Friend::id); });
    _nobody->Show(_offered.empty());
    _rows->Update(_offered.size());
    // Comes last, so listeners that read Offered() and Chosen() get the new state.
    Changed.Run();
}

void FriendPicker::ShowFriend(PersonRow& row, const Friend& person) {
    const bool isChosen = std::ranges::count(_chosen, person.id) > 0;
    _friends->LookAt(person.id);
    row.Show(person, *_portraits, _friends->Since(person));
    row.face->SetStyle(isChosen ? "item picked" : "item");
    row.next->Show();
    row.next->SetIcon(isChosen ? "check" : "plus");
    // The id is copied because a tap rebuilds _offered, which would leave a reference to the
    // friend dangling.
    row.face->Clicked.Add(*this, [this, id = person.id] {
        // A toggle: erase returns 0 if the id wasn't chosen, and then it is added.
        if (!std::erase(_chosen, id)) _chosen.push_back(id);
        ShowFriends();
    });
}

}  // namespace Orvex
