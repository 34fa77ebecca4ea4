/*
 * Runs the build screen around the card in the middle of the carousel. ShowCard() works out a
 * confirm state from that card's status, and Confirm() acts on it by opening another screen,
 * asking for a plot, building or contributing. Show() switches between the views and must run
 * after _list is filled, which ShowCards() sees to. Build() and Contribute() hold View::Empty
 * while they wait, which shuts out the back button and taps on plots. _card keeps the chosen card
 * by id across refreshes of the list, and _plot keeps the place tapped for it.
 */
#include "settlement/construction/SettlementViewBuildScreen.h"

#include "economy/EconomySignals.h"
#include "economy/Goods.h"
#include "economy/cards/CardView.h"
#include "economy/cards/DevCardCollection.h"
#include "guide/ModuleSpawner.h"
#include "guide/QuestChainController.h"
#include "guide/TutorialSignals.h"
#include "guide/TutorialSteps.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/player/Card.pb.h"
#include "protocol/world/SettlementInfo.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/InventorySignals.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "settlement/BuildingCardSuggestionList.h"
#include "settlement/SettlementActions.h"
#include "settlement/SuggestionAi.h"
#include "settlement/board/BoardRules.h"
#include "settlement/construction/CardProspects.h"
#include "settlement/construction/DeckListView.h"
#include "settlement/scene/SettlementScene.h"
#include "settlement/scene/SettlementViewSceneDirector.h"
#include "world/hud/HudSignals.h"

namespace Orvex {

static const ShownBy<SettlementViewBuildScreen> kRow{
    kBuildScreen, {.behind = Behind::World, .music = MusicStates::Settlement, .isBusy = true}};

using Card::CardProto;
using enum ConfirmButtonState;

void SettlementViewBuildScreen::OnCreate() {
    OnTap(_backButton, &SettlementViewBuildScreen::Back);
    OnTap(_buttons->subtractButton, [this] { _buttons->DecreaseContribution(); });
    OnTap(_buttons->addButton, [this] { _buttons->IncreaseContribution(); });
    // _state is read at the tap, so the button does what the last ShowCard() worked out.
    OnTap(_buttons->confirmButton, [this] { Confirm(_state); });
    KeepFromSecondTap(*_buttons->confirmButton);
    OnTap(_closeButton, &SettlementViewBuildScreen::Back);
    OnTap(_cancelButton, &SettlementViewBuildScreen::Back);
    OnTap(_growButton, [this] {
        Show(View::Cards);
        GoToCard(_prospects->TownHallCard());
    });
    OnTap(_removeButton, &SettlementViewBuildScreen::RemoveBuilding);
    OnTap(_filterButton, [this] { Open(kDeckList); });
    OnTap(_achievementsButton, [this] { Open(kPlayerProfile, "Achievements"); });
    // Card 0 fires no signal, so coming to rest on the first card doesn't count as a swipe.
    _carousel->Centered.Add(*this, [this](int index) {
        ShowCard();
        if (index != 0) Fire(TutorialSignals::CarouselSwiped{});
    });
    On(&SettlementViewBuildScreen::OnVertexSelected);
    On(&SettlementViewBuildScreen::OnFaceSelected);
    // Only the id changes here; the carousel moves when OnReturn() hands _card to ShowCards(). A
    // ShowCard() before that overwrites it with the card in the middle.
    On<MoveCarouselToCardIdSignal>([this](const auto& signal) { _card = signal.CardId; });
    On<TutorialSignals::ForcePlayCard>([this](const TutorialSignals::ForcePlayCard& signal) {
        Confirm(signal.IsUpgrade ? Upgrade : ConfirmButtonState::Build);
    });
    On<TutorialSignals::GotoUnlockScreen>([this] { Confirm(Unlock); });
    On<TutorialSignals::InvokeSwipeTutorial>([this] {
        for (Button* button : {_backButton.Get(), _filterButton.Get()}) button->SetInteractable(false);
        _buttons->InvokeSwipeTutorial();
    });
    On<TutorialSignals::MainScreenOpened>([this](const TutorialSignals::MainScreenOpened& signal) {
        _hidesNoCards = signal.HideBuildCanvas;
        ShowCard();
    });
    On<InventoryApiUpdatedSignal>([this] { UpdateStackCounts(); });
    OnTap(_goldButton, [this] { Open(kIapShop, ShopLink()); });
    const auto showGold = [this] { _goldButton->SetText(NumberText(_inventory->Balances().gold())); };
    On<PlatformApiCurrencySignal>(showGold);
    showGold();
}

// A plot with a building on it is turned into that building's card and isn't stored. Only if there
// is neither such a card nor a town hall card to show does _plot take the place. If both are
// found, the building wins.
void SettlementViewBuildScreen::OnOpen(const ToBuild& what) {
    _card = what.CardId;
    const CardProto* built =
        what.plot ? _list->GetCardProtoFromBuildPlotMatchingVertIndex(*what.plot) : nullptr;
    const CardProto* hall = what.isTownHall ? _prospects->TownHallCard() : nullptr;
    if (built || hall)
        _card = (built ? built : hall)->id();
    else
        _plot = what.plot;
    ShowCards(_card);
    // This tests what.CardId and not _card, because ShowCards() ends in ShowCard(), which has by
    // now put the id of the middle card into _card. A card that the caller named thus wins over
    // the plot.
    if (_plot && what.CardId.empty()) GoToCardFor(*_plot);
    // Has to come last, since ShowCards() sets View::Cards.
    if (_prospects->IsSoloSettlementComplete()) Show(View::Complete);
}

void SettlementViewBuildScreen::OnReturn() {
    // Build() and Contribute() set View::Empty, so Empty together with a card id means that one of
    // them was at work before the player came back. It must be read before ShowCards() changes the
    // view.
    const bool hasSeenResults = _view == View::Empty && !_card.empty();
    if (_model->IsIntroTutorial() && hasSeenResults) {
        EndPlaying();
        return;
    }
    ShowCards(_card);
    if (_plot) GoToCardFor(*_plot);
    if (_prospects->IsSoloSettlementComplete()) Show(View::Complete);
}

// One card is all that is played where the game begins.
Task<> SettlementViewBuildScreen::EndPlaying() {
    co_await NextFrame();  // first everybody hears that this screen is open
    Fire(TutorialSignals::PlayCardAnimationComplete{});
    GoBack();
}

// Goes back one level: from the choice of plots, or the notice that there are none, to the cards,
// and otherwise out of the screen. In View::Empty it does nothing, so a build under way isn't
// left.
void SettlementViewBuildScreen::Back() {
    if (_view == View::Empty) return;
    if (_view == View::Plots || _view == View::NoFoundations) return Show(View::Cards);
    GoBack();
}

// --- The cards

const CardProto* SettlementViewBuildScreen::Current() const {
    const auto& cards = _list->AllCardProtos();
    const auto index = size_t(_carousel->Current());
    // The cast makes a negative index huge, so this one comparison gives null for -1 as well as
    // for an empty list.
    return index < cards.size() ? cards[index] : nullptr;
}

// Refreshes the list before reading it and puts the card with the given id in the middle, or the
// first card if the id isn't found. It ends in View::Cards, so a caller that wants another view
// calls Show() afterwards.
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
            // Cleared first, so that a view filled more than once keeps a single handler with its
            // latest index.
            view.frame->Clicked.Clear();
            view.frame->Clicked.Add(*this, [this, index] { TapCard(index); });
        },
        first == cards.end() ? 0 : int(first - cards.begin()));
    UpdateStackCounts();
    Show(View::Cards);
}

void SettlementViewBuildScreen::UpdateStackCounts() {
    if (_model->IsIntroTutorial() && _gameMaster->IsFeatureEnabled(FeatureFlags::STREAMLINED_FTUE)) return;
    // Each view is asked for its own card id, so the counts don't depend on the present order of
    // _list.
    for (int i = 0; i < _carousel->Count(); ++i)
        if (auto* card = _carousel->View(i)->Get<CardView>())
            card->SetCount(_collection->CountHeld(card->CardId()), 0);
}

// Compares pointers, not ids, so the card must be one of the objects that _list holds. A null or
// unlisted card moves nothing and only refreshes what is shown.
void SettlementViewBuildScreen::GoToCard(const CardProto* card) {
    const auto& cards = _list->AllCardProtos();
    const auto found = std::ranges::find(cards, card);
    if (card && found != cards.end())
        _carousel->GlideTo(int(found - cards.begin()));
    else
        ShowCard();
}

// That of the building there. For a free plot, one that can be built: the card on show, if it is one.
void SettlementViewBuildScreen::GoToCardFor(const HexVertIndex& plot) {
    if (const CardProto* built = _list->GetCardProtoFromBuildPlotMatchingVertIndex(plot))
        return GoToCard(built);
    const CardProto* card = Current();
    // Even if the middle card can stay, ShowCard() has to run, because the tap guard and the
    // highlight depend on _plot.
    if (!card || _list->IsCardValid(_carousel->Current())) return ShowCard();
    if (const CardProto* best = _suggestions->GetHighestScoringConstructableCard()) return GoToCard(best);
    // If no card can be built, the locked ones are tried, then the craftable ones. With A and B in
    // that list, B in the middle stays there, while C gives way to A. If both lists are empty, the
    // card stays.
    auto others = _list->LockedAndNotAlreadyConstructedHere();
    if (others.empty()) others = _list->CraftableAndNotAlreadyConstructedHere();
    GoToCard(others.empty() || std::ranges::count(others, card) ? card : others[0]);
}

void SettlementViewBuildScreen::Show(View view) {
    // Set before anything else, because ShowCard() and Highlight() below read it.
    _view = view;
    const bool hasCards = !_list->AllCardProtos().empty();
    _carousel->Element::Show(view == View::Cards && hasCards);
    const bool isIntro = _model->IsIntroTutorial();
    _filterButton->Show(view == View::Cards && hasCards && !isIntro);
    _panel->Show(view == View::Cards);
    _goldButton->Show(view == View::Cards && _model->Kind().paysInGold);
    _complete->Show(view == View::Complete);
    _noFoundations->Show(view == View::NoFoundations);
    // The button leads to the town hall's card, so it shows only while the list holds that card.
    _growButton->Show(std::ranges::count(_list->AllCardProtos(), _prospects->TownHallCard()));
    const CardProto* card = Current();
    view == View::Plots&& card ? _foundations->Init(*card) : _foundations->Hide();
    _backButton->Show(view != View::Empty && !isIntro);
    if (view == View::Cards) ShowCard();
    // Called directly, since ShowCard() returns early outside View::Cards and wouldn't reach it.
    if (view == View::Plots) Highlight();
    if (view == View::Empty) _foundations->PointAt({});
}

// Brings all that depends on the middle card up to date: its id in _card, the confirm state, the
// texts, the remove button and the highlight. Outside View::Cards it does nothing, so callers
// needn't check the view.
void SettlementViewBuildScreen::ShowCard() {
    if (_view != View::Cards) return;
    const CardProto* card = Current();
    _description->Host().SetActive(card);
    _buttons->Host().SetActive(card);
    _noCards->Element::Show(!card && !_hidesNoCards);
    _achievementsButton->Show(!card && CanOpen(*this, kPlayerProfile));
    _removeButton->Hide();
    if (!card) return;
    _card = card->id();
    const BuildingCardStatus status = _prospects->StatusOf(*card);
    _state = ConfirmStateOf(status);
    // Without a plot the first tap only leads to View::Plots and starts no build, so the button's
    // guard is ended. In the intro the tap builds at once, and the guard stays.
    if (_state == ConfirmButtonState::Build && !_plot && !_model->IsIntroTutorial())
        _buttons->confirmButton->Host().Get<SecondTapGuard>()->End();  // first it asks for a place
    _description->UpdateView(*card, _state);
    _buttons->UpdateView(*card, _state);
    const bool canRemove = status.isHometown && status.isBuiltHere;
    _removeButton->Show(canRemove);
    // ShowCard() runs many times for one card, so Running() keeps the lesson and the hint from
    // starting on top of themselves.
    if (canRemove && !_lesson.Running()) _lesson = TeachRemoving();
    if (_model->IsIntroTutorial() && !_hint.Running()) _hint = _guide->Click(*_buttons->confirmButton);
    Highlight();
}

// Picks what to light and how to frame it, in this order: the town hall, the card's own building,
// the tapped plot, and otherwise all plots of the scene.
void SettlementViewBuildScreen::Highlight() {
    const CardProto* card = _view == View::Cards ? Current() : nullptr;
    const Rpc::BuildPlotProto* plot = card ? _prospects->PlotOf(*card) : nullptr;
    std::vector<const BoardPiece*> pieces;
    auto shot = card ? SettlementShot::FocusPlotSelected : SettlementShot::FocusEmptyBuildPlots;
    // In View::Plots card is null even with one in the middle, so the last branch lights all plots
    // and each gets an arrow. In View::Cards, a card not yet built and without _plot lights the
    // same plots but gets no arrows.
    bool canStandThere = !card;
    if (card && CardProspects::IsTownHall(*card)) {
        pieces = {_scene->GetTownHall()};
        shot = SettlementShot::FocusTownhallSelected;
    } else if (plot) {
        pieces = {_scene->GetBuilding(plot->index())};
        shot = SettlementShot::FocusBuildingSelected;
    } else if (card && _plot) {
        pieces = {_scene->GetPlot(*_plot)};
        shot = SettlementShot::FocusBuildingSelected;
        canStandThere = true;
    } else {
        for (const BuildPlot* free : _scene->Plots()) pieces.push_back(free);
    }
    // A lookup that found no piece leaves a null, which must go before the loop below dereferences
    // it. If nothing remains, the camera falls back on the town's own ground.
    std::erase(pieces, nullptr);

    std::vector<Node*> nodes;
    std::vector<glm::vec3> places;
    for (const BoardPiece* piece : pieces) {
        nodes.push_back(&piece->Host());
        places.push_back(piece->RestingPlace());
    }
    if (places.empty()) {  // nowhere in this town
        places = _scene->OwnGround();
        shot = SettlementShot::SettlementViewDefault;
    }
    _scene->Light().SetFocus(nodes);
    _director->Play(shot, places);
    _foundations->PointAt(canStandThere ? nodes : std::vector<Node*>());
}

// --- What the player does

// One at the side comes to the middle; the one there tells more about itself.
void SettlementViewBuildScreen::TapCard(int index) {
    if (index != _carousel->Current()) return _carousel->GlideTo(index);
    if (const CardProto* card = Current()) Open(kCardDetails, card->id());
}

// The state is a parameter because the tutorial's signals pass their own, whatever _state holds.
void SettlementViewBuildScreen::Confirm(ConfirmButtonState state) {
    const CardProto* card = Current();
    if (!card) return;
    _hint.Stop();
    // hasPlot asks the scene too, so a remembered plot that isn't there any more leads to the
    // choice of plots and not to a build.
    const bool isIntro = _model->IsIntroTutorial(), hasPlot = _plot && _scene->GetPlot(*_plot);
    const bool opensCards = state == Craft || state == Unlock;
    // Build counts as a step only while no plot is set, Upgrade always, and Craft and Unlock only
    // in the intro.
    const bool isStep =
        state == ConfirmButtonState::Build ? !hasPlot : state == Upgrade || (isIntro && opensCards);
    if (isStep) Fire(TutorialSignals::BuildScreenConfirmButtonPressed{});
    switch (state) {
        case Craft:
            return Open(kCraftCards, {.CardId = card->id(), .needed = _prospects->GrowthOf(*card).Missing()});
        case Unlock:
            return Open(kResearchCards, {card->id()});
        case ConfirmButtonState::Build:
            // In the intro the player picks no place: the signal for a tapped plot is fired here,
            // and the plot comes from the faction, not from _plot.
            if (isIntro) Fire(TutorialSignals::BuildPlotTapped{});
            if (isIntro || hasPlot)
                Build(isIntro ? BoardRules::TutorialPlot(_model->PlayerFaction()) : *_plot);
            else
                Show(View::Plots);
            return;
        case Upgrade:
            Contribute();
            return;
        case TownCenter:
            return GoToCard(_prospects->TownHallCard());
        case BuildNoPlotsAvailable:
            // The notice appears only if no land can be bought; otherwise this screen closes and
            // GrowSettlement takes over.
            if (!_prospects->CanBuyLand()) return Show(View::NoFoundations);
            GoBack();
            return Fire(GrowSettlement{});
        default:
            return;
    }
}

// In View::Plots a tap on an empty plot builds there at once, and a tap on an occupied one is
// ignored. In the other views a tap only chooses: an empty plot goes into _plot, an occupied one
// clears it, and GoToCardFor() finds the card.
void SettlementViewBuildScreen::OnVertexSelected(const HexVertSelectedSignal& signal) {
    if (!Host().Active() || _view == View::Empty || _actions->Running()) return;
    if (_view == View::Plots) {
        if (signal.IsIndexEmpty) Build(signal.Vertex);
        return;
    }
    _plot.reset();
    if (signal.IsIndexEmpty) _plot = signal.Vertex;
    GoToCardFor(signal.Vertex);
}
void SettlementViewBuildScreen::OnFaceSelected(const HexFaceSelectedSignal& signal) {
    // Only the face with the default index leads to the town hall's card; taps on other faces do
    // nothing.
    if (Host().Active() && _view == View::Cards && signal.IsTapped && signal.Face == HexFaceIndex())
        GoToCard(_prospects->TownHallCard());
}

// The plot is taken by value, since the coroutine goes on after the signal that carried the vertex
// is gone.
Task<> SettlementViewBuildScreen::Build(HexVertIndex plot) {
    const CardProto* card = Current();
    if (!card || _actions->Running()) co_return;
    Show(View::Empty);
    const bool isNew = co_await _action->Build(*card, plot);
    _plot.reset();
    // If isNew is true the view stays Empty, which is what OnReturn() looks for. Otherwise the
    // cards come back, with _card still naming the one that was tried.
    if (!isNew) ShowCards(_card);
}

// Works like Build(), but no place is involved, so _plot is left alone.
Task<> SettlementViewBuildScreen::Contribute() {
    const CardProto* card = Current();
    if (!card || _actions->Running()) co_return;
    Show(View::Empty);
    const bool isNew = co_await _action->Contribute(*card, _buttons->Contributions());
    if (!isNew) ShowCards(_card);
}

void SettlementViewBuildScreen::RemoveBuilding() {
    const CardProto* card = Current();
    if (const Rpc::BuildPlotProto* plot = card ? _prospects->PlotOf(*card) : nullptr)
        Open(kRemoveBuilding, plot->index());
}

// Once: what stands at home can be taken down again.
Task<> SettlementViewBuildScreen::TeachRemoving() {
    const std::string step = MainTutorialSteps::GOLDEN_SETTLEMENT_REMOVE_BUILDING;
    if (_chain->Version() != MainQuestVersion::V3 || _chain->IsTutorialStepDisabled(step) ||
        _inventoryManager->IsTutorialStepCompleted(step))
        co_return;
    // Disabled before the dialogue, so the check above already stops another start while the
    // player reads.
    _chain->DisableTutorialStep(step);
    {
        // The inner block ends the life of this highlight before the step is reported as
        // completed.
        const auto light = _guide->Highlight(_removeButton->Host());
        co_await _guide->Dialogue("You can take a building down here. Its card comes back to you.");
    }
    co_await _chain->CompleteTutorialStep(step);
}

}  // namespace Orvex
