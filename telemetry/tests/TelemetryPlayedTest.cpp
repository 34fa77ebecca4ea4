/*
 * Plays the whole game and compares what the server was told and what lies on disk, from the login
 * to opting out. Each test begins with Play(), and most go on with SignIn(). Events are recorded
 * through the game's own services, and Flush() gives them time to arrive before Told() is read.
 */
#include "telemetry/tests/TelemetryPlayedTest.h"

#include "app/screens/ScreenSignals.h"
#include "platform/auth/AuthService.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerApi.h"

namespace Orvex {
namespace {

using StandIns::Fault;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::StartsWith;

TEST_F(TelemetryPlayedTest, HearsOfThePlayerFromTheLoginOn) {
    Play();
    EXPECT_FALSE(IsAnythingOnDisk());  // the title has opened, but nobody has agreed to anything
    SignIn();
    EXPECT_THAT(Told(), Contains(StartsWith("CommonTelemetryLogIn timestamp_ms: 18000000")));
    game->game.device.SignalsFor<OpenScreenSignal>().Fire(OpenScreenSignal{"Settings"});
    Flush();
    // The event has no fields set, so its line ends with the space after its name.
    EXPECT_THAT(Told(), Contains("ClientTelemetryStartup "));
    EXPECT_THAT(Told(), Contains(StartsWith("ScreenTelemetryProto open_screen_id: \"Settings\"")));
    EXPECT_THAT(game->outside.libraries.calls, Contains(StartsWith("Attribution: PlayerExternalUaId=ua-")));
}

TEST_F(TelemetryPlayedTest, HearsHowThePlayerIsDoing) {
    Play();
    SignIn();
    // Player attributes are held back for seven seconds after the last ones, so the update
    // requested next would be silent without this wait.
    game->Run(8);  // they are not told more often
    The<PlayerInventoryUpdate>().RequestInventoryAndPoiCollection(true);
    game->Run(1);
    for (int i = 0; i < 2; ++i) The<OrvexTelemetry>().RecordFirst<TappedFirstShrubTelemetryProto>();
    Flush();
    EXPECT_THAT(Told(), Contains(HasSubstr("gift_inventory_count: -1")));
    EXPECT_EQ(Times("TappedFirstShrubTelemetryProto current_level: 1"), 1u);
}

TEST_F(TelemetryPlayedTest, BearsWithAServerThatRefusesAndIsSilent) {
    Play();
    SignIn();
    int level = 1;
    for (const Fault fault : {Fault::ServerError, Fault::Silent, Fault::Refused, Fault::GivenUp}) {
        LevelUp(++level);
        The<ClientTelemetryService>().Flush();
        for (int i = 0; i < 100; ++i) {
            // Set anew before each step, so that retries within these steps meet the same fault.
            game->outside.plugin.Misbehave(fault);
            game->Step();
        }
        game->outside.plugin.Misbehave(Fault::None);
    }
    EXPECT_EQ(Times(Level(2)), 0u);
    game->Run(60);  // even the silent batches are given up
    Flush();
    // Goes from level 5 down to 2, one level for each fault. Exactly one means that nothing was
    // lost and that no retry was counted twice.
    for (; level > 1; --level) EXPECT_EQ(Times(Level(level)), 1u) << level;
    EXPECT_FALSE(IsAnythingOnDisk());
}

TEST_F(TelemetryPlayedTest, LeavesAloneWhoOptsOut) {
    Play();
    SignIn();
    LevelUp(2);
    EXPECT_TRUE(IsAnythingOnDisk());
    auto settings = *The<ClientTelemetrySettingsDownloader>().Current();
    settings.set_player_external_ua_id(ClientTelemetrySettingsDownloader::kOptedOut);
    The<ClientTelemetrySettingsDownloader>().UpdateTelemetrySetting(settings);
    // Forgets what was told before opting out, so that anything found below was sent after it.
    Told().clear();
    LevelUp(3);
    Flush();
    EXPECT_FALSE(IsAnythingOnDisk());
    EXPECT_THAT(Told(), IsEmpty());
    EXPECT_EQ(game->outside.libraries.calls.back(), "Attribution: off");
}

TEST_F(TelemetryPlayedTest, LeavesMinorsAlone) {
    Play();
    const auto left = game->game.device.Get<Files>().Data() / "telemetry/_1_1.dat";
    Files::Write(left, "");  // by somebody who played before
    game->WaitFor("month");
    for (const char* part : {"month", "Jan", "day", "1", "year", "2020", "submitButton"})
        game->ui.Press(part);
    game->WaitFor("newButton");
    game->Run(0.5);
    game->ui.Press("newButton");
    game->WaitFor("nameField");
    game->ui.Type("nameField", "sam");
    game->ui.Type("passwordField", "sunflower");
    game->Run(0.5);
    game->ui.Press("kidsButton");
    // SignIn() would not come back here: it waits until the server has been told something, and
    // for a minor that does not happen.
    game->LogIn();
    // Stops the test if the birthday did not make a minor, since the checks below would then be
    // about somebody else.
    ASSERT_TRUE(game->game.device.Get<Corvane::Platform::Auth::AuthService>().IsMinor());
    LevelUp(2);
    Flush();
    EXPECT_FALSE(IsAnythingOnDisk());
    EXPECT_THAT(Told(), IsEmpty());
    // Compares the whole list, so a single call to the attribution library would fail it.
    EXPECT_THAT(game->outside.libraries.calls,
                ElementsAre("Pellora: off", "Pellora: wipe", "Push: get token"));
}

}  // namespace
}  // namespace Orvex
