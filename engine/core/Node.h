#pragma once

#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/TypeName.h"

namespace Engine {

class RectTransform;

// An object of the scene: a place in the tree, a transform and components. Its parent owns it.
class Node : public Owner {
public:
    // The top of a tree; whoever holds it ends it.
    static Own<Node> MakeRoot(Container& scope, std::string name);
    ~Node() override;

    const std::string& Name() const { return _name; }
    void SetName(std::string name) { _name = std::move(name); }
    Container& Scope() const { return *_scope; }
    FrameLoop& Loop() const { return _scope->Loop(); }

    // --- Tree
    Node* Parent() const { return _parent; }
    const std::vector<Node*>& Children() const { return _children; }
    Node& AddChild(std::string name = "", bool active = true);
    // A child whose components, and those below it, come from a scope of its own; the child ends that scope.
    Node& AddChild(std::string name, std::unique_ptr<Container> scope);
    // False if that would make a ring. The scopes that the node's components come from last as long as they.
    bool SetParent(Node& parent, bool keepWorld = false);
    int SiblingIndex() const;
    void SetSiblingIndex(int index);  // clamped
    void MoveToFront() { SetSiblingIndex(std::numeric_limits<int>::max()); }

    bool IsBelow(const Node& other) const;  // or is the other
    // The top of the tree that it stands in.
    Node& Root();
    // Below this node, at any depth; the name is exact.
    Node* Find(std::string_view name) const;

    // --- Components
    template <class T, class... Args>
    T& Add(Args&&... args) {
        Container::Construction construction(*_scope);
        auto component = Own<T>(new T(std::forward<Args>(args)...));
        construction.FillFields();
        T& added = *component;
        Join(component.release());
        return added;
    }
    // A child with that component, named after it.
    template <class T, class... Args>
    T& Create(Args&&... args) {
        return AddChild(ShortTypeName(typeid(T))).template Add<T>(std::forward<Args>(args)...);
    }
    template <class T>
    T* Get() const {
        for (Component* component : _components)
            if (auto* match = dynamic_cast<T*>(component)) return match;
        return nullptr;
    }
    template <class T>
    T& GetOrAdd() {
        T* found = Get<T>();
        return found ? *found : Add<T>();
    }
    template <class T>
    T* GetInParents() const {
        for (const Node* node = this; node; node = node->_parent)
            if (T* match = node->Get<T>()) return match;
        return nullptr;
    }
    // This node and all below it, in the order of the tree.
    template <class T>
    T* GetInChildren(bool inactiveToo = false) const {
        if (!inactiveToo && !_activeInHierarchy) return nullptr;
        if (T* match = Get<T>()) return match;
        for (Node* child : _children)
            if (T* match = child->GetInChildren<T>(inactiveToo)) return match;
        return nullptr;
    }
    template <class T>
    std::vector<T*> GetAllInChildren(bool inactiveToo = false) const {
        std::vector<T*> found;
        Collect(found, inactiveToo);
        return found;
    }
    const std::vector<Component*>& Components() const { return _components; }

    // --- Life
    bool Active() const { return _active; }
    bool ActiveInHierarchy() const { return _activeInHierarchy; }
    void SetActive(bool active);
    void Destroy();  // at the end of the frame
    void DestroyNow();
    bool Destroying() const { return _destroying; }
    void DestroyChildren();  // they leave the tree at once

    // --- Layers and tags
    int Layer() const { return _layer; }
    void SetLayer(int layer, bool deep = false);
    std::string tag;

    // --- Transform
    const glm::vec3& LocalPosition() const { return _position; }
    const glm::quat& LocalRotation() const { return _rotation; }
    const glm::vec3& LocalScale() const { return _scale; }
    void SetLocalPosition(const glm::vec3& position);
    void SetLocalRotation(const glm::quat& rotation);
    void SetLocalScale(const glm::vec3& scale);
    glm::vec3 Position() const { return glm::vec3(World()[3]); }
    glm::quat Rotation() const;
    void SetPosition(const glm::vec3& position);
    void SetRotation(const glm::quat& rotation);
    void LookAt(const glm::vec3& target, const glm::vec3& up = {0, 1, 0});
    const glm::mat4& World() const;
    glm::vec3 WorldScale() const;
    glm::vec3 ToWorld(const glm::vec3& local) const { return glm::vec3(World() * glm::vec4(local, 1)); }
    glm::vec3 ToLocal(const glm::vec3& world) const;  // 0 along what has shrunk to nothing
    glm::vec3 Forward() const { return Rotation() * glm::vec3(0, 0, 1); }
    glm::vec3 Up() const { return Rotation() * glm::vec3(0, 1, 0); }
    glm::vec3 Right() const { return Rotation() * glm::vec3(1, 0, 0); }
    // Grows whenever the node or one above it moves.
    uint32_t TransformVersion() const {
        World();
        return _version;
    }

    // The rectangle of a UI element; null for all else.
    RectTransform* AsRect() const { return _rect; }

private:
    friend class Component;
    friend class RectTransform;

    Node(Container& scope, std::string name) : _name(std::move(name)), _scope(&scope) {}
    Node& Insert(std::unique_ptr<Node> child, bool active);
    void Detach();
    void ChildrenChanged();
    void Join(Component* component);
    void Dirty();
    void RefreshActive();
    void CollectChanged(std::vector<Ref<Component>>& changed);
    template <class T>
    void Collect(std::vector<T*>& found, bool inactiveToo) const {
        if (!inactiveToo && !_activeInHierarchy) return;
        for (Component* component : _components)
            if (auto* match = dynamic_cast<T*>(component)) found.push_back(match);
        for (Node* child : _children) child->Collect(found, inactiveToo);
    }

    std::string _name;
    Container* _scope;
    std::vector<std::shared_ptr<Container>>
        _scopes;  // its own and those it was moved out of, inner ones first
    Node* _parent = nullptr;
    std::vector<Node*> _children;
    std::vector<Ref<Node>> _leaving;  // until the end of the frame, or of this node
    std::vector<Component*> _components;
    RectTransform* _rect = nullptr;
    int _layer = 0;
    bool _active = true, _activeInHierarchy = false, _destroying = false, _ending = false;

    mutable bool _dirty = true;
    mutable uint32_t _version = 0;
    glm::vec3 _position{0}, _scale{1};
    glm::quat _rotation{1, 0, 0, 0};
    mutable glm::mat4 _world{1};
};

template <class T>
void Slot<T>::Make(Node& node) {
    if constexpr (std::is_same_v<T, Node>)
        _part = &node;
    else
        _part = &node.GetOrAdd<T>();  // a layout may give one node to several slots
}

}  // namespace Engine
