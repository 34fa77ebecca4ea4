#pragma once

#include "engine/core/Node.h"

namespace Orvex::Modifier {
enum ModifierType : int;
}
namespace Orvex::Rpc {
class Entity;
}

namespace Orvex {

class GameMasterTemplateUpdate;
class MapLook;

// Shows at a place which boosts somebody has given to it, as long as they last.
class BoostsVfxManager : public Component {
public:
    void Show(const Rpc::Entity& place);
    void OnUpdate() override;

private:
    struct Effect {
        Modifier::ModifierType type;
        Ref<Node> node;
    };
    Inject<GameMasterTemplateUpdate> _gmt;
    Inject<MapLook> _look;
    std::vector<Effect> _effects;
};

}  // namespace Orvex
