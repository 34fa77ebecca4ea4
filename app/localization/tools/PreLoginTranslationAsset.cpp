/*
 * Builds a database from one JSON table per language, in a folder beside the target, and then
 * moves it over the target. All languages are read before anything is written. ObjectIds picks the
 * rows, and KeyOf turns an English text into the key by which the other languages are searched.
 */
#include "app/localization/tools/PreLoginTranslationAsset.h"

#include <nlohmann/json.hpp>

#include "app/localization/LocalizationDb.h"
#include "app/localization/LocalizationManager.h"
#include "engine/core/Log.h"
#include "engine/device/Files.h"
#include "engine/device/Json.h"
#include "engine/text/Culture.h"
#include "runtime/math/FirstOrNull.h"
#include "runtime/text/TextKey.h"

namespace Orvex::Localization {

void PreLoginTranslationAsset::AddToList(std::string_view textList) {
    for (size_t start = 0; start < textList.size();) {
        // The last line may lack a line break, so it ends where the list does.
        const size_t end = std::min(textList.find('\n', start), textList.size());
        const std::string_view line = Trimmed(textList.substr(start, end - start));
        if (!line.empty() && !std::ranges::count(ObjectIds, line)) ObjectIds.emplace_back(line);
        start = end + 1;
    }
}

std::string PreLoginTranslationAsset::KeyOf(const std::string& objectId, const Table& english) {
    if (Utils::IsTextKey(objectId)) return objectId;
    const auto* known = FirstOrNull(english, [&](const auto& row) { return row.second == objectId; });
    // An unknown text comes back as it is and then serves as the key.
    return known ? known->first : objectId;
}

bool PreLoginTranslationAsset::GenerateDb(const std::filesystem::path& textFolder,
                                          const std::filesystem::path& database) const {
    using PlatformAPI::LocalizationDb;
    std::map<std::string, Table> texts;
    // A language without a file is left out, but a file that holds no object stops everything.
    for (const std::string& language : PlatformAPI::LocalizationManager::LanguageLabels())
        if (const auto file = textFolder / (language + ".json"); std::filesystem::exists(file)) {
            const auto json = LoadJson(file);
            if (!json.is_object()) return false;
            texts[language] = json.get<Table>();
        }

    const std::filesystem::path fresh = database.string() + ".new";
    // An earlier run that failed may have left its folder.
    std::filesystem::remove_all(fresh);
    {
        // The block ends the life of db before its file is moved.
        LocalizationDb db(Files(fresh, fresh / "nothing shipped"));
        db.OpenQueue();
        bool good = true;
        const auto write = [&](const std::string& language, const std::string& key, const std::string& text) {
            // After the first failure nothing more is written.
            good = good && db.SetItem({language + "/" + key, key, key, "PRE_BUILT", language, text});
        };
        for (const auto& [language, table] : texts) {
            if (ObjectIds.empty())
                for (const auto& [key, text] : table) write(language, key, text);
            for (const std::string& id : ObjectIds) {
                // Without an English file this adds an empty table, which a std::map allows while
                // the loop runs.
                const auto found = table.find(KeyOf(id, texts["English"]));
                if (found == table.end())
                    Log::Warning("[" + language + "] - [" + id + "] NOT FOUND");
                else
                    write(language, found->first, found->second);
            }
        }
        db.CloseQueue();
        if (!good) return false;
    }
    std::error_code failure;
    // Replaces an existing file, and reports a failure in the error code instead of throwing.
    std::filesystem::rename(fresh / LocalizationDb::kName, database, failure);
    if (failure) Log::Error(database.string() + ": " + failure.message());
    std::filesystem::remove_all(fresh);
    return !failure;
}

}  // namespace Orvex::Localization
