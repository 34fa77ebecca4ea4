#pragma once

#include <set>

#include "engine/core/Scoped.h"
#include "engine/core/Task.h"
#include "protocol/Forward.h"

namespace Orvex {

class CardApi;
class GameMasterTemplateUpdate;
class PlayerInventoryUpdate;
class SeasonUtility;

namespace PlatformAPI {
class LocalizationManager;
}

// The cards with which the player begins the next season. They stay chosen until that is joined, from
// whichever screen.
class SeasonStarters : public Service {
public:
    bool CanTake(const Card::CardProto& card) const;
    const std::set<std::string>& Chosen() const { return _chosen; }
    // How many there can be.
    size_t Most() const;
    // Takes it along or leaves it here.
    void Toggle(const std::string& card);

    // Asks whoever could still choose more. False if they want to.
    Task<bool> IsSure(Scoped& asker);
    Task<bool> Join();

private:
    Inject<CardApi> _cards;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<PlatformAPI::LocalizationManager> _texts;
    Inject<SeasonUtility> _season;
    std::set<std::string> _chosen;
};

}  // namespace Orvex
