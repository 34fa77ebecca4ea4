#include "social/games/FriendPicker.h"

#include "avatar/ProfileTextureGenerator.h"

namespace Orvex {

void FriendPicker::OnCreate() {
    _portraits = Host().Create<ProfileTextureGenerator>();
    On<FriendsChanged>([this] { ShowFriends(); });
    _friends->Refresh();
}

void FriendPicker::Show(std::function<bool(const Friend&)> isOffered, std::vector<std::string> chosen) {
    _isOffered = std::move(isOffered);
    _chosen = std::move(chosen);
    ShowFriends();
}

void FriendPicker::ShowFriends() {
    std::vector<const Friend*> offered;
    for (const Friend& one : _friends->All())
        if (_isOffered && _isOffered(one)) offered.push_back(&one);
    std::erase_if(_chosen, [&](const std::string& id) {
        return std::ranges::none_of(offered, [&](const Friend* one) { return one->id == id; });
    });
    _offered = offered.size();
    _nobody->Show(offered.empty());
    _rows->Show<PersonRow>(offered.size(), [&](PersonRow& row, size_t i) {
        const std::string& id = offered[i]->id;
        const bool isChosen = std::ranges::count(_chosen, id) > 0;
        row.Show(*offered[i], *_portraits, _friends->Since(*offered[i]));
        row.face->SetStyle(isChosen ? "item picked" : "item");
        row.next->Show();
        row.next->SetIcon(isChosen ? "check" : "plus");
        row.face->Clicked.Add(*this, [this, id] {
            if (!std::erase(_chosen, id)) _chosen.push_back(id);
            ShowFriends();
        });
    });
    Changed.Run();
}

}  // namespace Orvex
