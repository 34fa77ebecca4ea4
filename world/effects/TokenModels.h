#pragma once

#include <memory>

#include "engine/render/Color.h"
#include "engine/text/EnumNames.h"
#include "protocol/Forward.h"

namespace Engine {
class Mesh;
}

namespace Orvex {

// What flies to players when they win something.
NAMED_ENUM(Token, int32_t, Grain, Lumber, Wool, Brick, Ore, Research, Gold, Totem, Explorer, Xp)

// None for what doesn't fly.
std::optional<Token> TokenOf(Resource::ResourceType resource);
// About two units large, around its middle.
const std::shared_ptr<Engine::Mesh>& ModelOf(Token token);
// A crate, open where goods lie in it.
std::shared_ptr<Engine::Mesh> Crate(std::optional<Token> goods, bool isFabled);
// Under sail, its bow to the north.
std::shared_ptr<Engine::Mesh> Ship();
// Victory points of a faction, upright.
std::shared_ptr<Engine::Mesh> Medallion(const Engine::Color& face);

}  // namespace Orvex
