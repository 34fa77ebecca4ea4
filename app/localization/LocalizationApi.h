#pragma once

#include "app/localization/LocalizationDb.h"
#include "rpc/BasePlatformApi.h"

namespace Orvex::PlatformAPI {

// The translated texts: from the database at first, then as the server has them.
class LocalizationApi : public BasePlatformApi {
public:
    void OnCreate() override;

    ResponseTo<Method::GET_ALL_LOCALIZATION_TEXTS> GetAllLocalizationTexts(const std::string& language);
    // Brings in the server's texts of a language; true when there were any.
    Task<bool> Populate(std::string language);

    bool HasTexts(std::string_view language) const { return _texts.contains(language); }
    // False without texts in it: then the old language stays.
    bool UseLanguage(std::string_view language);
    // In the language in use, by key or English text; null when there is none.
    const std::string* FindValue(std::string_view key) const;

private:
    struct Hash : std::hash<std::string_view> {
        using is_transparent = void;
    };
    using Table = std::unordered_map<std::string, std::string, Hash, std::equal_to<>>;  // by key

    void Merge(const Localization::GetAllLocalizationTextsResponseProto& reply);
    void Remember(std::string_view language, const std::string& key, std::string text);

    std::unique_ptr<LocalizationDb> _db;
    std::map<std::string, Table, std::less<>> _texts;  // by language
    Table _keys;                                       // by English text
    const Table* _current = nullptr;
};

}  // namespace Orvex::PlatformAPI
