#pragma once

#include "engine/ui/ListView.h"
#include "social/Friends.h"

namespace Orvex {

// A list of friends, of whom some are chosen.
class FriendPicker : public Component {
public:
    HandlerList<> Changed;

    // Whoever may be chosen, and who is already.
    void Show(std::function<bool(const Friend&)> isOffered, std::vector<std::string> chosen = {});
    const std::vector<std::string>& Chosen() const { return _chosen; }
    size_t Offered() const { return _offered.size(); }

    void OnCreate() override;

private:
    void ShowFriends();
    void ShowFriend(PersonRow& row, const Friend& person);

    Slot<ListSection> _rows{this, "rows"};
    Slot<Label> _nobody{this, "nobody"};
    Inject<Friends> _friends;
    Ref<ProfileTextureGenerator> _portraits;
    std::function<bool(const Friend&)> _isOffered;
    std::vector<std::string> _chosen;
    std::vector<Friend> _offered;
};

}  // namespace Orvex
