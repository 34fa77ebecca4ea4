#pragma once

#include "engine/core/FrameLoop.h"
#include "engine/core/Node.h"
#include "engine/device/Files.h"
#include "runtime/promises/Promise.h"

namespace Engine {
class Material;
}

namespace Orvex {

// Loads a part of the game's content; it is there in the next frame. Copies are one request, and a task can
// wait for it. What was loaded stays until the request is released or forgotten.
template <class T>
class ContentRequest {
public:
    using Loaded = std::shared_ptr<T>;

    ContentRequest() = default;
    // `load` raises the reason when it can't.
    explicit ContentRequest(std::function<Loaded()> load) : _state(std::make_shared<State>()) {
        Run(_state, std::move(load));
    }

    explicit operator bool() const { return static_cast<bool>(_state); }
    T* Asset() const { return _state ? _state->asset.get() : nullptr; }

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
        if (_state && !failed) *_state = {{}, nullptr, true};
    }

private:
    struct State {
        Corvane::Promises::Promise<Loaded> promise;
        Loaded asset;
        bool released = false;
    };
    static Task<> Run(std::shared_ptr<State> state, std::function<Loaded()> load) {
        co_await NextFrame();
        if (state->released) co_return;
        const auto promise = state->promise;  // a handler may release the request
        std::string error;
        try {
            state->asset = load();
        } catch (const std::exception& failure) {
            error = failure.what();
        }
        if (state->asset)
            promise.Complete(state->asset);
        else
            promise.Error(error);
    }

    std::shared_ptr<State> _state;
};

// The file under content/ that `reference` names; raises why there is none.
std::filesystem::path FindContent(const Files& files, const std::string& reference);

// A texture or whatever else has Load(file, error).
template <class T>
struct ContentAssetRequest : ContentRequest<T> {
    ContentAssetRequest(Container& scope, std::string reference)
        : ContentRequest<T>([&files = scope.Get<Files>(), reference = std::move(reference)] {
              std::string error;
              auto asset = T::Load(FindContent(files, reference), error);
              if (!asset) throw std::runtime_error("Could not load " + reference + ": " + error);
              return asset;
          }) {}
};

// From a file such as {"color": "#7FA860", "texture": "world/grass.png", "repeats": true, "lit": false}.
struct ContentMaterialRequest : ContentRequest<Material> {
    ContentMaterialRequest(Container& scope, std::string reference);
};

// The content file from which a component takes its looks, as a path under content/.
struct ContentReference {
    std::string path;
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

// A new component below the parent, destroyed by the release. It finds the reference in its scope:
// `Inject<ContentReference> _looks;`.
template <class T>
struct ContentComponentInstanceRequest : ContentRequest<T> {
    explicit ContentComponentInstanceRequest(Node& parent, std::string reference = "")
        : ContentRequest<T>([parent = Ref<Node>(parent), reference = std::move(reference)] {
              if (!parent)
                  throw std::runtime_error("Could not load " + ShortTypeName(typeid(T)) + ": no parent");
              if (!reference.empty()) FindContent(parent->Scope().template Get<Files>(), reference);
              auto scope = std::make_unique<Container>(parent->Loop(), &parent->Scope());
              scope->template Single<ContentReference>(ContentReference{reference});
              T& made = Instantiate<T>(*parent, std::move(scope));
              return std::shared_ptr<T>(&made, [node = Ref<Node>(made.Host())](T*) {
                  if (node) node->Destroy();
              });
          }) {}
};

}  // namespace Orvex
