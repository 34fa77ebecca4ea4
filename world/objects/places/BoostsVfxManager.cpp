/*
 * Keeps the models at a place in step with its active boosts. Show compares what is active now
 * with what is displayed and changes only the difference, so it can be called again and again.
 * Nothing here watches the clock for expiry: a boost that has run out loses its model at the next
 * Show.
 */
#include "world/objects/places/BoostsVfxManager.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/core/Euler.h"
#include "engine/motion/Tween.h"
#include "engine/render/Shapes.h"
#include "protocol/inventory/HexModifier.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/Epoch.h"
#include "services/inventory/Boosts.h"
#include "world/effects/SpeedyCultivationAutomatonVisuals.h"
#include "world/looks/MapLook.h"

namespace Orvex {

static Mesh Die() {
    Mesh die = Shapes::Box({2.4f, 2.4f, 2.4f}).Paint(Rgb(0xFFF6E3));
    // Each pass adds a ball to three faces, and 1.2 is half the edge, so the balls are centred on
    // the surface.
    for (float side : {-1.f, 1.f})
        for (glm::vec3 at :
             {glm::vec3(side * 1.2f, 0, 0), glm::vec3(0, side * 1.2f, 0), glm::vec3(0, 0, side * 1.2f)})
            die.Add(Shapes::Sphere(0.36f, 6).Paint(Rgb(0xC8453F)), glm::translate(glm::mat4(1), at));
    return die;
}

struct BoostLook {
    Modifier::ModifierType type;
    Mesh (*model)();
    glm::vec3 at;
    float size;
};
// Boosts that are shown by a plain model; PRODUCTIVITY has an automaton instead and is handled
// apart.
static constexpr BoostLook kLooks[] = {
    {Modifier::PLENTIFUL_HARVEST, &MapModels::Rainbow, {0, 1.5f, 1}, 2},
    {Modifier::SETTLEMENT_DICE_COOLDOWN, &Die, {-6, 11, 0}, 1},
};

void BoostsVfxManager::Show(const Rpc::Entity& place) {
    // The time is taken once, so all boosts in a call are judged at the same moment.
    const auto isActive = [&, now = Utils::Epoch::CurrentLong()](Modifier::ModifierType type) {
        return IsBoosted(place.static_object(), type, _gmt->GetBoostLifetime(type), now);
    };
    const bool growsFaster = isActive(Modifier::PRODUCTIVITY);
    if (growsFaster && !_automaton) _automaton = Host().Create<SpeedyCultivationAutomatonVisuals>();
    // The member is emptied before the despawn, so Automaton() gives nothing from here on.
    if (!growsFaster && _automaton) std::exchange(_automaton, {})->Despawn();

    for (const BoostLook& look : kLooks) {
        const bool active = isActive(look.type);
        const auto shown = std::ranges::find(_effects, look.type, &Effect::type);
        if (active == (shown != _effects.end())) continue;
        if (active) {
            Node& node = _look->Put(Host(), _look->Model(look.model), Use::Now);
            node.SetLocalPosition(look.at);
            node.SetLocalScale(glm::vec3(0.01f));
            Scale(node, glm::vec3(look.size), 0.5f).SetEase(Ease::OutBack);
            _effects.push_back({look.type, node});
        } else {
            // Erasing invalidates the iterator, so the node is copied out first. Shows() is false
            // while the model still shrinks, and a boost that returns meanwhile gets a new node.
            const Ref<Node> node = shown->node;
            _effects.erase(shown);
            Scale(*node, glm::vec3(0.01f), 0.25f).OnComplete([node] { node->Destroy(); });
        }
    }
}

void BoostsVfxManager::OnUpdate() {
    // One turn takes about five seconds; the rainbow stands still.
    constexpr float kDegreesASecond = 70;
    for (const Effect& effect : _effects)
        if (effect.type != Modifier::PLENTIFUL_HARVEST)
            effect.node->SetLocalRotation(effect.node->LocalRotation() *
                                          FromEuler({0, kDegreesASecond * Loop().clock.delta, 0}));
}

}  // namespace Orvex
