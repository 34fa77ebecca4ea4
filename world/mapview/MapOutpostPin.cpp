/*
 * One pin on the world map, styled by whether its outpost is active. The map controller places it
 * and later tells it through UpdateAmount how many pins it stands for; 0 goes with hiding it.
 */
#include "world/mapview/MapOutpostPin.h"

#include "engine/ui/Tweens.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "services/player/IPlayer.h"

namespace Orvex {

void MapOutpostPin::OnCreate() {
    _canvasGroup = Host().GetOrAdd<CanvasGroup>();
    _outpostButton->Clicked.Add(*this, [this] {
        // A pin that stands for several has no single settlement to show, so its tap does nothing.
        if (_amount == 1) Pressed.Run(*this);
    });
    UpdateAmount(1, true);
}

void MapOutpostPin::Init(const Inventory::SettlementPlayerDataProto& settlement, glm::vec2 place) {
    _settlement = settlement;
    _place = place;
    Host().AsRect()->SetAnchoredPosition(place);
    static constexpr const char* kFactions[] = {"pin", "pin wolfPin", "pin bearPin", "pin eaglePin"};
    const bool isActive = settlement.outpost_info().active();
    // The faction's number is the index here, so the order of kFactions has to follow that of the
    // factions.
    _outpostButton->SetStyle(isActive ? kFactions[Scope().Get<IPlayerApi>().PlayerFaction()] : "pin fogPin");
    _outpostButton->SetIcon(isActive ? "outpost" : "flag");
}

void MapOutpostPin::UpdateAmount(int amount, bool show) {
    _amount = amount;
    _textAmount->Show(amount > 1);
    _textAmount->SetText(std::to_string(amount));
    _canvasGroup->SetBlocksTouches(show);
    Fade(*_canvasGroup, show ? 1 : 0, 0.25f);
}

}  // namespace Orvex
