/*
 * Puts a player's avatar under a balloon in the faction's colour, lets both pop up after a delay,
 * and then moves them frame by frame. _spin is also the switch for that: it stays 0 for the
 * player's own balloon, so OnUpdate leaves it alone.
 */
#include "minigames/fabledharvest/PlayerBalloon.h"

#include "avatar/AvatarContainer.h"
#include "engine/core/Euler.h"
#include "engine/core/FrameLoop.h"
#include "engine/motion/Tween.h"
#include "engine/paint/TextRenderer.h"
#include "minigames/fabledharvest/map/BalloonModel.h"
#include "protocol/player/ClientEntity.pb.h"
#include "runtime/math/Billboard.h"
#include "runtime/math/Random.h"
#include "settlement/scene/BoardKit.h"
#include "world/looks/TeamColor.h"

namespace Orvex {

void PlayerBalloon::Show(const Core::ClientPlayerProto& player, bool isOwn, float delay) {
    constexpr float kFloat = 4, kSpin = 30, kPerson = 0.85f, kRopes = 3.6f;
    const auto faction = Faction::FactionColor(player.faction());
    // The faction is part of the model's name because the belt's colour depends on it.
    _kit->Show(Host(), _kit->Model("balloon" + std::to_string(faction),
                                   [&] { return BalloonModel(TeamColor(faction), kRopes); }));
    auto& person = Host().Create<AvatarContainer>();
    person.InitCustomizations(player.avatar(), faction, true);
    person.Host().SetLocalPosition({0, -kRopes - 0.6f, 0});
    person.Host().SetLocalScale(glm::vec3(kPerson));
    person.Host().SetLocalRotation(FromEuler({0, 180, 0}));
    if (isOwn) {
        auto& name = Host().Create<TextRenderer>();
        TextStyle style{.size = 14, .color = kWhite};
        style.bold = true;
        // A nickname is plain text, so tags in it must not act as markup.
        style.isRich = false;
        style.outline = 2;
        name.SetText(player.nickname(), style);
        name.Host().SetLocalPosition({0, -kRopes - 2, 0});
        name.Host().Add<CameraFacingBillboard>();
    } else {
        _float = OrvRandom::Range(kFloat / 4, kFloat);
        // Between 15 and 30 degrees a second either way, and so never 0, at which OnUpdate would
        // stop the drifting too.
        _spin = OrvRandom::Range(kSpin / 2, kSpin) * (OrvRandom::Range(0, 2) ? 1.f : -1.f);
    }
    // Read before the scale goes to 0, so that the balloon grows to the size its host was given.
    const glm::vec3 size = Host().LocalScale();
    Host().SetLocalScale(glm::vec3(0));
    Scale(Host(), size, 0.5f).SetDelay(delay).SetEase(Ease::OutBack);
}

void PlayerBalloon::OnUpdate() {
    const float seconds = Loop().clock.delta;
    if (!_spin) return;
    // Scaled by the frame's length, which keeps the speed the same at any frame rate.
    Host().SetLocalPosition(Host().LocalPosition() + glm::vec3(0, _float * seconds, 0));
    Host().SetLocalRotation(Host().LocalRotation() * FromEuler({0, _spin * seconds, 0}));
}

}  // namespace Orvex
