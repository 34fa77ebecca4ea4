/*
 * Keeps one player's account by the rules of the game: what can be paid, what is taken in and what
 * is lost for want of room. ChangeRecord and RemoveRecord both go through Touch, which keeps the
 * inventory in order of change and leaves World a way to undo the step. The Give overloads take
 * packages and quest rewards apart into single goods; these change the account and note the gain
 * in Rewards, and many also count it toward quest goals with Did. Limits are read from the stats
 * record at the moment of giving, so they must stand before goods arrive.
 */
#include "standins/server/Player.h"

#include <numeric>

#include "rpc/gamemaster/ValueList.h"
#include "services/inventory/Boosts.h"
#include "services/inventory/CardRules.h"
#include "services/inventory/Currency.h"
#include "services/inventory/HoldingKeys.h"
#include "standins/server/Company.h"

namespace Orvex::StandIns {
namespace {

using namespace google::protobuf;
using namespace HoldingKeys;
using namespace Inventory;
using Resource::CurrencyProto;
using Resource::ResourceType;

// Turns the text of an id into the type of its field. An enum is named by its number, as in the
// boost lookup of GiveExperience, and text that is no number makes stoi or stoull throw. A bool
// key carries no id and is merely set. A null field means that the record type has no id to write.
void WriteId(Message& message, const FieldDescriptor* field, const std::string& id) {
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
    // The type is tested before the record is read: for a oneof field that is not set, GetMessage
    // returns the default instance, whose id says nothing about this entry.
    for (int i = 0; i < account.inventory_size(); ++i)
        if (const OrvexInventoryItemProto& held = account.inventory(i).item();
            held.type_case() == item.number() && IdOf(items.GetMessage(held, &item), idField) == id)
            return i;
    return -1;
}

// All between keep their order.
void Move(RepeatedPtrField<Holding>& list, int from, int to) {
    // At most one of the two loops runs, swapping neighbours step by step. Moving 1 to 3 in a, b,
    // c, d gives a, c, b, d and then a, c, d, b. SwapElements exchanges pointers, so references to
    // the messages stay valid.
    for (; from < to; ++from) list.SwapElements(from, from + 1);
    for (; from > to; --from) list.SwapElements(from, from - 1);
}

// The sign is a factor, not just plus or minus one: Pay passes -3 to take a cost three times.
void Add(CurrencyProto& balances, const CurrencyProto& amounts, int sign = 1) {
    for (int type = 1; type < Resource::ResourceType_ARRAYSIZE; ++type)
        AddAmount(balances, ResourceType(type), sign * Amount(amounts, ResourceType(type)));
}

// The spaces of a loot package, a level or an achievement.
void AddSpaces(LimitsProto& limits, const Message& spaces) {
    // The fields are matched by name through reflection, since the messages passed in share names
    // but no common type. A card_space of 2 turns a dev_card_limit of 10 into 12. A new kind of
    // space needs just a new pair here.
    constexpr std::pair<const char*, const char*> kSpaces[] = {
        {"resource_space", "resource_limit"}, {"card_space", "dev_card_limit"},
        {"quest_space", "quest_limit"},       {"badge_space", "badge_limit"},
        {"road_space", "max_roads"},          {"minigame_card_space", "minigame_card_limit"},
        {"token_space", "token_limit"},       {"tradebox_space", "tradebox_limit"}};
    // Reflection getters must fit the field's type exactly, and the fields are partly signed,
    // partly unsigned.
    const auto read = [](const Message& message, const FieldDescriptor& field) {
        const Reflection& access = *message.GetReflection();
        return field.cpp_type() == FieldDescriptor::CPPTYPE_INT32 ? access.GetInt32(message, &field)
                                                                  : int(access.GetUInt32(message, &field));
    };
    for (const auto& [space, limit] : kSpaces) {
        const FieldDescriptor* more = spaces.GetDescriptor()->FindFieldByName(space);
        // Every limit named on the right must exist in LimitsProto, because it is dereferenced
        // unchecked. A space missing from the source message is simply passed over.
        const FieldDescriptor& room = *limits.GetDescriptor()->FindFieldByName(limit);
        if (!more) continue;
        const int sum = read(limits, room) + read(spaces, *more);
        if (room.cpp_type() == FieldDescriptor::CPPTYPE_INT32)
            limits.GetReflection()->SetInt32(&limits, &room, sum);
        else
            limits.GetReflection()->SetUInt32(&limits, &room, sum);
    }
}

// Relies on the five resources standing side by side in the enum. Give also walks from GRAIN to
// ORE to count cards.
bool IsResource(int type) { return type >= Resource::GRAIN && type <= Resource::ORE; }

// By resource type.
constexpr Leaderboard::ScoreType kCollected[Resource::ResourceType_ARRAYSIZE] = {
    {},
    Leaderboard::GRAIN_COLLECTED,
    Leaderboard::LUMBER_COLLECTED,
    Leaderboard::WOOL_COLLECTED,
    Leaderboard::BRICK_COLLECTED,
    Leaderboard::ORE_COLLECTED,
    Leaderboard::RESEARCH_POINT_COLLECTED,
    Leaderboard::GOLD_COLLECTED,
    Leaderboard::ROAD_COLLECTED,
    {},
    {},
    Leaderboard::EP_COLLECTED,
};

}  // namespace

bool CanBeResearched(const Card::CardProto& card) {
    return !card.building_id().empty() && !card.inactive() && card.type() != Card::FABLED_CARD;
}

// The account must already exist, as at() creates none. Account is for reading and _account for
// writing the same entry, so a change made through one shows in the other. A player who is not
// among the visitors gets a fresh ViewPoint.
Player::Player(GameWorld& world, const std::string& id)
    : World(world),
      Id(id),
      Account(world.State().accounts().at(id)),
      View(world.Visitors.contains(id) ? world.Visitors.find(id)->second.view : ViewPoint()),
      _account(world.MutableState().mutable_accounts()->at(id)) {}

// The pointer leads into the inventory itself and outlives a reordering by Touch, but not the
// clearing in StartAnew or the erasing in ForgetDeletions.
const Message* Player::FindRecord(const Descriptor& type, const HoldingId& id) const {
    const FieldDescriptor& field = ItemField(type);
    const int index = IndexOf(Account, field, id.text);
    if (index < 0) return nullptr;
    const OrvexInventoryItemProto& item = Account.inventory(index).item();
    return &item.GetReflection()->GetMessage(item, &field);
}

// The list is a snapshot of pointers, so a caller may change records while walking it, as
// GiveQuest does: Touch reorders the inventory but not this list.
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
    // The index the entry will have in the end. With five entries, changing number 2 gives 4, and
    // the entries 3 and 4 move down by one; a new entry gives 5, the place that Add opens.
    const int last = inventory.size() - (index >= 0);
    if (index < 0) {
        inventory.Add();
        World.OnRefusal([&inventory] { inventory.RemoveLast(); });
    } else {
        // The copy is taken before the caller can write to the entry. The undo restores the
        // content at the end of the list first and then moves it back to its old place, so it
        // needs the list as this call left it: later changes must be undone before it.
        World.OnRefusal([&inventory, index, last, before = inventory[index]] {
            inventory[last] = before;
            Move(inventory, last, index);
        });
        Move(inventory, index, last);
    }
    inventory[last].set_changed(World.NextChange());
    return inventory[last];
}

// Asking for a record already counts as a change: it gets a new change number and goes to the end,
// even if the caller then writes nothing. Use FindRecord to look only. The id is written just for
// a new record, as an existing one was found by it.
Message& Player::ChangeRecord(const Descriptor& type, const HoldingId& id) {
    const FieldDescriptor& field = ItemField(type);
    const int index = IndexOf(Account, field, id.text);
    OrvexInventoryItemProto& item = *Touch(index).mutable_item();
    Message& record = *item.GetReflection()->MutableMessage(&item, &field);
    if (index < 0) WriteId(record, IdField(field), id.text);
    return record;
}

// The entry is not erased but marked as deleted under a new change number, so that the deletion
// stands among the latest changes. ForgetDeletions drops such entries later.
bool Player::RemoveRecord(const Descriptor& type, const HoldingId& id) {
    const FieldDescriptor& field = ItemField(type);
    const int index = IndexOf(Account, field, id.text);
    if (index < 0) return false;
    WriteId(*Touch(index).mutable_deleted(), &KeyField(field), id.text);
    return true;
}

// Without a stats record the limits and the level read as their defaults, so callers need no null
// check.
const PlayerStatsProto& Player::Stats() const {
    const auto* stats = Find<PlayerStatsProto>();
    return stats ? *stats : PlayerStatsProto::default_instance();
}

int Player::SideOf(const Friendship& friendship) const {
    const auto side = std::ranges::find(friendship.players(), Id);
    return side == friendship.players().end() ? -1 : int(side - friendship.players().begin());
}

Coordinates::Point Player::Here() const {
    Coordinates::Point here;
    here.set_lat_degrees(View.latitudeDeg);
    here.set_lon_degrees(View.longitudeDeg);
    return here;
}

// All or nothing: every currency is checked before the first is taken. With 50 gold, a cost of 20
// taken three times needs 60 and is refused, and the balances stay as they were. A negative price
// is refused too, or paying would add to the balance.
bool Player::Pay(const CurrencyProto& cost, int times) {
    for (int type = 1; type < Resource::ResourceType_ARRAYSIZE; ++type) {
        // Multiplied in 64 bits, so that a large number of times cannot overflow and slip under
        // the balance.
        const int64_t price = int64_t(times) * Amount(cost, ResourceType(type));
        if (price < 0 || Amount(Account.balances(), ResourceType(type)) < price) return false;
    }
    Add(Edit(&Account::mutable_balances), cost, -times);
    if (cost.gold()) Did<Quest::SpendGoldObjective>(times * cost.gold());
    if (cost.research()) Did<Quest::SpendResearchPointsObjective>(times * cost.research());
    if (cost.explorer()) Did<Quest::SpendExplorerPointsObjective>(times * cost.explorer());
    return true;
}

bool Player::Pay(ResourceType type, int amount) {
    CurrencyProto cost;
    AddAmount(cost, type, amount);
    return Pay(cost);
}

// Whole cards take room.
void Player::Give(const CurrencyProto& amounts) {
    CurrencyProto& balances = Edit(&Account::mutable_balances);
    Rewards.set_has_rewards(true);
    for (int i = 1; i < Resource::ResourceType_ARRAYSIZE; ++i) {
        const auto type = ResourceType(i);
        const int amount = Amount(amounts, type);
        if (amount <= 0) continue;
        int fits = amount;
        // Only the five resources share a limit, counted in whole cards over all of them. It is
        // counted anew for each type, so what was given a moment ago already takes room. Other
        // currencies are added in full.
        if (IsResource(type)) {
            int cards = Stats().limits().resource_limit();
            for (int held = Resource::GRAIN; held <= Resource::ORE; ++held)
                cards -= WholeCards(Amount(balances, ResourceType(held)));
            // The pieces that can still be added without completing another card. If a card had 10
            // pieces, a balance of 4 with one card free would give a rest of 5 and a room of 10:
            // 15 pieces fit whole, but of 16 only 10 are kept and 6 are forfeited.
            const int rest = kPiecesPerCard - 1 - Amount(balances, type) % kPiecesPerCard;
            const int room = std::max(cards, 0) * kPiecesPerCard;
            if (amount > room + rest) fits = room;  // no card is torn to fill the last corner
        }
        AddAmount(balances, type, fits);
        AddAmount(*Rewards.mutable_currencies(), type, fits);
        if (fits < amount) {
            AddAmount(*Change<ForfeitingRewardsProto>().mutable_currencies(), type, amount - fits);
            AddAmount(*Rewards.mutable_forfeiting_rewards()->mutable_currencies(), type, amount - fits);
        }
        // Types with an empty entry in the table have no score of their own.
        if (kCollected[type]) Score(kCollected[type], fits);
        Did<Quest::ResourcesCollectedObjective>(
            fits, [&](const auto& goal) { return goal.resource_type() == type; });
    }
}

void Player::Give(ResourceType type, int amount) {
    CurrencyProto gift;
    AddAmount(gift, type, amount);
    Give(gift);
}

// Unlike a plain gift of gold, this counts against a daily maximum. The count starts again at 0
// with the first find of a new day.
void Player::GiveFoundGold(int amount) {
    auto& today = *Change<PlayerStatsProto>().mutable_daily_free_gold();
    if (int64_t(today.start_timestamp()) < World.Today()) {
        today.set_start_timestamp(World.Today());
        today.set_free_gold_collected(0);
    }
    // With a maximum of 100 and 80 already collected, a find of 30 leaves 20 to give and sets the
    // flag; a find of exactly 20 does not. What is left can be negative if the maximum was lowered
    // during the day, hence the lower bound of 0 below.
    const int left =
        int(World.Settings<Gmt::GamePropertiesProto>().max_daily_gold()) - int(today.free_gold_collected());
    if (amount > left) Rewards.set_gold_limit_reached(true);
    amount = std::max(0, std::min(amount, left));
    today.set_free_gold_collected(today.free_gold_collected() + amount);
    Give(Resource::GOLD, amount);
}

// Currencies and cards come before the spaces, so they are measured against the old limits: a
// package does not make room for its own contents. Quests whose rule is unknown are passed over.
void Player::Give(const Loot::LootPackageProto& loot) {
    Give(loot.currencies());
    for (const std::string& id : loot.card_id()) GiveCard(id, !loot.cards_require_reveal());
    for (const int type : loot.trade_box_resources()) GiveTradeBox(ResourceType(type));
    for (const auto& lot : loot.randomized_loot()) Draw(lot);
    for (const std::string& id : loot.quest_id())
        if (const auto* quest = World.Rule<Quest::QuestProto>(id))
            GiveQuest(*quest).set_loot_package_id(loot.id());
    Unlock(loot.client_ui_unlock_id());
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
    // Called even without experience, because that is what lifts a new player from level 0 to the
    // first level.
    GiveExperience(loot.xp());
}

void Player::Draw(const Loot::RandomLootRevuProto& lot) {
    // Both ends are possible, given that World.Draw(n) yields 0 to n - 1: a range of 5 to 8 adds a
    // draw out of four values to 5.
    for (const auto& range : lot.ranged_currencies().currencies())
        Give(range.resource(), range.min_currency_awarded() + World.Draw(range.max_currency_awarded() -
                                                                         range.min_currency_awarded() + 1));
    // The probabilities are shares: an entry of 3 comes three times as often as one of 1.
    const auto pick = [&](const auto& shares) {
        // With shares of 1 and 3 the draw is out of 4: 0 picks the first, while 1, 2 and 3 pick
        // the second. A share without a matching id is a blank, which is why the callers compare
        // the index with the number of ids and give nothing beyond it.
        int left = World.Draw(std::accumulate(shares.begin(), shares.end(), 0));
        return int(std::ranges::find_if(shares, [&](int share) { return (left -= share) < 0; }) -
                   shares.begin());
    };
    for (const auto& cards : lot.cards().potential_cards())
        if (const int card = pick(cards.probabilities()); card < cards.card_ids_size())
            GiveCard(cards.card_ids(card));
    for (const auto& boxes : lot.trade_boxes().potential_trade_boxes())
        if (const int box = pick(boxes.probabilities()); box < boxes.trade_box_resources_size())
            GiveTradeBox(boxes.trade_box_resources(box));
}

void Player::Give(const Quest::QuestRewardsProto& rewards) {
    Give(rewards.currencies());
    GiveLoot(rewards.loot_package_id());
    for (const std::string& card : rewards.dev_cards()) GiveCard(card);
    GiveExperience(rewards.xp());
}

void Player::GiveLoot(std::string_view id) {
    const auto* loot = World.Rule<Loot::LootPackageProto>(id);
    if (!loot) return;
    Give(*loot);
    Did<Quest::ReceiveLootPackagesObjective>(1,
                                             [&](const auto& goal) { return goal.loot_package_id() == id; });
}

void Player::Unlock(const google::protobuf::RepeatedPtrField<std::string>& ids) {
    for (const std::string& id : ids) {
        // Rewards names only what is new to the player. The record is made at once, so an id that
        // occurs twice in the list is told once.
        if (Find<ClientUiUnlockInventoryProto>(id)) continue;
        Change<ClientUiUnlockInventoryProto>(id);
        Rewards.add_client_ui_unlock_ids(id);
    }
}

// The record is keyed by the quest, so finishing it again just renews the time. It is also what
// lifts the friendship cap in GiveFriendship. The running quest's status is not removed here.
void Player::FinishQuest(const Quest::QuestProto& quest) {
    Change<CompletedQuestProto>(quest.id()).set_last_completed_time(World.Seconds());
    Unlock(quest.client_ui_unlock_id());
    Give(quest.rewards());
}

bool Player::HasRoomFor(const Card::CardProto& card) const {
    const auto& noRoom = World.Settings<Gmt::CardPropertiesProto>().non_inv_card_types();
    const std::vector<std::string> outside(noRoom.begin(), noRoom.end());
    // None is zero and means that a card takes no room, so it always fits. The two other boxes
    // fill separately: a full hand of development cards still leaves room for a minigame card. A
    // held card whose rule is gone counts as None.
    enum Box { None, Cards, Games };
    const auto boxOf = [&](const Card::CardProto* card) {
        if (!card) return None;
        if (card->type() == Card::MINIGAME_CARD) return Games;
        return Card::CountsAgainstLimit(card->type(), outside) ? Cards : None;
    };
    const Box box = boxOf(&card);
    const auto held = std::ranges::count(All<CardItemProto>(), box, [&](const CardItemProto* item) {
        return boxOf(World.Rule<Card::CardProto>(item->id()));
    });
    const LimitsProto& limits = Stats().limits();
    return !box || held < (box == Games ? limits.minigame_card_limit() : limits.dev_card_limit());
}

// Returns the uid of the new card, or an empty string if the card is unknown or there was no room.
// For want of room the card is noted as forfeited in the account and in Rewards, and it does not
// enter the catalog.
std::string Player::GiveCard(std::string_view id, bool revealed) {
    const auto* card = World.Rule<Card::CardProto>(id);
    if (!card) return {};
    CardItemProto item;
    item.set_uid(World.NewId());
    item.set_id(card->id());
    item.set_rarity(card->rarity());
    item.set_revealed(revealed);
    item.set_acquisition_time(World.Seconds());
    Rewards.set_has_rewards(true);
    if (!HasRoomFor(*card)) {
        for (auto* lost : {&Change<ForfeitingRewardsProto>(), Rewards.mutable_forfeiting_rewards()})
            *(card->type() == Card::MINIGAME_CARD ? lost->add_minigame_cards() : lost->add_dev_cards()) =
                item;
        return {};
    }
    // The catalog keeps the time of the first copy; later ones leave its entry alone.
    if (!Find<CatalogCardProto>(item.id()))
        Change<CatalogCardProto>(item.id()).set_acquisition_time(item.acquisition_time());
    *Rewards.add_dev_cards() = Change<CardItemProto>(item.uid()) = item;
    return item.uid();
}

std::optional<CardItemProto> Player::PlayCard(const std::string& uid) {
    auto card = Take<CardItemProto>(uid);
    if (card)
        Did<Quest::PlayCardsObjective>(
            1,
            [&](const auto& goal) {
                // A goal that names no cards is served by any card.
                return goal.card_ids().empty() || std::ranges::count(goal.card_ids(), card->id());
            },
            uid);
    return card;
}

QuestStatusProto& Player::GiveQuest(const Quest::QuestProto& quest, const std::string& npcId) {
    // The key joins quest and NPC, so the same quest from two NPCs makes two records.
    auto& status = Change<QuestStatusProto>(quest.id() + npcId);
    status.set_id(quest.id());
    status.set_uid(World.NewId());
    status.set_start_time(World.Seconds());
    *status.mutable_objectives() = quest.objectives();
    status.set_completion_order(quest.completion_order());
    status.set_is_deletable(!npcId.empty());
    if (!npcId.empty()) status.set_npc_id(npcId);
    // Friendships reached before the quest began count for it too. This must come after the
    // objectives are copied in and before the status is noted in Rewards.
    for (const auto* friendship : All<NpcFriendshipProto>()) CountFriendship(*friendship);
    *Rewards.add_updated_quests() = status;
    Rewards.set_has_rewards(true);
    return status;
}

void Player::GiveTradeBox(ResourceType type, const MapObject* place) {
    auto& box = Change<TradeBoxProto>(World.NewId());
    box.set_resource_type(type);
    box.set_acquisition_time(World.Seconds());
    if (place) {
        const auto& found = place->object().static_object();
        box.set_poi_id(place->object().id());
        box.set_poi_name(found.title());
        box.set_poi_address(found.address());
        box.set_poi_image_url(found.image_url());
    } else {
        TellOrigin(World, box);
    }
    *Rewards.add_trade_boxes() = box;
    Rewards.set_has_rewards(true);
}

void Player::GiveSalvage(Rarity::Rarity rarity) {
    const auto& rules = World.Settings<Gmt::CardPropertiesProto>();
    // Ordered by rarity, starting at 0. The clamp keeps the index inside the table: anything above
    // 4 is worth as much as legendary, anything below 0 as much as common.
    const int values[] = {rules.common_salvage_rp_value(), rules.uncommon_salvage_rp_value(),
                          rules.rare_salvage_rp_value(), rules.epic_salvage_rp_value(),
                          rules.legendary_salvage_rp_value()};
    Give(Resource::RESEARCH_POINT, values[std::clamp<int>(rarity, 0, 4)]);
}

// Outside a season the points are dropped without a trace. Otherwise they go to the score of the
// player's faction, which is filed under the name of its colour.
void Player::GiveVictoryPoints(int points) {
    if (!World.IsSeasonRunning()) return;
    auto& scores = World.Edit(&World::mutable_scores, World.SeasonAfter().id());
    (*scores.mutable_faction_scores())[Faction::FactionColor_Name(Account.player().faction())] += points;
    Rewards.set_has_rewards(true);
    Rewards.set_vp(Rewards.vp() + points);
    Did<Quest::ScoreVPObjective>(points);
    Did<Quest::EarnPersonalVictoryPointsObjective>(points);
}

void Player::GiveExperience(int amount) {
    const auto& boosts = World.Settings<Gmt::ModifierPropertiesProto>();
    const auto* boost = Find<PlayerBoostProto>(int(Modifier::DOUBLE_XP));
    if (boost && IsRunning(boost->start_time(),
                           ListValue(boosts.double_xp_lifetime_seconds(), boost->rarity()), World.Seconds()))
        amount *= 2;
    // Nothing to do without experience, unless the player is still at level 0 and must get the
    // first level.
    if (!amount && Stats().level()) return;

    auto& stats = Change<PlayerStatsProto>();
    stats.set_experience_points(stats.experience_points() + amount);
    Rewards.set_has_rewards(true);
    Rewards.set_xp(Rewards.xp() + amount);
    if (amount) Score(Leaderboard::XP_GAINED, amount);
    // The levels must be listed in ascending order, since the loop stops at the first one out of
    // reach. If levels 2, 3 and 4 needed 100, 250 and 500, a player of level 1 reaching 260 points
    // would pass 2 and 3 in one go and end with a level start of 250 and a next level at 500.
    for (const Level::LevelProto& level : World.Rules().level()) {
        if (level.level() <= stats.level()) continue;
        LimitsProto& limits = *stats.mutable_limits();
        limits.set_next_level_exp(level.required_experience());
        if (level.required_experience() > stats.experience_points()) break;
        limits.set_level_start_exp(level.required_experience());
        AddSpaces(limits, level.level_rewards());
        stats.mutable_unlocked_features()->MergeFrom(level.level_rewards().unlocked_features());
        stats.set_level(level.level());
        stats.add_level_up_timestamps(World.Seconds());
        // The first level is where everyone begins: its spaces and features count, but it brings
        // no letter, no banner slot and no progress for quests.
        if (level.level() == 1) continue;
        Did<Quest::LevelUpObjective>();
        if (level.level() == 10 || level.level() == 20) {
            auto& banner = Change<Badge::BannerProto>();
            banner.set_available_badge_slots(banner.available_badge_slots() + 1);
        }
        Rewards.set_leveled_up(true);
        Rewards.mutable_unlocked_features()->MergeFrom(level.level_rewards().unlocked_features());
        // The spaces of a level count at once, while its loot is only named in a letter. The
        // reference to the stats stays valid although the letter adds an entry to the inventory.
        SendLetter("", level.level_rewards().loot_package_id())
            .mutable_additional_contents()
            ->set_level(level.level());
    }
}

void Player::CountFriendship(const NpcFriendshipProto& friendship) {
    Did<Quest::ReachFriendshipLevelWithNpcsObjective>(
        1, [&](const auto& goal) { return friendship.level() >= int(goal.friendship_level()); },
        friendship.npc_id());
}

void Player::GiveFriendship(const std::string& npcId, int amount) {
    const auto* npc = World.Rule<Npc::NpcProto>(npcId);
    if (!npc || !amount) return;
    int highest = World.Settings<Gmt::NpcPropertiesProto>().max_friendship_level();
    // Each unfinished favour caps the level at its value, and the lowest cap holds.
    for (const auto& favour : npc->inventory().friendship_quest_ids())
        if (!Find<CompletedQuestProto>(favour.key())) highest = std::min(highest, favour.value());

    auto& friendship = Change<NpcFriendshipProto>(npcId);
    friendship.set_max_level_achievable(highest);
    // A level costs 100 times its number. At level 1 with 50 points, a gift of 300 makes 350: 100
    // go for level 1 and 200 for level 2, which leaves level 3 with 50 of 300. A new friendship
    // has level 0 and is counted as 1.
    int level = std::max(1, friendship.level()), points = friendship.current_xp() + amount;
    for (; points >= 100 * level && level < highest; ++level) points -= 100 * level;
    friendship.set_level(level);
    friendship.set_max_level_achieved(std::max(level, friendship.max_level_achieved()));
    friendship.set_next_level_xp(100 * level);
    // At the cap the points stop at a full bar. Once the favour is done, the next gift raises the
    // level.
    friendship.set_current_xp(std::min(points, 100 * level));
    *Rewards.add_updated_friendships() = friendship;
    CountFriendship(friendship);
    Rewards.set_has_rewards(true);
}

// The loot is only named, not given. The letter is returned so that the caller can add to it.
PrivateMessageProto& Player::SendLetter(std::string title, const std::string& lootId) {
    auto& letter = Change<PrivateMessageProto>(World.NewId());
    letter.set_title(std::move(title));
    letter.set_loot_package_id(lootId);
    letter.set_read_status(Event::UNREAD);
    letter.set_publish_time(World.Seconds());
    return letter;
}

// Rewards is emptied while give runs, so the result holds just what give has noted. The earlier
// notes are then put back and the new ones merged into them.
RewardsProto Player::Noting(const std::function<void()>& give) {
    const RewardsProto before = std::exchange(Rewards, {});
    give();
    RewardsProto given = Rewards;
    Rewards = before;
    Rewards.MergeFrom(given);
    return given;
}

bool Player::Harvest(const std::string& placeId, int64_t cooldown, Quest::PoiType type) {
    auto& record = Change<HarvestedPoiProto>(placeId);
    // A harvest at second 1000 with a cooldown of 300 is refused up to 1299 and allowed from 1300.
    // The record has been touched by then even if the harvest is refused.
    if (record.last_harvested() + cooldown > World.Seconds()) return false;
    // Must be read before the new time is written, or every harvest would look like a repeated one
    // of today.
    const bool again = record.last_harvested() >= World.Today();
    record.set_num_harvests(again ? record.num_harvests() + 1 : 1);  // of the day
    record.set_last_harvested(World.Seconds());
    record.set_is_settlement(type != Quest::RESOURCE_CENTER_POI_TYPE);
    Did<Quest::HarvestPoisObjective>(
        1, [&](const auto& goal) { return !goal.poi_type() || goal.poi_type() == type; });
    return true;
}

void Player::ForgetDeletions() {
    auto& inventory = *_account.mutable_inventory();
    // The last entry has the highest change number, thanks to Touch. It is read before the
    // erasing, because that very entry may be a deletion. Whoever knows only an older state can no
    // longer learn from the list what was deleted.
    if (!inventory.empty()) _account.set_remembers_since(inventory.rbegin()->changed());
    inventory.erase(std::remove_if(inventory.begin(), inventory.end(), std::mem_fn(&Holding::has_deleted)),
                    inventory.end());
}

void Player::Learn(const std::string& tutorialStep) {
    // A step counts once; repeating it changes nothing and brings no progress.
    if (tutorialStep.empty() || std::ranges::count(Stats().completed_tutorial_steps(), tutorialStep)) return;
    Change<PlayerStatsProto>().add_completed_tutorial_steps(tutorialStep);
    Did<Quest::CompleteTutorialObjective>(
        1,
        [&](const auto& goal) {
            const auto& steps = goal.completed_tutorials_goal();
            return std::ranges::find(steps, tutorialStep) != steps.end();
        },
        tutorialStep);
}

void Player::StartAnew() {
    // A copy, not a reference: the stats record goes with the inventory, but the accepted versions
    // must outlast it.
    const PlayerStatsProto before = Stats();
    const std::string season = World.SeasonAfter().id();
    // The points this player won go back out of the faction's score: 500 with a tally of 40
    // becomes 460. This needs both the tally and the faction, so it comes before either is
    // cleared.
    if (const auto tally = Account.tallies().find(season); tally != Account.tallies().end()) {
        auto& scores = *World.Edit(&World::mutable_scores, season).mutable_faction_scores();
        scores[Faction::FactionColor_Name(Account.player().faction())] -=
            ValueOr(tally->second.scores(), Leaderboard::VP_GAINED);
        Edit(&Account::mutable_tallies).erase(season);
    }
    Edit(&Account::mutable_inventory).Clear();
    Edit(&Account::mutable_balances).Clear();
    Edit(&Account::mutable_player).clear_faction();
    // Clearing leaves no deleted entries behind to tell what is gone. The new number marks that
    // break, and the records made below get later ones.
    _account.set_remembers_since(World.NextChange());

    const auto& start = World.Settings<Gmt::PlayerPropertiesProto>();
    auto& stats = Change<PlayerStatsProto>();
    stats.set_season_id(World.SeasonAfter().id());
    stats.set_region_id("home");
    *stats.mutable_unlockable_cards() = start.starting_unlockable_cards();
    stats.set_terms_of_service_version(before.terms_of_service_version());
    stats.set_chat_terms_of_service_version(before.chat_terms_of_service_version());
    stats.set_privacy_policy_version(before.privacy_policy_version());
    // The limits must be set before the newcomer package is given, or its cards and resources
    // would find no room and be forfeited.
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

    // Asking for these records is enough to create them, empty.
    Change<PurchasedItemsProto>();
    Change<PersonalParkPlayTileContainerProto>();
    auto& banner = Change<Badge::BannerProto>();
    banner.set_available_badge_slots(start.starting_banner_badge_slots());
    // Customizations that name no store item belong to everyone from the start.
    for (const auto& settings : World.Rules().settings())
        if (settings.has_banner_customization() && settings.banner_customization().store_item_id().empty())
            *banner.add_customizations() = settings.banner_customization();
    for (const auto& settings : World.Rules().settings())
        if (settings.has_achievement())
            *Change<AchievementStatusProto>(settings.achievement().id()).mutable_achievement() =
                settings.achievement();

    // Unlocked before the package is opened, so GiveCard finds these catalog entries and adds none
    // of its own for them.
    for (const std::string& card : World.Rules().known_card())
        Change<CatalogCardProto>(card).set_unlocked(true);
    GiveLoot("newcomer");
    Did<Quest::PlaySeasonsObjective>(1, {}, World.SeasonAfter().id());
    // What a new account starts with is not reported as a reward.
    Rewards.Clear();
}

}  // namespace Orvex::StandIns
