#pragma once

#include "app/localization/LocalizationApi.h"
#include "engine/text/Format.h"
#include "engine/ui/Ui.h"
#include "protocol/Forward.h"
#include "rpc/gamemaster/BuildingEffects.h"
#include "runtime/Epoch.h"

namespace Corvane::Platform::Mimeo {
class AuthManager;
}

namespace Orvex::PlatformAPI {

// Every text that the player reads. Code and layouts say the English line itself, "Try again", and
// content/texts has it in the other languages. Lines that the server translates have a key of 32 digits
// there; only where English has the same line twice and another one is meant does the code name that key.
class LocalizationManager : public Service, public TextSource, public IEffectTexts {
public:
    static const std::vector<std::string>& LanguageLabels();

    void OnCreate() override;
    void OnDestroy() override;

    // In the player's language; without one, the key itself. The alternate counts when the key is empty.
    std::string GetTextByKey(std::string_view key, std::string_view alternateKey = "") const override;
    std::string GetTextWithFallback(std::string_view key, std::string_view fallback) const;
    // With "{0}" and so on filled in, and <tag>...<off> highlighted.
    template <class... Args>
    std::string Format(std::string_view key, const Args&... args) const {
        return FormatForeign(Text(key), args...);
    }
    template <class... Args>
    std::string FormatWithFallback(std::string_view key, std::string_view fallback,
                                   const Args&... args) const {
        return FormatForeign(GetTextWithFallback(key, fallback), args...);
    }
    // Highlighted, as labels show it.
    std::string Text(std::string_view key) const;
    std::string Text(std::string_view key) override { return std::as_const(*this).Text(key); }

    // The one that numbers, dates and casing follow: English where the game has texts but no rules.
    const std::string& Language() const { return _language; }
    // The texts on this device are shown at once, then what the server has.
    Task<> SetLanguage(std::string name);
    // Asks the server for what has changed in the texts; without an answer again a little later.
    Task<> DownloadTableForCurrentLanguage();

    std::string GetTeamNameByColor(Faction::FactionColor faction) const;
    // Throw std::out_of_range for what has no name.
    std::string GetResourceText(Resource::ResourceType resource) const;
    std::string GetResourceTileText(Resource::ResourceType resource) const;
    std::string GetResourceTypeString(Resource::ResourceType resourceType) const override;
    // What the effect grants; empty for effects that grant nothing countable.
    std::string GetResourceTypeString(const Building::BuildingEffect& effect) const;
    std::string GetBuildingTypeName(const Building::BuildingProto& building) const;

    // "a few minutes ago"
    std::string HumanizeTimespan(int64_t since) const;
    // "1h 2m"; the short one has only the largest unit.
    std::string FormatTime(int64_t seconds) const override;
    std::string FormatTimeShort(int64_t seconds) const;
    // "1d2h03m05s", with `delimiterFormat` around each unit's letter.
    std::string ToShortDHMS(Ticks duration, std::string_view delimiterFormat) const;

    struct Letters {
        std::string Days, Hours, Minutes, Seconds;
        operator Utils::UnitLetters() const { return {Days, Hours, Minutes, Seconds}; }
    };
    Letters UnitLetters() const;

private:
    // False when it is that language already.
    bool SetLanguageValue(std::string name);
    Task<> DownloadLater();
    const std::string* Find(std::string_view key) const;

    Inject<LocalizationApi> _localizationApi;
    Inject<Corvane::Platform::Mimeo::AuthManager> _session;
    std::string _language, _textLanguage;
    mutable std::set<std::string, std::less<>> _missing;  // told in the log
};

}  // namespace Orvex::PlatformAPI
