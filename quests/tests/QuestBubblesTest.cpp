/*
 * Feeds QuestBubbles a growing list of held quests and checks what news it hands back and which
 * bubbles it shows, in which order. A test changes a status or the clock `now` and calls Follow()
 * again; what is told is measured against the calls before, so the calls of a test build on one
 * another. What was told is also kept in the stored settings, which outlive the bubbles.
 */
#include "quests/sidebar/QuestBubbles.h"

#include <gmock/gmock.h>

#include <list>

#include "engine/device/StoredSettings.h"
#include "engine/text/DateTime.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/quests/Quest.pb.h"

namespace Orvex {
namespace {

using testing::ElementsAre, testing::IsEmpty;
using State = QuestSidebarBubbleState;

struct QuestBubblesTest : testing::Test {
    // The store has the same path for each test, and what one of them left there as told would
    // keep the next one silent.
    QuestBubblesTest() { settings.DeleteAll(); }

    struct Held {
        Quest::QuestProto definition;
        Inventory::QuestStatusProto status;
    };
    Held& Add(std::string id, const char* type, int goal = 20) {
        Held& quest = held.emplace_back();
        quest.definition.set_id(id);
        quest.definition.set_type(type);
        quest.status.set_uid(id);
        quest.status.set_id(id);
        quest.status.set_start_time(now);
        quest.status.add_objectives()->mutable_walk_objective()->set_paces_goal(goal);
        return quest;
    }
    // What is told.
    std::vector<std::string> Follow() {
        std::vector<QuestBubbles::Quest> quests;
        for (const Held& quest : held) quests.push_back({quest.definition, quest.status});
        std::vector<std::string> told;
        // Global news gets a "!" behind its text, so that one string checks both: "Quest
        // Completed!" told globally reads "Quest Completed!!".
        for (const QuestNews& news : bubbles.Follow(quests, settings, now, 6))
            told.push_back(news.text + (news.isGlobal ? "!" : ""));
        return told;
    }
    std::vector<std::string> Shown() {
        std::vector<std::string> shown;
        for (const QuestBubble& bubble : bubbles.Shown()) shown.push_back(bubble.uid);
        return shown;
    }

    // A list, as Add() hands out references that have to stay valid while more quests are added.
    std::list<Held> held;
    Engine::StoredSettings settings{testing::TempDir() + "bubbles"};
    QuestBubbles bubbles;
    int64_t now = 1'700'000'000;
};

TEST_F(QuestBubblesTest, TellHalfOfTheWayAndAllNearItsEnd) {
    auto& walk = *Add("walk", "MAIN").status.mutable_objectives(0)->mutable_walk_objective();
    EXPECT_THAT(Follow(), ElementsAre("New Quest!"));
    // Run in this order on one quest: 4 of 20 is silent, 10 is half, 11 is told once and not
    // again. Reaching 20 gives one piece of news with an empty text, which is not the same as
    // none, and 23 gives none.
    const std::tuple<int, int, std::vector<std::string>> cases[] = {
        {20, 4, {}}, {20, 10, {"10/20"}}, {20, 11, {"11/20"}}, {20, 11, {}}, {20, 20, {""}}, {20, 23, {}}};
    for (const auto& [goal, current, told] : cases) {
        walk.set_paces_goal(goal);
        walk.set_paces_current(current);
        EXPECT_EQ(Follow(), told) << current;
    }
    auto& grain = *held.front().status.mutable_objectives(0)->mutable_resources_collected_objective();
    grain.set_resource_type(Resource::GRAIN);
    grain.set_collected_resources_goal(250);
    // Takes in the change from paces to grain; its news is dropped, so that the finds below are
    // told by their own steps.
    Follow();
    const std::pair<int, std::vector<std::string>> finds[] = {{90, {}}, {120, {"1.2/2.5"}}, {250, {""}}};
    for (const auto& [pieces, told] : finds) {
        grain.set_collected_resources_current(pieces);
        EXPECT_EQ(Follow(), told) << pieces;
    }
    held.front().status.set_completed(true);
    EXPECT_THAT(Follow(), ElementsAre("Quest Completed!!"));
    EXPECT_THAT(Follow(), IsEmpty());
    EXPECT_THAT((bubbles = {}, Follow()), IsEmpty()) << "the device remembers";
}

TEST_F(QuestBubblesTest, StandInTheirOrder) {
    Add("old", "NORMAL").status.set_npc_id("rosalind");
    Add("side", "CHALLENGE");
    Add("story", "MAIN");
    Add("done", "NORMAL").status.set_completed(true);
    EXPECT_THAT(Follow(),
                ElementsAre("Quest Started!", "New Quest!", "New Quest!", "New Quest!", "Quest Completed!!"));
    EXPECT_THAT(Shown(), ElementsAre("done", "story", "side", "old"));
}

TEST_F(QuestBubblesTest, DailyOnesEndInTheMorning) {
    Add("daily", "DAILY");
    Follow();
    const int64_t end = QuestBubbles::DailyEnd(now, 6);
    EXPECT_GT(end, now);
    // Leaves room for a day of 25 hours, as when clocks are set back.
    EXPECT_LE(end, now + 25 * 3600);
    EXPECT_EQ(QuestBubbles::DailyEnd(end, 6) - end, 86400) << "a new day begins with it";
    now = end - 1;
    EXPECT_THAT(Follow(), IsEmpty());
    now = end;
    EXPECT_THAT(Follow(), ElementsAre("Quest Expired"));
    EXPECT_THAT(Shown(), IsEmpty());
}

}  // namespace
}  // namespace Orvex
