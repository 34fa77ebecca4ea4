/*
 * Fills one person's screen from their record and carries out what the player does there: trading,
 * negotiating and, once, being introduced. OnOpen stores the id and Refresh rebuilds the widgets
 * from it, so inventory changes, a handed-in quest and a finished trade all end in that same call.
 * Offers are never stored; OfferAt works them out from the current balances whenever they are
 * shown, checked or traded. The longer sequences are coroutines: Trade waits for a confirmation
 * and a reply, _swap holds the card animation and _lesson the introduction.
 */
#include "quests/people/NpcStoreController.h"

#include "app/localization/LocalizationManager.h"
#include "app/screens/UiGenericConfirmation.h"
#include "avatar/AvatarContainer.h"
#include "economy/EconomySignals.h"
#include "economy/Goods.h"
#include "economy/shop/StoreOffers.h"
#include "guide/ModuleSpawner.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/quests/NpcRpc.pb.h"
#include "quests/people/NPCSpawner.h"
#include "quests/people/NpcDetailView.h"
#include "quests/trade/TradeDeals.h"
#include "quests/trade/TradingMenu.h"
#include "runtime/Epoch.h"
#include "runtime/media/SoundManager.h"
#include "runtime/text/IconText.h"
#include "services/inventory/ClientFeatureFlags.h"
#include "services/inventory/Currency.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/InventorySignals.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "world/WorldSignals.h"
#include "world/effects/ScreenFlight.h"

namespace Orvex {

using Utils::Epoch;

static const ShownBy<NpcStoreController> kRow{kNpcStore, {.behind = Behind::World}};

// What friends of that level may do.
static constexpr int kSecondTrade = 2, kNegotiate = 4, kAllTrades = 5;

void NpcStoreController::OnCreate() {
    OnTap(_closeButton, &NpcStoreController::GoBack);
    OnTap(_detailButton, [this] { Open(kNpcDetail, _npcId); });
    OnTap(_firstButton, [this] { return Trade(0); });
    OnTap(_secondButton, [this] { return Trade(1); });
    OnTap(_negotiateButton, &NpcStoreController::Negotiate);
    On<InventoryApiUpdatedSignal>(&NpcStoreController::Refresh);
    // The flag has to be set before Refresh, because ShowQuest hands it to RequestQuest.
    On<QuestCompletedSignal>([this] {
        _hasHandedIn = true;
        Refresh();
    });
    _answer->Hide();
    // Invisible until Swap fades it in for the card that flies there.
    _backpack->SetAlpha(0);
}

void NpcStoreController::OnOpen(const std::string& npcId) {
    _npcId = npcId;
    _hasHandedIn = false;
    Refresh();
    // Looked up again because Refresh has only gone back, not thrown, if the id is unknown.
    const auto* npc = _people->Find(_npcId);
    if (npc && _chain->CanTutorialStepStart(MainTutorialSteps::NPC_INTRO))
        _lesson = Introduce(_people->Describe(*npc).name);
}
// WorldViewNPC waits for this signal to mark its store as closed. Without it that person could not
// be tapped again.
void NpcStoreController::OnDestroy() { Fire(NPCStoreClosed{_npcId}); }

void NpcStoreController::Refresh() {
    const auto* npc = _people->Find(_npcId);
    // Has to come before the rest: OfferAt dereferences the result of Find without a check.
    if (!npc) return GoBack();
    const auto words = _people->Describe(*npc);
    _name->SetText(words.name);
    _about->SetText(words.title);
    _friendship->Show(_npcId);
    ShowQuest(*npc);
    ShowGoods(*npc);

    const int level = _people->FriendshipLevel(_npcId);
    const bool isClosed = IsClosedToday();
    _trades->Show(!isClosed && OfferAt(0).price > 0);
    ShowOffer(*_firstButton, OfferAt(0), true);
    ShowOffer(*_secondButton, OfferAt(1), level >= kSecondTrade);
    // While a swap runs, the pile shows the payment being dealt, and following the balance would
    // overwrite it. Swap points the pile back itself when the dealing is over.
    if (!_swap.Running()) _pile->Follow(OfferAt(0).asks);
    _negotiateButton->SetInteractable(level >= kNegotiate);
    const std::string hint = HintFor(level);
    _hint->Show(!hint.empty());
    _hint->SetText(hint);
    // On an open day the answer label is left alone, so the reply that Trade has just written
    // stays readable after its Refresh. On a closed day the farewell replaces it.
    if (!isClosed) return;
    _answer->Show();
    _answer->SetTextKey("I'm closing for today. See you!");
}

// --- Quests

void NpcStoreController::ShowQuest(const Npc::NpcProto& npc) {
    const bool knowsQuests = _inventoryManager->IsClientFeatureAvailable(ClientFeatureFlags::NPC_DETAIL);
    const NpcQuest found = knowsQuests ? _people->RequestQuest(npc, _hasHandedIn) : NpcQuest();
    _quest->Host().SetActive(found.quest);
    _questTitle->Show(found.quest);
    _noQuest->Show(!found.quest);
    _noQuest->SetTextKey(knowsQuests ? "No quest right now. Come back later!"
                                     : "Follow the story, and people on the map will have quests for you.");
    if (!found.quest) return;
    _questTitle->SetTextKey(found.quest->type() == "FRIENDSHIP" ? "Become my friend" : "My quest for you");
    _quest->Show(found.quest->id(), _npcId, QuestItemDisplayType::NpcStore);
}

// --- Goods

void StoreListItemController::Show(const Npc::StoreItemProto& item) {
    // Prefers the localization key and falls back on the English text, so SetTextKey may be handed
    // either.
    const auto words = [](const std::string& key, const std::string& english) {
        return key.empty() ? english : key;
    };
    const std::string about = words(item.description_loc_key(), item.description());
    _title->SetTextKey(words(item.title_loc_key(), item.title()));
    _text->SetTextKey(about);
    _text->Show(!about.empty());
    _special->Show(item.special_offer());
    const Charge price = ChargeOf(item);
    _price->SetIcon(price.good ? price.good->icon : "explorerPoint");
    _price->SetText(NumberText(price.amount));
}

void NpcStoreController::ShowGoods(const Npc::NpcProto& npc) {
    const auto goods = _people->OffersOf(npc);
    _goods->Show(!goods.empty());
    _goods->Show<StoreListItemController>(goods.size(), [&](StoreListItemController& row, size_t i) {
        row.Show(*goods[i]);
        // Refresh fills the rows again and again. Without clearing, a row that is used again would
        // open the detail screen once for each time it had been filled.
        row.openButton->Clicked.Clear();
        // The id is copied into the handler, since goods is gone by the time of a tap.
        row.openButton->Clicked.Add(
            *this, [this, id = goods[i]->id()] { Open(kIapShopDetail, {.CardId = id, .npcId = _npcId}); });
    });
}

// --- Trades

// After three bad offers they have had enough, until the next day.
bool NpcStoreController::IsClosedToday() const {
    // Both tests are needed, as nothing here resets the count: three bad trades today close the
    // store, but if the last was yesterday, even at 23:59, the dates differ and it is open. Both
    // dates are local, so the change comes at the player's midnight.
    constexpr int kPatience = 3;
    const auto* friendship = _people->FriendshipWith(_npcId);
    return friendship && friendship->unfavorable_trades_today() >= kPatience &&
           Epoch::FromEpochTime(friendship->last_unfavorable_trade_time()).ToLocal().Date() ==
               Epoch::GetCurrentLocalTime().Date();
}

// Asks for what the player has most of, unless the trade gives that very resource. An index beyond
// the person's trades yields the default offer, whose price of 0 callers read as no offer.
NpcStoreController::Offer NpcStoreController::OfferAt(size_t index) const {
    const auto trades = _people->TradesOf(*_people->Find(_npcId));
    if (index >= trades.size()) return {};
    auto kinds = TradeTable::kResources;
    // Most plentiful first. The sort is stable, so equal balances keep the order of the table and
    // the offer doesn't flip between calls.
    std::ranges::stable_sort(kinds, std::greater(),
                             [this](auto kind) { return Amount(_inventory->Balances(), kind); });
    const auto gives = trades[index]->resource_type();
    // The comparison serves as the index. With 900 of A and 700 of B, a trade that gives A finds
    // kinds[0] equal, takes index 1 and asks for B; a trade that gives B takes index 0 and asks
    // for A.
    return {trades[index]->id(), gives, kinds[kinds[0] == gives], int(trades[index]->ratio())};
}

std::string NpcStoreController::TextOf(const Offer& offer) const {
    return _texts->Format("{0} for {1}",
                          std::to_string(offer.price) + " " + IconText(GoodOf(offer.asks)->icon),
                          "1 " + IconText(GoodOf(offer.gives)->icon));
}

bool NpcStoreController::CanPay(const Offer& offer) const {
    // Prices count cards while balances count pieces, so a price of 3 needs three times
    // kPiecesPerCard. Trade and Swap convert in the same way and have to stay in step with this.
    return Amount(_inventory->Balances(), offer.asks) >= offer.price * kPiecesPerCard;
}

void NpcStoreController::ShowOffer(Button& button, const Offer& offer, bool isOpen) {
    button.Show(offer.price > 0);
    if (!offer.price) return;
    button.SetText(TextOf(offer));
    // A locked or unaffordable offer stays visible but can't be pressed; only a missing one is
    // hidden.
    button.SetInteractable(isOpen && CanPay(offer));
}

// Why some of it can't be had yet.
std::string NpcStoreController::HintFor(int friendship) const {
    // A lack of resources is named first, then the missing friendship. Below level 2 only the
    // first offer is checked, as the second is locked anyway. With enough for both offers, level 1
    // gets the unlock hint, level 3 the one about negotiating, and level 4 an empty text, for
    // which Refresh hides the label.
    for (size_t i = 0; i < (friendship < kSecondTrade ? 1 : 2); ++i)
        if (const Offer offer = OfferAt(i); !CanPay(offer))
            return _texts->Format("You need more {0} for this.", _texts->GetResourceText(offer.asks));
    if (friendship < kSecondTrade) return _texts->Text("Become friends to unlock this offer.");
    return friendship < kNegotiate ? _texts->Text("Good friends may make an offer of their own.") : "";
}

Task<> NpcStoreController::Trade(size_t index) {
    // Kept as a copy across the waits, so the player pays exactly what the dialog named, even if
    // the balances change meanwhile and OfferAt would now choose another resource.
    const Offer offer = OfferAt(index);
    const std::string deal = _texts->Text("How about this?") + "\n" + TextOf(offer);
    const bool isSure = co_await Confirm(*this, _name->Text(), deal, "Trade");
    if (!isSure) co_return;
    _answer->Show();
    _answer->SetText(_texts->Text("Let me think") + " ...");
    _sound->PlaySfx("ts_card_deal");
    Resource::CurrencyProto price;
    AddAmount(price, offer.asks, offer.price * kPiecesPerCard);
    const auto outcome = co_await _deals->WithPerson(_npcId, offer.tradeId, 1, price);
    _answer->SetTextKey(outcome.answer);
    // Assigned before Refresh, whose check of _swap.Running() then leaves the pile to the
    // animation. It isn't awaited, so the rest of the screen updates at once.
    if (outcome.type == TradeResponseType::Success) _swap = Swap(offer);
    Refresh();
}

// What the player gives is dealt to them, and their card goes into the backpack, which shows itself for that.
Task<> NpcStoreController::Swap(Offer offer) {
    // A fraction of the screen. It is both where the payment goes and where the card's flight
    // starts.
    constexpr glm::vec2 kPerson{0.5f, 0.75f};
    _pile->Follow(offer.asks);
    _pile->UpdateDisplay(offer.price * kPiecesPerCard);
    const glm::vec2 way =
        kPerson * Ui::In(Scope()).ScreenSize() - _pile->Host().AsRect()->WorldArea().Center();
    // Dividing by the world scale turns the distance into the pile's own units: 300 at a scale of
    // 2 becomes 150.
    co_await _pile->DealStackTo(way / Host().WorldScale().y, 0.75f, 0, Ease::OutExpo, true);
    _pile->Reset();
    // Worked out anew, because the payment may have made another resource the most plentiful.
    _pile->Follow(OfferAt(0).asks);

    ScreenFlight taken{.icon = GoodOf(offer.gives)->icon, .size = 130, .start = kPerson};
    taken.to.element = _backpack->Transform();
    taken.middle = {0.65f, 0.85f};
    taken.control = {0.1f, 0};
    // Not awaited, so the backpack fades in while the card is already flying.
    Fade(*_backpack, 1, 0.25f);
    co_await Fly(*_effects, std::move(taken));
    _sound->PlaySfx("wm_inventory_deposit");
    co_await Fade(*_backpack, 0, 0.25f).SetDelay(0.5f);
}

void NpcStoreController::Negotiate() {
    const auto& npc = *_people->Find(_npcId);
    TradeSettings settings{_name->Text(), TradeSettings::Npc, {}, _npcId};
    const int level = _people->FriendshipLevel(_npcId);
    const auto trades = _people->TradesOf(npc);
    // The first trade is for everybody, the second from level 2 and the rest from level 5. So
    // level 4, where the button unlocks, brings at most two trades into the menu. Ratio and id are
    // filed under the resource given; if two trades give the same one, the later replaces the
    // earlier.
    for (size_t i = 0; i < trades.size(); ++i)
        if (i == 0 || (i == 1 && level >= kSecondTrade) || level >= kAllTrades) {
            settings.TradeRatios[trades[i]->resource_type()] = int(trades[i]->ratio());
            settings.TradeIds[trades[i]->resource_type()] = trades[i]->id();
        }
    Open(kTradeMenu, std::move(settings));
}

// --- The first one whom the player meets

Task<> NpcStoreController::Introduce(std::string name) {
    using enum ModuleSpawner::Display;
    Ref<Figure> speaker;
    const auto find = [&speaker](const NPCStoreOpened& opened) {
        speaker = opened.Transform->GetInChildren<AvatarContainer>();
        return true;
    };
    // WorldViewNPC::Tap fires this right after asking for the store. The transform it carries is
    // the person's body, under which the avatar that speaks is found.
    co_await Heard<NPCStoreOpened>(*this, find);
    const std::string hello = _texts->Format("Hello! I'm <tag>{0}<off>. Nice to meet you.", name);
    co_await _modules->Dialogue(hello, Continue, "", false, speaker);
    const std::pair<const char*, Node*> lines[] = {
        {"These are the things I trade.", &_trades->Host()},
        {"The better we know each other, the better they get.", &_friendship->Host()},
        {"Sometimes I have a quest for you.", &_quest->Host()},
    };
    for (const auto& [line, target] : lines) {
        // Lives for one round of the loop, so it spans just the dialogue that belongs to its
        // target.
        const TutorialHighlight light = _modules->Highlight(*target);
        co_await _modules->Dialogue(line, Continue, "", true, speaker);
    }
    co_await _modules->Dialogue("Come by whenever you like!", Continue, "", false, speaker);
    // Completed after the last line but before the suggested trade, so the step doesn't depend on
    // whether the player can afford the first offer.
    _chain->CompleteTutorialStep(MainTutorialSteps::NPC_INTRO);
    if (_firstButton->CanBeUsed()) co_await _modules->Click(*_firstButton);
}

}  // namespace Orvex
