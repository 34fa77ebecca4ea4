/*
 * Fills one panel with what a tile, a building, the robber or a whole throw has brought, then asks
 * the player to take it. OnCreate hides the optional parts, and the Set methods show those they
 * need. Amounts run through Tell, which drops what is not positive, to Write, which adds a line.
 * Call one Set method before Ask: lines are added and not cleared, and Ask destroys the node at
 * the end.
 */
#include "settlement/harvest/SettlementViewRewardsCollectUi.h"

#include "app/localization/LocalizationManager.h"
#include "app/screens/Tapped.h"
#include "economy/Goods.h"
#include "engine/ui/Tweens.h"
#include "protocol/gamemaster/HexBuilding.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/Card.pb.h"
#include "protocol/world/SettlementInfo.pb.h"
#include "rpc/gamemaster/KnownIds.h"
#include "runtime/Epoch.h"
#include "services/inventory/CardApi.h"
#include "services/inventory/Currency.h"
#include "settlement/harvest/HarvestTables.h"
#include "settlement/harvest/RewardSettings.h"
#include "settlement/harvest/RisingPanel.h"

namespace Orvex {

using Inventory::BuildingRewardsProto;
using Inventory::RewardsProto;

static constexpr const char *kNextHarvest = "Next harvest", *kReady = "Ready", *kDiceRolls = "dice rolls";

void SettlementViewRewardsCollectUi::OnCreate() {
    _panel->Hide();
    _amounts->Hide();
    for (Element* part : std::initializer_list<Element*>{&*_type, &*_cooldown, &*_faction, &*_chit})
        part->Hide();
    _gameCard->Host().SetActive(false);
}

// --- Amounts

void SettlementViewRewardsCollectUi::Write(std::string icon, std::string text) {
    auto& line = _amounts->Host().Create<Label>();
    line.SetStyle("tally");
    line.SetIcon(icon);
    line.SetText(text);
    // The list was hidden in OnCreate and appears with its first line, so a harvest without
    // amounts leaves no empty box.
    _amounts->Show();
}
void SettlementViewRewardsCollectUi::Tell(std::string icon, int amount, Resource::ResourceType type) {
    if (amount > 0) Write(std::move(icon), "+" + AmountText(type, amount));
}
void SettlementViewRewardsCollectUi::UpdateResource(Resource::ResourceType type, int amount) {
    // Types without an entry among the goods write nothing.
    if (const Good* good = GoodOf(type)) Tell(good->icon, amount, type);
}
void SettlementViewRewardsCollectUi::UpdateResources(const Resource::CurrencyProto& amounts) {
    for (const auto type : {Resource::ORE, Resource::LUMBER, Resource::BRICK, Resource::GRAIN, Resource::WOOL,
                            Resource::GOLD, Resource::RESEARCH_POINT})
        UpdateResource(type, Amount(amounts, type));
}

void SettlementViewRewardsCollectUi::ShowGameCard(const RewardsProto& all) {
    // Looks at the first card alone, and shows it only if it is known and of the minigame kind.
    const auto* card = all.dev_cards().empty() ? nullptr : _cards->GetCardProtoById(all.dev_cards(0).id());
    if (!card || card->type() != Card::MINIGAME_CARD) return;
    _gameCard->Show(*card);
    _gameCard->Host().SetActive(true);
}

// --- What it is about

void SettlementViewRewardsCollectUi::SetTile(const BuildingRewardsProto& reward) {
    const auto type = reward.tile_reward().resource_type();
    const Good* good = GoodOf(type);
    _picture->Show(good);
    if (good) _picture->SetIcon(good->icon);
    // For an unknown type the title is empty, and UpdateResource below writes no line either.
    _title->SetText(good ? _texts->GetResourceTileText(type) : "");
    UpdateResource(type, reward.tile_reward().amount());
}

void SettlementViewRewardsCollectUi::SetBuilding(const Rpc::BuildPlotProto& plot,
                                                 const Building::BuildingProto& building,
                                                 const BuildingRewardsProto& reward) {
    _title->SetText(_texts->GetTextByKey(building.title_loc_key()));
    _type->SetText(_texts->GetBuildingTypeName(building));
    _type->Show(!_type->Text().empty());
    const auto look = _buildingMappings->find(building.id());
    const auto monument = _monuments->find(plot.faction());
    _picture->SetStyle("thumb");
    // The monument takes its faction's picture if there is one. Otherwise the building's own
    // sprite is used, and the plain house when it has no entry or an empty one.
    _picture->SetIcon(building.id() == Known::Buildings.Monument && monument != _monuments->end()
                          ? monument->second
                      : look == _buildingMappings->end() || look->second.RenderedSprite.empty()
                          ? "house"
                          : look->second.RenderedSprite);
    UpdateResources(reward.loot_package().currencies());
    Tell("xp", reward.loot_package().xp());
    Tell("card", CountCards(reward));
    const auto& meter = reward.building_meter_update();
    if (reward.has_grant_charged_contribution())
        Tell("townHall", std::atoi(reward.grant_charged_contribution().contribution_amount().c_str()));
    else if (meter.meter())  // a throw has charged it
        Write("hourglass", std::to_string(meter.meter()) + "/" + std::to_string(meter.limit()));
}

// Two texts for one label: the first is seen at once, the second is kept until Ask has its answer.
void SettlementViewRewardsCollectUi::ShowNextHarvest(const std::string& now, std::string then) {
    _cooldown->SetText(now);
    _cooldown->Show();
    _nextHarvest = std::move(then);
}

void SettlementViewRewardsCollectUi::SetTimedBuilding(const Rpc::BuildPlotProto& plot,
                                                      const Building::BuildingProto& building,
                                                      const BuildingRewardsProto& reward,
                                                      const RewardsProto& all) {
    SetBuilding(plot, building, reward);
    ShowGameCard(all);
    // Seconds until the next harvest, held at 0 when the time has already passed.
    const int64_t left = std::max<int64_t>(
        reward.building_timestamp_update().can_collect_timestamp() - Utils::Epoch::CurrentLong(), 0);
    const std::string prefix = _texts->GetTextByKey(kNextHarvest);
    ShowNextHarvest(
        prefix + ": <b>" + _texts->GetTextByKey(kReady),
        prefix + Format(": <color=#BF3939><b>{0:00}:{1:00}", int(left / 3600), int(left / 60 % 60)));
}

void SettlementViewRewardsCollectUi::SetMeterBuilding(const Rpc::BuildPlotProto& plot,
                                                      const Building::BuildingProto& building,
                                                      const BuildingRewardsProto& reward,
                                                      const RewardsProto& all) {
    SetBuilding(plot, building, reward);
    ShowGameCard(all);
    // The same two steps as for a timed building, but counted in throws: the second text names the
    // full limit, as the meter begins anew.
    ShowNextHarvest(_texts->GetTextByKey(kNextHarvest) + ": <b>" + _texts->GetTextByKey(kReady),
                    _texts->Format("Next Harvest: <color=#BF3939><b>{0} {1}",
                                   reward.building_meter_update().limit(), _texts->GetTextByKey(kDiceRolls)));
}

void SettlementViewRewardsCollectUi::SetRobber(Faction::FactionColor faction,
                                               std::span<const BuildingRewardsProto> rewards) {
    _title->SetText(_texts->GetTeamNameByColor(faction));
    _picture->Hide();
    _faction->SetFaction(faction);
    _faction->Show();
    // What was taken from several places is added up, so each resource gets one line.
    UpdateResources(SumOf(rewards).currencies());
}

void SettlementViewRewardsCollectUi::SetCollectAll(int diceValue,
                                                   std::span<const BuildingRewardsProto> rewards,
                                                   const RewardsProto& all) {
    _title->SetTextKey("Your harvest");
    _picture->Hide();
    _chit->SetValue(diceValue);
    _chit->Show();
    const RewardsProto sum = SumOf(rewards);
    int cards = 0;
    // Cards are counted reward by reward, apart from the sum of the goods.
    for (const BuildingRewardsProto& reward : rewards) cards += CountCards(reward);
    // Research goes first here, while UpdateResources puts it last.
    UpdateResource(Resource::RESEARCH_POINT, sum.currencies().research());
    for (const auto type :
         {Resource::ORE, Resource::LUMBER, Resource::BRICK, Resource::GRAIN, Resource::WOOL, Resource::GOLD})
        UpdateResource(type, Amount(sum.currencies(), type));
    Tell("xp", sum.xp());
    Tell("card", cards);
    // The big card appears only when no cards are counted in the line above.
    if (!cards) ShowGameCard(all);
}

// --- Until it is taken

Task<SettlementViewRewardsCollectUi::Answer> SettlementViewRewardsCollectUi::Ask(bool showCollectAll) {
    constexpr float kIn = 0.3f, kOut = 0.2f;
    _collectAllButton->Show(showCollectAll);
    _panel->Show();
    // Must be worked out before the panel is moved down. At height 0 with a panel 300 high it
    // gives -400; asked after the move it would give -800.
    const glm::vec2 below = BelowScreen(*_panel);
    RiseFromBelow(*_panel, kIn, Ease::OutCubic);

    const Button* answer = co_await Tapped(*this, *_collectButton, *_collectAllButton);
    // Blocks both buttons, so that a second tap does nothing while the panel leaves.
    Host().GetOrAdd<CanvasGroup>().SetInteractable(false);
    const Answer taken = answer == _collectAllButton.Get() ? AllCollected : Collected;
    // Only timed and meter buildings have set this text. It stays for a moment so that the player
    // can read when to come back; collecting everything at once skips the wait.
    if (!_nextHarvest.empty() && taken == Collected) {
        _cooldown->SetText(_nextHarvest);
        // Not awaited: the buttons fade while the delay is already running.
        Fade(_buttons->Host().GetOrAdd<CanvasGroup>(), 0, 0.2f);
        co_await Seconds(RewardSettings::SpecialBuildingDelayHideUi);
    }
    co_await MoveAnchored(*_panel, below, kOut).SetEase(Ease::InCubic);
    // The answer is a local value, so it can still be returned after the node is told to go.
    Host().Destroy();
    co_return taken;
}

}  // namespace Orvex
