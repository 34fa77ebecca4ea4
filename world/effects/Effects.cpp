/*
 * Moves things, pieces and light through the scene, as coroutines that advance frame by frame. Fly
 * fills a particle system and lets a Flock step it: a thing lies, may swell into two, then flies
 * to its target, unless it shrinks away first. Burst sprays pieces that fade out by themselves,
 * and Play is the timer behind Glow and Wait. They share the count of skips: a coroutine notes it
 * at its start and finishes early once it has changed. Fly, Burst and Glow enlarge their sizes
 * with ScaleAt, so they stay visible from afar.
 */
#include "world/effects/Effects.h"

#include "engine/core/Log.h"
#include "engine/motion/Tween.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ParticleRenderer.h"
#include "engine/render/Particles.h"
#include "engine/render/SceneRenderer.h"
#include "engine/render/Shader.h"
#include "engine/render/Shapes.h"
#include "engine/text/Format.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Ui.h"
#include "runtime/media/SoundManager.h"

namespace Orvex {

namespace {

// From 0 to 1, the same for a particle in every frame.
float Chance(const Particle& particle) { return float(particle.randomSeed >> 8) / float(1 << 24); }

// A vector too short to have a direction gives the other one, where normalize would divide by
// zero.
glm::vec3 Normal(glm::vec3 v, glm::vec3 other) { return glm::length(v) > 1e-4f ? glm::normalize(v) : other; }

// What happens to a thing stands in its `custom`: the place where it took off, and this.
enum State { Lies, Swells, Flies, Shrinks };
State StateOf(const Particle& thing) { return State(int(thing.custom.w)); }
float SinceThen(const Particle& thing) { return thing.startLifetime - thing.remainingLifetime; }
// Restarts the clock of SinceThen and overwrites the whole of custom, so the twin mark in x has to
// be read before.
void Enter(Particle& thing, State state) {
    thing.custom = glm::vec4(thing.position, float(state));
    thing.remainingLifetime = thing.startLifetime;
}

constexpr float kSwellSeconds = 1, kSwelling = 2, kShrinkSeconds = 0.5f;
// Younger ones stay, however many there are.
constexpr float kYoungestToShrink = 0.3f;
constexpr float kLastWaits = 1, kTilt = 20, kFastest = 100;

// The things of one flight, from the first that is thrown to the last that arrives.
class Flock {
public:
    Flock(const Effects& stage, Flight& flight, Particles& things)
        : _stage(stage),
          _flight(flight),
          _things(things),
          _skips(stage.Skips()),
          _scale(stage.ScaleAt(flight.from)) {
        _orders = flight.orders ? flight.orders.get() : &kNoOrders;
    }

    // False once nothing is left.
    bool Step() {
        const bool atOnce = !_stage.Camera() || _skips != _stage.Skips();
        Throw(atOnce);
        // How many are over the limit, not counting those already on their way out: 26 live, 2
        // shrinking and mostAtOnce 20 leave 4.
        int tooMany = _flight.inWave > 0 ? _things.Count() - _shrinking - _flight.mostAtOnce : 0;
        // Counted before the loop, because Swell adds twins to the list; they get their first step
        // in the next frame, or from Swell itself when all goes at once.
        const size_t count = _things.Live().size();
        _isLast = _thrown == _flight.count &&
                  std::ranges::count(_things.Live(), Lies, StateOf) == 1;  // it need not wait for others
        for (size_t i = 0; i < count; ++i) {
            Particle& thing = _things.Live()[i];
            if (tooMany > 0 && StateOf(thing) == Lies && SinceThen(thing) > kYoungestToShrink && !atOnce) {
                Enter(thing, Shrinks);
                ++_shrinking;
                --tooMany;
            }
            Steer(thing, atOnce);
        }
        _since += _stage.Delta();
        // Things ended in this step may still be counted until the particles are next updated, so
        // they are set off: 3 counted and 3 ended means done.
        return _thrown < _flight.count || _things.Count() > _ended;
    }

private:
    void Throw(bool atOnce) {
        if (_orders->noMore) _thrown = _flight.count;
        const int wave = _flight.inWave > 0 ? _flight.inWave : _flight.count;
        while (_thrown < _flight.count) {
            // With waves of 5, 2 s apart and 0.1 s between things, index 12 is the third of the
            // third wave: 2 * 2 + 2 * 0.1 = 4.2 s. Its direction is then 4.2 * 340 = 1428, which
            // is 348 degrees.
            const float due =
                float(_thrown / wave) * _flight.wavesApart + float(_thrown % wave) * _flight.apart;
            if (!atOnce && _since < due) break;
            // Each wave leaves in another direction.
            if (wave < _flight.count) _things.shape.rotation = {kTilt - 90, std::fmod(due * 340, 360.f), 0};
            _things.Emit(1);
            ++_thrown;
        }
        _ended = 0;
    }

    void Steer(Particle& thing, bool atOnce) {
        switch (StateOf(thing)) {
            case Lies:
                Lie(thing, atOnce);
                break;
            case Swells:
                Swell(thing, atOnce);
                break;
            case Flies:
                Fly(thing, atOnce);
                break;
            case Shrinks:
                thing.size = _flight.size * std::max(1 - SinceThen(thing) / kShrinkSeconds, 0.f);
                if (thing.size > 0) break;
                End(thing);
                --_shrinking;
                break;
        }
    }

    void Lie(Particle& thing, bool atOnce) {
        const float chance = Chance(thing), delta = _stage.Delta();
        // The gap below the thing. From 2 units up it tumbles at full speed, at 1 unit at half,
        // and on the ground not at all. With speed 0 nothing falls, so it keeps turning.
        const float height = thing.position.y - _flight.ground - _flight.size * 0.5f;
        const float falls = _flight.speed > 0 ? glm::clamp(height / 2, 0.f, 1.f) : 1;
        thing.rotation.y += (300 + 200 * chance) * falls * delta;
        thing.rotation.x += (200 + 100 * chance) * falls * delta;
        // Near the ground the tilt fades, so the thing comes to lie flat: at rest and 60 frames a
        // second it keeps 0.85 of it per frame. The max keeps a long frame from tipping it over to
        // the other side.
        thing.rotation.x =
            std::remainder(thing.rotation.x, 360.f) * std::max(1 - 9 * (1 - falls) * delta, 0.f);
        const float limit = kFastest * kFastest * _scale * _scale;
        // Squares are compared, which spares the root. A thing ended here, like one that shrinks,
        // never reaches Arrive, so arrived may be called fewer times than things were thrown.
        if (const float speed = glm::dot(thing.velocity, thing.velocity); speed > limit) {
            Log::Info(Format("Xp token killed by terminal velocity {0}/{1}", speed, limit));
            return End(thing);
        }
        const float wait = _flight.lies * (0.85f + 0.3f * chance);
        const bool isDue = SinceThen(thing) >= (_isLast ? std::min(wait, kLastWaits) : wait);
        if (!atOnce && !_orders->leaveNow && !(isDue && _orders->mayLeave)) return;
        const bool isTwin = thing.custom.x != 0;
        Enter(thing, _flight.doubled && !isTwin ? Swells : Flies);
        if (atOnce) Steer(thing, atOnce);
    }

    void Swell(Particle& thing, bool atOnce) {
        const float age = SinceThen(thing) / kSwellSeconds;
        thing.position = glm::vec3(thing.custom);
        thing.size = _flight.size * glm::mix(1.f, kSwelling, std::min(age, 1.f));
        if (age < 1 && !atOnce) return;
        const glm::vec3 place = thing.position;
        End(thing);
        for (Particle& twin : _things.Emit(2)) {
            twin.position = place;
            twin.velocity *= 0.7f;
            // Marks the twin so that Lie sends it flying; without the mark twins would double
            // without end.
            twin.custom.x = 1;
            if (atOnce) Steer(twin, atOnce);
        }
        _flight.doubled();
    }

    void Fly(Particle& thing, bool atOnce) {
        const float age = atOnce ? 1 : std::min(SinceThen(thing) / _flight.seconds, 1.f);
        if (age == 1) {
            End(thing);
            Arrive();
            return;
        }
        // A camera is certain from here on: without one atOnce is set, and the thing has arrived
        // above.
        const float chance = Chance(thing), turn = chance * 44;
        const glm::vec3 from(thing.custom), to = _stage.PointOf(_flight.to);
        const glm::vec3 eye = _stage.Camera()->Host().Position();
        const glm::vec3 aside =
            _flight.scatter * glm::vec3(std::cos(turn), std::sin(turn * 1.7f), std::sin(turn));
        thing.position = _flight.path.At(age, from, _flight.apex.value_or((from + to) / 2.f) + aside, to);
        thing.rotation.y += (300 + 200 * chance) * _stage.Delta();
        // Shrinks in step with the distance to the eye, so it looks equally large all the way and
        // endSize alone changes that: going from 80 to 20 units away gives 0.25.
        const float nearer = glm::distance(thing.position, eye) / std::max(glm::distance(from, eye), 1e-3f);
        thing.size = _flight.size * glm::mix(1.f, _flight.endSize, age) * nearer;
    }

    void End(Particle& thing) {
        thing.remainingLifetime = thing.size = 0;
        ++_ended;
    }
    void Arrive() {
        Effects::Ping(_flight.to);
        if (_flight.arrived) _flight.arrived();
    }

    static constexpr FlightOrders kNoOrders{};
    const Effects& _stage;
    Flight& _flight;
    Particles& _things;
    const FlightOrders* _orders;
    const int _skips;
    const float _scale;
    float _since = 0;
    int _thrown = 0, _ended = 0, _shrinking = 0;
    bool _isLast = false;
};

}  // namespace

glm::vec3 FlightPath::At(float age, glm::vec3 from, glm::vec3 apex, glm::vec3 to) const {
    const bool rising = age <= 0.5f;
    const float half = rising ? age * 2 : 2 - age * 2;
    const float t = std::pow(half, time(half));
    const glm::vec3 end = rising ? from : to, away = end - apex;
    const glm::vec3 right = Normal(glm::cross(glm::vec3(0, 1, 0), away), {1, 0, 0});
    const glm::vec3 upward = Normal(glm::cross(away, right), {0, 1, 0});
    return end - away * forward(t) + (right * sideways(t) + upward * up(t)) * (rising ? 1.f : -1.f);
}

Engine::Camera* Effects::Camera() const { return root ? view.Get() : Engine::Camera::Main(Scope()); }

Node& Effects::Root() const {
    if (root) return *root;
    const auto* stage = Scope().GetOrAdd<SceneRenderer>().OnScreen();
    return stage && stage->root->Layer() ? *stage->root : *_scene;
}

// Never below 1: at 166 units it gives 2, at 40 or without a camera 1.
float Effects::ScaleAt(glm::vec3 place) const {
    constexpr float kNear = 83;
    const auto* camera = Camera();
    return camera ? std::max(glm::distance(camera->Host().Position(), place) / kNear, 1.f) : 1;
}

float Effects::Delta() const { return unscaledTime ? Loop().clock.realDelta : Loop().clock.delta; }

glm::vec2 Effects::ViewportOf(const FlightTarget& target) const {
    if (target.place) return ViewportOf(*target.place);
    return target.element ? target.element->WorldArea().Center() / Ui::In(Scope()).ScreenSize()
                          : target.viewport;
}

glm::vec2 Effects::ViewportOf(glm::vec3 point) const {
    const auto* camera = Camera();
    return camera ? glm::vec2(camera->WorldToViewport(point)) : glm::vec2(0.5f);
}

glm::vec3 Effects::PointOf(const FlightTarget& target, float depth) const {
    if (target.place) return *target.place;
    const auto* camera = Camera();
    return camera ? camera->ViewportToWorld({ViewportOf(target), depth}) : glm::vec3(0);
}

void Effects::Ping(const FlightTarget& target) {
    if (!target.element) return;
    Node& node = target.element->Host();
    // Arrivals may come faster than 0.15 s; the tween still running is dropped, so the node starts
    // again from 1.25 and still ends at 1.
    KillTweensOf(&node);
    node.SetLocalScale(glm::vec3(1.25f));
    Scale(node, glm::vec3(1), 0.15f).SetUnscaled();
}

void Effects::PlaySfx(std::string_view sfx) const { _sound->PlaySfx(sfx); }

Task<> Effects::Wait(float seconds) {
    return Play(seconds, [](float) {});
}

// The step for 1 comes last in any case, also after a skip or noMore, so callers can put their
// final state there. With 0 seconds the loop is not entered and nothing is divided by zero.
Task<> Effects::Play(float seconds, std::function<void(float)> step,
                     std::shared_ptr<const FlightOrders> orders) {
    const int skips = _skips;
    for (float since = 0; since < seconds && skips == _skips; since += Delta()) {
        if (orders && orders->noMore) break;
        step(since / seconds);
        co_await NextFrame();
    }
    step(1);
}

Canvas& Effects::Front() {
    if (!_front) {
        _front = _scene->AddChild("effects").Add<Canvas>();
        _front->SetOrder(850);
        _front->SetTouchable(false);
    }
    return *_front;
}

Particles& Effects::AddParticles(std::shared_ptr<Mesh> mesh, std::shared_ptr<Material> material) {
    auto& particles = Root().Create<Particles>();
    // At the origin, so that a shape's position counts as a world position; Burst moves the node
    // itself instead.
    particles.Host().SetPosition(glm::vec3(0));
    particles.playOnEnable = false;
    particles.inWorldSpace = true;
    particles.unscaledTime = unscaledTime;
    auto& renderer = particles.Host().Add<ParticleRenderer>();
    renderer.mesh = std::move(mesh);
    if (material) renderer.SetMaterial(std::move(material));
    return particles;
}

// Taken by value: the flight stays in the coroutine's frame, where the Flock refers to it across
// frames.
Task<> Effects::Fly(Flight flight) {
    constexpr int kMost = 1000;  // nobody can tell more from each other
    if (flight.count < 1) co_return;
    flight.count = std::min(flight.count, kMost);
    static const auto kLit = Material::Lit(kWhite);
    Ref<Particles> things = AddParticles(flight.mesh, flight.material ? flight.material : kLit);
    const float scale = ScaleAt(flight.from);
    flight.size *= scale;
    flight.speed *= scale;
    things->maxParticles = std::min(flight.count * (flight.doubled ? 3 : 1), kMost);
    things->shape = {.radius = 0.5f, .angle = 32, .position = flight.from, .rotation = {-90, 0, 0}};
    things->startSpeed = {flight.speed * 0.6f, flight.speed};
    things->startSize = flight.size;
    things->startLifetime = 1000;  // they go when they have arrived
    things->gravity = flight.speed > 0 ? 4 * scale : 0;
    // Raised by half the size, so things rest on the ground with their underside; size must be
    // scaled before this and before the Flock.
    things->ground = {true, flight.ground + flight.size * 0.5f, 0.45f, 0.3f};
    Flock flock(*this, flight, *things);
    while (things && flock.Step()) co_await NextFrame();
    if (things) things->Host().Destroy();
}

Task<> Effects::Burst(glm::vec3 at, Spray spray, glm::vec3 direction) {
    static const auto kPiece = std::make_shared<Mesh>(Shapes::Quad({1, 0.6f}));
    Ref<Particles> pieces = AddParticles(kPiece);
    pieces->Host().SetPosition(at);
    // The hint for up is z, as y would leave no direction for a burst that goes straight up.
    pieces->Host().LookAt(at + direction, {0, 0, 1});
    const float scale = ScaleAt(at);
    spray.speed *= scale;
    spray.size *= scale;
    spray.gravity *= scale;
    pieces->maxParticles = spray.count;
    pieces->shape = {.radius = 0.4f, .angle = spray.angle};
    pieces->startSpeed = {spray.speed * 0.4f, spray.speed};
    pieces->startSize = {spray.size * 0.6f, spray.size};
    pieces->startLifetime = {spray.seconds * 0.6f, spray.seconds};
    pieces->gravity = spray.gravity;
    pieces->sizeOverLife = Curve({{0, 1}, {0.75f, 1}, {1, 0}});
    size_t next = 0;
    for (Particle& piece : pieces->Emit(spray.count)) {
        // Colours go round in turn; spray.colors must hold at least one, or the remainder has no
        // divisor.
        piece.color = spray.colors[next++ % spray.colors.size()];
        piece.rotation = glm::vec3(3600, 2700, 0) * Chance(piece);
    }
    for (const int skips = _skips; pieces && pieces->IsAlive() && skips == _skips; co_await NextFrame())
        for (Particle& piece : pieces->Live()) {
            piece.velocity *= std::max(1 - 1.6f * Delta(), 0.f);
            piece.rotation += glm::vec3(400, 260, 0) * (0.5f + Chance(piece)) * Delta();
        }
    if (pieces) pieces->Host().Destroy();
}

Task<> Effects::Glow(glm::vec3 at, Color color, float size, float seconds) {
    static const auto kShell = std::make_shared<Mesh>(Shapes::Sphere(1, 24));
    // Soft at the rim. Not additive: on a bright map that shows nothing.
    static const auto kLight = std::make_shared<Shader>(R"(
        uniform vec4 _Eye;
        vec4 Surface(vec4 color) {
            float facing = max(dot(vNormal, normalize(_Eye.xyz - vPosition)), 0.0);
            return vec4(color.rgb, color.a * facing * facing);
        })");
    Ref<MeshRenderer> shell = Root().Create<MeshRenderer>();
    shell->mesh = kShell;
    shell->castsShadow = shell->solid = false;
    const auto light = std::make_shared<Material>(kLight);
    light->blend = Material::Blend::Transparent;
    shell->SetMaterial(light);
    shell->Host().SetPosition(at);
    size *= ScaleAt(at);
    // Grows fast, then slower, while it fades: at t 0.5 it has 0.75 of its size and an opacity
    // factor of 0.45. The shell is tested because its node may be destroyed before the time is up.
    const auto swell = [this, shell, light, color, size](float t) {
        if (!shell) return;
        shell->Host().SetLocalScale(glm::vec3(size * (1 - (1 - t) * (1 - t))));
        light->Set("_Color", color * Color(1, 1, 1, 0.9f * (1 - t)));
        if (Camera()) light->Set("_Eye", glm::vec4(Camera()->Host().Position(), 1));
    };
    co_await Play(seconds, swell);
    if (shell) shell->Host().Destroy();
}

}  // namespace Orvex
