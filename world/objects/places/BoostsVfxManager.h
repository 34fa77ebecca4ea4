#pragma once

#include "engine/core/Node.h"
#include "protocol/Forward.h"

namespace Orvex {

class GameMasterTemplateUpdate;
class MapLook;
class SpeedyCultivationAutomatonVisuals;

// Shows at a place which boosts somebody has given to it, as long as they last.
class BoostsVfxManager : public Component {
public:
    void Show(const Rpc::Entity& place);
    bool Shows(Modifier::ModifierType boost) const {
        return std::ranges::count(_effects, boost, &Effect::type);
    }
    // There while things grow faster.
    SpeedyCultivationAutomatonVisuals* Automaton() const { return _automaton.Get(); }
    void OnUpdate() override;

private:
    struct Effect {
        Modifier::ModifierType type;
        Ref<Node> node;
    };
    Inject<GameMasterTemplateUpdate> _gmt;
    Inject<MapLook> _look;
    std::vector<Effect> _effects;
    Ref<SpeedyCultivationAutomatonVisuals> _automaton;
};

}  // namespace Orvex
