#pragma once

#include "engine/core/FrameLoop.h"
#include "engine/core/Node.h"
#include "engine/device/Files.h"
#include "runtime/assets/ContentBundles.h"
#include "runtime/promises/Promise.h"

namespace Engine {
class Material;
class Mesh;
}  // namespace Engine

namespace Orvex {

// Loads a part of the game's content; it is there in the next frame, or once its bundle is downloaded. Copies
// are one request, and a task can wait for it. What was loaded stays until the request is released or
// forgotten.
template <class T>
class ContentRequest {
public:
    using Loaded = std::shared_ptr<T>;
    using Load = std::function<Loaded(const ContentFile&)>;

    ContentRequest() = default;
    // `load` raises the reason when it can't. Without a reference it gets no file.
    ContentRequest(Container& scope, std::string reference, Load load) : _state(std::make_shared<State>()) {
        if (auto* bundles = scope.Find<ContentBundles>()) _state->progress = bundles->ProgressOf(reference);
        Run(_state, ContentSource(scope), std::move(reference), std::move(load));
    }

    explicit operator bool() const { return static_cast<bool>(_state); }
    T* Asset() const { return _state ? _state->asset.get() : nullptr; }
    // From 0 to 1.
    float PercentComplete() const {
        return Asset() ? 1 : _state && _state->progress ? _state->progress->load() : 0;
    }

    // Handlers that come late run at once; after a release none runs.
    template <class F>
    const ContentRequest& Then(F handler) const {
        _state->promise.Then(std::move(handler));
        return *this;
    }
    template <class F>
    const ContentRequest& Error(F handler) const {
        _state->promise.Error(std::move(handler));
        return *this;
    }
    auto operator co_await() const { return _state->promise.operator co_await(); }

    // A failure stays what it is.
    void Release() const {
        const bool failed = _state && _state->promise.Completed() && !_state->asset;
        if (!_state || failed || std::exchange(_state->released, true)) return;
        const std::shared_ptr<State> state = _state;  // a handler may forget the request
        state->promise = {};
        for (const auto& handler : std::exchange(state->onReleased, {})) handler();
        state->asset = nullptr;
        state->file = {};
    }
    // Hears of the release, at once if that has been.
    const ContentRequest& Release(std::function<void()> handler) const {
        if (_state->released)
            handler();
        else
            _state->onReleased.push_back(std::move(handler));
        return *this;
    }

private:
    struct State {
        Corvane::Promises::Promise<Loaded> promise;
        ContentFile file;
        Loaded asset;  // goes before its file
        Progress progress;
        std::vector<std::function<void()>> onReleased;
        bool released = false;
    };
    static Task<> Run(std::shared_ptr<State> state, ContentSource source, std::string reference, Load load) {
        co_await NextFrame();
        if (state->released) co_return;
        std::string error;
        try {
            state->file = co_await source.Find(reference);
            if (!state->released) state->asset = load(state->file);
        } catch (const std::exception& failure) {
            error = failure.what();
        }
        if (state->released) {
            state->file = {};
            co_return;
        }
        const auto promise = state->promise;  // a handler may release the request
        if (state->asset)
            promise.Complete(state->asset);
        else
            promise.Error(error);
    }

    std::shared_ptr<State> _state;
};

// A texture or whatever else has Load(file, error).
template <class T>
struct ContentAssetRequest : ContentRequest<T> {
    ContentAssetRequest(Container& scope, std::string reference)
        : ContentRequest<T>(scope, reference, [reference](const ContentFile& file) {
              std::string error;
              auto asset = T::Load(file.path, error);
              if (!asset) throw std::runtime_error("Could not load " + reference + ": " + error);
              return asset;
          }) {}
};
using ContentMeshRequest = ContentAssetRequest<Mesh>;

// From a file such as {"color": "#7FA860", "texture": "world/grass.png", "repeats": true, "lit": false}.
struct ContentMaterialRequest : ContentRequest<Material> {
    ContentMaterialRequest(Container& scope, std::string reference);
};

// The content file from which a component takes its looks.
struct ContentReference {
    std::string path;  // under content/
    ContentFile file;  // where it is now
};

// A child with that component and a scope of its own, in which it finds what only it needs.
template <class T>
T& Instantiate(Node& parent, std::unique_ptr<Container> scope) {
    Node& node = parent.AddChild(ShortTypeName(typeid(T)), std::move(scope));
    try {
        return node.Add<T>();
    } catch (...) {
        node.DestroyNow();
        throw;
    }
}

// A place in the world.
struct InstancePlacement {
    glm::vec3 position{0};
    glm::quat rotation{1, 0, 0, 0};
};

// A new component below the parent, destroyed by the release. Without a placement it stands where the parent
// does. It finds the reference in its scope: `Inject<ContentReference> _looks;`.
template <class T>
struct ContentComponentInstanceRequest : ContentRequest<T> {
    explicit ContentComponentInstanceRequest(Node& parent, std::string reference = "",
                                             std::optional<InstancePlacement> placement = {})
        : ContentRequest<T>(
              parent.Scope(), reference,
              [parent = Ref<Node>(parent), reference, placement](const ContentFile& file) {
                  if (!parent)
                      throw std::runtime_error("Could not load " + ShortTypeName(typeid(T)) + ": no parent");
                  auto scope = std::make_unique<Container>(parent->Loop(), &parent->Scope());
                  scope->template Single<ContentReference>(ContentReference{reference, file});
                  T& made = Instantiate<T>(*parent, std::move(scope));
                  if (placement) {
                      made.Host().SetPosition(placement->position);
                      made.Host().SetRotation(placement->rotation);
                  }
                  return std::shared_ptr<T>(&made, [node = Ref<Node>(made.Host())](T*) {
                      if (node) node->Destroy();
                  });
              }) {}
};

}  // namespace Orvex
