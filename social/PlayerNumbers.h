#pragma once

#include <string>
#include <vector>

#include "engine/ui/Widgets.h"
#include "protocol/Forward.h"

namespace Orvex {

// What somebody has done so far, or in one game.
struct PlayerNumber {
    const char *icon, *text;
    std::string value;
};
// Only what is known of them. `trades`: how many exchanges they have completed with the player.
std::vector<PlayerNumber> NumbersOf(const Core::ClientPlayerProto& player, std::optional<int> trades);

class PlayerNumberCell : public Component {
public:
    void Show(const PlayerNumber& number);

private:
    Slot<Picture> _icon{this, "icon"};
    Slot<Label> _value{this, "value"}, _text{this, "text"};
};

}  // namespace Orvex
