#include "app/localization/LocalizationManager.h"

#include "engine/core/Log.h"
#include "engine/device/StoredSettings.h"
#include "engine/text/Culture.h"
#include "protocol/gamemaster/HexBuilding.pb.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/inventory/Resource.pb.h"
#include "runtime/text/Highlights.h"
#include "runtime/text/TextKey.h"

namespace Orvex::PlatformAPI {

using Resource::ResourceType;

namespace {

struct Keyed {
    std::string_view key, english = {};
};

const Keyed* FindName(const std::map<int, Keyed>& table, int value) {
    const auto found = table.find(value);
    return found == table.end() ? nullptr : &found->second;
}

const std::map<int, Keyed> kResources{
    {Resource::UNSET_RESOURCE, {"BBCEEAA9EA722329E7D7FA2D09D9AFE2", "Unset Resource"}},
    {Resource::GRAIN, {"F45F481029006E3C6E5E336582B2DC29", "Grain"}},
    {Resource::LUMBER, {"8F1AEC25A00DA7A291B4CCBBE3F10DC1", "Lumber"}},
    {Resource::WOOL, {"11C69B2A8FF1502A44E350ACE6F172E4", "Wool"}},
    {Resource::BRICK, {"1FF97D8CDE3A648C648FD044B54916B9", "Brick"}},
    {Resource::ORE, {"51BC7CC58DD6A30839DBDA6DCEB56077", "Ore"}},
    {Resource::RESEARCH_POINT, {"128B7CB0D3E6A4330C7BE96EBA574CF5", "Research Point"}},
    {Resource::GOLD, {"9768FEB3FDB1F267B06093BC572952DD", "Gold"}},
    {Resource::TOTEM, {"7487516B0927510456990E5E8CAD74F8", "Totem Token"}},
    {Resource::EXPLORER, {"E2CC28DCC5D2A561FAEFAAEF1F2277A7", "Explorer Point"}},
    {Resource::FABLED, {"68968DD127706551280903F65B11979C", "Premium Fabled Ticket"}},
    {Resource::FABLED_TIMED, {"DE59F826F9CF3FDD407F2ADADE6F796F", "Free Fabled Ticket"}},
};

const std::map<int, Keyed> kResourceTiles{
    {Resource::UNSET_RESOURCE, {"522166A73092B69A8B08F8DD02BC45C3", "Unset Resource Tile"}},
    {Resource::GRAIN, {"94FCA0C358EFB9066A215CF17243F56E", "Grain Tile"}},
    {Resource::LUMBER, {"678687D2FFD10024E839BDD6EAF75314", "Lumber Tile"}},
    {Resource::WOOL, {"4CD137FC4C27B170CE5344827C1D675B", "Wool Tile"}},
    {Resource::BRICK, {"C913083C3FA71C2BC2908D56E7AFA537", "Brick Tile"}},
    {Resource::ORE, {"2465A3C0C398AD40D9BF6C17A8417C0D", "Ore Tile"}},
    {Resource::RESEARCH_POINT, {"7D2E3D4C96F84680D70F0ED320D6CF25", "Research Point Tile"}},
    {Resource::GOLD, {"60812680611AE1B0846140F1E0DFF55C", "Gold Tile"}},
    {Resource::TOTEM, {"EDF79FEE303F85E1B9E94B0D57F04BEC", "Totem Tile"}},
    {Resource::EXPLORER, {"223BC6CEA2A37EC7A0041580A8510EF6", "Explorer Tile"}},
};

const std::map<int, Keyed> kFactions{
    {Faction::RED, {"1DFF961AFFF3E0EAEDD295E08ABDC942"}},
    {Faction::BLUE, {"722622341B2826B1A4C2F841CFD047C0"}},
    {Faction::YELLOW, {"4EA4E03F7BCDDDCC21F64BBACB6CB7DF"}},
};

const std::map<int, Keyed> kBuildings{
    {Building::DEV_BUILDING, {"7B6BF8862798CCA597AABD12287E2FA7"}},
    {Building::RESOURCE_BUILDING, {"80CF634B90E407DB81B30F4B5F0BEBEE"}},
    {Building::TOWN_HALL_BUILDING, {"C17AD2ECCDF3F007F9F8A6B833BD40AE"}},
    {Building::TRADING_BUILDING, {"78360A19AC710A7198AECCC376D3E97E"}},
    {Building::VP_BUILDING, {"A0177A725107170E99A5D7F1E052BB21"}},
    {Building::XP_BUILDING, {"85F3E07B13EE1C77AB9B385B7F460ED6"}},
    {Building::NPC_BUILDING, {"280520EFF353EA721BCF4CB8570E9DA0"}},
    {Building::EVENT_BUILDING, {"A640F2B30A9788D9DF23821292F8528D"}},
    {Building::RAID_BUILDING, {"DEAFC19CCFA1195BB641B345EF6ADB0F"}},
    {Building::WONDER_BUILDING, {"DDDE08F626D9FC073E7C8CB7A33790FE"}},
    {Building::RESEARCH_BUILDING, {"6E7CC1193FBF5D76D084879A86EF0106"}},
    {Building::FABLED_BUILDING, {"E49C3DA3CC08E90EA9F29108E551FD7F"}},
};

// From "seconds ago" to "long ago".
constexpr std::string_view kAgo[] = {"0568E5E8AA7C811DD420C818189A0D46", "20227676211EE91CA980534BEFED120B",
                                     "53C53A79F864561F8B6886B3DDE7CD51", "F329A0DAB82282E50E3AEA9260E95D53",
                                     "6FD5000A879390ED9C42802E9B1388F1", "EAC9E8DD8575F4C7831F1F6A72607126",
                                     "9DC38335E633EA85920CEBFAF8FEE802", "DA038753F23136D4971AD07100A86264",
                                     "6946C65D4849463E7D2372B2152721CE"};
constexpr std::string_view kNever = "6E7B34FA59E1BD229B207892956DC41C";
constexpr std::string_view kLessThanAMinute = "783E8E29E6A8C3E22BAA58A19420EB4F";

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
void LocalizationManager::OnDestroy() { Ui::In(Scope()).SetTexts(nullptr); }

const std::string* LocalizationManager::Find(std::string_view key) const {
    const std::string* text = _localizationApi->FindValue(key);
    if (!text && Utils::IsTextKey(key) && !_missing.contains(key)) {
        _missing.emplace(key);
        Log::Warning("no " + _language + " text for " + std::string(key));
    }
    return text;
}

std::string LocalizationManager::GetTextByKey(std::string_view key, std::string_view alternateKey) const {
    const std::string_view chosen = key.empty() ? alternateKey : key;
    if (Trimmed(chosen).empty()) return std::string(key);
    const std::string* text = Find(chosen);
    return text ? *text : std::string(chosen);
}

std::string LocalizationManager::GetTextWithFallback(std::string_view key, std::string_view fallback) const {
    if (Trimmed(key).empty()) return std::string(key);
    key = Trimmed(key);
    if (const std::string* text = fallback.empty() ? Find(key) : _localizationApi->FindValue(key))
        return *text;
    return std::string(fallback.empty() ? key : fallback);
}

std::string LocalizationManager::Text(std::string_view key) const {
    return SwapHighlights(GetTextByKey(key));
}

bool LocalizationManager::SetLanguageValue(std::string name) {
    if (name == "ChineseTraditional" || name == "ChineseSimplified") name.insert(7, " ");
    if (name == _textLanguage) return false;
    const Culture* culture = Culture::OfLanguage(name);
    _textLanguage = name;
    _language = culture ? name : kEnglish;
    Scope().Get<StoredSettings>().SetString(kLanguageSetting, name);
    Culture::SetCurrent(*Culture::OfLanguage(_language));
    if (_localizationApi->UseLanguage(name) || (!culture && _localizationApi->UseLanguage(kEnglish)))
        Changed.Run();
    return true;
}

Task<> LocalizationManager::SetLanguage(std::string name) {
    const bool isNew = SetLanguageValue(std::move(name));
    if (isNew) co_await DownloadTableForCurrentLanguage();
}

Task<> LocalizationManager::DownloadTableForCurrentLanguage() {
    const std::string language = _textLanguage;
    co_await _localizationApi->Populate(language);
    if (language != _textLanguage) co_return;
    _localizationApi->UseLanguage(language);
    Changed.Run();
}

std::string LocalizationManager::GetTeamNameByColor(Faction::FactionColor faction) const {
    const Keyed* name = FindName(kFactions, faction);
    return name ? GetTextByKey(name->key) : "";
}

static const Keyed& NameOf(const std::map<int, Keyed>& table, ResourceType resource) {
    const Keyed* name = FindName(table, resource);
    if (!name) throw std::out_of_range("resource");
    return *name;
}
std::string LocalizationManager::GetResourceText(ResourceType resource) const {
    const Keyed& name = NameOf(kResources, resource);
    return GetTextWithFallback(name.key, name.english);
}
std::string LocalizationManager::GetResourceTileText(ResourceType resource) const {
    const Keyed& name = NameOf(kResourceTiles, resource);
    return GetTextWithFallback(name.key, name.english);
}

std::string LocalizationManager::GetResourceTypeString(ResourceType resourceType) const {
    return GetTextByKey(resourceType == Resource::RESEARCH_POINT ? "28BBE3BD1D5DC1116DC962522A3AD422"
                                                                 : Resource::ResourceType_Name(resourceType));
}

std::string LocalizationManager::GetResourceTypeString(const Building::BuildingEffect& effect) const {
    switch (effect.effect_case()) {
        case effect.kGrantResourceEffect:
            return GetResourceTypeString(effect.grant_resource_effect().resource_type());
        case effect.kGrantXpEffect:
            return GetTextByKey("37C075AEC1144A7D2D91AF09F013F390");
        case effect.kGrantVpEffect:
            return GetTextByKey("06423AFAE472DB15357A531AA46DEE1E");
        case effect.kGrantCardEffect:
            return GetTextByKey("7403E5AC95627D6401461F6652848F40");
        default:
            return "";
    }
}

std::string LocalizationManager::GetBuildingTypeName(const Building::BuildingProto& building) const {
    const Keyed* name = FindName(kBuildings, building.type());
    return name ? GetTextByKey(name->key) : "";
}

std::string LocalizationManager::HumanizeTimespan(int64_t since) const {
    if (since <= 0) return GetTextByKey(kNever);
    return GetTextByKey(kAgo[Utils::Epoch::AgoPhrase(Utils::Epoch::SecondsElapsed(since))]);
}

LocalizationManager::Letters LocalizationManager::UnitLetters() const {
    const auto letter = [this](std::string_view key) {
        std::string text = ToLower(GetTextByKey(key));
        std::erase(text, '.');
        return text;
    };
    return {letter("39BB4B54B92ABBC253DF0D9F0DB2D3AF"), letter("4A2A405C66BE92F1C3580460B0C4F9EA"),
            letter("CCCCFCF2F6A2D9850B7CC5D4A81607DC"), letter("5DBC98DCC983A70728BD082D1A47546E")};
}

std::string LocalizationManager::FormatTime(int64_t seconds) const {
    return Utils::FormatTime(seconds, UnitLetters());
}

std::string LocalizationManager::FormatTimeShort(int64_t seconds) const {
    if (seconds < 60) return GetTextByKey(kLessThanAMinute);
    const std::string both = FormatTime(seconds);
    return both.substr(0, both.find(' '));
}

std::string LocalizationManager::ToShortDHMS(Ticks duration, std::string_view delimiterFormat) const {
    return Utils::ToShortDHMS(duration, 4, delimiterFormat, UnitLetters());
}

}  // namespace Orvex::PlatformAPI
