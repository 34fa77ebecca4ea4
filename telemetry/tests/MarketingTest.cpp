/*
 * Checks what the marketing libraries get to hear of telemetry. The first tests call plain
 * functions: names joined by underscores become paths into an event, the paths pick values out of
 * it, and IsDefault tells which values count as nothing. The others play the whole game and
 * compare the calls that reached a library, as text and in order.
 */
#include <unistd.h>

#include "platform/auth/AuthService.h"
#include "telemetry/marketing/PropertyPaths.h"
#include "telemetry/tests/TelemetryPlayedTest.h"

namespace Orvex {
namespace {

using namespace Corvane::Platform::Marketing;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;

TEST(PropertyPathsTest, ListsNameWhatMayBeKnown) {
    const auto file = std::filesystem::temp_directory_path() / ("approved-" + std::to_string(getpid()));
    // A_B_C and A share their first part, so both end up under the key A, as the path B, C and an
    // empty path, in the order of the file. F is not asked for, and the element without text adds
    // nothing.
    Files::Write(file, "<List><E>A_B_C</E><F>X</F><E></E><E>A</E></List>");
    const auto paths = LoadPropertyPathsFromXml(file, "/List/E");
    EXPECT_THAT(paths, ElementsAre(Pair("A", ElementsAre(ElementsAre("B", "C"), IsEmpty()))));
    EXPECT_THAT(LoadPropertyPathsFromXml(file, "/List/G"), IsEmpty());
    Files::Write(file, "<List>");
    EXPECT_ANY_THROW(LoadPropertyPathsFromXml(file, "/List/E"));
    Files::Delete(file);
}

TEST(PropertyPathsTest, PropertiesKeepTheirKinds) {
    ClientTelemetrySettingsRequestProto nothing;
    EXPECT_THAT(ParseProperties(nothing, {}), IsEmpty());

    OrvexClientTelemetryPelloraProto envelope;
    envelope.mutable_totem_tapped_poi_telemetry_proto()->set_totem_tapped_type(HomeTown);
    // Too large for 32 bits, so the comparison fails if the number is narrowed on its way.
    envelope.mutable_server_data()->set_server_timestamp_ms(1ll << 40);
    const std::vector<std::string> path{"ServerData", "ServerTimestampMs"};
    EXPECT_THAT(ParseProperties(envelope, path),
                ElementsAre(Pair("ServerData_ServerTimestampMs", PropertyValue(int64_t(1) << 40))));
    // A path may end at a message; the name of the field that is set is then added to it. The enum
    // arrives as its name, not its number.
    EXPECT_THAT(ParseProperties(envelope, std::vector<std::string>{"TotemTappedPoiTelemetryProto"}),
                ElementsAre(Pair("TotemTappedPoiTelemetryProto_TotemTappedType", PropertyValue("HomeTown"))));
    EXPECT_THAT(ParseProperties(envelope, std::vector<std::string>{"TelemetryDataCase"}),
                ElementsAre(Pair("TelemetryDataCase", PropertyValue("TotemTappedPoiTelemetryProto"))));

    for (const PropertyValue& empty : {PropertyValue(0), PropertyValue(false), PropertyValue(""),
                                       PropertyValue("0"), PropertyValue("False")})
        EXPECT_TRUE(IsDefault(empty));
    // The player's attributes use -1 and "null" where there is nothing to show, so these must pass
    // as known values. Zero is a default as an integer but not as a double.
    for (const PropertyValue& known : {PropertyValue(-1), PropertyValue(0.), PropertyValue("null")})
        EXPECT_FALSE(IsDefault(known));
}

struct MarketingTest : TelemetryPlayedTest {
    // What that library was told since the last call.
    std::vector<std::string> Calls(const char* library) {
        // Empties the list for all libraries before filtering, so the calls of the others are gone
        // for a later Calls().
        auto calls = std::exchange(game->outside.libraries.calls, {});
        std::erase_if(calls, [&](const std::string& call) { return !call.starts_with(library); });
        return calls;
    }
    void Settings(const std::string& pelloraId, const std::string& uaId) {
        auto settings = *The<ClientTelemetrySettingsDownloader>().Current();
        settings.set_player_external_pellora_id(pelloraId);
        settings.set_player_external_ua_id(uaId);
        The<ClientTelemetrySettingsDownloader>().UpdateTelemetrySetting(settings);
    }
};

TEST_F(MarketingTest, HearsOnlyWhatIsApproved) {
    Play();
    LevelUp(2);
    EXPECT_THAT(Calls("Pellora"), IsEmpty());
    SignIn();
    game->Run(1);
    EXPECT_THAT(Calls("Pellora"), testing::Contains("Pellora: on"));
    LevelUp(3);
    // This event and the nickname below are recorded like the rest, but are not among the calls
    // expected.
    The<OrvexTelemetry>().RecordLevel<BuildHometownTelemetryProto>();
    The<OrvexTelemetry>().Record<UserAttributesProto>([](auto& event) {
        event.set_player_level(3);
        event.set_nickname("Ada");
    });
    EXPECT_THAT(Calls("Pellora"), ElementsAre("Pellora: LevelUpTelemetryProto CurrentLevel=3",
                                              "Pellora: UserAttributesProto_PlayerLevel=3"));
    Settings(ClientTelemetrySettingsDownloader::kOptedOut, "ua");
    LevelUp(4);
    EXPECT_THAT(Calls("Pellora"),
                ElementsAre("Pellora: push UNSUBSCRIBED", "Pellora: flush", "Pellora: off"));
}

TEST_F(MarketingTest, AttributionFollowsThePlayer) {
    Play();
    SignIn();
    Calls("Attribution");
    Settings("p", "New");
    // Differs from the id before in case only, so it is not passed on again.
    Settings("q", "NEW");
    EXPECT_THAT(Calls("Attribution"), ElementsAre("Attribution: PlayerExternalUaId=New"));
    game->game.loop.SetPaused(true);
    game->game.loop.SetPaused(false);
    game->game.device.Get<Corvane::Platform::Auth::AuthService>().Logout();
    EXPECT_THAT(Calls("Attribution"),
                ElementsAre("Attribution: pause", "Attribution: resume", "Attribution: off"));
}

}  // namespace
}  // namespace Orvex
