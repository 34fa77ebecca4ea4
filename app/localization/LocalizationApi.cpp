/*
 * Keeps the translated texts in memory, one table per language, and answers lookups from the table
 * in use. OnCreate fills the tables from the database and picks English; Populate then asks the
 * server for a language and merges what differs into both database and memory. _current points
 * into _texts, whose map nodes stay in place when languages are added, so the pointer stays good
 * after a merge. _keys leads from an English line to its key, which lets callers ask in English
 * for a text in another language.
 */
#include "app/localization/LocalizationApi.h"

#include "engine/core/Log.h"
#include "engine/device/Files.h"
#include "engine/text/Culture.h"
#include "protocol/platform/Localization.pb.h"
#include "runtime/text/ReplaceText.h"
#include "runtime/text/TextKey.h"

namespace Orvex::PlatformAPI {

static constexpr std::string_view kEnglish = "English";

// The server writes quotes and line breaks with backslashes, and marks that the game's fonts don't have.
static std::string Clean(std::string text) {
    Utils::ReplaceAll(text, "\\\"", "\"");
    // The two characters backslash and n become a line break followed by a space.
    Utils::ReplaceAll(text, "\\n", "\n ");
    Utils::ReplaceAll(text, "\xEF\x82\xB0", "");
    Utils::ReplaceAll(text, "<sprite =", "<sprite=");
    return text;
}

void LocalizationApi::OnCreate() {
    _db = std::make_unique<LocalizationDb>(Scope().Get<Files>());
    _db->GetAllTableItems([this](DatabaseRecord&& record) {
        Remember(record.Language, KeyOf(record.ObjectId), std::move(record.Text));
    });
    UseLanguage(kEnglish);
}

void LocalizationApi::SavePreLoginKeys() const {
    const auto file = Scope().Get<Files>().Data() / "Localization/Database/PreLogin.json";
    const std::string before = Files::Read(file).value_or("");
    std::vector<std::string> keys;
    const auto add = [&](std::string_view key) {
        // The trimmed key is both looked for and stored, so "B " after "B" adds nothing.
        if (std::find(keys.begin(), keys.end(), key = Trimmed(key)) == keys.end()) keys.emplace_back(key);
    };
    // Known keys go first and keep their order: a list of A and B, with B and C gathered, becomes
    // A, B, C.
    std::istringstream known(before);
    for (std::string line; std::getline(known, line);) add(line);
    for (const std::string& key : preLoginKeys) add(key);
    std::string list;
    for (const std::string& key : keys) list += key + "\n";
    if (list != before && Files::Write(file, list))
        Log::Warning("Saved [" + file.filename().string() + "] to " + file.string());
}

void LocalizationApi::Remember(std::string_view language, const std::string& key, std::string text) {
    if (language == kEnglish && Utils::IsTextKey(key)) {
        // When the English text of a key changes, its old line keeps this entry, so asking by the
        // old wording finds the new text.
        const auto [line, isNew] = _keys.try_emplace(text, key);
        if (!isNew && Utils::GenerateTextKey(text) == key) line->second = key;
    }
    auto known = _texts.find(language);
    if (known == _texts.end()) known = _texts.emplace(language, Table()).first;
    known->second.insert_or_assign(key, std::move(text));
}

ResponseTo<Method::GET_ALL_LOCALIZATION_TEXTS> LocalizationApi::GetAllLocalizationTexts(
    const std::string& language) {
    return Call<Method::GET_ALL_LOCALIZATION_TEXTS>([&](auto& request) { request.set_language(language); });
}

ResponseTo<Method::GET_ALL_LOCALIZATION_TEXTS> LocalizationApi::GetAllLocalizationTextsByType(
    const std::string& language, const std::string& type) {
    return Call<Method::GET_ALL_LOCALIZATION_TEXTS>([&](auto& request) {
        request.set_language(language);
        request.set_type(type);
    });
}

Task<std::vector<Localization::LocalizationTextProto>> LocalizationApi::GetLocalizationsForKeys(
    std::vector<std::string> keyIds, std::string language) {
    std::set<std::string, std::less<>> wanted(keyIds.begin(), keyIds.end());
    const auto reply = co_await GetAllLocalizationTexts(language);
    std::vector<Localization::LocalizationTextProto> texts;
    // erase succeeds once per key, so repeats in the reply are dropped; ids are compared as the
    // server writes them, without KeyOf.
    for (const auto& text : reply->localization_texts())
        if (wanted.erase(text.object_id())) texts.push_back(text);
    co_return texts;
}

Task<bool> LocalizationApi::Populate(std::string language) {
    const auto reply = co_await GetAllLocalizationTexts(language);
    Merge(*reply);
    // True means that an answer came, even one without texts.
    co_return !reply.IsLost();
}

void LocalizationApi::Merge(const Localization::GetAllLocalizationTextsResponseProto& reply) {
    if (reply.localization_texts().empty()) return;
    _db->OpenQueue();
    for (const auto& entry : reply.localization_texts()) {
        DatabaseRecord record{entry.id(),   KeyOf(entry.object_id()), entry.name(),
                              entry.type(), entry.language(),         Clean(entry.text())};
        const auto table = _texts.find(entry.language());
        if (table != _texts.end()) {
            const auto known = table->second.find(record.ObjectId);
            // The cleaned text is compared, as that is the form in which texts are stored; an
            // unchanged one costs no write.
            if (known != table->second.end() && known->second == record.Text) continue;
        }
        _db->SetItem(record);
        // Comes last because it moves the text out of the record that SetItem has to write.
        Remember(record.Language, record.ObjectId, std::move(record.Text));
    }
    _db->CloseQueue();
}

bool LocalizationApi::UseLanguage(std::string_view language) {
    const auto table = _texts.find(language);
    if (table == _texts.end()) return false;
    _current = &table->second;
    return true;
}

const std::string* LocalizationApi::FindValue(std::string_view key) const {
    if (!_current) return nullptr;
    // An empty translation counts as none, so that callers can fall back on something else.
    const auto find = [this](std::string_view key) {
        const auto found = _current->find(key);
        return found == _current->end() || found->second.empty() ? nullptr : &found->second;
    };
    if (const std::string* text = find(key)) return text;
    // A known English line settles the search: without a text for its key in this language the
    // answer is null, and no other form is tried.
    if (const auto line = _keys.find(key); line != _keys.end()) return find(line->second);
    // What is left may be a key in small letters, which the tables hold in capitals.
    const std::string capitals = ToUpper(key);
    if (Utils::IsTextKey(capitals)) return find(capitals);
    // A text in capitals is asked for by its old form, whatever it says now.
    return key == capitals && key != ToLower(key) ? find(Utils::GenerateTextKey(key)) : nullptr;
}

}  // namespace Orvex::PlatformAPI
