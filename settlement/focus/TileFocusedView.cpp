/*
 * Runs the panel on which a tile is paid for, with cards or with gold. ShowTile picks the layout
 * by the model's Kind, and Choose keeps the number of contributions within what can be paid. A tap
 * on a pay button starts Contribute, which locks the buttons, deals the cards, waits for BuyTile
 * and then ends in one of three ways: failure, progress or a finished tile.
 */
#include "settlement/focus/TileFocusedView.h"

#include "app/localization/LocalizationManager.h"
#include "economy/EconomySignals.h"
#include "economy/Goods.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/world/SettlementInfo.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "rpc/gamemaster/ValueList.h"
#include "runtime/media/SoundManager.h"
#include "services/inventory/InventorySignals.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "settlement/SettlementActions.h"
#include "settlement/board/BoardRules.h"
#include "settlement/scene/FireworksCelebrate.h"
#include "settlement/scene/SettlementScene.h"
#include "world/effects/Celebrations.h"

namespace Orvex {

void TileFocusedView::OnCreate() {
    _enterSeconds = 0;
    _focusShot = SettlementShot::FocusGrowPlotSelected;
    FocusedView::OnCreate();
    OnTap(_subtractButton, [this] { Choose(_contributions - 1); });
    OnTap(_addButton, [this] { Choose(_contributions + 1); });
    const auto contribute = [this] { _contributing = Contribute(); };
    OnTap(_contributeButton, contribute);
    OnTap(_goldButton, contribute);
    OnTap(_getResourcesButton, [this] { Open(kGetResources, HexTile::ContributionRecipe()); });
    // A redraw in the middle of a purchase could make the buttons interactable again and change
    // the chosen number, so it is skipped while Contribute runs.
    On<PlatformApiCurrencySignal>([this] {
        if (!_contributing.Running()) ShowTile();
    });
    _toasterGrow->Closed.Add(*this, &TileFocusedView::GoBack);
}

void TileFocusedView::OnOpen(const InFocus& tile) {
    // The variant has to hold a face; std::get throws on anything else.
    _face = std::get<HexFaceIndex>(tile);
    PurchasableTileOutline* outline = _scene->GetOutline(_face);
    if (!outline) return GoBack();
    FocusOn(outline->Host(), outline->RestingPlace());
    outline->Spin(true);
    outline->Offer(true, false);
    ShowTile();
}

void TileFocusedView::OnDestroy() {
    // Looked up anew, as the outline may be gone by now.
    if (PurchasableTileOutline* outline = _scene->GetOutline(_face)) outline->Spin(false);
    FocusedView::OnDestroy();
}
void TileFocusedView::OnExitClicked() {
    // The panel can't be left while an action is under way.
    if (_actions->Running()) return;
    GoBack();
}

void TileFocusedView::ShowTile() {
    const bool isGolden = _model->Kind().paysInGold;
    _amount->Show(!isGolden);
    _grow->Host().SetActive(!isGolden);
    _gold->Show(isGolden);
    _goldButton->Show(isGolden);
    _contributeButton->Show(!isGolden);
    // Hidden for both kinds; Choose shows it again when not even one contribution can be paid.
    _getResourcesButton->Hide();
    isGolden ? ShowForGold() : ShowForCards();
}

int TileFocusedView::Missing() const {
    const auto [made, needed] = BoardRules::ContributionsTo(*_model, _face);
    // A tile with more contributions than it needs lacks 0, not a negative number.
    return std::max(needed - made, 0);
}

void TileFocusedView::ShowForCards() {
    const auto [made, needed] = BoardRules::ContributionsTo(*_model, _face);
    SetTitle(Text("Contribute to a"), Text("Tile"));
    const float ratio = float(made) / float(needed);
    // The glow is for growth only: from 2/5 to 3/5 it lights, but a redraw at a steady 3/5 leaves
    // it dark.
    _progress->SetProgress(ratio, ratio > _progress->Value());
    _count->SetText(std::to_string(made) + "/" + std::to_string(needed));
    // As many as the player can pay.
    Choose(CountAffordable(HexTile::ContributionRecipe(), _inventory->Balances(), Missing()));
}
void TileFocusedView::Choose(int contributions) {
    const auto& recipe = HexTile::ContributionRecipe();
    const int most = CountAffordable(recipe, _inventory->Balances(), Missing());
    // With 3 affordable, a wish for 4 becomes 3 and a wish for 0 becomes 1. The upper bound is
    // raised to 1 because std::clamp is undefined when it lies below the lower one; with nothing
    // affordable the panel shows 1 and the contribute button is off.
    _contributions = std::clamp(contributions, 1, std::max(most, 1));
    _grow->Initialize(recipe, _contributions);
    _subtractButton->SetInteractable(_contributions > 1);
    _addButton->SetInteractable(_contributions < most);
    _contributeButton->SetInteractable(most > 0);
    _contributeButton->SetText(_texts->Format("Contribute {0}", _contributions));
    _getResourcesButton->Show(most < 1);
    _text->SetTextKey(most > 0 ? "A card of each resource is one contribution." : "Resources Missing");
}

// The next tile waits for the player's level.
void TileFocusedView::ShowForGold() {
    const Rpc::HexTileProto* tile = _model->Tile(_face);
    const int level = tile ? tile->level() : 0;
    const int price = ListValue(_gameMaster->PersonalTilesGoldCost(), level);
    // A tile that the model doesn't know counts as locked. A known one of level 4 opens to a
    // player of level 4 or more; below that the button is off even with enough gold.
    const bool isUnlocked = tile && _inventory->Held().Get<Inventory::PlayerStatsProto>().level() >= level;
    _goldButton->SetAmount(price);
    _gold->SetText(NumberText(_inventory->Balances().gold()));
    const bool hasGold = _goldButton->HasEnough();
    _progress->Hide();
    _count->Hide();
    _title->SetTextKey("Buy this tile?");
    _text->SetTextKey(!isUnlocked ? "Reach a higher level to buy this tile."
                      : !hasGold  ? "You don't have enough gold."
                                  : "");
    _goldButton->SetInteractable(isUnlocked && hasGold);
}

Task<> TileFocusedView::Contribute() {
    // Face and number are copied before the first wait, since a redraw can run Choose while the
    // cards fly and the purchase has to match what was dealt.
    const HexFaceIndex face = _face;
    const int contributions = _contributions;
    const bool isGolden = _model->Kind().paysInGold;
    for (Button* button :
         std::initializer_list<Button*>{_closeButton.Get(), _subtractButton.Get(), _addButton.Get(),
                                        _contributeButton.Get(), _goldButton.Get()})
        button->SetInteractable(false);
    if (!isGolden) {
        constexpr float kBlink = 0.16f;
        // Two yoyo loops take the text to 0 and back, 0.32 seconds in all.
        for (Label* text : {_text.Get(), _count.Get()}) Fade(*text, 0, kBlink).SetLoops(2, Loop::Yoyo);
        Fire(OnContributeActionSignal{});
        co_await _grow->DealCards(_scene->ToWorld(ToWorldPosition(face)));
    }
    // DealCards can end before the last card has landed, so the task of the falling cards is moved
    // on to BuyTile. A purchase in gold deals no cards and hands over an empty task.
    const bool isDone = co_await _actions->BuyTile(face, contributions, std::move(_grow->falling));
    // The other buttons stay off here, whatever the outcome.
    _closeButton->SetInteractable(true);
    if (isDone && isGolden) _inventoryApi->AddPlayerCompletedTutorialStep("HOMETOWN_GROW");
    // Read after the purchase, so that purchased() tells whether this contribution was the last
    // one needed.
    const Rpc::HexTileProto* tile = _model->Tile(face);
    if (!isDone) {
        PlayHide();
        CloseAfter(2.5f);
    } else if (tile && tile->purchased()) {
        Celebrate();
    } else {
        _sound->PlaySfx("st_grow_progress_bar");
        PlayCelebration();
    }
}

// The tile has come; its land and its number are the player's gain.
void TileFocusedView::Celebrate() {
    // The tile must exist: Contribute has just tested it, with no wait in between.
    const Rpc::HexTileProto& tile = *_model->Tile(_face);
    _scene->Light().Clear();
    _director->Play(SettlementShot::GrowPlotContributionComplete, ToWorldPosition(_face));
    _sound->PlaySfx("st_grow_completed");
    // Indexed by the tile's resource, so the order has to follow that enum's numbers. The modulo
    // keeps a larger value inside the table: 7 of 6 entries gives 1, GrainTile.
    constexpr FocusType kConfetti[] = {FocusType::Unset,    FocusType::GrainTile, FocusType::LumberTile,
                                       FocusType::WoolTile, FocusType::BrickTile, FocusType::OreTile};
    const glm::vec3 place = _scene->ToWorld(ToWorldPosition(_face));
    Play(*_effects, JuiceVFX{.at = place});
    Play(*_effects, FireworksCelebrate{.over = place, .hasFanfare = false});
    // Confetti and toaster get the same orders object, which ties the two together; separate ones
    // would break that link.
    const auto confetti = std::make_shared<FlightOrders>();
    Play(*_effects, ConfettiRainVFX{.over = place + glm::vec3(0, 18, 0),
                                    .type = kConfetti[size_t(tile.resource()) % std::size(kConfetti)],
                                    .faction = tile.faction(),
                                    .orders = confetti});
    PlayHide();
    _toasterGrow->ShowToast(tile.resource(), tile.chit_value(), 1, confetti);
    // More than a day, so in practice the panel closes through the toaster's Closed, which
    // OnCreate has bound to GoBack.
    constexpr float kUntilClosed = 99999;
    CloseAfter(kUntilClosed);
}

}  // namespace Orvex
