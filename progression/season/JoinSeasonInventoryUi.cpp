#include "app/localization/LocalizationManager.h"
#include "app/screens/UiGenericConfirmation.h"
#include "progression/almanac/AlmanacDisplayUi.h"
#include "progression/season/BetweenSeasonsUi.h"
#include "protocol/player/Card.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "services/season/SeasonUtility.h"

namespace Orvex {

// The cards with which the player begins the next season.
class JoinSeasonInventoryUi : public Screen {
    void OnCreate() override;
    void OnOpen() override {
        _cards->ShowTransferable();
        ShowCount();
    }

    void Choose(const std::string& card);
    void ShowCount();
    Task<> Join();

    Slot<Button> _backButton{this, "backButton"}, _joinButton{this, "joinButton"};
    Slot<Label> _selectionCount{this, "selectionCount"}, _notice{this, "notice"};
    Slot<AlmanacDisplayUi> _cards{this, "cards"};
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<PlatformAPI::LocalizationManager> _texts;
    Inject<SeasonUtility> _season;
};
static const ShownBy<JoinSeasonInventoryUi> kRow{kJoinSeasonInventory, {.isBusy = true}};

void JoinSeasonInventoryUi::OnCreate() {
    OnTap(_backButton, &JoinSeasonInventoryUi::GoBack);
    OnTap(_joinButton, &JoinSeasonInventoryUi::Join);
    _notice->Hide();
    _cards->Selected.Add(*this, [this](const Card::CardProto& card) { Choose(card.id()); });
}

void JoinSeasonInventoryUi::Choose(const std::string& card) {
    const bool isPicked = _cards->Picked().contains(card);
    if (!isPicked && int(_cards->Picked().size()) >= _gameMaster->MaxCardTransfers()) return;
    _cards->Pick(card, !isPicked);
    ShowCount();
}
void JoinSeasonInventoryUi::ShowCount() {
    _selectionCount->SetText(Format("{0} / {1}", _cards->Picked().size(), _gameMaster->MaxCardTransfers()));
}

Task<> JoinSeasonInventoryUi::Join() {
    const size_t most = std::min(_cards->Count(), size_t(_gameMaster->MaxCardTransfers()));
    const std::vector<std::string> chosen(_cards->Picked().begin(), _cards->Picked().end());
    if (chosen.size() < most) {
        const size_t more = most - chosen.size();
        const std::string left = more == 1 ? _texts->Text("You can take one more card along.")
                                           : _texts->Format("You can take {0} more cards along.", more);
        const std::string headline = more == 1 ? _texts->Text("One Season Starter choice remains!")
                                               : _texts->Format("{0} Season Starter choices remain!", more);
        const bool isSure = co_await Confirm(*this, headline, left, "Join");
        if (!isSure) co_return;
    }
    _notice->Hide();
    _backButton->SetInteractable(false);
    const bool isJoined = co_await _season->Join(chosen);
    _backButton->SetInteractable(true);
    _notice->Show(!isJoined);
    if (isJoined) GoBack();
}

}  // namespace Orvex
