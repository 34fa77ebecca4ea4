#pragma once

#include "engine/core/Node.h"

namespace Orvex {

// What stands in the main scene from its beginning. A feature names its objects where it installs itself:
//   scene.Get<SceneObjects>().Add<RewardsSpawner>();
// They are made once all features are installed, in the order in which they were named.
class SceneObjects {
public:
    template <class T>
    void Add() {
        _objects.push_back([](Node& scene) { scene.Create<T>(); });
    }
    void Create(Node& scene) const {
        for (const auto create : _objects) create(scene);
    }

private:
    std::vector<void (*)(Node&)> _objects;
};

}  // namespace Orvex
