/*
 * Gives the game its texts in the chosen language, along with names and times put together from
 * them. Lookups mostly go through GetTextByKey, which asks LocalizationApi and returns the key
 * itself when there is no text, so plain English lines serve as keys. SetLanguageValue switches at
 * once to texts that are already there; SetLanguage then also downloads the server's and announces
 * them through Changed. _textLanguage is the language asked for, _language the one whose culture
 * is in use, which is English when the first has none.
 */
#include "app/localization/LocalizationManager.h"

#include "engine/core/Log.h"
#include "engine/device/StoredSettings.h"
#include "engine/text/Culture.h"
#include "platform/plugin/AuthManager.h"
#include "protocol/gamemaster/HexBuilding.pb.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/inventory/Resource.pb.h"
#include "runtime/text/Highlights.h"
#include "runtime/text/TextKey.h"

namespace Orvex::PlatformAPI {

using Resource::ResourceType;

namespace {

using Names = std::map<int, std::string_view>;

// A value without a name gives an empty key, which GetTextByKey returns as an empty text.
std::string_view NameOf(const Names& names, int value) {
    const auto found = names.find(value);
    return found == names.end() ? "" : found->second;
}

const Names kResources{
    {Resource::UNSET_RESOURCE, "Unset Resource"},
    {Resource::GRAIN, "Grain"},
    {Resource::LUMBER, "Lumber"},
    {Resource::WOOL, "Wool"},
    {Resource::BRICK, "Brick"},
    {Resource::ORE, "Ore"},
    {Resource::RESEARCH_POINT, "Research Point"},
    {Resource::GOLD, "Gold"},
    {Resource::TOTEM, "Totem Token"},
    {Resource::EXPLORER, "Explorer Point"},
    {Resource::FABLED, "Premium Fabled Ticket"},
    {Resource::FABLED_TIMED, "Free Fabled Ticket"},
};

const Names kResourceTiles{
    {Resource::UNSET_RESOURCE, "Unset Resource Tile"},
    {Resource::GRAIN, "Grain Tile"},
    {Resource::LUMBER, "Lumber Tile"},
    {Resource::WOOL, "Wool Tile"},
    {Resource::BRICK, "Brick Tile"},
    {Resource::ORE, "Ore Tile"},
    {Resource::RESEARCH_POINT, "Research Point Tile"},
    {Resource::GOLD, "Gold Tile"},
    {Resource::TOTEM, "Totem Tile"},
    {Resource::EXPLORER, "Explorer Tile"},
};

const Names kFactions{
    {Faction::RED, "Wolves"},
    {Faction::BLUE, "Bears"},
    {Faction::YELLOW, "Eagles"},
};

const Names kBuildings{
    {Building::DEV_BUILDING, "Development"},       {Building::RESOURCE_BUILDING, "Resource building"},
    {Building::TOWN_HALL_BUILDING, "Town center"}, {Building::TRADING_BUILDING, "Trading post"},
    {Building::VP_BUILDING, "Monument"},           {Building::XP_BUILDING, "School"},
    {Building::NPC_BUILDING, "Guest house"},       {Building::EVENT_BUILDING, "Festival ground"},
    {Building::RAID_BUILDING, "Watchtower"},       {Building::WONDER_BUILDING, "Wonder"},
    {Building::RESEARCH_BUILDING, "Library"},      {Building::FABLED_BUILDING, "Fabled building"}};

// From "seconds ago" to "long ago".
constexpr std::string_view kAgo[] = {"seconds ago", "moments ago",   "minutes ago",
                                     "hours ago",   "earlier today", "yesterday",
                                     "this week",   "weeks ago",     "long ago"};
// These are English lines that are looked up like keys, so a change of wording here also changes
// which translation is found.
constexpr std::string_view kNever = "Never";
constexpr std::string_view kLessThanAMinute = "seconds";
constexpr std::string_view kExperience = "37C075AEC1144A7D2D91AF09F013F390";  // "XP", and a word elsewhere

constexpr const char* kLanguageSetting = "language";
constexpr const char* kEnglish = "English";

}  // namespace

const std::vector<std::string>& LocalizationManager::LanguageLabels() {
    static const std::vector<std::string> kLabels{"French",  "German",   "Dutch",  "English",
                                                  "Spanish", "Japanese", "Korean", "Chinese Traditional"};
    return kLabels;
}

void LocalizationManager::OnCreate() {
    Ui::In(Scope()).SetTexts(this);
    SetLanguageValue(kEnglish);  // every start begins in English
}
// Ui was given a plain pointer to this component, which must not outlive it.
void LocalizationManager::OnDestroy() { Ui::In(Scope()).SetTexts(nullptr); }

const std::string* LocalizationManager::Find(std::string_view key) const {
    const std::string* text = _localizationApi->FindValue(key);
    // Only real keys are reported, each just once; an English line without a translation is shown
    // as it is.
    if (!text && Utils::IsTextKey(key) && !_missing.contains(key)) {
        _missing.emplace(key);
        Log::Warning("no " + _language + " text for " + std::string(key));
    }
    return text;
}

std::string LocalizationManager::GetTextByKey(std::string_view key, std::string_view alternateKey) const {
    // alternateKey counts only when key is empty: a key of nothing but spaces is returned as it
    // stands.
    const std::string_view chosen = key.empty() ? alternateKey : key;
    if (Trimmed(chosen).empty()) return std::string(key);
    const std::string* text = Find(chosen);
    return text ? *text : std::string(chosen);
}

std::string LocalizationManager::GetTextWithFallback(std::string_view key, std::string_view fallback) const {
    if (Trimmed(key).empty()) return std::string(key);
    key = Trimmed(key);
    // With a fallback, FindValue is asked directly, so a missing text isn't logged. The key " Gold
    // " is looked up as "Gold", and that trimmed form is returned when there is neither text nor
    // fallback.
    if (const std::string* text = fallback.empty() ? Find(key) : _localizationApi->FindValue(key))
        return *text;
    return std::string(fallback.empty() ? key : fallback);
}

std::string LocalizationManager::Text(std::string_view key) const {
    return SwapHighlights(GetTextByKey(key));
}

bool LocalizationManager::SetLanguageValue(std::string name) {
    // "Chinese" has 7 letters, so "ChineseTraditional" becomes "Chinese Traditional", as
    // LanguageLabels spells it.
    if (name == "ChineseTraditional" || name == "ChineseSimplified") name.insert(7, " ");
    if (name == _textLanguage) return false;
    const Culture* culture = Culture::OfLanguage(name);
    _textLanguage = name;
    _language = culture ? name : kEnglish;
    Scope().Get<StoredSettings>().SetString(kLanguageSetting, name);
    // Set before Changed runs, so that listeners already find the new culture.
    Culture::SetCurrent(*Culture::OfLanguage(_language));
    // A language with a culture but no texts yet leaves the old texts in use and Changed silent
    // until the download; one with neither falls back on English.
    if (_localizationApi->UseLanguage(name) || (!culture && _localizationApi->UseLanguage(kEnglish)))
        Changed.Run();
    // True tells that the name is new, even when no texts were switched.
    return true;
}

Task<> LocalizationManager::SetLanguage(std::string name) {
    const bool isNew = SetLanguageValue(std::move(name));
    if (isNew) co_await DownloadTableForCurrentLanguage();
}

Task<> LocalizationManager::DownloadTableForCurrentLanguage() {
    if (!_session->AuthSource()) co_return;  // whoever signs in asks for them
    // A copy, because _textLanguage may change during the await.
    const std::string language = _textLanguage;
    const bool isThere = co_await _localizationApi->Populate(language);
    // Another language was chosen meanwhile, so this one is not put to use; the texts that arrived
    // stay stored for later.
    if (language != _textLanguage) co_return;
    if (!isThere) DownloadLater();
    // Needed again, since a language that had no table in SetLanguageValue may have one now. After
    // a failed download this uses whatever is there.
    _localizationApi->UseLanguage(language);
    Changed.Run();
}

// The caller doesn't await this, so a failed download ends without delay and the next try follows
// 5 seconds later. That goes on until an answer comes or nobody is signed in, and each try takes
// the language chosen by then.
Task<> LocalizationManager::DownloadLater() {
    co_await RealSeconds(5);
    DownloadTableForCurrentLanguage();
}

std::string LocalizationManager::GetTeamNameByColor(Faction::FactionColor faction) const {
    return GetTextByKey(NameOf(kFactions, faction));
}

// at() throws for a resource without an entry in kResources; GetResourceTileText needs one in
// kResourceTiles, which is the shorter table.
std::string LocalizationManager::GetResourceText(ResourceType resource) const {
    return GetTextByKey(kResources.at(resource));
}
std::string LocalizationManager::GetResourceTileText(ResourceType resource) const {
    return GetTextByKey(kResourceTiles.at(resource));
}

std::string LocalizationManager::GetResourceTypeString(ResourceType resourceType) const {
    // Other resources ask with the name of their enum value, such as GRAIN; without a text for it,
    // that name is what is returned.
    return GetTextByKey(resourceType == Resource::RESEARCH_POINT ? "Research points"
                                                                 : Resource::ResourceType_Name(resourceType));
}

std::string LocalizationManager::GetResourceTypeString(const Building::BuildingEffect& effect) const {
    switch (effect.effect_case()) {
        case effect.kGrantResourceEffect:
            return GetResourceTypeString(effect.grant_resource_effect().resource_type());
        case effect.kGrantXpEffect:
            return GetTextByKey(kExperience);
        case effect.kGrantVpEffect:
            return GetTextByKey("VP");
        case effect.kGrantCardEffect:
            return GetTextByKey("Card");
        // An effect that is unset or of another kind has no text.
        default:
            return "";
    }
}

std::string LocalizationManager::GetBuildingTypeName(const Building::BuildingProto& building) const {
    return GetTextByKey(NameOf(kBuildings, building.type()));
}

std::string LocalizationManager::HumanizeTimespan(int64_t since) const {
    if (since <= 0) return GetTextByKey(kNever);
    // AgoPhrase's result is an index into kAgo, so the order of the phrases has to match it: 0 is
    // "seconds ago" and 8 is "long ago".
    return GetTextByKey(kAgo[Utils::Epoch::AgoPhrase(Utils::Epoch::SecondsElapsed(since))]);
}

LocalizationManager::Letters LocalizationManager::UnitLetters() const {
    const auto letter = [this](std::string_view key) {
        // Without a translation "D." is returned as it is and becomes "d", so the letters are
        // usable in any language.
        std::string text = ToLower(GetTextByKey(key));
        std::erase(text, '.');
        return text;
    };
    return {letter("D."), letter("H."), letter("M."), letter("S")};
}

std::string LocalizationManager::FormatTime(int64_t seconds) const {
    return Utils::FormatTime(seconds, UnitLetters());
}

std::string LocalizationManager::FormatTimeShort(int64_t seconds) const {
    // Catches zero and negative spans as well.
    if (seconds < 60) return GetTextByKey(kLessThanAMinute);
    const std::string both = FormatTime(seconds);
    // Keeps what stands before the first space: "2h 5m" would become "2h". Without a space find
    // gives npos, and the text stays whole.
    return both.substr(0, both.find(' '));
}

std::string LocalizationManager::ToShortDHMS(Ticks duration, std::string_view delimiterFormat) const {
    return Utils::ToShortDHMS(duration, 4, delimiterFormat, UnitLetters());
}

}  // namespace Orvex::PlatformAPI
