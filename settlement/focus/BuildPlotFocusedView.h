#pragma once

#include "settlement/focus/BuildingContributionQuickSelect.h"
#include "settlement/focus/BuildingPanel.h"

namespace Orvex {

// The panel of a free plot. The player pages through the cards, sees each as a building on the plot, puts one
// in and builds; at home that costs gold.
class BuildPlotFocusedView : public BuildingPanel {
public:
    void OnCreate() override;
    void OnOpen(const InFocus& plot) override;
    void OnDestroy() override;

private:
    void Initialize(const std::string& suggestedCardId);
    // For the card that shows now.
    void Reinitialize();
    void ShowCard(const Card::CardProto& card);
    void ShowNoCard();
    // Why it can't stand here; empty when it can.
    std::string WhyInvalid(const Card::CardProto& card) const;
    void PreviewBuilding(const Building::BuildingProto& building);
    void StopBuildingPreview();

    const std::vector<const Card::CardProto*>& Cards() const;
    const Card::CardProto* Card() const override;
    void OnNavigate(bool isLeft);
    void OnQuickSelectBuild(const QuickSelectBuild& signal);

    void OnCollectFlyingCardsComplete() override { Finish(); }
    void OnQuickSelectClicked() override;
    Task<> Finish();

    Slot<Label> _invalidBuild{this, "invalidBuild"};
    Slot<Button> _navigateLeftButton{this, "navigateLeftButton"},
        _navigateRightButton{this, "navigateRightButton"};

    HexVertIndex _index;
    int _suggestedIndex = 0;
};

}  // namespace Orvex
