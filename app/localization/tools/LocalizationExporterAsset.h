#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace Orvex::Localization {

// A text on its way to the translators.
struct LocalizationJsonTracker {
    std::string Key, Text;
    std::string JsonText;   // as CrowdinJsonUtility writes it
    std::string Path = {};  // the file that says it
    int lineNumber = 0;
    bool MarkForDeletion = false;
};

// The list of those texts, and their file.
class LocalizationExporterAsset {
public:
    explicit LocalizationExporterAsset(std::filesystem::path dataFolder)
        : _dataFolder(std::move(dataFolder)) {}

    std::vector<LocalizationJsonTracker> JsonTrackers;

    // Those whose text begins so, as far as the last UpdateSearch knows them.
    std::vector<const LocalizationJsonTracker*> Find(std::string_view beginning) const;
    void UpdateSearch();
    // Drops those that are marked.
    void Delete();
    // Drops those that are no JSON, with a line in the log, and indents the others.
    void Validate();
    // Takes the texts from the JSON, where translators may have mended them.
    void UpdateContent();
    void DebugInvalidItems() const;
    // Validates; then everything is in LocalizationOutput/Localization_Strings.json.
    bool SaveToJson();

    bool WriteToDataPath(std::string_view text, const std::string& fileName, const std::string& folder) const;
    static bool IsValidJson(std::string_view input);

private:
    std::filesystem::path _dataFolder;
    std::multimap<std::string, size_t, std::less<>> _search;  // by the text's beginning
};

}  // namespace Orvex::Localization
