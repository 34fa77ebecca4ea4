/*
 * Lets the player browse building cards in a carousel and turn them into buildings or
 * contributions. ShowCard reads the status of the middle card, derives the confirm state from it
 * and fills the panel; Confirm and TapCard later act on that stored state. The view moves between
 * Cards, Plots, where a free plot is picked, and Empty, while a deed is under way and input is
 * held back. Build and Contribute note the old level in a Deed before they act, and Finish
 * compares it with the new one to choose between a short thank-you and the results screen.
 */
#include "settlement/build/SettlementViewBuildScreen.h"

#include "app/localization/LocalizationManager.h"
#include "economy/Showcase.h"
#include "guide/ModuleSpawner.h"
#include "guide/QuestChainController.h"
#include "guide/TutorialSteps.h"
#include "protocol/gamemaster/HexBuilding.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/Card.pb.h"
#include "protocol/player/ClientEntity.pb.h"
#include "protocol/world/SettlementInfo.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/media/SoundManager.h"
#include "services/inventory/CraftingUtility.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerApi.h"
#include "services/settlements/BuildingApi.h"
#include "services/settlements/BuildingTrackerApi.h"
#include "settlement/BuildingCardSuggestionList.h"
#include "settlement/SettlementActions.h"
#include "settlement/board/BoardRules.h"
#include "settlement/build/BuildingBenefits.h"
#include "settlement/build/QuickActionArrow.h"
#include "settlement/scene/SettlementScene.h"
#include "settlement/scene/SettlementViewSceneDirector.h"
#include "telemetry/Events.h"
#include "telemetry/FirstTimes.h"
#include "telemetry/OrvexTelemetry.h"
#include "world/effects/Celebrations.h"

namespace Orvex {

static const ShownBy<SettlementViewBuildScreen> kBuildScreen{"SettlementViewUiBuildGrow"};

using Card::CardProto;
using enum ConfirmButtonState;

namespace {

// What the button says, if it can be pressed at all, and the line above it.
struct Offer {
    ConfirmButtonState state;
    // A null verb hides the button. The text is a key for the localization manager, and TextFor
    // fills in placeholders for some states.
    const char *verb, *text;
};
// ShowOffer reads the row it finds straight away, so a state that reaches it needs a row here.
// Upgrade's line is composed in TextFor, which doesn't read the text of that row.
constexpr Offer kOffers[] = {
    {Craft, "Craft", "825908311D926E35E204FFE559E33FA1"},
    {Build, "Build", "26BF4CF1BB518AD8151B8D6972EAD1C4"},
    {Upgrade, "Play", ""},
    {TownCenter, "To the town centre", "9635F18A79DCADB0027D667813BE5AEA"},
    {Unlock, "Research", "6C49F98C476D27D05C2B9F6A2FAF83B1"},
    {NotEncountered, nullptr, "D20BD236BEDDF83CCFD293BBC2CAA00B"},
    {MaxLevel, nullptr, "8728F6F8304851B9C455D9AB9C31AF72"},
    {BuildNoPlotsAvailable, "Grow the town", "DA63EE3E609435D30471805E8BE94CCC"},
    {CardMissing, nullptr, "05CD29C65E351F1B8EA0BDF310C733AF"},
    {FabledBuilding, nullptr, "D20BD236BEDDF83CCFD293BBC2CAA00B"},
};

// Compares with ==. StatusOf passes the address of a card, so there a match means the very same
// card object, not an equal copy.
bool Has(const auto& list, const auto& value) { return std::ranges::count(list, value) > 0; }
bool IsTownHall(const CardProto& card) { return card.type() == Card::TOWN_HALL_CARD; }

}  // namespace

void SettlementViewBuildScreen::OnCreate() {
    OnTap(_backButton, &SettlementViewBuildScreen::Back);
    // Neither step button checks a limit itself, because Choose clamps what it is given.
    OnTap(_subtractButton, [this] { Choose(_contributions - 1); });
    OnTap(_addButton, [this] { Choose(_contributions + 1); });
    OnTap(_confirmButton, &SettlementViewBuildScreen::Confirm);
    // The plot is looked up at the moment of the tap, and without one nothing is opened.
    OnTap(_removeButton, [this] {
        const CardProto* card = Current();
        if (const Rpc::BuildPlotProto* plot = card ? PlotOf(*card) : nullptr)
            Fire(OpenScreenSignal{.Screen = "SettlementViewUiRemoveBuilding",
                                  .PrevScreen = Id(),
                                  .With = HexVertIndex(plot->index())});
    });
    OnTap(_filterButton, [this] { OpenScreen("SettlementViewUiDeckList"); });
    OnTap(_achievementsButton, [this] {
        Fire(OpenScreenSignal{.Screen = "PlayerProfile", .PrevScreen = Id(), .CardId = "Achievements"});
    });
    // This is how swiping refreshes the panel: the carousel reports a newly centred card and
    // ShowCard rebuilds everything that depends on it.
    _carousel->Centered.Add(*this, [this] { ShowCard(); });
    On(&SettlementViewBuildScreen::OnVertexSelected);
    On(&SettlementViewBuildScreen::OnFaceSelected);
    // Just remembers the id. OnOpen uses it when the opening signal names no other card, but a
    // ShowCard in between overwrites it with the card in the middle.
    On<MoveCarouselToCardIdSignal>([this](const auto& signal) { _card = signal.CardId; });
    _result->Hide();
    _played->Hide();
}

// What was tapped outranks the card id: a plot with a building selects that building's card, and
// the town hall's face selects the town hall card. A free plot leaves the card alone and is kept
// in _plot, so that Confirm can build there without asking for a place.
void SettlementViewBuildScreen::OnOpen(const OpenScreenSignal& signal) {
    if (!signal.CardId.empty()) _card = signal.CardId;
    // The pointer form of any_cast gives null when With holds another type or nothing, where the
    // value form would throw.
    if (const auto* plot = std::any_cast<HexVertIndex>(&signal.With)) {
        if (const CardProto* built = _list->GetCardProtoFromBuildPlotMatchingVertIndex(*plot))
            _card = built->id();
        else
            _plot = *plot;
    }
    if (signal.With.type() == typeid(HexFaceIndex)) _card = TownHallCard();
    ShowCards(_card);
}

void SettlementViewBuildScreen::OnBackKey() { Back(); }
// While the view is Empty the back key is swallowed, so a running deed can't be left halfway. From
// Plots it returns to the cards, and from Cards it leaves the screen.
void SettlementViewBuildScreen::Back() {
    if (_view == View::Empty) return;
    if (_view == View::Plots) return Show(View::Cards);
    GoBack();
}

// --- The cards

const CardProto* SettlementViewBuildScreen::Current() const {
    const auto& cards = _list->AllCardProtos();
    // A negative position turns into a huge size_t, so the one comparison below covers both ends
    // and an empty list.
    const auto index = size_t(_carousel->Current());
    return index < cards.size() ? cards[index] : nullptr;
}
// Takes the first plot, so further buildings of the same kind would not be seen by the level,
// progress or remove button.
const Rpc::BuildPlotProto* SettlementViewBuildScreen::PlotOf(const CardProto& card) const {
    const auto plots = _list->GetBuildPlots(card.building_id());
    return plots.empty() ? nullptr : plots[0];
}
// Every held copy is an inventory item of its own. The length of the result is therefore the
// number of copies, and its uids are what the actions are given to spend.
std::vector<std::string> SettlementViewBuildScreen::Copies(const CardProto& card) const {
    std::vector<std::string> uids;
    for (const auto& item : _inventory->Held().All<Inventory::CardItemProto>())
        if (item.id() == card.id()) uids.push_back(item.uid());
    return uids;
}
std::string SettlementViewBuildScreen::TownHallCard() const {
    const auto* hall = _buildings->GetBuildingProto(BuildingCardSuggestionList::TOWNCENTER_BUILDING_ID);
    return hall ? hall->card_id() : "";
}
// Zero means that nothing stands yet; the title, the progress bar and Finish rely on that. The
// town hall takes its level from the model, not from a plot.
int SettlementViewBuildScreen::LevelOf(const CardProto& card) const {
    if (IsTownHall(card)) return _model->TownHall().level();
    const Rpc::BuildPlotProto* plot = PlotOf(card);
    return plot ? plot->level() : 0;
}

// Refreshes the list before filling the carousel, because Current turns a carousel position back
// into a card through the same list and the two must agree. An id that isn't in the list puts the
// first card in the middle.
void SettlementViewBuildScreen::ShowCards(const std::string& current) {
    _list->Refresh();
    const auto& cards = _list->AllCardProtos();
    const auto first = std::ranges::find(cards, current, [](const CardProto* card) { return card->id(); });
    _carousel->Carousel::Show<CardView>(
        int(cards.size()),
        [&](CardView& view, int index) {
            const CardProto& card = *cards[size_t(index)];
            view.Show(card);
            view.Host().AsRect()->SetWidth(300);
            view.SetCount(int(Copies(card).size()));
            // If the carousel hands back a view it has used before, an old handler would still
            // call TapCard with an outdated index.
            view.frame->Clicked.Clear();
            view.frame->Clicked.Add(*this, [this, index] { TapCard(index); });
        },
        first == cards.end() ? 0 : int(first - cards.begin()));
    Show(View::Cards);
}

// Visibility depends on the view and on whether there are any cards. Cards reaches Highlight
// through ShowCard, Plots calls it directly, and Empty merely removes the arrows, leaving light
// and camera to the deed.
void SettlementViewBuildScreen::Show(View view) {
    _view = view;
    const bool hasCards = !_list->AllCardProtos().empty();
    // The qualified name picks the Show that sets visibility; Carousel has a Show of its own that
    // fills it with views.
    _carousel->Element::Show(view == View::Cards && hasCards);
    _filterButton->Show(view == View::Cards && hasCards);
    _panel->Show(view == View::Cards);
    _hint->Show(view == View::Plots);
    _backButton->Show(view != View::Empty);
    // Set again on each change of view, since Confirm may have left the scene in Grow mode.
    _scene->highlightMode = HighlightMode::Build;
    if (view == View::Cards) ShowCard();
    if (view == View::Plots) Highlight();
    if (view == View::Empty) PointAt({});
}

// A card whose building is unknown counts neither as too high in tier nor as fully grown. The town
// hall is tested for its maximum level without a plot, and a building at level 5 of 5 is at its
// maximum.
BuildingCardStatus SettlementViewBuildScreen::StatusOf(const CardProto& card) const {
    const auto* building = _buildings->GetBuildingProto(card.building_id());
    const bool isTownHall = IsTownHall(card), isBuiltHere = PlotOf(card);
    return {.isHometown = _model->Type() == SettlementType::Golden,
            .isTownHall = isTownHall,
            .isFabled = card.type() == Card::FABLED_CARD,
            .isHeld = _list->CardInInventory(card),
            .isResearched = Has(_crafting->ResearchedBuildingCards(), &card),
            .isResearchable = Has(_crafting->CurrentResearchableCards(), &card),
            .isTierTooLow = building && building->tier() > _model->BuildingTierLevel(),
            .isBuiltHere = isBuiltHere,
            .isAtMaxLevel = building && (isBuiltHere || isTownHall) && LevelOf(card) >= building->max_level(),
            .hasOpenPlots = !BoardRules::BuildableVerts(*_model).empty()};
}

void SettlementViewBuildScreen::ShowCard() {
    // Centred cards are reported whatever the view, but the panel may be rebuilt in Cards alone.
    if (_view != View::Cards) return;
    // Hides the optional parts first, so that the steps below need to show just what applies and
    // nothing lingers from the card before.
    for (Element* part : std::initializer_list<Element*>{&*_progress, &*_count, &*_subtractButton,
                                                         &*_addButton, &*_confirmButton, &*_removeButton,
                                                         &*_benefits, &*_achievementsButton})
        part->Hide();
    const CardProto* card = Current();
    if (!card) return ShowNotice();
    _card = card->id();
    const BuildingCardStatus status = StatusOf(*card);
    // Stored because Confirm and TapCard decide by it later; it must belong to the card in the
    // middle.
    _state = ConfirmStateOf(status);
    const int level = LevelOf(*card);
    std::string title = _texts->Text(status.isTownHall ? BuildingBenefits::TownName(level) : TitleOf(*card));
    if (level > 0)
        title += " – " + _texts->Text("A0DB49BA470C1C9AE2128C3470339153") + " " + std::to_string(level);
    _title->SetText(title);
    _removeButton->Show(status.isHometown && status.isBuiltHere);
    // ShowCard runs for each centred card, so a lesson that is still going must not be started a
    // second time.
    if (status.isHometown && status.isBuiltHere && !_lesson.Running()) _lesson = TeachRemoving();
    ShowOffer(*card, status);
    ShowBenefits(*card, status);
    Highlight();
}

void SettlementViewBuildScreen::ShowNotice() {
    // With no card there is nothing to confirm, and None matches no case in Confirm.
    _state = None;
    _title->SetText(_texts->Text("No buildings yet"));
    _text->SetText(_texts->Text("People you meet and quests bring cards for them."));
    // The button leads to PlayerProfile, so it is shown only if that screen can be found.
    _achievementsButton->Show(ScreenEntry::Find("PlayerProfile"));
}

// Begins with the plain row of the table and then lets the special cases overwrite it. The order
// matters: Choose and the gold branch set the button's text and whether it can be pressed, and the
// defaults would undo that if they came later.
void SettlementViewBuildScreen::ShowOffer(const CardProto& card, const BuildingCardStatus& status) {
    const auto offer = std::ranges::find(kOffers, _state, &Offer::state);
    const int level = LevelOf(card);
    _text->SetText(TextFor(offer->text, card, status));
    _confirmButton->Show(offer->verb);
    if (offer->verb) _confirmButton->SetText(_texts->Text(offer->verb));
    _confirmButton->SetInteractable(true);
    const bool isUpgrade = _state == Upgrade;
    // A level above zero also guarantees that ShowProgress finds a plot for anything but the town
    // hall.
    if (!status.isHometown && level > 0 && _state != MaxLevel) ShowProgress(card);
    if (isUpgrade && !status.isHometown) {
        _subtractButton->Show();
        _addButton->Show();
        // Choose cuts this down to the copies in hand: with 5 missing and 3 held, the button
        // offers to play 3.
        Choose(Missing(card));  // as many as the player has
    }
    // At home gold decides instead of the number of cards. The price follows from the current
    // level, 0 for a new building, and a balance that equals the price is enough.
    if (status.isHometown && (isUpgrade || _state == ConfirmButtonState::Build)) {
        const int gold = _gameMaster->GetPersonalBuildingUpgradeCost(level);
        _text->SetText(_texts->Format("Costs {0} gold.", gold));
        if (isUpgrade) _confirmButton->SetText(_texts->Text("Improve"));
        _confirmButton->SetInteractable(_inventory->Balances().gold() >= gold);
    }
}

// Upgrade, and Craft for a building that already stands, ignore the given text. TownCenter and
// MaxLevel fill its placeholders, and other states use it as it is.
std::string SettlementViewBuildScreen::TextFor(const char* text, const CardProto& card,
                                               const BuildingCardStatus& status) const {
    // Names the level after the present one, so a building at level 2 reads as reaching level 3.
    if (_state == Upgrade) return _texts->Format("Play more cards to reach level {0}.", LevelOf(card) + 1);
    if (_state == Craft && LevelOf(card) > 0) return _texts->Text("1B023DFD52F00BEF6C6CF9F108FF3D98");
    if (_state == TownCenter) {
        const auto* building = _buildings->GetBuildingProto(card.building_id());
        const int tier = building ? building->tier() : 1;
        return _texts->Format(text, tier, _texts->Text(BuildingBenefits::TownName(tier)));
    }
    if (_state != MaxLevel) return _texts->Text(text);
    if (IsSoloSettlementComplete()) return _texts->Text("Your settlement is complete. Well done!");
    return _texts->Format(text, _texts->Text(status.isTownHall ? "1610F44571FEBA48AA8A30A8112A06FE"
                                                               : "1B20E9021B3A16B059287CADDC7862F6"));
}

void SettlementViewBuildScreen::ShowProgress(const CardProto& card) {
    const auto show = [this](const auto& record) {
        // At least 1, so that a record without requirements can't cause a division by zero. With 3
        // of 4 contributed the bar stands at 0.75 and the count reads 3/4.
        const int needed = std::max(record.required_contributions(), 1);
        _progress->SetValue(float(record.contributed()) / float(needed));
        _count->SetText(std::to_string(record.contributed()) + "/" + std::to_string(needed));
    };
    // The town hall and a plot are records of different types with the same accessors, hence the
    // generic lambda. The plot is dereferenced unchecked, so callers must make sure that the
    // building stands.
    IsTownHall(card) ? show(_model->TownHall()) : show(*PlotOf(card));
    _progress->Show();
    _count->Show();
}

void SettlementViewBuildScreen::ShowBenefits(const CardProto& card, const BuildingCardStatus& status) {
    const auto* building = _buildings->GetBuildingProto(card.building_id());
    // ShowCard has already hidden the row, so leaving early keeps it hidden.
    if (!building) return;
    const auto benefits =
        status.isTownHall ? _tells->OfTownHall(LevelOf(card)) : _tells->Amounts(*building, LevelOf(card));
    _benefits->Element::Show(!benefits.empty());
    _benefits->Show<Label>(benefits.size(), [&](Label& chip, size_t i) {
        chip.SetStyle("chip");
        chip.SetIcon(benefits[i].icon);
        chip.SetText(benefits[i].text);
    });
}

// Three buildings, and none of them can grow any more.
bool SettlementViewBuildScreen::IsSoloSettlementComplete() const {
    const auto built = _list->ConstructedBuildings();
    return _model->Type() == SettlementType::Solo && built.size() >= 3 &&
           std::ranges::all_of(built, [this](const std::string& id) {
               const auto* building = _buildings->GetBuildingProto(id);
               const auto plots = _list->GetBuildPlots(id);
               // A building without data or without a plot counts as finished, so it can't hold
               // back the message of completion.
               return !building || plots.empty() || plots[0]->level() >= building->max_level();
           });
}

// Never below 1, even if the record is already full. With 5 required and 3 contributed the result
// is 2; where nothing stands it is the single card that Build plays.
int SettlementViewBuildScreen::Missing(const CardProto& card) const {
    const Rpc::BuildPlotProto* plot = PlotOf(card);
    const auto of = [](const auto& record) { return record.required_contributions() - record.contributed(); };
    return std::max(IsTownHall(card) ? of(_model->TownHall()) : plot ? of(*plot) : 1, 1);
}
void SettlementViewBuildScreen::Choose(int contributions) {
    const CardProto* card = Current();
    if (!card) return;
    // With 2 copies and 5 missing, most is 2: asking for 3 gives 2, and the add button goes dead.
    // Without copies most is 0 and confirming is switched off.
    const int most = std::min(int(Copies(*card).size()), Missing(*card));
    // The inner max keeps the upper bound from falling below the lower one, for which std::clamp
    // has no defined result.
    _contributions = std::clamp(contributions, 1, std::max(most, 1));
    _subtractButton->SetInteractable(_contributions > 1);
    _addButton->SetInteractable(_contributions < most);
    _confirmButton->SetInteractable(most > 0);
    _confirmButton->SetText(_texts->Format("Play {0}", _contributions));
}

// The card's building stands out, or the plots where it could stand.
void SettlementViewBuildScreen::Highlight() {
    const CardProto* card = Current();
    // Set in the Cards view alone, since in Plots the card's building must not win over the places
    // to choose from. The branches below go from the town hall to the card's own building, then
    // the tapped plot, then all plots of the scene.
    const Rpc::BuildPlotProto* plot = card && _view == View::Cards ? PlotOf(*card) : nullptr;
    std::vector<Node*> nodes;
    std::vector<glm::vec3> places;
    const auto add = [&](const BoardPiece* piece) {
        if (!piece) return;
        nodes.push_back(&piece->Host());
        places.push_back(piece->RestingPlace());
    };
    auto shot = SettlementShot::FocusBuildingSelected;
    if (card && _view == View::Cards && IsTownHall(*card)) {
        add(_scene->GetTownHall());
        shot = SettlementShot::FocusTownhallSelected;
    } else if (plot) {
        add(_scene->GetBuilding(plot->index()));
    } else if (_plot && _view == View::Cards) {
        add(_scene->GetPlot(*_plot));
        shot = SettlementShot::FocusPlotSelected;
    } else {
        for (const BuildPlot* free : _scene->Plots()) add(free);
        shot =
            _view == View::Plots ? SettlementShot::FocusEmptyBuildPlots : SettlementShot::FocusPlotSelected;
    }
    _scene->Light().SetFocus(nodes);
    _director->Play(shot, places);
    // FocusPlotSelected is also the shot for the fallback in Cards, where no plot was tapped, so
    // the shot alone doesn't tell. In Cards an arrow marks a tapped plot; in Plots every lit one
    // gets an arrow.
    const bool isChosen = _plot && shot == SettlementShot::FocusPlotSelected;
    PointAt(isChosen || _view == View::Plots ? nodes : std::vector<Node*>());
}

void SettlementViewBuildScreen::PointAt(std::span<Node* const> plots) {
    // Walks a copy of the children, so destroying an arrow can't disturb the list being walked.
    for (Node* arrow : std::vector(_arrows->Children())) arrow->Destroy();
    for (Node* plot : plots) _arrows->Create<QuickActionArrow>().target = *plot;
}

// Once: what stands at home can be taken down again.
Task<> SettlementViewBuildScreen::TeachRemoving() {
    const std::string step = MainTutorialSteps::GOLDEN_SETTLEMENT_REMOVE_BUILDING;
    if (_chain->Version() != MainQuestVersion::V3 || _chain->IsTutorialStepDisabled(step) ||
        _features->IsTutorialStepCompleted(step))
        co_return;
    // Turned off before the dialogue, so a later ShowCard finds the step disabled and doesn't
    // begin it again. It counts as completed only once the dialogue has ended.
    _chain->DisableTutorialStep(step);
    {
        // Held for the length of this block, so it is released before the step is completed.
        const auto light = _guide->Highlight(_removeButton->Host());
        co_await _guide->Dialogue("26DCE0F543C7C178A9876F58D8607C13");
    }
    co_await _chain->CompleteTutorialStep(step);
}

// --- What the player does

// One at the side comes to the middle; the one there tells more about itself.
void SettlementViewBuildScreen::TapCard(int index) {
    const CardProto* card = Current();
    // Comes before the look at _state, which describes the card in the middle and says nothing
    // about one at the side.
    if (index != _carousel->Current()) return _carousel->GlideTo(index);
    if (!card || _state == NotEncountered || _state == FabledBuilding) return;
    Fire(OpenScreenSignal{.Screen = _state == Unlock ? "ResearchCardView" : "CraftCardView",
                          .PrevScreen = Id(),
                          .CardId = card->id(),
                          .With = std::vector<std::string>{card->id()}});
}

Task<> SettlementViewBuildScreen::Confirm() {
    const CardProto* card = Current();
    if (!card) co_return;
    switch (_state) {
        case Craft:
            Fire(OpenScreenSignal{.Screen = "CraftCardView", .PrevScreen = Id(), .CardId = card->id()});
            break;
        case Unlock:
            Fire(OpenScreenSignal{.Screen = "ResearchCardView", .PrevScreen = Id(), .CardId = card->id()});
            break;
        case ConfirmButtonState::Build:
            // A plot tapped earlier is built on at once, if the scene has it. Otherwise the player
            // picks one in Plots, and OnVertexSelected goes on from there.
            if (_plot && _scene->GetPlot(*_plot))
                co_await Build(*_plot);
            else
                Show(View::Plots);
            break;
        case Upgrade:
            co_await Contribute();
            break;
        case TownCenter:
            ShowCards(TownHallCard());
            break;
        case BuildNoPlotsAvailable:
            _scene->highlightMode = HighlightMode::Grow;  // the settlement's screen goes on with it
            GoBack();
            break;
        default:
            break;
    }
}

void SettlementViewBuildScreen::OnVertexSelected(const HexVertSelectedSignal& signal) {
    // Taps are dropped while the screen is inactive, a deed is playing or an action still runs.
    if (!Host().Active() || _view == View::Empty || _actions->Running()) return;
    if (_view == View::Plots) {
        // A tap on an occupied place is ignored, and the choice stays open.
        if (signal.IsIndexEmpty) Build(signal.Vertex);
        return;
    }
    // Forgets the earlier tap first, so that choosing a building can't leave an old plot for
    // Confirm to build on.
    _plot.reset();
    const CardProto* card = _list->GetCardProtoFromBuildPlotMatchingVertIndex(signal.Vertex);
    if (signal.IsIndexEmpty) _plot = signal.Vertex;
    const auto& cards = _list->AllCardProtos();
    const auto found = std::ranges::find(cards, card);
    // Gliding brings the card to the middle, and Centered then calls ShowCard. When no card
    // belongs to the place, ShowCard is called here so that the new plot is highlighted.
    if (card && found != cards.end())
        _carousel->GlideTo(int(found - cards.begin()));
    else
        ShowCard();
}
void SettlementViewBuildScreen::OnFaceSelected(const HexFaceSelectedSignal& signal) {
    // The default face index is the town hall's.
    if (Host().Active() && _view == View::Cards && signal.Face == HexFaceIndex()) ShowCards(TownHallCard());
}

// Must be called before the action, as level is meant to be the one before it. For a card without
// a plot the index stays at its default, and in a Golden settlement the cards bring no points.
SettlementViewBuildScreen::Deed SettlementViewBuildScreen::DeedWith(const CardProto& card, int cards) const {
    Deed deed{.card = card.id(), .building = card.building_id(), .cards = cards, .level = LevelOf(card)};
    if (const Rpc::BuildPlotProto* plot = PlotOf(card)) deed.plot = plot->index();
    if (_model->Type() != SettlementType::Golden)
        deed.pointsPerCard = _gameMaster->GetContributionRarityVp(int(card.rarity()), &card);
    return deed;
}

Task<> SettlementViewBuildScreen::Build(HexVertIndex plot) {
    const CardProto* card = Current();
    const auto copies = card ? Copies(*card) : std::vector<std::string>();
    if (copies.empty() || _actions->Running()) co_return Show(View::Cards);
    Deed deed = DeedWith(*card, 1);
    // The deed is for a building that doesn't stand yet, so the chosen plot and level 0 replace
    // what DeedWith found.
    deed.plot = plot;
    deed.level = 0;
    Show(View::Empty);
    _director->Play(SettlementShot::ContributionCompleteStart, ToWorldPosition(plot));
    // Spends one copy. The animation is handed over as a task, so SettlementActions decides when
    // it is awaited.
    const bool isBuilt = co_await _actions->Build(plot, copies[0], PlayCards(1));
    // Cleared whether or not the building succeeded, so the next card doesn't inherit the place.
    _plot.reset();
    if (!isBuilt) co_return ShowCards(deed.card);
    const auto looks = _looks->find(deed.building);
    if (looks != _looks->end()) _sound->PlaySfx("inv_bc_building", looks->second.AudioKey);
    // Level 1 against the deed's 0 counts as a rise, so a new building leads to the results
    // screen.
    co_await Finish(deed, 1);
}

Task<> SettlementViewBuildScreen::Contribute() {
    const CardProto* card = Current();
    auto copies = Copies(*card);
    if (copies.empty() || _actions->Running()) co_return;
    // Keeps as many uids as were chosen: with 5 copies and 2 chosen, the first 2 are spent. The
    // min stops resize from padding the list with blank uids.
    copies.resize(std::min(copies.size(), size_t(_contributions)));
    const bool isTownHall = IsTownHall(*card);
    if (!isTownHall && !PlotOf(*card)) co_return;
    const Deed deed = DeedWith(*card, int(copies.size()));
    Show(View::Empty);
    const bool isDone = isTownHall ? co_await _actions->ContributeToTownHall(copies, PlayCards(deed.cards))
                                   : co_await _actions->Contribute(deed.plot, copies, PlayCards(deed.cards));
    if (!isDone) co_return ShowCards(deed.card);
    // Looked up afresh, because the level after the action is wanted. A plot that is no longer
    // found gives 0, which Finish takes as no rise.
    const Rpc::BuildPlotProto* plot = _model->Plot(deed.plot);
    co_await Finish(deed, isTownHall ? _model->TownHall().level() : plot ? plot->level() : 0);
}

Task<> SettlementViewBuildScreen::PlayCards(int count) {
    constexpr float kLift = 0.5f, kFlight = 0.5f;
    const CardProto& card = *Current();
    // Four views at most, however many cards are played.
    const int shown = std::min(count, 4);
    _played->Element::Show();
    _played->Show<CardView>(size_t(shown), [&](CardView& view, size_t) {
        view.Show(card);
        view.Host().AsRect()->SetWidth(300);
        Scale(view.Host(), glm::vec3(1.3f), kLift).SetEase(Ease::InOutQuad);
    });
    _sound->PlaySfx("st_building_card_zoom_in");
    co_await Seconds(kLift);
    _sound->PlaySfx("st_play_card_card_move");
    float delay = 0;
    for (Node* view : std::vector(_played->Host().Children())) {
        if (!view->Active()) continue;
        MoveLocalBy(*view, {0, 2000, 0}, kFlight).SetEase(Ease::InQuad).SetDelay(delay);
        // Spreads the starts over a quarter of a second. Four cards leave at 0, 0.0625, 0.125 and
        // 0.1875, and delay ends at 0.25, so the wait below outlasts the last flight.
        delay += 0.25f / float(shown);
    }
    co_await Seconds(kFlight + delay);
    for (Node* view : std::vector(_played->Host().Children())) view->Destroy();
    _played->Hide();
}

Task<> SettlementViewBuildScreen::Finish(Deed deed, int level) {
    const bool hasRisen = level > deed.level;
    const auto* building = _buildings->GetBuildingProto(deed.building);
    // Three cards at 10 points make 30. Points from the building's own effects are added just when
    // the level has risen, by the amount for the new level.
    int points = deed.cards * deed.pointsPerCard;
    if (building && hasRisen)
        for (const auto& effect : building->on_build())
            if (effect.has_grant_vp_effect()) points += EffectAmount(effect, level);
    AwardVictoryPoints(points);
    Record(deed.building);
    // An old level of 0 marks a new building; later contributions to it aren't tracked.
    if (deed.level == 0 && _model->Type() == SettlementType::Community)
        _tracker->TrackBuilding(_model->PoiId(), ToProto(deed.plot));

    const bool isTownHall = deed.building == BuildingCardSuggestionList::TOWNCENTER_BUILDING_ID;
    // The town hall has no plot and stands at the origin; its cards fall from 16 units up instead
    // of 5.
    const glm::vec3 place = isTownHall ? glm::vec3(0) : ToWorldPosition(deed.plot);
    FallingCardsVFX cards{.onto = _scene->ToWorld(place) + glm::vec3(0, isTownHall ? 16 : 5, 0),
                          .faction = _scene->PlayerFaction(),
                          .generic = deed.cards};
    // A new building skips the falling cards.
    if (deed.level > 0) co_await Play(*_effects, std::move(cards));
    if (!hasRisen) {
        _result->SetText(points > 0 ? _texts->Format("Thank you! +{0} victory points", points)
                                    : _texts->Text("Thank you!"));
        _result->Show();
        co_await Seconds(1.2f);
        _result->Hide();
        // Without a rise the player returns to the same card, and ShowCards ends the Empty view.
        co_return ShowCards(deed.card);
    }
    _scene->Light().Clear();
    if (_model->Type() != SettlementType::Golden)
        co_await _director->OnContributedVPVisuals(place, float(points));
    Fire(OpenScreenSignal{
        .Screen = "SettlementViewUiBuildResults",
        .PrevScreen = Id(),
        .With =
            BuildingResult{.building = deed.building, .level = level, .plot = deed.plot, .points = points}});
}

// The rankings know at once.
void SettlementViewBuildScreen::AwardVictoryPoints(int points) {
    const std::string& season = _inventory->Held().Get<Inventory::PlayerStatsProto>().season_id();
    // Without a season there is no ranking to add to, and a deed without points changes none.
    if (points < 1 || season.empty()) return;
    const std::string& region = _model->Record().region_id();
    // The local ranking needs a region and is skipped without one, while the global one is updated
    // either way.
    for (const auto ranking : {LeaderboardRankingType::Local, LeaderboardRankingType::Global})
        if (ranking == LeaderboardRankingType::Global || !region.empty())
            _player->GetFactionScores(ranking, region, season)
                .AddFactionScore(_player->PlayerFaction(), points);
}

void SettlementViewBuildScreen::Record(const std::string& building) {
    // Telemetry is injected as optional and may be null. Finish comes here for contributions as
    // well as for new buildings, but just those in Community settlements are recorded.
    if (!_telemetry || _model->Type() != SettlementType::Community) return;
    _telemetry->Record<SettlementContributionTelemetryProto>([&](auto& event) {
        event.set_settlement_name(_model->PoiId());
        event.set_building_contributed(building);
        event.set_constructing_player_nickname(_player->Player().nickname());
    });
    _telemetry->RecordFirst<BuiltFirstBuildingTelemetryProto>();
}

}  // namespace Orvex
