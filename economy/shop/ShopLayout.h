#pragma once

#include <string>
#include <vector>

#include "engine/core/Scoped.h"

namespace Orvex {

class GameMasterTemplateUpdate;
class InventoryManager;

// What the shop shows where, as the game's settings say. Fields are named as in there.
struct JsonBundleDisplayItem {
    std::string ScriptableImagePath, Text, Text_Loc_Key, Quantity;
};
struct JsonStoreSectionItem {
    int Type = 0;  // only those of type 1 are items of the store
    std::string Id, BannerText, BannerRgba, BannerFontRgba, OriginalPrice;
    std::vector<JsonBundleDisplayItem> BundleDisplay;
    int BubbleQuantity = 0;
};
struct JsonStoreSectionHeadline {
    int TemplateId = 0;
    std::string Rgba, Text, FontRgba;
};
struct JsonBundleBarInfo {
    std::string DefaultText, MissingItemText, Rgba, FontRgba;
};
struct JsonStoreSection {
    std::string Version, DeepLinkSectionId;
    bool HideIfEmpty = false;
    JsonStoreSectionHeadline Headline;
    JsonBundleBarInfo BundleBar;
    std::vector<JsonStoreSectionItem> Items;
    int GridCols = 0;
    std::vector<std::string> RequiredClientFlags, RequiredServerFlags, RequiredTutorialFlags,
        ExcludeIfAnyClientFlags, ExcludeIfAnyServerFlags, ExcludeIfAnyTutorialFlags;
};
struct JsonStoreTab {
    int TabPosition = 0;
    std::string Name;
    std::vector<JsonStoreSection> Sections;
};

class ShopLayout : public Service {
public:
    // In the order of their positions; none when the settings can't be read.
    std::vector<JsonStoreTab> Read() const;

private:
    // Settings of an older form have no tabs: sections go by their names, and have conditions.
    std::vector<JsonStoreTab> Convert(std::vector<JsonStoreSection> sections) const;
    bool IsShown(const JsonStoreSection& section) const;

    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<InventoryManager> _inventoryManager;
};

}  // namespace Orvex
