#pragma once

#include "engine/core/Component.h"
#include "engine/ui/Control.h"
#include "runtime/assets/TieredFactory.h"

namespace Orvex {

// Lies over everything and swallows all touches while somebody blocks the screen.
class FullScreenBlocker : public Component {
public:
    void OnJoin() override;
    void OnCreate() override;
    void OnUpdate() override;

private:
    void OnBlockScreen(const BlockScreenSignal& signal);
    void Refresh(bool gestures);

    Ref<TouchArea> _cover;
    std::vector<Ref<const Owner>> _holders;
};

}  // namespace Orvex
