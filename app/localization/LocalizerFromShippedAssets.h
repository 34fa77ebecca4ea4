#pragma once

#include "app/localization/DictArray.h"
#include "engine/device/Files.h"
#include "engine/text/Format.h"

namespace Corvane::Platform::Localization {

// The texts of one of the maker's packages: a table for each language, shipped as
// tov-localization/<table>/<language>.json, which is {"data": [key, text, key, text...]}.
class LocalizerFromShippedAssets {
public:
    LocalizerFromShippedAssets(const Files& files, std::string tableId,
                               std::vector<std::string> supportedLanguages);

    // A language that is not supported becomes the first that is. False when there are no texts in it.
    bool SetLanguage(std::string_view languageName);
    const std::string& CurrentLanguage() const { return _currentLanguage; }

    // The key itself when it has no text.
    std::string Localize(std::string_view key) const;
    template <class... Args>
    std::string LocalizeFormat(std::string_view key, const Args&... args) const {
        return FormatForeign(Localize(key), args...);
    }
    bool HasKey(std::string_view key) const { return _texts.contains(key); }

private:
    std::filesystem::path _folder;
    std::vector<std::string> _supportedLanguages;
    std::string _currentLanguage;
    DictArray::Dictionary _texts;
};

}  // namespace Corvane::Platform::Localization
