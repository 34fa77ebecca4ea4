#pragma once

#include "engine/core/Node.h"
#include "engine/data/Curve.h"
#include "engine/render/Color.h"

namespace Engine {
class Camera;
class Canvas;
class Material;
class Mesh;
class Particles;
class RectTransform;
}  // namespace Engine

namespace Orvex {

class SoundManager;

// Where things fly to: a place of the world, an element of the screen, else a point of it, from 0 to 1 from
// the bottom left.
struct FlightTarget {
    std::optional<glm::vec3> place;
    Ref<RectTransform> element;
    glm::vec2 viewport{0.5f, 0.1f};
};

// Over an apex, straight but for the bends. The second half is the first one mirrored.
struct FlightPath {
    Curve forward = Curve::Linear(0, 0, 1, 1);
    Curve up, sideways;
    Curve time = Curve::Constant(1);  // an exponent
    glm::vec3 At(float age, glm::vec3 from, glm::vec3 apex, glm::vec3 to) const;
};

// What can still be said to things under way.
struct FlightOrders {
    bool mayLeave = true;   // else they lie where they are and wait
    bool leaveNow = false;  // those that would lie for a while, too
    bool noMore = false;    // what isn't thrown yet stays away
};

// Equal things that leave a place of the world and end in a counter of the screen.
struct Flight {
    std::shared_ptr<Mesh> mesh;
    std::shared_ptr<Material> material;
    glm::vec3 from{0};
    int count = 1;
    float apart = 0.06f;  // seconds from one to the next
    // Large amounts come in waves. Beyond so many at once, the oldest shrink away instead of arriving.
    int inWave = 0;  // 0: all in one
    float wavesApart = 0.5f;
    int mostAtOnce = 1000;

    float size = 1, endSize = 0.5f;  // as it looks on the screen
    float speed = 0, lies = 0;       // thrown out that fast, then left to fall and lie for so long
    float ground = 0;                // the height where they lie
    float seconds = 0.8f;            // of the way to the screen
    std::optional<glm::vec3> apex;   // else halfway
    float scatter = 0;               // of the apexes
    FlightPath path;
    FlightTarget to;
    std::shared_ptr<const FlightOrders> orders;
    std::function<void()> arrived = {};  // for each
    // With it each swells before it leaves, and two fly in its place.
    std::function<void()> doubled = {};
};

// Small pieces that are thrown out and left alone.
struct Spray {
    std::vector<Color> colors;  // equal shares
    int count = 60;
    float speed = 18, angle = 35, seconds = 1.4f, size = 0.5f, gravity = 2;
};

// The stage of all effects. They belong to it and not to what they came from: who awaits one always goes on,
// also when that place has left the map, when the player skips and when there is no camera. An effect is a
// free coroutine that takes the stage first.
class Effects : public Service {
public:
    Task<> Fly(Flight flight);
    Task<> Burst(glm::vec3 at, Spray spray, glm::vec3 direction = {0, 1, 0});
    // Swells and fades.
    Task<> Glow(glm::vec3 at, Color color, float size, float seconds);
    // So many seconds, or until the player skips.
    Task<> Wait(float seconds);
    // Calls `step` in every frame with the age, from 0 to 1; at once with 1 when the player skips or the
    // orders say that there is to be no more.
    Task<> Play(float seconds, std::function<void(float)> step,
                std::shared_ptr<const FlightOrders> orders = nullptr);
    // All that is under way is there at once.
    void Skip() { ++_skips; }
    int Skips() const { return _skips; }

    // Where what players win goes, as long as nobody says otherwise.
    FlightTarget bag;

    // For a picture of its own.
    Ref<Node> root;
    Ref<Engine::Camera> view;
    bool unscaledTime = false;

    Engine::Camera* Camera() const;
    float Delta() const;
    // From far away everything is that much larger and faster, so that it looks the same.
    float ScaleAt(glm::vec3 place) const;
    glm::vec3 PointOf(const FlightTarget& target, float depth = 14) const;  // in the world
    // From 0 to 1 from the bottom left.
    glm::vec2 ViewportOf(const FlightTarget& target) const;
    glm::vec2 ViewportOf(glm::vec3 point) const;
    static void Ping(const FlightTarget& target);
    void PlaySfx(std::string_view sfx) const;
    // For what is shown in front of the world. Nothing on it can be touched.
    Canvas& Front();

    // For an effect's own things; whoever adds them removes them.
    Node& Root() const;
    Particles& AddParticles(std::shared_ptr<Mesh> mesh, std::shared_ptr<Material> material = nullptr);

private:
    Inject<Node> _scene;
    Inject<SoundManager> _sound;
    Ref<Canvas> _front;
    int _skips = 0;
};

}  // namespace Orvex
