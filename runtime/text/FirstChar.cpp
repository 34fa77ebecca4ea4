/*
 * Raises the first letter of a text; title case lowers the whole text beforehand.
 */
#include "runtime/text/FirstChar.h"

#include "engine/text/Culture.h"

namespace Orvex::Utils {

std::string FirstCharToUpper(std::string_view text) {
    if (text.empty()) throw std::invalid_argument("input cannot be empty");
    // Takes in the bytes that continue the first letter, so a letter of several bytes is raised as
    // a whole.
    const auto second = std::find_if_not(text.begin() + 1, text.end(), Engine::ContinuesLetter);
    return Engine::ToUpper({text.begin(), second}).append(second, text.end());
}

std::string FirstCharTitleCase(std::string_view text) { return FirstCharToUpper(Engine::ToLower(text)); }

}  // namespace Orvex::Utils
