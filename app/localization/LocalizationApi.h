#pragma once

#include "app/localization/LocalizationDb.h"
#include "protocol/Forward.h"
#include "rpc/BasePlatformApi.h"
#include "rpc/calls/Game.h"

namespace Orvex::PlatformAPI {

// The translated texts: from the database at first, then as the server has them.
class LocalizationApi : public BasePlatformApi {
public:
    void OnCreate() override;

    ResponseTo<Method::GET_ALL_LOCALIZATION_TEXTS> GetAllLocalizationTexts(const std::string& language);
    // Only those of a kind, such as "CARD".
    ResponseTo<Method::GET_ALL_LOCALIZATION_TEXTS> GetAllLocalizationTextsByType(const std::string& language,
                                                                                 const std::string& type);
    // Those with these keys as the server has them now, the first of each; none when it doesn't answer.
    Task<std::vector<Localization::LocalizationTextProto>> GetLocalizationsForKeys(
        std::vector<std::string> keyIds, std::string language);
    // Brings in the server's texts of a language; false without an answer.
    Task<bool> Populate(std::string language);

    bool HasTexts(std::string_view language) const { return _texts.contains(language); }
    // False without texts in it: then the old language stays.
    bool UseLanguage(std::string_view language);
    // In the language in use, by key or English text; null when there is none.
    const std::string* FindValue(std::string_view key) const;

    // Keys of texts that are needed before anybody is signed in, gathered by tools. Saving adds them to the
    // list in the data folder, which says which texts to ship.
    std::vector<std::string> preLoginKeys;
    void SavePreLoginKeys() const;

private:
    struct Hash : std::hash<std::string_view> {
        using is_transparent = void;
    };
    using Table = std::unordered_map<std::string, std::string, Hash, std::equal_to<>>;  // by key

    void Merge(const Localization::GetAllLocalizationTextsResponseProto& reply);
    void Remember(std::string_view language, const std::string& key, std::string text);

    std::unique_ptr<LocalizationDb> _db;
    std::map<std::string, Table, std::less<>> _texts;  // by language
    // By English line. Where several say the same, the one whose digits were made from it, or else the first.
    Table _keys;
    const Table* _current = nullptr;
};

}  // namespace Orvex::PlatformAPI
