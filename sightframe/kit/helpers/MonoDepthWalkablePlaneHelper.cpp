/*
 * Builds two meshes from a session's depth: a checkered floor of walkable voxels and a cloud of
 * small boxes. Show runs with the hub's frame event, starts a new floor when the plane object
 * changes and appends the voxels set in the last frame. The cloud is captured once and kept until
 * it is toggled off.
 */
#include "sightframe/kit/helpers/MonoDepthWalkablePlaneHelper.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/core/Node.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Shapes.h"

namespace Sightframe {

static MeshRenderer& AddShape(Node& host, const char* name) {
    Node& node = host.AddChild(name);
    node.SetLayer(host.Layer());
    auto& shape = node.Add<MeshRenderer>();
    shape.castsShadow = false;
    shape.SetMaterial(Material::Flat());
    return shape;
}

void MonoDepthWalkablePlaneHelper::OnStart() {
    _plane = AddShape(Host(), "WalkablePlane");
    _plane->Host().SetActive(_drawWalkablePlane);
    _points = AddShape(Host(), "PointCloud");
    _hub->DidUpdateFrame.Add(*this,
                             [this](IARSession& session, const Frame& frame) { Show(session, *frame); });
}

void MonoDepthWalkablePlaneHelper::Show(const IARSession& session, const ARFrame& frame) {
    const auto& plane = frame.MonoDepthWalkablePlane;
    if (!plane || !_plane) return;
    // The settings are read and the mesh emptied only for a different plane object; otherwise the
    // squares already laid stay and new ones add to them.
    if (std::exchange(_shown, plane.get()) != plane.get()) {
        const auto& settings = session.Configuration()->DepthWalkablePlaneSettings;
        _width = settings.VoxelBufferWidth;
        _voxelSize = settings.VoxelSize;
        _plane->mesh = std::make_shared<Mesh>();
    }
    if (plane->VoxelAnchorFound()) _plane->Host().SetPosition(plane->VoxelAnchor());
    for (const int index : plane->VoxelIndicesSetLastFrame) SetPixel(index);
    if (!plane->VoxelIndicesSetLastFrame.empty()) _plane->mesh->Changed();
    if (_drawPointCloud && !_points->mesh && frame.MonoDepthFeaturePoints)
        CapturePoints(*frame.MonoDepthFeaturePoints);
}

// With _width 4 and _voxelSize 0.1, index 6 is x 2, y 1; less half the width that is (0, -1), so
// the square spans x 0 to 0.1 and z -0.1 to 0, and is grey because 2 ^ 1 is odd.
void MonoDepthWalkablePlaneHelper::SetPixel(int index) {
    const int x = index % _width, y = index / _width;
    Mesh& mesh = *_plane->mesh;
    const auto first = uint32_t(mesh.vertices.size());
    for (const glm::ivec2 corner : {glm::ivec2(0, 0), {0, 1}, {1, 1}, {1, 0}}) {
        const glm::vec2 at = glm::vec2(glm::ivec2(x, y) - _width / 2 + corner) * _voxelSize;
        mesh.vertices.emplace_back(at.x, 0, at.y);
        mesh.colors.push_back((x ^ y) & 1 ? Rgb(0x808080) : kWhite);
    }
    for (const uint32_t corner : {0, 1, 2, 0, 2, 3}) mesh.triangles.push_back(first + corner);
}

void MonoDepthWalkablePlaneHelper::CapturePoints(const ARPointCloud& cloud) {
    const Mesh marker = Shapes::Box(glm::vec3(pointObjectScale));
    const auto step = size_t(std::max(pointCloudDrawSkipCount, 1));
    auto mesh = std::make_shared<Mesh>();
    // Of 20 points with step 6 it marks 0, 6 and 12; what is left is less than a full step. A step
    // of 0 would never end, hence the max above.
    for (size_t i = 0; i + step <= cloud.points.size(); i += step)
        mesh->Add(marker, glm::translate(glm::mat4(1), cloud.points[i]));
    mesh->Paint(kWhite);
    _points->mesh = std::move(mesh);
}

void MonoDepthWalkablePlaneHelper::ToggleDrawPointCloud() {
    _drawPointCloud = !_drawPointCloud;
    if (!_drawPointCloud && _points) _points->mesh = nullptr;
}
void MonoDepthWalkablePlaneHelper::ToggleDrawWalkablePlane() {
    _drawWalkablePlane = !_drawWalkablePlane;
    if (_plane) _plane->Host().SetActive(_drawWalkablePlane);
}

}  // namespace Sightframe
