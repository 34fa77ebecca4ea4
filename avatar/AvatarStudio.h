#pragma once

#include "engine/core/Node.h"

namespace Engine {
class Texture;
}

namespace Orvex {

// A small scene of its own, in even light, where people stand for their pictures: neither the world's cameras
// see them, nor its night and its fog.
class AvatarStudio : public Service {
public:
    AvatarStudio();
    // A place far from all others.
    Node& AddStage(std::string name);

private:
    void Draw();

    Container _scope;
    Own<Node> _root;
    int _stages = 0;
    std::shared_ptr<Texture> _screen;  // for cameras without a target
};

}  // namespace Orvex
