#include "runtime/text/ReplaceText.h"

#include "engine/text/Culture.h"

namespace Orvex::Utils {

std::string ReplaceIgnoringCase(std::string text, std::string_view oldValue, std::string_view newValue) {
    if (oldValue.empty()) return text;
    for (const std::string& spelling :
         {std::string(oldValue), Engine::ToUpper(oldValue), Engine::ToTitleCase(Engine::ToLower(oldValue))})
        for (size_t at = 0; (at = text.find(spelling, at)) != text.npos; at += newValue.size())
            text.replace(at, spelling.size(), newValue);
    return text;
}

}  // namespace Orvex::Utils
