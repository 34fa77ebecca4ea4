/*
 * Collects the reasons for hiding things on the map and applies them. Sight turns pairs of signals
 * into bits and runs Changed; each HideWhenPOIOpens then works out afresh whether a reason that it
 * minds still holds.
 */
#include "world/scene/HideWhenPOIOpens.h"

#include "world/WorldSignals.h"

namespace Orvex {

void Sight::OnCreate() {
    // Subscribed ahead of the Watch calls, because setting kPlaceOpen runs Refresh, which reads
    // the opened node.
    On<SettlementOpened>([this](const SettlementOpened& signal) { _opened = signal.Transform; });
    On<ResourceCenterOpened>([this](const ResourceCenterOpened& signal) { _opened = signal.Transform; });
    On<NPCStoreOpened>([this](const NPCStoreOpened& signal) { _opened = signal.Transform; });
    Watch<SettlementOpened, SettlementClosed>(kPlaceOpen);
    Watch<NPCStoreOpened, NPCStoreClosed>(kPlaceOpen);
    Watch<ResourceCenterOpened, ResourceCenterClosed>(kPlaceOpen);
    Watch<PlacementOpened, PlacementClosed>(kPlacing);
    Watch<TotemModeActivated, TotemModeDeactivated>(kTotemMode);
    Watch<MiniGameStarted, MiniGameEnded>(kMiniGame);
    Watch<MapStageOpened, MapStageClosed>(kStage);
    Watch<ServerOverspeedBegin, ServerOverspeedEnd>(kOverspeed);
    On<HideAllPOIs>([this](const HideAllPOIs& signal) {
        _groups |= signal.PoiTypeMask;
        Set(kGroup, _groups);
    });
    // With groups 1 and 4 hidden, showing 4 leaves 1, so kGroup goes on holding.
    On<ShowAllPOIs>([this](const ShowAllPOIs& signal) {
        _groups &= ~signal.PoiTypeMask;
        Set(kGroup, _groups);
    });
}

void Sight::Set(int reason, bool holds) {
    _reasons = holds ? _reasons | reason : _reasons & ~reason;
    // Runs even if no bit changed, since the hidden groups may differ while kGroup stays set.
    Changed.Run();
}

void HideWhenPOIOpens::OnCreate() { _sight->Changed.Add(*this, &HideWhenPOIOpens::Refresh); }

void HideWhenPOIOpens::Refresh() {
    int mine = minds;
    // An open place below this node must not vanish with it.
    if (const Node* opened = _sight->Opened(); opened && opened->IsBelow(Host())) mine &= ~kPlaceOpen;
    if (!(_sight->GroupsHidden() & PoiType)) mine &= ~kGroup;
    (Target ? *Target : Host()).SetActive(!_hidden && !_sight->Holds(mine));
}

}  // namespace Orvex
