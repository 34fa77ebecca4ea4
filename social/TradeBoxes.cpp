/*
 * Lists the trade boxes that the player holds, and has the dialogs for a single box and for the
 * contents of an opened one. Enabling the screen starts Load, and once that has succeeded
 * ShowBoxes redraws from the held inventory at each inventory signal or change of order. A tap on
 * a row leads to Look, which asks TradeBoxView and discards the box if the player wants that.
 * ContentsOf turns rewards into the lines that TradeBoxContents takes and reveals one by one.
 */
#include "social/TradeBoxes.h"

#include "app/localization/LocalizationManager.h"
#include "app/screens/ReturnToMap.h"
#include "economy/EconomySignals.h"
#include "economy/Goods.h"
#include "economy/cards/CardView.h"
#include "engine/text/Culture.h"
#include "engine/ui/Tweens.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/Card.pb.h"
#include "protocol/player/PlayerDebugRpc.pb.h"
#include "rpc/gamemaster/KnownIds.h"
#include "services/inventory/CardApi.h"
#include "services/inventory/Currency.h"
#include "services/inventory/Deals.h"
#include "services/inventory/InventoryApi.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "social/FriendDialogs.h"

namespace Orvex {

using Inventory::TradeBoxProto;

static const ShownBy<TradeBoxes> kRow{kTradeBoxes, {.title = "Trade boxes", .icon = "crate"}};

void TradeBoxes::OnCreate() {
    OnTap(_backButton, &TradeBoxes::GoBack);
    OnTap(_moreRoomButton, [this] { Open(kIapShopDetail, {Known::ShopItems.RoomForTradeBoxes}); });
    On<InventoryApiUpdatedSignal>([this] { ShowBoxes(); });
    // The order is used as an index into kOrders, so the first three names have to match the
    // comparisons there. The fourth has none and keeps the order of the inventory.
    _sort->SetUp("tradeBoxOrder", {"Newest", "ABC", "Resource", "As found"}, [this](int order) {
        _order = order;
        ShowBoxes();
    });
}
void TradeBoxes::OnDisable() {
    // Load retries without limit and the pulse loops forever, so both have to be ended here.
    // ShowRoom starts the pulse again when it next finds the boxes full.
    _loading.Stop();
    _pulse.Kill();
}

// Until it is known what there is.
Task<> TradeBoxes::Load() {
    if (!_hasLoaded) _face->ShowLoading();
    while (!_hasLoaded) {
        _hasLoaded = co_await _inventory->RequestInventoryAndPoiCollection();
        if (!_hasLoaded) co_await Seconds(1);
    }
    ShowBoxes();
}

void TradeBoxes::ShowBoxes() {
    // A signal or a change of order can come before loading is done, and would otherwise show the
    // list as empty.
    if (!_hasLoaded) return;
    // These point into the held inventory and serve only for this call. The click handler below
    // therefore keeps a copy of the uid, not the pointer.
    std::vector<const TradeBoxProto*> boxes;
    for (const TradeBoxProto& box : _inventory->Held().All<TradeBoxProto>()) boxes.push_back(&box);
    static constexpr bool (*kOrders[])(const TradeBoxProto*, const TradeBoxProto*) = {
        [](const TradeBoxProto* a, const TradeBoxProto* b) {
            return a->acquisition_time() > b->acquisition_time();
        },
        [](const TradeBoxProto* a, const TradeBoxProto* b) {
            return Culture::Current().Compare(a->poi_name(), b->poi_name()) < 0;
        },
        [](const TradeBoxProto* a, const TradeBoxProto* b) {
            return a->resource_type() > b->resource_type();
        }};
    // The cast turns a negative order into a huge number, so one comparison rejects both ends of
    // the range. The stable sort leaves boxes that compare equal as they were found.
    if (size_t(_order) < std::size(kOrders)) std::ranges::stable_sort(boxes, kOrders[_order]);
    if (boxes.empty())
        _face->ShowEmpty("crate", "No boxes yet",
                         "You find them where you harvest. Friends like to get them.", "To the map",
                         [this] { ReturnToMap(*this); });
    else
        _face->Hide();
    _boxes->Show<TradeBoxRow>(boxes.size(), [&](TradeBoxRow& row, size_t i) {
        row.Show(*boxes[i]);
        row.face->Clicked.Add(*this, [this, uid = boxes[i]->uid()] {
            if (!_looking.Running()) _looking = Look(uid);
        });
    });
    ShowRoom(int(boxes.size()));
}

void TradeBoxes::ShowRoom(int held) {
    const bool isFull = _inventoryManager->TradeBoxesFull();
    const auto& limits = _inventory->Held().Get<Inventory::PlayerStatsProto>().limits();
    _room->SetText(std::to_string(held) + "/" + std::to_string(limits.tradebox_limit()));
    _room->SetStyle(isFull ? "chip lacks" : "chip");
    _moreRoomButton->Show(CanOpen(*this, kIapShopDetail));
    _moreRoomButton->SetInteractable(!_inventoryManager->TradeBoxCapacityCapped());
    // Nothing to do when the pulse already matches: running while full, or still while there is
    // room. Without this each redraw would restart the animation.
    if (_pulse.Running() == isFull) return;
    _pulse.Kill();
    // A pulse killed halfway leaves the button somewhere between 1 and 1.06, so its size is put
    // back.
    _moreRoomButton->Host().SetLocalScale(glm::vec3(1));
    if (isFull)
        _pulse = Scale(_moreRoomButton->Host(), glm::vec3(1.06f), 0.25f)
                     .SetEase(Ease::InOutQuad)
                     .SetLoops(-1, Engine::Loop::Yoyo);
}

Task<> TradeBoxes::Look(std::string uid) {
    // Looked up afresh, since the box may have gone since the row was drawn.
    const auto* held = _inventory->Held().Find<TradeBoxProto>(uid);
    if (!held) co_return;
    // The dialog waits for the player, and the inventory may change meanwhile, so it gets its own
    // copy.
    auto box = std::make_shared<const TradeBoxProto>(*held);
    const bool isUnwanted = co_await Ask<TradeBoxView>(*this, box, true);
    if (!isUnwanted) co_return;
    // Capturing by reference works because uid is a parameter of this coroutine and lives in its
    // frame until the wait is over.
    const auto reply = co_await _deals->Make([&] { return _api->DiscardTradeboxItem(uid); });
    _deals->TellIfLost(reply);
}

Task<bool> TradeBoxView::Run(std::shared_ptr<const TradeBoxProto> box, bool isMine) {
    const Good* good = GoodOf(box->resource_type());
    _icon->SetIcon(good ? good->icon : "crate");
    _goods->SetText(good ? _texts->GetResourceText(good->type) : "");
    _name->SetText(box->poi_name());
    _address->SetText(box->poi_address());
    _place->ShowImage(box->poi_image_url());
    _deleteButton->Show(isMine);
    _openButton->Show(!isMine);
    _closeButton->SetTextKey(isMine ? "Keep it" : "Later");
    // One button acts, depending on whose box it is, and only that one makes the result true;
    // closing gives false.
    Button& action = isMine ? *_deleteButton : *_openButton;
    co_return co_await Choice(action, *_closeButton) == &action;
}

std::vector<Gift> ContentsOf(Container& scope, const Inventory::RewardsProto& rewards) {
    const auto& texts = scope.Get<PlatformAPI::LocalizationManager>();
    std::vector<Gift> contents;
    InsertionMap<std::string, int> cards;
    // Equal cards share a line: the ids a, b, a give a count of 2 for a and 1 for b.
    for (const auto& held : rewards.dev_cards()) ++cards[held.id()];
    for (const auto& [id, count] : cards) {
        const auto* card = scope.Get<CardApi>().GetCardProtoById(id);
        // A card that isn't known by its id still gets a line, with a general picture and title.
        const CardLook look = card ? LookOf(*card, scope.Get<BuildingMappings>()) : CardLook{};
        contents.push_back({card ? look.picture : "card",
                            std::to_string(count) + " " + texts.GetTextByKey(card ? look.title : "Card")});
    }
    for (const Good& good : AllGoods())
        if (const int amount = Amount(rewards.currencies(), good.type); amount > 0)
            contents.push_back({good.icon, AmountText(good.type, amount) + " " + texts.Text(good.name)});
    return contents;
}

Task<> TradeBoxContents::Run(std::vector<Gift> contents, Rarity::Rarity rarity) {
    _rarity->SetRarity(rarity, true);
    _collectButton->SetInteractable(false);
    _contents->Show<Label>(contents.size(), [&](Label& line, size_t i) {
        line.SetStyle("well strong");
        line.SetIcon(contents[i].icon);
        line.SetText(contents[i].text);
        // Each line starts at size zero, so it takes up its place in the column but can't be seen
        // until the loop below grows it.
        line.Host().SetLocalScale(glm::vec3(0));
    });
    for (Label* line : _contents->Host().GetAllInChildren<Label>()) {
        Scale(line->Host(), glm::vec3(1), 0.5f).SetEase(Ease::OutBack);
        // Shorter than the half second a line takes to grow, so they overlap. With three lines the
        // last starts after 0.5 seconds and is full at 1, and the button works from 1.25.
        co_await Seconds(0.25f);
    }
    co_await Seconds(0.5f);
    _collectButton->SetInteractable(true);
    co_await Choice(*_collectButton);
}

}  // namespace Orvex
