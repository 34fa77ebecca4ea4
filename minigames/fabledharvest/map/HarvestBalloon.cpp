/*
 * Hangs a balloon with flags, a reward and a sign above a settlement and leads it from one mode to
 * the next. SetMode only notes what is wanted; the Change task works towards it and calls Apply,
 * which tweens size, height and wind, while OnUpdate adds the swaying and keeps the sign current.
 * Show and Apply use the nodes that OnCreate makes, so it has to run first.
 */
#include "minigames/fabledharvest/map/HarvestBalloon.h"

#include "app/localization/LocalizationManager.h"
#include "engine/core/Euler.h"
#include "engine/core/FrameLoop.h"
#include "engine/render/Shapes.h"
#include "minigames/fabledharvest/map/BalloonModel.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "runtime/Epoch.h"
#include "runtime/math/Billboard.h"
#include "runtime/math/ConstantScreenSize.h"
#include "settlement/scene/BoardKit.h"
#include "world/effects/JuiceVacuum.h"
#include "world/effects/SettlementActivityVisuals.h"
#include "world/looks/TeamColor.h"
#include "world/scene/Map.h"

namespace Orvex {

// Scale and height of all, how large the balloon is, how much wind there is, and whether it tells the time.
static constexpr struct {
    // The rows are picked by BalloonMode and must keep the order of that enum.
    float size, balloon, height, wind;
    bool counts, hasReward;
} kLooks[] = {{0, 0, -4, 0, false, false},
              {1.4f, 0, 0, 0, true, false},
              {1.8f, 1, 9, 1, true, true},
              {1.2f, 1, 6, 0.4f, false, false}};

void HarvestBalloon::OnCreate() {
    constexpr float kReward = 0.7f;
    Host().SetLocalRotation(FromEuler({0, 180, 0}));
    _root = Host().AddChild("HarvestBalloon");
    // Out of sight until Apply gives it the size of a mode.
    _root->SetLocalScale(glm::vec3(0));
    _balloon = _root->AddChild("Balloon");
    _kit->Show(*_balloon, _kit->Model("harvest balloon", [] { return BalloonModel(Rgb(0xE2574C)); }));
    AddFlags();
    _reward = _root->AddChild("Reward");
    _reward->SetLocalPosition({0, -4.5f, 0});
    _reward->SetLocalScale(glm::vec3(kReward));
    Node& sign = _root->AddChild("Sign");
    sign.SetLocalPosition({0, 8, 0});
    sign.Add<CameraFacingBillboard>();
    _size = sign.Add<ConstantScreenSize>();
    _counter = sign.Create<TextRenderer>();
    _counter->Host().SetLocalPosition({0, 3, 0});
}

void HarvestBalloon::AddFlags() {
    constexpr glm::vec2 kCloth[] = {{0, 0}, {2, 0.5f}, {0, 1}};
    // The first flag stands on top at 7.6; the other two sit low at 1.2, with their cloth 2 units
    // out from the axis.
    for (int team = 1; team <= 3; ++team) {
        Node& pole = _balloon->AddChild("Flag");
        pole.SetLocalPosition({0, team == 1 ? 7.6f : 1.2f, 0});
        pole.SetLocalRotation(FromEuler({0, 120.f * float(team), 0}));
        Node& cloth = pole.AddChild("Cloth");
        cloth.SetLocalPosition({team == 1 ? 0.f : 2.f, 0, 0});
        const Color color = TeamColor(Faction::FactionColor(team));
        _kit->Show(cloth, _kit->Model("pennant" + std::to_string(team), [&] {
            Mesh mesh;
            mesh.Add(Shapes::FromPolygon(kCloth, 0.1f).Paint(color),
                     glm::mat4(glm::mat3(FromEuler({-90, 0, 0}))));
            return mesh;
        }));
        _flags.emplace_back(cloth);
    }
}

void HarvestBalloon::Show(std::shared_ptr<Mesh> building, int difficulty,
                          Ref<SettlementActivityVisuals> podium) {
    _difficulty = difficulty;
    // No time left can be -1, so the sign is written again with the new difficulty even within the
    // same second.
    _shownLeft = -1;
    _podium = std::move(podium);
    _reward->DestroyChildren();
    if (building) _kit->Show(*_reward, std::move(building)).SetMaterial(_kit->Plain(Rgb(0xF2B830)), 1);
    // Done after the building has been added, so that its renderers are covered too.
    for (Renderer* part : _root->GetAllInChildren<Renderer>(true))
        part->solid = false;  // fingers mean the town
    // With 0 seconds, for the current mode: this puts the look in place without a change.
    Apply(_mode, 0);
}

void HarvestBalloon::SetMode(BalloonMode mode, int64_t until) {
    _wanted = mode;
    _until = until;
    // A running Change reads _wanted again at each turn, so it needs no second task, which would
    // pull at the same nodes. A mode that is replaced before its turn comes is skipped.
    if (!_change.Running() && _mode != _wanted) _change = Change();
}

// One after the other, each shown to its end.
Task<> HarvestBalloon::Change() {
    constexpr float kSeconds = 1;
    while (_mode != _wanted) {
        const bool opensPodium = _mode == BalloonMode::Starting && _podium;
        if (opensPodium) {
            // Asks again until the podium has begun to open. It may disappear during the wait,
            // which ends the wait as well, and so it is checked once more before closing.
            co_await Until([this] { return !_podium || _podium->PlayOpenPodium(); });
            co_await Seconds(0.25f);
        }
        // Takes the mode wanted now, which may have changed while the podium opened.
        Apply(_mode = _wanted, kSeconds);
        co_await Seconds(opensPodium ? 1.5f : kSeconds);
        if (opensPodium && _podium) _podium->PlayClosePodium();
    }
}

void HarvestBalloon::Apply(BalloonMode mode, float seconds) {
    const auto& look = kLooks[size_t(mode)];
    if (mode == BalloonMode::Active) {
        _root->SetLocalPosition({0, -4, 0});  // it rises out of the town
        // The way from -4 up to 9 is longer, so it gets 2 seconds instead of 1, and the sparkle
        // waits as long.
        seconds *= 2;
    }
    const Ease ease = mode == BalloonMode::Inactive ? Ease::InCubic : Ease::OutCubic;
    // Tweens left from an earlier mode would otherwise work against the new ones.
    for (Node* node : {&*_root, &*_balloon}) KillTweensOf(node);
    Scale(*_root, glm::vec3(look.size), seconds).SetEase(ease);
    Scale(*_balloon, glm::vec3(look.balloon), seconds).SetEase(ease);
    MoveLocal(*_root, {0, look.height, 0}, seconds).SetEase(ease);
    _reward->SetActive(look.hasReward);
    // Stopped before the old effect is destroyed: a Sparkle still waiting would later create one
    // more beside the new one.
    _sparkling.Stop();
    if (_juice) _juice->Host().Destroy();
    if (look.hasReward) _sparkling = Sparkle(seconds);
    _windTween.Kill();
    _windTween = Animate(*this, _wind, look.wind, seconds, [this](float wind) { _wind = wind; });
    ShowCounter();
}

// What can be won, once it is up there.
Task<> HarvestBalloon::Sparkle(float delay) {
    co_await Seconds(delay);
    _juice = _reward->Create<JuiceVacuum>();
    for (Renderer* part : _juice->Host().GetAllInChildren<Renderer>(true)) part->solid = false;
}

// Only who is near reads it.
bool HarvestBalloon::IsNear() const {
    constexpr float kNear = 0.61f;
    // Without a map there is no distance to measure, so the sign may be shown.
    if (!_map) return true;
    const glm::vec3 player = _map->LocationToGlobalMapPosition(_map->LatestPlayerLatLng());
    // With a map radius of 500 metres, the sign can be read from less than 305 metres away.
    return glm::distance(player, Host().Position()) <
           kNear * _map->MetersToSceneUnits(float(_map->MapAreaRadius()));
}

void HarvestBalloon::ShowCounter() {
    constexpr int kMarks = 5;
    constexpr float kSign = 9;
    // Dividing by the look's size cancels the scale of _root: 9 / 1.8 gives 5 for Active. Only
    // modes that count get this far, and their sizes are above 0.
    const auto& look = kLooks[size_t(_mode)];
    // Towns are larger seen from afar. While town and balloon still grow, the sign grows with them.
    if (look.counts) _size->ScaleFactor = kSign / look.size / std::max(Host().WorldScale().x, 1.f);
    const bool isShown = look.counts && IsNear();
    _counter->Host().SetActive(isShown);
    if (!isShown) return;
    const int64_t left = std::max<int64_t>(_until - Utils::Epoch::CurrentLong(), 0);
    // This runs every frame, but the text is put together only when the second changes, and laid
    // out only when it differs.
    if (std::exchange(_shownLeft, left) == left) return;
    std::string text;
    for (int i = 0; i < kMarks; ++i)
        text += i < _difficulty ? "<color=#FFD24A><sprite name=\"star\"></color>"
                                : "<color=#FFFFFF60><sprite name=\"star\"></color>";
    text += "\n";
    if (_mode == BalloonMode::Starting) text += "<color=#14263A><sprite name=\"harvest\"></color> ";
    text += _texts->FormatTime(left);
    if (std::exchange(_shown, text) == text) return;
    TextStyle style{.size = 26, .color = kWhite};
    style.bold = true;
    style.horizontal = TextAlign::Center;
    style.outline = 3;
    style.outlineColor = Rgb(0x14263A);
    _counter->SetText(text, style);
}

void HarvestBalloon::OnUpdate() {
    if (_mode == BalloonMode::Inactive) return;
    constexpr float kHeight = 0.6f, kSpeed = 1.2f, kFlutter = 9, kLean = 25;
    const float time = Loop().clock.GameTime();
    // Sways _balloon within _root, whose own position Apply tweens, so neither overwrites the
    // other.
    _balloon->SetLocalPosition({0, kHeight * std::sin(kSpeed * time), 0});
    // Without wind the flags droop by 70 degrees and keep still; at full wind they stand level and
    // swing by 25. At 0.4 that makes 42 and 10. Adding i keeps them out of step.
    for (size_t i = 0; i < _flags.size(); ++i)
        _flags[i]->SetLocalRotation(
            FromEuler({0, _wind * kLean * std::sin(kFlutter * time + float(i)), -70 * (1 - _wind)}));
    ShowCounter();
}

void HarvestBalloon::SetHeight(float height) {
    // Moves the host and not _root, so this height adds to that of the mode.
    const glm::vec3 at = Host().LocalPosition();
    MoveLocal(Host(), {at.x, height, at.z}, 1);
}

void HarvestBalloon::StandInSettlement(Faction::FactionColor player) {
    constexpr float kSides[] = {210, 210, 90, 330};  // nobody, red, blue, yellow
    Host().SetLocalScale(glm::vec3(0.5f));
    // The remainder keeps the index inside the table for a faction beyond its four entries: 4
    // would take the first angle again.
    Host().SetLocalRotation(FromEuler({0, kSides[size_t(player) % std::size(kSides)], 0}));
}

}  // namespace Orvex
