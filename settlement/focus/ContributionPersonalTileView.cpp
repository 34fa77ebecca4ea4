/*
 * Shows the player's gold beside a gold cost and keeps both up to date while the panel is open.
 * Opening picks the place to watch, draws the figures at once and draws them again when the
 * requested inventory has arrived. The buttons, the back key and the range check made on each
 * update share one way out, Leave, which slides the panel down, refreshes once more and closes.
 */
#include "settlement/focus/ContributionPersonalTileView.h"

#include "app/localization/LocalizationManager.h"
#include "economy/Goods.h"
#include "protocol/inventory/Resource.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "rpc/gamemaster/ValueList.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "settlement/board/SettlementModel.h"
#include "world/objects/MapObjects.h"

namespace Orvex {

static const ShownBy<ContributionPersonalTileView> kRow{"ContributionPersonalTileView",
                                                        {.behind = Behind::Screen, .music = std::nullopt}};

void ContributionPersonalTileView::OnCreate() {
    OnTap(_closeButton, &ContributionPersonalTileView::Leave);
    OnTap(_confirmContributionButton, &ContributionPersonalTileView::Leave);
}

void ContributionPersonalTileView::OnOpen(const std::string& placeId) {
    _uid = placeId.empty() ? _model->PoiId() : placeId;
    Begin();
}

Task<> ContributionPersonalTileView::Begin() {
    UpdateGoldDisplay();
    co_await _inventory->RequestInventoryAndPoiCollection();
    UpdateGoldDisplay();
}

void ContributionPersonalTileView::OnUpdate() {
    const IPoiEnterable* place = _objects->FindEnterable(_uid);
    // A place that can't be found counts as left. This goes on calling Leave while the panel is
    // closing.
    if (!place || !place->InRange()) Leave();
}

Task<> ContributionPersonalTileView::Leave() {
    // The first call sets the flag and goes on; later ones return here, so there is one slide and
    // one Close.
    if (std::exchange(_isClosing, true)) co_return;
    const glm::vec2 below = _panel->Transform().AnchoredPosition() - glm::vec2(0, 800);
    MoveAnchored(*_panel, below, 0.5f).SetEase(Ease::InCubic);
    co_await _inventory->RequestInventoryAndPoiCollection();
    UpdateGoldDisplay();
    // The slide began before the request, so even an instant answer leaves it its full half second
    // before Close.
    co_await Seconds(0.5f);
    Close();
}

void ContributionPersonalTileView::UpdateGoldDisplay() {
    constexpr int kLevel = 1;
    _amount->SetText(
        _texts->Format("You have {0} <sprite name=\"coin\">", NumberText(_inventory->Balances().gold())));
    _cost->SetText("-" + NumberText(ListValue(_gameMaster->PersonalTilesGoldCost(), kLevel)));
}

}  // namespace Orvex
