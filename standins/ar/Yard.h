#pragma once

#include <glm/mat4x4.hpp>
#include <memory>
#include <vector>

#include "engine/render/Bounds.h"

namespace Engine {
struct Image;
}

namespace Orvex::StandIns {

// A made-up place around a phone, in metres: a yard in the morning sun. Whatever the phone would see, measure
// or touch is one question to it: what does this ray meet?
class Yard {
public:
    Yard();

    // A solid of which the yard is made.
    struct Thing {
        enum Form : uint8_t { Box, Ball, Tube };
        enum Skin : uint8_t { Plain, Paving, Plaster, Bricks, Planks, Leaves, Glass, Stripes, Print };
        Form form;
        Skin skin;
        glm::vec3 center, half;
        glm::vec3 color;
        glm::vec2 turn{1, 0};  // cosine and sine, about the vertical
        float reach = 0;       // from its center, all of it
        std::shared_ptr<const Engine::Image> print{};
    };

    struct Hit {
        float distance;
        glm::vec3 normal;
        const Thing* thing;
        explicit operator bool() const { return thing; }
    };
    Hit Cast(const Engine::Ray& ray, float within = 60) const;

    // How the camera takes a picture: looks along the third column of its pose.
    struct Lens {
        glm::mat4 pose{1};
        float tall = 0.65f;  // the tangent of half its upright angle
        // From 0 to 1, from the top left.
        Engine::Ray RayAt(glm::vec2 point, float aspect) const;
    };
    // One over the distance for each point, the top row first.
    std::vector<float> Disparity(const Lens& lens, glm::ivec2 size) const;

    // A board on two posts that shows a picture to those who look along z. Before the first photo is taken.
    void PutUp(Engine::Image print, const glm::vec3& center, float width);

    // For those who make pictures of it.
    const std::vector<Thing>& Things() const { return _things; }
    // The colour of a surface there, before any light, and the light that falls on it.
    glm::vec3 Paint(const Thing& thing, const glm::vec3& point, const glm::vec3& normal) const;
    glm::vec3 Light(const glm::vec3& point, const glm::vec3& normal) const;
    glm::vec3 Sky(const glm::vec3& way) const;

private:
    float Openness(const glm::vec3& point, const glm::vec3& normal) const;
    // Things that stand together, so that a ray passes most of them at once.
    struct Group {
        Engine::Bounds bounds;
        int first, end;  // of the things
        int next;        // the group to go on with when this one is missed
    };
    void Sort();
    void Sort(int first, int end);
    // Calls it for each thing in the groups that `meets` accepts.
    template <class Meets, class See>
    void Visit(Meets meets, See see) const;

    std::vector<Thing> _things;
    std::vector<Group> _groups;
};

}  // namespace Orvex::StandIns
