/*
 * Fills the card panel for choosing a plot and marks the offered plots with arrows and rays.
 * PointAt() replaces the whole set each time, so an empty span clears both.
 */
#include "settlement/construction/SelectFoundationsView.h"

#include "app/localization/LocalizationManager.h"
#include "settlement/construction/QuickActionArrow.h"
#include "settlement/scene/SettlementScene.h"

namespace Orvex {

void SelectFoundationsView::Init(const Card::CardProto& card) {
    _title->SetText(_texts->Format("Build {0}", _texts->Text(TitleOf(card))));
    _card->Show(card);
    _panel->Show();
}

void SelectFoundationsView::PointAt(std::span<Node* const> plots) {
    for (QuickActionArrow* arrow : _arrows->GetAllInChildren<QuickActionArrow>()) arrow->Destroy(false);
    for (Node* plot : plots) _arrows->Create<QuickActionArrow>().target = *plot;
    Shine(plots);
}

void SelectFoundationsView::Shine(std::span<Node* const> plots) {
    // Goes through all plots of the scene, so those missing from the list lose their rays.
    for (const BuildPlot* plot : _scene->Plots())
        if (std::ranges::count(plots, &plot->Host()))
            plot->Rays().ShowParticles();
        else
            plot->Rays().HideParticles();
}

}  // namespace Orvex
