/*
 * Turns the store layout in the game settings, base64 text around JSON, into a sorted list of
 * tabs. ShopLayout::Read decodes and parses it, and the from_json functions fill the structs field
 * by field through the READ macro. The first entry tells which form the document has: named tabs
 * are taken as they are, while bare sections go through Convert, which filters them with IsShown
 * and deals them out to two fixed tabs. Nothing is kept between calls, so each Read parses the
 * settings again.
 */
#include "economy/shop/ShopLayout.h"

#include <nlohmann/json.hpp>

#include "engine/core/Log.h"
#include "engine/text/Culture.h"
#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/player/Feature.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/text/Base64.h"
#include "services/inventory/InventoryManager.h"

namespace Orvex {

using nlohmann::json;

// Names are matched whatever their case; what is missing or null keeps its default.
template <class T>
static void Read(const json& object, std::string_view name, T& value) {
    // Goes through all keys because a lookup by name would mind the case. A value of the wrong
    // type throws, which ends the whole reading in ShopLayout::Read.
    for (const auto& [key, found] : object.items())
        if (ToLower(key) == ToLower(name) && !found.is_null()) value = found.template get<T>();
}
// The member's name is also the JSON key, so renaming a field in the struct changes what is read
// from the settings.
#define READ(field) Read(object, #field, item.field)

// The JSON library finds these functions by the namespace of their argument, so they have to stay
// in the one where the structs are.
static void from_json(const json& object, JsonBundleDisplayItem& item) {
    READ(ScriptableImagePath), READ(Text), READ(Text_Loc_Key), READ(Quantity);
}
static void from_json(const json& object, JsonStoreSectionItem& item) {
    READ(Type), READ(Id), READ(BannerText), READ(BannerRgba), READ(BannerFontRgba), READ(OriginalPrice);
    READ(BundleDisplay), READ(BubbleQuantity);
}
static void from_json(const json& object, JsonStoreSectionHeadline& item) {
    READ(TemplateId), READ(Rgba), READ(Text), READ(FontRgba);
}
static void from_json(const json& object, JsonBundleBarInfo& item) {
    READ(DefaultText), READ(MissingItemText), READ(Rgba), READ(FontRgba);
}
static void from_json(const json& object, JsonStoreSection& item) {
    READ(Version), READ(DeepLinkSectionId), READ(HideIfEmpty), READ(Headline), READ(BundleBar), READ(Items);
    READ(GridCols), READ(RequiredClientFlags), READ(RequiredServerFlags), READ(RequiredTutorialFlags);
    READ(ExcludeIfAnyClientFlags), READ(ExcludeIfAnyServerFlags), READ(ExcludeIfAnyTutorialFlags);
}
static void from_json(const json& object, JsonStoreTab& item) {
    READ(TabPosition), READ(Name), READ(Sections);
}

std::vector<JsonStoreTab> ShopLayout::Read() const {
    std::vector<JsonStoreTab> tabs;
    try {
        const auto text = Corvane::FromBase64(_gameMaster->PurchaseProperties().store_layout());
        const json document = json::parse(text.value_or(""));
        // An empty layout is no error: it gives no tabs and logs nothing.
        if (document.is_null() || document.empty()) return tabs;
        std::string name;
        // Qualified, since inside this method the plain name means the member function. Only the
        // first entry is asked; if it has no name, all are read as sections.
        Orvex::Read(document.at(0), "Name", name);
        if (name.empty())
            tabs = Convert(document.get<std::vector<JsonStoreSection>>());
        else
            tabs = document.get<std::vector<JsonStoreTab>>();
    } catch (const std::exception&) {
        // The tabs are assigned only after the whole document has been converted, so after a
        // failure the list is still empty.
        Log::Error("Dynamic Store - STORE INIT - failed to parse JSON");
    }
    // Stable, so tabs with equal positions keep the order of the settings.
    std::ranges::stable_sort(tabs, {}, &JsonStoreTab::TabPosition);
    return tabs;
}

std::vector<JsonStoreTab> ShopLayout::Convert(std::vector<JsonStoreSection> sections) const {
    // The loop below picks these by index, 0 and 1, so the order matters and empty ones may go
    // only after it.
    std::vector<JsonStoreTab> tabs = {{0, "Explorer"}, {1, "General"}};
    for (JsonStoreSection& section : sections) {
        const std::string version = ToLower(section.Version);
        if (version.starts_with("gold") || !IsShown(section)) continue;
        // A Version of "Explorer_2" is lowered to "explorer_2" and goes to tab 0; whatever is
        // neither explorer nor gold goes to tab 1.
        tabs[version.starts_with("explorer") ? 0 : 1].Sections.push_back(std::move(section));
    }
    std::erase_if(tabs, [](const JsonStoreTab& tab) { return tab.Sections.empty(); });
    return tabs;
}

bool ShopLayout::IsShown(const JsonStoreSection& section) const {
    const auto isOpen = [this](const std::string& flag) {
        return _inventoryManager->IsClientFeatureAvailable(flag);
    };
    const auto isDone = [this](const std::string& step) {
        return _inventoryManager->IsTutorialStepCompleted(step);
    };
    const auto isOn = [this](const std::string& name) { return _gameMaster->IsFeatureEnabled(name); };
    const auto isFeature = [](const std::string& name) {
        return ParseEnum<Feature::Feature>(name).has_value();
    };
    // Names that the game doesn't know don't count.
    const auto isOnOrUnknown = [&](const std::string& name) {
        return isOn(name) || !(isFeature(name) || ParseEnum<FeatureFlags>(name));
    };
    using std::ranges::all_of, std::ranges::any_of;
    // A section without any flags is shown, as all_of holds for an empty list and any_of doesn't.
    return all_of(section.RequiredClientFlags, isOpen) && all_of(section.RequiredTutorialFlags, isDone) &&
           all_of(section.RequiredServerFlags, isOnOrUnknown) &&
           !any_of(section.ExcludeIfAnyClientFlags, isOpen) &&
           !any_of(section.ExcludeIfAnyTutorialFlags, isDone) &&
           !any_of(section.ExcludeIfAnyServerFlags,
                   [&](const std::string& name) { return isFeature(name) && isOn(name); });
}

}  // namespace Orvex
