/*
 * Runs a particle system from launch to death. OnUpdate starts a pending play and calls Step,
 * which ages and moves the living first and then has EmitDue work out what the passed time has
 * earned; Emit makes room and Launch draws each newcomer's values. Chance comes from one number,
 * _random, that each draw advances, so the order of draws decides the outcome.
 */
#include "engine/render/Particles.h"

#include <glm/gtc/constants.hpp>

#include "engine/core/Node.h"

namespace Engine {

float Particles::Random(Range range) {
    _random = _random * 1664525u + 1013904223u;
    // The upper 24 bits are used, as many as a float holds exactly, so the share stays below 1.
    return range.from + (range.to - range.from) * static_cast<float>(_random >> 8) / float(1 << 24);
}

void Particles::Play() {
    _starting = false;
    if (std::exchange(_playing, true)) return;
    _time = _due = 0;
}

void Particles::Stop(bool clear) {
    // A pending start is dropped too, or the next update would play after all.
    _playing = _starting = false;
    if (clear) Clear();
}

void Particles::Launch(Particle& particle) {
    auto randomDirection = [this] {
        float z = Random({-1, 1}), around = Random({0, glm::two_pi<float>()}), flat = std::sqrt(1 - z * z);
        return glm::vec3(flat * std::cos(around), flat * std::sin(around), z);
    };
    glm::vec3 place(0), direction(0, 0, 1);
    switch (shape.form) {
        case Form::Point:
            break;
        case Form::Sphere:
            direction = randomDirection();
            // The cube root spreads the places evenly through the ball; without it they would
            // crowd at the centre. The cone's square root does the same for its disc.
            place = direction * shape.radius * std::cbrt(Random());
            break;
        case Form::Cone: {
            float around = Random({0, glm::two_pi<float>()}), out = std::sqrt(Random());
            glm::vec3 side(std::cos(around), std::sin(around), 0);
            // The tilt grows towards the rim: with angle 30, a particle half way out leans 15
            // degrees.
            float tilt = glm::radians(shape.angle) * out;
            place = side * shape.radius * out;
            direction = side * std::sin(tilt) + glm::vec3(0, 0, std::cos(tilt));
            break;
        }
        case Form::Box:
            place =
                shape.size * glm::vec3(Random({-0.5f, 0.5f}), Random({-0.5f, 0.5f}), Random({-0.5f, 0.5f}));
            break;
    }
    glm::quat turn(glm::radians(shape.rotation));
    place = shape.position + turn * (place * shape.scale);
    direction = turn * direction;
    // Turned into world values at launch, so the node's later moves do not carry the particle
    // along.
    if (inWorldSpace) {
        place = Host().ToWorld(place);
        direction = Host().Rotation() * direction;
    }
    particle.position = place;
    particle.velocity = direction * Random(startSpeed);
    particle.rotation = {0, 0, Random(startRotation)};
    particle.size = Random(startSize);
    particle.color = startColor.Evaluate(Random());
    particle.startLifetime = particle.remainingLifetime = std::max(Random(startLifetime), 1e-3f);
    Random();
    particle.randomSeed = _random;
}

std::span<Particle> Particles::Emit(int count) {
    // Zero means not yet seeded. Each system takes its seed from a running count, so that two
    // alike do not launch alike.
    if (_random == 0) {
        static uint32_t systems = 0;
        _random = ++systems * 2654435761u;
    }
    size_t first = _particles.size();
    _particles.reserve(maxParticles);
    // With maxParticles 100 and 95 alive, a call for 10 adds 5.
    _particles.resize(first + std::clamp(count, 0, std::max(0, maxParticles - Count())));
    auto added = std::span(_particles).subspan(first);
    for (Particle& particle : added) Launch(particle);
    return added;
}

void Particles::EmitDue(float from, float to) {
    // The start is included and the end is not, so a burst on the border of two steps goes off
    // once.
    for (const Burst& burst : bursts)
        for (int cycle = 0; cycle < burst.cycles; ++cycle)
            if (float at = burst.time + static_cast<float>(cycle) * burst.interval; at >= from && at < to)
                Emit(burst.count);
    // The fraction is carried over: at rate 20, steps of 0.03 seconds earn 0.6, then 1.2, which
    // emits 1 and leaves 0.2.
    _due += (to - from) * rate;
    if (_due >= 1) Emit(static_cast<int>(_due));
    _due -= std::floor(_due);
}

void Particles::Step(float seconds) {
    // Gravity and ground are the world's, positions may be the node's.
    glm::quat toOwn = inWorldSpace ? glm::quat(1, 0, 0, 0) : glm::inverse(Host().Rotation());
    glm::vec3 fall = toOwn * glm::vec3(0, -9.81f * gravity * seconds, 0);
    glm::vec3 up = toOwn * glm::vec3(0, 1, 0);
    size_t kept = 0;
    for (Particle& particle : _particles) {
        particle.remainingLifetime -= seconds;
        if (particle.remainingLifetime <= 0) continue;
        particle.velocity += fall;
        particle.position += particle.velocity * seconds;
        if (ground.enabled) {
            float height = (inWorldSpace ? particle.position : Host().ToWorld(particle.position)).y;
            float speed = glm::dot(particle.velocity, up);
            // Only what is falling bounces: speed -4 with bounce 0.5 becomes 2 upward, and
            // friction 0.2 leaves 0.8 of the motion along the ground.
            if (height < ground.height && speed < 0) {
                particle.position += up * (ground.height - height);
                glm::vec3 along = particle.velocity - up * speed;
                particle.velocity = along * (1 - ground.friction) - up * speed * ground.bounce;
            }
        }
        _particles[kept++] = particle;
    }
    _particles.resize(kept);

    // The step is cut where the duration ends: at 0.9 of 1 second, a step of 0.3 emits for 0.1
    // and, when looping, for 0.2 from the start again. The minimum of 0.001 lets the loop move on
    // even when the duration is zero.
    while (_playing && seconds > 0) {
        float part = std::min(seconds, std::max(duration, 1e-3f) - _time);
        EmitDue(_time, _time + part);
        _time += part;
        seconds -= part;
        if (_time < duration) break;
        _time = 0;
        _playing = loop;
    }
}

void Particles::OnUpdate() {
    if (std::exchange(_starting, false) && playOnEnable) Play();
    if (IsAlive()) Step((unscaledTime ? Loop().clock.realDelta : Loop().clock.delta) * simulationSpeed);
}

}  // namespace Engine
