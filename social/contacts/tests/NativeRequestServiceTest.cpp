#include "social/contacts/NativeRequestService.h"

#include <gtest/gtest.h>

#include <thread>

#include "social/web/NativeRequestService.h"
#include "standins/PlayedGame.h"

namespace Orvex {
namespace {

using namespace Corvane::Platform::NativeUtil;
using SocialWebview::PermissionStatus;
using StandIns::PlayedGame;

struct NativeRequestServiceTest : testing::Test {
    // Tasks only advance while the game runs, so this runs it until the task is done and then
    // takes the result.
    template <class T>
    T Finish(Task<T> task) {
        game.WaitUntil([&] { return task.Done(); });
        return task.Take();
    }
    PlayedGame game;
    // Has to stay below game, since members are initialised in order of declaration and this one
    // already uses it. The service is fetched only once the login screen is there.
    NativeRequestService& phone = [this]() -> NativeRequestService& {
        game.WaitFor("Login");
        return game.game.Scene().Get<NativeRequestService>();
    }();
};

TEST_F(NativeRequestServiceTest, AsksForTheContactsOnceAndThenOnlySettingsHelp) {
    EXPECT_FALSE(Finish(phone.HasReadContactPermission()));
    // Without the permission the list is empty, but still an answer and not a failure.
    EXPECT_TRUE(Finish(phone.GetContactList())->empty());
    // Kept as a task and not finished at once: it can't end before the button below is pressed.
    auto asking = phone.RequestPermission();
    game.WaitFor("phoneNoButton");
    game.ui.Press("phoneNoButton");
    EXPECT_EQ(Finish(std::move(asking)), RequestPermissionResult::Denied);
    // Nothing is pressed this time: the stored key answers before the phone is asked.
    EXPECT_EQ(Finish(phone.RequestPermission()), RequestPermissionResult::AlreadyRequested);

    // Out of sight, the game hears nothing until the player is back.
    phone.OpenAppSettings();
    auto looking = phone.HasReadContactPermission();
    game.WaitFor("phoneContacts");
    game.ui.Press("phoneContacts");
    // Gives an early answer a second to show up, so that the next check means something.
    game.Run(1);
    EXPECT_FALSE(looking.Done());
    game.ui.Press("phoneDoneButton");
    EXPECT_TRUE(Finish(std::move(looking)));
}

TEST_F(NativeRequestServiceTest, ReadsTheAddressBook) {
    game.outside.phone.SetAllowed(StandIns::Phone::kContacts, true);
    game.outside.phone.contacts = nlohmann::json::parse(R"([
        {"DisplayName": "b@x.example", "Emails": ["b@x.example", "A@x.example"], "PhoneNumbers": ["1"]},
        {"DisplayName": "B@x.example", "Emails": ["b@x.example"]},
        {"DisplayName": "Two", "PhoneNumbers": ["22", "11"]},
        {"DisplayName": "One", "PhoneNumbers": ["3"]},
        {"DisplayName": "None"}])");
    const auto contacts = Finish(phone.GetContactList());
    std::string all;
    for (const ContactInfo& contact : *contacts)
        all +=
            contact.Name + "/" + contact.ContactId + "/" + std::to_string(int(contact.ContactMethod)) + " ";
    // Each entry reads name/id/method, with 0 for Unset, 1 for Sms, 2 for Email and 3 for
    // Multiple. The first loses its name, which repeats an address exactly; the second keeps it
    // because of the capital. "Two" gets the lesser number, 11, as its id.
    EXPECT_EQ(all, "/A@x.example/3 B@x.example/b@x.example/2 Two/11/3 One/3/1 None//0 ");
}

TEST(WebNativeRequestTest, TakesAnswersFromAnyThreadAndOnlyKnownWords) {
    struct Side : IManagedApi {
        void Start(Receiver receiver) override { answer = std::move(receiver); }
        void ReceiveMessage(const ProxyMessageInfo& message) override { asked.push_back(message); }
        Receiver answer;
        std::vector<ProxyMessageInfo> asked;
    } side;
    FrameLoop loop;
    Container scope(loop);
    scope.Instance<Side, IManagedApi>(side, SocialWebview::NativeRequestService::kManagedApi);
    scope.Single<SocialWebview::NativeRequestService>();
    auto& service = scope.Get<SocialWebview::NativeRequestService>();

    auto location = service.RequestLocationWhenInUsePermission();
    auto notifications = service.HasNotificationPermission();
    ASSERT_EQ(side.asked.size(), 2u);
    EXPECT_EQ(side.asked[0].RequestName + side.asked[0].ContentsJson,
              R"(RequestPermission{"PermissionType":"LocationWhenInUse"})");
    // Answers in reverse order: 2 belongs to the notifications and 1 to the location, so replies
    // have to be matched by number. Joining makes sure that both have arrived before the checks.
    std::thread([&] {
        side.answer({"Response", "", 2, R"({"PermissionStatus": "granted"})"});
        side.answer({"Response", "", 1, R"({"PermissionStatus": "1"})"});
    }).join();
    EXPECT_FALSE(location.Done()) << "not before the next frame";
    loop.Step(0.1);
    EXPECT_EQ(*location.Take(), PermissionStatus::Denied);
    // The word "granted" isn't among those accepted, so it ends as an error and not as a
    // permission.
    EXPECT_EQ(notifications.Take().Error(), "Failed to parse permission status returned granted");
}

}  // namespace
}  // namespace Orvex
