#pragma once

#include <string>

namespace Orvex {

// Translations mark what stands out with <tag> and <off>: turns that into markup.
std::string SwapHighlights(std::string text);

}  // namespace Orvex
