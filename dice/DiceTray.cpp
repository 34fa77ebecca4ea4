/*
 * Builds a flat ground or a six-sided tray out of colliders, keeps two hidden dice above it and
 * watches one round of throws. Each update lets the finger come across dice, moves the hand after
 * it, and then counts the dice that have settled. The dice report back through callbacks: these
 * keep the lead die, change the clock's speed and start the camera. When all thrown dice lie still
 * the clock goes back to normal and the coin is looked at. The count of settled dice only grows
 * and the gold hit stays set, so one tray serves one round.
 */
#include "dice/DiceTray.h"

#include "dice/DiceMinigameAudioController.h"
#include "dice/DiceMinigameCameraController.h"
#include "dice/DiceModels.h"
#include "engine/core/Euler.h"
#include "engine/core/FrameLoop.h"
#include "engine/physics/Collider.h"
#include "engine/render/ModelKit.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiInput.h"
#include "runtime/data/Layers.h"
#include "runtime/media/CommonSkipButton.h"

namespace Orvex {

static constexpr float kHand = 5;  // how high dice are held

void DiceTray::OnCreate() {
    // The box is 4 high and centred at -2, so the surface that dice land on is at height 0.
    const float wide = _ground == DiceGround::Tray ? 60 : 600;
    AddWall(0, {wide, 4, wide}, {0, -2, 0});
    if (_ground == DiceGround::Tray) AddTray();
    _throws = Host().Add<ThrowController>();
    _throws->SetThrowGravity(-60);
    _throws->SetThrowHeight(4);
    _throws->torque = 9;
    _throws->throwInterval = 0.05f;
    _throws->Targets().SetThrowRange(5, 17);
    // Until here the origin is the tray's own node. The child has to replace it first, or the next
    // line would move the whole tray instead of the hand.
    _throws->Targets().throwOrigin = Host().AddChild("Hand");
    _throws->ThrowOrigin().SetLocalPosition({0, kHand, -8});
    Host().Add<DiceMinigameAudioController>();
    AddDice();
}

void DiceTray::OnDestroy() { _skip->StopSkipping(); }

// The turn is on the child node and the centre is given in its turned frame, so one size and
// centre serve for every side of the hexagon.
void DiceTray::AddWall(float turn, const glm::vec3& size, const glm::vec3& center) {
    Node& side = Host().AddChild("Side");
    side.SetLocalRotation(FromEuler({0, turn, 0}));
    auto& wall = side.Add<Collider>();
    wall.SetBox(size, center);
    wall.SetMaterial(0.5f, 0.35f);
}

void DiceTray::AddTray() {
    constexpr float kCoinDistance = 5;
    _kit->Show(Host(), _kit->Model("tray", &DiceModels::Tray));
    for (int side = 0; side < 6; ++side)
        AddWall(60.f * float(side), {30, 60, 4}, {0, 30, DiceModels::kTrayRadius + 2});
    // Only a tray gets a coin. On the floor the reference stays empty, so Coin and TakeCoin are
    // for trays alone.
    _coin = Host().Create<DiceTarget>();
    _coin->RandomizePosition(kCoinDistance);
}

void DiceTray::AddDice() {
    for (size_t i = 0; i < _dice.size(); ++i) {
        Node& node = Host().AddChild("Dice");
        node.SetLocalPosition({i ? 3.f : -3.f, kHand, -8});
        Dice& die = node.Add<Dice>();
        die.SetColors(DiceModels::kPair[i][0], DiceModels::kPair[i][1]);
        die.PickedUp.Add(*this, [this](Dice& picked) { _lead = picked; });
        die.Tossed.Add(*this, [this](Dice& tossed) {
            _lead = nullptr;
            // This speed lasts until CheckDiceSettled finds all thrown dice at rest and sets the
            // scale back to 1.
            Loop().clock.scale = _skip->DiceTossSpeed();
            if (_camera) _camera->TrackDie(&tossed.Host(), true);
        });
        // Hidden dice are also out of the finger's reach, as PickUp passes over inactive ones
        // until ShowDice.
        node.SetActive(false);
        _dice[i] = die;
    }
}

static glm::vec3 Away(const Node& tray) { return tray.LocalRotation() * glm::vec3(0, 20, 80); }

// Where the node stands now is the goal of the move, so it has to be put in its place before this
// is called.
void DiceTray::Enter() {
    const glm::vec3 place = Host().LocalPosition();
    Host().SetLocalPosition(place + Away(Host()));
    MoveLocal(Host(), place, 0.45f).SetEase(Ease::OutCubic);
}
Task<> DiceTray::Leave() {
    // Kinematic bodies no longer answer to forces, so the dice go along with the tray instead of
    // tumbling about in it.
    for (const auto& die : _dice) die->Body().SetKinematic(true);
    co_await MoveLocalBy(Host(), Away(Host()), 0.4f).SetEase(Ease::InCubic);
    // The tray destroys its own node here: nobody may use it once the task has ended.
    Host().Destroy();
}

void DiceTray::ShowDice() {
    constexpr float kFall = 14;
    for (const auto& die : _dice) {
        Node& node = die->Host();
        const glm::vec3 rest = node.LocalPosition();
        node.SetActive(true);
        node.SetLocalPosition(rest + glm::vec3(0, kFall, 0));
        MoveLocal(node, rest, 0.5f).SetEase(Ease::OutBounce);
    }
}

void DiceTray::TakeCoin() { _coin->Host().SetActive(false); }

// The camera's present place becomes the one to return to, so it should be at rest when this is
// called. The offset is kept in the tray's frame and shortened: 50 away now means following at 44.
void DiceTray::FollowWith(Camera& camera) {
    constexpr float kNearer = 0.88f;
    Node& eye = camera.Host();
    _camera = Host().Add<DiceMinigameCameraController>();
    _camera->mode = DiceMinigameCameraController::Mode::HarvestDice;
    _camera->camera = camera;
    _camera->restPosition = eye.LocalPosition();
    _camera->restRotation = eye.LocalRotation();
    _camera->trackOffset = glm::inverse(Host().Rotation()) * (eye.Position() - Host().Position()) * kNearer;
}

// --- While they are played

void DiceTray::OnUpdate() {
    PickUp();
    CheckDiceSettled();
}

// The finger picks up what it comes across, and carries it over the near half of the tray.
void DiceTray::PickUp() {
    const Camera* camera = Camera::Main(Scope());
    const auto& touches = Ui::In(Scope()).input->Touches();
    if (touches.empty() || !camera) return;
    const Touch& finger = touches.front();
    constexpr int kSteps = 12;  // a quick one passes over both dice in a frame
    for (int step = 1; step <= kSteps; ++step) {
        const glm::vec2 at = glm::mix(finger.previous, finger.position, float(step) / kSteps);
        for (const auto& die : _dice)
            if (die->Host().Active()) die->DraggedOverDice(camera->ScreenRay(at));
    }
    const Ray ray = camera->ScreenRay(finger.position);
    // Two points of the ray are brought into the tray's space, and their difference is the
    // direction there, however the tray is turned.
    const glm::vec3 from = Host().ToLocal(ray.origin),
                    way = Host().ToLocal(ray.origin + ray.direction) - from;
    // A ray that is level or rises doesn't come down to the hand's plane, and a level one would
    // divide by zero below.
    if (way.y >= 0) return;
    // Where the ray crosses the height of the hand. From a height of 25 with a way.y of -0.5 that
    // is (5 - 25) / -0.5 = 40 steps along it.
    const glm::vec3 hand = from + way * ((kHand - from.y) / way.y);
    constexpr float kFarthest = 7;
    _throws->ThrowOrigin().SetLocalPosition(
        {std::clamp(hand.x, -kFarthest, kFarthest), kHand, std::clamp(hand.z, -9.f, -2.f)});
}

// Acts only when more dice lie still than before. With both thrown, the first to settle just frees
// the camera, since 1 of 2 is not all; the second also restores the clock and checks the coin. A
// single thrown die that settles counts as all.
void DiceTray::CheckDiceSettled() {
    const auto count = [this](auto is) { return size_t(std::ranges::count_if(_dice, is)); };
    const size_t settled = count([](const auto& die) { return die->IsSettled(); });
    if (settled <= _settled) return;
    _settled = settled;
    if (_camera) _camera->ResetPosition(0);
    if (count([](const auto& die) { return die->IsThrown(); }) != settled) return;
    Loop().clock.scale = 1;
    // The exchange comes last, so the flag is set only if a die lies on the coin, and GoldHit runs
    // at most once.
    if (!_coin || !_coin->IsActivated() || std::exchange(_hitGold, true)) return;
    GoldHit.Run();
}

DiceTray::Roll DiceTray::Read() const {
    return {int(_dice[0]->GetResults()), int(_dice[1]->GetResults()), _hitGold};
}

void DiceTray::SetFaces(int first, int second) {
    _dice[0]->SetFace(first, {-4, Dice::kHalf, 6});
    _dice[1]->SetFace(second, {4, Dice::kHalf, 6});
}

// Six points on a circle of radius 15, 60 degrees apart, around where the node is now, in the
// space of its parent.
std::vector<glm::vec3> DiceTray::Extent() const {
    std::vector<glm::vec3> points;
    for (int side = 0; side < 6; ++side)
        points.push_back(Host().LocalPosition() +
                         FromEuler({0, 60.f * float(side), 0}) * glm::vec3(0, 0, 15));
    return points;
}

}  // namespace Orvex
