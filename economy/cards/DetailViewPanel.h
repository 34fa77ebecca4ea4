#pragma once

#include "app/widgets/ModelPictures.h"
#include "economy/Showcase.h"
#include "economy/cards/BuildingEffectListSpawner.h"
#include "economy/widgets/ResourceCardsUIContainer.h"

namespace Orvex {

class BuildingApi;
class CardApi;
class DevCardCollection;
class GameMasterTemplateUpdate;
class IPlayerApi;

struct DetailViewPanelClosed {};

// Tells all about one card, on a sheet in the colour of its rarity: what it is good for, what it takes, and
// some tips.
class DetailViewPanel : public ScreenFor<std::string> {
public:
    void OnCreate() override;
    void OnOpen(const std::string& id) override;
    void OnBackKey() override { Leave(); }
    void OnDestroy() override { Fire(DetailViewPanelClosed{}); }

    // "Lasts 2 hours"
    static std::string DurationText(int seconds, const PlatformAPI::LocalizationManager& texts);
    // The last word of a name stands alone, below the others.
    static std::pair<std::string, std::string> TwoLines(const std::string& title);

private:
    void Fill(const Card::CardProto& card);
    void FillHead(const Card::CardProto& card);
    void FillTips(const Card::CardProto& card);
    Task<> Appear();
    void Leave();
    glm::vec2 Away() const;

    Slot<Panel> _background{this, "background"};
    Slot<Element> _sheet{this, "sheet"}, _tips{this, "tips"};
    Slot<ResourceCardsUIContainer> _cost{this, "cost"};
    Slot<Label> _upperTitle{this, "upperTitle"}, _title{this, "title"}, _held{this, "held"},
        _duration{this, "duration"}, _diceText{this, "diceText"}, _benefits{this, "benefits"},
        _text{this, "text"};
    Slot<TurningModel> _model{this, "model"};
    Slot<CardView> _card{this, "card"};
    Slot<Row> _dice{this, "dice"};
    Slot<BuildingEffectListSpawner> _effects{this, "effects"};
    Slot<Column> _tipLines{this, "tipLines"};
    Slot<Button> _confirmButton{this, "confirmButton"};
    Inject<BuildingApi> _buildings;
    Inject<BuildingMappings> _looks;
    Inject<CardApi> _cards;
    Inject<DevCardCollection> _collection;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<IPlayerApi> _playerApi;
    Inject<MonumentMappings> _monuments{"MonumentIcons"};
    Inject<PlatformAPI::LocalizationManager> _texts;
};

}  // namespace Orvex
