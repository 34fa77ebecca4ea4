#pragma once

#include "engine/ui/Widgets.h"
#include "runtime/math/LatLng.h"

namespace Orvex {
class GameMasterTemplateUpdate;
}
namespace Orvex::Rpc {
class StrategyResourceCenterProto;
class StrategySettlement;
}  // namespace Orvex::Rpc

namespace Orvex {

// What the player looks for on the map.
enum class PinFilter {
    All,
    Ore,
    Grain,
    Wool,
    Brick,
    Lumber,
    ResourceCenters,
    Settlements,
    FabledSettlements
};

// A place on the strategy map.
class StrategyMapPin : public Component {
public:
    enum class EntityTypes { Settlement, ResourceCenter, SoloSettlement, PersonalSettlement };
    struct Settings {
        std::string Id, Name;
        EntityTypes EntityType{};
        LatLng Location;
        bool Discovered = true;
        std::shared_ptr<const Rpc::StrategySettlement> SettlementData = nullptr;
        std::shared_ptr<const Rpc::StrategyResourceCenterProto> ResourceCenterData = nullptr;
    };
    // How a pin looks; the first row that fits.
    struct Look {
        std::string icon;
        const char* style;
    };
    static Look LookOf(const Settings& settings);
    // Resource centers that are looked for have been seen before. The player's own places always pass.
    static bool Passes(const Settings& settings, PinFilter filter);

    // A Fabled Harvest at a settlement.
    struct Harvest {
        enum State { None, NotStarted, Started, Finished } state = None;
        int64_t until = 0;  // the next state
        int difficulty = 0;
    };
    static Harvest HarvestAt(const Settings& settings, int64_t now, int64_t duration);

    void Show(const Settings& settings);
    void SetPicked(bool picked);

    void OnUpdate() override;

private:
    void ShowHarvest();

    Slot<Picture> _face{this, "face"}, _fabled{this, "fabled"};
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Settings _pin;
    Harvest _harvest;
};

}  // namespace Orvex
