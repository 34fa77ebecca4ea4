/*
 * Takes a component through its life on a node. Join fills its slots, creates it and calls
 * Refresh, which compares the wanted state with the present one and runs the enable or disable
 * hooks. The loop's starting list leads to Start, after which it is stepped. Hooks may destroy the
 * component, so a Ref is checked before members are touched again.
 */
#include "engine/core/Component.h"

#include "engine/core/Log.h"
#include "engine/core/Node.h"

namespace Engine {

SlotBase::SlotBase(Component* component, const char* name, Need need) : _name(name), _need(need) {
    // Appends at the end, so slots keep the order in which they were constructed.
    SlotBase** last = &component->_slots;
    while (*last) last = &(*last)->_next;
    *last = this;
}

SlotBase* Component::FindSlot(std::string_view name) const {
    for (auto* slot = _slots; slot; slot = slot->Next())
        if (slot->Name() == name) return slot;
    return nullptr;
}

Component::~Component() { End(_whileEnabled); }

void Component::Join(Node& host) {
    _host = &host;
    OnJoin();
    if (_slots) {
        // A layout may fill slots first; only needed ones still empty get a new child.
        if (auto* layouts = Scope().Find<LayoutSource>()) layouts->Build(*this);
        for (auto* slot = _slots; slot; slot = slot->Next())
            if (!slot->Filled() && slot->Needed()) slot->Make(host.AddChild(std::string(slot->Name())));
    }
    const Ref<Component> self(this);
    Create();
    if (self) Refresh();
}

void Component::SetEnabled(bool enabled) {
    _enabled = enabled;
    Refresh();
}

void Component::WhileEnabled(const std::function<void()>& action) {
    if (!_live) return;
    const Ref<Component> self(this);
    auto* outer = std::exchange(_collecting, &_whileEnabled);
    Log::Guard("OnEnable", action);
    // _collecting belongs to the destroyed component, so it must not be put back.
    if (!self) return;
    _collecting = outer;
    if (!_live) End(_whileEnabled);  // it switched itself off
}

void Component::Remove() {
    Loop().AtEndOfFrame([self = Ref<Component>(this)] {
        if (!self) return;
        Own<Component> component(self.Get());
        std::erase(component->_host->_components, component.get());
        component->SetEnabled(false);
    });
}

void Component::Refresh() {
    const Ref<Component> self(this);  // any hook may destroy it
    bool live = _created && _enabled && _host->ActiveInHierarchy();
    if (live == _live) return;
    // Set before the hooks, so that a Refresh from within one sees the new state.
    _live = live;
    if (live) {
        WhileEnabled([this] { OnEnable(); });
        if (!self) return;
        if (_started)
            _stepping = _live;
        else
            Loop()._starting.emplace_back(this);
    } else {
        _stepping = false;
        Log::Guard("OnDisable", [&] { OnDisable(); });
        if (self) End(_whileEnabled);
    }
}

void Component::Start() {
    // It may have been switched off while it waited, or be in the list twice.
    if (!_live || _started) return;
    _started = _stepping = true;
    OnStart();
}

}  // namespace Engine
