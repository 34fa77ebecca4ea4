#pragma once

#include "platform/plugin/Bindings.h"

namespace Corvane::Platform::Mimeo {

// The points around which the plugin reports map objects.
class MapViewManager {
public:
    static constexpr int32_t MainViewId = 0;
    static constexpr int32_t InvalidViewId = -1;

    explicit MapViewManager(const Bindings& bindings) : _bindings(bindings) {}

    // InvalidViewId when the plugin takes no further view.
    int32_t AddView(const ViewPoint& view) const {
        int32_t id = InvalidViewId;
        const ApiError result = _bindings.Call(&N2NativeBindings::N2MapAddView, &id, &view);
        return result == ApiError::Success ? id : InvalidViewId;
    }
    // The main view needs no adding.
    void SetView(int32_t id, const ViewPoint& view) const {
        if (id != InvalidViewId) _bindings.Call(&N2NativeBindings::N2MapSetView, id, &view);
    }

private:
    const Bindings& _bindings;
};

}  // namespace Corvane::Platform::Mimeo
