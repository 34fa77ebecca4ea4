#pragma once

#include "engine/core/Node.h"
#include "tutorial/offline/PreparedAnswers.h"

namespace Orvex {

class CardApi;
class IWorldViewFactory;
class PlayerApi;
class PlayerInventoryUpdate;

// Somebody with a few goods and two cards, for whom every place is ripe, and a town called "mock" that has
// just begun.
class OfflineWorldAnswers : public PreparedAnswers {
public:
    static constexpr const char* kTown = "mock";
    OfflineWorldAnswers();
    static Rpc::Entity Town();
};

// For developers: the world by itself, without the server. `scene OfflineWorld`
class OfflineWorld : public Component {
public:
    void OnStart() override { Begin(); }

private:
    Task<> Begin();
    Inject<CardApi> _cards;
    Inject<IWorldViewFactory> _world;
    Inject<PlayerApi> _player;
    Inject<PlayerInventoryUpdate> _inventory;
};

}  // namespace Orvex
