/*
 * Keeps the collected texts, each with its JSON entry, and writes them to one file. JsonTrackers
 * can be changed from outside, while _search holds positions in it, so UpdateSearch has to follow
 * such a change before Find is right. SaveToJson validates, joins and writes; UpdateContent goes
 * the other way and reads Text back out of JsonText.
 */
#include "app/localization/tools/LocalizationExporterAsset.h"

#include <nlohmann/json.hpp>

#include "app/localization/tools/CrowdinJsonUtility.h"
#include "engine/core/Log.h"
#include "engine/device/Files.h"

namespace Orvex::Localization {

using nlohmann::ordered_json;

static bool IsBlank(std::string_view text) { return text.find_first_not_of(" \t\r\n") == text.npos; }
// An entry is a member without braces, which the parser takes only inside an object.
static std::string Wrapped(std::string_view entry) { return "{" + std::string(entry) + "}"; }

bool LocalizationExporterAsset::IsValidJson(std::string_view input) {
    if (IsBlank(input)) return false;
    // A text with this sign passes unparsed, so later code must still expect entries that don't
    // parse.
    if (input.find("\u00A9") != input.npos) return true;
    try {
        return !ordered_json::parse(Wrapped(input)).is_discarded();
    } catch (const ordered_json::exception& failure) {
        Log::Error(failure.what() + ("\n" + Wrapped(input)));
        return false;
    }
}

void LocalizationExporterAsset::UpdateSearch() {
    // Longer texts are known by their first 1000 bytes, so Find gets nothing for a longer
    // beginning.
    constexpr size_t kLongest = 1000;
    _search.clear();
    for (size_t i = 0; i < JsonTrackers.size(); ++i)
        _search.emplace(JsonTrackers[i].Text.substr(0, kLongest), i);
}

std::vector<const LocalizationJsonTracker*> LocalizationExporterAsset::Find(
    std::string_view beginning) const {
    std::vector<const LocalizationJsonTracker*> found;
    // Texts with the same beginning stand together in sorted order: "Wol" starts at "Wolf", passes
    // "Wolves" and ends at "Wood". The pointers hold only until JsonTrackers changes.
    for (auto at = _search.lower_bound(beginning); at != _search.end() && at->first.starts_with(beginning);
         ++at)
        if (at->second < JsonTrackers.size()) found.push_back(&JsonTrackers[at->second]);
    return found;
}

void LocalizationExporterAsset::Delete() {
    std::erase_if(JsonTrackers, [](const auto& item) { return item.MarkForDeletion; });
    UpdateSearch();
}

void LocalizationExporterAsset::Validate() {
    std::erase_if(JsonTrackers, [](const auto& item) { return !IsValidJson(item.JsonText); });
    for (auto& item : JsonTrackers) {
        const auto entry = ordered_json::parse(Wrapped(item.JsonText), nullptr, false);
        if (!entry.is_discarded()) {
            const std::string pretty = entry.dump(2);
            // Takes off the braces that Wrapped added, so that the entry can be joined or wrapped
            // again.
            item.JsonText = pretty.substr(1, pretty.size() - 2);
        }
        if (IsBlank(item.Key)) item.Key = item.Text;
    }
    UpdateSearch();
}

void LocalizationExporterAsset::UpdateContent() {
    for (auto& item : JsonTrackers) {
        const auto entry = ordered_json::parse(Wrapped(item.JsonText), nullptr, false);
        const bool isEntry = entry.is_object() && !entry.empty() && entry.begin()->is_object();
        // The first member's message counts. An entry that doesn't parse leaves an empty Text.
        item.Text = isEntry ? entry.begin()->value("message", "") : "";
    }
    UpdateSearch();
}

void LocalizationExporterAsset::DebugInvalidItems() const {
    for (const auto& item : JsonTrackers)
        if (!IsValidJson(item.JsonText)) Log::Error("NOT VALID: " + item.Key + "\n" + item.Text);
}

bool LocalizationExporterAsset::SaveToJson() {
    Validate();
    std::vector<std::string> entries;
    for (const auto& item : JsonTrackers) entries.push_back(item.JsonText);
    const std::string file = JoinCrowdinEntries(entries);
    // An entry that passed unparsed can make the whole file unreadable for the parser; it is then
    // written as joined, without indenting.
    const auto all = ordered_json::parse(file, nullptr, false);
    return WriteToDataPath(all.is_discarded() ? file : all.dump(2), "Localization_Strings",
                           "LocalizationOutput/");
}

bool LocalizationExporterAsset::WriteToDataPath(std::string_view text, const std::string& fileName,
                                                const std::string& folder) const {
    // The folder must be relative, as an absolute one would replace _dataFolder.
    const auto path = _dataFolder / folder / (fileName + ".json");
    if (!Files::Write(path, text)) return false;
    Log::Info("Saved [" + fileName + ".json] to " + path.string());
    return true;
}

}  // namespace Orvex::Localization
