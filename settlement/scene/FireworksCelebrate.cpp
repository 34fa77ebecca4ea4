/*
 * Sends up five rockets, one colour each, 0.35 seconds apart. Play starts a Launch for each and
 * keeps its task, then waits for all of them, so it ends only after the last burst and glow.
 */
#include "settlement/scene/FireworksCelebrate.h"

#include "engine/core/Euler.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Shapes.h"
#include "settlement/scene/SettlementScene.h"

namespace Orvex {

static Task<> Launch(Effects& stage, glm::vec3 from, glm::vec3 to, Color color) {
    constexpr float kRiseSeconds = 0.6f;
    static const auto kRocket = std::make_shared<Mesh>(Shapes::Sphere(0.4f, 8));
    Ref<MeshRenderer> rocket = stage.Root().Create<MeshRenderer>();
    rocket->mesh = kRocket;
    rocket->castsShadow = rocket->solid = false;
    rocket->SetMaterial(Material::Unlit(color));
    rocket->Host().SetLocalScale(glm::vec3(1, 4, 1) * stage.ScaleAt(from));
    const auto rise = [rocket, from, to](float t) {
        // Fast at first, slower towards the top: half the time covers 0.75 of the way. The rocket
        // may be gone before the flight ends, hence the check.
        if (rocket) rocket->Host().SetPosition(glm::mix(from, to, 1 - (1 - t) * (1 - t)));
    };
    co_await stage.Play(kRiseSeconds, rise);
    if (rocket) rocket->Host().Destroy();
    // The glow is started before the burst and awaited after it, so both run together.
    Task<> light = stage.Glow(to, glm::mix(color, kWhite, 0.5f), 5, 0.4f);
    Spray stars{.colors = {color, color, kWhite}, .count = 70, .speed = 22, .angle = 180, .seconds = 1.3f};
    stars.size = 0.7f, stars.gravity = 0.7f;
    co_await stage.Burst(to, std::move(stars));
    co_await light;
}

Task<> Play(Effects& stage, FireworksCelebrate fireworks) {
    constexpr Color kColors[] = {Rgb(0xF7BE3A), Rgb(0xE4572E), Rgb(0x3FA7E0), Rgb(0x2FB573), Rgb(0xF28CC0)};
    constexpr float kApart = 0.35f, kTurn = 144;  // one after the other on opposite sides
    stage.PlaySfx("gn_success_confetti");
    if (fireworks.hasFanfare && stage.Scope().Get<SettlementScene>().IsOpen()) stage.PlaySfx("stg_confetti");
    std::vector<Task<>> rockets;
    for (const Color& color : kColors) {
        const auto number = float(rockets.size());
        if (!rockets.empty()) co_await stage.Wait(kApart);
        const float scale = stage.ScaleAt(fireworks.over);
        // Steps of 144 degrees give 0, 144, 288, 72 and 216, five different directions. Each
        // rocket also bursts one step higher than the last, from 6 to 10.
        const glm::vec3 aside = FromEuler({0, kTurn * number, 0}) * glm::vec3(0, 0, 9 * scale);
        const glm::vec3 top = aside + glm::vec3(0, (6 + number) * scale, 0);
        // It starts at 0.4 of its sideways distance, so the rockets spread as they rise.
        rockets.push_back(Launch(stage, fireworks.over + aside * 0.4f, fireworks.over + top, color));
    }
    for (Task<>& rocket : rockets) co_await rocket;
}

}  // namespace Orvex
