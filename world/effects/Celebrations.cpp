/*
 * Plays short celebrations on a shared stage: confetti rain, falling resource cards, sparks, a
 * payout burst and rising text. The Play coroutines take their settings by value, so these last as
 * long as the task, but hold the stage by reference, so it has to outlive them. Tasks run from the
 * moment they are created: falling cards and bursts start their parts first and await them
 * afterwards, which lets the parts overlap. Nodes can vanish while a coroutine is suspended, which
 * is why Refs are tested again after each wait.
 */
#include "world/effects/Celebrations.h"

#include "app/widgets/FactionVisuals.h"
#include "app/widgets/Flytext.h"
#include "app/widgets/RarityVisuals.h"
#include "engine/core/Euler.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Particles.h"
#include "engine/render/Shapes.h"
#include "engine/ui/Tweens.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/player/Rarity.pb.h"
#include "world/effects/LensFlareRig.h"

namespace Orvex {

namespace {

// kPaper is both the border of every falling card and the face of a generic one, which therefore
// looks blank. kNearBlack tints sparks that have no faction.
constexpr Color kLumber = Rgb(0x8A6242), kBrick = Rgb(0xC4553A), kOre = Rgb(0x87929E), kGrain = Rgb(0xE7B637),
                kWool = Rgb(0xFFFDF6), kPaper = Rgb(0xFFF6E3), kNearBlack{0.01f, 0.01f, 0.01f, 1};

const Theme& ThemeOf(Effects& stage) { return *Ui::In(stage.Scope()).theme; }

}  // namespace

Gradient ConfettiColors(const Theme& theme, FocusType type, Faction::FactionColor faction,
                        Rarity::Rarity rarity) {
    // Closes the list with white up to 1, so the cases below name only the bands before it, in
    // rising order. A building's keys 0.33, 0.66 and 1 give a third faction colour, a third rarity
    // colour and the rest white.
    const auto fixed = [](std::vector<Gradient::ColorKey> keys) {
        keys.push_back({kWhite, 1});
        return Gradient(std::move(keys), {{1, 0}}, true);
    };
    // A faction without an icon counts as none: it becomes black and the theme is not asked for
    // its colour.
    const auto own = [&](Faction::FactionColor color) {
        return UI::FactionColors::Icon(color).empty() ? kBlack : UI::FactionColors::Get(theme, color);
    };
    switch (type) {
        case FocusType::LumberTile:
            return fixed({{kLumber, 0.5f}});
        case FocusType::BrickTile:
            return fixed({{kBrick, 0.5f}});
        case FocusType::OreTile:
            return fixed({{kOre, 0.5f}});
        case FocusType::GrainTile:
            return fixed({{kGrain, 0.5f}});
        case FocusType::WoolTile:
            return fixed({{kWool, 0.5f}});
        case FocusType::Monument:
            return fixed({{own(faction), 0.5f}});
        case FocusType::Building:
            return fixed({{own(faction), 0.33f}, {UI::RarityColors::GetRarityColor(theme, rarity), 0.66f}});
        case FocusType::Townhall:
            return fixed(
                {{own(Faction::RED), 0.25f}, {own(Faction::BLUE), 0.5f}, {own(Faction::YELLOW), 0.75f}});
        default:
            return fixed({});
    }
}

// Rains until the time is up, a skip comes or the orders forbid more, then spends another
// kStopSeconds shrinking the pieces and dimming the flare before both are destroyed.
Task<> Play(Effects& stage, ConfettiRainVFX rain) {
    static const auto kPiece = std::make_shared<Mesh>(Shapes::Quad({1, 0.6f}));
    constexpr float kStopSeconds = 1.2f;
    Ref<Particles> pieces = stage.AddParticles(kPiece);
    // Lengths, speeds and gravity below are multiplied by this one scale, so a new one has to be
    // as well or the rain changes its proportions with the place.
    const float scale = stage.ScaleAt(rain.over);
    pieces->Host().SetPosition(rain.over + glm::vec3(0, 34 * scale, 0));
    pieces->shape = {.form = Particles::Form::Box, .size = glm::vec3(44, 4, 44) * scale};
    pieces->startColor = ConfettiColors(ThemeOf(stage), rain.type, rain.faction, rain.rarity);
    pieces->startSpeed = 0;
    pieces->startSize = {0.6f * scale, 1.1f * scale};
    pieces->startLifetime = 4;
    pieces->gravity = 0.9f * scale;
    pieces->maxParticles = 400;
    // With 90 pieces a second that live 4 seconds, about 360 are in the air at once, just under
    // the limit of 400. Raise the limit along with the rate or the lifetime.
    pieces->rate = 90;
    pieces->Play();

    Ref<LensFlareRig> flare = stage.Front().Host().Create<LensFlareRig>();
    flare->Transform().Fill();
    flare->FlareTarget.viewport = {0.5f, 0.78f};
    AnimateTo(*flare, 0.7f, 0.6f, &LensFlareRig::Strength,
              [](LensFlareRig& rig, float to) { rig.Strength = to; });

    // Slows and spins the live pieces by hand each frame. It does not test the Ref itself, so
    // callers must do so first.
    const auto flutter = [&stage, pieces] {
        for (Particle& piece : pieces->Live()) {
            // The drag factor is held at 0 because a frame longer than about 1.1 seconds would
            // make it negative and throw the pieces backwards.
            piece.velocity *= std::max(1 - 0.9f * stage.Delta(), 0.f);
            // The low byte of the seed gives each piece a steady factor between 0.5 and 1.5, so on
            // the first axis they turn by 130 to 390 a second and do not move in step.
            piece.rotation +=
                glm::vec3(260, 190, 0) * (0.5f + float(piece.randomSeed & 255) / 255) * stage.Delta();
        }
    };
    // Skips are counted, not flagged: comparing with the count at the start means that only a skip
    // made during this rain ends it.
    const int skips = stage.Skips();
    for (float since = 0; pieces && since < rain.seconds && skips == stage.Skips(); since += stage.Delta()) {
        if (rain.orders && rain.orders->noMore) break;
        flutter();
        co_await NextFrame();
    }
    if (pieces) pieces->Stop();
    // Starts from the strength the flare has now, since an early end can come before its rise is
    // finished. Flutter goes on here so that the remaining pieces keep their motion while they
    // shrink.
    const auto fade = [pieces, flare, flutter, from = flare ? flare->Strength : 0](float t) {
        if (flare) flare->Strength = from * (1 - t);
        if (!pieces) return;
        flutter();
        pieces->sizeMultiplier = 1 - t;
    };
    co_await stage.Play(kStopSeconds, fade);
    if (pieces) pieces->Host().Destroy();
    if (flare) flare->Host().Destroy();
}

// --- Falling cards

static Task<> Fall(Effects& stage, FallingCardsVFX cards, Color color) {
    constexpr float kHeight = 18, kSeconds = 0.45f;
    static const auto kBright = Material::Unlit(kWhite);
    const float size = cards.cardScale * stage.ScaleAt(cards.onto);
    auto mesh = std::make_shared<Mesh>();
    mesh->Add(Shapes::Box({3.4f, 4.6f, 0.2f}).Paint(kPaper));
    // The coloured box is smaller but thicker than the paper one: it stands out by 0.05 on both
    // faces and leaves a border of 0.35 on each side.
    mesh->Add(Shapes::Box({2.7f, 3.9f, 0.3f}).Paint(color));
    Ref<MeshRenderer> card = stage.Root().Create<MeshRenderer>();
    card->mesh = mesh;
    card->castsShadow = false;
    card->SetMaterial(kBright);
    card->Host().SetLayer(cards.layer, true);
    card->Host().SetLocalScale(glm::vec3(size));
    if (stage.Camera()) {
        glm::vec3 away = cards.onto - stage.Camera()->Host().Position();
        // Without its height the direction is level and the card stays upright. Seen from straight
        // above, nothing is left of it, and the length test below avoids turning towards no
        // direction.
        away.y = 0;
        if (glm::length(away) > 0.01f) card->Host().LookAt(card->Host().Position() + away);
    }
    // Even instance ids land 1.2 card units to the side and odd ones on the spot, so successive
    // cards need not cover each other. Right() depends on the turn above, so this has to come
    // after LookAt.
    const float aside = card->Host().InstanceId() % 2 ? 0 : -1.2f * size;
    const glm::vec3 ground = cards.onto + card->Host().Right() * aside,
                    top{0, kHeight * size + cards.addedHeight, 0};
    const auto fall = [card, ground, top](float t) {
        if (card) card->Host().SetPosition(ground + top * (1 - t));
    };
    co_await stage.Play(kSeconds, fall);
    if (card) card->Host().Destroy();
    stage.PlaySfx("st_grow_game_piece_award");
    // Called once for each card, after it has landed and before its sparks, so a caller can count
    // up without waiting for them.
    if (cards.landed) cards.landed();
    ActionSparksVFX sparks{.at = ground, .faction = cards.faction, .size = cards.cardScale};
    co_await Play(stage, std::move(sparks));
}

// Starts a card every 0.12 seconds while each falls for 0.45, so up to four are in the air. Three
// cards start at 0, 0.12 and 0.24 and the last lands at about 0.69 seconds. A count of zero adds
// neither a card nor a pause.
Task<> Play(Effects& stage, FallingCardsVFX cards) {
    constexpr float kApart = 0.12f;
    const std::pair<int, Color> kinds[] = {{cards.generic, kPaper}, {cards.lumber, kLumber},
                                           {cards.brick, kBrick},   {cards.grain, kGrain},
                                           {cards.wool, kWool},     {cards.ore, kOre}};
    std::vector<Task<>> falls;
    for (const auto& [count, color] : kinds)
        for (int i = 0; i < count; ++i) {
            if (!falls.empty()) co_await stage.Wait(kApart);
            falls.push_back(Fall(stage, cards, color));
        }
    for (Task<>& fall : falls) co_await fall;
}

// --- Bursts

Task<> Play(Effects& stage, ActionSparksVFX sparks) {
    const bool hasFaction = !UI::FactionColors::Icon(sparks.faction).empty();
    const Color tint = hasFaction ? UI::FactionColors::Get(ThemeOf(stage), sparks.faction) : kNearBlack;
    if (sparks.size >= 0.1f) stage.PlaySfx("st_settlement_activity_hammer");
    Task<> light = stage.Glow(sparks.at, glm::mix(tint, kWhite, 0.5f), 3 * sparks.size, 0.15f);
    Spray pieces{.colors = {tint, tint, kWhite}, .count = 24, .speed = 20 * sparks.size, .angle = 60};
    pieces.seconds = 0.6f, pieces.size = 0.4f * sparks.size;
    co_await stage.Burst(sparks.at, std::move(pieces));
    co_await light;
}

// Glow and dust are started without waiting, so they run alongside the confetti; the task ends
// when the longest of the three is over.
Task<> Play(Effects& stage, JuiceVFX burst) {
    stage.PlaySfx("gn_trumpet_success_confetti");
    Task<> light = stage.Glow(burst.at, Rgb(0xFFF1B8), 9 * burst.size, 0.5f);
    Spray dust{.colors = {Rgb(0xFFFFFF, 0.5f), Rgb(0xFFF6E3, 0.5f)}, .count = 16, .speed = 9 * burst.size};
    dust.angle = 85, dust.seconds = 0.9f, dust.size = 1.6f * burst.size, dust.gravity = 0;
    Task<> cloud = stage.Burst(burst.at, std::move(dust));
    Spray confetti{.colors = {Rgb(0xF7BE3A), Rgb(0x1F76AC), Rgb(0xBE322E), Rgb(0x2FB573), kWhite},
                   .count = 50};
    confetti.speed = 30 * burst.size, confetti.size = 0.8f * burst.size;
    co_await stage.Burst(burst.at, std::move(confetti));
    co_await light;
    co_await cloud;
}

Task<> Play(Effects& stage, FlytextVFX flytext) {
    Ref<Element> place = stage.Front().Host().Create<Element>();
    place->Transform().SetAnchor({0, 0});
    place->Transform().SetSize({600, 200});
    const Task<> flight = Flytext::At(*place, std::move(flytext.text), flytext.icon);
    while (place && flight.Running()) {
        // Worked out anew in each frame, so the text stays with its place in the world when the
        // camera moves. With the anchor at the corner, a viewport point of (0.5, 0.5) on a canvas
        // of 1000 by 600 becomes (500, 300).
        place->Transform().SetAnchoredPosition(stage.ViewportOf(flytext.at) *
                                               stage.Front().Transform().Size());
        co_await NextFrame();
    }
    if (place) place->Host().Destroy();
}

}  // namespace Orvex
