#pragma once

#include "engine/ui/Widgets.h"
#include "protocol/Forward.h"

namespace Orvex {

class PlayerInventoryUpdate;

// One kind of reward: "+12" beside its picture, and what the player has of it now. It grows while it shows,
// and leaves by itself.
class ResourceCollectorToken : public Component {
public:
    // The picture is a sprite; what tells it from others of that picture follows the number.
    void SetLook(std::string_view picture, Resource::ResourceType type = {}, std::string_view mark = "");
    void Add(int amount);
    int Count() const { return _amount; }

    // How long the first one waits, and how long each is there then.
    static constexpr float kDelay = 1.5f, kLifetime = 3;

private:
    void Tell(float amount);

    Slot<CanvasGroup> _chip{this, "chip"};
    Slot<Label> _count{this, "count"}, _have{this, "have"};
    Inject<PlayerInventoryUpdate> _inventory;
    std::string _mark;
    Resource::ResourceType _type{};
    Tween _show;
    int _amount = 0;
};

}  // namespace Orvex
