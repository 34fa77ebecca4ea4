#pragma once

#include <deque>

#include "runtime/assets/ContentRequest.h"
#include "runtime/media/RenderQuality.h"

namespace Orvex {

// While somebody has enabled it, the player can't touch anything. It ends with its holder at the latest.
struct BlockScreenSignal {
    BlockScreenSignal(bool enable, const Owner& holder) : Enable(enable), Holder(holder) {}
    bool Enable;
    Ref<const Owner> Holder;
};

class TieredFactoryBase : public Service {
public:
    struct Settings {
        // Without any the component's class is all there is.
        RenderTieredAssetReference tieredAssets = {};
        // Binds what an instance needs beside its arguments.
        std::function<void(Container&)> installer = {};
        // Lets go of the content with the last instance.
        bool trackInstances = false;
    };
    void Init(Settings settings) { _settings = std::move(settings); }

    // Where instances go; at first below the scope's node.
    void UnderTransform(Node& parent) { _defaultParent = parent; }
    void UnderNewSceneObject(std::string name) { UnderTransform(DefaultParent().AddChild(std::move(name))); }

    // Blocks the screen while the template loads, which happens once. False when it can't be loaded.
    Task<bool> LoadAssetAsync();

protected:
    Node& DefaultParent();
    // Raises it without a template.
    std::unique_ptr<Container> MakeScope(const std::type_info& made);
    void Count(Node& instance);

private:
    struct Instance;
    enum class Template { None, Loading, Loaded, Failed };

    Settings _settings;
    Ref<Node> _defaultParent;
    ContentReference _reference;
    Template _template = Template::None;
    int _instanceCount = 0;
};

// Makes components of a kind that has a template for each class of devices: `struct Factory :
// TieredFactory<Shrub, Entity> {};`. Every instance has a scope of its own, in which it finds the arguments:
// `Inject<Entity> _entity;`.
template <class T, class... Args>
class TieredFactory : public TieredFactoryBase {
public:
    // Null when the template can't be loaded.
    Task<Ref<T>> CreateAsync(Args... args) {
        const bool loaded = co_await LoadAssetAsync();
        co_return loaded ? Ref<T>(CreateWithParams(std::forward<Args>(args)...)) : nullptr;
    }
    // At once, from the template that is there.
    T& CreateWithParams(Args... args) {
        T& made = Make(std::forward<Args>(args)...);
        Count(made.Host());
        return made;
    }

protected:
    T& Make(Args... args) {
        auto scope = MakeScope(typeid(T));
        (Bind<Args>(*scope, args), ...);
        return Instantiate<T>(DefaultParent(), std::move(scope));
    }

private:
    template <class Arg>
    static void Bind(Container& scope, Arg& arg) {
        if constexpr (std::is_reference_v<Arg>)
            scope.Instance(arg);
        else
            scope.Single<Arg>(std::move(arg));
    }
};

// Keeps components that are not needed for the next time, and its template for good. `Params` say how an item
// is used this time.
template <class T, class... Params>
class TieredMemoryPool : public TieredFactory<T> {
public:
    Task<Ref<T>> SpawnAsync(Params... params, Ref<Node> parent = nullptr) {
        std::erase(_itemPool, nullptr);
        if (_itemPool.empty()) {
            co_await this->LoadAssetAsync();
            T& made = this->Make();
            const Node& node = made.Host();
            if (!_placement) _placement = {node.LocalPosition(), node.LocalRotation(), node.LocalScale()};
            OnCreated(made);
            _itemPool.push_back(made);
        }
        const Ref<T> item = _itemPool.front();
        _itemPool.pop_front();
        OnSpawned(*item);
        Reinitialize(params..., *item, parent ? *parent : this->DefaultParent());
        co_return item;
    }
    Task<Ref<T>> CreateAsync(Params... params) { return SpawnAsync(std::move(params)...); }
    void Despawn(T& item) {
        OnDespawned(item);
        _itemPool.push_back(item);
    }

protected:
    virtual void OnCreated(T& item) { item.Host().SetActive(false); }
    virtual void OnSpawned(T& item) { item.Host().SetActive(true); }
    // For pools that end items of theirs.
    virtual void OnDestroyed(T& item) { item.Host().Destroy(); }
    virtual void OnDespawned(T& item) {
        item.Host().SetActive(false);
        MoveUnder(item, this->DefaultParent());
    }
    // Puts the item where the first one stood when it was made.
    virtual void Reinitialize(const Params&..., T& item, Node& parent) {
        MoveUnder(item, parent);
        item.Host().SetLocalPosition(_placement->position);
        item.Host().SetLocalRotation(_placement->rotation);
        item.Host().SetLocalScale(_placement->scale);
    }

private:
    struct Placement {
        glm::vec3 position;
        glm::quat rotation;
        glm::vec3 scale;
    };
    static void MoveUnder(T& item, Node& parent) {
        if (item.Host().Parent() != &parent) item.Host().SetParent(parent);
    }

    std::deque<Ref<T>> _itemPool;
    std::optional<Placement> _placement;
};

}  // namespace Orvex
