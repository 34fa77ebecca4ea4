/*
 * Lets the player arrange the banner: its badges, its pattern, and what more to buy for it. OnOpen
 * copies the banner chosen last into _edited; changes to badges and pattern are made there, then
 * Save sends the whole banner and Refresh draws it. A pattern that isn't owned is only named in
 * _triedOn, and enters _edited once it is bought. If the server refuses a banner, OnOpen makes the
 * copy anew. The free functions at the top let the achievement screens read and change the same
 * banner.
 */
#include "progression/profile/BannerEditorUI.h"

#include "app/localization/LocalizationManager.h"
#include "progression/profile/AchievementListItem.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/quests/NpcRpc.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "services/inventory/Currency.h"
#include "services/inventory/HeldChoice.h"
#include "services/inventory/IStore.h"
#include "services/inventory/InventoryApi.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/inventory/PurchaseApi.h"
#include "services/player/PlayerApi.h"

namespace Orvex {

using Badge::BannerCustomizationProto;
using Badge::BannerProto;

static const ShownBy<BannerEditorUI> kRow{kBannerEditor};
static constexpr const char* kPlain = "BANNERDEFAULT";

// --- Badges

static auto FindBadge(auto& badges, const std::string& achievement) {
    return std::ranges::find(badges, achievement,
                             [](const auto& badge) { return badge.achievement_status_id(); });
}

bool IsWorn(const BannerProto& banner, const std::string& achievement) {
    return FindBadge(banner.badges(), achievement) != banner.badges().end();
}

// True if the banner was changed. False means that there was no free slot, and the banner is as
// before.
bool ToggleBadge(BannerProto& banner, const std::string& achievement) {
    auto& badges = *banner.mutable_badges();
    if (const auto worn = FindBadge(badges, achievement); worn != badges.end()) {
        badges.erase(worn);
        return true;
    }
    if (badges.size() >= int(banner.available_badge_slots())) return false;
    // Taking a badge off leaves a gap: with 0 and 2 in use, the new one gets 1. As there are fewer
    // badges than slots at this point, the slot found lies below the number of slots.
    int slot = 0;  // the first free one
    while (std::ranges::count(badges, slot, [](const auto& badge) { return badge.slot(); })) ++slot;
    auto& badge = *badges.Add();
    badge.set_achievement_status_id(achievement);
    badge.set_slot(slot);
    return true;
}

// A banner that is still on its way goes before the held one, or the player's last change would
// seem to be lost until the inventory catches up.
BannerProto ChosenBanner(Scoped& asker) {
    Container& scope = asker.Scope();
    const BannerProto& held = scope.Get<PlayerInventoryUpdate>().Held().Get<BannerProto>();
    const auto* onItsWay = scope.Get<Choices>().OnItsWay<BannerProto>("banner");
    if (!onItsWay) return held;
    BannerProto chosen = *onItsWay;
    *chosen.mutable_customizations() = held.customizations();  // bought meanwhile
    // Either side may lag behind, so the larger number counts: 2 on its way and 3 held give 3.
    chosen.set_available_badge_slots(std::max(chosen.available_badge_slots(), held.available_badge_slots()));
    return chosen;
}

// The banner comes by value, and the lambda keeps its own copy: Save passes _edited, which the
// player may change while the answer is awaited.
Task<BasePlatformApiResponse> SendBanner(Scoped& asker, BannerProto banner) {
    Container& scope = asker.Scope();
    const auto send = [&api = scope.Get<InventoryApi>(), banner] { return api.SetBanner(banner); };
    co_return co_await SendHeldChoice(scope.Get<Choices>(), scope.Get<Deals>(), "banner", send, banner);
}

// --- What there is to choose from

BannerEditorUI::BannerEditorUI() : _edited(std::make_unique<BannerProto>()) {}
// Stands where BannerProto is a complete type, as unique_ptr needs that to delete it.
BannerEditorUI::~BannerEditorUI() = default;

void BannerEditorUI::OnCreate() {
    OnTap(_backButton, &BannerEditorUI::GoBack);
    OnTap(_buyButton, &BannerEditorUI::BuyPattern);
    OnTap(_slotButton, &BannerEditorUI::BuySlot);
}

// Draws at once from what is known, and Load draws again when the store has answered. What was
// tried on before is dropped.
void BannerEditorUI::OnOpen() {
    *_edited = ChosenBanner(*this);
    _triedOn.clear();
    // Has to come before the pattern is set, since after that the banner would no longer be empty.
    if (!_edited->ByteSizeLong()) _edited->set_available_badge_slots(1);  // the player's first one
    if (_edited->active_pattern_id().empty()) _edited->set_active_pattern_id(kPlain);
    _notice->Hide();
    Refresh();
    Load();
}

// Without the store there is what the player has.
Task<> BannerEditorUI::Load() {
    co_await _purchases->GetStoreItems();
    Refresh();
}

// What is for sale comes first.
std::vector<BannerEditorUI::Offer> BannerEditorUI::Offers(bool isPattern) const {
    constexpr int kMostSlots = 2;
    const auto& held = _inventory->Held();
    const auto& items = _purchases->StoreItems->items();
    std::vector<Offer> offers;
    for (const auto& known : _gameMaster->BannerCustomization()) {
        const BannerCustomizationProto& entry = *known;
        // The list holds both kinds: an entry that brings badge slots is a slot, one that brings
        // none is a pattern.
        if ((entry.badge_slots() == 0) != isPattern) continue;
        const int times = Purchases(entry.store_item_id());
        // A pattern that was bought, or that has no store item, gets the price 0. The rest of the
        // screen takes that as owned.
        if (isPattern && (times || entry.store_item_id().empty())) {
            offers.push_back({known, 0});
            continue;
        }
        const auto item = std::ranges::find(items, entry.store_item_id(), &Npc::StoreItemProto::id);
        // Whatever the store doesn't list, or lists for a higher level, is left out; so is all
        // that is for sale while the store's items are still empty.
        if (item == items.end() || int(item->min_level()) > held.Get<Inventory::PlayerStatsProto>().level())
            continue;
        // A limit of 0 in the store means none, so that ours holds: 0 gives 2, 1 gives 1, and 5
        // gives 2.
        const int most =
            item->max_purchases() ? std::min<int>(kMostSlots, int(item->max_purchases())) : kMostSlots;
        // Patterns that were bought have been dealt with above, so the limit matters for slots
        // alone.
        if (isPattern || times < most) offers.push_back({known, Price(*item, Resource::GOLD)});
    }
    // False sorts before true, so a price other than 0 goes to the front; within both groups the
    // order stays.
    std::ranges::stable_sort(offers, {}, [](const Offer& offer) { return offer.price == 0; });
    return offers;
}

// Each purchase leaves a timestamp in the inventory, and their number is the result; an item
// without a history gives 0.
int BannerEditorUI::Purchases(const std::string& item) const {
    const auto& bought = _inventory->Held().Get<Inventory::PurchasedItemsProto>().purchased_items();
    const auto history = bought.find(item);
    return history == bought.end() ? 0 : history->second.timestamps_size();
}

// Null if no offer has the id. The result points into the given list, so it must not outlive that.
const BannerEditorUI::Offer* BannerEditorUI::Find(const std::vector<Offer>& offers,
                                                  const std::string& id) const {
    const auto found = std::ranges::find(offers, id, [](const Offer& offer) { return offer.what->id(); });
    return found == offers.end() ? nullptr : &*found;
}

// --- What the player sees

void BannerEditorUI::Refresh() {
    const auto& texts = Scope().Get<PlatformAPI::LocalizationManager>();
    const auto all = SortedAchievements(*this, SortType::Alphabet);
    const auto faction = _playerApi->PlayerFaction();
    // A pattern that is tried on goes into this copy only, so Save can't send one that the player
    // doesn't own.
    BannerProto shown = *_edited;
    if (!_triedOn.empty()) shown.set_active_pattern_id(_triedOn);
    _banner->Show(shown, faction, all);
    _slots->SetText(Format("{0} / {1}", _edited->badges_size(), _edited->available_badge_slots()));
    ShowPlaces();

    const auto patterns = Offers(true), slots = Offers(false);
    _slotButton->Show(!slots.empty());
    if (!slots.empty()) _slotButton->SetText(texts.Format("One more: {0}", slots[0].price));
    _patterns->Show<BannerListItemUI>(patterns.size(), [&](BannerListItemUI& row, size_t i) {
        const std::string id = patterns[i].what->id();
        row.button->SetStyle(id == shown.active_pattern_id() ? "item picked" : "item");
        row.icon->SetIcon(BannerContainer::PictureOf(*_looks, id, faction));
        row.title->SetTextKey(patterns[i].what->title());
        row.price->Show(patterns[i].price > 0);
        row.price->SetText(std::to_string(patterns[i].price));
        // A row may show another pattern than last time, and its handler holds the id by value, so
        // the old handler has to go.
        row.button->Clicked.Clear();
        row.button->Clicked.Add(*this, [this, id, isOwned = !patterns[i].price] {
            _notice->Hide();
            _triedOn = isOwned ? "" : id;
            // The exchange sets the new id and returns the old one, so tapping the pattern that is
            // already active sends nothing.
            if (isOwned && std::exchange(*_edited->mutable_active_pattern_id(), id) != id) Save();
            Refresh();
        });
    });
    const Offer* triedOn = Find(patterns, _triedOn);
    _buyButton->Show(triedOn);
    if (triedOn) _buyButton->SetText(texts.Format("Buy it for {0}", triedOn->price));
    // The button and the notice share the footer, which stays as long as one of them shows.
    _footer->Show(triedOn || _notice->Host().Active());

    std::vector<const Inventory::AchievementStatusProto*> reached;
    std::ranges::copy_if(all, std::back_inserter(reached),
                         [](const auto* status) { return status->level_reached() > 0; });
    _noBadges->Show(reached.empty());
    _achievements->Show<AchievementListItem>(reached.size(), [&](AchievementListItem& row, size_t i) {
        const std::string id = reached[i]->achievement_status_id();
        row.Show(*reached[i], IsWorn(*_edited, id));
        row.Clicked.Clear();
        row.Clicked.Add(*this, [this, id] { Toggle(id); });
    });
}

// Behind those that the player has, two open with a level, and the rest is for sale.
void BannerEditorUI::ShowPlaces() {
    constexpr int kStep = 10, kWithLevels = 2;
    const auto& held = _inventory->Held();
    const int available = int(_edited->available_badge_slots());
    // How many of the two are still to come. At level 14 with 2 slots it is 2 - 1 = 1: place 2 is
    // locked until level 10 * (3 - 1 + 0) = 20, and place 3 is for sale. From level 20 on, none is
    // locked.
    const int locked = kWithLevels - held.Get<Inventory::PlayerStatsProto>().level() / kStep;
    _places->Show<BannerEditorBadgeUI>(BannerContainer::kPlaces, [&](BannerEditorBadgeUI& place, size_t i) {
        const int slot = int(i), beyond = slot - available;
        const auto badge =
            std::ranges::find(_edited->badges(), slot, [](const auto& badge) { return badge.slot(); });
        std::string icon = "trophy";
        if (badge != _edited->badges().end())
            if (const auto* status =
                    held.Find<Inventory::AchievementStatusProto>(badge->achievement_status_id()))
                if (const auto known = _badges->find(status->achievement().id()); known != _badges->end())
                    icon = known->second.UISprite;
        // The order of the tests counts: a badge shows wherever it hangs, and only an empty place
        // is judged by its distance from the available ones.
        place.Show(badge != _edited->badges().end() ? BadgeState::Assigned
                   : beyond < 0                     ? BadgeState::Open
                   : beyond < locked                ? BadgeState::Locked
                                                    : BadgeState::Unpurchased,
                   icon, kStep * (kWithLevels + 1 - locked + beyond));
        // A place keeps its slot for good, so its handlers are added once, unlike those of the
        // rows in Refresh.
        if (!place.Clicked.Empty()) return;
        place.Clicked.Add(*this, [this, &place, slot] { Tap(place, slot); });
        place.Dropped.Add(*this, [this, slot](glm::vec2 to) { Move(slot, to); });
    });
}

void BannerEditorUI::Tap(const BannerEditorBadgeUI& place, int slot) {
    const auto& texts = Scope().Get<PlatformAPI::LocalizationManager>();
    switch (place.State()) {
        case BadgeState::Open:
            return Say(_noBadges->Host().Active()
                           ? "What you achieve can hang here."
                           : "Tap one of the achievements below to wear its badge here.");
        case BadgeState::Locked:
            return Say(texts.Format("This place opens at level {0}.", place.Level()));
        case BadgeState::Unpurchased:
            // Buys nothing, but draws the eye to the button that does.
            return void(PunchScale(_slotButton->Host(), glm::vec3(0.1f), 0.4f));
        case BadgeState::Assigned:
            // The id is copied, because Toggle erases the badge that holds it.
            for (const auto& badge : _edited->badges())
                if (badge.slot() == slot) return Toggle(std::string(badge.achievement_status_id()));
    }
}

// Those between move up.
void BannerEditorUI::Move(int from, glm::vec2 to) {
    const auto& places = _places->Host().Children();
    const auto over = std::ranges::find_if(
        places, [&](const Node* place) { return place->AsRect()->Contains(to) && place->Active(); });
    // A drop beside all places gives the number of places, which the next test turns away as long
    // as there aren't more slots than that.
    const int slot = int(over - places.begin());
    if (slot == from || slot >= int(_edited->available_badge_slots())) return;
    const auto [first, last] = std::minmax(from, slot);
    for (auto& badge : *_edited->mutable_badges()) {
        const int at = badge.slot();
        // The dragged badge takes the new slot, and those between shift by one towards the old
        // one. From 0 to 2, the badge at 1 goes to 0 and the one at 2 to 1; from 2 to 0, they go
        // from 0 to 1 and from 1 to 2. Empty slots shift likewise, so no two badges end up in one.
        if (at >= first && at <= last) badge.set_slot(at == from ? slot : slot < from ? at + 1 : at - 1);
    }
    Save();
    Refresh();
}

void BannerEditorUI::Toggle(const std::string& achievement) {
    // If there is no room, nothing has changed, so nothing is sent.
    if (!ToggleBadge(*_edited, achievement)) return Say("There is no room for another badge.");
    _notice->Hide();
    Save();
    Refresh();
}

void BannerEditorUI::Say(std::string text) {
    _notice->SetTextKey(std::move(text));
    _notice->Show();
    _footer->Show();
}

// --- What becomes of it

// Only the inventory knows whether it was bought: an answer may get lost.
Task<bool> BannerEditorUI::Buy(Offer offer) {
    const std::string& item = offer.what->store_item_id();
    // Has to be read before the order goes out: 1 before and 2 after means bought, 1 and 1 means
    // not.
    const int before = Purchases(item);
    co_await _store->BuyGeneralItem(item);
    // Takes over only what a purchase can change, so that the badges and the pattern in _edited
    // stay as the player has them.
    const BannerProto& held = _inventory->Held().Get<BannerProto>();
    *_edited->mutable_customizations() = held.customizations();
    _edited->set_available_badge_slots(held.available_badge_slots());
    Refresh();
    co_return Purchases(item) > before;
}

Task<> BannerEditorUI::BuySlot() {
    // Asked for anew, as the offers may have changed since the button was drawn.
    const auto offers = Offers(false);
    if (offers.empty()) co_return;
    if (offers[0].price > _inventory->Balances().gold()) co_return Say("You need more gold for that.");
    _notice->Hide();
    const bool isBought = co_await Buy(offers[0]);
    if (!isBought) co_return Say("That didn't work. Nothing is lost: please try again.");
    co_await Seconds(1);  // a second tap buys no second one
}

Task<> BannerEditorUI::BuyPattern() {
    const auto offers = Offers(true);
    const Offer* chosen = Find(offers, _triedOn);
    if (!chosen) co_return;
    if (chosen->price > _inventory->Balances().gold()) co_return Say("You need more gold for that.");
    const bool isBought = co_await Buy(*chosen);
    if (!isBought) co_return Say("That didn't work. Nothing is lost: please try again.");
    _edited->set_active_pattern_id(std::exchange(_triedOn, ""));
    Save();
    Refresh();
}

Task<> BannerEditorUI::Save() {
    const auto reply = co_await SendBanner(*this, *_edited);
    // A lost answer is no refusal, as the banner may have arrived all the same, so the edits stay.
    if (reply.Success() || reply.IsLost()) co_return;
    // Must come before Say, since OnOpen hides the notice.
    OnOpen();  // it is as the server has it
    Say("That didn't work. Nothing is lost: please try again.");
}

}  // namespace Orvex
