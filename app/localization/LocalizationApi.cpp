#include "app/localization/LocalizationApi.h"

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
    Utils::ReplaceAll(text, "\\n", "\n ");
    Utils::ReplaceAll(text, "\xEF\x82\xB0", "");
    Utils::ReplaceAll(text, "<sprite =", "<sprite=");
    return text;
}

// Keys are the same in small letters; an English text that stands for itself is not.
static std::string KeyOf(std::string_view id) {
    std::string capitals = ToUpper(id);
    return Utils::IsTextKey(capitals) ? capitals : std::string(id);
}

void LocalizationApi::OnCreate() {
    _db = std::make_unique<LocalizationDb>(Scope().Get<Files>());
    _db->GetAllTableItems([this](DatabaseRecord&& record) {
        Remember(record.Language, KeyOf(record.ObjectId), std::move(record.Text));
    });
    UseLanguage(kEnglish);
}

void LocalizationApi::Remember(std::string_view language, const std::string& key, std::string text) {
    if (language == kEnglish && Utils::IsTextKey(key)) _keys.try_emplace(text, key);
    auto known = _texts.find(language);
    if (known == _texts.end()) known = _texts.emplace(language, Table()).first;
    known->second.insert_or_assign(key, std::move(text));
}

ResponseTo<Method::GET_ALL_LOCALIZATION_TEXTS> LocalizationApi::GetAllLocalizationTexts(
    const std::string& language) {
    return Call<Method::GET_ALL_LOCALIZATION_TEXTS>([&](auto& request) { request.set_language(language); });
}

Task<bool> LocalizationApi::Populate(std::string language) {
    const auto reply = co_await GetAllLocalizationTexts(language);
    Merge(*reply);
    co_return reply->localization_texts_size() > 0;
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
            if (known != table->second.end() && known->second == record.Text) continue;
        }
        _db->SetItem(record);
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
    const auto find = [this](std::string_view key) {
        const auto found = _current->find(key);
        return found == _current->end() || found->second.empty() ? nullptr : &found->second;
    };
    if (key.size() == 32 && Utils::IsTextKey(key)) return find(key);
    const std::string own = KeyOf(key);
    if (const std::string* text = find(own)) return text;
    const auto english = _keys.find(own);
    return english != _keys.end() && own == ToUpper(own) ? find(english->second) : nullptr;
}

}  // namespace Orvex::PlatformAPI
