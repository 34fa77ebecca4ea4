#pragma once

#include <string>
#include <vector>

#include "protocol/Forward.h"

namespace Engine {
class Container;
class Stack;
}  // namespace Engine

namespace Orvex {

// A part of some rewards, as the player reads it.
struct Gift {
    std::string icon, text;
};
// Leaves out what there is none of.
void AddGift(std::vector<Gift>& gifts, std::string icon, int amount, Resource::ResourceType type = {});
void AddGifts(std::vector<Gift>& gifts, const Resource::CurrencyProto& amounts);

// At most: what is drawn by lot counts with all that it can bring. Each card has its picture; one that isn't
// known is a surprise, like those that are drawn.
std::vector<Gift> GiftsOf(Engine::Container& scope, const Loot::LootPackageProto& loot);
// With what a quest gives beside its package, which may be null.
std::vector<Gift> GiftsOf(Engine::Container& scope, const Loot::LootPackageProto* loot,
                          const Quest::QuestRewardsProto& rewards);
// A chip for each.
void ShowGifts(Engine::Stack& row, const std::vector<Gift>& gifts);

}  // namespace Orvex
