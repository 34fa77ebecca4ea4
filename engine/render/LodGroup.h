#pragma once

#include "engine/core/Node.h"

namespace Engine {

// Shows one of several versions of a thing, by how much of the main camera's picture its height takes up.
class LodGroup : public Component {
public:
    struct Level {
        Ref<Node> node;
        float height;  // the smallest part of the picture's height for which it is shown
    };
    std::vector<Level> levels;  // the finest first; smaller than the last says, nothing is shown
    float size = 1;             // the thing's height, in its node's units

    static constexpr int kAutomatic = -1;
    void ForceLod(int level);  // until told otherwise
    int Shown() const { return _shown; }

    void OnLateUpdate() override;

private:
    int Fitting() const;
    int _forced = kAutomatic, _shown = -2;
};

}  // namespace Engine
