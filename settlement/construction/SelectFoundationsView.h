#pragma once

#include "economy/cards/CardView.h"

namespace Orvex::PlatformAPI {
class LocalizationManager;
}

namespace Orvex {

class SettlementScene;

// The card that becomes a building next, and arrows and light at the plots where it could stand.
class SelectFoundationsView : public Component {
public:
    void Init(const Card::CardProto& card);
    void Hide() { _panel->Hide(); }
    void PointAt(std::span<Node* const> plots);

    void OnCreate() override { Hide(); }
    void OnDisable() override { Shine({}); }

private:
    void Shine(std::span<Node* const> plots);

    Inject<SettlementScene> _scene;
    Slot<Node> _arrows{this, "arrows"};
    Slot<Panel> _panel{this, "panel"};
    Slot<CardView> _card{this, "card"};
    Slot<Label> _title{this, "title"};
    Inject<PlatformAPI::LocalizationManager> _texts;
};

}  // namespace Orvex
