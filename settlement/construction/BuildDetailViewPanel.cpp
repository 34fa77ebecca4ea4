/*
 * Fills the details screen of one building. OnOpen finds the card, then the building that the card
 * names, and hands the data of both to the widgets.
 */
#include "settlement/construction/BuildDetailViewPanel.h"

#include "economy/Goods.h"
#include "economy/cards/CardKinds.h"
#include "economy/cards/CardText.h"
#include "economy/cards/DevCardCollection.h"
#include "engine/core/Log.h"
#include "protocol/gamemaster/HexBuilding.pb.h"
#include "protocol/player/Card.pb.h"
#include "services/inventory/CardApi.h"
#include "services/settlements/BuildingApi.h"
#include "settlement/SettlementSignals.h"

namespace Orvex {

static const ShownBy<BuildDetailViewPanel> kRow{kBuildingDetails, {.behind = Behind::Screen}};

void BuildDetailViewPanel::OnCreate() { OnTap(_confirmButton, &BuildDetailViewPanel::GoBack); }

void BuildDetailViewPanel::OnOpen(const std::string& cardId) {
    const Card::CardProto* card = _cards->FindCard(cardId);
    const auto* building = card ? _buildings->GetBuildingProto(card->building_id()) : nullptr;
    // Reached both for an unknown card and for a card whose building isn't found. Leaving here
    // keeps the code below free of null checks.
    if (!building) {
        Log::Error("Cannot display card ID [" + cardId +
                   "] in Building Detail View because it does not have a building ID");
        return GoBack();
    }
    _title->SetTextKey(TitleOf(*card));
    // Fabled cards show no rarity. Icon and text are still set, but stay hidden.
    _rarity->Show(card->type() != Card::FABLED_CARD);
    _rarity->SetIcon(RankOf(*card));
    _rarity->SetTextKey(RarityKey(card->rarity()));
    _held->SetText(NumberText(_collection->CountHeld(card->id())));
    _preview->LoadBuilding(building->id());
    _effects->UpdateList(*building, {.hasShortTitles = true});
    // The tip is optional, and an empty key hides its label.
    _tips->Show(!card->flavor_text_loc_key().empty());
    _tips->SetTextKey(card->flavor_text_loc_key());
    _cost->Init(building->upgrade_cost().resource_bundle());
}

}  // namespace Orvex
