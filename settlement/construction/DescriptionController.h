/*
 * Declares the part of the build screen that describes one card; UpdateView refreshes all of it
 * through the private steps, which read the card's standing from CardProspects.
 */
#pragma once

#include "engine/ui/Widgets.h"
#include "protocol/Forward.h"
#include "settlement/board/ConfirmButtonState.h"
#include "settlement/grow/SettlementGrowProgressBar.h"

namespace Orvex::PlatformAPI {
class LocalizationManager;
}

namespace Orvex {

class BuildingApi;
class BuildingBenefits;
class CardProspects;
class GameMasterTemplateUpdate;
class SeasonUtility;
class SettlementModel;
class SoundManager;

// Tells what the card in the middle is, how its building stands here and what can be done next.
class DescriptionController : public Component {
public:
    // Nothing here listens for changes, so the owner has to call this again whenever the card, its
    // contributions or the button state change.
    void UpdateView(const Card::CardProto& card, ConfirmButtonState state);

private:
    void ShowRarity(int rarity);
    void ShowBenefits(const Card::CardProto& card);
    void ShowProgress(const Card::CardProto& card);
    void ShowLine(const Card::CardProto& card, ConfirmButtonState state);

    Slot<Label> _title{this, "title"}, _rarity{this, "rarity"}, _text{this, "text"}, _goal{this, "goal"},
        _count{this, "count"}, _missing{this, "missing"};
    Slot<Row> _benefits{this, "benefits"};
    // Takes turns with _text: UpdateView shows one and hides the other.
    Slot<Column> _growth{this, "growth"};
    Slot<SettlementGrowProgressBar> _progress{this, "progress"};
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<SettlementModel> _model;
    Inject<SoundManager> _sound;
    Inject<BuildingApi> _buildings;
    Inject<BuildingBenefits> _tells;
    Inject<CardProspects> _prospects;
    Inject<SeasonUtility> _season;
    Inject<PlatformAPI::LocalizationManager> _texts;
    std::string _card;  // whose progress shows
    // Level at the last progress shown; together with _card it decides whether the bar runs or
    // jumps.
    int _level = 0;
};

}  // namespace Orvex
