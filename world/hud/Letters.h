#pragma once

#include <string>

#include "protocol/Forward.h"

namespace Engine {
class Container;
}

namespace Orvex {

// A private message as the player reads it.
struct Letter {
    std::string subject;
    std::string sender;  // empty when nobody signs
    std::string text;
    std::string pictureUrl, icon;
    bool isDated = false;  // in its text
    uint32_t rank = 0;     // of the achievement that it is about
};
// Formal ones are written by an office, with date and signature, whatever they are about.
Letter LetterOf(Engine::Container& scope, const Inventory::PrivateMessageProto& message, bool isFormal);

}  // namespace Orvex
