#pragma once

#include <string_view>

#include "engine/core/Container.h"
#include "engine/core/Owner.h"

namespace Engine {

class Component;
class Node;

// A part that a component drives, as a field: `Slot<Button> _closeButton{this, "closeButton"};`. The
// component's layout places it; what no layout names is made in its plain default form. An optional one stays
// empty then.
class SlotBase {
public:
    SlotBase(Component* component, const char* name, Need need);
    SlotBase(const SlotBase&) = delete;
    virtual ~SlotBase() = default;

    std::string_view Name() const { return _name; }
    bool Needed() const { return _need == Need::Required; }
    SlotBase* Next() const { return _next; }
    virtual bool Filled() const = 0;
    // Makes the part on that node.
    virtual void Make(Node& node) = 0;

private:
    const char* _name;
    Need _need;
    SlotBase* _next = nullptr;
};

template <class T>
class Slot : public SlotBase {
public:
    Slot(Component* component, const char* name, Need need = Need::Required)
        : SlotBase(component, name, need) {}

    T* operator->() const { return _part.Get(); }
    T& operator*() const { return *_part; }
    T* Get() const { return _part.Get(); }
    explicit operator bool() const { return static_cast<bool>(_part); }
    operator Ref<T>() const { return _part; }

    bool Filled() const override { return static_cast<bool>(_part); }
    void Make(Node& node) override;

private:
    Ref<T> _part;
};

// Builds the parts of a component from its layout and fills its slots.
class LayoutSource {
public:
    virtual ~LayoutSource() = default;
    virtual void Build(Component& component) = 0;
};

}  // namespace Engine
