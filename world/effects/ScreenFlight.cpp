/*
 * Flies a picture over the front canvas along a curve and pings the target at the end. Points of
 * the viewport are turned into canvas units once, before the start, so a target that moves later
 * isn't followed. The stage's Play drives the movement, and the coroutine removes the element it
 * made.
 */
#include "world/effects/ScreenFlight.h"

#include "engine/ui/Graphic.h"
#include "runtime/math/Bezier.h"

namespace Orvex {

Task<> Fly(Effects& stage, ScreenFlight flight) {
    const glm::vec2 canvas = stage.Front().Transform().Size();
    const auto at = [canvas](glm::vec2 viewport) { return glm::vec3(viewport * canvas, 0); };
    const glm::vec3 start = at(flight.start), middle = at(flight.middle),
                    end = at(stage.ViewportOf(flight.to));
    const Bezier path({start, {middle, middle + at(flight.control)}, end});

    Ref<Element> thing = stage.Front().Host().Create<Element>();
    // Anchored at the bottom left, where the viewport's points are counted from.
    thing->Transform().SetAnchor({0, 0});
    thing->Transform().SetSize(glm::vec2(flight.size));
    auto& glow = thing->Host().Create<Panel>();
    glow.Transform().Fill(flight.size * 0.2f);
    glow.SetStyle({.shadow = Rgb(0xFFE9A8), .blur = flight.size * 0.5f, .radius = 999});
    auto& picture = thing->Host().Create<Picture>();
    picture.Transform().Fill();
    picture.SetIcon(flight.icon);
    if (!flight.mark.empty()) {
        auto& mark = thing->Host().Create<Picture>();
        mark.Transform().Place("bottom");
        mark.Transform().SetSize(glm::vec2(flight.size * 0.4f));
        mark.SetIcon(flight.mark);
    }
    const auto move = [&](float age) {
        // The element can vanish on the way. Then the flight still runs to its end and pings, but
        // `step` is no longer called.
        if (!thing) return;
        const float along = Evaluate(Ease::InOutSine, age);
        thing->Transform().SetAnchoredPosition(glm::vec2(path.PositionSample(along)));
        // Grows to full size in the first sixth, 0.6 at age 0.1, and past the middle of the path
        // shrinks from 1 to 0.5.
        thing->Host().SetLocalScale(glm::vec3(std::min(age * 6, 1.f) * (along < 0.5f ? 1 : 1.5f - along)));
        if (flight.step) flight.step(age);
    };
    co_await stage.Play(flight.seconds, move);
    if (thing) thing->Host().Destroy();
    Effects::Ping(flight.to);
}

}  // namespace Orvex
