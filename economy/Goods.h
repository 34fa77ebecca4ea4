#pragma once

#include <span>
#include <string>

#include "protocol/Forward.h"
#include "runtime/data/Pieces.h"

namespace Engine {
class Stack;
}

namespace Orvex {

// Everything that is counted: its icon, how it is called, what is said of too little, and what it is for.
struct Good {
    Resource::ResourceType type;
    const char *icon, *name, *lack, *use;
};
std::span<const Good> AllGoods();
// Those that prices are made of: the five resources and gold.
std::span<const Good> PricedGoods();
const Good* GoodOf(Resource::ResourceType type);

// As the player reads it: whole cards of resources.
int Shown(const Good& good, const Resource::CurrencyProto& amounts);
std::string NumberText(int number);

// Fills a row with "18/12" for each part of a price; what the player lacks is red.
void ShowPrice(Engine::Stack& row, const Resource::CurrencyProto& price, const Resource::CurrencyProto& owned,
               int times = 1);
// The first of which there is too little; null when the price can be paid.
const Good* FindMissing(const Resource::CurrencyProto& price, const Resource::CurrencyProto& owned,
                        int times = 1);
// Pieces of a resource that a price still needs: only whole cards pay.
int MissingPieces(int needed, int owned);
// How many times the price can be paid, but no more than `most`.
int CountAffordable(const Resource::CurrencyProto& price, const Resource::CurrencyProto& owned, int most);

}  // namespace Orvex
