#pragma once

#include "engine/core/Scoped.h"
#include "protocol/Forward.h"
#include "rpc/PingApi.h"
#include "world/objects/MapEntity.h"

namespace Corvane::Platform::Mimeo {
class GameEntityManager;
}

namespace Orvex {

class GameMasterTemplateUpdate;
class PlayerInventoryUpdate;

enum class PoiType { Settlement, ResourceCenter };

inline constexpr const char* kSoloSettlement = "SOLO_SETTLEMENT";
inline constexpr const char* kPersonalSettlement = "PERSONAL_SETTLEMENT";

// Whether a place can be harvested now, and if not, how long that takes. Tutorials bind their own.
struct IPoiDepletedTimer {
    virtual ~IPoiDepletedTimer() = default;
    virtual bool IsHarvestable(PoiType poiType, const std::string& uid) = 0;
    virtual int64_t CooldownTimeRemaining(const std::string& uid, bool isResourceCenter) = 0;  // seconds
    virtual float CooldownProgress(const std::string& uid, bool isResourceCenter) = 0;         // from 0 to 1
    virtual bool ReachedMaxDailyHarvest(const std::string& uid) = 0;
    // The place whose screen is open: what the server says of it from now on counts before the map.
    virtual void Setup(MapEntity entity) = 0;
};

// Goes by the player's records of harvests; the boosts are those of the place that is asked for.
class PoiDepletedTimer : public Service, public IPoiDepletedTimer {
public:
    void OnCreate() override;

    bool IsHarvestable(PoiType poiType, const std::string& uid) override;
    int64_t CooldownTimeRemaining(const std::string& uid, bool isResourceCenter) override;
    float CooldownProgress(const std::string& uid, bool isResourceCenter) override;
    bool ReachedMaxDailyHarvest(const std::string& uid) override;
    void Setup(MapEntity entity) override { _entity = std::move(entity); }

    bool IsBoostActive(const std::string& uid, Modifier::ModifierType type) const;

private:
    const Inventory::HarvestedPoiProto* RecordOf(const std::string& uid) const;
    int32_t FullCooldown(const std::string& uid, bool isResourceCenter) const;

    Inject<PlayerInventoryUpdate> _inventory;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<Corvane::Platform::Mimeo::GameEntityManager> _entities{Need::Optional};
    MapEntity _entity;
};

}  // namespace Orvex
