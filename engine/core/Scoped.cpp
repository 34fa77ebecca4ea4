/*
 * Ties an object to its scope and to the frame loop. The constructor links it into the loop's
 * ring; Create runs OnCreate and then adds it to each pass. The destructor clears its entries
 * there.
 */
#include "engine/core/Scoped.h"

#include "engine/core/FrameLoop.h"
#include "engine/core/Log.h"

namespace Engine {

Scoped::Scoped() : _scope(&Container::Construction::Scope()) {
    _place.self = this;
    _place.InsertBefore(Loop()._everybody);
}

Scoped::~Scoped() {
    for (int pass = 0; pass < FrameLoop::kPasses; ++pass) LeavePass(pass);
}

FrameLoop& Scoped::Loop() const { return _scope->Loop(); }

void Scoped::Create() {
    _created = true;
    const Ref<Scoped> self(this);
    Log::Guard("OnCreate", [&] { OnCreate(); });
    // OnCreate may have destroyed this object.
    if (!self) return;
    for (int pass = 0; pass < FrameLoop::kPasses; ++pass) {
        auto& steps = Loop()._steps[pass];
        _steps[pass] = static_cast<int>(steps.size());
        steps.push_back(this);
    }
}

void Scoped::LeavePass(int pass) {
    if (_steps[pass] < 0) return;
    // Nulled, not erased, so that the indices other objects keep in _steps stay right.
    Loop()._steps[pass][_steps[pass]] = nullptr;
    _steps[pass] = -1;
}

// Whoever does not override a step hears of it once and is left out from then on.
void Scoped::OnFixedUpdate() { LeavePass(FrameLoop::kFixed); }
void Scoped::OnUpdate() { LeavePass(FrameLoop::kUpdate); }
void Scoped::OnLateUpdate() { LeavePass(FrameLoop::kLate); }

}  // namespace Engine
