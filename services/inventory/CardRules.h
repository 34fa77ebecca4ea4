#pragma once

#include <span>
#include <string>
#include <string_view>

#include "protocol/Forward.h"

namespace Orvex::Card {

enum CardType : int;
enum MinigameType : int;

// What a mini-game card is played for; no resource for a card that is none.
Resource::ResourceType MinigameResource(MinigameType type);
// The others are the second game of each resource.
bool IsDiceToss(MinigameType type);

// `types` names the transferable card types, with commas between them and no blanks.
bool IsTransferable(CardType type, std::string_view types);
// Whether such a card takes room among the player's development cards.
bool CountsAgainstLimit(CardType type, std::span<const std::string> nonInventoryCardTypes);

}  // namespace Orvex::Card
