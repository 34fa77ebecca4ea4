#pragma once

#include "engine/core/Node.h"
#include "engine/data/InsertionMap.h"

namespace Orvex {

// Scenes by name. Each has a tree and a scope of its own; whoever makes one fills both:
//   scenes.Define("Title", [](Node& scene) { scene.Create<TitleSceneController>(); });
class SceneManager : public Service {
public:
    using Make = std::function<void(Node& scene)>;
    void Define(std::string name, Make make) { _makes[name] = std::move(make); }
    // Where the scopes of later scenes lie, at first that of the manager. The open scenes end.
    void SetScope(Container* parent);

    // In place of all open scenes, at the end of the frame.
    void LoadScene(std::string name);
    // Beside them, at once or with the next frame. Null, and nothing happens, when a scene of that name is
    // there already.
    Node* AddScene(const std::string& name, bool allowDuplicates = false);
    Task<Ref<Node>> AddSceneAsync(std::string name, bool allowDuplicates = false);
    // At the end of the frame.
    void UnloadScene(const std::string& name);

    Node* Find(std::string_view name) const;
    // The one that was loaded or made active last.
    Node* Active() const;
    void SetActive(const std::string& name);

    void OnDestroy() override { Close(); }

private:
    struct Scene {
        std::string name;
        std::unique_ptr<Container> scope;
        Own<Node> root;  // ends before its scope
    };
    Node& Open(const std::string& name);
    void Close();

    InsertionMap<std::string, Make> _makes;
    Container* _parent = nullptr;
    std::vector<std::unique_ptr<Scene>> _open;
};

}  // namespace Orvex
