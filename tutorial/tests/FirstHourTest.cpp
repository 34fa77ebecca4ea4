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
#include "quests/sidebar/SidebarController.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "settlement/construction/QuickActionArrow.h"
#include "standins/PlayedGame.h"
#include "standins/Story.h"

namespace Orvex {
namespace {

using Inventory::QuestStatusProto;

// A newcomer who does only what the hand, an arrow or words ask for.
struct FirstHourTest : testing::Test {
    ~FirstHourTest() override {
        played.reset();
        std::filesystem::remove_all(folder);
    }
    // On the same phone, wherever the game was left.
    void StartAgain(const std::vector<std::string>& known = {}) {
        way += "-- again\n";
        played.reset();
        played.emplace(folder);
        played->LogIn(known);
    }

    template <class T>
    std::vector<T*> All() {
        return played->game.loop.FindAll<T>();
    }
    template <class T>
    T& The() {
        return played->game.Scene().Get<T>();
    }
    bool Holds(const std::string& quest) {
        return The<PlayerInventoryUpdate>().Held().Find<QuestStatusProto>(quest);
    }
    bool Knows(const char* step) { return The<InventoryManager>().IsTutorialStepCompleted(step); }
    std::string Screen() { return The<ScreenHistoryManager>().CurrentScreenId(); }

    bool IsHome() { return Screen() == "WorldView" || Screen() == "Workshop"; }

    void Press(const std::string& part) {
        way += Screen() + ": " + part + "\n";
        played->ui.Press(part);
    }
    bool PressAny(std::initializer_list<const char*> buttons) {
        for (const char* button : buttons)
            if (played->ui.CanPress(button)) {
                Press(button);
                return true;
            }
        return false;
    }
    bool FollowHand() {
        for (const auto* hand : All<TutorialHandSequencer>()) {
            const Node* target = hand->Target();
            if (!target) continue;
            way += Screen() + ": " + target->Name() + "\n";
            played->ui.Tap(*target);
            return true;
        }
        return false;
    }
    bool ThrowDice() {
        for (DiceTossGame* screen : All<DiceTossGame>())
            for (const auto& die : screen->Dice())
                if (!die->IsThrown() && !played->ui.Visible("results")) {
                    played->Run(2);
                    auto& stage = *All<DiceStage>().at(0);
                    stage.Hand().ForceTarget(stage.Board().ToWorld(stage.Middle() + glm::vec3(0, 2, 0)));
                    played->ui.Drag(die->Host().Name(), {0, 350});
                    played->WaitUntil([&] { return !die || die->IsDone(); }, 20);
                    return true;
                }
        return false;
    }
    bool HarvestDice() {
        if (!played->ui.Visible("SettlementDiceHarvest/hint")) return false;
        played->Run(2);
        played->ui.Drag("throwArea", {0, 700});
        played->Run(3);
        return true;
    }
    bool FollowArrow() {
        for (const auto* arrow : All<QuickActionArrow>())
            if (arrow->target) {
                played->ui.Tap(*arrow->target);
                return true;
            }
        return false;
    }
    // Something new stands beside the map.
    bool FollowMark() {
        for (const SidebarBubble* bubble : All<SidebarBubble>()) {
            const Node* mark = bubble->Host().Find("mark");
            if (!mark || !mark->Active() || !played->ui.CanPress("SidebarBubble/button")) continue;
            way += Screen() + ": !\n";
            played->ui.Tap(bubble->button->Host());
            return true;
        }
        return false;
    }
    // Asked for a name, they type one.
    bool TellName() {
        if (!played->ui.CanPress("inputField") || !played->ui.Read("inputField").empty()) return false;
        played->ui.Type("inputField", "Freya");
        return true;
    }
    // What somebody speaks of or points at.
    bool FollowGuide() {
        return TellName() || PressAny({"customButton", "continueButton"}) || ThrowDice() || HarvestDice() ||
               FollowHand() || FollowArrow();
    }
    // The one thing to do next on a screen.
    bool GoOn() {
        return PressAny({"suggestedActionButton", "actionButton", "results/nextButton", "results/quitButton",
                         "collectButton", "openButton", "btnConfirm", "confirmPanel/saveButton",
                         "confirmButton", "doneButton", "drawButton", "saveButton", "confirmSaveButton"}) ||
               FollowMark() || PressAny({"closeButton"});
    }
    void PlayUntil(const std::function<bool()>& condition) {
        constexpr double kStep = 0.5, kPatience = 4, kLongest = 400;
        double passed = 0, idle = 0;
        for (; !condition(); passed += kStep) {
            if (passed > kLongest) {
                for (const auto& quest : The<InventoryManager>().MainQuests())
                    way += quest.Status.ShortDebugString() + "\n";
                throw std::runtime_error("stuck after\n" + way + played->ui.Dump());
            }
            idle = FollowGuide() || (idle > kPatience && GoOn()) ? 0 : idle + kStep;
            if (idle > 2 * kPatience && !IsHome()) {  // nothing more to do here
                way += Screen() + ": back\n";
                played->ui.Back();
                idle = 0;
            }
            played->Run(kStep);
            if (restartsAfter && std::fmod(passed + kStep, restartsAfter) == 0)
                StartAgain({MainTutorialSteps::CORE_FTUE});
        }
    }

    const std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("hour-" + std::to_string(getpid()));
    std::optional<StandIns::PlayedGame> played{std::in_place, folder};
    double restartsAfter = 0;  // seconds of play; 0: never
    std::string way;
};

TEST_F(FirstHourTest, LeadsFromTheFirstStartToARunningTown) {
    played->LogIn({});
    PlayUntil([&] { return Holds(MainQuestIds.GET_ROLLING); });
    PlayUntil([&] { return Holds(MainQuestIds.HARVEST_DICE); });
    PlayUntil([&] { return Holds(MainQuestIds.RESOURCE_GARDENS); });
    PlayUntil([&] { return Knows(MainTutorialSteps::CORE_FTUE_NAME_CHOSEN); });
    PlayUntil([&] { return Knows(MainTutorialSteps::SOLO_SETTLEMENT_PLACEMENT); });
    PlayUntil([&] { return Holds(MainQuestIds.CRAFTING_CARDS); });
    PlayUntil([&] { return Holds(MainQuestIds.VICTORY_POINTS); });
    PlayUntil([&] { return Knows(MainTutorialSteps::SOLO_SETTLEMENT_RELO); });
    PlayUntil([&] { return Screen() == "SettlementViewUiBuildResults"; });
}

TEST_F(FirstHourTest, LeadsToTheFirstResearch) {
    StandIns::TellStory(*played, 8);
    PlayUntil([&] { return Holds(MainQuestIds.CONSTRUCTION); });
}

TEST_F(FirstHourTest, GoesOnWhereverTheGameIsLeft) {
    played->LogIn({});
    for (const char* screen :
         {"FictionBridge", "WorldTutorial", "ChooseFaction", "SettlementViewUiBuildGrow", "DiceTossGame",
          "QuestStatus", "DevCardInventory", "SettlementDiceHarvest", "GpsUnlock", "CharacterCreation",
          "NameSelector", "PlaceSoloSettlement", "PlacePersonalParkPlayTile", "CraftCardView",
          "SoloSettlementRelocationTutorial"}) {
        PlayUntil([&] { return Screen() == screen; });
        played->Run(1);
        StartAgain();
    }
    PlayUntil([&] { return Screen() == "SettlementViewUiBuildResults"; });
}

TEST_F(FirstHourTest, GoesOnHoweverOftenItIsInterrupted) {
    StandIns::TellStory(*played, 1);
    restartsAfter = 24;
    for (const char* next :
         {MainQuestIds.GET_ROLLING, MainQuestIds.HARVEST_DICE, MainQuestIds.RESOURCE_GARDENS})
        PlayUntil([&] { return Holds(next); });
}

}  // namespace
}  // namespace Orvex
