#pragma once

#include "app/localization/LocalizerFromShippedAssets.h"
#include "engine/ui/Ui.h"
#include "social/crossgame/LocaleService.h"

namespace Orvex {

namespace PlatformAPI {
class LocalizationManager;
}

// The texts of the screens that the maker's games share, from content/tov-localization/crossgame. They have
// keys of their own, which layouts name as they name the game's, and follow the device's language.
class SocialTexts : public Service, public TextSource {
public:
    void OnCreate() override;
    void OnDestroy() override;

    // Keys that it doesn't know are the game's.
    std::string Text(std::string_view key) override;
    template <class... Args>
    std::string Format(std::string_view key, const Args&... args) const {
        return _localizer->LocalizeFormat(key, args...);
    }
    // One way to say it for one, two, three and more people: "{0}, {1} and {2} others".
    std::string FormatNames(std::span<const std::string_view, 4> keys,
                            std::span<const std::string> names) const;

    // "1,234", as the device writes it.
    std::string FormatBig(int64_t number) { return FormatIn("#,##0", number); }
    std::string FormatBig(double number) { return FormatIn("#,##0.0", number); }
    // A moment in milliseconds, in local time.
    std::string MsToCulturalString(int64_t ms, std::string_view format);

private:
    std::string FormatIn(std::string_view format, const FormatArg& value);

    Inject<Files> _files;
    Inject<LocaleService> _locale;
    Inject<PlatformAPI::LocalizationManager> _texts;
    std::optional<Corvane::Platform::Localization::LocalizerFromShippedAssets> _localizer;
};

// How long ago that was, as a key. Days end where the player is.
std::string_view KeyForLastPlayed(int64_t ms, DateTime now = DateTime::Now());

}  // namespace Orvex
