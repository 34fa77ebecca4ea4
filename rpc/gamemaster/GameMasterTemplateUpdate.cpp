/*
 * Downloads the game's settings page by page, picks out the templates that the game wants and
 * answers questions about them. RequestClientGmts gathers all pages before Resolve files them in
 * _entries, one entry for each GmtType. The accessors read from there through Get and List, and
 * the methods further down build on those accessors, adding fallbacks and rules such as feature
 * switches. Before the first download the entries are empty, so methods have to cope with default
 * payloads.
 */
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"

#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "protocol/gamemaster/GmtRpc.pb.h"
#include "protocol/inventory/HexModifier.pb.h"
#include "protocol/platform/GameMasterRpc.pb.h"
#include "protocol/player/Card.pb.h"
#include "rpc/calls/Platform.h"
#include "rpc/gamemaster/BuildingEffects.h"
#include "rpc/gamemaster/KnownIds.h"
#include "rpc/gamemaster/ValueList.h"
#include "runtime/math/FirstOrNull.h"
#include "runtime/messages/Message.h"

namespace Orvex {

using Corvane::Platform::GameMaster::DownloadGmTemplatesResponseProto;
using Rpc::OrvexClientGameMasterTemplateProto;

namespace {

// Keeps a server that goes on announcing more pages from holding the download in an endless loop.
// Page 1000 is still fetched; a need for another gives up the whole download.
constexpr int kMostPages = 1000;

struct Wanted {
    std::string_view Name;
    std::string_view Config;  // the template's id; empty for a list
    std::string_view Property;
};

// Built from the same GMT_ENTRIES as GmtType, so that position i here, GmtType(i) and _entries[i]
// mean the same entry. Resolve relies on that.
constexpr Wanted kWanted[] = {
#define TEMPLATE(Entry, Accessor, Payload, Config, Property) {#Entry, Config, Property},
#define LIST(Entry, Package, Payload, Property) {#Entry, "", Property},
    GMT_ENTRIES(TEMPLATE, LIST)
#undef TEMPLATE
#undef LIST
};

// The field of the template, which stays with it.
std::shared_ptr<const Message> Value(const std::shared_ptr<const OrvexClientGameMasterTemplateProto>& source,
                                     std::string_view property) {
    // Null if the template has no field of that name or the field isn't set, which Resolve takes
    // as not found.
    const auto* field = FindField(*source, property);
    const auto& reflection = *source->GetReflection();
    if (!field || !reflection.HasField(*source, field)) return nullptr;
    // Shares ownership of the whole template but points at the field inside it. Nothing is copied,
    // and the template lives as long as any such pointer.
    return {source, &reflection.GetMessage(*source, field)};
}

}  // namespace

// The early returns skip Resolve, so a download that fails halfway leaves both _entries and
// _isInitialized as they were.
Task<> GameMasterTemplateUpdate::RequestClientGmts() {
    std::vector<Template> templates;
    ResponseTo<PlatformClientAction::DOWNLOAD_GAME_MASTER_TEMPLATES> page;
    int pages = 0;
    do {
        if (++pages > kMostPages) {
            Log::Error("The game's settings have no last page");
            co_return;
        }
        // Each request repeats the batch and offset from the page before it, which is how the
        // server knows where to go on. So page has to live outside the loop and be replaced only
        // after the request was filled from it.
        page = co_await Call<PlatformClientAction::DOWNLOAD_GAME_MASTER_TEMPLATES>([&page](auto& request) {
            request.set_batch_id(int64_t(page->batch_id()));
            request.set_page_offset(page->page_offset());
        });
        if (!page.Success()) co_return;
        for (const auto& raw : page->template_()) {
            const auto parsed = std::make_shared<OrvexClientGameMasterTemplateProto>();
            // One unreadable template doesn't stop the download. If it was wanted and no other has
            // its id, Resolve reports its entry as not found.
            if (ParseMessage(raw.data(), *parsed)) {
                // Set after parsing, so that the id sent alongside the data prevails. Resolve
                // looks templates up by it.
                parsed->set_template_id(raw.template_id());
                templates.push_back(parsed);
            } else {
                Log::Error(Format(Culture::Invariant(), "Failed to parse {0} of {1} bytes: {2}",
                                  raw.template_id(), raw.data().size(), "not a valid message"));
            }
        }
    } while (page->result() == DownloadGmTemplatesResponseProto::MORE_RESULTS);
    Resolve(templates);
}

// Assumes success and takes it back for any entry that isn't found. One such entry is enough to
// make IsInitialized false, though the others are filled and can be read.
void GameMasterTemplateUpdate::Resolve(const std::vector<Template>& templates) {
    _isInitialized = true;
    for (size_t i = 0; i < _entries.size(); ++i) {
        const Wanted& wanted = kWanted[i];
        // The names bind by position to the members of Entry, as references, so their order there
        // must stay response type first, then values.
        auto& [response, values] = _entries[i];
        response = GmtResponseType::ConfigNotFound;
        if (wanted.Config.empty()) {
            // Lists are emptied before they are filled, so unlike single templates they don't keep
            // old values when the new download has none.
            values.clear();
            for (const Template& source : templates)
                if (auto value = Value(source, wanted.Property)) values.push_back(std::move(value));
            if (!values.empty()) response = GmtResponseType::PropertyFound;
        } else {
            // The first of that id counts. Without a new value the old one stays.
            const Template* source = FirstOrNull(templates, [&](const Template& candidate) {
                return candidate->template_id() == wanted.Config;
            });
            if (source) {
                auto value = Value(*source, wanted.Property);
                // An unset field reads as a default message through its accessor, so the
                // settlements entry counts as found even then.
                if (!value && GmtType(i) == GmtType::Settlements)  // may be all defaults
                    value = {*source, &(*source)->settlement_properties()};
                response = value ? GmtResponseType::PropertyFound : GmtResponseType::PropertyNotFound;
                // XpConfig keeps the first value it got, whatever later downloads bring; other
                // templates take the new one. Replacing a value may free the old template, so
                // don't hold on to references from the accessors across a download.
                if (value && !(GmtType(i) == GmtType::XpConfig && !values.empty()))
                    values = {std::move(value)};
            }
        }
        if (response == GmtResponseType::PropertyFound) continue;
        _isInitialized = false;
        Log::Error(Format(Culture::Invariant(), "<b><color={0}>GMT {1}</color></b>: {2}", "#ff0000",
                          wanted.Name, response));
    }
}

// The cast isn't checked, so Payload must be the type that belongs to the entry. Without a value
// this returns the type's default instance, and the GMT_SETTINGS accessors compare with its
// address to choose their fallback.
template <class Payload>
const Payload& GameMasterTemplateUpdate::Get(GmtType type) const {
    const auto& values = _entries[size_t(type)].Values;
    return values.empty() ? Payload::default_instance() : static_cast<const Payload&>(*values.front());
}

// Only a filled list is kept: a call before the download returns an empty one, and a later call
// tries again. The copied pointers keep their templates alive after Resolve has cleared the entry.
template <class Payload>
const std::vector<std::shared_ptr<const Payload>>& GameMasterTemplateUpdate::List(
    GmtType type, std::vector<std::shared_ptr<const Payload>>& list) const {
    if (list.empty())
        for (const auto& value : _entries[size_t(type)].Values)
            list.push_back(std::static_pointer_cast<const Payload>(value));
    return list;
}

// Entry and payload type come from the same row of GMT_TEMPLATES, which is what makes the cast in
// Get hold.
#define DEFINE(Entry, Accessor, Payload, ...)                        \
    const Gmt::Payload& GameMasterTemplateUpdate::Accessor() const { \
        return Get<Gmt::Payload>(GmtType::Entry);                    \
    }
GMT_TEMPLATES(DEFINE)
#undef DEFINE

#define DEFINE(Type, Accessor, Payload, field, ...)                                      \
    Type GameMasterTemplateUpdate::Accessor() const {                                    \
        __VA_OPT__(if (&Payload() == &Payload().default_instance()) return __VA_ARGS__;) \
        return Payload().field;                                                          \
    }
GMT_SETTINGS(DEFINE)
#undef DEFINE

#define DEFINE(Entry, Package, Payload, ...)                                                              \
    const std::vector<std::shared_ptr<const Package::Payload>>& GameMasterTemplateUpdate::Entry() const { \
        return List(GmtType::Entry, _list##Entry);                                                        \
    }
GMT_LISTS(DEFINE)
#undef DEFINE

std::vector<uint32_t> GameMasterTemplateUpdate::DicePerMinigameRarity() const {
    const auto& dice = GameSettings().dice_per_minigame_rarity();
    // Callers may index the result by rarity, so a list that doesn't reach LEGENDARY is replaced
    // as a whole, not padded. That covers the time before the download too.
    if (dice.size() <= Rarity::LEGENDARY) return {1, 2, 3, 4, 5};
    return {dice.begin(), dice.end()};
}

std::vector<std::string> GameMasterTemplateUpdate::QuestNotificationOverrides() const {
    const auto& quests = GameSettings().quest_notification_override();
    return {quests.begin(), quests.end()};
}

std::vector<std::string> GameMasterTemplateUpdate::NonInventoryCardTypes() const {
    const auto& types = CardSettings().non_inv_card_types();
    return {types.begin(), types.end()};
}

std::vector<int32_t> GameMasterTemplateUpdate::MapTileRevealCosts() const {
    return ListValues(TreasureMapSettings().reveal_cost());
}
float GameMasterTemplateUpdate::ParkHarvestRadiusMultiplier() const {
    return ListNumber(ModifierSettings().park_harvest_radius_multiplier());
}
float GameMasterTemplateUpdate::ParkHarvestStrength() const {
    return ListNumber(ModifierSettings().park_harvest_strength());
}
float GameMasterTemplateUpdate::PlentifulHarvestStrength() const {
    return ListNumber(ModifierSettings().plentiful_harvest_strength());
}
int32_t GameMasterTemplateUpdate::PlentifulHarvestCooldownReductionSeconds() const {
    return ListValue(ModifierSettings().plentiful_harvest_cooldown_reduction_seconds());
}

int32_t GameMasterTemplateUpdate::GetSalvagedCardRp(Rarity::Rarity cardRarity) const {
    const auto& cards = CardSettings();
    // Indexed by the rarity's number, so the order has to follow the Rarity enum.
    const int32_t values[] = {cards.common_salvage_rp_value(), cards.uncommon_salvage_rp_value(),
                              cards.rare_salvage_rp_value(), cards.epic_salvage_rp_value(),
                              cards.legendary_salvage_rp_value()};
    if (cardRarity < 0 || cardRarity >= std::ssize(values))
        throw std::out_of_range(
            Format(Culture::Invariant(),
                   "The given Rarity ({0}) isn't handled in GameMasterTemplateUpdate.GetCardRPCost().",
                   int(cardRarity)));
    return values[cardRarity];
}

// A factor rather than a percentage: 1.5 means half as much again. Zero is what an unset field
// reads as, so it yields the usual 1.5.
float GameMasterTemplateUpdate::GetGreaterRangeBoostPercent() const {
    const float percent = ModifierSettings().greater_range_boost_percent();
    return percent == 0 ? 1.5f : percent;
}

// Shows just the gain: a factor of 1.25 gives 125 - 100 = 25, followed by the percent sign of the
// player's culture.
std::string GameMasterTemplateUpdate::GetGreaterRangeBoostPercentString() const {
    return Format("{0}{1}", GetGreaterRangeBoostPercent() * 100 - 100, Culture::Current().percent);
}

int32_t GameMasterTemplateUpdate::GetBoostLifetime(Modifier::ModifierType boostType) const {
    using Settings = Gmt::ModifierPropertiesProto;
    struct Boost {
        // The usual lifetime, four hours unless a row says otherwise, counts only while there are
        // no modifier settings at all. Once they are there, the field named by Lifetime decides.
        Modifier::ModifierType Type;
        const std::string& (Settings::*Lifetime)() const;
        int32_t Usual = 14400;
    };
    static constexpr Boost kBoosts[] = {
        {Modifier::PLENTIFUL_HARVEST, &Settings::plentiful_harvest_lifetime_seconds},
        {Modifier::PRODUCTIVITY, &Settings::productivity_lifetime_seconds},
        {Modifier::PLAYER_SCROLLS, &Settings::player_scroll_lifetime_seconds},
        {Modifier::CHIT_WILDCARD, &Settings::wildcard_lifetime_seconds},
        {Modifier::COUNCIL_CHIT_WILDCARD, &Settings::wildcard_lifetime_seconds},
        {Modifier::SCOUT, &Settings::scout_lifetime_seconds},
        {Modifier::DOUBLE_XP, &Settings::double_xp_lifetime_seconds},
        {Modifier::PARK_HARVEST, &Settings::park_harvest_lifetime_seconds, 3600},
        {Modifier::SETTLEMENT_DICE_COOLDOWN, &Settings::settlement_dice_roll_lifetime_seconds, 3600}};
    // A type without a row falls through to 0, so a new boost that ends needs a row above.
    for (const Boost& boost : kBoosts)
        if (boost.Type == boostType)
            return Has(GmtType::Modifiers) ? ListValue((ModifierSettings().*boost.Lifetime)()) : boost.Usual;
    return 0;
}

int32_t GameMasterTemplateUpdate::GetPersonalBuildingUpgradeCost(int32_t buildingLevel) const {
    return ListValue(SettlementSettings().personal_plot_gold_costs(), buildingLevel);
}

bool GameMasterTemplateUpdate::IsFeatureEnabled(std::string_view feature, int32_t supportedVersion) const {
    const auto& status = FeatureConfig().feature_status();
    // Without any features, as before the download, everything is off and no warning is logged. A
    // negative version is refused first, or it could match a feature whose value is -1.
    if (supportedVersion < 0 || status.empty()) return false;
    const auto found = status.find(std::string(feature));
    // The record's value is the highest version that is switched on: with 2, versions 0 to 2 are
    // enabled and 3 isn't. With the default version 0, even a value of 0 counts as enabled.
    if (found != status.end()) return found->second >= supportedVersion;
    Log::Warning(
        Format(Culture::Invariant(),
               "Warning! - \"{0}\" doesn't exist in DEFAULT_FEATURE_CONFIG.feature_config.feature_status "
               "GMT.",
               feature));
    return false;
}

// Unlike IsFeatureEnabled, this logs nothing for an unknown feature. A record that itself holds -1
// can't be told from one without the feature.
int32_t GameMasterTemplateUpdate::GetFeatureValue(FeatureFlags feature) const {
    const auto& status = FeatureConfig().feature_status();
    const auto found = status.find(std::string(EnumName(feature)));
    return found == status.end() ? -1 : found->second;
}

int32_t GameMasterTemplateUpdate::GetAmountAtLevel(const Building::BuildingEffect& effect,
                                                   int32_t buildingLevel, bool recursive, int32_t rarity,
                                                   int32_t requiredContributions) const {
    // Worth 3 points a card with 6 contributions, a rarity adds 18 to each level after the first,
    // so 36 in a recursive sum up to level 3. Negative points count as 0.
    const int32_t vp = rarity < 0 ? 0 : std::max(GetContributionRarityVp(rarity), 0);
    return EffectAmount(effect, buildingLevel, recursive, vp * requiredContributions);
}

// The monument takes five contributions a level, other buildings six. Without a card the rarity is
// 0, not negative, so contributions are still counted.
int32_t GameMasterTemplateUpdate::GetAmountAtLevel(const Building::BuildingEffect& effect,
                                                   int32_t buildingLevel, const Card::CardProto* card,
                                                   bool recursive) const {
    const bool monument = card && card->building_id() == Known::Buildings.Monument;
    return GetAmountAtLevel(effect, buildingLevel, recursive, card ? card->rarity() : 0, monument ? 5 : 6);
}

// The feature switch comes first: while it is off, contributions are worth nothing, even those of
// fabled cards with points of their own. GetAmountAtLevel passes no card, so there the rarity
// alone decides.
int32_t GameMasterTemplateUpdate::GetContributionRarityVp(int32_t rarity, const Card::CardProto* card) const {
    if (!IsFeatureEnabled(FeatureFlags::BUILD_CONTRIBUTION_VP)) return 0;
    if (card && card->type() == Card::FABLED_CARD) return card->vp_per_card_override();
    return ListValue(SettlementSettings().contribution_rarity_vp(), rarity);
}

}  // namespace Orvex
