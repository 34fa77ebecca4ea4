#pragma once

#include "engine/core/Scoped.h"
#include "engine/core/Task.h"
#include "protocol/Forward.h"
#include "settlement/board/Hex.h"

namespace Corvane::Platform::Mimeo {
class GameEntityManager;
}

namespace Orvex {

class BuildingApi;
class Deals;
class HarvestApi;
enum class Proof;
struct HarvestTables;
// What the player got, and which tiles and buildings gave it.
using TakeRewards = std::function<void(const Inventory::RewardsProto& all, const HarvestTables& tables)>;
class PingApi;
class PlayerInventoryUpdate;
class SettlementModel;

// What the player does in the open settlement, whatever its kind: the server works while the animation plays,
// then the player's holdings are read anew, and the model takes what has changed. Each ends with whether it
// was done. One at a time: a second one is refused at once. Errors are shown already.
class SettlementActions : public Service {
public:
    // The player is elsewhere and acts through a totem.
    bool IsTotemMode = false;

    bool Running() const { return _running; }
    // No answer came to the last one. It runs until the holdings tell whether it was done.
    bool IsLost() const { return _isLost; }

    Task<bool> Build(const HexVertIndex& plot, const std::string& cardUid, Task<> animation = {});
    // In a hometown one card makes the next level, for gold.
    Task<bool> Contribute(const HexVertIndex& plot, std::span<const std::string> cardUids,
                          Task<> animation = {});
    // Begins the next level of a faction's building, for one card and what that costs.
    Task<bool> Upgrade(const HexVertIndex& plot, const std::string& cardUid);
    Task<bool> ContributeToTownHall(std::span<const std::string> cardUids, Task<> animation = {});
    // A hometown's next tile costs gold, and there is only one.
    Task<bool> BuyTile(const HexFaceIndex& tile, int contributions, Task<> animation = {});
    // The faction's banner on an outpost, for the resources.
    Task<bool> BuildOutpost(Resource::CurrencyProto resources);
    // What a building has made, and what the dice bring. `take` gets it before the task ends.
    Task<bool> Collect(const HexVertIndex& plot, TakeRewards take);
    Task<bool> Harvest(int dice, bool hitGold, TakeRewards take);
    // The card comes back. Only in a hometown.
    Task<bool> Remove(const HexVertIndex& plot, Task<> animation = {});

    // Asks what others have done meanwhile.
    Task<> Refresh();

    void OnCreate() override;

private:
    struct SharedTown;
    struct Hometown;
    struct SoloTown;
    template <class Act>
    Task<bool> Here(Act act);
    template <class Call, class Store>
    Task<bool> Do(Call call, Task<> animation, Store store, Proof proof = Proof());

    Inject<BuildingApi> _buildings;
    Inject<Deals> _deals;
    Inject<HarvestApi> _harvests;
    Inject<PingApi> _ping;
    Inject<Corvane::Platform::Mimeo::GameEntityManager> _entities{Need::Optional};
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<SettlementModel> _model;
    bool _running = false, _awaitsReply = false, _isLost = false;
};

}  // namespace Orvex
