/*
 * Sets up the town's screen for the tutorial and hands it the build button and the plots. Begin
 * must come first, since Arrange and CanBuild use the button it stores.
 */
#include "settlement/screen/IntroTutorialTown.h"

#include "guide/IntroTutorial.h"
#include "guide/ModuleSpawner.h"
#include "guide/TutorialSignals.h"
#include "services/inventory/CraftingUtility.h"
#include "settlement/map/SettlementMarker.h"
#include "settlement/scene/SettlementScene.h"

namespace Orvex {

void IntroTutorialTown::Begin(Button& buildButton, std::vector<Ref<Node>> others) {
    _buildButton = buildButton;
    _others = std::move(others);
    _scene->CanFocus = false;
    Arrange();
    On<SetTapEnabled>([this] { _hint = _guide->Click(*_buildButton); });
    On<TutorialSignals::ShowEmptyScreen>([this] {
        _isEmpty = true;
        Arrange();
    });
    // Goes out after the listeners above are in place, so that an answer fired at once is heard.
    Fire(TutorialSignals::DetectedTutorialStart{.BuildButton = _buildButton});
    for (BuildPlot* plot : _scene->Plots())
        Fire(TutorialSignals::DetectedTutorialStart{.BuildPlot = plot->Host()});
}

void IntroTutorialTown::Arrange() {
    for (const Ref<Node>& other : _others) other->SetActive(false);
    _buildButton->Show(!_isEmpty);
}

bool IntroTutorialTown::CanBuild() {
    _hint.Stop();
    const bool canBuild = !_crafting->ResearchedBuildingCards().empty();
    _buildButton->SetInteractable(canBuild);
    // Without a researched building card the button is disabled, too. Once the second building
    // stands it stays usable, though the answer is no.
    return canBuild && !_tutorial->ConstructedSecondBuilding();
}

}  // namespace Orvex
