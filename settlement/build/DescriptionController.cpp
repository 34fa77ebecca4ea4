/*
 * Fills the panel that describes the selected card: title with level, a text that fits the state
 * of the confirm button, a progress bar and benefit chips. UpdateView drives it all and takes
 * level, cost and contributions from CardProspects. TextFor chooses the text, ShowBenefits the
 * chips. ShowProgress remembers the last card and level in _card and _level, so that it can tell
 * real growth from a change of card.
 */
#include "settlement/build/DescriptionController.h"

#include "app/localization/LocalizationManager.h"
#include "economy/cards/CardKinds.h"
#include "protocol/gamemaster/HexBuilding.pb.h"
#include "protocol/player/Card.pb.h"
#include "runtime/media/SoundManager.h"
#include "services/settlements/BuildingApi.h"
#include "settlement/build/BuildingBenefits.h"
#include "settlement/build/CardProspects.h"

namespace Orvex {

using Card::CardProto;
using enum ConfirmButtonState;

static constexpr const char* kLevel = "A0DB49BA470C1C9AE2128C3470339153";
// Fixed texts for states that need no numbers. TextFor reaches the Build entry only when the card
// costs no gold.
static constexpr std::pair<ConfirmButtonState, const char*> kTexts[] = {
    {Build, "26BF4CF1BB518AD8151B8D6972EAD1C4"},
    {Unlock, "6C49F98C476D27D05C2B9F6A2FAF83B1"},
    {NotEncountered, "D20BD236BEDDF83CCFD293BBC2CAA00B"},
    {BuildNoPlotsAvailable, "DA63EE3E609435D30471805E8BE94CCC"},
    {CardMissing, "05CD29C65E351F1B8EA0BDF310C733AF"},
    {FabledBuilding, "3DA1EFA236E5797C3E131DFA1515825D"},
};

void DescriptionController::UpdateView(const CardProto& card, ConfirmButtonState state) {
    const int level = _prospects->GrowthOf(card).level;
    const bool isTownHall = CardProspects::IsTownHall(card);
    std::string title = _texts->Text(isTownHall ? BuildingBenefits::TownName(level) : TitleOf(card));
    if (level > 0) title += " – " + _texts->Text(kLevel) + " " + std::to_string(level);
    _title->SetText(title);
    _text->SetText(TextFor(card, state));
    // The bar is hidden for a building at level 0, at the highest level and in the hometown.
    // ShowProgress is then skipped too, so _card and _level keep their former values.
    const bool grows = level > 0 && state != MaxLevel && !_prospects->IsHometown();
    _progress->Show(grows);
    _count->Show(grows);
    if (grows) ShowProgress(card);
    ShowBenefits(card);
}

std::string DescriptionController::TextFor(const CardProto& card, ConfirmButtonState state) const {
    const int level = _prospects->GrowthOf(card).level;
    const int gold = _prospects->GoldCost(card);
    switch (state) {
        case Build:
            // Without a gold cost this leaves the switch and takes the fixed text from kTexts.
            if (gold > 0) return _texts->Format("Costs {0} gold.", gold);
            break;
        case Upgrade:
            // At level 2 without a gold cost it reads "Play more cards to reach level 3."
            return gold > 0 ? _texts->Format("Costs {0} gold.", gold)
                            : _texts->Format("Play more cards to reach level {0}.", level + 1);
        case Craft:
            return _texts->Text(level > 0 ? "1B023DFD52F00BEF6C6CF9F108FF3D98"
                                          : "825908311D926E35E204FFE559E33FA1");
        case TownCenter: {
            const auto* building = _buildings->GetBuildingProto(card.building_id());
            // A town centre without building data is treated as tier 1.
            const int tier = building ? building->tier() : 1;
            return _texts->Format("9635F18A79DCADB0027D667813BE5AEA", tier,
                                  _texts->Text(BuildingBenefits::TownName(tier)));
        }
        case MaxLevel:
            if (_prospects->IsSoloSettlementComplete())
                return _texts->Text("Your settlement is complete. Well done!");
            return _texts->Format(
                "8728F6F8304851B9C455D9AB9C31AF72",
                _texts->Text(CardProspects::IsTownHall(card) ? "1610F44571FEBA48AA8A30A8112A06FE"
                                                             : "1B20E9021B3A16B059287CADDC7862F6"));
        default:
            break;
    }
    const auto text = std::ranges::find(kTexts, state, &std::pair<ConfirmButtonState, const char*>::first);
    // States that neither the switch nor the table covers get an empty text.
    return text == std::end(kTexts) ? "" : _texts->Text(text->second);
}

// What has been given meanwhile fills the bar before the player's eyes.
void DescriptionController::ShowProgress(const CardProto& card) {
    constexpr float kSeconds = 0.75f;
    const CardProspects::Growth growth = _prospects->GrowthOf(card);
    // The start is what the bar displays at this moment, so an update that comes during an
    // animation continues from there instead of jumping.
    const float before = _progress->Value(), now = float(growth.contributed) / float(growth.required);
    const bool isSame = std::exchange(_card, card.id()) == card.id();
    // The exchange stands first in the condition so that _level is stored even when the card
    // differs. Going from 3/10 to 5/10 on the same card and level animates from 0.3 to 0.5; a new
    // card, a new level or a lower value sets the bar at once.
    const bool hasGrown = std::exchange(_level, growth.level) == growth.level && isSame && now > before;
    // Stops the previous animation first, or it would go on overwriting the value set below.
    _fill.Kill();
    if (hasGrown) {
        _fill =
            Animate(*_progress, before, now, kSeconds, [this](float value) { _progress->SetValue(value); });
        _fill.SetEase(Ease::OutQuad);
        // Delayed by the length of the fill, so the count bounces when the bar arrives.
        PunchScale(_count->Host(), glm::vec3(0.25f), 0.5f).SetDelay(kSeconds);
        _sound->PlaySfx("st_play_card_progress_bar");
    } else {
        _progress->SetValue(now);
    }
    _count->SetText(std::to_string(growth.contributed) + "/" + std::to_string(growth.required));
}

void DescriptionController::ShowBenefits(const CardProto& card) {
    // A card without building data gets an empty list, which hides the whole row of chips. The
    // town centre has its own source of benefits, chosen by level alone.
    const auto* building = _buildings->GetBuildingProto(card.building_id());
    const int level = _prospects->GrowthOf(card).level;
    const auto benefits = !building                         ? std::vector<Benefit>()
                          : CardProspects::IsTownHall(card) ? _tells->OfTownHall(level)
                                                            : _tells->Amounts(*building, level);
    _benefits->Element::Show(!benefits.empty());
    _benefits->Show<Label>(benefits.size(), [&](Label& chip, size_t i) {
        chip.SetStyle("chip");
        chip.SetIcon(benefits[i].icon);
        chip.SetText(benefits[i].text);
    });
}

}  // namespace Orvex
