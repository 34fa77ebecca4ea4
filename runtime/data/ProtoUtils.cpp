/*
 * Turns the contents of protocol messages into texts, icons and decisions for the player, and adds
 * rewards together. A level's text is built from its extra space and then from its features, each
 * worded by FeatureToUpgradeString. Resource icons rest on one table: ConvertResourceTypeToSprite
 * hands out its tags, and AddResourceSprites registers the pictures under the numbers in those
 * tags, so it has to run before such a text is drawn.
 */
#include "runtime/data/ProtoUtils.h"

#include "engine/device/Device.h"
#include "engine/paint/Sprite.h"
#include "engine/text/EnumNames.h"
#include "engine/text/Format.h"
#include "engine/ui/Ui.h"
#include "protocol/chat/Chat.pb.h"
#include "protocol/gamemaster/HexLevel.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/social/Social.pb.h"
#include "protocol/world/SettlementInfo.pb.h"
#include "runtime/messages/Message.h"
#include "runtime/text/Highlights.h"

namespace Orvex::ProtoUtils {

std::string FriendName(TextSource& texts, int32_t friendLevel) {
    static constexpr const char* kKeys[] = {"Unknown",   "Stranger",    "Friends",
                                            "Companion", "Good friend", "Best friend"};
    // The limits match the six keys, so a level of 9 gives the last name and -1 the first instead
    // of reading outside the array.
    return texts.Text(kKeys[std::clamp(friendLevel, 0, 5)]);
}

std::string LevelProtoToFeatureString(TextSource& texts, const Level::LevelProto& level) {
    const auto& rewards = level.level_rewards();
    std::string lines;
    for (auto [space, key] : {std::pair(rewards.resource_space(), "Resource space"),
                              {rewards.card_space(), "Card space"},
                              {rewards.quest_space(), "Quest space"}})
        if (space > 0) lines += Format("{0} <size=120%>+<b>{1}</b></size>\n", texts.Text(key), space);

    // A feature without a text comes back as its enum name, such as BASE_FEATURES. The underscore
    // gives it away and its line is left out; a bare number like 99 has none and stays.
    for (int unlocked : rewards.unlocked_features())
        if (const std::string feature = FeatureToUpgradeString(texts, unlocked);
            feature.find('_') == feature.npos)
            lines += feature + "\n";
    return lines;
}

std::string FeatureToUpgradeString(TextSource& texts, int feature) {
    // Some are announced as new, the others by their name alone.
    static constexpr struct {
        Feature::Feature feature;
        const char* key;
        bool isNew;
    } kFeatures[] = {
        {Feature::DAILY_ACTION_FEATURES, "Daily actions", true},
        {Feature::NPC_FEATURES, "Characters with their trades and quests", true},
        {Feature::MESSAGE_FEATURES, "Inbox", false},
        {Feature::PERSONAL_SETTLEMENT_FEATURES, "Your own hometown", true},
        {Feature::GUILD_FEATURES, "Guilds", true},
        {Feature::REGIONAL_CHAT_FEATURES, "Regional chat", false},
    };
    for (const auto& [known, key, isNew] : kFeatures)
        if (known == feature) {
            // Highlights are swapped in the pattern alone, before the name goes in, so markup
            // within the name is left as it is.
            const std::string pattern = isNew ? SwapHighlights(texts.Text("New: <b>{0}</b>")) : "<b>{0}</b>";
            return FormatForeign(pattern, texts.Text(key));
        }
    return EnumText(Feature::Feature(feature));
}

void Add(Inventory::RewardsProto& reward, const Inventory::RewardsProto& other) {
    // The first currencies are copied whole, including fields that the sum below does not cover.
    // Once both sides have some, only the seven listed fields grow: adding gold 2 and road 5 twice
    // to an empty reward gives gold 4 but road 5.
    if (!reward.has_currencies() && other.has_currencies()) {
        *reward.mutable_currencies() = other.currencies();
    } else if (other.has_currencies()) {
        auto& sum = *reward.mutable_currencies();
        const auto& more = other.currencies();
        sum.set_grain(sum.grain() + more.grain());
        sum.set_lumber(sum.lumber() + more.lumber());
        sum.set_wool(sum.wool() + more.wool());
        sum.set_brick(sum.brick() + more.brick());
        sum.set_ore(sum.ore() + more.ore());
        sum.set_gold(sum.gold() + more.gold());
        sum.set_research(sum.research() + more.research());
    }
    reward.set_xp(reward.xp() + other.xp());
    reward.set_vp(reward.vp() + other.vp());
    if (!reward.has_treasure_map() && other.has_treasure_map())
        *reward.mutable_treasure_map() = other.treasure_map();
    // Appends the cards, so the same card added twice is there twice.
    reward.mutable_dev_cards()->MergeFrom(other.dev_cards());
}

struct ResourceSprite {
    std::string_view tag, icon;
    // Cuts off the eight characters of "<sprite=" and the closing bracket: "<sprite=15>" has 11
    // characters, which leaves 2, "15". A tag shorter than eight characters would make substr
    // throw.
    std::string Number() const { return std::string(tag.substr(8, tag.size() - 9)); }
};
// A row's index is the number of its resource type, so rows must stay in the order of the enum.
// The empty row holds the place of 0.
static constexpr ResourceSprite kSprites[] = {
    {},
    {"<sprite=15>", "grain"},
    {"<sprite=7>", "lumber"},
    {"<sprite=14>", "wool"},
    {"<sprite=8>", "brick"},
    {"<sprite=16>", "ore"},
    {"<sprite=1>", "researchPoint"},
    {"<sprite=9>", "coin"},
};

std::string_view ConvertResourceTypeToSprite(Resource::ResourceType resource) {
    // As size_t a negative value becomes huge, so this one comparison keeps out both ends.
    return size_t(resource) < std::size(kSprites) ? kSprites[resource].tag : "";
}

void AddResourceSprites() {
    // Icons that can't be found are passed over, and their numbers stay unregistered.
    for (const ResourceSprite& sprite : kSprites)
        if (const Sprite* icon = FindSprite(sprite.icon)) AddSprite(sprite.Number(), *icon);
}

Chat::FriendDisplayDataProto GetFriendDisplayDataProto(
    const Corvane::Platform::Protos::PlayerSummaryProto& player) {
    Chat::FriendDisplayDataProto shown;
    ParseMessage(player.public_data(), shown);
    return shown;
}

bool CanContributeToPersonalTile(const Rpc::HexTileProto* tile, int32_t playerLevel) {
    // The tile's own level is enough; without a tile the answer is no.
    return tile && playerLevel >= tile->level();
}

void OpenNavigationToLatLng(Device& device, double latitude, double longitude) {
    // The invariant culture keeps the decimal point. A comma from the player's language would run
    // into the one that parts latitude from longitude.
    const std::string place =
        Format(Culture::Invariant(), "{0:0.#######},{1:0.#######}", latitude, longitude);
    device.OpenUrl("geo:" + place + "?q=" + place);
}

}  // namespace Orvex::ProtoUtils
