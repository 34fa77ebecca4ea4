/*
 * Turns the two marks used in translations into bold, coloured markup by plain replacement.
 */
#include "runtime/text/Highlights.h"

#include "runtime/text/ReplaceText.h"

namespace Orvex {

std::string SwapHighlights(std::string text) {
    Utils::ReplaceAll(text, "<tag>", "<b><color=#D26818>");
    Utils::ReplaceAll(text, "<off>", "</b></color>");
    return text;
}

}  // namespace Orvex
