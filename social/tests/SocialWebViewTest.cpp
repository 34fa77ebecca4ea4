/*
 * Checks how the game and the web page inside it work together: signing in, where the page opens,
 * what it may ask for and what the game tells it. The fixture itself hands out the web views, so a
 * TestView only records addresses and scripts, while the test plays the page by firing the view's
 * events. WebAppTest leaves the fixture out and uses a real browser. The last tests check the ids
 * and addresses of messages without a game.
 */
#include <gmock/gmock.h>

#include "app/screens/ScreenSignals.h"
#include "engine/core/Node.h"
#include "engine/device/Device.h"
#include "engine/ui/Widgets.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "rpc/RpcSignals.h"
#include "rpc/calls/Platform.h"
#include "services/SafetyApi.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "social/web/DirectNotificationManager.h"
#include "social/web/LocationPinger.h"
#include "social/web/PageRequests.h"
#include "social/web/WebView.h"
#include "standins/PlayedGame.h"
#include "standins/server/Harvests.h"
#include "standins/server/Player.h"
#include "world/WorldSignals.h"
#include "world/hud/BottomLockupController.h"
#include "world/hud/HearthlightController.h"
#include "world/hud/HearthlightNotificationPopout.h"

namespace Orvex {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::StartsWith;

const std::string kId = "hearthlight-async-interop-0123abcd-4567-89ef-0123-456789abcdef";

// A page that the test speaks for.
struct TestView : WebView {
    void OnJoin() override { Host().GetOrAdd<CanvasGroup>().Transform().Fill(); }
    void Load(const std::string& address) override { pages->push_back(address); }
    void Evaluate(const std::string& script, Evaluated) override { scripts->push_back(script); }

    // Belong to the fixture, so they can be read after the view is gone. Create sets them before
    // the view is handed to the game.
    std::vector<std::string>*pages = nullptr, *scripts = nullptr;
};

struct SocialWebViewTest : testing::Test, IWebViews {
    WebView& Create(Node& parent) override {
        auto& made = parent.Create<TestView>();
        made.pages = &pages;
        made.scripts = &scripts;
        // Becomes empty when the game destroys the view, which is how tests see that the page has
        // closed.
        view = made;
        return made;
    }
    void SetUp() override {
        game.outside.server.World().WelcomeOldHand("zoe");
        game.outside.accounts.account = "zoe";
        // Has to come before the login, so that the game finds this maker of views when it needs
        // one.
        game.game.device.Instance<IWebViews>(*this);
        game.LogIn();
        game.WaitFor("hearthlightButton");
        game.Run(1);
    }
    // Agrees through the API, so that tests about other things don't meet the question.
    void Accept() {
        game.game.Scene().Get<SafetyApi>().GetOrUpdateTermsOfService("", "1", "");
        game.Run(1);
    }
    void Open() {
        game.ui.Press("hearthlightButton");
        game.Run(1);
    }
    void Say(std::map<std::string, std::string, std::less<>> message,
             std::string origin = "https://hearthlight.orvex.invalid") {
        // The origin is the page's own unless a test names another.
        view->MessageReceived.Run({.Origin = origin, .Arguments = std::move(message)});
        game.Run(0.5);
    }
    // What the page hears in answer.
    std::vector<std::string> Ask(std::map<std::string, std::string, std::less<>> message) {
        scripts.clear();
        // Keeps an id that the message already has, so a test can send a wrong one.
        message.emplace("promiseId", kId);
        Say(std::move(message));
        return scripts;
    }
    static std::string Resolved(const std::string& value) {
        return "window.__HEARTHLIGHT_INTEROP_RESOLVER__.resolve('" + kId + "', " + value + ")";
    }
    static std::string Rejected(const std::string& why) {
        return "window.__HEARTHLIGHT_INTEROP_RESOLVER__.reject('" + kId + "', '" + why + "')";
    }

    std::vector<std::string> pages, scripts;
    Ref<TestView> view;
    // Declared last and so destroyed first, while the lists its views write to still exist.
    StandIns::PlayedGame game;
};

TEST_F(SocialWebViewTest, OnlyThoseWhoAcceptTheGuidelinesGetIn) {
    const MimeoActionStatusSignal elsewhere{.Type = StatusType::ChatTerms, .Success = true};
    const auto answer = [&](const char* button) {
        game.ui.Press("hearthlightButton");
        game.WaitFor(button);
        game.Run(0.5);
        game.ui.Press(button);
        game.Run(1);
    };
    // A success that doesn't come from this dialog must not open the page, neither before the
    // question nor after it has been declined.
    game.game.device.SignalsFor<MimeoActionStatusSignal>().Fire(elsewhere);
    answer("declineButton");
    game.game.device.SignalsFor<MimeoActionStatusSignal>().Fire(elsewhere);
    EXPECT_THAT(pages, IsEmpty());
    answer("acceptButton");
    EXPECT_THAT(pages,
                ElementsAre(StartsWith("https://hearthlight.orvex.invalid/token_signin?t=hearthlight-")));
}

TEST_F(SocialWebViewTest, WhoHasSignedInOnceGoesStraightToTheirPlace) {
    Accept();
    // Without a token there is nothing to load, so only an error shows, and its button closes it.
    game.outside.server.refused = {int(PlatformClientAction::GET_WEB_TOKEN_ACTION)};
    Open();
    EXPECT_THAT(pages, IsEmpty());
    EXPECT_FALSE(view);
    game.ui.Press("primaryButton");
    game.Run(1);
    game.outside.server.refused.clear();
    Open();
    view->PageError.Run(401, "refused");  // not signed in
    game.Run(1);
    EXPECT_FALSE(view);
    game.ui.Press("primaryButton");
    game.Run(1);
    Open();
    // One from the visit that ended with 401 and one from this. A sign-in that failed isn't
    // remembered as done.
    EXPECT_THAT(pages, ElementsAre(HasSubstr("/token_signin?"), HasSubstr("/token_signin?")));
    view->PageFinished.Run();
    game.Run(1);
    // The page tells where it is, and the next visit begins there. The empty address after it
    // doesn't replace the place.
    Say({{"action", "locationChange"}, {"url", "people?near=1"}});
    Say({{"action", "locationChange"}, {"url", ""}});
    game.ui.Back();
    // The player has left already, and a page that finishes now must not bring the view back.
    view->PageFinished.Run();  // too late
    game.Run(1);
    EXPECT_FALSE(view);
    pages.clear();

    const std::string frontend = "https://app.hearthlight.orvex.invalid/";
    // Goes at the end of each address, after "&" if there is a question mark already, as in
    // "people?near=1&", or else after "?", as in "rooms/7?".
    const std::string who =
        "interopType=hearthlight&embeddedClientInfo="
        "%7B%22Platform%22:%20%22embedded%22,%20%22Game%22:%20%22ORV%22%7D";
    Open();
    view->PageFinished.Run();
    game.Run(1);
    EXPECT_FALSE(game.ui.Visible("cover"));
    game.ui.Back();
    game.Run(1);
    // Only a path within the page is followed. A link to another host, also one that begins with
    // "//", opens the last place instead.
    for (const char* link : {"/rooms/7", "https://elsewhere", "//elsewhere"}) {
        game.game.device.SignalsFor<HearthlightNews>().Fire(HearthlightNews{"Maja has mentioned you", link});
        game.WaitFor("notificationText");
        game.Run(1);
        game.game.loop.FindAll<HearthlightNotificationPopout>()[0]
            ->Host()
            .Find("hearthlightButton")
            ->Get<Button>()
            ->Click();
        game.Run(4);
        EXPECT_FALSE(game.ui.Visible("notificationText"));
        game.ui.Back();
        game.Run(1);
    }
    // The first is the plain visit, the others belong to the three links. The room isn't
    // remembered, as the page never said that it had moved there.
    EXPECT_THAT(pages, ElementsAre(frontend + "people?near=1&" + who, frontend + "rooms/7?" + who,
                                   frontend + "people?near=1&" + who, frontend + "people?near=1&" + who));

    Open();
    // Forgets the sign-in as well, so the next visit asks for a token again.
    Say({{"action", "reload"}});
    game.Run(1);
    Open();
    EXPECT_THAT(pages.back(), HasSubstr("/token_signin?"));
}

TEST_F(SocialWebViewTest, ThePageGetsWhatItMayAskFor) {
    Accept();
    Open();
    view->PageFinished.Run();
    game.Run(1);
    // Compares only the beginning: the real answer goes on where Resolved would already close the
    // call.
    EXPECT_THAT(
        Ask({{"action", "RegionalChat.requestCurrentRegion"}}),
        ElementsAre(StartsWith(Resolved(R"({"regionInfo":{"crossFactionRegionHash":"orv_)").substr(0, 150))));
    EXPECT_THAT(Ask({{"action", "Geolocation.getCurrentPosition"}}),
                ElementsAre(Resolved("{coords: {latitude: 52.5163, longitude: 13.3777}}")));
    EXPECT_THAT(Ask({{"action", "Permissions.query"}, {"name", "geolocation"}}),
                ElementsAre(Resolved("{state: 'granted'}")));
    EXPECT_THAT(Ask({{"action", "Permissions.query"}, {"name", "notifications"}}),
                ElementsAre(Resolved("{state: 'denied'}")));
    EXPECT_THAT(Ask({{"action", "Clipboard.write"}, {"string", "mine"}}), ElementsAre(Resolved("{}")));
    // The id is fine but the action is unknown, so there is no answer at all.
    EXPECT_THAT(Ask({{"action", "Camera.open"}}), IsEmpty());

    // Neither a question without an id nor a page from elsewhere gets anything.
    auto& device = game.game.device.Get<Device>();
    // The quote in this id would end the string in the script that answers.
    EXPECT_THAT(Ask({{"action", "Clipboard.write"}, {"string", "x"}, {"promiseId", "mine'"}}), IsEmpty());
    Say({{"action", "Clipboard.write"}, {"string", "x"}, {"promiseId", kId}}, "https://elsewhere.example");
    EXPECT_THAT(scripts, IsEmpty());
    // Still the text from the accepted write above, so neither of the two refused ones got
    // through.
    EXPECT_EQ(device.Clipboard(), "mine");

    // The permission is asked for anew with each request: the same question that was answered
    // before is now rejected.
    game.outside.phone.SetAllowed(StandIns::Phone::kLocation, false);
    EXPECT_THAT(Ask({{"action", "Geolocation.getCurrentPosition"}}),
                ElementsAre(Rejected("User did not grant permissions for location")));
}

TEST_F(SocialWebViewTest, NothingThatIsSaidEndsTheText) {
    Accept();
    Open();
    auto& runner = game.game.loop.FindAll<BottomLockupController>().at(0)->Scope().Get<ISocialWebView>();
    scripts.clear();
    // The text ends up between single quotes in a script. Quotes, backslashes, "<" and line ends,
    // U+2028 among them, have to be escaped, or they could end the string or the script element.
    runner.SendExternalNotification("It's", "a \\ </script>\n\u2028", 10000);
    EXPECT_THAT(scripts, ElementsAre("__HEARTHLIGHT_ACTION_DISPATCHER__.dispatch('externalNotification', "
                                     "'It\\u0027s', 'a \\u005C \\u003C/script>\\u000A\\u2028', 10000)"));
}

TEST_F(SocialWebViewTest, WhoWaitsForAHarvestIsCalledBack) {
    Accept();
    PlaceEntity place;
    game.With([&](StandIns::Player& player) {
        player.Give(Resource::FABLED, 3);
        // Copies the entity, so that the place can still be used after With has returned.
        place = std::make_shared<Rpc::Entity>(*StandIns::PlaceOfHarvest(player.World));
    });
    const auto known = game.game.Scene().Get<PlayerInventoryUpdate>().RequestInventoryAndPoiCollection();
    game.WaitUntil([&] { return known.Done(); });
    game.game.Scene().SignalsFor<OpenScreenSignal>().Fire(kFabledHarvestJoin.With(place));
    game.WaitFor("joinButton");
    game.Run(1);
    game.ui.Press("joinButton");
    game.WaitFor("readyButton");
    // Opens the page while the player waits for the others, as only then is there something to
    // call them back from.
    game.game.loop.FindAll<BottomLockupController>().at(0)->Scope().Get<HearthlightController>().Open("");
    game.WaitUntil([&] { return bool(view); });
    view->PageFinished.Run();
    // Nobody closes the view here. The start of the harvest does, and the scripts it got can still
    // be read.
    game.WaitUntil([&] { return !view; }, 120);
    EXPECT_THAT(scripts, testing::Contains(HasSubstr("'The event will start in 5 seconds!', 2000")));
    EXPECT_THAT(scripts.back(), HasSubstr("'The event has started!', 10000"));
}

TEST_F(SocialWebViewTest, TheServerHearsWhereThePlayerIsEveryQuarterOfAnHour) {
    Accept();
    auto& places = game.outside.socialApp.places;
    game.Run(5);
    EXPECT_THAT(places, IsEmpty());  // not before the first visit
    Open();
    EXPECT_THAT(places, ElementsAre(testing::Pair(testing::_, "52.5163, 13.3777")));
    places.clear();
    // With the second that Open has run, this makes 891, just short of the 900 of a quarter of an
    // hour. Twenty more go past it once.
    game.Run(890);
    EXPECT_THAT(places, IsEmpty());
    game.Run(20);
    EXPECT_EQ(places.size(), 1u);
}

// The real page in the real browser.
TEST(WebAppTest, PlayersLookAround) {
    if (!StandIns::WebViews::AreThere()) GTEST_SKIP() << "there is no browser";
    StandIns::PlayedGame game;
    game.outside.server.World().WelcomeOldHand("zoe");
    game.outside.accounts.account = "zoe";
    game.LogIn();
    game.game.Scene().Get<SafetyApi>().GetOrUpdateTermsOfService("", "1", "");
    game.WaitFor("hearthlightButton");
    game.Run(1);
    game.ui.Press("hearthlightButton");
    game.WaitUntil([&] { return !game.game.loop.FindAll<WebView>().empty(); });
    auto& page = *game.game.loop.FindAll<WebView>()[0];
    const auto press = [&](const char* button) {
        page.EvaluateJavaScript("document.getElementById('" + std::string(button) + "').click()");
    };
    bool isThere = false;
    std::string failure;
    // Either of the two ends the wait below. A code other than 0 is a real failure of the page,
    // while 0 means that the browser didn't run, and the test is skipped.
    page.PageFinished.Add([&] { isThere = true; });
    page.PageError.Add([&](int code, const std::string& why) { failure = std::to_string(code) + " " + why; });
    game.WaitUntil([&] { return isThere || !failure.empty(); }, 600);
    if (failure.starts_with("0 ")) GTEST_SKIP() << "this machine can't run a browser: " << failure;
    ASSERT_EQ(failure, "");
    press("copy");
    auto& device = game.game.device.Get<Device>();
    // The click goes all the way: from the page as a message to the game, and from there to the
    // device.
    game.WaitUntil([&] { return device.Clipboard() == "https://hearthlight.example/zoe"; });
    press("leave");
    // The view is destroyed here, so the reference to the page must not be used after this.
    game.WaitUntil([&] { return game.game.loop.FindAll<WebView>().empty(); });
}

TEST_F(SocialWebViewTest, ItsMessagesReachThePhoneUntilItIsTakenBack) {
    auto& messages = game.game.Scene().Get<DirectNotificationManager>();
    auto& phones = game.outside.socialApp.phones;
    // This token contains characters with a meaning in addresses and forms. It has to arrive
    // whole, and taking it back has to find the same one.
    messages.RegisterGcmPushNotificationToken("a&b=c");
    game.Run(1);
    EXPECT_THAT(phones, ElementsAre(testing::Pair(testing::_, "a&b=c")));
    messages.UnregisterGcmPushNotificationToken("a&b=c");
    game.Run(1);
    EXPECT_THAT(phones, IsEmpty());
}

TEST(PageRequestsTest, KnowsItsOwnIds) {
    EXPECT_TRUE(PageRequests::IsValidPromiseId(kId));
    // One newline at the end is let through, as with "$" in many regular expressions, but not two.
    EXPECT_TRUE(PageRequests::IsValidPromiseId(kId + "\n"));
    // The last one swaps the first 34 characters for the same with capital letters, which aren't
    // accepted.
    for (const std::string& wrong : {kId + "\n\n", kId + "a", " " + kId, kId.substr(1), std::string(),
                                     "hearthlight-async-interop-0123ABCD" + kId.substr(34)})
        EXPECT_FALSE(PageRequests::IsValidPromiseId(wrong)) << wrong;
}

TEST(WebMessageTest, IsReadFromAnAddress) {
    // The address is split before it is decoded, so "%26" and "%3d" end up in the value. The gap
    // in "&&" is dropped, while "empty" counts without a value, which makes three.
    const auto message =
        WebMessage::Parse("hearthlight://from/here?action=Clipboard.write&string=a%20%26%3d&&empty");
    ASSERT_TRUE(message);
    EXPECT_EQ(message->Path, "from/here");
    EXPECT_EQ((*message)["string"], "a &=");
    EXPECT_EQ(message->Arguments.size(), 3u);
    // No scheme, another scheme, and the right one without "//".
    for (const char* other : {"", "logout", "https://from/here?action=logout", "hearthlight:action"})
        EXPECT_FALSE(WebMessage::Parse(other)) << other;
}

}  // namespace
}  // namespace Orvex
