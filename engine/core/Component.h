#pragma once

#include "engine/core/FrameLoop.h"
#include "engine/core/Scoped.h"
#include "engine/core/Slot.h"

namespace Engine {

class Node;

// A piece of behaviour on a scene object. Its hooks come in this order: OnCreate, OnEnable, (the creator may
// now set fields), OnStart before the first frame, OnFixedUpdate, OnUpdate, OnLateUpdate, OnDisable,
// OnDestroy. What OnEnable subscribes to or starts ends with OnDisable.
class Component : public Scoped {
public:
    ~Component() override;

    Node& Host() const { return *_host; }

    bool Enabled() const { return _enabled; }
    void SetEnabled(bool enabled);
    // Enabled on a node that is active, as are all above it.
    bool IsLive() const { return _live; }
    // For routines that stop when the component or its node is switched off: what the action starts or
    // subscribes to ends with OnDisable. Does nothing while it is off.
    void WhileEnabled(const std::function<void()>& action);
    // Removes only the component, at the end of the frame.
    void Remove();

    // Before the parts of the component are made, also on an inactive node: Host() is known.
    virtual void OnJoin() {}
    virtual void OnEnable() {}
    virtual void OnStart() {}
    virtual void OnDisable() {}
    // A child of its node came, went or has another place among the others.
    virtual void OnChildrenChanged() {}

    SlotBase* FirstSlot() const { return _slots; }
    SlotBase* FindSlot(std::string_view name) const;

private:
    friend class Node;
    friend class FrameLoop;
    friend class SlotBase;

    void Join(Node& host);
    void Refresh();
    void Start();

    Node* _host = nullptr;
    SlotBase* _slots = nullptr;
    Link _whileEnabled;
    bool _enabled = true, _live = false, _started = false;
};

}  // namespace Engine
