#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "protocol/Forward.h"

namespace Engine {
class Device;
class TextSource;
}  // namespace Engine

// What messages say, as texts for the player.
namespace Orvex::ProtoUtils {

// From 0 for strangers to 5; higher levels have the name of the last.
std::string FriendName(Engine::TextSource& texts, int32_t friendLevel);
// What a level grants, one line each, as markup.
std::string LevelProtoToFeatureString(Engine::TextSource& texts, const Level::LevelProto& level);

// One unlocked feature as markup; one without a text gives its name, or its number if it has none.
std::string FeatureToUpgradeString(Engine::TextSource& texts, int feature);

// Adds up the five goods, gold and research, experience, points and cards; a map only if there is none yet.
void Add(Inventory::RewardsProto& reward, const Inventory::RewardsProto& other);

// A resource's icon inside a text; empty for all that has none.
std::string_view ConvertResourceTypeToSprite(Resource::ResourceType resource);
// Gives texts the icons that they call by number.
void AddResourceSprites();

// What a player shows of himself; empty when he shows nothing or it can't be read.
Chat::FriendDisplayDataProto GetFriendDisplayDataProto(
    const Corvane::Platform::Protos::PlayerSummaryProto& player);

// Whether the player may build on a tile of his own settlement.
bool CanContributeToPersonalTile(const Rpc::HexTileProto* tile, int32_t playerLevel);

void OpenNavigationToLatLng(Engine::Device& device, double latitude, double longitude);

}  // namespace Orvex::ProtoUtils
