#pragma once

#include <string>

namespace Engine {
class Container;
}
namespace Orvex::Inventory {
class PrivateMessageProto;
}

namespace Orvex {

// A private message as the player reads it.
struct Letter {
    std::string subject;
    std::string sender;  // empty when nobody signs
    std::string text;
    std::string pictureUrl, icon;
};
Letter LetterOf(Engine::Container& scope, const Inventory::PrivateMessageProto& message);

}  // namespace Orvex
