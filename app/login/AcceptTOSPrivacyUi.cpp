/*
 * Leads a player through up to four pages of consent, one at a time, and gives back a single yes
 * or no. Ask runs AskForTerms and then AskForPrivacy, and a no ends the walk at once. Both show
 * their pages through Agrees, which waits until _answer is filled by one of the page's two buttons
 * or by the back key. The news toggles are read only after the last yes.
 */
#include "app/login/AcceptTOSPrivacyUi.h"

#include "app/login/InternetConnectivityCheck.h"
#include "app/screens/SecondTapGuard.h"
#include "engine/device/Device.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiInput.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/media/SoundManager.h"
#include "services/inventory/InventoryApi.h"
#include "services/player/PlayerApi.h"

namespace Orvex {

void AcceptTOSPrivacyUi::OnCreate() {
    _pages->SetAlpha(0);
    Ui::In(Scope()).input->BackPressed.Add(*this, [this] {
        // On the page for news the back key gives no answer. On the other pages it counts as the
        // no button, so on the decline page it confirms the refusal.
        const bool canRefuse = !_notifications->Host().Active();
        if (canRefuse && _connection->HasInternet()) _answer = false;  // else the warning lies in front
    });
    _termsOfServiceLinkButton->Clicked.Add(*this,
                                           [this] { _device->OpenUrl(_gameMaster->TermsOfServiceUrl()); });
    _privacyPolicyButton->Clicked.Add(*this, [this] { _device->OpenUrl(_gameMaster->PrivacyPolicyUrl()); });

    const bool isKnown = _playerApi->LastPlayerApiResponse->has_player();
    // A player who is not known yet starts with e-mails on. SetOnWithoutNotify keeps the handler
    // below from jumping for a switch that nobody has touched.
    _emailToggle->SetOnWithoutNotify(!isKnown || _playerApi->Player().send_marketing_emails());
    _pushNotificationToggle->SetOnWithoutNotify(isKnown ? _playerApi->Player().send_push_notifications()
                                                        : _playerApi->GetPushNotificationDefault());
    for (auto* toggle : {&_emailToggle, &_pushNotificationToggle})
        (*toggle)->Changed.Add(*this, [this](bool on) {
            if (on) Jump();
        });
}

Task<bool> AcceptTOSPrivacyUi::Ask(bool isNewUser, bool isTOSAccepted, bool isPrivacyAccepted,
                                   std::optional<NewsChoice>& news) {
    if (!isNewUser) {
        _termsText->SetTextKey("Our terms of service have changed. Please read them.");
        _privacyText->SetTextKey("Our privacy policy has changed. Please read it.");
    }
    bool agrees = isTOSAccepted;
    if (!isTOSAccepted) agrees = co_await AskForTerms();
    if (agrees && !isPrivacyAccepted) agrees = co_await AskForPrivacy(news);
    _pages->SetBlocksTouches(false);
    co_await Fade(*_pages, 0, 0.2f);
    co_return agrees;
}

// Who takes the refusal back has agreed.
Task<bool> AcceptTOSPrivacyUi::AskForTerms() {
    Jump();
    bool agrees = co_await Agrees(*_terms, *_termsYesButton, *_termsNoButton);
    if (!agrees) {
        _inventoryApi->AddPlayerCompletedTutorialStep("PREFLIGHT_TOS_DECLINE");
        // The buttons change places: this page asks about declining, so its no button is the yes
        // to the terms.
        agrees = co_await Agrees(*_decline, *_declineNoButton, *_declineYesButton);
    }
    if (agrees) _inventoryApi->AddPlayerCompletedTutorialStep("PREFLIGHT_TOS");
    co_return agrees;
}

Task<bool> AcceptTOSPrivacyUi::AskForPrivacy(std::optional<NewsChoice>& news) {
    if (news) {
        // A choice from an earlier try wins over what OnCreate has set.
        _emailToggle->SetOnWithoutNotify(news->email);
        _pushNotificationToggle->SetOnWithoutNotify(news->push);
    }
    Jump();
    bool agrees = co_await Agrees(*_privacy, *_acceptPrivacyButton, *_declinePrivacyButton);
    if (agrees)
        agrees = co_await Agrees(*_notifications, *_acceptNotificationsButton, *_declinePrivacyButton);
    if (!agrees) co_return false;
    _inventoryApi->AddPlayerCompletedTutorialStep("PREFLIGHT_PRIVACY");
    // Written only after a yes on both pages, so a refusal leaves the caller's earlier choice as
    // it was.
    news = {_emailToggle->IsOn(), _pushNotificationToggle->IsOn()};
    SaveNewsChoice(Scope(), *news);
    co_return true;
}

Task<bool> AcceptTOSPrivacyUi::Agrees(Element& page, Button& yes, Button& no) {
    for (Element* other : {_terms.Get(), _decline.Get(), _privacy.Get(), _notifications.Get()})
        other->Show(other == &page);
    _pages->SetBlocksTouches(true);
    Fade(*_pages, 1, 0.2f);
    for (const Button* button : {&yes, &no}) button->Host().GetOrAdd<SecondTapGuard>().Await();
    // Emptied before the wait, or a back key pressed between two pages would answer this one.
    _answer.reset();
    const HandlerId yesTap = yes.Clicked.Add(*this, [this] { _answer = true; });
    const HandlerId noTap = no.Clicked.Add(*this, [this] { _answer = false; });
    co_await Until([this] { return _answer.has_value(); });
    // AskForPrivacy passes the same no button twice, so handlers left in place would add up.
    yes.Clicked.Remove(yesTap);
    no.Clicked.Remove(noTap);
    co_return *_answer;
}

void AcceptTOSPrivacyUi::Jump() {
    _tolka->TolkaToggle(true);
    _sounds->PlaySfx("sfx_intro_tutorial_tolkA_baa");
}

}  // namespace Orvex
