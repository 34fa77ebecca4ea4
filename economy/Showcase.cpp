/*
 * Runs a screen with a carousel of things, of which the middle one can be acted on; what the
 * things are and do comes from an exhibition chosen by the screen's id. Load and Refresh gather
 * the ids, Show fills the carousel, and Tell writes everything around it from the exhibit in the
 * middle. Act and ActAside pass their deal to Await, which sets _acting. While that is set,
 * Refresh does nothing and the buttons are off, so the thing in question stays in place until the
 * answer is there.
 */
#include "economy/Showcase.h"

#include "app/screens/UiGenericConfirmation.h"
#include "economy/Goods.h"
#include "economy/cards/CardInFront.h"
#include "services/inventory/ClientFeatureFlags.h"
#include "services/inventory/Deals.h"
#include "services/inventory/IInventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"

namespace Orvex {

std::map<std::string, Showcase::Make>& Showcase::Exhibitions() {
    // Made at the first call, so static objects elsewhere can add to it before main, in whatever
    // order they are built.
    static std::map<std::string, Make> exhibitions;
    return exhibitions;
}

void Showcase::OnCreate() {
    // Has to be there before Load, Tell and OnBackKey fetch it.
    Host().Add<CardInFront>();
    // An id without an exhibition throws here.
    _exhibition = &Exhibitions().at(Id())(Host());
    _screenTitle->SetTextKey(_exhibition->Title());
    _carousel->Centered.Add(*this, [this] {
        // Zero stands for "not chosen yet": Tell turns it into the most that is possible. An
        // answer about the former thing goes too.
        _amount = 0;
        _answer.clear();
        Tell();
    });
    OnTap(_backButton, &Showcase::OnBackKey);
    OnTap(_actionButton, &Showcase::Act);
    KeepFromSecondTap(*_actionButton);
    OnTap(_sideButton, &Showcase::ActAside);
    OnTap(_getButton, &Showcase::GetResources);
    // Tell switches this button off at 1, so the amount doesn't reach 0, which would jump to the
    // most.
    _lessButton->Clicked.Add(*this, [this] { --_amount, Tell(); });
    _moreButton->Clicked.Add(*this, [this] { ++_amount, Tell(); });
}

// It is as it was.
void Showcase::OnReturn() {
    // A screen that never got to show anything loads again.
    if (_ids.empty()) ScreenFor::OnReturn();
}

void Showcase::OnEnable() {
    On<InventoryApiUpdatedSignal>(&Showcase::Refresh);
    // What is timed changes without any signal from the inventory, so it is read again every
    // second.
    DelayedCall(*this, 1, [this] {
        if (_exhibit.isTimed) Refresh();
    }).SetLoops(-1);
    Refresh();
}

void Showcase::OnBackKey() {
    if (_acting) return;
    if (CardView* card = Middle())
        Host().Get<CardInFront>()->Shrink(*card, _fadeSeconds, _exhibition->Sounds().out);
    GoBack();
}

CardView* Showcase::Middle() const {
    const Node* view = _carousel->View(_carousel->Current());
    // There may be no view yet, so callers check for null unless Show has just filled the
    // carousel.
    return view ? view->Get<CardView>() : nullptr;
}

Task<> Showcase::Load(Showing at) {
    auto& inFront = *Host().Get<CardInFront>();
    inFront.RememberEntry();
    _things->SetActive(false);
    _face->ShowLoading();
    const bool isReady = co_await _exhibition->Prepare(at);
    if (!isReady) {
        // The request is copied into the handler, as this coroutine is over by the time of another
        // try.
        _face->ShowFailed([this, at] { Load(at); });
        co_return;
    }
    auto ids = _exhibition->Gather(at.CardId);
    if (ids.empty()) {
        _face->ShowEmpty("cards", "Nothing here yet", "Cards come with quests, games and from the shop.");
        co_return;
    }
    const size_t place = _exhibition->PlaceOf(ids, at.CardId);
    // A card that isn't among them, or none asked for, leads to the first.
    const size_t current = place < ids.size() ? place : 0;
    Show(std::move(ids), current);
    inFront.Grow(*Middle(), _exhibition->Sounds().in);
    _exhibition->Introduce();
}

// Keeps to the one in the middle, wherever it stands now.
void Showcase::Refresh() {
    // During a deal the list stays as it is; Await refreshes once that is over.
    if (_acting || _ids.empty()) return;
    const size_t before = size_t(_carousel->Current());
    auto ids = _exhibition->Gather(_ids[before]);
    if (ids.empty()) return Close();  // perhaps hidden behind another
    const size_t place = _exhibition->PlaceOf(ids, _ids[before]);
    // If the thing in the middle is gone, the exhibition picks a neighbour by the place where it
    // stood.
    const size_t current = place < ids.size() ? place : _exhibition->Next(ids, before);
    Show(std::move(ids), current);
}

void Showcase::Show(std::vector<std::string> ids, size_t current) {
    _face->Hide();
    _things->SetActive(true);
    // Compared before _ids is replaced. If nothing moved, the views are just filled again, so the
    // refresh every second doesn't rebuild the carousel.
    const bool isSame = ids == _ids && int(current) == _carousel->Current();
    _ids = std::move(ids);
    const auto fill = [this](CardView& view, int i) {
        view.SetLarge();
        _exhibition->Fill(view, _ids[size_t(i)]);
        // A view is filled many times, but a second handler would make one tap count twice.
        if (view.frame->Clicked.Empty()) view.frame->Clicked.Add(*this, [this, i] { Look(i); });
    };
    if (isSame)
        for (int i = 0; i < _carousel->Count(); ++i) fill(*_carousel->View(i)->Get<CardView>(), i);
    else
        _carousel->Show<CardView>(int(_ids.size()), fill, int(current));
    Tell();
}

void Showcase::Look(int i) {
    // A tap on one at the side brings it to the middle; a tap on the middle one opens its details.
    if (i != _carousel->Current()) return _carousel->GlideTo(i);
    const std::string card = _exhibition->CardOf(Current());
    if (!card.empty() && !_acting) Open(kCardDetails, card);
}

void Showcase::Tell() {
    if (CardView* card = Middle()) Host().Get<CardInFront>()->Turn(*card, _exhibition->CardOf(Current()));
    _exhibit = _exhibition->Tell(Current());
    const Exhibit& exhibit = _exhibit;
    // With at most 5, an amount of 0 becomes 5, 7 becomes 5, and 3 stays.
    _amount = _amount ? std::min(_amount, exhibit.most) : exhibit.most;
    _title->SetText(exhibit.title);
    _text->SetText(exhibit.text);
    _text->Show(!exhibit.text.empty());
    _facts->Show<Label>(exhibit.facts.size(), [&](Label& chip, size_t i) {
        chip.SetStyle("chip");
        chip.SetIcon(exhibit.facts[i].icon);
        chip.SetText(exhibit.facts[i].text);
    });
    _contents->Show(!exhibit.contents.empty());
    _contents->SetColumns(exhibit.contents.size() > 3 ? 2 : 1);
    _contents->Show<FactRow>(exhibit.contents.size(), [&](FactRow& row, size_t i) {
        row.icon->SetIcon(exhibit.contents[i].icon);
        row.text->SetText(exhibit.contents[i].text);
    });
    const Good* missing = FindMissing(exhibit.price, _inventory->Balances(), _amount);
    TellPrice(missing);

    _actionButton->Host().Parent()->SetActive(!exhibit.action.empty() || !exhibit.side.empty());
    _actionButton->Show(!exhibit.action.empty());
    _actionButton->SetText(_texts->Format(exhibit.action, _amount));
    const bool isFree = !_acting && !_deals->Running();
    // A notice forbids the action unless it is just information. The price must be covered for the
    // whole chosen amount, and no deal may be running, even one begun on another screen.
    _actionButton->SetInteractable((exhibit.notice.empty() || exhibit.isOnlyTold) && !missing && isFree);
    _sideButton->Show(!exhibit.side.empty());
    _sideButton->SetText(exhibit.side);
    _sideButton->SetInteractable(isFree);
    _lessButton->Show(exhibit.most > 1);
    _moreButton->Show(exhibit.most > 1);
    _lessButton->SetInteractable(_amount > 1 && !_acting);
    _moreButton->SetInteractable(_amount < exhibit.most && !_acting);
    _backButton->SetInteractable(!_acting);
    // Tell may run many times during one deal, but one waiting task is enough to free the buttons
    // afterwards.
    if (_deals->Running() && !_waiting.Running()) _waiting = TellAfterDeal();
}

Task<> Showcase::TellAfterDeal() {
    co_await Until([this] { return !_deals->Running(); });
    if (!_acting) Tell();
}

void Showcase::TellPrice(const Good* missing) {
    const auto& owned = _inventory->Balances();
    _gold->SetText(NumberText(owned.gold()));
    _research->SetText(NumberText(owned.research()));
    ShowPrice(*_price, _exhibit.price, owned, _amount);
    // Measured against empty pockets, any price with a part lacks something; a free one lacks
    // nothing and is hidden.
    _price->Show(FindMissing(_exhibit.price, {}));

    // The answer to the last try goes before the exhibit's own notice, and that before the lack of
    // a good.
    std::string notice = !_answer.empty() ? _answer : _exhibit.notice;
    if (notice.empty() && missing) notice = _texts->Text(missing->lack);
    _notice->SetText(notice);
    _notice->Show(!notice.empty());
    _getButton->Show(missing && IsInPieces(missing->type) && _exhibit.notice.empty() &&
                     _inventoryManager->IsClientFeatureAvailable(ClientFeatureFlags::WENDRA_TRADE));
}

void Showcase::GetResources() { Open(kGetResources, _exhibit.price); }

// What is done is decided by the tap: neither the thing nor the amount can change while the server works.
Task<> Showcase::Act() {
    // Copied before the question is asked, because the carousel can still move while the player
    // makes up his mind.
    const std::string id = Current();
    const int amount = _amount;
    if (!_exhibit.warning.empty()) {
        const bool isSure = co_await Confirm(*this, _title->Text(), _exhibit.warning, _actionButton->Text());
        if (!isSure) co_return;
    }
    const bool isDone = co_await Await(id, _exhibition->Act(id, amount));
    _answer = isDone ? _exhibition->Farewell() : _answer;
    // Without a farewell the screen stays open, for another go or to show the refusal.
    if (!isDone || _answer.empty()) co_return;
    // Set once more, so that no update or tap replaces the farewell during its two seconds.
    _acting = true;
    Tell();
    co_await Seconds(2);
    _acting = false;  // it may be open once more, below the shop
    _answer.clear();
    Close();
}
Task<> Showcase::ActAside() {
    const std::string id = Current();
    if (!co_await Confirm(*this, _title->Text(), _exhibit.sideWarning, _sideButton->Text())) co_return;
    co_await Await(id, _exhibition->ActAside(id));
}
Task<bool> Showcase::Await(std::string id, Task<BasePlatformApiResponse> deal) {
    _acting = true;
    _answer.clear();
    _carousel->SetLocked(true);
    // Comes after _acting is set, as that is what makes it switch the buttons off.
    Tell();
    const BasePlatformApiResponse reply = co_await deal;
    if (reply.Success()) {
        // Still locked here, so the explanation belongs to the thing that is in the middle.
        co_await _exhibition->Explain(std::move(id));
    }
    // Must be cleared before Refresh, which would otherwise return at once and leave the buttons
    // off.
    _acting = false;
    _carousel->SetLocked(false);
    _amount = 0;
    // Set before Refresh, so that its Tell already shows the refusal.
    if (!reply.Success()) _answer = _exhibition->Refusal(reply);
    Refresh();
    co_return reply.Success();
}

}  // namespace Orvex
