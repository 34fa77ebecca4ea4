/*
 * Loads the table of one language at a time from shipped JSON and answers lookups from memory.
 * SetLanguage has to load a table before Localize can find a text; until then a key comes back as
 * itself. Names of languages are lowered on both sides of the comparison, and the lowered name is
 * also the file's name.
 */
#include "app/localization/LocalizerFromShippedAssets.h"

#include <nlohmann/json.hpp>

#include "engine/core/Log.h"
#include "engine/device/Json.h"
#include "engine/text/Culture.h"

namespace Corvane::Platform::Localization {

LocalizerFromShippedAssets::LocalizerFromShippedAssets(const Files& files, std::string tableId,
                                                       std::vector<std::string> supportedLanguages)
    : _folder(files.Shipped() / "tov-localization" / tableId),
      _supportedLanguages(std::move(supportedLanguages)) {
    for (std::string& language : _supportedLanguages) language = ToLower(language);
}

bool LocalizerFromShippedAssets::SetLanguage(std::string_view languageName) {
    std::string name = ToLower(languageName);
    if (name.empty() || _supportedLanguages.empty()) {
        Log::Error(name.empty() ? "Tried to set language to an empty string."
                                : "Please initialize the localizer with a table id and a list with at least "
                                  "one supported languages.");
        return false;
    }
    if (name == _currentLanguage) return true;
    if (std::find(_supportedLanguages.begin(), _supportedLanguages.end(), name) ==
        _supportedLanguages.end()) {
        Log::Warning(
            Format("Language {0} not supported. Falling back to {1}", name, _supportedLanguages.front()));
        name = _supportedLanguages.front();
    }
    _currentLanguage = name;
    const auto file = _folder / (name + ".json");
    const nlohmann::json table = LoadJson(file);
    // The table is const, and operator[] on a const object must not be asked for a missing member,
    // so contains has to come first.
    if (!table.is_object() || !table.contains("data") || !table["data"].is_array()) {
        Log::Warning(
            Format("Could not find localization file or file is empty!  Expected to find it at "
                   "'{0}'.Has the localization files been built to streaming assets folder?",
                   file.string()));
        return false;
    }
    DictArray texts;
    // Keys and texts alternate in the list. An entry that is no string becomes an empty one
    // instead of being left out, which would shift the pairs after it.
    for (const auto& text : table["data"]) texts.data.push_back(text.is_string() ? text : "");
    _texts = texts.ToDictionary();
    return true;
}

std::string LocalizerFromShippedAssets::Localize(std::string_view key) const {
    if (key.empty()) return "";
    const auto text = _texts.find(key);
    if (text != _texts.end()) return text->second;
    Log::Warning(Format("Unable to find entry for localization key '{0}'", key));
    return std::string(key);
}

}  // namespace Corvane::Platform::Localization
