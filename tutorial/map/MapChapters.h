#pragma once

#include "app/screens/ScreenSignals.h"
#include "tutorial/lessons/Lessons.h"

namespace Orvex {

class Deals;
class InventoryApi;
class InventoryManager;
class MapMoments;
class PlayerApi;
class PlayerInventoryUpdate;

inline constexpr ScreenId<> kRelocationTutorial{"SoloSettlementRelocationTutorial"};

// Which lesson is due when the player comes to the map; null for none. A settlement is only placed by whoever
// has its card.
const char* NextChapter(const std::function<bool(const char*)>& canStart, bool hasSettlementCard);

// The first time outside: who the player is, where their town stands, and what the map tells them.
class MapChapters : public Lessons {
public:
    void OnCreate() override;

private:
    const char* Next() const;
    bool HoldsSettlementCard() const;
    bool CanGetSettlementCard() const;
    bool IsNameless() const;

    Task<> Play();
    Task<> MeetPlayer();
    Task<> AskName();
    Task<> PlaceSettlement();
    Task<> ExplainMap();
    Task<> ExplainMoves();

    Inject<Deals> _deals;
    Inject<InventoryApi> _inventoryApi;
    Inject<InventoryManager> _inventoryManager;
    Inject<MapMoments> _moments;
    Inject<PlayerApi> _playerApi;
    Inject<PlayerInventoryUpdate> _inventory;
};

}  // namespace Orvex
