#pragma once

#include "engine/ui/Canvas.h"

namespace Orvex {

// Drawn before all that has a lower order, such as the darkness around what a lesson is about; as long as it
// lives. Touches go through.
class [[nodiscard]] InFront {
public:
    static constexpr int kOfHighlights = 91;

    explicit InFront(Component& part, int order = kOfHighlights) : _canvas(part.Host().Add<Canvas>()) {
        _canvas->SetOrder(order);
        _canvas->SetTouchable(false);
    }
    InFront(const InFront&) = delete;
    ~InFront() {
        if (_canvas) _canvas->Remove();
    }

private:
    Ref<Canvas> _canvas;
};

}  // namespace Orvex
