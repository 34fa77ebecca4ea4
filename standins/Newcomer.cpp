/*
 * Plays the game through its user interface, one step for each call of Play. A step comes from
 * FollowGuide, or from GoOn once nothing has guided the player for a while; after a longer wait
 * the back button is used. The helpers that return a bool say whether they did something, which
 * ends the chain of attempts and sets _idle back to 0. Most steps are also written into way, with
 * the screen they were taken on.
 */
#include "standins/Newcomer.h"

#include "app/screens/ScreenHistoryManager.h"
#include "dice/ThrowController.h"
#include "guide/TutorialDialogueTemplateController.h"
#include "guide/TutorialHandSequencer.h"
#include "minigames/dicetoss/DiceMinigameDiceController.h"
#include "minigames/dicetoss/DiceTossGame.h"
#include "minigames/island/DiceStage.h"
#include "quests/sidebar/SidebarController.h"
#include "settlement/construction/QuickActionArrow.h"
#include "standins/PlayedGame.h"

namespace Orvex::StandIns {

template <class T>
std::vector<T*> Newcomer::All() const {
    return _played->game.loop.FindAll<T>();
}
std::string Newcomer::Screen() const {
    return _played->game.Scene().Get<ScreenHistoryManager>().CurrentScreenId();
}

void Newcomer::Press(const std::string& part) {
    // Written before the press, which may lead to another screen.
    way += Screen() + ": " + part + "\n";
    _played->ui.Press(part);
}
// The order of the names is their priority, and one button at most is pressed.
bool Newcomer::PressAny(std::initializer_list<const char*> buttons) {
    for (const char* button : buttons)
        if (_played->ui.CanPress(button)) {
            Press(button);
            return true;
        }
    return false;
}

void Newcomer::Read() {
    constexpr double kLetters = 60;
    // Time passes in proportion to the text: with reads at 3, a text of 120 letters takes 3 * 120
    // / 60 = 6 seconds. If several guides are there, their times add up.
    for (const auto* guide : All<TutorialDialogueTemplateController>())
        if (const Node* text = guide->Host().Find("text"))
            _played->Run(reads * double(text->Get<Label>()->Layout().PlainText().size()) / kLetters);
}
bool Newcomer::Listen() {
    for (const char* button : {"customButton", "continueButton"}) {
        if (!_played->ui.CanPress(button)) continue;
        if (reads > 0) Read();
        // Asked again, because the dialogue may have moved on while it was being read. The step
        // counts as done either way.
        if (_played->ui.CanPress(button)) Press(button);
        return true;
    }
    return false;
}
bool Newcomer::FollowHand() {
    for (const auto* hand : All<TutorialHandSequencer>()) {
        const Node* target = hand->Target();
        if (!target) continue;
        // The name is noted first, since the tap may change the screen or remove the target.
        way += Screen() + ": " + target->Name() + "\n";
        _played->ui.Tap(*target);
        return true;
    }
    return false;
}
bool Newcomer::ThrowDice() {
    for (DiceTossGame* screen : All<DiceTossGame>())
        for (const auto& die : screen->Dice())
            if (!die->IsThrown() && !_played->ui.Visible("results")) {
                _played->Run(2);
                auto& stage = *All<DiceStage>().at(0);
                // The offset is added in the board's own coordinates and only then turned into
                // world ones, so it follows the board wherever that stands.
                stage.Hand().ForceTarget(stage.Board().ToWorld(stage.Middle() + glm::vec3(0, 2, 0)));
                _played->ui.Drag(die->Host().Name(), {0, 350});
                // An empty die counts as done, as it may go away during the wait.
                _played->WaitUntil([&] { return !die || die->IsDone(); }, 20);
                // Leaves after one die, so the loops don't go on over lists that the throw may
                // have changed. The next die waits for another call.
                return true;
            }
    return false;
}
bool Newcomer::HarvestDice() {
    if (!_played->ui.Visible("SettlementDiceHarvest/hint")) return false;
    _played->Run(2);
    _played->ui.Drag("throwArea", {0, 700});
    _played->Run(3);
    return true;
}
bool Newcomer::FollowArrow() {
    for (const auto* arrow : All<QuickActionArrow>())
        if (arrow->target) {
            _played->ui.Tap(*arrow->target);
            return true;
        }
    return false;
}
// Something new stands beside the map.
bool Newcomer::FollowMark() {
    for (const SidebarBubble* bubble : All<SidebarBubble>()) {
        const Node* mark = bubble->Host().Find("mark");
        if (!mark || !mark->Active() || !_played->ui.CanPress("SidebarBubble/button")) continue;
        way += Screen() + ": !\n";
        _played->ui.Tap(bubble->button->Host());
        return true;
    }
    return false;
}
// Asked for a name, they type one.
bool Newcomer::TellName() {
    // Only an empty field is filled. Otherwise this would succeed on each call, and as the first
    // in FollowGuide it would keep the other steps from ever being tried.
    if (!_played->ui.CanPress("inputField") || !_played->ui.Read("inputField").empty()) return false;
    _played->ui.Type("inputField", "Freya");
    return true;
}

bool Newcomer::FollowGuide() {
    // The first success ends the chain. Dialogue goes before dice, hands and arrows, so words are
    // dealt with before what they may point to.
    return TellName() || PressAny({"checkSettings/settingsButton"}) || Listen() || ThrowDice() ||
           HarvestDice() || FollowHand() || FollowArrow();
}
bool Newcomer::GoOn() {
    // closeButton comes last, after the marks beside the map, so a screen is closed only when it
    // offers none of the other steps.
    return PressAny({"okButton", "passengerButton", "suggestedActionButton", "actionButton",
                     "results/nextButton", "results/quitButton", "collectButton", "openButton", "btnConfirm",
                     "confirmPanel/saveButton", "confirmButton", "doneButton", "drawButton",
                     "NameSelector/saveButton", "saveButton", "confirmSaveButton"}) ||
           FollowMark() || PressAny({"closeButton"});
}

void Newcomer::Play() {
    constexpr double kPatience = 4;
    // With looks at 0.5, nine calls without a step bring _idle to 4.5, and the tenth is the first
    // to try GoOn. looks has to be above 0, or neither _idle nor the time at the end of Play would
    // advance.
    _idle = FollowGuide() || (_idle > kPatience && GoOn()) ? 0 : _idle + looks;
    const std::string screen = Screen();
    // Reached on the 17th idle call in a row, at 8.5. On the two screens named here there is no
    // going back; _idle grows on and GoOn is tried each time.
    if (_idle > 2 * kPatience && screen != "WorldView" && screen != "Workshop") {  // nothing more to do here
        way += screen + ": back\n";
        _played->ui.Back();
        _idle = 0;
    }
    _played->Run(looks);
}

}  // namespace Orvex::StandIns
