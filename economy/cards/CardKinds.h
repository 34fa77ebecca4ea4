#pragma once

#include "economy/EconomySignals.h"
#include "protocol/Forward.h"

namespace Orvex {

class InventoryManager;

// Where it lies in the backpack.
enum class CardTab { Buildings, Games, Special };

// What is different from kind to kind of card.
struct CardKind {
    Card::CardType type;
    const char* id;  // only this card of the type, if any
    CardTab tab;
    CardUse use;
    const char* picture;  // empty: that of its building, or of its game
    const char* look;     // style of the picture
    const char* says;     // under the picture of a single card
};
// The first that fits: special cards stand before the rest of their type.
const CardKind& KindOf(const Card::CardProto& card);
// Made of resources, to become a building.
bool IsCrafted(const Card::CardProto& card);
// Placed now, it would move a settlement that the player has.
bool IsMove(const Card::CardProto& card, const InventoryManager& held);
const char* UseText(CardUse use);
// A key or a text: both are looked up in the player's language.
const std::string& TitleOf(const Card::CardProto& card);
// What tells cards of one kind apart: the resource of a game, what a boost is for. Empty for the rest.
std::string MarkOf(const Card::CardProto& card);
// The style of a frame in the colour of its rarity, and the icon with its pips.
std::string FrameOf(const Card::CardProto& card);
std::string RankOf(const Card::CardProto& card);

}  // namespace Orvex
