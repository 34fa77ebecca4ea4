#pragma once

#include "engine/core/Node.h"
#include "tutorial/offline/PreparedAnswers.h"

namespace Engine {
class StoredSettings;
}

namespace Orvex {

class CardApi;
class GameMasterTemplateUpdate;
class IWorldViewFactory;
class PlayerApi;
class PlayerInventoryUpdate;
class ScreenHistoryManager;

// Somebody with a few goods and two cards, for whom every place is ripe, and a town called "mock" that has
// just begun.
class OfflineWorldAnswers : public PreparedAnswers {
public:
    static constexpr const char *kTown = "mock", *kCenter = "mockCenter";
    OfflineWorldAnswers();
    static Rpc::Entity Town();
    static Rpc::Entity Center();
};

// For developers: the world by itself, without the server. `scene OfflineWorld`
class OfflineWorld : public Component {
public:
    void OnStart() override { Begin(); }

private:
    Task<> Begin();
    Inject<CardApi> _cards;
    Inject<GameMasterTemplateUpdate> _settings;
    Inject<IWorldViewFactory> _world;
    Inject<PlayerApi> _player;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<ScreenHistoryManager> _screens;
    Inject<StoredSettings> _stored;
};

}  // namespace Orvex
