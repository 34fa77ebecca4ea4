/*
 * Shows what factions do at a settlement: hammers that beat around it, and above it a new building
 * or a podium. The hammers hang below one node, which is shrunk as a whole while something else
 * takes the stage. New activities pass through Begin, which turns away a second one, and each
 * clears `_isPlaying` when it is through.
 */
#include "world/effects/SettlementActivityVisuals.h"

#include <glm/gtc/matrix_transform.hpp>

#include "app/widgets/FactionVisuals.h"
#include "engine/core/Euler.h"
#include "engine/core/Log.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Shapes.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "world/effects/Celebrations.h"
#include "world/looks/MapLook.h"

namespace Orvex {

namespace {

constexpr float kAround = 7.5f;  // the middle of the settlement

std::shared_ptr<Mesh> HammerOf(const Color& color) {
    auto hammer = std::make_shared<Mesh>();
    hammer->Add(Shapes::Cylinder(0.22f, 3.4f, 8).Paint(Rgb(0x8A6242)));
    // The head sits 3.4 up, as far as the handle is long.
    hammer->Add(Shapes::Box({2.2f, 1.1f, 1.1f}).Paint(color), glm::translate(glm::mat4(1), {0, 3.4f, 0}));
    return hammer;
}

Tween Resize(Node& node, bool shown, float seconds) {
    Tween scale = Scale(node, glm::vec3(shown ? 1.f : 0.f), seconds);
    // Growing overshoots a little and settles, shrinking starts slowly. The tween is returned so
    // that callers can await it, stop it or add to its end.
    scale.SetEase(shown ? Ease::OutBack : Ease::InCubic);
    return scale;
}

}  // namespace

void SettlementActivityHammerVFX::SetActivity(Faction::FactionColor faction, bool isActive) {
    // Factions without an icon are turned away before the index below is formed, where 0 - 1 would
    // wrap round to a huge number.
    if (UI::FactionColors::Icon(faction).empty())
        return Log::Error("Unsupported Faction: " + std::to_string(int(faction)));
    Hammer& hammer = _hammers[size_t(faction) - 1];
    // Saying the same again changes nothing, so a running tween isn't started anew.
    if (std::exchange(hammer.isShown, isActive) == isActive) return;
    if (!hammer.node) {
        auto& renderer = Host().Create<MeshRenderer>();
        renderer.mesh = HammerOf(UI::FactionColors::Get(*Ui::In(Scope()).theme, faction));
        hammer.node = renderer.Host();
        // Factions stand 120 degrees apart: 1 at 150, 2 at 270 and 3 at 390, which is 30.
        const float turn = glm::radians(120.f * float(faction) + 30);
        hammer.node->SetLocalPosition({std::cos(turn) * kAround, 0.5f, std::sin(turn) * kAround});
        hammer.node->SetLocalScale(glm::vec3(0));
    }
    // A change halfway stops the old tween and goes on from the present scale.
    hammer.scale.Kill();
    hammer.scale = Resize(*hammer.node, isActive, 0.4f);
}

// They rise slowly and fall fast, one after the other.
void SettlementActivityHammerVFX::OnUpdate() {
    for (size_t i = 0; i < _hammers.size(); ++i) {
        const Hammer& hammer = _hammers[i];
        // One that is being hidden beats on until it has shrunk away.
        if (!hammer.node || !(hammer.isShown || hammer.scale.Running())) continue;
        // 1.3 beats a second, each hammer a third of a beat ahead of the one before.
        const double beat = std::fmod(Loop().clock.gameTime * 1.3 + double(i) / 3, 1);
        // Up in the first three quarters, down in the last: a beat of 0.375 gives 0.5, one of 0.9
        // gives 0.4. Both halves meet at 1, so nothing jumps.
        const float raised = float(beat < 0.75 ? beat / 0.75 : (1 - beat) * 4);
        // Raised fully it stands upright, at 0 it lies at -70 degrees.
        hammer.node->SetLocalRotation(FromEuler({0, 120 * float(i), 70 * (raised - 1)}));
    }
}

void SettlementActivityVisuals::OnCreate() { _hammers = Host().Create<SettlementActivityHammerVFX>(); }

void SettlementActivityVisuals::SetRecentActivity(Faction::FactionColor faction, bool isActive) {
    _hammers->SetActivity(faction, isActive);
}

bool SettlementActivityVisuals::Begin() {
    // Sets the flag and returns true in one go. Whoever gets true must clear the flag at the end,
    // or later activities are refused.
    if (!IsNewActivityPlaying()) return _isPlaying = true;
    Log::Error("Already playing new activity. Wait for the current activity animation to complete.");
    return false;
}

Task<> SettlementActivityVisuals::DropCards(Faction::FactionColor faction, int count) {
    FallingCardsVFX cards{.onto = Host().Position(), .faction = faction, .generic = count};
    co_await Play(*_effects, std::move(cards));
}

Task<> SettlementActivityVisuals::NewGrowActivity(Faction::FactionColor faction, int cardCount) {
    if (!Begin()) co_return;
    co_await DropCards(faction, cardCount);
    // The hammer appears only when the cards are through.
    _hammers->SetActivity(faction, true);
    _isPlaying = false;
}

Task<> SettlementActivityVisuals::NewBuildActivity(Faction::FactionColor faction,
                                                   std::shared_ptr<Mesh> building) {
    if (!Begin()) co_return;
    // Shrinks the common node and not the single hammers, so what each faction shows and its own
    // tween stay as they are.
    co_await Resize(_hammers->Host(), false, 0.3f);
    Node& shown = _look->Put(Host(), std::move(building), Use::Now, int(faction));
    shown.SetLocalPosition({0, height, 0});
    // Starts at nothing, as the growing below begins from the present scale.
    shown.SetLocalScale(glm::vec3(0));
    co_await Resize(shown, true, 0.5f);
    co_await DropCards(faction, 1);
    co_await Resize(shown, false, 0.4f);
    shown.Destroy();
    // Switched on while the common node is still at 0, so the new hammer comes up together with
    // the others.
    _hammers->SetActivity(faction, true);
    co_await Resize(_hammers->Host(), true, 0.3f);
    _isPlaying = false;
}

bool SettlementActivityVisuals::PlayOpenPodium() {
    // False means that nothing was changed and the podium stays as it was.
    if (IsNewActivityPlaying()) return false;
    _isPodiumOpen = true;
    // Built once and then kept; closing only shrinks it, and the next opening grows the same one.
    if (!_podium) {
        _podium = Host().Create<MeshRenderer>();
        _podium->mesh = std::make_shared<Mesh>(Shapes::HexPrism(4, 2.5f).Paint(Rgb(0xF2B632)));
        _podium->Host().SetLocalPosition({0, height, 0});
        _podium->Host().SetLocalScale(glm::vec3(0));
    }
    Resize(_hammers->Host(), false, 0.3f);
    Resize(_podium->Host(), true, 0.5f);
    return true;
}

void SettlementActivityVisuals::PlayClosePodium() {
    if (!_isPodiumOpen) return;
    Resize(_podium->Host(), false, 0.4f);
    // The podium counts as open until the hammers are back, 0.3 s after the call.
    Resize(_hammers->Host(), true, 0.3f).OnComplete([this] { _isPodiumOpen = false; });
}

}  // namespace Orvex
