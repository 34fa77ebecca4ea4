/*
 * Builds the dice of the day and the things they meet on the island: shrubs that they bump into
 * and targets that multiply them. ThrownDie reports throws, hits and the end of the roll; this
 * code puts pictures on the sides, picks the sounds and remembers which target the die is over. A
 * target's trigger and a hit both lead to LandIn, which pins the die there once. Collect then
 * sends the rewards off from where the die lies.
 */
#include "minigames/daily/DailyDie.h"

#include <glm/gtx/quaternion.hpp>

#include "dice/DiceModels.h"
#include "dice/DieShadow.h"
#include "engine/core/Euler.h"
#include "engine/motion/Tween.h"
#include "engine/paint/TextRenderer.h"
#include "engine/physics/Collider.h"
#include "engine/render/Shapes.h"
#include "engine/render/TrailRenderer.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "runtime/media/SoundManager.h"
#include "settlement/scene/BoardKit.h"
#include "world/effects/Celebrations.h"
#include "world/effects/CollectibleCardVisuals.h"
#include "world/effects/CollectibleTokenVisuals.h"
#include "world/looks/MapModels.h"

namespace Orvex {

using namespace Resource;

// Entry i lies on the side that DiceModels::kFaces[i] points to, and Result() reads the same
// index, so moving an entry moves both the picture and the prize.
static constexpr DailyDie::Face kFaces[] = {{"wool", WOOL, 0},   {"brick", BRICK, 0}, {"lumber", LUMBER, 0},
                                            {"grain", GRAIN, 0}, {"coin", GOLD, 0},   {"ore", ORE, 0}};
// The side number is independent of the position: the 7 is entry 0 but side 3.
static constexpr DailyDie::Face kGoldenFaces[] = {{"7", {}, 3},     {"3", {}, 1}, {"card", {}, 6},
                                                  {"crown", {}, 5}, {"5", {}, 2}, {"10", {}, 4}};

void DailyDie::OnCreate() {
    _model = Host().AddChild("Model");
    _model->SetLocalScale(glm::vec3(kHalf));
    AddFaces();
    ThrownDie::OnCreate();
    Host().Create<DieShadow>();
    SetGrabbable(false);
    Shuffle();
    _trail->startColor = _isGolden ? Color(1, 0.8f, 0.2f, 0.5f) : Color(1, 1, 1, 0.5f);
    _tokens = Host().Add<CollectibleTokenVisuals>();
    _cards = Host().Add<CollectibleCardVisuals>();
    // A die that is already rolling lands at once; in any other state the target is just noted,
    // and the next hit makes the die land.
    _body->triggerEntered.Add(*this, [this](Collider& other) {
        auto* target = other.Host().Get<ScoreTarget>();
        if (!target) return;
        _over = target;
        if (Now() == State::Rolling) LandIn(*target);
    });
    // Where targets are close together a die may enter the second before it leaves the first; the
    // comparison then keeps the second one remembered.
    _body->triggerExited.Add(*this, [this](Collider& other) {
        if (_over && _over.Get() == other.Host().Get<ScoreTarget>()) _over = nullptr;
    });
}

void DailyDie::AddFaces() {
    auto& body = _kit->Show(*_model, _kit->Model("blank die", [] { return DiceModels::DieOf({}); }));
    body.SetMaterial(_kit->Plain(_isGolden ? Rgb(0xF2B830) : Rgb(0xFFF7E6)));
    for (size_t i = 0; i < std::size(kFaces); ++i) {
        const glm::vec3 out = DiceModels::kFaces[i], up(0, 1, 0);
        const std::string icon = (_isGolden ? kGoldenFaces : kFaces)[i].icon;
        Node& place = _model->AddChild("Face");
        place.SetLocalPosition(out * 1.01f);
        // For the side that points straight down, the shortest arc from up has no single axis, so
        // a fixed half turn about x decides how its picture lies.
        place.SetLocalRotation(out.y < -0.5f ? FromEuler({180, 0, 0}) : glm::rotation(up, out));
        auto& picture = _kit->Show(place, _kit->Model("die face", [] {
            return Shapes::Plane({2.1f, 2.1f}).Paint(kWhite);
        }));
        // atoi gives 0 for a word, so "10" is drawn as a number and "crown" as an icon.
        const int number = std::atoi(icon.c_str());
        picture.SetMaterial(number ? _kit->Number(number) : _kit->Icon(icon));
    }
}

const DailyDie::Face& DailyDie::Result() const { return (_isGolden ? kGoldenFaces : kFaces)[FaceUp()]; }

void DailyDie::OnHit(const Collider& other, float speed) {
    if (speed > 1) {
        if (other.Host().Get<DailyDie>())
            _sound->PlaySfx("dm_dice_hit", "dice");
        else if (other.Host().Get<DailyDiceTossShrub>())
            _sound->PlaySfx("dm_dice_hit", "bush");
        else
            _sound->PlaySfx("gn_dice_impact_board");
    }
    // Landing doesn't depend on the speed: a touch too soft for a sound still counts.
    if (_over) LandIn(*_over);
}

// It stays there, flat, with the face up that was nearest to it.
void DailyDie::LandIn(ScoreTarget& target) {
    constexpr float kSeconds = 0.25f;
    // A multiplier above 1 means that a target has already taken the die, so a second trigger or
    // hit changes nothing.
    if (_times > 1 || IsDone()) return;
    _times = target.Times();
    ThrowController::StopProjectile(*_body);
    _body->SetKinematic(true);
    Move(Host(), target.Host().Position() + glm::vec3(0, kHalf, 0), kSeconds);
    // Turns the die by the smallest angle that brings its upper face level: one that is tilted by
    // 20 degrees turns back by 20.
    const glm::quat pose = Host().LocalRotation();
    RotateLocal(Host(), glm::rotation(pose * DiceModels::kFaces[FaceUp()], glm::vec3(0, 1, 0)) * pose,
                kSeconds);
    target.Celebrate();
}

void DailyDie::Collect(const Inventory::RewardsProto& rewards) {
    _tokens->Ground = Host().Position().y;
    Fire(RewardsCollectedSignal{.Rewards = rewards,
                                .Mode = RewardsCollectedSignal::WorldSpace,
                                .TokenVisuals = &*_tokens,
                                .CardVisuals = &*_cards});
    // The model shrinks and not the host, since the signal carries pointers to visuals that live
    // on the host.
    Scale(*_model, glm::vec3(0), 0.3f).SetEase(Ease::InBack);
}

// --- On the island

void DailyDiceTossShrub::OnCreate() {
    _kit->Show(Host(), _kit->Model("shrub", &MapModels::Shrub));
    Host().Add<Collider>().SetSphere(3, {0, 1.5f, 0});
}

void ScoreTarget::OnCreate() {
    constexpr float kRadius = 5;
    const Color rim = _times == 2 ? Rgb(0xF6F1E4) : Rgb(0xF6CC4A);
    const Color middle = _times == 2 ? Rgb(0xD8473F) : Rgb(0x8A4FB0);
    auto& plate = _kit->Show(Host(), _kit->Model("target" + std::to_string(_times), [&] {
        Mesh mesh = Shapes::Cylinder(kRadius, 0.3f, 32).Paint(rim);
        mesh.Add(Shapes::Cylinder(kRadius * 0.8f, 0.4f, 32).Paint(middle));
        return mesh;
    }));
    plate.castsShadow = false;
    auto& text = Host().Create<TextRenderer>();
    text.SetText(std::to_string(_times) + "x", {.size = 52, .color = kWhite});
    text.Host().SetLocalPosition({0, 0.5f, 0});
    text.Host().SetLocalRotation(FromEuler({90, 0, 0}));
    auto& inside = Host().Add<Collider>();
    // The box is 6 wide and 5 tall and stands on the plate; its corners are about 4.2 from the
    // centre, within the disc's radius of 5.
    inside.SetBox({1.2f * kRadius, 5, 1.2f * kRadius}, {0, 2.5f, 0});
    inside.SetTrigger(true);
}

void ScoreTarget::Celebrate() {
    Scope().Get<SoundManager>().PlaySfx("gn_trumpet_success_start");
    JuiceVFX burst{.at = Host().Position(), .size = 0.6f};
    Play(Scope().Get<Effects>(), std::move(burst));
}

}  // namespace Orvex
