#include "standins/server/Player.h"

#include "services/inventory/Currency.h"
#include "services/inventory/HoldingKeys.h"

namespace Orvex::StandIns {
namespace {

using namespace google::protobuf;
using namespace HoldingKeys;
using namespace Inventory;
using Resource::CurrencyProto;
using Resource::ResourceType;

void SetId(Message& message, const FieldDescriptor* field, const std::string& id) {
    const Reflection& fields = *message.GetReflection();
    if (!field) return;
    switch (field->type()) {
        case FieldDescriptor::TYPE_BOOL:
            return fields.SetBool(&message, field, true);
        case FieldDescriptor::TYPE_ENUM:
            return fields.SetEnumValue(&message, field, std::stoi(id));
        case FieldDescriptor::TYPE_UINT64:
            return fields.SetUInt64(&message, field, std::stoull(id));
        default:
            return fields.SetString(&message, field, id);
    }
}

// The place of a record in the inventory, or -1.
int IndexOf(const Account& account, const FieldDescriptor& item, const std::string& id) {
    const Reflection& items = *OrvexInventoryItemProto::default_instance().GetReflection();
    const FieldDescriptor* idField = IdField(item);
    for (int i = 0; i < account.inventory_size(); ++i)
        if (const OrvexInventoryItemProto& held = account.inventory(i).item();
            held.type_case() == item.number() && IdOf(items.GetMessage(held, &item), idField) == id)
            return i;
    return -1;
}

// All between keep their order.
void Move(RepeatedPtrField<Holding>& list, int from, int to) {
    for (; from < to; ++from) list.SwapElements(from, from + 1);
    for (; from > to; --from) list.SwapElements(from, from - 1);
}

void Add(CurrencyProto& balances, const CurrencyProto& amounts, int sign = 1) {
    for (int type = 1; type < Resource::ResourceType_ARRAYSIZE; ++type)
        AddAmount(balances, ResourceType(type), sign * Amount(amounts, ResourceType(type)));
}

// The spaces of a loot package or a level.
template <class Spaces>
void AddSpaces(LimitsProto& limits, const Spaces& spaces) {
    limits.set_resource_limit(limits.resource_limit() + spaces.resource_space());
    limits.set_dev_card_limit(limits.dev_card_limit() + spaces.card_space());
    limits.set_quest_limit(limits.quest_limit() + spaces.quest_space());
    limits.set_badge_limit(limits.badge_limit() + spaces.badge_space());
    limits.set_minigame_card_limit(limits.minigame_card_limit() + spaces.minigame_card_space());
    limits.set_token_limit(limits.token_limit() + spaces.token_space());
    limits.set_tradebox_limit(limits.tradebox_limit() + spaces.tradebox_space());
}

}  // namespace

Player::Player(GameWorld& world, const std::string& id)
    : World(world),
      Id(id),
      Account(world.State().accounts().at(id)),
      View(world.Visitors.contains(id) ? world.Visitors.find(id)->second.view : ViewPoint()),
      _account(world.MutableState().mutable_accounts()->at(id)) {}

const Message* Player::FindRecord(const Descriptor& type, const HoldingId& id) const {
    const FieldDescriptor& field = ItemField(type);
    const int index = IndexOf(Account, field, id.text);
    if (index < 0) return nullptr;
    const OrvexInventoryItemProto& item = Account.inventory(index).item();
    return &item.GetReflection()->GetMessage(item, &field);
}

std::vector<const Message*> Player::AllRecords(const Descriptor& type) const {
    const FieldDescriptor& field = ItemField(type);
    std::vector<const Message*> all;
    for (const Holding& holding : Account.inventory())
        if (holding.item().type_case() == field.number())
            all.push_back(&holding.item().GetReflection()->GetMessage(holding.item(), &field));
    return all;
}

// An entry that changes, or a new one, goes to the end: the latest change stands last.
Holding& Player::Touch(int index) {
    auto& inventory = *_account.mutable_inventory();
    const int last = inventory.size() - (index >= 0);
    if (index < 0) {
        inventory.Add();
        World.OnRefusal([&inventory] { inventory.RemoveLast(); });
    } else {
        World.OnRefusal([&inventory, index, last, before = inventory[index]] {
            inventory[last] = before;
            Move(inventory, last, index);
        });
        Move(inventory, index, last);
    }
    inventory[last].set_changed(World.NextChange());
    return inventory[last];
}

Message& Player::ChangeRecord(const Descriptor& type, const HoldingId& id) {
    const FieldDescriptor& field = ItemField(type);
    const int index = IndexOf(Account, field, id.text);
    OrvexInventoryItemProto& item = *Touch(index).mutable_item();
    Message& record = *item.GetReflection()->MutableMessage(&item, &field);
    if (index < 0) SetId(record, IdField(field), id.text);
    return record;
}

bool Player::RemoveRecord(const Descriptor& type, const HoldingId& id) {
    const FieldDescriptor& field = ItemField(type);
    const int index = IndexOf(Account, field, id.text);
    if (index < 0) return false;
    SetId(*Touch(index).mutable_deleted(), &KeyField(field), id.text);
    return true;
}

const PlayerStatsProto& Player::Stats() const {
    const auto* stats = Find<PlayerStatsProto>();
    return stats ? *stats : PlayerStatsProto::default_instance();
}

Coordinates::Point Player::Here() const {
    Coordinates::Point here;
    here.set_lat_degrees(View.latitudeDeg);
    here.set_lon_degrees(View.longitudeDeg);
    return here;
}

bool Player::Pay(const CurrencyProto& cost, int times) {
    for (int type = 1; type < Resource::ResourceType_ARRAYSIZE; ++type)
        if (Amount(Account.balances(), ResourceType(type)) <
            int64_t(times) * Amount(cost, ResourceType(type)))
            return false;
    Add(Edit(&Account::mutable_balances), cost, -times);
    return true;
}

bool Player::Pay(ResourceType type, int amount) {
    CurrencyProto cost;
    AddAmount(cost, type, amount);
    return Pay(cost);
}

void Player::Give(const CurrencyProto& amounts) {
    Rewards.set_has_rewards(true);
    Add(Edit(&Account::mutable_balances), amounts);
    Add(*Rewards.mutable_currencies(), amounts);
    for (int type = 1; type < Resource::ResourceType_ARRAYSIZE; ++type)
        if (const int amount = Amount(amounts, ResourceType(type)))
            Did<Quest::ResourcesCollectedObjective>(
                amount, [&](const auto& goal) { return goal.resource_type() == type; });
}

void Player::Give(ResourceType type, int amount) {
    CurrencyProto gift;
    AddAmount(gift, type, amount);
    Give(gift);
}

void Player::Give(const Loot::LootPackageProto& loot) {
    Give(loot.currencies());
    for (const std::string& id : loot.card_id()) GiveCard(id, !loot.cards_require_reveal());
    for (const std::string& id : loot.quest_id())
        if (const auto* quest = World.Rule<Quest::QuestProto>(id)) {
            GiveQuest(*quest);
            Change<QuestStatusProto>(id).set_loot_package_id(loot.id());
        }
    for (const std::string& id : loot.client_ui_unlock_id()) {
        Change<ClientUiUnlockInventoryProto>(id);
        Rewards.add_client_ui_unlock_ids(id);
    }
    for (const std::string& id : loot.clothing_id()) {
        Change<ClothingItemProto>(id);
        Rewards.add_clothing_ids(id);
    }
    auto& stats = Change<PlayerStatsProto>();
    AddSpaces(*stats.mutable_limits(), loot);
    stats.mutable_unlocked_features()->MergeFrom(loot.feature_unlocks());
    Rewards.mutable_unlocked_features()->MergeFrom(loot.feature_unlocks());
    if (loot.vp()) GiveVictoryPoints(loot.vp());
    if (loot.bonus_vp()) {
        GiveVictoryPoints(loot.bonus_vp());
        Rewards.set_vp(Rewards.vp() - loot.bonus_vp());
        Rewards.set_bonus_vp(Rewards.bonus_vp() + loot.bonus_vp());
    }
    GiveExperience(loot.xp());
}

void Player::Give(const Quest::QuestRewardsProto& rewards) {
    Give(rewards.currencies());
    GiveLoot(rewards.loot_package_id());
    for (const std::string& card : rewards.dev_cards()) GiveCard(card);
    GiveExperience(rewards.xp());
}

void Player::GiveLoot(std::string_view id) {
    if (const auto* loot = World.Rule<Loot::LootPackageProto>(id)) Give(*loot);
}

void Player::GiveCard(std::string_view id, bool revealed) {
    const auto* card = World.Rule<Card::CardProto>(id);
    if (!card) return;
    auto& item = Change<CardItemProto>(World.NewId());
    item.set_id(card->id());
    item.set_rarity(card->rarity());
    item.set_revealed(revealed);
    item.set_acquisition_time(World.Seconds());
    *Rewards.add_dev_cards() = item;
    Rewards.set_has_rewards(true);
}

void Player::GiveQuest(const Quest::QuestProto& quest, const std::string& npcId) {
    auto& status = Change<QuestStatusProto>(quest.id() + npcId);
    status.set_id(quest.id());
    status.set_uid(World.NewId());
    status.set_start_time(World.Seconds());
    *status.mutable_objectives() = quest.objectives();
    status.set_completion_order(quest.completion_order());
    status.set_is_deletable(!npcId.empty());
    if (!npcId.empty()) status.set_npc_id(npcId);
    *Rewards.add_updated_quests() = status;
}

void Player::GiveVictoryPoints(int points) {
    auto& scores = World.Edit(&World::mutable_scores, World.SeasonAfter().id());
    (*scores.mutable_faction_scores())[Faction::FactionColor_Name(Account.player().faction())] += points;
    Rewards.set_has_rewards(true);
    Rewards.set_vp(Rewards.vp() + points);
    Did<Quest::ScoreVPObjective>(points);
}

void Player::GiveExperience(int amount) {
    auto& stats = Change<PlayerStatsProto>();
    stats.set_experience_points(stats.experience_points() + amount);
    Rewards.set_xp(Rewards.xp() + amount);
    for (const Level::LevelProto& level : World.Rules().level()) {
        if (level.level() <= stats.level()) continue;
        LimitsProto& limits = *stats.mutable_limits();
        limits.set_next_level_exp(level.required_experience());
        if (level.required_experience() > stats.experience_points()) break;
        limits.set_level_start_exp(level.required_experience());
        AddSpaces(limits, level.level_rewards());
        stats.set_level(level.level());
        stats.add_level_up_timestamps(World.Seconds());
        if (level.level() == 1) continue;
        Rewards.set_leveled_up(true);
        auto& letter = Change<PrivateMessageProto>(World.NewId());
        letter.set_loot_package_id(level.level_rewards().loot_package_id());
        letter.set_read_status(Event::UNREAD);
        letter.set_publish_time(World.Seconds());
        letter.mutable_additional_contents()->set_level(level.level());
    }
}

RewardsProto Player::Noting(const std::function<void()>& give) {
    const RewardsProto before = std::exchange(Rewards, {});
    give();
    RewardsProto given = Rewards;
    Rewards = before;
    Rewards.MergeFrom(given);
    return given;
}

bool Player::Harvest(const std::string& placeId, int64_t cooldown) {
    auto& record = Change<HarvestedPoiProto>(placeId);
    if (record.last_harvested() + cooldown > World.Seconds()) return false;
    record.set_last_harvested(World.Seconds());
    record.set_num_harvests(record.num_harvests() + 1);
    Did<Quest::HarvestPoisObjective>();
    return true;
}

void Player::ForgetDeletions() {
    auto& inventory = *_account.mutable_inventory();
    if (!inventory.empty()) _account.set_remembers_since(inventory.rbegin()->changed());
    inventory.erase(std::remove_if(inventory.begin(), inventory.end(), std::mem_fn(&Holding::has_deleted)),
                    inventory.end());
}

void Player::StartAnew() {
    const PlayerStatsProto before = Stats();
    Edit(&Account::mutable_inventory).Clear();
    Edit(&Account::mutable_balances).Clear();
    Edit(&Account::mutable_player).clear_faction();
    _account.set_remembers_since(World.NextChange());

    const auto& start = World.Settings<Gmt::PlayerPropertiesProto>();
    auto& stats = Change<PlayerStatsProto>();
    stats.set_season_id(World.SeasonAfter().id());
    stats.set_region_id("home");
    *stats.mutable_unlockable_cards() = start.starting_unlockable_cards();
    stats.set_terms_of_service_version(before.terms_of_service_version());
    stats.set_chat_terms_of_service_version(before.chat_terms_of_service_version());
    stats.set_privacy_policy_version(before.privacy_policy_version());
    LimitsProto& limits = *stats.mutable_limits();
    limits.set_resource_limit(start.starting_resource_limit());
    limits.set_dev_card_limit(start.starting_dev_card_limit());
    limits.set_quest_limit(start.starting_quest_limit());
    limits.set_badge_limit(start.starting_badge_limit());
    limits.set_minigame_card_limit(start.starting_minigame_card_limit());
    limits.set_token_limit(start.starting_token_limit());
    limits.set_tradebox_limit(start.starting_tradebox_limit());
    limits.set_max_roads(start.starting_roads_limit());
    limits.set_max_personal_plot_tiles(start.starting_personal_tiles());

    Change<PersonalTotemProto>().set_totem_id("totem-" + Id);
    Change<PurchasedItemsProto>();
    Change<PersonalParkPlayTileContainerProto>();
    auto& banner = Change<Badge::BannerProto>();
    banner.set_available_badge_slots(start.starting_banner_badge_slots());
    for (const auto& settings : World.Rules().settings())
        if (settings.has_banner_customization() && settings.banner_customization().store_item_id().empty())
            *banner.add_customizations() = settings.banner_customization();
    for (const auto& settings : World.Rules().settings())
        if (settings.has_achievement())
            *Change<AchievementStatusProto>(settings.achievement().id()).mutable_achievement() =
                settings.achievement();

    GiveLoot("newcomer");
    Rewards.Clear();
}

}  // namespace Orvex::StandIns
