/*
 * Shows the mayor, two council seats and the time left in the week, renewed at each update. The
 * info page lies within the same screen, and the back key closes it before it closes the board.
 */
#include "settlement/council/CouncilBoard.h"

#include "runtime/Epoch.h"
#include "settlement/Week.h"

namespace Orvex {

static std::string TimeLeft() { return Week::TermText(Week::TimeToEnd(Utils::Epoch::CurrentDateTime())); }

void CouncilInfoPage::OnCreate() {
    _hideInfoButton->Clicked.Add(*this, [this] { Host().SetActive(false); });
    Host().SetActive(false);
}
void CouncilInfoPage::OnUpdate() { _countdown->SetText(TimeLeft()); }

void CouncilBoard::OnCreate() {
    OnTap(_closeButton, &CouncilBoard::GoBack);
    OnTap(_showInfoButton, [this] { _infoGroup->Host().SetActive(true); });
    // An empty list hides all three seats until a derived board passes in its players.
    ShowCouncil({});
}

void CouncilBoard::OnBackKey() {
    if (_infoGroup->Host().Active())
        _infoGroup->Host().SetActive(false);
    else
        GoBack();
}

void CouncilBoard::OnUpdate() { _countdown->SetText(TimeLeft()); }

void CouncilBoard::ShowCouncil(std::span<const Core::ClientPlayerProto* const> players) {
    CouncilAvatarUI::ShowCouncil(players, {&*_mayor, &*_council1, &*_council2});
}

}  // namespace Orvex
