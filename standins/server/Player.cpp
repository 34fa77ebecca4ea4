#include "standins/server/Player.h"

#include "protocol/server/World.pb.h"
#include "services/inventory/Currency.h"

namespace Orvex::StandIns {
namespace {

using namespace google::protobuf;
using namespace Inventory;
using Resource::CurrencyProto;
using Resource::ResourceType;

// The key that names an item of this kind: the two lists are numbered almost alike.
const FieldDescriptor& KeyField(const FieldDescriptor& item) {
    const int number = item.number();
    const int key =
        number < 5 ? std::array{0, 1, 4, 27, 3}[number] : (number < 7 || number > 27 ? number : number - 1);
    return *OrvexInventoryKeyProto::descriptor()->FindFieldByNumber(key);
}

// Where a record keeps its id; null when players hold only one of its kind.
const FieldDescriptor* IdField(const FieldDescriptor& item) {
    if (KeyField(item).type() == FieldDescriptor::TYPE_BOOL) return nullptr;
    const Descriptor& record = *item.message_type();
    const FieldDescriptor* uid = record.FindFieldByName("uid");
    return uid && &record != QuestStatusProto::descriptor() ? uid : record.field(0);
}

const FieldDescriptor& ItemField(const Descriptor& type) {
    const Descriptor& items = *OrvexInventoryItemProto::descriptor();
    for (int i = 0; i < items.field_count(); ++i)
        if (items.field(i)->message_type() == &type) return *items.field(i);
    throw std::invalid_argument(type.full_name() + " is nothing that players hold");
}

std::string IdOf(const Message& record, const FieldDescriptor* field) {
    if (!field) return {};
    const Reflection& fields = *record.GetReflection();
    if (field->type() == FieldDescriptor::TYPE_ENUM)
        return std::to_string(fields.GetEnumValue(record, field));
    if (field->type() == FieldDescriptor::TYPE_UINT64) return std::to_string(fields.GetUInt64(record, field));
    std::string id = fields.GetString(record, field);
    // Several characters may have given the same quest.
    if (const auto* quest = dynamic_cast<const QuestStatusProto*>(&record)) id += quest->npc_id();
    return id;
}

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

// Moves an entry to the end, where the latest change belongs.
Holding& Touch(Account& account, int index, int64_t now) {
    Holding* holding;
    account.mutable_inventory()->ExtractSubrange(index, 1, &holding);
    account.mutable_inventory()->AddAllocated(holding);
    holding->set_changed(now);
    return *holding;
}

void Add(CurrencyProto& balances, const CurrencyProto& amounts, int sign = 1) {
    for (int type = 1; type < Resource::ResourceType_ARRAYSIZE; ++type)
        AddAmount(balances, ResourceType(type), sign * Amount(amounts, ResourceType(type)));
}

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

Player::Player(GameWorld& world, std::string id, StandIns::Account& account, GameClient* client,
               const ViewPoint& view)
    : World(world),
      Id(std::move(id)),
      Account(account),
      Client(client),
      View(view),
      Rewards(std::make_unique<RewardsProto>()) {}
Player::~Player() = default;

const Message* Player::FindRecord(const Descriptor& type, const HoldingId& id) const {
    const FieldDescriptor& field = ItemField(type);
    const int index = IndexOf(Account, field, id.text);
    if (index < 0) return nullptr;
    const OrvexInventoryItemProto& item = Account.inventory(index).item();
    return &item.GetReflection()->GetMessage(item, &field);
}

Message& Player::ChangeRecord(const Descriptor& type, const HoldingId& id) {
    const FieldDescriptor& field = ItemField(type);
    const int index = IndexOf(Account, field, id.text);
    if (index < 0) Account.add_inventory();
    OrvexInventoryItemProto& item =
        *Touch(Account, index < 0 ? Account.inventory_size() - 1 : index, World.NextChange()).mutable_item();
    Message& record = *item.GetReflection()->MutableMessage(&item, &field);
    if (index < 0) SetId(record, IdField(field), id.text);
    return record;
}

bool Player::RemoveRecord(const Descriptor& type, const HoldingId& id) {
    const FieldDescriptor& field = ItemField(type);
    const int index = IndexOf(Account, field, id.text);
    if (index < 0) return false;
    SetId(*Touch(Account, index, World.NextChange()).mutable_deleted(), &KeyField(field), id.text);
    return true;
}

std::vector<const Message*> Player::AllRecords(const Descriptor& type) const {
    const FieldDescriptor& field = ItemField(type);
    std::vector<const Message*> all;
    for (const Holding& holding : Account.inventory())
        if (holding.item().type_case() == field.number())
            all.push_back(&holding.item().GetReflection()->GetMessage(holding.item(), &field));
    return all;
}

const PlayerStatsProto& Player::Stats() const {
    const auto* stats = Find<PlayerStatsProto>();
    return stats ? *stats : PlayerStatsProto::default_instance();
}

bool Player::Pay(const CurrencyProto& cost, int times) {
    for (int type = 1; type < Resource::ResourceType_ARRAYSIZE; ++type)
        if (Amount(Account.balances(), ResourceType(type)) < times * Amount(cost, ResourceType(type)))
            return false;
    Add(*Account.mutable_balances(), cost, -times);
    return true;
}

RewardsProto Player::Noting(const std::function<void()>& give) {
    const RewardsProto before = std::exchange(*Rewards, {});
    give();
    RewardsProto given = *Rewards;
    *Rewards = before;
    Rewards->MergeFrom(given);
    return given;
}

Coordinates::Point Player::Here() const {
    Coordinates::Point here;
    here.set_lat_degrees(View.latitudeDeg);
    here.set_lon_degrees(View.longitudeDeg);
    return here;
}

bool Player::Harvest(const std::string& placeId, int64_t cooldown) {
    auto& record = Change<HarvestedPoiProto>(placeId);
    if (record.last_harvested() + cooldown > World.Seconds()) return false;
    record.set_last_harvested(World.Seconds());
    record.set_num_harvests(record.num_harvests() + 1);
    Did<Quest::HarvestPoisObjective>();
    return true;
}

bool Player::Pay(ResourceType type, int amount) {
    CurrencyProto cost;
    AddAmount(cost, type, amount);
    return Pay(cost);
}

void Player::Give(ResourceType type, int amount) {
    CurrencyProto gift;
    AddAmount(gift, type, amount);
    Give(gift);
}

void Player::Give(const CurrencyProto& amounts) {
    Rewards->set_has_rewards(true);
    Add(*Account.mutable_balances(), amounts);
    Add(*Rewards->mutable_currencies(), amounts);
    for (int type = 1; type < Resource::ResourceType_ARRAYSIZE; ++type)
        if (const int amount = Amount(amounts, ResourceType(type)))
            Did<Quest::ResourcesCollectedObjective>(
                amount, [&](const auto& goal) { return goal.resource_type() == type; });
}

void Player::Give(std::string_view lootId) {
    if (const auto* loot = World.Rule<Loot::LootPackageProto>(lootId)) Grant(*loot, *Rewards);
}

void Player::Give(const Quest::QuestRewardsProto& rewards) {
    Give(rewards.currencies());
    Give(rewards.loot_package_id());
    for (const std::string& card : rewards.dev_cards()) GiveCard(card);
    GiveExperience(rewards.xp());
}

void Player::GiveCard(std::string_view id) {
    const auto* card = World.Rule<Card::CardProto>(id);
    if (!card) return;
    auto& item = Change<CardItemProto>(World.NewId());
    item.set_id(card->id());
    item.set_rarity(card->rarity());
    item.set_acquisition_time(World.Seconds());
    *Rewards->add_dev_cards() = item;
    Rewards->set_has_rewards(true);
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
    *Rewards->add_updated_quests() = status;
}

void Player::GiveVictoryPoints(int points) {
    auto& scores = (*World.State().mutable_scores())[World.SeasonAfter().id()];
    (*scores.mutable_faction_scores())[Faction::FactionColor_Name(Account.player().faction())] += points;
    Rewards->set_vp(Rewards->vp() + points);
    Did<Quest::ScoreVPObjective>(points);
}

void Player::GiveExperience(int amount) { GrantExperience(amount, *Rewards); }

void Player::Grant(const Loot::LootPackageProto& loot, RewardsProto& rewards) {
    rewards.set_has_rewards(true);
    Add(*Account.mutable_balances(), loot.currencies());
    Add(*rewards.mutable_currencies(), loot.currencies());
    for (const std::string& id : loot.card_id()) {
        const Card::CardProto* card = FindById(World.Rules().card(), id);
        if (!card) continue;
        auto& item = Change<CardItemProto>(World.NewId());
        item.set_id(id);
        item.set_rarity(card->rarity());
        item.set_revealed(!loot.cards_require_reveal());
        item.set_acquisition_time(World.Seconds());
        *rewards.add_dev_cards() = item;
    }
    for (const std::string& id : loot.quest_id()) {
        const Quest::QuestProto* quest = FindById(World.Rules().quest(), id);
        if (!quest) continue;
        auto& status = Change<QuestStatusProto>(id);
        status.set_uid(World.NewId());
        status.set_start_time(World.Seconds());
        *status.mutable_objectives() = quest->objectives();
        status.set_completion_order(quest->completion_order());
        status.set_loot_package_id(loot.id());
        *rewards.add_updated_quests() = status;
    }
    for (const std::string& id : loot.client_ui_unlock_id()) {
        Change<ClientUiUnlockInventoryProto>(id);
        rewards.add_client_ui_unlock_ids(id);
    }
    for (const std::string& id : loot.clothing_id()) {
        Change<ClothingItemProto>(id);
        rewards.add_clothing_ids(id);
    }
    auto& stats = Change<PlayerStatsProto>();
    AddSpaces(*stats.mutable_limits(), loot);
    stats.mutable_unlocked_features()->MergeFrom(loot.feature_unlocks());
    rewards.mutable_unlocked_features()->MergeFrom(loot.feature_unlocks());
    if (const int points = loot.vp() + loot.bonus_vp()) {
        auto& scores = (*World.State().mutable_scores())[World.SeasonAfter().id()];
        (*scores.mutable_faction_scores())[Faction::FactionColor_Name(Account.player().faction())] += points;
        rewards.set_vp(rewards.vp() + loot.vp());
        rewards.set_bonus_vp(rewards.bonus_vp() + loot.bonus_vp());
    }
    GrantExperience(loot.xp(), rewards);
}

void Player::GrantExperience(int amount, RewardsProto& rewards) {
    auto& stats = Change<PlayerStatsProto>();
    stats.set_experience_points(stats.experience_points() + amount);
    rewards.set_xp(rewards.xp() + amount);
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
        rewards.set_leveled_up(true);
        auto& letter = Change<PrivateMessageProto>(World.NewId());
        letter.set_loot_package_id(level.level_rewards().loot_package_id());
        letter.set_read_status(Event::UNREAD);
        letter.set_publish_time(World.Seconds());
        letter.mutable_additional_contents()->set_level(level.level());
    }
}

void Player::StartAnew() {
    const PlayerStatsProto before = Stats();
    Account.clear_inventory();
    Account.set_remembers_since(World.NextChange());
    Account.clear_balances();
    Account.mutable_player()->clear_faction();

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

    RewardsProto rewards;
    if (const auto* loot = FindById(World.Rules().loot(), "newcomer")) Grant(*loot, rewards);
    GrantExperience(0, rewards);
}

}  // namespace Orvex::StandIns
