#pragma once

#include <cstddef>
#include <iterator>
#include <string_view>

namespace Orvex::Localization::SystemLanguageConverter {

// The culture code of a device's language, which is a number there; empty for an unknown one.
constexpr std::string_view GetSystemLanguageCultureCode(int language) {
    constexpr std::string_view kCodes[] = {
        "af", "ar", "eu", "be", "bg", "ca", "zh-CN", "cs", "da", "nl", "en", "et", "fo",      "fi",
        "fr", "de", "el", "he", "hu", "is", "id",    "it", "ja", "ko", "lv", "lt", "no",      "pl",
        "pt", "ro", "ru", "hr", "sk", "sl", "es",    "sv", "th", "tr", "uk", "vi", "zh-hans", "zh-hant"};
    return size_t(language) < std::size(kCodes) ? kCodes[language] : std::string_view();
}

}  // namespace Orvex::Localization::SystemLanguageConverter
