#pragma once

#include "economy/rewards/ResourceCollectorToken.h"
#include "protocol/Forward.h"
#include "runtime/data/Mappings.h"

namespace Orvex {

class CardApi;

// The counters that slide in at the side of the screen, one for each kind of reward. When the last has left,
// or at once if there is nothing to count, it fires RewardsScreenComplete.
class RewardsManagerController : public Component {
public:
    void Add(const Inventory::RewardsProto& rewards);
    bool Showing() const { return _showing; }

    void OnCreate() override;
    void OnUpdate() override;

private:
    // Those that come first stand on top, cards below everything else in the order of their names.
    struct Place {
        size_t kind;
        std::string card;
        auto operator<=>(const Place&) const = default;
    };
    void Count(Place place, std::string_view picture, int amount, Resource::ResourceType type = {},
               std::string_view mark = "");

    Slot<Column> _tokens{this, "tokens"};
    Inject<BuildingMappings> _buildings;
    Inject<CardApi> _cards;
    std::map<Place, Ref<ResourceCollectorToken>> _byPlace;
    Tween _slide;
    glm::vec2 _home{0};
    double _end = 0;  // of the last token, in game time
    bool _showing = false;
};

}  // namespace Orvex
