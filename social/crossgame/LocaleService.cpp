/*
 * Answers which language, country, time zone and culture the device has. A debug string that is
 * set wins over the device, and a fixed fallback stands in where the device gives nothing usable.
 * The language goes through one table: Language turns the device's code into a name, LanguageCode
 * turns that name back into a code, and CurrentCultureInfo builds on the code and the country.
 * That last answer is kept in _cultureInfo, so later changes of the debug strings no longer reach
 * it.
 */
#include "social/crossgame/LocaleService.h"

#include "engine/core/Log.h"
#include "engine/device/Device.h"
#include "engine/text/Culture.h"
#include "platform/plugin/DeviceManager.h"

namespace Orvex {

namespace {

// `code` is what LanguageCode gives out, and `today` is what the device's language is compared
// with. A row with two strings has the same value for both. With the Hebrew row, a device that
// says "he" ends up with "iw".
struct SystemLanguage {
    std::string_view name, code, today = code;
};
// The order matters, because the first match wins. A device with "zh" gets "Chinese", so the two
// longer Chinese names can come only from debugLanguage, and "en" gets "English" rather than
// "Unknown".
constexpr SystemLanguage kLanguages[] = {{"Afrikaans", "af"},
                                         {"Arabic", "ar"},
                                         {"Basque", "eu"},
                                         {"Belarusian", "by", "be"},
                                         {"Bulgarian", "bg"},
                                         {"Catalan", "ca"},
                                         {"Chinese", "zh"},
                                         {"Czech", "cs"},
                                         {"Danish", "da"},
                                         {"Dutch", "nl"},
                                         {"English", "en"},
                                         {"Estonian", "et"},
                                         {"Faroese", "fo"},
                                         {"Finnish", "fi"},
                                         {"French", "fr"},
                                         {"German", "de"},
                                         {"Greek", "el"},
                                         {"Hebrew", "iw", "he"},
                                         {"Hungarian", "hu"},
                                         {"Icelandic", "is"},
                                         {"Indonesian", "in", "id"},
                                         {"Italian", "it"},
                                         {"Japanese", "ja"},
                                         {"Korean", "ko"},
                                         {"Latvian", "lv"},
                                         {"Lithuanian", "lt"},
                                         {"Norwegian", "no"},
                                         {"Polish", "pl"},
                                         {"Portuguese", "pt"},
                                         {"Romanian", "ro"},
                                         {"Russian", "ru"},
                                         {"SerboCroatian", "sh", "sr"},
                                         {"Slovak", "sk"},
                                         {"Slovenian", "sl"},
                                         {"Spanish", "es"},
                                         {"Swedish", "sv"},
                                         {"Thai", "th"},
                                         {"Turkish", "tr"},
                                         {"Ukrainian", "uk"},
                                         {"Vietnamese", "vi"},
                                         {"ChineseSimplified", "zh"},
                                         {"ChineseTraditional", "zh"},
                                         {"Unknown", "en"}};

}  // namespace

std::string LocaleService::Language() const {
    if (!debugLanguage.empty() && debugLanguage != "Unknown") return debugLanguage;
    const auto known = std::ranges::find(kLanguages, _device->language, &SystemLanguage::today);
    return std::string(known == std::end(kLanguages) ? "Unknown" : known->name);
}

std::string LocaleService::LanguageCode() const {
    // A debug language that is missing from the table comes back from Language as it is, finds no
    // row here and ends as "en".
    const auto known = std::ranges::find(kLanguages, Language(), &SystemLanguage::name);
    return std::string(known == std::end(kLanguages) ? "en" : known->code);
}

std::string LocaleService::CountryCode() const {
    // "US" stands in for a missing device manager; what a present one answers is passed on
    // unchanged.
    return !debugCountryCode.empty() ? debugCountryCode
           : _deviceManager          ? _deviceManager->CountryCode()
                                     : "US";
}
std::string LocaleService::Timezone() const {
    return !debugTimezone.empty() ? debugTimezone : _deviceManager ? _deviceManager->Timezone() : "";
}

const Culture& LocaleService::CurrentCultureInfo() {
    static constexpr std::pair<std::string_view, std::string_view> kCultures[] = {
        {"en", "en-US"}, {"th", "th-TH"}, {"ko", "ko-KR"}, {"zh", "zh-TW"}, {"es", "es-ES"}, {"it", "it-IT"},
        {"ru", "ru-RU"}, {"fr", "fr-FR"}, {"de", "de-DE"}, {"ja", "ja-JP"}, {"pt", "pt-BR"}};
    if (_cultureInfo) return *_cultureInfo;
    for (const auto& [code, culture] : kCultures) {
        // Portuguese counts only together with Brazil: "pt" with "br" gives pt-BR, while "pt" with
        // "PT" is skipped and gets the current culture below. The codes in the list are unique, so
        // at most one row gets past this line.
        if (code != LanguageCode() || (code == "pt" && ToUpper(CountryCode()) != "BR")) continue;
        _cultureInfo = Culture::Find(culture);
        if (!_cultureInfo) Log::Error("Failed to create CultureInfo; no " + std::string(culture));
    }
    // Reached by languages without a row and by cultures that Find didn't know, so that there is
    // something to return and to keep.
    if (!_cultureInfo) _cultureInfo = &Culture::Current();
    return *_cultureInfo;
}

}  // namespace Orvex
