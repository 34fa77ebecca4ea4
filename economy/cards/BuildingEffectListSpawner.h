#pragma once

#include "economy/cards/BuildingBenefits.h"
#include "engine/ui/Widgets.h"

namespace Orvex {

// One thing that a building does.
class BuildingEffectUi : public Component {
public:
    // Only the full one explains it.
    enum class DisplayMode : uint8_t { SuperShort, Short, Full };
    void UpdateDisplay(const Benefit& benefit, DisplayMode mode = DisplayMode::Full);

private:
    Slot<Picture> _icon{this, "icon"};
    Slot<Label> _shortDesc{this, "shortDesc"}, _description{this, "description"};
};

// What it does at one occasion, under the name of that.
class BuildingEffectGroup : public Component {
public:
    void Show(const BenefitGroup& group, BuildingEffectUi::DisplayMode mode, bool hasHeader);

private:
    Slot<Label> _header{this, "header"};
    Slot<Column> _effects{this, "effects"};
};

// All that a building does: when it is built, with the dice, when it is tapped, and what later levels bring.
class BuildingEffectListSpawner : public Component {
public:
    using DisplayMode = BuildingEffectUi::DisplayMode;
    DisplayMode displayMode = DisplayMode::Full;
    bool hasHeaders = true;

    void UpdateList(const Building::BuildingProto& building, const EffectListing& listing = {});

private:
    Slot<Column> _groups{this, "groups"};
    Slot<Label> _empty{this, "empty"};
    Inject<BuildingBenefits> _tells;
    Inject<PlatformAPI::LocalizationManager> _texts;
};

}  // namespace Orvex
