#include "settlement/harvest/SettlementViewDiceController.h"

#include "app/features/ClientFeatureFlags.h"
#include "app/localization/LocalizationManager.h"
#include "economy/Goods.h"
#include "engine/core/Euler.h"
#include "engine/ui/Ui.h"
#include "protocol/gamemaster/HexBuilding.pb.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/player/Card.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "protocol/world/SettlementInfo.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/Epoch.h"
#include "runtime/media/SoundManager.h"
#include "services/inventory/CardApi.h"
#include "services/inventory/Currency.h"
#include "services/inventory/InventoryApi.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/InventorySignals.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/inventory/RewardSignals.h"
#include "services/settlements/BuildingApi.h"
#include "settlement/SettlementActions.h"
#include "settlement/SettlementSignals.h"
#include "settlement/harvest/DicePodium.h"
#include "settlement/harvest/PlacePicture.h"
#include "settlement/harvest/RobberJumper.h"
#include "settlement/scene/SettlementScene.h"
#include "world/effects/Effects.h"
#include "world/objects/MapObjects.h"

namespace Orvex {

using Inventory::BuildingRewardsProto;
using Inventory::RewardsProto;

constexpr const char* kScreen = "SettlementDiceHarvest";
constexpr float kIntro = 0.8f;
constexpr BoardCamera::View kAbove{.pitch = 60, .low = {0.04f, 0.22f}, .high = {0.96f, 0.8f}};
static const ShownBy<SettlementViewDiceController> kDiceController{kScreen};

void SettlementDiceButton::OnCreate() {
    On<SettlementDiceButtonSignal>([this] { Fire(OpenScreenSignal{kScreen}); });
}

// --- The way of one throw

void SettlementViewDiceController::OnCreate() {
    OnTap(_exitButton, &SettlementViewDiceController::Skip);
    OnTap(_errors->CloseButton, [this] { Finish(false); });
    _throwArea->Pressed.Add(*this, [this](const Touch&) { CancelTutorial(); });
    On<InvokeTutorial>([this] { _isTutorial = true; });
    _score->Hide();
    _goldPanel->Hide();
}

void SettlementViewDiceController::OnOpen(const OpenScreenSignal&) {
    if (!_play.Running() && !_isScored && !_finished) _play = Play();
}

Task<> SettlementViewDiceController::Play() {
    if (!_scene->IsOpen()) {
        GoBack();
        co_return;
    }
    LayTray();
    _wasInRange = InRange();
    Fire(DiceTossStarted{});
    ShowDice();
    co_await Until([this] { return _finished || _tray->IsSettled(); });
    co_await Seconds(0.8f);
    if (_finished) co_return;

    const DiceTray::Roll roll = _tray->Read();
    _isScored = true;
    TellScore(roll);
    if (!IsInReach()) {
        Finish(false);
        co_return;
    }
    _errors->DisplayBuffer();
    const auto harvest = std::make_shared<Harvest>();  // the answer may come when this screen is gone
    auto take = [harvest](const RewardsProto& rewards, HarvestTables tables) {
        *harvest = {rewards, std::move(tables), true};
    };
    const bool isPaid = co_await _actions->Harvest(roll.Total(), roll.HitGold, std::move(take));
    _errors->HideBuffer();
    if (_actions->IsLost() || (isPaid && !harvest->isThere)) {
        _errors->ErrorDescriptionText->SetTextKey("Server delay, try again shortly.");
        _errors->DisplayError();
        co_return;
    }
    co_await Until([this] { return !_gold.Running(); });
    _tray->Leave();
    _sound->PlaySfx("hd_board_to_settlement_transition");
    if (isPaid) co_await ShowRewards(harvest, roll.Total());
    Finish(isPaid);
}

void SettlementViewDiceController::LayTray() {
    constexpr float kHeight = 60;
    _scene->CanFocus = false;
    _scene->Light().Clear();
    Node& node = _scene->Board().AddChild("DiceTray");
    node.SetLocalPosition({0, kHeight, 0});
    node.SetLocalRotation(FromEuler({0, _scene->Yaw(), 0}));
    _tray = node.Add<DiceTray>();
    if (HasExceededDailyGoldEarning()) _tray->TakeCoin();
    if (_model->Type() == SettlementType::Community) {
        node.Create<DicePodium>().Host().SetLocalPosition({0, 0, 18});
        const MapEntity place = _objects ? _objects->GetMapEntity(_model->PoiId()) : nullptr;
        node.Create<PlacePicture>().LoadImage(place ? place->static_object().image_url() : "");
    }
    _tray->GoldHit.Add(*this, [this] { _gold = CollectGold(); });
    _scene->View().Frame(_tray->Extent(), kAbove, kIntro);
    _tray->Enter();
}

Task<> SettlementViewDiceController::ShowDice() {
    co_await Seconds(0.5f);
    _tray->ShowDice();
    co_await Seconds(kIntro);
    if (_tray->IsThrown()) co_return;
    _tray->FollowWith(_scene->View().Lens());
    _demo = ShowHand();
}

// Across both dice, and away with them.
Task<> SettlementViewDiceController::ShowHand() {
    auto& hand = Host().Create<TutorialHandController>();
    _hand = hand;
    co_await Seconds(1);
    for (;;) {
        hand.SetPosition(_tray->Die(0).Host());
        co_await Seconds(0.5f);
        co_await hand.FadeIn();
        co_await Seconds(0.4f);
        co_await hand.TapDown();
        co_await hand.Move(_tray->Die(1).Host());
        co_await Seconds(0.35f);
        co_await hand.Move(hand.Position() + glm::vec2(0, 0.3f) * Ui::In(Scope()).ScreenSize());
        co_await Seconds(0.75f);
        co_await hand.TapUp();
        co_await hand.FadeOut();
        co_await Seconds(0.5f + 3);
    }
}
void SettlementViewDiceController::CancelTutorial() {
    _demo.Stop();
    if (_hand) _hand->Host().Destroy();
}

void SettlementViewDiceController::TellScore(const DiceTray::Roll& roll) {
    CancelTutorial();
    _exitButton->Hide();
    _score->SetValue(roll.Total());
    _score->Show();
    _score->Host().SetLocalScale(glm::vec3(0.8f));
    Scale(_score->Host(), glm::vec3(1), 0.35f).SetEase(Ease::OutBack);
    if (!_inventoryManager->IsTutorialStepCompleted("FIRST_HARVEST_DICE")) {
        _inventoryApi->AddPlayerCompletedTutorialStep("FIRST_HARVEST_DICE");
        _inventoryApi->AddPlayerCompletedTutorialStep(
            Format("FIRST_HARVEST_DICE_EARNINGS_{0}ROLL_{1}GOLD", roll.Total(), int(roll.HitGold)));
    }
    Fire(DiceTossLanded{roll.Total(), roll.HitGold});
}

Task<> SettlementViewDiceController::CollectGold() {
    _goldPanel->Show();
    Fire(InventoryButtonPeepSignal{4, 15});
    co_await _tray->Coin().Collect(_effects->PointOf(_effects->bag, 60));
    _goldPanel->Hide();
}

bool SettlementViewDiceController::HasExceededDailyGoldEarning() const {
    constexpr int64_t kDay = 86400;
    const auto& earned = _inventory->Held().Get<Inventory::PlayerStatsProto>().daily_free_gold();
    return Utils::Epoch::CurrentLong() < int64_t(earned.start_timestamp()) + kDay &&
           int(earned.free_gold_collected()) >= _gameMaster->MaxDailyGold();
}

void SettlementViewDiceController::OnUpdate() {
    if (_tray && _tray->IsThrown()) _hint->Hide();
    if (_finished || (_scene->IsOpen() && (_isScored || IsInReach()))) return;
    Finish(false);
    Fire(DiceTossAborted{});
}

bool SettlementViewDiceController::InRange() const {
    const IPoiEnterable* place = _objects ? _objects->FindEnterable(_model->PoiId()) : nullptr;
    return place && place->InRange();
}
bool SettlementViewDiceController::IsInReach() const {
    return !_wasInRange || InRange() ||
           !_inventoryManager->IsClientFeatureAvailable(ClientFeatureFlags::MAP_VIEW);
}

void SettlementViewDiceController::Skip() {
    if (_exitButton->Host().Active() && !(_tray && _tray->IsThrown())) Finish(false);
}

void SettlementViewDiceController::Finish(bool isCollected) {
    if (std::exchange(_finished, true)) return;
    CancelTutorial();
    if (_tray) _tray->Host().Destroy();
    GoBack();
    Fire(DiceTossFinished{isCollected});
}

void SettlementViewDiceController::OnDestroy() {
    if (_tray) _tray->Host().Destroy();
    if (_robber) _robber->Host().Destroy();
    if (!_scene->IsOpen()) return;
    _scene->CanFocus = true;
    _scene->Light().Clear();
}

// --- What it brought

void SettlementViewDiceController::Give(Harvest& harvest, const RewardsProto& part, BoardPiece* from) {
    AddAmounts(*harvest.rewards.mutable_currencies(), part.currencies(), -1);
    harvest.rewards.set_xp(std::max(harvest.rewards.xp() - part.xp(), 0));
    if (from)
        from->PlayTokenHarvestSequence(part);
    else
        Fire(RewardsCollectedSignal{part});
}

// One for each tile that pays; the one that is being visited stands out.
void SettlementViewDiceController::ShowChits(const std::vector<HexFaceIndex>& faces, size_t current) {
    _chits->Show<Label>(faces.size(), [&](Label& label, size_t i) {
        const Rpc::HexTileProto* tile = _model->Tile(faces[i]);
        label.SetStyle(i == current ? "chip" : "chip small");
        label.SetText(tile->chit_value() ? std::to_string(tile->chit_value()) : "*");
    });
}

Task<> SettlementViewDiceController::ShowRewards(std::shared_ptr<Harvest> harvest, int score) {
    const bool isRobbed = score == 7 && _model->Type() == SettlementType::Community;
    if (isRobbed)
        co_await VisitRobbed(*harvest);
    else
        co_await VisitTiles(*harvest);
    // Cards, and whatever no tile and no building shows.
    Fire(RewardsCollectedSignal{harvest->rewards});
}

bool SettlementViewDiceController::CanCollectAll() const {
    const auto level = _inventory->Held().Get<Inventory::PlayerStatsProto>().level();
    return uint32_t(level) >= _gameMaster->SettlementHarvestAllRequiredLevel();
}

void SettlementViewDiceController::LookAt(std::span<Node* const> things) {
    std::vector<glm::vec3> points;
    for (const Node* thing : things)
        for (int side = 0; side < 6; ++side)
            points.push_back(thing->LocalPosition() +
                             FromEuler({0, 60.f * float(side), 0}) * glm::vec3(0, 0, 11));
    _scene->Light().SetFocus(things);
    _scene->View().Frame(points, {.pitch = 40, .low = {0.12f, 0.42f}, .high = {0.88f, 0.84f}}, 0.5f);
}

std::vector<HexFaceIndex> SettlementViewDiceController::FromLeftToRight(const HarvestTables& tables) const {
    std::vector<std::pair<float, HexFaceIndex>> places;
    for (const auto& [face, reward] : tables.tiles)
        if (_scene->GetTile(face))
            places.emplace_back(
                _scene->View().Lens().WorldToViewport(_scene->ToWorld(ToWorldPosition(face))).x, face);
    std::ranges::stable_sort(places, {}, [](const auto& place) { return place.first; });
    std::vector<HexFaceIndex> faces;
    for (const auto& place : places) faces.push_back(place.second);
    return faces;
}

BuildingRewardsProto SettlementViewDiceController::Shown(const HarvestTables& tables,
                                                         const HexVertIndex& plot) const {
    const auto* building = _buildings->GetBuildingProto(_model->Plot(plot)->building_id());
    const auto isDiceGame = [this](const std::string& id) {
        const auto* card = _cards->GetCardProtoById(id);
        return card && card->type() == Card::MINIGAME_CARD;
    };
    return Combined(tables.buildings.at(plot), building ? building->on_roll_size() : 0, isDiceGame);
}

Task<> SettlementViewDiceController::VisitTiles(Harvest& harvest) {
    const HarvestTables& tables = harvest.tables;
    const std::vector<HexFaceIndex> faces = FromLeftToRight(tables);
    if (faces.empty()) co_return;
    _sound->PlaySfx("hd_chit_reveal");
    std::vector<Node*> all;
    for (const HexFaceIndex& face : faces) all.push_back(&_scene->GetTile(face)->Host());
    LookAt(all);
    co_await Seconds(1);

    const bool canCollectAll = CanCollectAll();
    bool isAll = false;
    std::vector<HexVertIndex> visited;
    _score->Hide();
    for (size_t i = 0; i < faces.size(); ++i) {
        const HexFaceIndex& face = faces[i];
        ShowChits(faces, i);
        const auto& reward = tables.tiles.at(face);
        const RewardsProto fromTile = Counted(reward);
        if (!isAll) {
            Node* const tile = &_scene->GetTile(face)->Host();
            LookAt(std::span(&tile, 1));
            const Good* good = GoodOf(reward.tile_reward().resource_type());
            _collect->Show(_texts->GetResourceTileText(reward.tile_reward().resource_type()),
                           good ? good->icon : "tile", fromTile);
            isAll = co_await _collect->Ask(canCollectAll) == SettlementViewRewardsCollectUi::AllCollected;
        }
        Give(harvest, fromTile, _scene->GetTile(face));
        for (const HexVertIndex& corner : Corners(face)) {
            if (!tables.buildings.contains(corner) || !_scene->GetBuilding(corner)) continue;
            if (std::ranges::count(visited, corner)) continue;
            visited.push_back(corner);
            const BuildingRewardsProto shown = Shown(tables, corner);
            const RewardsProto fromBuilding = Counted(shown);
            if (!isAll) {
                Node* const house = &_scene->GetBuilding(corner)->Host();
                LookAt(std::span(&house, 1));
                const auto* building = _buildings->GetBuildingProto(_model->Plot(corner)->building_id());
                _collect->Show(building ? building->title_loc_key() : "", "house", fromBuilding,
                               shown.loot_package().card_id_size());
                isAll = co_await _collect->Ask(canCollectAll) == SettlementViewRewardsCollectUi::AllCollected;
            }
            Give(harvest, fromBuilding, _scene->GetBuilding(corner));
        }
    }
}

// A seven: the robber brings something from each of the others.
Task<> SettlementViewDiceController::VisitRobbed(Harvest& harvest) {
    _sound->PlaySfx("st_robber_appear");
    _collect->Show("The robber is on your side!", "crate", {});
    co_await _collect->Ask(false);
    _robber = _scene->Board().Create<RobberJumper>();
    // The next one around the table first.
    for (const int step : {1, 2}) {
        const auto faction = Faction::FactionColor((_model->PlayerFaction() - 1 + step) % 3 + 1);
        RewardsProto sum;
        std::vector<Node*> robbed;
        glm::vec3 middle(0);
        float tiles = 0;
        for (const auto& [face, reward] : harvest.tables.tiles) {
            const auto* tile = _model->Tile(face);
            if (!tile || tile->faction() != faction) continue;
            AddAmounts(*sum.mutable_currencies(), Counted(reward).currencies());
            if (HexTile* shown = _scene->GetTile(face)) robbed.push_back(&shown->Host());
            middle += ToWorldPosition(face), ++tiles;
            for (const HexVertIndex& corner : Corners(face)) {
                auto& rewards = harvest.tables.buildings[corner];
                if (rewards.empty() || !_scene->GetBuilding(corner)) continue;
                const RewardsProto taken = Counted(rewards.back());
                AddAmounts(*sum.mutable_currencies(), taken.currencies());
                sum.set_xp(sum.xp() + taken.xp());
                robbed.push_back(&_scene->GetBuilding(corner)->Host());
                rewards.pop_back();
            }
        }
        if (robbed.empty()) continue;
        LookAt(robbed);
        Node* const robber = &_robber->Host();
        _scene->Light().AddFocus(std::span(&robber, 1));
        co_await _robber->JumpToPosition(_scene->ToWorld(middle / tiles));
        _collect->Show(_texts->GetTeamNameByColor(faction), "crate", sum);
        co_await _collect->Ask(false);
        Give(harvest, sum);
        co_await _robber->JumpOut();
    }
    _robber->Host().Destroy();
}

}  // namespace Orvex
