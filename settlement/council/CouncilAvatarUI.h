#pragma once

#include <span>

#include "avatar/CustomUiAvatar.h"
#include "protocol/Forward.h"

namespace Orvex {

// One of those who lead a settlement, from head to foot.
class CouncilAvatarUI : public Component {
public:
    // Those in their seats, the mayor first; empty seats hide.
    static void ShowCouncil(std::span<const Core::ClientPlayerProto* const> players,
                            std::initializer_list<CouncilAvatarUI*> seats);

private:
    void Show(const Core::ClientPlayerProto* player, bool isMayor);

    Slot<CustomUiAvatar> _avatar{this, "avatar"};
    Slot<Picture> _placeholder{this, "placeholder"}, _crown{this, "crown"};
    Slot<Label> _name{this, "name"}, _role{this, "role"};
};

}  // namespace Orvex
