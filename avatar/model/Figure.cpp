/*
 * Poses a figure made of five mesh parts that share one pose. Each late update measures how fast
 * the node moves and calls Step, which passes one set of dials, the numbers that describe a
 * posture, through three stages: Move takes them from the motions, Live adds small signs of life,
 * and Stand turns them into joint matrices. Wear only swaps meshes. OnJoin must come first, since
 * it creates the parts and finds the motions.
 */
#include "avatar/model/Figure.h"

#include <glm/gtc/constants.hpp>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/core/Euler.h"
#include "engine/core/Node.h"
#include "engine/render/Shader.h"

namespace Orvex {

using Body::Joint;
using glm::vec3;

// Made once and shared, so a colour set on this material would dye every part that still uses it.
static std::shared_ptr<Material> Fabric() {
    // Only what is dyed takes the material's colour. A little light from within keeps faces friendly in the
    // shade.
    static const auto shader = std::make_shared<Shader>(
        "vec4 Surface(vec4 color) {"
        "    vec3 cloth = vColor.rgb * mix(vec3(1.0), _Color.rgb, vUv.x);"
        "    return vec4(mix(Light(cloth), cloth, 0.22), 1.0);"
        "}");
    static const auto material = [] {
        auto made = std::make_shared<Material>(shader);
        made->Set("_Color", kWhite);
        return made;
    }();
    return material;
}

void Figure::OnJoin() {
    static int figures = 0;
    // The first figure starts at 1.3 and the second at 2.6; the 97th is back at 0.
    _life = float(++figures % 97) * 1.3f;  // people don't breathe in step
    _motions = &_clothes->MotionsOf(_skeleton.clips);
    _animator = Host().GetOrAdd<Animator>();
    if (const ClipSet* clips = _clips->Find(_skeleton.clips)) _animator->UseClips(*clips);

    auto add = [&](const char* name) -> PosedRenderer& {
        auto& part = Host().AddChild(name).Add<PosedRenderer>();
        part.pose = _pose;
        part.SetMaterial(Fabric(), 0);
        part.SetMaterial(Fabric(), 1);
        return part;
    };
    const char* const kNames[] = {"Hair", "Head", "Upper", "Lower"};
    // The number of shape weights for each slot. Stand reads exactly these, so an index added
    // there needs room here.
    constexpr size_t kShapes[] = {0, 1, 3, 3};
    for (size_t slot = 0; slot < 4; ++slot) {
        _parts[slot] = add(kNames[slot]);
        _parts[slot]->weights.resize(kShapes[slot]);
    }
    _eyes = add("Eyes");
    _eyes->castsShadow = false;
}

void Figure::OnStart() { Step(0); }

void Figure::OnDisable() {  // when seen again it stands at once as it should
    // An empty state makes Move skip the fade, and without a place the next update measures no
    // distance, so a figure that was moved meanwhile doesn't seem to run.
    _state.clear();
    _place.reset();
}

void Figure::Wear(Slot slot, const std::string& id) {
    Tailor& tailor = _clothes->TailorFor(_closeUp);
    _worn[slot] = id;
    // Asked after _worn is set, so that a new head counts at once.
    const bool hat = tailor.IsHat(_worn[Slot::Head]);
    Part(slot).mesh = tailor.Make(slot, id, slot == Slot::Hair && hat);
    if (slot != Slot::Head) return;
    _eyes->mesh = tailor.MakeEyes(id);
    // The hair's mesh depends on whether there is a hat, so it is made again with each new head.
    // Hair and head can thus be put on in either order.
    if (!_worn[Slot::Hair].empty()) Part(Slot::Hair).mesh = tailor.Make(Slot::Hair, _worn[Slot::Hair], hat);
}

void Figure::OnLateUpdate() {
    if (!Part(Slot::Upper).IsVisible()) return OnDisable();
    const float seconds = Loop().clock.delta;
    const vec3 place = Host().Position(), way = place - _place.value_or(place);
    const float size = Host().WorldScale().x;
    // Guards both divisions. Speed is measured in the figure's own size: at half scale, one unit a
    // second counts as 2. Blending in 0.3 of each new value smooths out uneven frames.
    if (seconds > 0 && size > 0)
        _speed = glm::mix(_speed, glm::length(glm::vec2(way.x, way.z)) / size / seconds, 0.3f);
    _place = place;
    Step(seconds);
}

void Figure::Step(float seconds) {
    Dials dials = Move(seconds);
    Live(dials, seconds);
    Stand(dials);
}

Dials Figure::Move(float seconds) {
    static const std::string kIdle = "Idle";
    const std::string& state = _animator->State().empty() ? kIdle : _animator->State();
    if (state != _state) {  // the new state takes over within a fifth of a second
        // Fades from the dials last reached rather than from the old motion, so a change in the
        // middle of a fade doesn't jump. With no state before, the fade counts as finished.
        _from = _now;
        _fade = _state.empty() ? 1 : 0;
        _state = state;
        _steps = _animator->NormalizedTime();
    }
    const Motion& motion = _motions->Find(state);
    Dials dials = motion.At(_animator->NormalizedTime());
    // Motions without a stride just follow the animator's time. The lower limit for speed also
    // keeps share above zero, by which the steps are divided.
    if (motion.stride > 0 && _speed > 0.01f) {
        // Slow walkers take smaller steps rather than slower ones, so that their feet don't slide.
        const float pace = _speed * motion.length / motion.stride,
                    share = std::min(std::pow(pace, 0.65f), 1.3f);
        // With length 1, stride 2 and speed 1, pace is 0.5 and share about 0.64, so the steps run
        // at 0.78 of the full rate; 0.64 times 0.78 is the pace again. From a pace of about 1.5
        // share stays at 1.3 and only the rate grows.
        _steps += pace / share * seconds / motion.length;
        const Dials still = _motions->Find(kIdle).At(0), full = motion.At(_steps);
        for (size_t i = 0; i < kDials; ++i) dials[i] = glm::mix(still[i], full[i], share);
    }
    _fade = std::min(_fade + seconds * 5, 1.f);
    const float taken = glm::smoothstep(0.f, 1.f, _fade);
    for (size_t i = 0; i < kDials; ++i) dials[i] = glm::mix(_from[i], dials[i], taken);
    // Kept without what Live adds to the copy, or the next fade would start from it and count
    // breath and glances twice.
    return _now = dials;
}

// Breathes, blinks, talks and looks around, whatever else it does.
void Figure::Live(Dials& dials, float seconds) {
    auto at = [&](Dial dial) -> float& { return dials[size_t(dial)]; };
    _life += seconds;
    const float breath = std::sin(_life * 1.9f);
    at(Dial::ChestLean) += breath * 1.2f;
    at(Dial::Nod) += std::sin(_life * 1.9f + 0.8f) * 0.9f;
    at(Dial::HeadTilt) += std::sin(_life * 0.7f) * 1.3f;
    at(Dial::ArmSpreadL) += 1.2f * breath;
    at(Dial::ArmSpreadR) += 1.2f * breath;
    // Waits between 1.6 and 4.6 seconds, then keeps the eyes shut for 0.13 while the counter is
    // below zero. The wait comes from _life, so figures don't blink together.
    if ((_blink -= seconds) < -0.13f) _blink = 1.6f + 3 * std::abs(std::sin(_life * 12.9f));
    if (_blink < 0) at(Dial::Eyes) -= 0.9f;
    if (talks) {
        at(Dial::Mouth) += 1.6f * std::abs(std::sin(_life * 11) * std::sin(_life * 4.7f));
        at(Dial::Nod) += 3 * std::sin(_life * 5.3f);
        at(Dial::HeadTurn) += 4 * std::sin(_life * 1.7f);
    }
    if (lookAt) {
        const auto head = size_t(Joint::Head);
        // kHead belongs to the body at rest, so its offset from the head joint is carried over to
        // this skeleton. For kSheep the height is 2.25 + 5.85 - 4.5 = 3.6.
        const vec3 middle = _skeleton.places[head] + Body::kHead - Body::kRest[head];
        const vec3 to = Host().ToLocal(*lookAt) - middle;
        // A target as far to the side as in front turns the head by 45 degrees; one behind stops
        // at 65.
        at(Dial::HeadTurn) += std::clamp(glm::degrees(std::atan2(to.x, to.z)), -65.f, 65.f);
        at(Dial::Nod) -=
            std::clamp(glm::degrees(std::atan2(to.y, glm::length(glm::vec2(to.x, to.z)))), -30.f, 35.f);
    }
}

void Figure::Stand(const Dials& dials) {
    auto at = [&](Dial dial) { return glm::radians(dials[size_t(dial)]); };
    // Read from right to left: twist, then swing, then spread. The side mirrors spread and twist,
    // so equal dials give an even pose. Legs have no twist and pass Dial::Up to say so.
    auto limb = [&](Dial swing, Dial spread, Dial twist, float side) {
        return glm::angleAxis(side * at(spread), vec3(0, 0, 1)) * glm::angleAxis(-at(swing), vec3(1, 0, 0)) *
               glm::angleAxis(twist == Dial::Up ? 0 : -side * at(twist), vec3(0, 1, 0));
    };
    auto bend = [&](Dial dial, float way) { return glm::angleAxis(way * at(dial), vec3(1, 0, 0)); };
    auto turn = [&](Dial lean, Dial turn, Dial tilt, float share = 1) {
        return FromEuler(vec3(dials[size_t(lean)], dials[size_t(turn)], dials[size_t(tilt)]) * share);
    };
    const glm::quat none(1, 0, 0, 0);
    // In the order of Joint. Belly and chest take half of the chest dials each, so a lean of 20
    // degrees bends the back by 10 at either.
    const glm::quat turns[Body::kJoints] = {none,
                                            turn(Dial::Lean, Dial::Turn, Dial::Tilt),
                                            turn(Dial::ChestLean, Dial::ChestTurn, Dial::ChestTilt, 0.5f),
                                            turn(Dial::ChestLean, Dial::ChestTurn, Dial::ChestTilt, 0.5f),
                                            turn(Dial::Nod, Dial::HeadTurn, Dial::HeadTilt),
                                            limb(Dial::ArmSwingL, Dial::ArmSpreadL, Dial::ArmTwistL, -1),
                                            bend(Dial::ElbowL, -1),
                                            limb(Dial::ArmSwingR, Dial::ArmSpreadR, Dial::ArmTwistR, 1),
                                            bend(Dial::ElbowR, -1),
                                            limb(Dial::LegSwingL, Dial::LegSpreadL, Dial::Up, -1),
                                            bend(Dial::KneeL, 1),
                                            limb(Dial::LegSwingR, Dial::LegSpreadR, Dial::Up, 1),
                                            bend(Dial::KneeR, 1),
                                            none,
                                            none,
                                            bend(Dial::Tail, 1)};

    // The body's shape: each joint swells what it holds. Children move along, but keep their own size.
    std::array<vec3, Body::kJoints> size;
    size.fill(vec3(1));
    auto of = [&](Joint joint) -> vec3& { return size[size_t(joint)]; };
    // Weights are percentages: 50 at index 2 of Upper makes the arms 0.19 thicker.
    auto weight = [&](Slot slot, size_t index) { return Part(slot).weights[index] / 100; };
    const float belly = weight(Slot::Upper, 1), arms = 0.38f * weight(Slot::Upper, 2);
    const float legs = 0.28f * weight(Slot::Lower, 1), tall = 1 + 0.3f * weight(Slot::Lower, 2);
    of(Joint::Chest) += vec3(0.24f, 0, 0.1f) * weight(Slot::Upper, 0);
    of(Joint::Belly) += vec3(0.3f, 0, 0.5f) * belly;
    of(Joint::Hips) += vec3(0.26f, 0, 0.24f) * weight(Slot::Lower, 0) + vec3(0.08f, 0, 0.12f) * belly;
    of(Joint::Head) += vec3(0.09f, -0.04f, 0.04f) * weight(Slot::Head, 0);
    for (Joint joint : {Joint::ArmL, Joint::ArmR, Joint::ElbowL, Joint::ElbowR})
        of(joint) += vec3(arms, 0, arms);
    for (Joint joint : {Joint::LegL, Joint::LegR, Joint::KneeL, Joint::KneeR})
        of(joint) = {1 + legs, tall, 1 + legs};
    of(Joint::Eyes) = of(Joint::Mouth) = of(Joint::Head);  // the face's parts lie on it
    // A blink on a dial of 0 gives 0.1, which is raised to 0.12, so shut eyes remain a thin line.
    of(Joint::Eyes).y *= std::clamp(1 + dials[size_t(Dial::Eyes)], 0.12f, 1.4f);
    of(Joint::Mouth).y *= 1 + dials[size_t(Dial::Mouth)];

    glm::mat4 world[Body::kJoints];
    world[0] = glm::mat4(1);
    // Relies on each parent standing before its children in the joint order.
    for (int joint = 1; joint < Body::kJoints; ++joint) {
        const auto parent = size_t(Body::kParents[joint]);
        vec3 step = _skeleton.places[size_t(joint)] - _skeleton.places[parent];
        // A chest weight of 100 gives a width of 1.24, so an arm at 0.8 moves out to 0.99. The
        // size stays out of world, or children would inherit it.
        step *= size[parent];
        world[joint] = glm::translate(world[parent], step) * glm::mat4_cast(turns[joint]);
    }
    // The lowest sole stands on the ground.
    float lowest = 1e9f;
    // Tries a point behind and one in front of the joint, as a tilted foot touches at one end. A
    // sole of 0, like the elbows of kPerson, is left out.
    auto stand = [&](Joint joint, float sole) {
        for (float toe : {-0.3f, 0.6f})
            if (sole > 0) lowest = std::min(lowest, (world[size_t(joint)] * glm::vec4(0, -sole, toe, 1)).y);
    };
    // Longer legs reach further down: at a full weight tall is 1.3 and a sole of 1.15 becomes
    // 1.495.
    for (Joint knee : {Joint::KneeL, Joint::KneeR}) stand(knee, _skeleton.kneeSole * tall);
    for (Joint elbow : {Joint::ElbowL, Joint::ElbowR}) stand(elbow, _skeleton.elbowSole);
    // Taking off lowest brings the sole to 0, and Dial::Up then lifts the figure from there.
    const glm::mat4 up = glm::translate(glm::mat4(1), {0, dials[size_t(Dial::Up)] - lowest, 0});
    // Read from right to left: the mesh's joint is brought to the origin, swelled there, then
    // turned and placed. Scaling before that shift would push the mesh off its joint.
    for (int joint = 1; joint < Body::kJoints; ++joint)
        _pose->Set(joint, glm::translate(glm::scale(up * world[joint], size[size_t(joint)]),
                                         -Body::kRest[size_t(joint)]));
}

}  // namespace Orvex
