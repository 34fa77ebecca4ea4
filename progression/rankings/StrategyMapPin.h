#pragma once

#include "engine/ui/Widgets.h"
#include "runtime/math/LatLng.h"

namespace Orvex::Rpc {
class StrategyResourceCenterProto;
class StrategySettlement;
}  // namespace Orvex::Rpc

namespace Orvex {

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

    void Show(const Settings& settings);
    void SetPicked(bool picked);

private:
    Slot<Picture> _face{this, "face"};
    Slot<Element> _fabled{this, "fabled"};
};

}  // namespace Orvex
