/*
 * Shows the season's remaining time, the dice game bonuses by hours and up to four example cards.
 * OnOpen fills bonuses and cards at each opening, while OnUpdate follows the clock and writes the
 * label only when the second has changed. Time and bonuses come from SeasonUtility; the cards are
 * looked up in CardApi by game type and rarity.
 */
#include "app/localization/LocalizationManager.h"
#include "app/screens/Screen.h"
#include "economy/cards/CardView.h"
#include "protocol/player/Card.pb.h"
#include "services/inventory/CardApi.h"
#include "services/season/SeasonUtility.h"
#include "world/hud/BottomLockupController.h"

namespace Orvex {

// From when on dice games bring how much.
class SeasonBonusRow : public Component {
public:
    Slot<Label> hours{this, "hours"}, multiplier{this, "multiplier"};
};

// The last days of a season: how long it lasts, and what dice games bring until then.
class Season72HourUiController : public Screen {
    void OnCreate() override { OnTap(_closeButton, &Season72HourUiController::GoBack); }
    void OnOpen() override;
    void OnUpdate() override;

    Slot<Button> _closeButton{this, "closeButton"};
    Slot<Label> _time{this, "time"};
    Slot<Column> _bonuses{this, "bonuses"};
    Slot<Grid> _cards{this, "cards"};
    Inject<BuildingMappings> _buildings;
    Inject<CardApi> _cardApi;
    Inject<PlatformAPI::LocalizationManager> _texts;
    Inject<SeasonUtility> _season;
    // No count of seconds from zero up equals -1, so the first update writes the label.
    int64_t _shownSecond = -1;
};
static const ShownBy<Season72HourUiController> kRow{kSeasonBonus, {.behind = Behind::World}};

void Season72HourUiController::OnOpen() {
    // The longest time stands first.
    auto bonuses = _season->MinigameBoostInfos();
    std::ranges::reverse(bonuses);
    _bonuses->Show<SeasonBonusRow>(bonuses.size(), [&](SeasonBonusRow& row, size_t i) {
        // The inner Format brings the space in front of the number, as the text has none there: 24
        // gives "The last 24 hours" with a bold number.
        row.hours->SetText(_texts->Format("The last{0} hours", Format(" <b>{0}</b>", bonuses[i].Hours)));
        row.multiplier->SetText(Format("{0}x", int(bonuses[i].Multiplier)));
    });

    static constexpr std::pair<Card::MinigameType, Rarity::Rarity> kExamples[] = {
        {Card::LUMBER_0, Rarity::COMMON},
        {Card::BRICK_0, Rarity::UNCOMMON},
        {Card::WOOL_0, Rarity::RARE},
        {Card::GRAIN_0, Rarity::EPIC}};
    std::vector<const Card::CardProto*> cards;
    for (const auto& [type, rarity] : kExamples) {
        const Card::CardProto* best = nullptr;
        // The first card of the type is taken, then replaced once by the first with the wanted
        // rarity. With a common and an uncommon BRICK_0 card the uncommon one wins; with the
        // common one alone, that is shown.
        for (const auto& card : _cardApi->CardList())
            if (card.minigame_type() == type &&
                (!best || (card.rarity() == rarity && best->rarity() != rarity)))
                best = &card;
        if (best) cards.push_back(best);
    }
    _cards->Show<CardView>(cards.size(), [&](CardView& view, size_t i) {
        // Only a fourth card is dressed as any resource; when a type has no card at all, fewer
        // than four are listed and none is.
        if (i + 1 < std::size(kExamples)) return view.Show(*cards[i]);
        CardLook any = LookOf(*cards[i], *_buildings);
        any.title = _texts->Text("Any resource");
        any.mark = "gift";
        view.Show(any);
    });
}

void Season72HourUiController::OnUpdate() {
    using namespace std::chrono;
    const auto left = duration_cast<seconds>(_season->CurrentSeasonTimeLeft()).count();
    if (std::exchange(_shownSecond, left) == left) return;
    // Hours are not split into days: 200000 seconds left give 55, 33 and 20.
    _time->SetText(Format("{0:D2} {1:D2} {2:D2}", left / 3600, left / 60 % 60, left % 60));
}

}  // namespace Orvex
