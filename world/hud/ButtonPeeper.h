#pragma once

#include "engine/ui/Widgets.h"

namespace Orvex {

// Lets a button of the map show through what covers it, as long as the signal says: for 0 seconds ends it.
// Nobody can press it then.
template <class Signal>
class ButtonPeeper : public Component {
public:
    void OnCreate() override { On(&ButtonPeeper::OnPeep); }
    void OnDisable() override { End(); }
    bool IsPeeping() const { return bool(_canvas); }

private:
    void OnPeep(const Signal& signal) {
        if (signal.PeepDuration <= 0) return End();
        if (!_canvas) {
            _group = Host().GetOrAdd<CanvasGroup>();
            _group->SetIgnoresParents(true);
            _group->SetInteractable(false);
            _canvas = Host().Add<Canvas>();
            _canvas->SetOrder(signal.SortingOrder);
        }
        _end.Kill();
        _end = DelayedCall(*this, signal.PeepDuration, [this] { End(); });
    }
    void End() {
        _end.Kill();
        if (!_canvas) return;
        _group->SetIgnoresParents(false);
        _group->SetInteractable(true);
        _canvas->Remove();
        _canvas = nullptr;
    }

    Ref<CanvasGroup> _group;
    Ref<Canvas> _canvas;
    Tween _end;
};

}  // namespace Orvex
