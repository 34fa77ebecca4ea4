/*
 * Checks with a table of cases which bubble or button NextWay points to for the quests at hand,
 * the selected one and a screen that can be opened or not.
 */
#include <gtest/gtest.h>

#include "guide/TutorialSteps.h"
#include "tutorial/lessons/QuestHands.h"

namespace Orvex {
namespace {

TEST(QuestHandsTest, LeadFromAQuestToTheScreenWhereItIsDone) {
    const QuestAtHand games{MainQuestIds.GET_ROLLING, "games"},
        garden{MainQuestIds.RESOURCE_GARDENS, "garden"}, crafts{MainQuestIds.CRAFTING_CARDS, "crafts"},
        fame{MainQuestIds.ACHIEVEMENTS, "fame"};
    // Takes the quest by value, so the open one remains for other cases.
    const auto done = [](QuestAtHand quest) {
        quest.isCompleted = true;
        return quest;
    };
    QuestAtHand unseen = games;
    unseen.hasBubble = false;
    const NextTap nothing, backpack{.button = "backpackButton"}, profile{.button = "profileButton"};
    // Completed quests go before open ones, but a selected open quest goes before both. A selected
    // quest whose way is closed yields nothing, not the bubble of another.
    const struct {
        std::vector<QuestAtHand> quests;
        std::string_view selected;
        NextTap next;
        bool isOpen = true;
    } cases[] = {
        {{}, "", nothing},
        {{garden, games}, "", {.bubble = "garden"}},  // the latest
        {{garden, done(games)}, "", {.bubble = "games"}},
        {{crafts}, "", nothing},  // its bubble says enough
        {{unseen, garden}, "", {.bubble = "garden"}},
        {{garden, games}, games.id, backpack},
        {{garden, games}, games.id, nothing, false},
        {{fame}, fame.id, profile},
        {{done(games), garden}, garden.id, backpack},  // not while the player goes about another
        {{done(games)}, games.id, {.bubble = "games"}},
        {{garden}, games.id, {.bubble = "garden"}},  // which is over
    };
    for (const auto& [quests, selected, next, isOpen] : cases) {
        // The answer is the same whichever way is asked about.
        const NextTap found = NextWay(quests, selected, [isOpen](const QuestWay&) { return isOpen; });
        EXPECT_EQ(found.bubble, next.bubble);
        // EXPECT_STREQ compares the characters and takes two null pointers as equal.
        EXPECT_STREQ(found.button, next.button);
    }
}

}  // namespace
}  // namespace Orvex
