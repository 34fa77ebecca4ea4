/*
 * Fills pages with cells, marks them and passes taps on as an index; the controller also tells
 * listeners of tab changes and scrolling. Fill has to come before Mark, which goes by its count,
 * and Mark before RandomItem, which reads the premium marks.
 */
#include "avatar/creation/CharacterCreationTabController.h"

#include "runtime/math/Random.h"

namespace Orvex {

void CharacterCreationTabUI::Fill(int count, const std::function<void(Picture&, int)>& draw) {
    _count = count;
    _cells->Show<CharacterCreationContent>(size_t(count), [&](CharacterCreationContent& cell, size_t index) {
        draw(*cell.picture, int(index));
        // Fill may meet the same cell again, and a second handler would run Chosen twice for one
        // tap.
        if (cell.itemButton->Clicked.Empty())
            cell.itemButton->Clicked.Add(*this, [this, index] { Chosen.Run(int(index)); });
    });
}

void CharacterCreationTabUI::Mark(int selected, const std::function<bool(int)>& isPremium) {
    _cells->Show<CharacterCreationContent>(size_t(_count), [&](CharacterCreationContent& cell, size_t index) {
        cell.SetSelected(int(index) == selected);
        cell.SetPremium(isPremium(int(index)));
    });
}

void CharacterCreationTabUI::RandomItem() {
    std::vector<CharacterCreationContent*> owned;
    for (Node* child : _cells->Host().Children())
        if (auto* cell = child->Get<CharacterCreationContent>(); cell && child->Active() && !cell->Premium())
            owned.push_back(cell);
    // Runs the button's own handlers, so a random pick goes the same way as a tap. With nothing
    // owned, nothing happens.
    if (!owned.empty()) PickRandom(owned)->itemButton->Clicked.Run();
}

void CharacterCreationTabController::ToggleTab(int index) {
    // The base switches first, so that listeners run after the change.
    TabController::ToggleTab(index);
    TabChange.Run();
}

void CharacterCreationTabController::OnScrollDrag() {
    TabController::OnScrollDrag();
    Scrolled.Run();
}

}  // namespace Orvex
