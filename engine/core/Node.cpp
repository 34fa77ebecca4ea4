/*
 * Forms the scene tree: nodes with a local position, rotation and scale, components, and children
 * that a parent destroys with itself. World matrices are computed when asked for, and a change
 * marks the subtree as dirty. Activity is passed down the tree first, and the components concerned
 * are told afterwards. Destroy waits for the end of the frame, while DestroyNow switches off,
 * detaches and deletes at once. Handlers may destroy nodes along the way, so weak references are
 * checked after calls to them.
 */
#include "engine/core/Node.h"

namespace Engine {

Own<Node> Node::MakeRoot(Container& scope, std::string name) {
    Own<Node> root(new Node(scope, std::move(name)));
    // Set directly, as there is no parent to take it from and no component yet to tell.
    root->_activeInHierarchy = true;
    return root;
}

Node::~Node() {
    // From here on, a DestroyNow on this node from one of its handlers returns at once.
    _ending = true;
    if (_activeInHierarchy) {
        _active = false;
        RefreshActive();
    }
    while (!_children.empty()) _children.back()->DestroyNow();
    while (!_components.empty()) {
        Component* last = _components.back();
        // Taken off the list before it is deleted, so the node doesn't list a component that is
        // half destroyed.
        _components.pop_back();
        Own<Component>{last};
    }
    // Children that DestroyChildren has detached but the frame's end hasn't reached yet must not
    // outlive this node.
    while (!_leaving.empty()) {
        const Ref<Node> node = _leaving.back();
        _leaving.pop_back();
        if (node) node->DestroyNow();
    }
    EndOwned();
}

Node& Node::AddChild(std::string name, bool active) {
    return Insert(std::unique_ptr<Node>(new Node(*_scope, std::move(name))), active);
}

Node& Node::AddChild(std::string name, std::unique_ptr<Container> scope) {
    std::unique_ptr<Node> child(new Node(*scope, std::move(name)));
    // The node keeps the scope it was made with; DestroyNow lets go of it after the node is
    // deleted.
    child->_scopes.push_back(std::move(scope));
    return Insert(std::move(child), true);
}

Node& Node::Insert(std::unique_ptr<Node> child, bool active) {
    child->_parent = this;
    child->_layer = _layer;
    child->_active = active;
    child->_activeInHierarchy = active && _activeInHierarchy;
    _children.push_back(child.get());
    return *child.release();
}

void Node::Detach() {
    if (_parent) {
        auto& siblings = _parent->_children;  // whoever ends them all begins with the last
        // Searches from the back, where a parent's destructor takes its children. For the last of
        // three, next(...).base() is begin() + 2, the same element as a forward iterator.
        siblings.erase(std::next(std::find(siblings.rbegin(), siblings.rend(), this)).base());
        _parent->ChildrenChanged();
    }
    _parent = nullptr;
}

void Node::ChildrenChanged() {
    for (Component* component : _components) component->OnChildrenChanged();
}

// A node counts as below itself, so SetParent also refuses to make a node its own parent.
bool Node::IsBelow(const Node& other) const {
    const Node* node = this;
    while (node && node != &other) node = node->_parent;
    return node;
}

Node& Node::Root() {
    Node* top = this;
    while (top->_parent) top = top->_parent;
    return *top;
}

bool Node::SetParent(Node& parent, bool keepWorld) {
    if (parent.IsBelow(*this)) return false;
    // Has to come before Detach, while the old ancestors can be reached. The node also holds the
    // scopes of each ancestor it leaves, so they last as long as it does. Moving between two
    // children of the scope's node adds nothing.
    for (Node* above = _parent; above; above = above->_parent)
        if (!above->_scopes.empty() && !parent.IsBelow(*above))
            _scopes.insert(_scopes.end(), above->_scopes.begin(), above->_scopes.end());
    // Read under the old parent; after Detach the same calls would give other values.
    const glm::mat4 world = World();
    const glm::quat rotation = Rotation();
    Detach();
    _parent = &parent;
    parent._children.push_back(this);
    if (keepWorld) {
        SetPosition(world[3]);
        SetRotation(rotation);
        // Solves parent * rotation * scale = world for the scale, so the rotation must be set
        // already. A world scale of 2 under a parent of scale 4 gives 0.5. Just the diagonal is
        // kept, so shear is lost.
        const glm::mat3 unscaled = glm::mat3(parent.World()) * glm::mat3_cast(_rotation);
        const glm::mat3 scale = glm::inverse(unscaled) * glm::mat3(world);
        for (int axis = 0; axis < 3; ++axis)  // not finite in a parent that has shrunk to nothing
            if (std::isfinite(scale[axis][axis])) _scale[axis] = scale[axis][axis];
    }
    Dirty();
    parent.ChildrenChanged();
    RefreshActive();
    return true;
}

int Node::SiblingIndex() const {
    if (!_parent) return 0;
    auto& siblings = _parent->_children;
    return static_cast<int>(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

void Node::SetSiblingIndex(int index) {
    if (!_parent) return;
    auto& siblings = _parent->_children;
    std::erase(siblings, this);
    // The index counts the siblings without this node and is clamped: 10 among three siblings
    // becomes 2, the last place.
    siblings.insert(siblings.begin() + std::clamp(index, 0, static_cast<int>(siblings.size())), this);
    _parent->ChildrenChanged();
}

// Depth first: a child is compared before its own descendants, and the first of several equal
// names wins. The node itself is not compared.
Node* Node::Find(std::string_view name) const {
    for (Node* child : _children) {
        if (child->_name == name) return child;
        if (Node* found = child->Find(name)) return found;
    }
    return nullptr;
}

void Node::Join(Component* component) {
    _components.push_back(component);
    component->Join(*this);
}

void Node::SetActive(bool active) {
    _active = active;
    RefreshActive();
}

void Node::RefreshActive() {
    std::vector<Ref<Component>> changed;
    // The flags of the whole subtree are settled before the first Refresh, so handlers see a
    // consistent tree. The references skip components that an earlier handler destroyed.
    CollectChanged(changed);
    for (auto& component : changed)
        if (component) component->Refresh();
}

void Node::CollectChanged(std::vector<Ref<Component>>& changed) {
    bool active = _active && (!_parent || _parent->_activeInHierarchy);
    // Nothing below can change either. A child switched off by itself stays off when its parent
    // comes on, and its subtree is left alone.
    if (active == _activeInHierarchy) return;
    _activeInHierarchy = active;
    changed.insert(changed.end(), _components.begin(), _components.end());
    for (Node* child : _children) child->CollectChanged(changed);
}

void Node::Destroy() {
    if (std::exchange(_destroying, true)) return;
    // The weak reference makes the action harmless if the node has been destroyed before the frame
    // ends.
    Loop().AtEndOfFrame([self = Ref<Node>(this)] {
        if (self) self->DestroyNow();
    });
}

void Node::DestroyNow() {
    if (_ending) return;
    _destroying = true;
    const Ref<Node> self(this);
    if (_activeInHierarchy) SetActive(false);
    if (!self) return;  // by one of its own handlers
    Detach();
    // Moved out of the node, so the scopes and their services outlive the components that may use
    // them in their destructors.
    auto scopes = std::move(_scopes);
    delete this;
    for (auto& scope : scopes) scope.reset();
}

void Node::DestroyChildren() {
    // Forgets children of earlier calls that are gone by now, so the list doesn't grow without
    // end.
    std::erase(_leaving, nullptr);
    const Ref<Node> self(this);
    // A copy of weak references, because handlers and Detach change _children during the loop.
    const std::vector<Ref<Node>> children(_children.begin(), _children.end());
    for (const Ref<Node>& child : children) {
        if (child && child->_activeInHierarchy) child->SetActive(false);
        if (!self) return;  // by one of the handlers
        if (!child) continue;
        child->Detach();
        child->Destroy();
        // Detached children are no longer in _children; this lets the destructor find them if this
        // node goes first.
        _leaving.push_back(child);
    }
}

void Node::SetLayer(int layer, bool deep) {
    _layer = layer;
    if (!deep) return;
    for (Node* child : _children) child->SetLayer(layer, true);
}

void Node::Dirty() {
    // Whatever is below a dirty node is dirty too, so the walk can stop here. World keeps this
    // true by bringing the parent up to date before it clears its own flag.
    if (_dirty) return;
    _dirty = true;
    for (Node* child : _children) child->Dirty();
}

const glm::mat4& Node::World() const {
    if (_dirty) {
        _world = glm::mat4_cast(_rotation);
        // Scaling the columns of the rotation applies the scale first, then the rotation, then the
        // position.
        for (int axis = 0; axis < 3; ++axis) _world[axis] *= _scale[axis];
        _world[3] = glm::vec4(_position, 1);
        if (_parent) _world = _parent->World() * _world;
        _dirty = false;
        ++_version;
    }
    return _world;
}

glm::quat Node::Rotation() const { return _parent ? _parent->Rotation() * _rotation : _rotation; }

glm::vec3 Node::WorldScale() const {
    const glm::mat4& world = World();
    return {glm::length(glm::vec3(world[0])), glm::length(glm::vec3(world[1])),
            glm::length(glm::vec3(world[2]))};
}

// Undoes the transforms from the root down, each in the order position, rotation, scale. With
// position 10 and scale 2, a world 14 becomes 2. An axis of scale 0 gives 0 instead of a division
// by zero.
glm::vec3 Node::ToLocal(const glm::vec3& world) const {
    const glm::vec3 inParent = _parent ? _parent->ToLocal(world) : world;
    glm::vec3 local = glm::inverse(_rotation) * (inParent - _position);
    for (int axis = 0; axis < 3; ++axis) local[axis] = _scale[axis] == 0 ? 0 : local[axis] / _scale[axis];
    return local;
}

void Node::SetLocalPosition(const glm::vec3& position) {
    if (_position == position) return;  // whoever follows it has nothing to do
    _position = position;
    Dirty();
}
void Node::SetLocalRotation(const glm::quat& rotation) {
    if (_rotation == rotation) return;
    _rotation = rotation;
    Dirty();
}
void Node::SetLocalScale(const glm::vec3& scale) {
    if (_scale == scale) return;
    _scale = scale;
    Dirty();
}
void Node::SetPosition(const glm::vec3& position) {
    SetLocalPosition(_parent ? _parent->ToLocal(position) : position);
}
void Node::SetRotation(const glm::quat& rotation) {
    SetLocalRotation(_parent ? glm::inverse(_parent->Rotation()) * rotation : rotation);
}
void Node::LookAt(const glm::vec3& target, const glm::vec3& up) {
    glm::vec3 direction = target - Position();
    // Too close to give a direction; normalizing would divide by nearly zero, so the rotation
    // stays.
    if (glm::length(direction) < 1e-5f) return;
    direction = glm::normalize(direction);
    // An up vector along the view direction can't fix the roll, so the z axis takes its place, as
    // when looking straight up with up at y.
    bool parallel = std::abs(glm::dot(direction, glm::normalize(up))) > 0.9999f;
    SetRotation(glm::quatLookAtLH(direction, parallel ? glm::vec3(0, 0, 1) : up));
}

}  // namespace Engine
