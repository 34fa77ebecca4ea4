#include "settlement/construction/DescriptionController.h"

#include "app/localization/LocalizationManager.h"
#include "economy/cards/CardKinds.h"
#include "protocol/gamemaster/HexBuilding.pb.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/player/Card.pb.h"
#include "runtime/media/SoundManager.h"
#include "services/settlements/BuildingApi.h"
#include "settlement/construction/BuildingBenefits.h"
#include "settlement/construction/CardProspects.h"

namespace Orvex {

using Card::CardProto;
using enum ConfirmButtonState;

static constexpr const char* kLevel = "A0DB49BA470C1C9AE2128C3470339153";

namespace {

struct Line {
    ConfirmButtonState state;
    const char *text, *style = "center lacks";
};
constexpr Line kLines[] = {
    {Build, "26BF4CF1BB518AD8151B8D6972EAD1C4", "center muted"},
    {Craft, "825908311D926E35E204FFE559E33FA1", "center"},
    {Unlock, "6C49F98C476D27D05C2B9F6A2FAF83B1"},
    {TownCenter, "9635F18A79DCADB0027D667813BE5AEA"},
    {NotEncountered, "D20BD236BEDDF83CCFD293BBC2CAA00B"},
    {FabledBuilding, "D20BD236BEDDF83CCFD293BBC2CAA00B"},
    {MaxLevel, "8728F6F8304851B9C455D9AB9C31AF72", "center"},
    {BuildNoPlotsAvailable, "DA63EE3E609435D30471805E8BE94CCC"},
};

struct RarityLook {
    const char* name;
    uint32_t banner;
};
constexpr RarityLook kRarities[] = {{"D13BC5B68B2BD9E18F29777DB17CC563", 0x726357},
                                    {"A4FD1FF3AB1075FE7F3FB30EC3829A00", 0x728B49},
                                    {"A2CC588F2AB07AD61B05400F593EEB0A", 0x4C848D},
                                    {"E3F530E977D74053C6D70EB84886E756", 0x88568D},
                                    {"9461CD71B44420AA1D0E6487F1B7BB60", 0xD26818}};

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
    const RarityLook& look = kRarities[rarity < 0 || rarity > 4 ? 0 : rarity];
    _rarity->SetText(_texts->Format("3C9CD5CA67B44788A924D3B1155AEDB6", _texts->Text(look.name)));
    _rarity->SetFill(Rgb(look.banner));
}

void DescriptionController::ShowLine(const CardProto& card, ConfirmButtonState state) {
    const auto* line = std::ranges::find(kLines, state, &Line::state);
    if (line == std::end(kLines)) return _text->Hide();
    _text->SetStyle(line->style);
    if (state == TownCenter) {
        const int level = card.rarity() + 1;
        _text->SetText(_texts->Format(line->text, level, _texts->Text(BuildingBenefits::TownName(level))));
    } else if (state == MaxLevel) {
        const char* what = CardProspects::IsTownHall(card) ? "1610F44571FEBA48AA8A30A8112A06FE"
                                                           : "1B20E9021B3A16B059287CADDC7862F6";
        _text->SetText(_texts->Format(line->text, _texts->Text(what)));
    } else {
        _text->SetText(_texts->Text(line->text));
    }
}

// What has been given meanwhile fills the bar before the player's eyes.
void DescriptionController::ShowProgress(const CardProto& card) {
    constexpr float kSeconds = 0.75f;
    const CardProspects::Growth growth = _prospects->GrowthOf(card);
    const float before = _progress->Value(), now = float(growth.contributed) / float(growth.required);
    const bool isSame = std::exchange(_card, card.id()) == card.id();
    const bool hasGrown = std::exchange(_level, growth.level) == growth.level && isSame && now > before;
    _progress->SetProgress(now, hasGrown, hasGrown ? kSeconds : 0);
    if (hasGrown) {
        for (Label* number : {_count.Get(), _missing.Get()})
            PunchScale(number->Host(), glm::vec3(0.25f), 0.5f).SetDelay(kSeconds);
        _sound->PlaySfx("st_play_card_progress_bar");
    }
    const int next = growth.level + 1;
    std::string goal = _texts->Text(kLevel) + " " + std::to_string(next);
    if (CardProspects::IsTownHall(card)) goal += " (" + _texts->Text(BuildingBenefits::TownName(next)) + ")";
    _goal->SetText(_texts->Text("678B2A436B9635178410AA6B69B13058") + "<b>" + goal + ".</b>");
    _missing->SetText(std::to_string(growth.required - growth.contributed));
    _count->SetText(_texts->Format("1B36FF2D158CB7EC4E38D5A8E663734B", growth.contributed, growth.required));
}

void DescriptionController::ShowBenefits(const CardProto& card) {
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
