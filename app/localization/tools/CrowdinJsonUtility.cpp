/*
 * Writes texts as JSON members for Crowdin by filling a fixed pattern, without a JSON library. The
 * overloads differ in what they clean and what serves as the key, and each ends in Entry.
 * JoinCrowdinEntries puts the braces around the members, which are no JSON documents by
 * themselves.
 */
#include "app/localization/tools/CrowdinJsonUtility.h"

#include "engine/text/Format.h"
#include "runtime/text/ReplaceText.h"

namespace Orvex::Localization {

static std::string Clean(std::string message, bool removeQuotes = true, bool removeLineBreaks = true) {
    if (removeQuotes) {
        // Outer quotes go before the escaping, otherwise they would become part of the text: "Say
        // "hi"" gives Say \"hi\".
        if (message.size() > 1 && message.front() == '"' && message.back() == '"')
            message = message.substr(1, message.size() - 2);
        Utils::ReplaceAll(message, "\"", "\\\"");
    }
    if (removeLineBreaks) Utils::ReplaceAll(message, "\n", "\\n");
    return message;
}

static std::string Entry(std::string_view id, std::string_view message, std::string_view type,
                         std::string_view fieldName) {
    // The doubled backslashes in the description leave a JSON escape in the file, while a plain \n
    // is a real line break there.
    return Format(Culture::Invariant(),
                  "\"{0}|{1}|{2}\": {{\n\"message\":\"{3}\",\n"
                  "\"description\": \"Type: {0}\\nObject ID: {1}\\nField Name: {2}\"\n}}",
                  type, id, fieldName, message);
}

std::string GetCrowdinJsonFromString(std::string_view key, std::string localizationContent,
                                     std::string_view type, std::string_view fieldName) {
    // A text that stands for its own key may have quotes and lines as well.
    return Entry(Clean(std::string(key)), Clean(std::move(localizationContent)), type, fieldName);
}

std::string GetCrowdinJsonFromString(std::string_view key, std::string localizationContent, bool removeQuotes,
                                     bool removeLineBreaks) {
    // The key goes in as it is, so it must already be fit for a JSON string.
    return Entry(key, Clean(std::move(localizationContent), removeQuotes, removeLineBreaks), "PRE_BUILT",
                 "Title");
}

std::string GetCrowdinJsonFromString(const std::string& localizationContent) {
    const std::string message = Clean(localizationContent);
    return Entry(message, message, "PRE_BUILT", "Title");
}

std::string JoinCrowdinEntries(std::span<const std::string> entries) {
    std::string file = "{\n";
    // The address tells the first entry, which gets no comma before it. An empty list gives an
    // empty object.
    for (const std::string& entry : entries) file += (&entry == entries.data() ? "" : ",\n") + entry;
    return file + "\n}";
}

}  // namespace Orvex::Localization
