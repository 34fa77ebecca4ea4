#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace Orvex::Localization {

// Makes the database of texts that is shipped with the game, out of a JSON file for each language.
class PreLoginTranslationAsset {
public:
    // Keys or English texts. When there are any, only these are shipped.
    std::vector<std::string> ObjectIds;
    // Adds the lines that are not there yet.
    void AddToList(std::string_view textList);

    // False when it can't be written; what was there before stays then.
    bool GenerateDb(const std::filesystem::path& textFolder, const std::filesystem::path& database) const;

private:
    using Table = std::map<std::string, std::string>;
    // The key under which the English file has it.
    static std::string KeyOf(const std::string& objectId, const Table& english);
};

}  // namespace Orvex::Localization
