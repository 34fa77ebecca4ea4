#pragma once

#include "engine/render/LodGroup.h"

namespace Orvex {

// Beside a LodGroup: keeps it at one level, also after it was switched off.
class ForceLODHelper : public Component {
public:
    void Force(int level) { Apply(_forceLODIndex = level); }
    void Unforce() { Force(LodGroup::kAutomatic); }

    void OnEnable() override { Apply(_forceLODIndex); }

private:
    void Apply(int level) {
        if (auto* group = Host().Get<LodGroup>()) group->ForceLod(level);
    }
    int _forceLODIndex = LodGroup::kAutomatic;
};

}  // namespace Orvex
