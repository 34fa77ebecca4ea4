#pragma once

#include "avatar/CustomUiAvatar.h"
#include "engine/ui/Widgets.h"
#include "protocol/Forward.h"

namespace Orvex {

// Somebody in the room of a Fabled Harvest: waits, gets ready, cheers.
class HarvestPlayer : public Component {
public:
    void Show(const Core::ClientPlayerProto& player, bool isTotem = false);
    void SetReady(bool isReady);
    void Cheer();
    void SetNote(const std::string& note);
    const std::string& PlayerId() const { return _id; }

private:
    Slot<CustomUiAvatar> _avatar{this, "avatar"};
    Slot<Picture> _totem{this, "totem"}, _ready{this, "ready"};
    Slot<Label> _name{this, "name"}, _note{this, "note"};
    std::string _id;
};

}  // namespace Orvex
