/*
 * Replaces text in place, and on top of that in three spellings of the same word.
 */
#include "runtime/text/ReplaceText.h"

#include "engine/text/Culture.h"

namespace Orvex::Utils {

void ReplaceAll(std::string& text, std::string_view oldValue, std::string_view newValue) {
    // An empty text is found at every position, so the search would not get past it.
    if (oldValue.empty()) return;
    // Steps over the inserted text; otherwise replacing "a" with "aa" would never end.
    for (size_t at = 0; (at = text.find(oldValue, at)) != text.npos; at += newValue.size())
        text.replace(at, oldValue.size(), newValue);
}

std::string ReplaceIgnoringCase(std::string text, std::string_view oldValue, std::string_view newValue) {
    // For "fire" these are "fire", "FIRE" and "Fire"; "fIRE" stays.
    for (const std::string& spelling :
         {std::string(oldValue), Engine::ToUpper(oldValue), Engine::ToTitleCase(Engine::ToLower(oldValue))})
        ReplaceAll(text, spelling, newValue);
    return text;
}

}  // namespace Orvex::Utils
