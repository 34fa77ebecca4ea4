#pragma once

#include <string>

#include "protocol/Forward.h"

namespace Orvex::PlatformAPI {
class LocalizationManager;
}

namespace Orvex {

class GameMasterTemplateUpdate;

// Each line with a large dot before it; a single one keeps those that it has.
std::string WithBullets(const std::string& text);
// What a card does, in the player's language.
std::string DescriptionOf(const Card::CardProto& card, const PlatformAPI::LocalizationManager& texts,
                          const GameMasterTemplateUpdate& gameMaster);
// The key of "Rare".
const char* RarityKey(int rarity);

}  // namespace Orvex
