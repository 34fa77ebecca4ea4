#pragma once

#include <string>

#include "protocol/Forward.h"

namespace Engine {
class Container;
}

namespace Orvex {

class PlayerInventoryUpdate;

// A private message as the player reads it.
struct Letter {
    std::string subject;
    std::string sender;  // empty when nobody signs
    std::string text;
    std::string pictureUrl, icon;
};
Letter LetterOf(Engine::Container& scope, const Inventory::PrivateMessageProto& message);

// What the player has done with a post of the news so far, an Event::MessageReadStatus.
int StatusOf(const Event::PostProto& post, const PlayerInventoryUpdate& inventory);
// With such a status a letter or post still wants to be seen: one that brought something, until that is
// taken.
bool IsNew(int status, const std::string& lootPackage);

}  // namespace Orvex
