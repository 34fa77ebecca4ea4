#pragma once

#include <cstdint>
#include <string>

namespace Orvex::UI::RarityColors {

// The style of what is framed in the colour of a rarity: "isRare". Beyond the highest there is no other.
std::string Frame(uint32_t rarity);

}  // namespace Orvex::UI::RarityColors
