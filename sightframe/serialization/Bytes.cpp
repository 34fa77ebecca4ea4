/*
 * Turns raw bytes into text, sending them through ICU's UTF-16 and back when they aren't plain
 * ASCII.
 */
#include "sightframe/serialization/Bytes.h"

#include <unicode/unistr.h>

namespace Sightframe {

std::string ToText(BytesView bytes) {
    const std::string_view chars = AsChars(bytes);
    if (std::ranges::all_of(chars, [](char c) { return c >= 0; })) return std::string(chars);
    std::string text;
    return icu::UnicodeString::fromUTF8(chars).toUTF8String(text);
}

}  // namespace Sightframe
