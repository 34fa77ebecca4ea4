#pragma once

#include "engine/ui/Widgets.h"
#include "social/Friends.h"

namespace Orvex {

// A list of friends, of whom some are chosen.
class FriendPicker : public Component {
public:
    HandlerList<> Changed;

    // Whoever may be chosen, and who is already.
    void Show(std::function<bool(const Friend&)> isOffered, std::vector<std::string> chosen = {});
    const std::vector<std::string>& Chosen() const { return _chosen; }
    size_t Offered() const { return _offered; }

    void OnCreate() override;

private:
    void ShowFriends();

    Slot<Column> _rows{this, "rows"};
    Slot<Label> _nobody{this, "nobody"};
    Inject<Friends> _friends;
    Ref<ProfileTextureGenerator> _portraits;
    std::function<bool(const Friend&)> _isOffered;
    std::vector<std::string> _chosen;
    size_t _offered = 0;
};

}  // namespace Orvex
