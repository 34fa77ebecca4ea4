/*
 * Keeps the open scenes in one list whose last entry is the active one. Open() builds a scene at
 * once: a scope, a tree in it, then whatever was defined under its name. Loading and unloading
 * wait for the end of the frame, so the code that asks for them may itself belong to a scene that
 * goes.
 */
#include "runtime/scenes/SceneManager.h"

#include "engine/core/Log.h"

namespace Orvex {

void SceneManager::Close() {
    while (!_open.empty()) {
        const auto scene = std::move(_open.back());
        _open.pop_back();
    }
}

void SceneManager::SetScope(Container* parent) {
    Close();
    _parent = parent;
}

Node& SceneManager::Open(const std::string& name) {
    // The list holds pointers, so this reference stays good when the function called below opens
    // further scenes and the list grows.
    auto& scene = *_open.emplace_back(std::make_unique<Scene>());
    scene.name = name;
    scene.scope = std::make_unique<Container>(Loop(), _parent ? _parent : &Scope());
    scene.root = Node::MakeRoot(*scene.scope, name);
    scene.scope->Instance(*scene.root);
    _makes.at(name)(*scene.root);
    return *scene.root;
}

void SceneManager::LoadScene(std::string name) {
    if (!_makes.contains(name)) return Log::Error("There is no scene " + name);
    Loop().AtEndOfFrame([self = Ref<SceneManager>(this), name = std::move(name)] {
        if (!self) return;
        self->Close();
        self->Open(name);
    });
}

Node* SceneManager::AddScene(const std::string& name, bool allowDuplicates) {
    if (!allowDuplicates && Find(name)) return nullptr;
    if (_makes.contains(name)) return &Open(name);
    Log::Error("There is no scene " + name);
    return nullptr;
}

Task<Ref<Node>> SceneManager::AddSceneAsync(std::string name, bool allowDuplicates) {
    co_await NextFrame();
    co_return AddScene(name, allowDuplicates);
}

void SceneManager::UnloadScene(const std::string& name) {
    Loop().AtEndOfFrame([self = Ref<SceneManager>(this), name] {
        if (!self) return;
        // Looked up only now, so two calls for one name in a frame end two duplicates, the one
        // nearest the front first.
        const auto place = std::ranges::find(self->_open, name, [](auto& scene) { return scene->name; });
        if (place == self->_open.end()) return;
        const auto scene = std::move(*place);
        self->_open.erase(place);
    });
}

Node* SceneManager::Find(std::string_view name) const {
    for (const auto& scene : _open)
        if (scene->name == name) return scene->root.get();
    return nullptr;
}

Node* SceneManager::Active() const { return _open.empty() ? nullptr : _open.back()->root.get(); }

void SceneManager::SetActive(const std::string& name) {
    // Moves the scenes of that name behind the others, each group in its old order; an unknown
    // name changes nothing.
    std::ranges::stable_partition(_open, [&](const auto& scene) { return scene->name != name; });
}

}  // namespace Orvex
