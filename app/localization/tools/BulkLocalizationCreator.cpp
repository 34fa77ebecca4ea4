/*
 * Turns lists of texts into Crowdin entries. The Create methods append to BulkItems, with each
 * text as its own key. ExportJson then sends every item through GetJson, which builds the entry
 * and enters it in the exporter's JsonTrackers, and writes the joined entries to a file of their
 * own.
 */
#include "app/localization/tools/BulkLocalizationCreator.h"

#include "app/localization/tools/CrowdinJsonUtility.h"
#include "engine/core/Log.h"
#include "engine/device/Files.h"
#include "runtime/text/ReplaceText.h"

namespace Orvex::Localization {

// Also a path that was copied with its quotation marks.
static std::string Read(std::string path) {
    if (path.size() > 1 && path.front() == '"' && path.back() == '"') path = path.substr(1, path.size() - 2);
    auto text = Files::Read(path);
    if (!text) throw std::runtime_error("there is no file " + path);
    // The [STOP] split looks for a bare \n on both sides, so a file with \r\n would not be cut
    // without this.
    Utils::ReplaceAll(*text, "\r\n", "\n");
    return std::move(*text);
}

// Empty pieces stay: "a,,b" gives "a", "" and "b". The separator must not be empty, or the loop
// would never end.
static std::vector<std::string> Split(std::string_view text, std::string_view at) {
    std::vector<std::string> pieces;
    for (;;) {
        const size_t end = text.find(at);
        pieces.emplace_back(text.substr(0, end));
        if (end == text.npos) return pieces;
        text.remove_prefix(end + at.size());
    }
}

static bool IsBlank(std::string_view text) { return text.find_first_not_of(" \t\n") == text.npos; }

void BulkLocalizationCreator::CreateItemFromCommaString(std::string_view commaString) {
    for (std::string& piece : Split(commaString, ",")) Add(std::move(piece));
}

void BulkLocalizationCreator::CreateItemsFromFile(std::string pathToFile) {
    for (std::string& line : Split(Read(std::move(pathToFile)), "\n"))
        if (!IsBlank(line)) Add(std::move(line));
}

void BulkLocalizationCreator::CreateItemsFromFileWithStopAttributes(std::string pathToFile) {
    for (std::string& piece : Split(Read(std::move(pathToFile)), "\n[STOP]\n")) {
        // Marks at either end of the file, or two in a row, outlast the split:
        // "a\n[STOP]\n[STOP]\nb" leaves "[STOP]\nb". The bare mark comes last, so that a line
        // break beside it goes too.
        for (const char* left : {"\n[STOP]", "[STOP]\n", "[STOP]"}) Utils::ReplaceAll(piece, left, "");
        if (!IsBlank(piece)) Add(std::move(piece));
    }
}

std::string BulkLocalizationCreator::GetJson(const std::string& key, const std::string& content) {
    const std::string& id = key.empty() ? content : key;
    std::string entry = GetCrowdinJsonFromString(id, content, BulkLocalizationType);
    // The same text under another key counts as new.
    const bool isKnown = std::ranges::any_of(
        _exporter.JsonTrackers, [&](const auto& item) { return item.Text == content && item.Key == id; });
    if (isKnown)
        Log::Warning("Item already exists. [" + id + "]");
    else
        _exporter.JsonTrackers.push_back({.Key = id, .Text = content, .JsonText = entry});
    return entry;
}

bool BulkLocalizationCreator::ExportJson() {
    std::vector<std::string> entries;
    for (const auto& [key, content] : BulkItems) entries.push_back(GetJson(key, content));
    // GetJson adds to JsonTrackers without touching the search, so it is rebuilt once here.
    _exporter.UpdateSearch();
    return _exporter.WriteToDataPath(JoinCrowdinEntries(entries), "Bulk-Items_Localization_Strings",
                                     "LocalizationOutput/Add/");
}

}  // namespace Orvex::Localization
