#pragma once

#include "app/screens/Screen.h"
#include "economy/widgets/ResourceCardsUIContainer.h"
#include "settlement/construction/BuildingEffectListSpawner.h"
#include "settlement/construction/BuildingPreviewer.h"

namespace Orvex {

class BuildingApi;
class CardApi;
class DevCardCollection;

// Explains a building: how it looks, what it does and what each level costs. Opened with the CardId of its
// card, or with the building's own id.
class BuildDetailViewPanel : public ScreenFor<std::string> {
public:
    void OnCreate() override;
    void OnOpen(const std::string& cardId) override;

private:
    Slot<Label> _title{this, "title"}, _rarity{this, "rarity"}, _held{this, "held"}, _tips{this, "tips"};
    Slot<BuildingPreviewer> _preview{this, "preview"};
    Slot<BuildingEffectListSpawner> _effects{this, "effects"};
    Slot<ResourceCardsUIContainer> _cost{this, "cost"};
    Slot<Button> _confirmButton{this, "confirmButton"};
    Inject<BuildingApi> _buildings;
    Inject<CardApi> _cards;
    Inject<DevCardCollection> _collection;
};

}  // namespace Orvex
