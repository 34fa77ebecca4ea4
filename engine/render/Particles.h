#pragma once

#include <span>

#include "engine/core/Component.h"
#include "engine/data/Curve.h"
#include "engine/render/Color.h"

namespace Engine {

struct Particle {
    glm::vec3 position{0}, velocity{0};
    glm::vec3 rotation{0};  // degrees; z turns first, then x, then y
    float size = 1;
    Color color{1};
    float remainingLifetime = 0, startLifetime = 0;  // seconds; without any left it goes in the next step
    uint32_t randomSeed = 0;
    glm::vec4 custom{0};

    float Age() const { return 1 - remainingLifetime / startLifetime; }  // from 0 to 1
};

// Throws out particles and moves them; a ParticleRenderer on the same node shows them. What lives can be read
// and changed in place.
class Particles : public Component {
public:
    struct Range {
        Range(float value) : from(value), to(value) {}
        Range(float from, float to) : from(from), to(to) {}
        float from, to;
    };
    struct Burst {
        float time = 0;
        int count = 30;
        int cycles = 1;
        float interval = 0.01f;
    };
    enum class Form : uint8_t { Point, Sphere, Cone, Box };
    struct Shape {
        Form form = Form::Cone;
        float radius = 1;
        float angle = 25;  // degrees between a cone's axis and its side
        glm::vec3 size{1};
        glm::vec3 position{0}, rotation{0}, scale{1};
    };
    struct Ground {
        bool enabled = false;
        float height = 0;  // in the world
        float bounce = 0.5f, friction = 0.1f;
    };

    float duration = 5;
    bool loop = true;
    bool playOnEnable = true;
    bool unscaledTime = false;
    bool inWorldSpace = false;  // else positions are the node's own
    int maxParticles = 1000;
    float simulationSpeed = 1;

    float rate = 10;  // a second
    std::vector<Burst> bursts;
    Shape shape;
    Range startLifetime = 5, startSpeed = 5, startSize = 1, startRotation = 0;
    Gradient startColor;  // a random one of these
    float gravity = 0;    // 1 is the earth's
    Ground ground;
    Curve sizeOverLife = Curve::Constant(1);
    float sizeMultiplier = 1;
    Gradient colorOverLife;

    void Play();
    void Stop(bool clear = false);  // no new ones; the others live on unless cleared
    void Clear() { _particles.clear(); }
    // The new ones, to be changed until the next call.
    std::span<Particle> Emit(int count);
    bool IsPlaying() const { return _playing; }
    bool IsAlive() const { return _playing || !_particles.empty(); }

    std::span<Particle> Live() { return _particles; }
    int Count() const { return static_cast<int>(_particles.size()); }
    // As it is drawn now.
    float SizeOf(const Particle& particle) const {
        return particle.size * sizeMultiplier * sizeOverLife.Evaluate(particle.Age());
    }
    Color ColorOf(const Particle& particle) const {
        return particle.color * colorOverLife.Evaluate(particle.Age());
    }

    void Step(float seconds);

    void OnEnable() override { _starting = true; }
    void OnUpdate() override;
    void OnDisable() override { Stop(true); }

private:
    float Random(Range range = {0, 1});
    void Launch(Particle& particle);
    void EmitDue(float from, float to);

    std::vector<Particle> _particles;
    float _time = 0, _due = 0;
    uint32_t _random = 0;
    bool _playing = false, _starting = false;
};

}  // namespace Engine
