/*
 * Stages the victory points a faction wins, either from a place in the world or over the whole
 * screen. Both ways end in FlyMedallions, where one medallion leads to an apex before the camera,
 * may wait there, and flies on to the target, while the rest follow as a swarm. The callbacks tell
 * the caller when the points burst out, leave the apex and arrive. Effects that run side by side
 * are started as tasks and awaited later, before what they use is destroyed.
 */
#include "world/effects/VictoryPoints.h"

#include "app/localization/LocalizationManager.h"
#include "app/widgets/FactionVisuals.h"
#include "engine/core/Euler.h"
#include "engine/render/Camera.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/MeshRenderer.h"
#include "engine/ui/Canvas.h"
#include "guide/ModuleSpawner.h"
#include "runtime/media/CommonSkipButton.h"
#include "runtime/scheduler/RoutineUtils.h"
#include "runtime/text/ReplaceText.h"
#include "services/inventory/InventoryManager.h"
#include "services/player/IPlayer.h"
#include "world/camera/EnvironmentController.h"
#include "world/effects/Celebrations.h"
#include "world/effects/LensFlareRig.h"
#include "world/effects/TokenModels.h"
#include "world/effects/VPExplosionBannerVisuals.h"

namespace Orvex {

using Utils::RoutineUtils;

namespace {

// How far before the camera the apex lies. FlyMedallions also measures the leader's size against
// it.
constexpr float kApexDepth = 42;

Color ColorOf(Effects& stage, Faction::FactionColor faction) {
    return UI::FactionColors::Get(*Ui::In(stage.Scope()).theme, faction);
}

// Explains the first points of all, or the first after the beginning.
Task<> ExplainFirstPoints(Effects& stage, bool isIntroTutorial) {
    Container& scope = stage.Scope();
    auto& quests = scope.Get<QuestChainController>();
    if (quests.Version() != MainQuestVersion::V3) co_return;
    // Two separate steps, so a player can get each explanation once.
    const std::string step = isIntroTutorial ? SideTutorialSteps::FIRST_VP_CONTRIBUTION_INTRO
                                             : SideTutorialSteps::FIRST_VP_CONTRIBUTION_POST_INTRO;
    if (scope.Get<InventoryManager>().IsTutorialStepCompleted(step)) co_return;

    const auto& texts = scope.Get<PlatformAPI::LocalizationManager>();
    std::string text =
        texts.Text(isIntroTutorial ? "You earned your first <tag>victory points<off> for the <FACTION NAME>! "
                                     "Every contribution counts."
                                   : "Contributions earn <tag>victory points<off> for your faction.");
    const std::string faction = texts.GetTeamNameByColor(scope.Get<IPlayerApi>().PlayerFaction());
    Utils::ReplaceAll(text, "<FACTION NAME>", faction);
    auto& skip = scope.Get<CommonSkipButton>();
    // No skipping while the dialogue is open; it is offered again when the dialogue has closed.
    skip.StopSkipping();
    Task<> recorded = quests.CompleteTutorialStep(step);
    co_await scope.Get<ModuleSpawner>().Dialogue(std::move(text));
    skip.AllowSkipping();
}

Ref<LineRenderer> DrawHeroPath(Effects& stage, glm::vec3 from, glm::vec3 apex, glm::vec3 to) {
    std::vector<glm::vec3> points;
    // Twenty points, from 0.01 to 0.96 of the flight, taken from the same kind of path the
    // medallions use.
    for (float age = 0.01f; age < 1; age += 0.05f) points.push_back(FlightPath().At(age, from, apex, to));
    auto& line = stage.Root().Create<LineRenderer>();
    line.startWidth = line.endWidth = 0.3f;
    line.SetPoints(points);
    return line;
}

// What both ways of showing points hand to FlyMedallions. The function atApex holds the leader
// until its task ends; left empty, the leader flies on at once.
struct Medallions {
    Faction::FactionColor faction;
    int count;
    glm::vec3 from;
    FlightTarget to;
    float seconds;
    std::function<void()> rebound, arrived;
    std::function<Task<>()> atApex = {};
    bool showHeroPath = false;
};

// One leads, and waits at the apex for as long as it takes; the others follow around it.
Task<> FlyMedallions(Effects& stage, Medallions medals) {
    const auto model = Medallion(ColorOf(stage, medals.faction));
    const glm::vec3 apex = stage.PointOf({.viewport = {0.5f, 0.6f}}, kApexDepth);
    // One less, because the leader is drawn apart from the swarm. A single point has no followers.
    Flight swarm{.mesh = model, .from = medals.from, .count = medals.count - 1};
    swarm.size = 3, swarm.endSize = 0.4f, swarm.seconds = medals.seconds;
    swarm.apex = apex, swarm.scatter = 6, swarm.to = medals.to, swarm.arrived = medals.arrived;
    // Starts the followers now, beside the leader; they don't wait at the apex.
    Task<> followers = stage.Fly(std::move(swarm));

    Ref<LineRenderer> path;
    if (medals.showHeroPath) path = DrawHeroPath(stage, medals.from, apex, stage.PointOf(medals.to));
    Ref<MeshRenderer> hero = stage.Root().Create<MeshRenderer>();
    hero->mesh = model;
    hero->castsShadow = false;
    const auto fly = [&stage, hero, from = medals.from, to = medals.to, apex](float age) {
        // The leader or the camera may be gone in the middle of a flight. The frame is then left
        // out, and the flight still runs to its end.
        if (!hero || !stage.Camera()) return;
        Node& node = hero->Host();
        const Node& eye = stage.Camera()->Host();
        // The target is looked up in every frame, so the flight still ends there when it or the
        // camera moves.
        node.SetPosition(FlightPath().At(age, from, apex, stage.PointOf(to)));
        // Grows with the distance to the camera, so the leader seems equally large near and far: 1
        // at 42 units, 0.5 at 21.
        const float nearer = glm::distance(node.Position(), eye.Position()) / kApexDepth;
        // From the apex on it shrinks without a jump: 1.6 - 1.2 * 0.5 is 1, and at the end 0.4 is
        // left, the end size of the swarm.
        node.SetLocalScale(glm::vec3(2.2f * nearer * (age < 0.5f ? 1 : 1.6f - 1.2f * age)));
        // Two full turns over the flight. At the apex it has made exactly one, so it shows its
        // face while it waits.
        node.SetRotation(eye.Rotation() * glm::angleAxis(glm::radians(720 * age), glm::vec3(0, 1, 0)));
    };
    // The flight is cut in two halves at age 0.5, so that something can be awaited between them.
    const auto rise = [fly](float t) { fly(t / 2); };
    const auto leave = [fly](float t) { fly(0.5f + t / 2); };
    co_await stage.Play(medals.seconds / 2, rise);
    if (medals.atApex) co_await medals.atApex();
    RoutineUtils::TryInvokeAction(medals.rebound);
    co_await stage.Play(medals.seconds / 2, leave);
    if (hero) hero->Host().Destroy();
    if (path) path->Host().Destroy();
    Effects::Ping(medals.to);
    // Reports the leader; the swarm got the same callback for its own medallions.
    if (medals.arrived) medals.arrived();
    co_await followers;
}

// Medallions shine when the light comes from behind the player's shoulder. Null outside of the world.
EnvironmentController* TurnSun(Effects& stage) {
    const auto worlds = stage.Loop().FindAll<EnvironmentController>();
    if (worlds.empty() || !stage.Camera()) return nullptr;
    // Turned from the camera by 20 degrees of pitch and 25 of yaw. Play gives the sun back when
    // all is over.
    worlds[0]->SetSunRotation(stage.Camera()->Host().Rotation() * FromEuler({20, 25, 0}));
    return worlds[0];
}

}  // namespace

Task<> Play(Effects& stage, VPExplosionVFX points) {
    // Nothing was won: ends before any callback and before skipping is offered.
    if (points.vpCount < 1) co_return;
    auto& skip = stage.Scope().Get<CommonSkipButton>();
    skip.AllowSkipping();
    const Color color = ColorOf(stage, points.faction);
    // The glow comes a quarter of a second before the burst and goes on beneath it.
    Task<> glow = stage.Glow(points.from, glm::mix(color, kWhite, 0.7f), 14, 0.8f);
    co_await stage.Wait(0.25f);

    RoutineUtils::TryInvokeAction(points.exploded);
    Ref<LensFlareRig> flare = stage.Front().Host().Create<LensFlareRig>();
    flare->Transform().Fill();
    flare->FlareTarget.place = points.from;
    // In 0.9 seconds the flare fades from 1 to 0 while it grows from 0.6 to 1.3.
    Task<> flash = stage.Play(0.9f, [flare](float t) {
        if (!flare) return;
        flare->Strength = 1 - t;
        flare->Scale = 0.6f + 0.7f * t;
    });
    Spray pieces{.colors = {color, kWhite, Rgb(0xF2B632)}, .count = 70, .speed = 34};
    Task<> sparks = stage.Burst(points.from, std::move(pieces));
    Ref<VPExplosionBannerVisuals> banner = stage.Front().Host().Create<VPExplosionBannerVisuals>();
    banner->Init(points.faction, points.vpCount, points.isBonus);
    banner->Reveal(false);
    const Ref<EnvironmentController> world = TurnSun(stage);

    Medallions medals{points.faction, points.vpCount, points.from, points.to, 1.8f};
    // Called once for each medallion. It holds copies of what it needs, and asks where the target
    // is only when one arrives.
    medals.arrived = [&stage, faction = points.faction, to = points.to, arrived = points.arrived] {
        constexpr float kSmall = 0.09f;  // close before the camera
        ActionSparksVFX spray{.at = stage.PointOf(to), .faction = faction, .size = kSmall};
        Play(stage, std::move(spray));
        if (arrived) arrived();
    };
    // The banner makes room just when the leader sets off from the apex.
    medals.rebound = [banner, rebound = points.rebound] {
        if (banner) banner->Lift(false);
        if (rebound) rebound();
    };
    medals.showHeroPath = points.showHeroPath;
    // Hands over plain arguments instead of being a coroutine itself, so the explanation doesn't
    // depend on what the lambda holds.
    medals.atApex = [&stage, isIntro = points.isIntroTutorial] { return ExplainFirstPoints(stage, isIntro); };
    co_await FlyMedallions(stage, std::move(medals));
    // Flash and sparks have to end before the flare and the banner are cleared away.
    co_await flash;
    co_await sparks;
    if (banner) co_await banner->Leave(false);
    if (banner) banner->Host().Destroy();
    if (flare) flare->Host().Destroy();
    // Half a second to bring the sun back; the pointer is empty where there is no world.
    if (world) world->UseDefaultSunRotation(0.5f);
    skip.StopSkipping();
}

// Slides in, stays to be read and leaves.
static Task<> ShowBanner(Effects& stage, Faction::FactionColor faction, int count, bool isBonus) {
    constexpr float kSeconds = 1.8f;
    Ref<VPExplosionBannerVisuals> banner = stage.Front().Host().Create<VPExplosionBannerVisuals>();
    banner->Init(faction, count, isBonus);
    // Unscaled, so the banner's slides keep their pace when game time is slowed.
    banner->Reveal(true);
    co_await stage.Wait(kSeconds);
    if (banner) co_await banner->Leave(true);
    if (banner) banner->Host().Destroy();
}

Task<> Play(Effects& stage, VictoryPointUIVFX points) {
    constexpr float kStartDelay = 0.25f, kCompleteDelay = 0.2f;
    if (points.vpCount < 1) co_return;
    co_await stage.Wait(kStartDelay);
    // Runs beside the medallions and is awaited after them. This banner isn't lifted when the
    // leader leaves the apex.
    Task<> banner = ShowBanner(stage, points.faction, points.vpCount, points.isBonus);
    // A tenth of the screen beyond its edge, so the medallions start out of sight.
    const glm::vec3 from = stage.PointOf({.viewport = {0.5f, -0.1f}}, kApexDepth);
    // Sets no atApex, so nothing is explained here and the leader doesn't stop.
    Medallions medals{points.faction, points.vpCount, from, points.to, 1.6f, points.rebound, points.arrived};
    co_await FlyMedallions(stage, std::move(medals));
    co_await banner;
    co_await stage.Wait(kCompleteDelay);
}

}  // namespace Orvex
