/*
 * Runs the trading screen, from the signal that opens it to the cards flying across after a deal.
 * TradeOpener fires a screen id with the trader's ratios, and OnOpen builds a fresh TradeTable
 * from them. Taps on the cards change that table, and Refresh then redraws everything from it.
 * Commit sends the table's contents through TradeDeals and holds _isTrading until the answer has
 * been read, which keeps taps and balance changes from disturbing the screen meanwhile.
 */
#include "quests/trade/TradingMenu.h"

#include "app/localization/LocalizationManager.h"
#include "economy/EconomySignals.h"
#include "economy/Goods.h"
#include "guide/InFront.h"
#include "guide/ModuleSpawner.h"
#include "guide/Tutorial.h"
#include "guide/TutorialState.h"
#include "guide/Without.h"
#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/quests/Npc.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "protocol/world/SettlementInfo.pb.h"
#include "quests/people/NPCSpawner.h"
#include "quests/trade/TradeDeals.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/math/Random.h"
#include "runtime/media/SoundManager.h"
#include "runtime/text/IconText.h"
#include "services/inventory/Currency.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/InventorySignals.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "settlement/board/SettlementModel.h"
#include "settlement/map/SettlementMarker.h"
#include "world/WorldSignals.h"
#include "world/objects/MapObjects.h"

namespace Orvex {

static const ShownBy<TradingMenu> kRow{kTradeMenu, {.music = MusicStates::Trade}};
static const ShownBy<TradingMenu> kWendraRow{kWendraTradeMenu, {.music = MusicStates::Trade}};

// The flying picture stays invisible until Send. Each card draws its own pause of 4 to 6 seconds,
// so that the cards do not all shake at once.
void ResourceTradingCard::OnCreate() {
    _sent->SetAlpha(0);
    _pause = OrvRandom::Range(4.f, 6.f);
}

void ResourceTradingCard::Show(const char* icon, int offered, const std::string& note, bool canAdd) {
    addButton->SetStyle(offered > 0 ? "button pile picked" : "button pile");
    addButton->SetIcon(icon);
    addButton->SetText(note);
    addButton->SetInteractable(canAdd);
    _count->Show(offered > 0);
    _count->SetText(std::to_string(offered));
    removeButton->SetInteractable(offered > 0);
    removeButton->SetAlpha(offered > 0 ? 1 : 0);
    _sent->SetIcon(icon);
    // Refresh calls this after every change. An invitation already in the right state is left
    // alone, or its wait would start over each time and the card might never shake.
    if (canAdd == _invitation.Running()) return;
    _invitation.Kill();
    if (!canAdd) return;
    _invitation = DelayedCall(*this, _pause, [this] {
        ShakeRotation(addButton->Host(), {0, 0, 5}, 0.6f, 15, 90, false);
    });
    _invitation.SetLoops(-1);
}

// Starts from the card's own place at full alpha, since an earlier flight left the picture far
// away and faded. It moves for 0.6 seconds and then fades for 0.2, well within the 2 seconds
// Commit waits after a deal.
void ResourceTradingCard::Send(float way) {
    constexpr float kSeconds = 0.6f;
    _sent->SetAlpha(1);
    _sent->Transform().SetAnchoredPosition({0, 0});
    MoveAnchored(*_sent, {0, way}, kSeconds).SetEase(Ease::InOutQuad);
    Fade(*_sent, 0, kSeconds / 3).SetDelay(kSeconds);
}

// --- The table

void TradingMenu::OnCreate() {
    OnTap(_backButton, &TradingMenu::GoBack);
    OnTap(_clearButton, [this] { _table->Clear(), Refresh(); });
    OnTap(_tradeButton, &TradingMenu::Commit);
    // Balances may change before the first opening, when there is no table yet. During a trade
    // Commit does the redrawing itself.
    On<PlatformApiCurrencySignal>([this] {
        if (_table && !_isTrading) Refresh();
    });
    On<SettlementOutOfRange>([this] {
        if (_settings.TraderType == TradeSettings::Bank) GoBack();
    });
}

// Decides three things together: the rules of the table, whether a place is shown, and which
// TradeDeals call is made. The guide's table counts as a bank here.
bool TradingMenu::IsPerson() const {
    return _settings.TraderType == TradeSettings::Npc || _settings.TraderType == TradeSettings::IntroTutorial;
}
int TradingMenu::Held(TradeTable::Resource resource) const {
    return WholeCards(Amount(_inventory->Balances(), resource));
}

void TradingMenu::OnOpen(const TradeSettings& settings) {
    // The settings come first, because IsPerson and the table's two functions read them from this
    // member. A resource without a ratio reads as 0.
    _settings = settings;
    _table = std::make_unique<TradeTable>(
        IsPerson() ? TradeTable::Rules::AnyMix : TradeTable::Rules::Batches,
        [this](auto resource) { return _settings.TradeRatios[resource]; },
        [this](auto resource) { return Held(resource); });
    ShowTitle();
    if (const auto* npc = _people->Find(_settings.Uid)) _trader->SetAvatar(npc->avatar());  // else the guide
    ShowPlace();
    Refresh();
    BeginLesson();
}

// Some have two parts: "Oak Hill, by the river".
void TradingMenu::ShowTitle() {
    const std::string all = _texts->Text(_settings.Title);
    // Without a comma, find gives npos, and adding 1 to that would wrap to 0 and repeat the whole
    // title as subtitle. Cut to the length, it leaves the second part empty and the subtitle
    // hidden. In "Oak Hill, by the river" the comma is at 8, so the parts are "Oak Hill" and "by
    // the river"; anything after a second comma is dropped.
    const size_t comma = std::min(all.find(','), all.size());
    const std::string second(Trimmed(std::string_view(all).substr(std::min(comma + 1, all.size()))));
    _title->SetText(std::string(Trimmed(std::string_view(all).substr(0, comma))));
    _subtitle->SetText(second.substr(0, second.find(',')));
    _subtitle->Show(!second.empty());
}

// At the guide's table and at the first bank.
void TradingMenu::BeginLesson() {
    constexpr const char *kGuide = MainTutorialSteps::WENDRA_TRADE, *kBank = "BANK_TRADE";
    if (_settings.TraderType == TradeSettings::Inventory && _chain->CanTutorialStepStart(kGuide))
        _lesson = Teach(kGuide);
    if (_settings.TraderType == TradeSettings::Bank && !_inventoryManager->IsTutorialStepCompleted(kBank))
        _lesson = Teach(kBank);
}

// Where the bank stands.
void TradingMenu::ShowPlace() {
    const PlaceEntity place = IsPerson() ? nullptr : _map->GetMapEntity(_settings.Uid);
    _photo->ShowImage(place ? place->static_object().image_url() : "");
}

std::string TradingMenu::Speech() const {
    if (!_table->Asked()) return _texts->Text("What would you like to have?");
    if (_table->CanCommit())
        return _texts->Text(IsPerson() ? "Let me see ... make me an offer." : "That sounds fair.");
    // With 2 cards asked for at a ratio of 4, the trader names 8 cards.
    const int asked = _table->AskedCount();
    return _texts->Format("For {0} I'd take {1} cards. What do you give?",
                          std::to_string(asked) + " " + IconText(GoodOf(_table->Asked())->icon),
                          _table->Ratio(_table->Asked()) * asked);
}

void TradingMenu::Refresh() {
    ShowSide(*_traderCards, true);
    ShowSide(*_playerCards, false);
    const std::string speech = Speech();
    // The line is set only when it differs from the last one the table called for. So a lesson's
    // words survive a redraw that changes nothing on the table.
    if (!_isTrading && speech != _lastSpeech) _speech->SetText(_lastSpeech = speech);
    const auto& all = TradeTable::kResources;
    // The notice is for a player who has asked for something, has laid down nothing and has no
    // card that could be offered.
    const bool lacksAll = _table->Asked() && !_table->Total() &&
                          std::ranges::none_of(all, [this](auto r) { return _table->CanPlayerOffer(r); });
    _notice->Show(lacksAll);
    const bool canCommit = _table->CanCommit() && !_isTrading;
    _tradeButton->SetInteractable(canCommit);
    _tradeButton->SetText(canCommit
                              ? _texts->Format("Trade {0} for {1}", _table->Total(), _table->AskedCount())
                              : _texts->Text("Trade"));
    _clearButton->SetInteractable(_table->Asked() && !_isTrading);
}

void TradingMenu::ShowSide(Row& side, bool isTrader) {
    side.Show<ResourceTradingCard>(TradeTable::kResources.size(), [&](ResourceTradingCard& card, size_t i) {
        const auto resource = TradeTable::kResources[i];
        card.Host().SetName(GoodOf(resource)->icon);
        const int ratio = _table->Ratio(resource);
        const char* icon = GoodOf(resource)->icon;
        // The trader's cards show the price, such as "4 : 1", and the player's show what is left
        // in hand: 9 held with 4 on the table reads 5.
        if (isTrader)
            card.Show(icon, _table->TraderOffer(resource), ratio > 0 ? std::to_string(ratio) + " : 1" : "-",
                      !_isTrading && _table->CanTraderOffer(resource));
        else
            card.Show(icon, _table->PlayerOffer(resource),
                      std::to_string(Held(resource) - _table->PlayerOffer(resource)),
                      !_isTrading && _table->CanPlayerOffer(resource));
        // Refresh comes by here again and again, so handlers are added only to a card that has
        // none; otherwise one tap would count several times. They keep the resource they were made
        // with, so a card must stay at the same index of kResources.
        if (!card.addButton->Clicked.Empty()) return;
        const auto change = [this, resource, isTrader](int by) {
            if (_isTrading) return;
            isTrader ? _table->AskFor(resource, by) : _table->Offer(resource, by);
            _sound->PlaySfx("ts_card_deal");
            Refresh();
        };
        card.addButton->Clicked.Add(*this, [change] { change(1); });
        card.removeButton->Clicked.Add(*this, [change] { change(-1); });
    });
}

Task<> TradingMenu::Commit() {
    // The offer is copied out of the table in pieces before anything waits, so clearing the table
    // later does not touch it.
    Resource::CurrencyProto offer;
    for (const auto resource : TradeTable::kResources)
        AddAmount(offer, resource, _table->PlayerOffer(resource) * kPiecesPerCard);
    // Set before Refresh, which then locks the cards and buttons and leaves the speech to this
    // method.
    _isTrading = true;
    Refresh();
    _speech->SetText(_texts->Text("Thinking about it") + " ...");
    const auto asked = _table->Asked();
    auto trade = IsPerson() ? _trades->WithPerson(_settings.Uid, _settings.TradeIds[asked],
                                                  _table->AskedCount(), offer)
                            : _trades->WithBank(_settings.Uid, asked, offer);
    const auto outcome = co_await trade;
    const bool isDone = outcome.type == TradeResponseType::Success;
    if (isDone && _settings.TraderType == TradeSettings::IntroTutorial) co_return GoBack();
    // Must come before Clear, because it reads from the table which cards lie there.
    if (isDone) SendCards();
    _table->Clear();
    Refresh();
    // Written after Refresh and kept for 1 or 2 seconds, while _isTrading still holds off taps and
    // redraws.
    _speech->SetTextKey(isDone ? "Deal!" : outcome.answer);
    co_await Seconds(outcome.type == TradeResponseType::CloseShop || isDone ? 2 : 1);
    _isTrading = false;
    if (outcome.type == TradeResponseType::CloseShop) co_return GoBack();
    _table->Clear();
    // With _isTrading off, this unlocks the cards and puts the opening question in place of the
    // trader's answer.
    Refresh();
}

void TradingMenu::SendCards() {
    const auto& kinds = TradeTable::kResources;
    const float way =
        _traderCards->Transform().WorldArea().Center().y - _playerCards->Transform().WorldArea().Center().y;
    // The distance is measured in world units but cards move in local ones, so it is divided by
    // the scale: 200 apart at scale 0.5 gives 400. The lower bound avoids dividing by zero.
    const float units = way / std::max(Host().WorldScale().y, 1e-6f);
    const auto traders = _traderCards->Host().GetAllInChildren<ResourceTradingCard>(),
               own = _playerCards->Host().GetAllInChildren<ResourceTradingCard>();
    // Cards are matched to resources by index, so the children must come in the order in which
    // ShowSide filled the row.
    for (size_t i = 0; i < kinds.size(); ++i) {
        if (_table->TraderOffer(kinds[i])) traders[i]->Send(-units);
        if (_table->PlayerOffer(kinds[i])) own[i]->Send(units);
    }
}

// The guide explains the table.
Task<> TradingMenu::Teach(std::string step) {
    const bool isBank = _settings.TraderType == TradeSettings::Bank;
    if (isBank) Tutorial::At(TutorialState::Phase4fStart);
    // These guards last until the coroutine ends, so the back button is gone and the speaker stays
    // in front for the whole lesson.
    const Without exit(*_backButton);
    const InFront trader(*_trader), words(*_speech);
    const std::pair<const char*, Node*> lines[] = {
        {"Welcome to the trading table! Here you swap what you have for what you need.", nullptr},
        {"On this side lies what you <tag>give<off>.", &_playerCards->Host()},
        {"On that side lies what you <tag>get<off>.", &_traderCards->Host()},
        {"When both sides fit, the deal can be made.", &_tradeButton->Host()},
    };
    for (const auto& [line, target] : lines) {
        // Lives for one round of the loop, so each highlight goes out after the tap and before the
        // next line.
        std::optional<TutorialHighlight> light;
        if (target) light.emplace(_modules->Highlight(*target));
        _speech->SetText(_texts->Text(line));
        co_await _modules->Tap();
    }
    _speech->SetText(_texts->Text("Now it's your turn!"));
    if (isBank) Tutorial::At(TutorialState::Phase4fEnd);
    // Reached only after every line has been tapped through; a lesson broken off earlier does not
    // count as completed.
    _chain->CompleteTutorialStep(step);
}

// --- Who opens it

template <class Rates>
static std::map<TradeTable::Resource, int> RatiosOf(const Rates& rates) {
    return {{Resource::GRAIN, rates.grain()},
            {Resource::LUMBER, rates.lumber()},
            {Resource::WOOL, rates.wool()},
            {Resource::BRICK, rates.brick()},
            {Resource::ORE, rates.ore()}};
}

// The bank is heard only inside a town that has one: others ask for that.
void TradeOpener::OnCreate() {
    On<WendraTradeSignal>(&TradeOpener::OpenWendra);
    On<SettlementOpened>([this](const SettlementOpened& settlement) {
        if (settlement.Personal || settlement.Solo) return;
        // Owns the bank handler, so that resetting it when the settlement closes ends the
        // listening. Personal and solo settlements return before this and never get one.
        _atBank = std::make_unique<Owner>();
        Scope().SignalsFor<BankTradeSignal>().Handlers<BankTradeSignal>().Add(*_atBank,
                                                                              [this] { OpenBank(); });
    });
    On<SettlementClosed>([this] { _atBank.reset(); });
}

void TradeOpener::OpenWendra() {
    // The empty id means no settlement, which TradeDeals takes as a trade with the guide.
    Fire(kWendraTradeMenu.With(
        {"Wendra", TradeSettings::Inventory, RatiosOf(_gameMaster->WorldExchangeRates()), ""}));
}

void TradeOpener::OpenBank() {
    const auto* town = Scope().Find<SettlementModel>();
    // The request is dropped unless an open town is there to supply the rates, and also during the
    // intro tutorial.
    if (!town || !town->IsOpen() || town->IsIntroTutorial()) return;
    Fire(kTradeMenu.With(
        {"Settlement bank", TradeSettings::Bank, RatiosOf(town->ExchangeRates()), town->PoiId()}));
}

}  // namespace Orvex
