#pragma once

#include "engine/render/MeshRenderer.h"

namespace Engine {

// Where the joints of a figure stand, against the place for which its meshes were made. Joint 0 stays.
struct Pose {
    static constexpr int kJoints = 16;

    Pose() {
        for (int joint = 0; joint < kJoints; ++joint) Set(joint, glm::mat4(1));
    }
    void Set(int joint, const glm::mat4& matrix) {
        const glm::mat4 turned = glm::transpose(matrix);
        for (int row = 0; row < 3; ++row) rows[joint * 3 + row] = turned[row];
    }
    glm::vec4 rows[kJoints * 3];

    static constexpr const char* kSource = R"(
layout(std140) uniform Pose { vec4 joints[48]; };
layout(location = 7) in vec4 bond;
void Bend(inout vec4 position, inout vec3 normal) {
    int a = int(bond.x) * 3, b = int(bond.y) * 3;
    if (a + b == 0) return;
    float share = bond.z / 255.0;
    vec4 x = mix(joints[a], joints[b], share), y = mix(joints[a + 1], joints[b + 1], share),
         z = mix(joints[a + 2], joints[b + 2], share);
    position = vec4(dot(x, position), dot(y, position), dot(z, position), 1.0);
    normal = vec3(dot(x.xyz, normal), dot(y.xyz, normal), dot(z.xyz, normal));
}
)";
};

// Bends its mesh with the joints that hold its vertices (see Mesh::bonds). The parts of a figure share a
// pose.
class PosedRenderer : public MeshRenderer {
public:
    std::shared_ptr<const Pose> pose;
    // Blend-shape weights, 0 to 100. Who sets the pose makes of them what the mesh's joints can do.
    std::vector<float> weights;
    Bounds reach{glm::vec3(-4, -1, -4), glm::vec3(4, 10, 4)};  // no pose leaves it

    const Bounds& WorldBounds() const override {
        return _around = mesh ? reach.Transformed(Place()) : Bounds();
    }

protected:
    const Pose* Stance() const override { return pose.get(); }

private:
    mutable Bounds _around;
};

}  // namespace Engine
