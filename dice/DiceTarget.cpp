/*
 * Sets up a coin that thrown dice can hit and that flies off when it is collected. A trigger
 * sphere reports dice entering and leaving; Activate and Deactivate turn this into a count, and
 * OnHit tells listeners about an entry. Collect is a separate coroutine that plays the hop and the
 * flight and then switches the node off.
 */
#include "dice/DiceTarget.h"

#include "dice/Dice.h"
#include "dice/DiceModels.h"
#include "engine/core/FrameLoop.h"
#include "engine/physics/Collider.h"
#include "engine/render/ModelKit.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/math/Random.h"
#include "runtime/media/SoundManager.h"

namespace Orvex {

void DiceTarget::OnCreate() {
    _kit->Show(Host(), _kit->Model("dice coin", &DiceModels::Coin));
    const auto scale = [this](FeatureFlags axis) {
        const int set = _gameMaster->GetFeatureValue(axis);
        // A feature value of zero or less counts as not set and leaves that axis at its normal
        // size.
        return set > 0 ? float(set) : 1;
    };
    Host().SetLocalScale({scale(FeatureFlags::HARVEST_COIN_SCALE_X),
                          scale(FeatureFlags::HARVEST_COIN_SCALE_Y),
                          scale(FeatureFlags::HARVEST_COIN_SCALE_Z)});
    auto& middle = Host().Add<Collider>();
    // Raised by its own radius, the sphere touches the ground of the node at height 0.
    middle.SetSphere(0.5f, {0, 0.5f, 0});
    middle.SetTrigger(true);
    const auto isThrown = [](const Collider& other) {
        const Dice* die = other.Host().Get<Dice>();
        // A die that is still carried over the coin must not count as a hit, nor do colliders
        // without a Dice.
        return die && die->IsThrown();
    };
    middle.triggerEntered.Add(*this, [this, isThrown](Collider& other) {
        if (isThrown(other)) Activate();
    });
    middle.triggerExited.Add(*this, [this, isThrown](Collider& other) {
        if (isThrown(other)) Deactivate();
    });
}

void DiceTarget::RandomizePosition(float maxDistance) {
    const float angle = OrvRandom::Range(0.f, 360.f), distance = OrvRandom::Range(0.f, maxDistance);
    // The offset is added to the present place, so repeated calls add up. Distances are drawn
    // evenly, which makes places near the middle more frequent than a spread over the area would.
    Host().SetLocalPosition(Host().LocalPosition() +
                            distance * glm::vec3(std::sin(angle), 0, std::cos(angle)));
}

void DiceTarget::Activate() {
    ++_activateCount;
    // Runs for a second die too, even while the first is still inside.
    OnHit.Run();
}
void DiceTarget::Deactivate() { _activateCount = std::max(_activateCount - 1, 0); }

// The target is taken by value because the coroutine still needs it after its first wait, when a
// caller's temporary would be gone.
Task<> DiceTarget::Collect(glm::vec3 flyTo) {
    constexpr const char* kSound = "gn_reward_coin";
    constexpr float kHop = 2.3f;
    _sound->PlaySfx(kSound);
    const glm::vec3 ground = Host().LocalPosition(), top = ground + glm::vec3(0, kHop, 0);
    // The hop takes 0.9 seconds and the turn 0.8, and neither is awaited. The wait of 2.5 seconds
    // outlasts both, so the flight does not compete with them for the position.
    Sequence(*this)
        .Append(MoveLocal(Host(), top, 0.3f).SetEase(Ease::InQuad))
        .Append(MoveLocal(Host(), ground, 0.6f).SetEase(Ease::OutBounce))
        .Run();
    RotateLocalBy(Host(), {0, 0, 360}, 0.8f).SetEase(Ease::InOutSine);
    co_await Seconds(2.5f);
    co_await Move(Host(), flyTo, 0.5f).SetEase(Ease::InSine);
    // Comes after the awaited flight, about 3 seconds after the start. The component has to live
    // that long, since its members are used to the end.
    Host().SetActive(false);
    _sound->StopSfx(kSound);
}

}  // namespace Orvex
