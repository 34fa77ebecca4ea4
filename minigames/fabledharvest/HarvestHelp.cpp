/*
 * Fills a help dialog with pages, lets arrows and marks glide between them, and ends when the
 * close button is chosen. The buttons only move the carousel; its Centered event then calls Show,
 * so the lit mark follows the page that has arrived and not the button that was pressed.
 */
#include "minigames/fabledharvest/HarvestHelp.h"

#include "economy/cards/DevCardCollection.h"
#include "protocol/minigames/FabledHarvest.pb.h"
#include "world/hud/HearthlightController.h"

namespace Orvex {

void HarvestHelpPage::Show(const Card::CardProto* card, const char* picture, const char* text) {
    // A null card hides the card view and lets the picture take its place.
    _card->Host().SetActive(card);
    if (card) _card->Show(*card);
    _picture->Show(!card);
    _picture->SetIcon(picture);
    _text->SetTextKey(text);
}

Task<> HarvestHelp::Run(const FabledHarvest::FabledHarvestEventProto& event) {
    static constexpr std::pair<const char*, const char*> kPages[] = {
        {"treasure", "Fill the barn together, and everybody wins this building."},
        {"dice", "Flick dice onto the island, as many as you can. Every tile that they touch counts."},
        {"fairground", "All players throw at the same time. The dice that fly in are theirs."},
        {"totemPole", "Too far away? Your totem joins a room in your place, for a few tokens."},
        {"dan", "Look for others to play with in Hearthlight."}};
    _time->Follow(event);
    const auto* card = _cards->FabledHarvestCard(event.difficulty());
    // The page on Hearthlight must stay last in kPages: where that is unavailable, the count drops
    // from 5 to 4 and leaves out just the last entry.
    const int count = int(std::size(kPages)) - !_hearthlight->IsAvailable();
    _pages->Show<HarvestHelpPage>(count, [&](HarvestHelpPage& page, int i) {
        page.Show(i ? nullptr : card, kPages[i].first, kPages[i].second);
    });
    _pages->Centered.Add(*this, [this](int page) { Show(page); });
    _leftButton->Clicked.Add(*this, [this] { _pages->GlideTo(_pages->Current() - 1); });
    _rightButton->Clicked.Add(*this, [this] { _pages->GlideTo(_pages->Current() + 1); });
    _marks->Show<HarvestHelpMark>(size_t(count), [this](HarvestHelpMark& mark, size_t i) {
        mark.button->Clicked.Add(*this, [this, i] { _pages->GlideTo(int(i)); });
    });
    // Lights the first mark and disables the left button before any page has been reached by
    // gliding.
    Show(0);
    co_await Choice(*_closeButton);
}

void HarvestHelp::Show(int page) {
    _marks->Show<HarvestHelpMark>(size_t(_pages->Count()), [&](HarvestHelpMark& mark, size_t i) {
        mark.dot->SetStyle(int(i) == page ? "dot dotLit" : "dot");
    });
    _leftButton->SetInteractable(page > 0);
    _rightButton->SetInteractable(page < _pages->Count() - 1);
}

}  // namespace Orvex
