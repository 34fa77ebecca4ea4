#pragma once

#include <map>

#include "engine/core/Node.h"
#include "maps/MapTile.h"

namespace Engine {
class TextRenderer;
}

namespace Orvex {

class CameraOrbitController;
class Map;
class TileManager;

// The names of places. From high above they stand over the world, each once however many tiles bring it; on
// the strategy map they lie flat on their tile.
class MapLabels : public Component {
public:
    void OnCreate() override;
    void OnLateUpdate() override;

private:
    static constexpr int kFinestLabels = 15;

    struct Name {
        Ref<TextRenderer> text;
        std::vector<Ref<Node>> tiles;
    };
    void OnTile(const Corvane::Platform::Maps::MapTilePtr& tile, Node& node);
    Ref<TextRenderer> Write(const Corvane::Platform::Maps::LabelFeature& label, Node& parent) const;
    bool LiesFlat() const;

    Inject<TileManager> _tiles;
    Inject<Map> _map;
    Inject<CameraOrbitController> _camera;
    std::map<std::string, Name> _standing;
    std::vector<Ref<TextRenderer>> _flat;
};

}  // namespace Orvex
