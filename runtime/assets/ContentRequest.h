#pragma once

#include "engine/core/FrameLoop.h"
#include "engine/core/Node.h"
#include "engine/device/Files.h"
#include "runtime/promises/Promise.h"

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

    void Release() const {
        if (_state) *_state = {{}, nullptr, true};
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
std::filesystem::path FindContent(Container& scope, const std::string& reference);

// A texture or whatever else has Load(file, error).
template <class T>
struct ContentAssetRequest : ContentRequest<T> {
    ContentAssetRequest(Container& scope, std::string reference)
        : ContentRequest<T>([&scope, reference = std::move(reference)] {
              std::string error;
              auto asset = T::Load(FindContent(scope, reference), error);
              if (!asset) throw std::runtime_error("Could not load " + reference + ": " + error);
              return asset;
          }) {}
};

// A new component below the parent, destroyed by the release.
template <class T>
struct ContentComponentInstanceRequest : ContentRequest<T> {
    explicit ContentComponentInstanceRequest(Node& parent)
        : ContentRequest<T>([parent = Ref<Node>(parent)] {
              if (!parent)
                  throw std::runtime_error("Could not load " + ShortTypeName(typeid(T)) + ": no parent");
              T& made = parent->template Create<T>();
              return std::shared_ptr<T>(&made, [node = Ref<Node>(made.Host())](T*) {
                  if (node) node->Destroy();
              });
          }) {}
};

}  // namespace Orvex
