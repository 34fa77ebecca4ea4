/*
 * Renders a slowly turning building model into a texture that the picture then displays.
 * LoadBuilding picks the mesh and sets up a fresh Studio, a small scene with its own light and
 * camera. OnLateUpdate turns the model and draws that scene on every frame, and does nothing until
 * a building has been loaded.
 */
#include "settlement/build/BuildingPreviewer.h"

#include "engine/core/Euler.h"
#include "engine/core/FrameLoop.h"
#include "engine/render/Camera.h"
#include "engine/render/GpuHandle.h"
#include "engine/render/Light.h"
#include "engine/render/SceneRenderer.h"
#include "engine/render/Texture.h"
#include "services/player/IPlayer.h"
#include "settlement/BuildingCardSuggestionList.h"
#include "settlement/scene/BoardKit.h"

namespace Orvex {

// A scene of its own, so that nothing of it shows in the game's.
struct BuildingPreviewer::Studio {
    // Declared first because root is made from it; members are destroyed in reverse order, so the
    // scope also outlives the nodes.
    Container scope;
    Own<Node> root = Node::MakeRoot(scope, "preview");
    Node& building = root->AddChild("building");
    Camera& camera = root->Create<Camera>();
    std::shared_ptr<Texture> canvas;

    explicit Studio(FrameLoop& loop) : scope(loop) {
        root->Create<Light>().Host().SetLocalRotation(FromEuler({48, 40, 0}));
        camera.fieldOfView = 26;
        camera.fixedAspect = 1;
        camera.clear = Camera::Clear::Color;
        camera.background = kClear;
    }

    void Frame(const Bounds& bounds) {
        // Aims slightly below half height and backs off by 2.7 times the longest side. A model of
        // 4 x 6 x 4 is viewed from 16.2 units away, aimed at height 2.88.
        const glm::vec3 size = bounds.Size(), middle(0, size.y * 0.48f, 0);
        const float far = std::max({size.x, size.y, size.z}) * 2.7f;
        camera.Host().SetLocalPosition(middle + far * glm::normalize(glm::vec3(0, 0.45f, -1)));
        camera.Host().LookAt(middle);
    }
};

BuildingPreviewer::BuildingPreviewer() = default;
BuildingPreviewer::~BuildingPreviewer() = default;

void BuildingPreviewer::LoadBuilding(const std::string& buildingId, int level) {
    constexpr float kFirstYaw = 30;
    const auto look = _looks->contains(buildingId) ? _looks->find(buildingId) : _looks->find("house");
    const std::string name = look == _looks->end() ? "house" : look->second.SettlementTemplate;
    const bool isTownHall = buildingId == BuildingCardSuggestionList::TOWNCENTER_BUILDING_ID;
    // The key joins name and level, such as "house2", so each level has a model of its own.
    const auto mesh = _kit->Model((isTownHall ? "townHall" : name) + std::to_string(level), [&] {
        return isTownHall ? BoardModels::TownHall(level) : BoardModels::Building(name, level);
    });
    _studio = std::make_unique<Studio>(Loop());
    _kit->Show(_studio->building, mesh, _player->PlayerFaction());
    _studio->Frame(mesh->GetBounds());
    _yaw = kFirstYaw;
}

void BuildingPreviewer::OnLateUpdate() {
    constexpr float kDegreesPerSecond = -7;
    if (!_studio) return;
    _yaw += kDegreesPerSecond * float(Loop().clock.delta);
    _studio->building.SetLocalRotation(FromEuler({0, _yaw, 0}));
    if (!GpuHandle::HasContext()) return;
    // Made on the first frame with a graphics context, once per Studio; a newly loaded building
    // therefore gets a new texture.
    if (!_studio->canvas) {
        _studio->canvas = Texture::CreateTarget({640, 640}, 4);
        SetTexture(_studio->canvas);
    }
    _studio->scope.GetOrAdd<SceneRenderer>().Draw(_studio->camera, *_studio->canvas);
}

}  // namespace Orvex
