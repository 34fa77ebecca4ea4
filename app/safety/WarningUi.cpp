/*
 * Shows notices over the game, with icon, title and text taken from one table by type.
 * Factory::Create picks the class for a type, OnCreate fills in the widgets, and OnEnable and
 * OnDisable open and leave the shared warning screen. A press on OK runs through OnOk, which
 * reports to the server if the type has a value there, to Accept, which calls the handlers and
 * destroys the notice.
 */
#include "app/safety/WarningUi.h"

#include "app/safety/WarningUiCheatAck.h"
#include "app/safety/WarningUiPacewell.h"
#include "app/safety/WarningUiSpeedWarning.h"
#include "app/screens/Screen.h"
#include "app/support/HelpDeskManager.h"
#include "engine/ui/Canvas.h"
#include "protocol/world/Safety.pb.h"
#include "services/SafetyApi.h"

namespace Orvex {

static const ShownBy<> kRow{kWarningView, {.behind = Behind::Screen, .hud = HudState::WorldView}};

namespace {
struct Notice {
    WarningType type;
    const char *icon, *title, *text;
    // Unset means that accepting the notice isn't reported to the server.
    Safety::WarningType serverType = Safety::UNSET_WARNING_TYPE;
};
// Every WarningType needs a row, because NoticeOf dereferences what the search finds. The order of
// the rows doesn't matter. [STRIKE] is filled in by WarningUiCheatAck.
const Notice kNotices[] = {
    {WarningType::LoadingScreen, "eye", "Look around you", "Keep an eye on where you walk while you play."},
    {WarningType::GameLaunch, "eye", "Look around you",
     "Keep an eye on where you walk, and play only where it is safe."},
    {WarningType::GameLaunchDanger, "warning", "Stay safe", "Never play in dangerous places.",
     Safety::DANGER},
    {WarningType::GameLaunchTresspass, "lock", "Respect what is private",
     "Do not enter private land or closed places while you play.", Safety::TRESPASS},
    {WarningType::GameLaunchDriving, "car", "Not at the wheel", "Never play while you drive.",
     Safety::DRIVING},
    {WarningType::TooFast, "car", "You are travelling fast", "Are you driving? Never play at the wheel.",
     Safety::SPEED},
    {WarningType::CheatNotice, "warning", "Play fair",
     "We have noticed something that is against the rules."},
    {WarningType::CheatAcknowledgement, "warning", "Play fair",
     "We have noticed something that is against the rules. [STRIKE] After the third one the account is "
     "closed."},
    {WarningType::AccessSuspended, "lock", "Your account is suspended",
     "You can play again later. The help pages tell why this happens."},
    {WarningType::AccessAcknowledgement, "check", "Welcome back", "Please keep to the rules from now on."},
    {WarningType::AccessDenied, "lock", "Your account is closed",
     "It was used against the rules. The help pages tell more."},
    {WarningType::AugmentedReality, "camera", "Look up now and then",
     "Mind what is around you while you look at the screen.", Safety::AR_SAFETY},
    {WarningType::FriendInvite, "people", "Only people you know", "Invite nobody whom you don't know."},
    {WarningType::Weather, "cloud", "Bad weather", "Play outside when it is safe there again."},
    {WarningType::FacebookFriends, "people", "Friends from elsewhere",
     "Friends who also play will find you by your name there.", Safety::FACEBOOK},
    {WarningType::DailyGoldLimit, "coin", "Enough gold for today", "Tomorrow you can earn more."},
    {WarningType::Pacewell, "steps", "Let your steps count",
     "Connect your step counter, and what you walk counts while the game is closed, too."},
    {WarningType::PacewellPermissions, "steps", "Later is fine",
     "To connect your step counter another time, allow it in the settings of your phone."},
    {WarningType::PacewellConfirmed, "steps", "Your steps count", "Have a good walk!"},
    {WarningType::InternetConnection, "offline", "No connection", "The game goes on as soon as it is back."},
    {WarningType::LocationServices, "location", "Where are you?",
     "Allow the game to use your location, so that it can show the map around you."},
    {WarningType::GpsSpoof, "location", "This place is made up",
     "Your phone reports a simulated location. Switch that off to go on."}};

const Notice& NoticeOf(WarningType type) { return *std::ranges::find(kNotices, type, &Notice::type); }
}  // namespace

void WarningUi::OnJoin() { Host().GetOrAdd<Canvas>().SetOrder(100); }

void WarningUi::OnCreate() {
    const Notice& notice = NoticeOf(Type);
    _warningIcon->SetIcon(notice.icon);
    _warningTitle->SetTextKey(notice.title);
    _warningText->SetTextKey(notice.text);
    _okButton->Clicked.Add(*this, &WarningUi::OnOk);
    _learnMoreButton->Clicked.Add(*this, &WarningUi::LearnMorePressed);
    // Only a suspended or closed account offers the help pages.
    _learnMoreButton->Show(Type == WarningType::AccessSuspended || Type == WarningType::AccessDenied);
}

void WarningUi::LearnMorePressed() {
    // The help desk is an optional service, so the button does nothing where there is none.
    if (!_helpDesk) return;
    _helpDesk->SetInAppEntryPoint({HelpDeskManager::EntryPoint::LOGGED_OUT_BAN});
    _helpDesk->LoadURL(HelpDeskManager::URL::BANNED_FAQ, true);
}

void WarningUi::OnEnable() {
    // The connection notice doesn't open the warning screen, so OnDisable doesn't go back from it
    // either; the two conditions have to agree.
    if (Type != WarningType::InternetConnection) Fire(OpenScreenSignal{kWarningView});
    // A scale of 0 halts scaled time while this notice is enabled; OnDisable sets it to 1.
    if (Type == WarningType::GpsSpoof) Loop().clock.scale = 0;
}

void WarningUi::OnDisable() {
    // One notice may follow another: only the first leads back. What was opened meanwhile stays.
    if (Type != WarningType::InternetConnection) _screenHistory->GoBackFrom(kWarningView);
    if (Type == WarningType::GpsSpoof) Loop().clock.scale = 1;
}

Safety::WarningType WarningUi::GetServerWarningType() const {
    // Without the service the answer is unset even for a type such as TooFast, so OnOk doesn't
    // reach for a null service.
    return _safetyApi ? NoticeOf(Type).serverType : Safety::UNSET_WARNING_TYPE;
}

void WarningUi::OnOk() {
    // Disabled first, so a second press can't report or accept twice.
    _okButton->SetInteractable(false);
    const auto type = GetServerWarningType();
    if (type != Safety::UNSET_WARNING_TYPE) _safetyApi->ReportDismissedSafetyWarning(type);
    Accept();
}

void WarningUi::Accept() {
    // Handlers run before the notice is destroyed, so they can still read it.
    OkSelected.Run();
    Host().Destroy();
}

// Four types have classes of their own, which get no type argument here and so must set Type
// themselves; the others share the plain class. The caller can add to OkSelected through the
// reference, which lasts until the notice is destroyed.
WarningUi& WarningUi::Factory::Create(WarningType type) {
    switch (type) {
        case WarningType::TooFast:
            return _scene->Create<WarningUiSpeedWarning>();
        case WarningType::CheatAcknowledgement:
            return _scene->Create<WarningUiCheatAck>();
        case WarningType::Pacewell:
            return _scene->Create<WarningUiPacewell>();
        case WarningType::PacewellPermissions:
            return _scene->Create<WarningUiPacewellPermissions>();
        default:
            return _scene->Create<WarningUi>(type);
    }
}

WarningUi* WarningUi::Factory::Find(WarningType type) const {
    // A notice that was accepted a moment ago may still be among the children, so those being
    // destroyed are passed over. Otherwise a caller could get one that is about to go.
    for (Node* node : _scene->Children())
        if (auto* warning = node->Get<WarningUi>(); warning && warning->Type == type && !node->Destroying())
            return warning;
    return nullptr;
}

}  // namespace Orvex
