/*
 * Writes the place names that map tiles bring. OnTile either lays a text flat on the tile or, in
 * the other modes, adds the tile to the users of one standing sign per name. OnLateUpdate then
 * drops what belongs to vanished tiles, and shows or fades the rest by map mode, camera height and
 * distance from the camera's target.
 */
#include "world/camera/MapLabels.h"

#include "engine/core/Euler.h"
#include "engine/paint/TextRenderer.h"
#include "runtime/data/Layers.h"
#include "runtime/math/Billboard.h"
#include "runtime/math/ConstantScreenSize.h"
#include "world/camera/CameraOrbitController.h"
#include "world/scene/Map.h"
#include "world/scene/TileManager.h"
#include "world/scene/TileMeshes.h"

namespace Orvex {

using Corvane::Platform::Maps::LabelFeature;
using Corvane::Platform::Maps::MapTilePtr;

void MapLabels::OnCreate() {
    _tiles->tileBuilt.Add(*this, &MapLabels::OnTile);
    // Standing signs hang on the map and not on a tile, so they have to be shifted here when the
    // map's offset changes.
    On<RefreshMapOffset>([this](const RefreshMapOffset& signal) {
        for (auto& [name, sign] : _standing) {
            Node& node = sign.text->Host();
            node.SetLocalPosition(node.LocalPosition() + glm::vec3(signal.Diff()));
        }
    });
}

bool MapLabels::LiesFlat() const {
    return _map->Mode() == MapViewMode::StrategyMap || _map->Mode() == MapViewMode::CustomView;
}

Ref<TextRenderer> MapLabels::Write(const LabelFeature& label, Node& parent) const {
    auto& text = parent.AddChild(label.name).Add<TextRenderer>();
    TextStyle style{
        .font = "Quicksand", .size = float(label.priority), .color = kWhite, .bold = true, .isRich = false};
    // The outline grows with the text: size 20 gets 2.4.
    style.outline = style.size * 0.12f;
    style.outlineColor = Rgb(0x4A3B32);
    text.SetText(label.name, style);
    return text;
}

void MapLabels::OnTile(const MapTilePtr& tile, Node& node) {
    if (tile->coord.zoom > kFinestLabels) return;
    for (const LabelFeature& label : tile->All<LabelFeature>()) {
        const glm::vec3 place = glm::vec3(label.positionX, 0, label.positionY) / LabelFeature::kTileSide;
        if (LiesFlat()) {
            const Ref<TextRenderer> text = Write(label, node);
            text->Host().SetLayer(Layers::InvalidPlacementTerrain);
            text->Host().SetLocalPosition(place + glm::vec3(0, 0.005f, 0));
            text->Host().SetLocalRotation(FromEuler({90, 0, 0}));
            // Sizes 1 and 2 both give 0.02, size 4 gives 0.04 / 4 = 0.01.
            text->Host().SetLocalScale(glm::vec3(tile->Size() > 1 ? 0.04f / float(tile->Size()) : 0.02f));
            _flat.push_back(text);
            continue;
        }
        // The first tile with a name creates the entry and its sign; later ones only join the
        // list. Places of the same name therefore share the sign at the first one's position.
        Name& name = _standing[label.name];
        name.tiles.push_back(node);
        if (name.text) continue;
        name.text = Write(label, _map->Host());
        Node& sign = name.text->Host();
        sign.SetLayer(Layers::ui2);
        sign.SetPosition(node.ToWorld(place));
        sign.Add<CameraFacingBillboard>();
        sign.Add<ConstantScreenSize>().ScaleFactor = 12 / kMapScale;
    }
}

void MapLabels::OnLateUpdate() {
    // References to destroyed texts have become null and must go before the loop uses them.
    std::erase(_flat, nullptr);
    for (const auto& text : _flat) text->SetEnabled(LiesFlat());

    constexpr float kFadeStart = 650, kFadeEnd = 850;  // heights of the camera
    const float height = _camera->Host().Position().y;
    // At height 750 this is (750 - 650) / 200 = 0.5. On flat maps it is 0, which hides all
    // standing signs.
    const float shown =
        LiesFlat() ? 0 : std::clamp((height - kFadeStart) / (kFadeEnd - kFadeStart), 0.f, 1.f);
    const float far = 0.59f * _map->MetersToSceneUnits(float(_map->MapAreaRadius()));
    const glm::vec3 middle = _camera->currentTarget ? _camera->currentTarget->Position() : glm::vec3(0);
    for (auto next = _standing.begin(); next != _standing.end();) {
        Name& name = next->second;
        std::erase(name.tiles, nullptr);
        // The sign outlives single tiles and goes with the last. erase already returns the next
        // entry, so the loop must not advance again.
        if (name.tiles.empty()) {
            name.text->Host().Destroy();
            next = _standing.erase(next);
            continue;
        }
        const glm::vec3 away = name.text->Host().Position() - middle;
        // Compares squares, which saves a root for each sign.
        name.text->SetEnabled(shown > 0 && glm::dot(away, away) < far * far);
        if (shown > 0) name.text->SetColor(Color(1, 1, 1, shown));
        ++next;
    }
}

}  // namespace Orvex
