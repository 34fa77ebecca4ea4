/*
 * Builds a floor and a camera place in scene units, from sizes in metres.
 */
#include "ar/dice/MonoDepthEditorProxy.h"

#include "engine/core/Euler.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Shapes.h"

namespace Orvex {

void MonoDepthEditorProxy::OnCreate() {
    constexpr float kEyes = 1.5f, kAway = 1.8f, kFloor = 4, kThickness = 0.01f;  // metres
    ArCameraParent = Host().AddChild("ArCameraParent");
    ArCameraParent->SetLocalPosition(glm::vec3(0, kEyes, -kAway) * _worldScale);
    // From 1.5 up and 1.8 back, the middle of the floor lies atan(1.5/1.8), about 39.8 degrees,
    // below the horizon.
    ArCameraParent->SetLocalRotation(FromEuler({40, 0, 0}));
    auto& floor = Host().AddChild("Floor").Add<MeshRenderer>();
    floor.mesh = std::make_shared<Mesh>(Shapes::Cylinder(kFloor * _worldScale, kThickness * _worldScale, 48));
    floor.SetMaterial(Material::Lit(Rgb(0xB7A98C)));
    floor.Host().SetLocalPosition({0, -kThickness * _worldScale, 0});
}

}  // namespace Orvex
