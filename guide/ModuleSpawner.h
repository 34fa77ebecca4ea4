#pragma once

#include "engine/core/Flow.h"
#include "guide/QuestChainController.h"
#include "guide/TutorialDialogueTemplateController.h"
#include "guide/TutorialHandSequencer.h"
#include "guide/TutorialHighlightController.h"

namespace Orvex {

class Deals;
class InventoryApi;
class PlayerApi;

// What flows show and do, beside what everybody can. Each thing is there as long as the flow keeps it.
class ModuleSpawner : public Service {
public:
    using Display = TutorialDialogueTemplateController::DisplayType;

    // The guide says the text of that key; or somebody who stands in the world, of whom the box needs no
    // picture.
    Flow Dialogue(std::string key, Display display = Display::Continue, std::string button = "",
                  bool atTop = false, Ref<Figure> speaker = {});
    // What "(name)" and "<name>" mean in all that is said from now on.
    void SetParamValue(const std::string& name, std::string value);
    // Waits for a tap on what the player has read elsewhere.
    Flow Tap() { return Dialogue("", Display::ContinueNoDialogue); }

    // Of several the hand follows that with the highest priority.
    TutorialHand Hand(const TutorialTarget& target, float delay = 1, int priority = TutorialHand::kUsual);
    // Draws a line from one to the other, again and again.
    TutorialHand Swipe(const TutorialTarget& from, const TutorialTarget& to, float delay = 4);
    // Of several, the first at first: see TutorialHighlight::CycleTargets.
    TutorialHighlight Highlight(std::vector<HighlightTarget> targets);
    TutorialHighlight Highlight(Node& target) { return Highlight({HighlightTarget(target)}); }
    // A hand on the button until it is pressed.
    Flow Click(Button& button, float delay = 1);

    // Offers the package until the player has it, and shows what is in it.
    Flow Loot(std::string name, std::string key, std::string button, Ref<Figure> speaker = {});

private:
    // With its parameters, its marks and the player's nickname.
    std::string InitTags(std::string text) const;
    TutorialHand Show(std::function<void(TutorialHandSequencer&)> gesture,
                      int priority = TutorialHand::kUsual);
    Task<> Say(std::string key, Display display, std::string button, bool atTop, Ref<Figure> speaker);
    Task<> PointUntilClicked(Button& button, float delay);
    Task<> Offer(std::string name, std::string key, std::string button, Ref<Figure> speaker);
    template <class T>
    T& Add(int order);

    Inject<Node> _scene;
    Inject<InventoryApi> _inventoryApi;
    Inject<Deals> _deals;
    Inject<PlayerApi> _playerApi;
    const std::shared_ptr<PriorityRequester> _handWishes = std::make_shared<PriorityRequester>();
    std::vector<std::pair<std::string, std::string>> _paramValues;
    Ref<TutorialHandSequencer> _hand;
    Ref<TutorialHighlightController> _highlight;
    Ref<TutorialDialogueTemplateController> _dialogue;
};

}  // namespace Orvex
