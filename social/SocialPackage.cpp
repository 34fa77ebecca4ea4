/*
 * A screen of buttons, each of which runs one social feature by hand and reports how it ended.
 * kTrials pairs a name with a function that takes the screen and returns a task of a string.
 * OnCreate makes one button per entry, and a tap has Run await the function and write its result
 * behind the name. Services are looked up in the screen's scope when a trial runs, so opening the
 * screen needs none of them.
 */
#include "social/SocialPackage.h"

#include "engine/device/StoredSettings.h"
#include "engine/text/Culture.h"
#include "protocol/social/Social.pb.h"
#include "services/social/SocialApi.h"
#include "social/contacts/AddressBookManager.h"
#include "social/contacts/ContactSync.h"
#include "social/crossgame/AppInfoList.h"
#include "social/crossgame/LocaleService.h"
#include "social/onboarding/Onboarding.h"
#include "social/web/DirectNotificationManager.h"
#include "telemetry/marketing/ClientLibraries.h"

namespace Orvex {

static const ShownBy<SocialPackage> kRow{ScreenId<>("SocialPackage")};

// Friends find the player by the same code.
static Task<Referral> MyReferral(SocialPackage& asker) {
    const auto code = co_await asker.Scope().Get<SocialApi>().GetNewFriendCode(false);
    // Without an answer the code is left empty and the referral is made all the same, so a trial
    // goes on even when no code could be had.
    co_return Referral{code ? code->friend_code() : "",
                       asker.Scope().Get<AppInfoList>().ThisGame().WebInfoLink};
}

static Task<std::string> RegisterPhone(SocialPackage& asker, bool isOn) {
    // Find returns a pointer that may be null, unlike Get, so a device without either service ends
    // the trial with a sentence.
    auto* messages = asker.Scope().Find<DirectNotificationManager>();
    auto* phone = asker.Scope().Find<Corvane::Platform::Marketing::IPushMessaging>();
    if (!messages || !phone) co_return "this device can't do that";
    const std::string token = co_await phone->GetToken();
    if (isOn)
        messages->RegisterGcmPushNotificationToken(token);
    else
        messages->UnregisterGcmPushNotificationToken(token);
    // Nothing is returned by the calls above, so this says only that the request was made, not
    // that it succeeded.
    co_return "asked";
}

static std::string Told(bool isYes) { return isYes ? "yes" : "no"; }

// The lambdas capture nothing, which is what lets them convert to the plain function pointer in
// Trial. Whatever a trial needs it has to reach through asker.
static constexpr SocialPackage::Trial kTrials[] = {
    {"Contacts",
     [](SocialPackage& asker) -> Task<std::string> {
         const Referral referral = co_await MyReferral(asker);
         co_await asker.Scope().Get<AddressBookManager>().Run(asker, referral);
         co_return "ended";
     }},
    {"Contacts, asked already",
     [](SocialPackage& asker) -> Task<std::string> {
         const Referral referral = co_await MyReferral(asker);
         const OnboardingResult answers{true, true};
         co_await asker.Scope().Get<AddressBookManager>().Run(asker, referral, answers);
         co_return "ended";
     }},
    {"Contacts in the background",
     [](SocialPackage& asker) -> Task<std::string> {
         co_await asker.Scope().Get<ContactSync>().TryPeriodicRefreshContacts();
         // Read back from the settings and not from the call, so it is whatever time is stored at
         // this moment.
         co_return "last compared at " +
             asker.Scope().Get<StoredSettings>().GetString(ContactSync::LastSyncTimestampKey, "no time");
     }},
    {"New players among contacts",
     [](SocialPackage& asker) -> Task<std::string> {
         const auto answer =
             co_await asker.Scope().Get<CrossGameSocialService>().HasContactsWithNewAccounts();
         co_return answer ? Told(*answer) : answer.Error();
     }},
    {"Features",
     [](SocialPackage& asker) -> Task<std::string> {
         const auto answer = co_await IntroduceFeatures(asker, false);
         co_return answer ? *answer ? "shown" : "nothing new" : answer.Error();
     }},
    {"Online status",
     [](SocialPackage& asker) -> Task<std::string> {
         const auto answer = co_await IntroduceOnlineStatus(asker);
         // Three layers to unwrap: an error, then an empty inner value when there was nothing new,
         // then the yes or no itself, hence the double star.
         co_return !answer ? answer.Error() : *answer ? Told(**answer) : "nothing new";
     }},
    {"Online status, only the question",
     [](SocialPackage& asker) -> Task<std::string> {
         const auto answer = co_await AskForOnlineStatus(asker);
         co_return answer ? Told(*answer) : answer.Error();
     }},
    {"Messages of the social app reach this phone",
     [](SocialPackage& asker) { return RegisterPhone(asker, true); }},
    {"Messages of the social app don't reach it",
     [](SocialPackage& asker) { return RegisterPhone(asker, false); }},
    {"Language and country",
     [](SocialPackage& asker) -> Task<std::string> {
         auto& locale = asker.Scope().Get<LocaleService>();
         // The game's own culture comes last, to compare it with what the locale service reports.
         co_return locale.Language() + ", " + locale.LanguageCountryCode() + ", " +
             std::string(locale.CurrentCultureInfo().name) + ", " + locale.Timezone() + "; the game has " +
             std::string(Culture::Current().name);
     }},
};

void SocialPackage::OnCreate() {
    OnTap(_backButton, &SocialPackage::GoBack);
    _trials->Show<Button>(std::size(kTrials), [this](Button& button, size_t i) {
        button.Host().SetName("trial" + std::to_string(i));
        button.SetText(kTrials[i].name);
        button.Clicked.Add(*this, [this, i] {
            // Assigning to _running would replace the task it holds, so a tap during a trial is
            // dropped.
            if (!_running.Running()) _running = Run(kTrials[i]);
        });
    });
}

// The reference stays valid across the wait because it points into kTrials, which lasts as long as
// the program.
Task<> SocialPackage::Run(const Trial& trial) {
    // Cleared first, so that the result of an earlier trial isn't taken for this one's while it
    // runs.
    _result->SetText("");
    auto running = trial.run(*this);
    const std::string result = co_await running;
    _result->SetText(std::string(trial.name) + ": " + result);
}

}  // namespace Orvex
