#include "standins/server/Settlement.h"

#include "rpc/gamemaster/BuildingEffects.h"
#include "rpc/gamemaster/ValueList.h"
#include "services/inventory/Currency.h"

namespace Orvex::StandIns {

using Building::BuildingEffect;
using Coordinates::HexFaceIndexProto;
using Coordinates::HexVertIndexProto;

static std::string Key(int x, int y, int z, const char* side = "") {
    return "[" + std::to_string(x) + "," + std::to_string(y) + "," + std::to_string(z) + side + "]";
}

std::string KeyOf(const HexFaceIndexProto& tile) { return Key(tile.x(), tile.y(), tile.z()); }
std::string KeyOf(const HexVertIndexProto& plot) {
    return Key(plot.x(), plot.y(), plot.z(), plot.side() ? ",R" : ",L");
}
std::string GuidOf(const HexVertIndexProto& plot) {
    return (plot.side() ? "RIGHT," : "LEFT,") + std::to_string(plot.x()) + "," + std::to_string(plot.y()) +
           "," + std::to_string(plot.z());
}
std::array<std::string, 6> Corners(const HexFaceIndexProto& tile) {
    const int x = tile.x(), y = tile.y(), z = tile.z();
    return {Key(x, y, z, ",L"),         Key(x, y, z, ",R"),         Key(x + 1, y, z - 1, ",L"),
            Key(x + 1, y - 1, z, ",L"), Key(x - 1, y + 1, z, ",R"), Key(x - 1, y, z + 1, ",R")};
}

Inventory::BuildingRewardsProto Apply(Player& player, const BuildingEffect& effect, int level) {
    Inventory::BuildingRewardsProto told;
    const int amount = EffectAmount(effect, level);
    const auto give = [&](Resource::ResourceType type) {
        player.Give(type, amount);
        AddAmount(*told.mutable_loot_package()->mutable_currencies(), type, amount);
    };
    switch (effect.effect_case()) {
        case BuildingEffect::kGrantVpEffect:
            player.GiveVictoryPoints(amount);
            break;
        case BuildingEffect::kGrantXpEffect:
        case BuildingEffect::kTimedGrantXpEffect:
            player.GiveExperience(amount);
            told.mutable_loot_package()->set_xp(amount);
            break;
        case BuildingEffect::kGrantResourceEffect:
            give(effect.grant_resource_effect().resource_type());
            break;
        case BuildingEffect::kTimedGrantResourceEffect:
            give(effect.timed_grant_resource_effect().resource_type());
            break;
        case BuildingEffect::kGrantAllResourcesEffect:
            for (int type = Resource::GRAIN; type <= Resource::ORE; ++type)
                give(Resource::ResourceType(type));
            break;
        case BuildingEffect::kTimedLootPackageEffect:
            player.GiveLoot(effect.timed_loot_package_effect().loot_package_id());
            break;
        default:
            break;
    }
    return told;
}

int Cooldown(const BuildingEffect& effect, int level) {
    return LevelValue(
        effect.has_timed_grant_resource_effect() ? effect.timed_grant_resource_effect().cooldown_at_level()
        : effect.has_timed_grant_xp_effect()     ? effect.timed_grant_xp_effect().cooldown_at_level()
                                                 : effect.timed_loot_package_effect().cooldown_at_level(),
        level);
}

}  // namespace Orvex::StandIns
