#pragma once

#include <vector>

#include "engine/core/Node.h"

namespace Orvex {

// What the world is made of, once a player has signed in. A feature names its parts where it installs itself:
//   scene.Get<WorldParts>().Add<MapObjects>();           // a component on a node of its own
//   scene.Get<WorldParts>().Service<ParkPlayHarvester>();
// They live in the scope of the world: each may inject those that were named before it, and services also
// all components.
class WorldParts {
public:
    template <class T, class... Interfaces>
    void Add() {
        _components.push_back(
            [](Container& world, Node& root) { world.Instance<T, Interfaces...>(root.Create<T>()); });
    }
    template <class T, class... Interfaces>
    void Service() {
        _services.push_back([](Container& world) { world.Eager<T, Interfaces...>(); });
    }

    void Create(Node& root) const {
        for (const auto bind : _services) bind(root.Scope());
        for (const auto create : _components) create(root.Scope(), root);
        root.Scope().CreateEager();
    }

private:
    std::vector<void (*)(Container&, Node&)> _components;
    std::vector<void (*)(Container&)> _services;
};

}  // namespace Orvex
