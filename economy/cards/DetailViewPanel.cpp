/*
 * Fills a sheet with all about one card and slides it in and out. OnOpen finds the card by its id,
 * Fill spreads its data over the widgets with the help of FillHead and FillTips, and Appear brings
 * the sheet up. The button and the back key both end in Leave. Widgets that a card has no use for
 * are hidden explicitly, so each fill sets both cases.
 */
#include "economy/cards/DetailViewPanel.h"

#include <sstream>

#include "economy/EconomySignals.h"
#include "economy/Goods.h"
#include "economy/cards/CardExhibition.h"
#include "economy/cards/CardText.h"
#include "engine/core/Log.h"
#include "engine/text/Culture.h"
#include "protocol/gamemaster/HexBuilding.pb.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/player/Card.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "rpc/gamemaster/KnownIds.h"
#include "services/inventory/CardApi.h"
#include "services/player/IPlayer.h"
#include "services/settlements/BuildingApi.h"

namespace Orvex {

using Card::CardProto;

static const ShownBy<DetailViewPanel> kRow{kCardDetails, {.behind = Behind::Screen}};

static Color ColorOf(int rarity) {
    static constexpr Color kColors[] = {{0.45f, 0.39f, 0.34f, 1},
                                        {0.45f, 0.55f, 0.29f, 1},
                                        {0.30f, 0.52f, 0.55f, 1},
                                        {0.53f, 0.34f, 0.55f, 1},
                                        {0.53f, 0.34f, 0.55f, 1}};
    // The two highest rarities share a colour; numbers outside the table take its nearest end.
    return kColors[std::clamp(rarity, 0, 4)];
}

std::string DetailViewPanel::DurationText(int seconds, const PlatformAPI::LocalizationManager& texts) {
    const double hours = seconds / 3600.0;
    // Chosen before rounding, so 3000 seconds are 50 minutes, while 5000 are 1.39 hours and read
    // as 1 hour.
    if (hours < 1) return texts.Format("Lasts {0} minutes", std::nearbyint(hours * 60));
    // Halves go to the even number in the default rounding mode: 5400 seconds and 9000 seconds
    // both last 2 hours.
    const double shown = std::nearbyint(hours);
    return texts.Format(shown == 1 ? "Lasts {0} hour" : "Lasts {0} hours", shown);
}

std::pair<std::string, std::string> DetailViewPanel::TwoLines(const std::string& title) {
    const size_t first = title.find(' '), last = title.rfind(' ');
    // Without a space, or with one at the very start, the whole title goes into the lower line.
    // Otherwise "Old Market Square" becomes "Old Market" and "Square".
    if (first == 0 || first == title.npos) return {"", title};
    return {title.substr(0, last), title.substr(last + 1)};
}

void DetailViewPanel::OnCreate() { OnTap(_confirmButton, &DetailViewPanel::Leave); }

void DetailViewPanel::OnOpen(const std::string& id) {
    // An unknown id is logged, and the sheet still comes up, unfilled, so that there is a button
    // to leave by.
    if (const CardProto* card = _cards->FindCard(id))
        Fill(*card);
    else
        Log::Error("Cannot display card ID [" + id + "]");
    Appear();
}

void DetailViewPanel::Fill(const CardProto& card) {
    // Null for cards that are no building; the choices further down depend on it.
    const auto* building = _buildings->GetBuildingProto(card.building_id());
    FillHead(card);
    _background->SetFill(ColorOf(card.rarity()));

    const int seconds = _gameMaster->GetBoostLifetime(card.modifier_type());
    // Both are needed: the card must have a modifier, and the game master a lifetime for it.
    _duration->Show(card.modifier_type() && seconds > 0);
    _duration->SetText(DurationText(seconds, *_texts));

    // Rarity 0 gives one die, rarity 4 five, in step with the picture that CardView chooses for
    // minigames.
    const int dice = card.minigame_type() ? card.rarity() + 1 : 0;
    _dice->Show(dice > 0);
    _dice->Show<Picture>(size_t(dice), [](Picture& die, size_t i) {
        die.SetIcon("dice" + std::to_string(i + 1));
        die.Transform().SetSize(glm::vec2(88));
    });
    _diceText->Show(dice > 0);
    _diceText->SetText(_texts->Format("You get {0} dice.", dice));

    const bool isGarden = card.id() == Known::Cards.Garden;
    _benefits->Show(card.type() == Card::PERSONAL_SETTLEMENT);
    _benefits->SetTextKey(isGarden ? "Play this card where you want to walk: tiles appear around you."
                                   : "What it does");
    // Either the list of effects or the description is seen, never both.
    _effects->Host().SetActive(building);
    if (building) _effects->UpdateList(*building, {.hasShortTitles = true});
    _text->Show(!building);
    _text->SetText(DescriptionOf(card, *_texts, *_gameMaster));
    // Without a building an empty bundle is passed, so that no cost of an earlier card remains.
    _cost->Init(building ? building->upgrade_cost().resource_bundle() : Resource::CurrencyProto());
    FillTips(card);
}

// A building turns round; all else is shown as the card.
void DetailViewPanel::FillHead(const CardProto& card) {
    const std::string title = _texts->Text(TitleOf(card));
    const auto [upper, lower] = TwoLines(title);
    const bool isPlace = card.type() == Card::PERSONAL_SETTLEMENT;
    const std::string rarity = card.type() == Card::FABLED_CARD ? "" : _texts->Text(RarityKey(card.rarity()));
    // A place has its name over both lines; any other card has its rarity above and the full name
    // below. Fabled cards leave the upper line empty.
    _upperTitle->SetText(isPlace ? upper : rarity);
    _title->SetText(isPlace ? lower : title);
    _held->SetText(NumberText(_collection->CountHeld(card.id())));

    // Turn tells whether there is a model for this picture; if not, the flat card takes its place.
    const bool hasModel = _model->Turn(PictureOf(card, *_looks, *_monuments, _playerApi->PlayerFaction()));
    _model->Show(hasModel);
    _card->Host().SetActive(!hasModel);
    if (hasModel) return;
    _card->Show(card);
    // Large cards hide their own title, which already stands on the sheet.
    _card->SetLarge();
}

void DetailViewPanel::FillTips(const CardProto& card) {
    std::vector<std::string> tips;
    std::istringstream lines(
        _texts->Text(card.flavor_text_loc_key().empty() ? card.flavor_text() : card.flavor_text_loc_key()));
    // Each line of the flavor text becomes a tip of its own; empty lines are dropped, and without
    // tips the whole section is hidden.
    for (std::string line; std::getline(lines, line);)
        if (!line.empty()) tips.push_back(line);
    _tips->Show(!tips.empty());
    _tipLines->Show<FactRow>(tips.size(), [&](FactRow& row, size_t i) {
        row.icon->SetIcon("info");
        row.text->SetText(tips[i]);
    });
}

// Just below its place by its own height and a margin: a sheet 800 high waits at -830.
glm::vec2 DetailViewPanel::Away() const { return {0, -Host().AsRect()->Height() - 30}; }

// Nothing can be pressed on the way.
Task<> DetailViewPanel::Appear() {
    _confirmButton->SetInteractable(false);
    // Moved away before the first wait, so that the sheet isn't seen in its final place before it
    // slides in.
    _sheet->Transform().SetAnchoredPosition(Away());
    co_await Seconds(0.1);
    co_await MoveAnchored(*_sheet, {0, 0}, 0.2f).SetEase(Ease::OutCubic);
    _confirmButton->SetInteractable(true);
}

void DetailViewPanel::Leave() {
    // Stops a second tap during the slide from going back twice.
    _confirmButton->SetInteractable(false);
    // Not awaited; GoBack follows at once, while the sheet is still moving.
    MoveAnchored(*_sheet, Away(), 0.3f).SetEase(Ease::InCubic);
    GoBack();
}

}  // namespace Orvex
