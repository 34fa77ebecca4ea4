/*
 * Checks a nickname before it is sent and returns a message for the first rule it breaks, so the
 * order of the tests decides which message a player sees.
 */
#include "avatar/creation/NicknameRules.h"

#include "engine/text/Culture.h"

namespace Orvex {

// As the server counts them: what needs four bytes here counts twice.
static int Length(const std::string& text) {
    int length = 0;
    // Counts lead bytes and skips those that continue a character. A plain letter, a two-byte
    // letter and a four-byte emoji give 1 + 1 + 2 = 4, though they fill seven bytes.
    for (const char c : text) length += (c & 0xC0) != 0x80 ? 1 + ((c & 0xF8) == 0xF0) : 0;
    return length;
}

std::string NicknameWarning(const std::string& name, const std::string& confirmed, const std::string& present,
                            bool tutorial) {
    const int length = Length(name);
    if (length == 0 || (!tutorial && confirmed.empty())) return "Name and confirmed name are required.";
    if (length < 3) return "Name must be at least 3 characters.";
    if (length > 14) return "Name must be less than 15 characters.";
    if (!tutorial && name != confirmed) return "Name and confirmed name must match.";
    // Lower case, so that capitals make no difference to the names refused below.
    const std::string lower = ToLower(name);
    if (lower == "wendra" || lower == "tolky" || lower == "tolka") return "Nickname is not allowed.";
    if (!tutorial && name == present) return "New name must be different than original.";
    return "";
}

}  // namespace Orvex
