#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

// Settings per level, rarity or step are texts of comma-separated numbers. They read the same in every
// language; an entry that is no number counts as 0.
namespace Orvex {

// For a level, counted from 1. The last entry holds for all higher levels; where a level has no number, the
// nearest lower one holds.
int32_t LevelValue(std::string_view text, int32_t level);

// By index; past the end, the last one.
int32_t ListValue(std::string_view text, int32_t index = 0);
float ListNumber(std::string_view text, int32_t index = 0);
std::vector<int32_t> ListValues(std::string_view text);

}  // namespace Orvex
