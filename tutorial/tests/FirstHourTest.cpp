#include <gmock/gmock.h>

#include "app/screens/ScreenHistoryManager.h"
#include "dice/ThrowController.h"
#include "guide/Tutorial.h"
#include "guide/TutorialHandSequencer.h"
#include "guide/TutorialSteps.h"
#include "minigames/dicetoss/DiceMinigameDiceController.h"
#include "minigames/dicetoss/DiceTossGame.h"
#include "minigames/island/DiceStage.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "settlement/construction/QuickActionArrow.h"
#include "standins/PlayedGame.h"
#include "standins/Story.h"
#include "world/hud/BottomLockupController.h"

namespace Orvex {
namespace {

using Inventory::QuestStatusProto;

// A newcomer who does only what the hand, an arrow or words ask for.
struct FirstHourTest : testing::Test {
    template <class T>
    std::vector<T*> All() {
        return game->game.loop.FindAll<T>();
    }
    bool Holds(const std::string& quest) {
        return game->game.Scene().Get<PlayerInventoryUpdate>().Held().Find<QuestStatusProto>(quest);
    }
    std::string Screen() { return game->game.Scene().Get<ScreenHistoryManager>().CurrentScreenId(); }

    void Press(const std::string& part) {
        way += Screen() + ": " + part + "\n";
        game->ui.Press(part);
    }
    bool PressAny(std::initializer_list<const char*> buttons) {
        for (const char* button : buttons)
            if (game->ui.CanPress(button)) {
                Press(button);
                return true;
            }
        return false;
    }
    bool FollowHand() {
        for (const auto* hand : All<TutorialHandSequencer>()) {
            const Node* target = hand->Target();
            if (!target) continue;
            if (target->AsRect())
                Press(target->Parent()->Name() + "/" + target->Name());
            else
                game->ui.Tap(*target);
            return true;
        }
        return false;
    }
    bool ThrowDice() {
        for (DiceTossGame* screen : All<DiceTossGame>())
            for (const auto& die : screen->Dice())
                if (!die->IsThrown() && !game->ui.Visible("results")) {
                    game->Run(2);
                    auto& stage = *All<DiceStage>().at(0);
                    stage.Hand().ForceTarget(stage.Board().ToWorld(stage.Middle() + glm::vec3(0, 2, 0)));
                    game->ui.Drag(die->Host().Name(), {0, 350});
                    game->WaitUntil([&] { return !die || die->IsDone(); }, 20);
                    return true;
                }
        return false;
    }
    bool HarvestDice() {
        if (!game->ui.Visible("SettlementDiceHarvest/hint")) return false;
        game->Run(2);
        game->ui.Drag("throwArea", {0, 700});
        game->Run(3);
        return true;
    }
    bool FollowArrow() {
        for (const auto* arrow : All<QuickActionArrow>())
            if (arrow->target) {
                game->ui.Tap(*arrow->target);
                return true;
            }
        return false;
    }
    // What a player does whom nobody leads any more.
    void LookAtQuest() {
        if (PressAny({"backButton", "closeButton"})) return;
        for (const auto& quest :
             game->game.Scene().Get<PlayerInventoryUpdate>().Held().All<QuestStatusProto>())
            if (Node* bubble = All<BottomLockupController>().at(0)->GetQuestBubbleObj(quest.uid())) {
                way += Screen() + ": quest " + quest.id() + "\n";
                return bubble->Get<Button>()->Clicked();
            }
    }
    void PlayUntil(const std::function<bool()>& condition, double most = 300) {
        double passed = 0;
        for (; !condition(); passed += 0.5) {
            if (passed > most) throw std::runtime_error("stuck after\n" + way + game->ui.Dump());
            const bool hasDone =
                PressAny({"customButton", "continueButton"}) || ThrowDice() || HarvestDice() ||
                FollowHand() || FollowArrow() ||
                PressAny({"actionButton", "results/nextButton", "results/quitButton", "collectButton",
                          "doneButton", "confirmButton", "openButton", "drawButton"});
            idle = hasDone ? 0 : idle + 1;
            if (idle > 8) LookAtQuest(), idle = 0;
            game->Run(0.5);
            if (restartsAfter && std::fmod(passed + 0.5, restartsAfter) == 0) Restart();
        }
    }

    // The phone runs out of power.
    void Restart() {
        game.reset();
        game = std::make_unique<StandIns::PlayedGame>(folder);
        game->LogIn({MainTutorialSteps::CORE_FTUE});
        way += "--- again\n";
    }
    ~FirstHourTest() override {
        game.reset();
        std::filesystem::remove_all(folder);
    }

    const std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("hour-" + std::to_string(getpid()));
    std::unique_ptr<StandIns::PlayedGame> game = std::make_unique<StandIns::PlayedGame>(folder);
    int idle = 0;
    double restartsAfter = 0;  // seconds of play; 0: never
    std::string way;
};

TEST_F(FirstHourTest, LeadsFromTheFirstBuildingToAGarden) {
    StandIns::TellStory(*game, 1);
    for (const char* next : {MainQuestIds.GET_ROLLING, MainQuestIds.HARVEST_DICE,
                             MainQuestIds.RESOURCE_GARDENS, MainQuestIds.CRAFTING_CARDS})
        PlayUntil([&] { return Holds(next); });
}

TEST_F(FirstHourTest, LeadsToTheFirstCraftedCard) {
    StandIns::TellStory(*game, 5);
    PlayUntil([&] { return Holds(MainQuestIds.VICTORY_POINTS); });
}
TEST_F(FirstHourTest, LeadsToTheFirstResearch) {
    StandIns::TellStory(*game, 8);
    PlayUntil([&] { return Holds(MainQuestIds.CONSTRUCTION); });
}

TEST_F(FirstHourTest, GoesOnWhereverItIsInterrupted) {
    StandIns::TellStory(*game, 1);
    restartsAfter = 16;
    for (const char* next :
         {MainQuestIds.GET_ROLLING, MainQuestIds.HARVEST_DICE, MainQuestIds.RESOURCE_GARDENS})
        PlayUntil([&] { return Holds(next); });
}

}  // namespace
}  // namespace Orvex
