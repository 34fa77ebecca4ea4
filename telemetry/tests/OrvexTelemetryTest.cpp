/*
 * Tests the front of telemetry, OrvexTelemetry and Shop, against a recorder that just keeps the
 * events. The first tests compare whole events as lines of text. The shop tests read the clicks
 * one by one, because what matters there is how they belong together: an enter and its quit share
 * a pair number, and all pages of a visit share a session id. Time moves only when a test steps
 * the loop.
 */
#include "protocol/telemetry/CommonTelemetryShop.pb.h"
#include "telemetry/tests/RecordedEvents.h"

namespace Orvex {
namespace {

using Corvane::Platform::Analytics::Telemetry::AccessType;
using Corvane::Platform::Analytics::Telemetry::CommonTelemetryShopClick;
using Corvane::Platform::Analytics::Telemetry::PurchaseDetails;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::StartsWith;

struct OrvexTelemetryTest : RecordingTest {};

TEST_F(OrvexTelemetryTest, RecordsInOneLine) {
    Telemetry().RecordLevel<BuildHometownTelemetryProto>();
    // Until this is set, events carry level 1; from here on RecordLevel takes the 4.
    Telemetry().PlayerLevel = 4;
    Telemetry().RecordLevel<BuildHometownTelemetryProto>();
    Telemetry().Record<LevelUpTelemetryProto>([](auto& event) { event.set_current_level(5); });
    Utils::Epoch::SetServerTime(1'800'000'000);
    Telemetry().RecordTime<OrvexTrackingPelloraProto>();
    // The time is not part of the fixture, so it would stay set for the tests that follow.
    Utils::Epoch::SetServerTime({});
    EXPECT_THAT(Recorded(), ElementsAre("BuildHometownTelemetryProto current_level: 1",
                                        "BuildHometownTelemetryProto current_level: 4",
                                        "LevelUpTelemetryProto current_level: 5",
                                        StartsWith("OrvexTrackingPelloraProto timestamp: 180000000")));
}

TEST_F(OrvexTelemetryTest, FirstTimesAreMarkedEvenIfNobodyMayKnow) {
    // The shrub is tapped first while recording is off. That still marks the step, so the second
    // tap, with recording on, is no longer a first one and leaves no event. The steps come out
    // sorted by name, not by time, because they are kept in a set.
    _recorder.enabled = false;
    Telemetry().RecordFirst<TappedFirstShrubTelemetryProto>();
    _recorder.enabled = true;
    Telemetry().RecordFirst<TappedFirstShrubTelemetryProto>();
    for (int i = 0; i < 2; ++i) Telemetry().RecordFirst<CompletedFirstQuestTelemetryProto>();
    EXPECT_THAT(Recorded(), ElementsAre("CompletedFirstQuestTelemetryProto current_level: 1"));
    EXPECT_THAT(_steps, ElementsAre("FIRST_COLLECTED_QUEST_REWARD", "FIRST_SHRUB_TAP"));
}

struct ShopTest : RecordingTest {
    using ItemEvent = OrvexTelemetry::ShopItemEventType;

    // Leaves the events in place, unlike Recorded(). An event of another type makes the cast
    // throw, and an index past the end makes at() throw.
    const CommonTelemetryShopClick& Click(size_t index) {
        return dynamic_cast<const CommonTelemetryShopClick&>(*_recorder.events.at(index));
    }
    // With no events the index wraps around to the largest size_t, so this throws as well instead
    // of reading outside the list.
    const CommonTelemetryShopClick& LastClick() { return Click(_recorder.events.size() - 1); }
    // What each click tells: its kind, pair, page, page of the visit and milliseconds.
    std::vector<std::string> Clicks() {
        std::vector<std::string> told;
        for (size_t i = 0; i < _recorder.events.size(); ++i)
            told.push_back(Click(i).shopping_page_click_id() + " " + std::to_string(Click(i).pair_id()) +
                           " " + Click(i).store_page_name() + " " + Click(i).root_store_page_name() + " " +
                           std::to_string(Click(i).time_elapsed_since_enter_page()));
        return told;
    }
};

TEST_F(ShopTest, OneVisitHoldsAllItsPages) {
    Telemetry().RecordShopEvent(true, "");
    _loop.Step(1);
    Telemetry().RecordShopItemEvent("hat", 50, ItemEvent::Enter, 700);
    EXPECT_EQ(LastClick().item_id(), "hat");
    EXPECT_EQ(LastClick().in_game_purchase_details(0).ingame_price(), 50);
    EXPECT_EQ(LastClick().in_game_purchase_details(0).remaining_ingame_balance(), 700);
    EXPECT_TRUE(LastClick().is_item_free_fiat());
    EXPECT_FALSE(LastClick().is_item_free_ingame());
    // The hat was entered at 1 second, so its confirmation and quit at 1.5 seconds tell 500
    // milliseconds. The shop page was entered at 0 and tells 1500 when it is left.
    _loop.Step(0.5);
    Telemetry().RecordShopItemEvent("hat", 0, ItemEvent::Confirm, 650);
    EXPECT_TRUE(LastClick().is_item_free_ingame());
    Telemetry().RecordShopItemEvent("hat", 50, ItemEvent::Quit, 650);
    Telemetry().RecordShopEvent(false, "iapShop");
    EXPECT_THAT(Clicks(), ElementsAre("CLICK_IAPSHOP_PAGE 1 IAPSHOP IAPSHOP 0", "CLICK_ITEM 2 hat IAPSHOP 0",
                                      "CONFIRM_ITEM 2 hat IAPSHOP 500", "QUIT_ITEM 2 hat IAPSHOP 500",
                                      "QUIT_IAPSHOP_PAGE 1 IAPSHOP IAPSHOP 1500"));
    const std::string visit = Click(0).root_store_page_session_id();
    EXPECT_EQ(LastClick().root_store_page_session_id(), visit);
    Telemetry().RecordShopEvent(true, "Npc");
    EXPECT_NE(LastClick().root_store_page_session_id(), visit);
}

TEST_F(ShopTest, NobodyLeavesWhereTheyNeverWere) {
    auto& shop = _scope.Get<Shop>();
    shop.ShopPageQuit("A");
    shop.ItemPageQuit("hat", true);
    EXPECT_THAT(Clicks(), IsEmpty());
    shop.ItemPageEnter("hat", true, PurchaseDetails{.FiatCurrency = "EUR", .FiatPrice = 990'000},
                       AccessType::PASSIVE);
    // No price is passed here: the currency, price and access type come from the enter before.
    shop.ItemPageConfirm("hat", true);  // with what is known from before
    EXPECT_EQ(LastClick().sku_id(), "hat");
    EXPECT_EQ(LastClick().fiat_price(), 990'000);
    EXPECT_EQ(LastClick().access_type(), CommonTelemetryShopClick::PASSIVE);
    shop.ShopPageEnter("A", AccessType::ACTIVE);
    // Entering again without a quit begins a new pair, 3. The first quit then closes pair 3, and
    // the second finds nothing open and records nothing.
    shop.ShopPageEnter("A", AccessType::ACTIVE);
    shop.ShopPageQuit("A");
    shop.ShopPageQuit("A");
    EXPECT_THAT(Clicks(), ElementsAre("CLICK_ITEM 1 hat hat 0", "CONFIRM_ITEM 1 hat hat 0",
                                      "CLICK_A_PAGE 2 A A 0", "CLICK_A_PAGE 3 A A 0", "QUIT_A_PAGE 3 A A 0"));
}

}  // namespace
}  // namespace Orvex
