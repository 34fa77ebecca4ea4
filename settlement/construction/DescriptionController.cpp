/*
 * Fills the texts about one card, with UpdateView as the single way in. Title and rarity come
 * first, then one of two parts that take turns: a progress bar for a building that stands here and
 * can still grow, or a line chosen by the confirm button's state. The benefits close the view. The
 * card id and level of the last bar are remembered, so that a gain on the same building can be
 * told from a change to another card.
 */
#include "settlement/construction/DescriptionController.h"

#include "app/localization/LocalizationManager.h"
#include "economy/cards/BuildingBenefits.h"
#include "economy/cards/CardKinds.h"
#include "protocol/gamemaster/HexBuilding.pb.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/player/Card.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/media/SoundManager.h"
#include "services/season/SeasonUtility.h"
#include "services/settlements/BuildingApi.h"
#include "settlement/board/SettlementModel.h"
#include "settlement/construction/CardProspects.h"

namespace Orvex {

using Card::CardProto;
using enum ConfirmButtonState;

static constexpr const char* kLevel = "Level";

namespace {

struct Line {
    ConfirmButtonState state;
    const char *text, *style = "center lacks";
};
// Looked up by state, so the order is free, and a state that is missing here shows no line.
// ShowLine fills the placeholders: TownCenter takes a level and a town name, MaxLevel a single
// noun.
constexpr Line kLines[] = {
    {Build, "Pick a plot and build.", "center muted"},
    {Craft, "Craft this card to build it here.", "center"},
    {Unlock, "Research this card to use it."},
    {TownCenter, "Needs a town center of level {0} ({1})."},
    {NotEncountered, "You have not met this card yet."},
    {FabledBuilding, "You have not met this card yet."},
    {MaxLevel, "This {0} has reached its highest level.", "center"},
    {BuildNoPlotsAvailable, "All plots are taken."},
};

struct RarityLook {
    const char* name;
    uint32_t banner;
};
// The index is the card's rarity number, so the order must stay as it is.
constexpr RarityLook kRarities[] = {{"Common", 0x726357},
                                    {"Uncommon", 0x728B49},
                                    {"Rare", 0x4C848D},
                                    {"Epic", 0x88568D},
                                    {"Legendary", 0xD26818}};

}  // namespace

void DescriptionController::UpdateView(const CardProto& card, ConfirmButtonState state) {
    const int level = _prospects->GrowthOf(card).level;
    const bool isTownHall = CardProspects::IsTownHall(card);
    std::string title = _texts->Text(isTownHall ? BuildingBenefits::TownName(level) : TitleOf(card));
    if (level > 0) title += " - " + _texts->Text(kLevel) + " " + std::to_string(level);
    _title->SetText(title);
    ShowRarity(card.rarity());
    // What stands here shows how far it is, unless it is complete.
    const auto* building = _buildings->GetBuildingProto(card.building_id());
    // Level 0 gets a line, level 3 of 5 the bar, and level 5 of 5 a line again. Without a building
    // record no highest level is known, so anything built counts as growing.
    const bool grows = level > 0 && (!building || level < building->max_level());
    _growth->Element::Show(grows);
    _text->Show(!grows);
    if (grows)
        ShowProgress(card);
    else
        ShowLine(card, state);
    ShowBenefits(card);
}

void DescriptionController::ShowRarity(int rarity) {
    // A rarity outside 0 to 4 falls back to the first entry instead of reading past the table.
    const RarityLook& look = kRarities[rarity < 0 || rarity > 4 ? 0 : rarity];
    _rarity->SetText(_texts->Format("{0} card", _texts->Text(look.name)));
    _rarity->SetFill(Rgb(look.banner));
}

void DescriptionController::ShowLine(const CardProto& card, ConfirmButtonState state) {
    // A card that could be crafted but whose tier is too high for the settlement gets the line
    // about the town center instead.
    if (state == Craft && _prospects->StatusOf(card).isTierTooLow) state = TownCenter;
    const auto* line = std::ranges::find(kLines, state, &Line::state);
    if (line == std::end(kLines)) return _text->Hide();
    _text->SetStyle(line->style);
    if (state == TownCenter) {
        const auto* building = _buildings->GetBuildingProto(card.building_id());
        // Without a building record the level is taken from the rarity: rarity 2 asks for level 3.
        const int level = building ? building->tier() : card.rarity() + 1;
        _text->SetText(_texts->Format(line->text, level, _texts->Text(BuildingBenefits::TownName(level))));
    } else if (state == MaxLevel) {
        const char* what = CardProspects::IsTownHall(card) ? "Settlement" : "building";
        _text->SetText(_texts->Format(line->text, _texts->Text(what)));
    } else {
        _text->SetText(_texts->Text(line->text));
    }
}

// What has been given meanwhile fills the bar before the player's eyes.
void DescriptionController::ShowProgress(const CardProto& card) {
    constexpr float kSeconds = 0.75f;
    const CardProspects::Growth growth = _prospects->GrowthOf(card);
    // The old value has to be read before SetProgress replaces it. GrowthOf keeps the requirement
    // at 1 or more, so the division holds.
    const float before = _progress->Value(), now = float(growth.contributed) / float(growth.required);
    const bool isSame = std::exchange(_card, card.id()) == card.id();
    // The exchange stands first in the condition so that the level is stored even when the card
    // has changed. Going from 2 of 8 to 4 of 8 on one level runs the bar from 0.25 to 0.5; a new
    // card or a new level sets it at once.
    const bool hasGrown = std::exchange(_level, growth.level) == growth.level && isSame && now > before;
    _progress->SetProgress(now, hasGrown, hasGrown ? kSeconds : 0);
    if (hasGrown) {
        // The numbers jump only when the bar has arrived, hence the delay of its full running
        // time.
        for (Label* number : {_count.Get(), _missing.Get()})
            PunchScale(number->Host(), glm::vec3(0.25f), 0.5f).SetDelay(kSeconds);
        _sound->PlaySfx("st_play_card_progress_bar");
    }
    const int next = growth.level + 1;
    std::string goal = _texts->Text(kLevel) + " " + std::to_string(next);
    if (CardProspects::IsTownHall(card)) goal += " (" + _texts->Text(BuildingBenefits::TownName(next)) + ")";
    _goal->SetText(_texts->Text("Working towards ") + "<b>" + goal + ".</b>");
    // In a hometown, where a single card makes a level, this reads 1 and the count reads "0 of 1".
    _missing->SetText(std::to_string(growth.required - growth.contributed));
    _count->SetText(_texts->Format("{0} of {1}", growth.contributed, growth.required));
}

void DescriptionController::ShowBenefits(const CardProto& card) {
    const auto* building = _buildings->GetBuildingProto(card.building_id());
    const int level = _prospects->GrowthOf(card).level;
    const bool isBrief =
        _model->IsIntroTutorial() && _gameMaster->IsFeatureEnabled(FeatureFlags::STREAMLINED_FTUE);
    // The missing record is tested first, since Amounts needs the building itself. An empty list
    // hides the whole row below.
    auto benefits = !building || isBrief ? std::vector<Benefit>()
                    : CardProspects::IsTownHall(card)
                        ? _tells->OfTownHall(level)
                        : _tells->Amounts(*building, level, _prospects->PointsPerCard(card));
    // Between seasons the victory points are left out; they are recognised by their icon name.
    if (_season->IsBreak())
        std::erase_if(benefits, [](const Benefit& benefit) { return benefit.icon == "vp"; });
    // The qualified call switches visibility, while the Show below it fills the row with chips.
    _benefits->Element::Show(!benefits.empty());
    _benefits->Show<Label>(benefits.size(), [&](Label& chip, size_t i) {
        chip.SetStyle("chip");
        chip.SetIcon(benefits[i].icon);
        chip.SetText(benefits[i].text);
    });
}

}  // namespace Orvex
