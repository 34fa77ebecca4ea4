/*
 * Picks the first action in the suggestion ranking that is valid and whose neighbouring button is
 * showing, presents it with a picture, a name and a caption, and starts it on a tap. New scores
 * and calls to Show both lead to ShowTop, which fades the button in or out and refreshes its
 * content. Follow asks for the top action again at the tap. StandBeside has to supply the
 * neighbouring buttons first, or nothing qualifies.
 */
#include "settlement/screen/SuggestedActionButton.h"

#include "app/localization/LocalizationManager.h"
#include "economy/cards/CardKinds.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/player/Card.pb.h"
#include "services/inventory/CardApi.h"
#include "services/inventory/ClientFeatureFlags.h"
#include "services/inventory/InventoryManager.h"
#include "settlement/SettlementSignals.h"
#include "settlement/SuggestionAi.h"
#include "settlement/board/SettlementModel.h"
#include "settlement/construction/CardProspects.h"

namespace Orvex {

namespace {

// The doer is a pointer to a member, so one constant table can name a button that differs from
// instance to instance.
struct Words {
    SuggestedAction action;
    Ref<Button> SuggestedActionButton::Doers::*doer;
    const char *name, *caption;  // {0}: the card
};
constexpr const char *kStart = "Start", *kGo = "Go", *kImprove = "Improve: {0}",
                     *kBuild = "EBDEB4094F5BF135EE96A7840DA0AC5C";  // "Build {0}"
using Doers = SuggestedActionButton::Doers;
constexpr Words kWords[] = {
    {SuggestedAction::ConstructNewBuilding, &Doers::build, kBuild, kStart},
    {SuggestedAction::UpgradeExistingBuilding, &Doers::build, kImprove, kStart},
    {SuggestedAction::UpgradeTownHall, &Doers::build, kImprove, kStart},
    {SuggestedAction::GrowResourceTile, &Doers::grow, "Grow a tile", kGo},
    {SuggestedAction::Harvest, &Doers::dice, "Roll the dice", kGo},
};
// The result of find is dereferenced directly, so an action passed here must have a row in kWords.
// Add the row together with a new kind of action.
const Words& WordsFor(const SuggestionAiAction& action) {
    return *std::ranges::find(kWords, action.Action, &Words::action);
}

}  // namespace

void SuggestedActionButton::OnCreate() {
    button->Clicked.Add(*this, [this] { Follow(); });
    On<EvaluatedScoresSignal>([this] { ShowTop(); });
    _hint->SetTextKey("Next idea");
    button->Hide();
}

void SuggestedActionButton::Show(bool isWanted) {
    _isWanted =
        isWanted && _inventoryManager->IsClientFeatureAvailable(ClientFeatureFlags::BACKPACK_CRAFT_TAB);
    Host().SetActive(_isWanted);  // the button's own state belongs to lessons as well
    ShowTop();
}

// The order of the ranking decides. If growing ranks first but the grow button is hidden, the next
// valid action with a visible button wins; null means that none qualifies.
const SuggestionAiAction* SuggestedActionButton::Top() const {
    for (const SuggestionAiAction& action : _suggestions->Ranking()) {
        const Ref<Button>& doer = _doers.*WordsFor(action).doer;
        if (action.AnyValidAction() && doer && doer->Host().Active()) return &action;
    }
    return nullptr;
}

void SuggestedActionButton::ShowTop() {
    const SuggestionAiAction* top = _isWanted ? Top() : nullptr;
    // Resetting _alpha to 0 as well makes the comparison below see a change to 1, so a hidden
    // button fades in.
    if (top && !button->Host().Active()) {
        button->Show();
        button->SetAlpha(_alpha = 0);
    }
    const float alpha = top ? 1 : 0;
    // A fade starts only when its target changes. While a suggestion stays, 1 meets 1 and repeated
    // scores don't restart it; when it goes, 1 becomes 0 and the button is hidden after half a
    // second.
    if (std::exchange(_alpha, alpha) != alpha) {
        _fade.Kill();
        _fade = Fade(*button, alpha, 0.5f).OnComplete([this] { button->Show(_alpha > 0); });
    }
    // The old picture and words stay in place while the button fades out.
    if (!top) return;
    const Words& words = WordsFor(*top);
    const Card::CardProto* card = _cards->GetCardProtoById(top->CardId);
    _picture->SetIcon(PictureOf(*top));
    // The card's translated title goes into {0}; without a card the phrase is just translated.
    _name->SetText(card ? _texts->Format(words.name, _texts->Text(TitleOf(*card)))
                        : _texts->Text(words.name));
    _caption->SetTextKey(words.caption);
}

std::string SuggestedActionButton::PictureOf(const SuggestionAiAction& action) const {
    if (action.Action == SuggestedAction::Harvest) return "dice";
    if (action.Action == SuggestedAction::GrowResourceTile) {
        const auto faction = _model->DisplayPlayerFaction();
        return faction == Faction::RED ? "landRed" : faction == Faction::YELLOW ? "landYellow" : "land";
    }
    const Card::CardProto* card = action.Action == SuggestedAction::UpgradeTownHall
                                      ? _prospects->TownHallCard()
                                      : _cards->GetCardProtoById(action.CardId);
    return card ? _prospects->PictureOf(*card) : "hammer";
}

void SuggestedActionButton::Follow() {
    if (!Top()) return;
    // A copy, so the action stays intact even if the signals below cause a new ranking.
    const SuggestionAiAction action = *Top();
    // The order matters: a tile comes first, then the town hall, which is chosen by the default
    // face, then a plot. An action with none of these runs the click handlers of its neighbouring
    // button, as Harvest does with the dice.
    if (action.Tile)
        Fire(HexFaceSelectedSignal{.Face = *action.Tile});
    else if (action.Action == SuggestedAction::UpgradeTownHall)
        Fire(HexFaceSelectedSignal{.Face = HexFaceIndex(), .IsTapped = true});
    else if (action.Plot)
        Fire(HexVertSelectedSignal{.Vertex = *action.Plot, .SuggestedCardId = action.CardId});
    else
        (_doers.*WordsFor(action).doer)->Clicked.Run();
}

}  // namespace Orvex
