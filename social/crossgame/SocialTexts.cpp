/*
 * Puts a second set of texts before the game's own. From OnCreate to OnDestroy the scope's Ui asks
 * this class, which tries its own keys first and passes the others to _texts. Numbers and times
 * are written by the device's culture, whichever language was picked for the texts.
 */
#include "social/crossgame/SocialTexts.h"

#include "app/localization/LocalizationManager.h"

namespace Orvex {

static const std::vector<std::string> kLanguages{"English", "German"};

void SocialTexts::OnCreate() {
    _localizer.emplace(*_files, "crossgame", kLanguages);
    const std::string language = _locale->LanguageCode() == "pt" && _locale->CountryCode() == "BR"
                                     ? "BrazilianPortuguese"
                                     : _locale->Language();
    // A language outside kLanguages, such as French, falls back to English.
    _localizer->SetLanguage(std::ranges::count(kLanguages, language) ? language : "English");
    Ui::In(Scope()).SetTexts(this);  // which goes on hearing when the game's language changes
}
void SocialTexts::OnDestroy() { Ui::In(Scope()).SetTexts(&*_texts); }

std::string SocialTexts::Text(std::string_view key) {
    return _localizer->HasKey(key) ? _localizer->Localize(key) : _texts->Text(key);
}

std::string SocialTexts::FormatNames(std::span<const std::string_view, 4> keys,
                                     std::span<const std::string> names) const {
    switch (names.size()) {
        case 0:
            return "";
        case 1:
            return Format(keys[0], names[0]);
        case 2:
            return Format(keys[1], names[0], names[1]);
        case 3:
            return Format(keys[2], names[0], names[1], names[2]);
        default:
            // Two names are spelled out and the rest counted: five names give two and "3".
            return Format(keys[3], names[0], names[1], names.size() - 2);
    }
}

std::string SocialTexts::FormatIn(std::string_view format, const FormatArg& value) {
    std::string text;
    value.AppendTo(text, format, _locale->CurrentCultureInfo());
    return text;
}

std::string SocialTexts::MsToCulturalString(int64_t ms, std::string_view format) {
    // Chinese puts the half of the day before the hour, so the short time gets a pattern of its
    // own.
    if (format == "t" && _locale->CurrentCultureInfo().name.starts_with("zh-")) format = "tt h:mm";
    return FormatIn(format, DateTime{std::chrono::milliseconds(ms)}.ToLocal());
}

std::string_view KeyForLastPlayed(int64_t ms, DateTime now) {
    const DateTime played = DateTime{std::chrono::milliseconds(ms)}.ToLocal();
    // Dates are compared, not hours: 23:50 to 00:10 is one day. A moment in the future gives zero
    // or less, which reads as today.
    const auto days = (now.Date() - played.Date()) / std::chrono::days(1);
    return days < 1    ? "last_played_today"
           : days == 1 ? "last_played_yesterday"
                       : "last_played_two_plus_days_ago";
}

}  // namespace Orvex
