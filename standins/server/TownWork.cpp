/*
 * Carries out what contributions lead to. Support counts one towards the town hall; when that
 * fills, Raise extends the board and Complete applies the effects of the building's new level. For
 * towns on the map, Remember keeps the log, the scores and the council that follows from them, and
 * both it and TellHelpers send letters through Write. Faction points, exchange rates and visible
 * construction exist only for a SettlementProto, so the templates leave them out for a golden
 * settlement.
 */
#include "standins/server/TownWork.h"

#include <set>

#include "rpc/gamemaster/BuildingEffects.h"
#include "services/inventory/Currency.h"

namespace Orvex::StandIns {

using namespace Inventory;
using Building::BuildingProto;

const BuildingProto* BuildingOn(const Player& player, const Rpc::BuildPlotProto* plot) {
    return plot ? player.World.Rule<BuildingProto>(plot->building_id()) : nullptr;
}
// Goes from the card to its rule and from there to the building that the rule names; a break
// anywhere on that way gives null.
const BuildingProto* BuildingOf(const Player& player, const std::optional<CardItemProto>& card) {
    const auto* plan = player.World.Rule<Card::CardProto>(card ? card->id() : "");
    return plan ? player.World.Rule<BuildingProto>(plan->building_id()) : nullptr;
}

void ShowWork(const Player& player, Rpc::SettlementProto& town, Rpc::CurrentConstructionProto::Type type,
              const std::string& buildingId) {
    const auto faction = player.Account.player().faction();
    // There is one entry per faction, so new work replaces what the faction showed before, whoever
    // did it.
    auto& work = (*town.mutable_buildings_under_construction())[faction];
    work.Clear();
    work.set_type(type);
    work.set_building_id(buildingId);
    work.set_timestamp(player.World.Seconds());
    work.add_factions(faction);
}

// The level must already be the new one. Effects are applied for that level alone, so each level
// has to be completed once, as it is reached.
template <class Town>
void Complete(Player& player, Town& town, const BuildingProto& building, int level) {
    // Rewards may already hold points from earlier in the same request. If it goes from 10 to 25
    // here, the town is credited with 15.
    const int before = player.Rewards.vp();
    for (const auto& effect : building.on_build()) Apply(player, effect, level);
    if constexpr (std::is_same_v<Town, Rpc::SettlementProto>) {
        ShowWork(player, town, Rpc::CurrentConstructionProto::BUILDING, building.id());
        const auto faction = player.Account.player().faction();
        (*town.mutable_faction_vp_amounts())[faction] += player.Rewards.vp() - before;
        for (const auto& effect : building.on_build()) {
            if (!effect.has_lower_exchange_rate_effect()) continue;
            // The effect's amount is a total for the level, and the levels below have been taken
            // off already. With 1 at level 1 and 3 at level 2, reaching level 2 lowers the rate by
            // 2 more.
            const int less = EffectAmount(effect, level) - (level > 1 ? EffectAmount(effect, level - 1) : 0);
            const auto type = effect.lower_exchange_rate_effect().resource_type();
            auto& rates = (*town.mutable_exchange_rates())[faction];
            // A rate stops at 1, so a trade always costs at least one card: a rate of 2 lowered by
            // 3 becomes 1.
            SetRate(rates, type, std::max(1, RateOf(rates, type) - less));
        }
    }
}
template void Complete(Player&, Rpc::SettlementProto&, const BuildingProto&, int);
template void Complete(Player&, Rpc::PersonalSettlementProto&, const BuildingProto&, int);

// Expects the town hall to have its new level already, as Fill leaves it. The level is copied to
// the town, and the board then grows to match it.
template <class Town>
void Raise(Player& player, Town& town) {
    const int level = town.town_hall().level();
    if constexpr (std::is_same_v<Town, Rpc::SettlementProto>) town.set_level(level);
    LayOutBoard(town, player.World.Settings<Gmt::SettlementPropertiesProto>());
    if (const auto* centre = player.World.Rule<BuildingProto>(town.town_hall().building_id()))
        Complete(player, town, *centre, level);
    player.GiveExperience(player.World.Settings<Gmt::XPPropertiesProto>().upgrade_town_hall_xp());
}
template void Raise(Player&, Rpc::PersonalSettlementProto&);

// At the highest level nothing is counted and the answer is false. Otherwise it is true whether or
// not this contribution filled the town hall: with 5 required, the first four only count, and the
// fifth raises the level and starts again at 0.
template <class Town>
bool Support(Player& player, Town& town) {
    if (town.town_hall().level() >= player.World.Settings<Gmt::SettlementPropertiesProto>().max_level())
        return false;
    if (Fill(*town.mutable_town_hall())) Raise(player, town);
    return true;
}
template bool Support(Player&, Rpc::SettlementProto&);
template bool Support(Player&, Rpc::PersonalSettlementProto&);

// An override on the card's rule wins if it isn't 0; otherwise, and for a card without a rule, the
// rarity decides.
int PointsFor(const Player& player, const CardItemProto& card) {
    const auto& rules = player.World.Settings<Gmt::SettlementPropertiesProto>();
    const auto* data = player.World.Rule<Card::CardProto>(card.id());
    return data && data->vp_per_card_override() ? data->vp_per_card_override()
                                                : ListValue(rules.contribution_rarity_vp(), card.rarity());
}

namespace {

using CouncilNews = Event::SettlementCouncilStatusMessageProto;

// News of a council take the place of unread ones.
void TakeBackNews(Player& reader, const Rpc::StaticMapEntity& town) {
    // The uids are gathered first, so that no letter is removed while the list of them is still
    // being read. These news carry no id of the town, so title and image together have to tell
    // which town they are about.
    std::vector<std::string> letters;
    for (const auto* letter : reader.All<PrivateMessageProto>()) {
        const auto& old = letter->additional_contents().settlement_council_status();
        if (letter->additional_contents().has_settlement_council_status() &&
            letter->read_status() == Event::UNREAD && old.title() == town.title() &&
            old.image_url() == town.image_url())
            letters.push_back(letter->uid());
    }
    for (const std::string& letter : letters) reader.Remove<PrivateMessageProto>(letter);
}

// Nobody writes to those who live here.
void Write(GameWorld& world, const std::string& person, const std::function<void(Player&)>& write) {
    // Residents are the accounts with habits. The letter is written as the recipient's own Player,
    // who need not be the one acting.
    if (!ValueOr(world.State().accounts(), person).has_habits()) world.With(person, write);
}

// The order of the council matters: its first member is the mayor, and whoever isn't in it is out.
CouncilNews::Status SeatOf(const std::vector<std::string>& council, const std::string& person) {
    const auto seat = std::ranges::find(council, person);
    return seat == council.end()     ? CouncilNews::OUT_COUNCIL
           : seat == council.begin() ? CouncilNews::IS_MAYOR
                                     : CouncilNews::IN_COUNCIL;
}

}  // namespace

// Needs a townId that is on the map. Whoever completed the building gets a letter too if they are
// among its contributors.
void TellHelpers(Player& player, const std::string& townId, const Rpc::BuildPlotProto& plot) {
    const auto& town = player.World.Place(townId)->object().static_object();
    for (const auto& [helper, contributions] : InOrder(plot.player_contributions()))
        Write(player.World, helper, [&](Player& reader) {
            auto& news =
                *reader.SendLetter("", "").mutable_additional_contents()->mutable_completed_building();
            news.set_building_id(plot.building_id());
            news.set_poi_id(townId);
            news.set_poi_image_url(town.image_url());
            news.set_poi_name(town.title());
            news.set_player_name(player.Account.player().nickname());
            news.set_contributions(*contributions);
        });
}

// Needs a townId that is a settlement on the map. The points count for the faction, while seats in
// the council depend only on the resources given.
void Remember(Player& player, const std::string& townId, const std::string& cardId, int points, int cards) {
    Rpc::SettlementProto& town =
        *player.World.EditPlace(townId)->mutable_object()->mutable_static_object()->mutable_settlement_info();
    const auto faction = player.Account.player().faction();
    (*town.mutable_faction_vp_amounts())[faction] += points;
    (*town.mutable_contributions_per_faction())[faction] += 1;

    constexpr int kRemembered = 200;
    auto& log = player.World.Edit(&World::mutable_contributions, townId);
    // With 200 entries the oldest goes before the new one is added, so the log stays at 200.
    if (log.contributions_size() == kRemembered) log.mutable_contributions()->DeleteSubrange(0, 1);
    log.set_settlement_id(townId);
    auto& entry = *log.add_contributions();
    entry.set_player_id(player.Id);
    entry.set_timestamp(player.World.Seconds());
    entry.set_card_id(cardId);
    // One call is one contribution, however many cards it took; their number shows in the
    // resources.
    entry.set_count(1);
    entry.set_vp(points);
    entry.set_resources(cards * kPiecesPerCard);

    auto& scores = *town.mutable_contributions_per_player();
    auto* score = FirstOrNull(scores, [&](const auto& other) { return other.player_id() == player.Id; });
    if (!score) (score = scores.Add())->set_player_id(player.Id);
    score->set_resource_contributed(score->resource_contributed() + cards * kPiecesPerCard);
    // Sorted upwards and read from the back. If A with 20 draws level with B at 30, the stable
    // sort leaves A before B, so B still ranks higher.
    std::ranges::stable_sort(scores, {}, &Rpc::PlayerSettlementScore::resource_contributed);
    auto& council = *town.mutable_city_council_player_ids();
    // Copied, because the council is cleared and filled anew from the scores; the comparison below
    // needs both states.
    const std::vector<std::string> before(council.begin(), council.end());
    council.Clear();
    for (auto best = scores.rbegin(); best != scores.rend() && council.size() < 3; ++best)
        *council.Add() = best->player_id();
    const std::vector<std::string> now(council.begin(), council.end());
    // Takes in old and new members, so that whoever has lost a seat hears of it as well; the set
    // names each person once.
    std::set<std::string> concerned(before.begin(), before.end());
    concerned.insert(now.begin(), now.end());
    for (const std::string& member : concerned) {
        const auto seat = SeatOf(now, member);
        // If A, B, C becomes B, A, C, then A and B get letters and C doesn't. A swap of the second
        // and third changes no status and tells nobody.
        if (seat == SeatOf(before, member)) continue;
        Write(player.World, member, [&](Player& reader) {
            const auto& place = player.World.Place(townId)->object().static_object();
            // Has to come before the new letter, which is itself unread and about the same town
            // and would be removed with the others.
            TakeBackNews(reader, place);
            auto& news =
                *reader.SendLetter("", "").mutable_additional_contents()->mutable_settlement_council_status();
            news.set_title(place.title());
            news.set_image_url(place.image_url());
            news.set_status(seat);
        });
        // Reached only when the seat has changed, so a mayor who goes on giving doesn't meet the
        // objective again.
        if (member == player.Id && seat == CouncilNews::IS_MAYOR) player.Did<Quest::BecomeMayorObjective>();
    }
}

}  // namespace Orvex::StandIns
