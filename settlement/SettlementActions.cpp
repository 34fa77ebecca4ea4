#include "settlement/SettlementActions.h"

#include "engine/core/FrameLoop.h"
#include "platform/plugin/GameEntityManager.h"
#include "protocol/inventory/HarvestActions.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/settlement/HexSettlementRpc.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "protocol/world/Mapobjectrpc.pb.h"
#include "rpc/PingApi.h"
#include "services/inventory/Deals.h"
#include "services/inventory/HarvestApi.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/settlements/BuildingApi.h"
#include "settlement/SettlementSignals.h"
#include "settlement/harvest/HarvestTables.h"

namespace Orvex {

// Whatever the server tells of the open settlement, whoever asked, goes into the model. Not while something
// is done there: its reply is newer.
void SettlementActions::OnCreate() {
    On<StaticMapEntityUpdated>([this](const StaticMapEntityUpdated& signal) {
        if (!_running && signal.Response.Success() && signal.Entity->id() == _model->PoiId())
            _model->Replace(_model->PoiId(), signal.Entity->static_object());
    });
}

template <class Call, class Store>
Task<bool> SettlementActions::Do(Call call, Task<> animation, Store store) {
    if (_running || _model->PoiId() == kIntroTutorial) co_return false;
    _running = true;
    _isLost = false;
    const std::shared_ptr<void> end(nullptr, [this](void*) { _running = false; });  // also after a failure
    const std::string place = _model->PoiId();
    const auto reply = co_await call();
    _isLost = reply.TimedOut();
    // The animation may have ended with the screen that played it.
    co_await Until([&] { return !animation.Running(); });
    // First the holdings: whoever hears of the model's changes shows what the player can pay.
    co_await _deals->Follow(reply);
    if (_isLost)
        Refresh();  // the server may have done it all the same
    else if (reply.Success() && _model->PoiId() == place)
        store(*reply);
    co_return reply.Success();
}

Task<bool> SettlementActions::Build(const HexVertIndex& plot, const std::string& cardUid, Task<> animation) {
    const auto at = ToProto(plot);
    const auto store = [this](const auto& reply) {
        _model->Store(reply.build_plot());
        Refresh();
    };
    switch (_model->Type()) {
        case SettlementType::Golden:
            return Do([=, this] { return _buildings->ConstructPersonalBuilding(cardUid, at, IsTotemMode); },
                      std::move(animation), store);
        case SettlementType::Solo:
            return Do([=, this] { return _buildings->ConstructSoloBuilding(cardUid, at, IsTotemMode); },
                      std::move(animation), store);
        default:
            return Do(
                [=, this] {
                    return _buildings->ConstructBuilding(_model->PoiId(), cardUid, at, IsTotemMode);
                },
                std::move(animation), store);
    }
}

Task<bool> SettlementActions::Contribute(const HexVertIndex& plot, std::span<const std::string> cardUids,
                                         Task<> animation) {
    const auto at = ToProto(plot);
    const std::vector<std::string> uids(cardUids.begin(), cardUids.end());
    const auto store = [this](const auto& reply) {
        _model->Store(reply.build_plot());
        Refresh();  // a higher level may better the bank's rates
    };
    switch (_model->Type()) {
        case SettlementType::Golden:
            return Do(
                [=, this] {
                    return _buildings->UpgradePersonalBuilding(at, uids.empty() ? "" : uids[0], IsTotemMode);
                },
                std::move(animation), [this](const auto& reply) { _model->Store(reply.plot()); });
        case SettlementType::Solo:
            return Do(
                [=, this] {
                    return _buildings->ContributeToSoloBuilding(_model->PoiId(), at, uids, IsTotemMode);
                },
                std::move(animation), store);
        default:
            return Do(
                [=, this] {
                    return _buildings->ContributeToBuilding(_model->PoiId(), at, uids, IsTotemMode);
                },
                std::move(animation), store);
    }
}

Task<bool> SettlementActions::Upgrade(const HexVertIndex& plot, const std::string& cardUid) {
    return Do([=, this] { return _buildings->UpgradeBuilding(_model->PoiId(), ToProto(plot), cardUid); }, {},
              [this](const auto& reply) { _model->Store(reply.build_plot()); });
}

Task<bool> SettlementActions::ContributeToTownHall(std::span<const std::string> cardUids, Task<> animation) {
    const std::vector<std::string> uids(cardUids.begin(), cardUids.end());
    return Do([=, this] { return _buildings->ContributeToTownHall(_model->PoiId(), uids, IsTotemMode); },
              std::move(animation),
              [this](const auto& reply) {
                  _model->Store(reply.town_hall());
                  Fire(ContributedToTownHallResponseSignal{reply.town_hall()});
                  if (!reply.town_hall().contributed()) Refresh();  // a higher level opens new tiles
              });
}

Task<bool> SettlementActions::BuyTile(const HexFaceIndex& tile, int contributions, Task<> animation) {
    const auto store = [this](const auto& reply) {
        _model->Store(reply.tile());
        Fire(ContributedToTileResponseSignal{reply.tile()});
        if (reply.tile().purchased()) Refresh();  // it brings plots
    };
    Fire(ContributeToTileActionSignal{});
    if (_model->Type() == SettlementType::Golden)
        return Do([this] { return _buildings->ContributeToPersonalTile(IsTotemMode); }, std::move(animation),
                  store);
    return Do(
        [=, this] {
            return _buildings->ContributeToTile(_model->PoiId(), contributions, ToProto(tile), IsTotemMode);
        },
        std::move(animation), store);
}

Task<bool> SettlementActions::BuildOutpost(Resource::CurrencyProto resources) {
    return Do([=, this] { return _buildings->BuildOutpost(_model->PoiId(), resources, IsTotemMode); }, {},
              [](const auto&) {});
}

Task<bool> SettlementActions::Collect(const HexVertIndex& plot, TakeRewards take) {
    const auto at = ToProto(plot);
    const auto store = [=, this](const auto& reply) {
        HarvestTables tables;
        auto& given = tables.buildings[plot];
        given.assign(reply.building_rewards().begin(), reply.building_rewards().end());
        take(reply.rewards(), tables);
        Refresh();  // some buildings help the town hall
    };
    if (_model->Type() == SettlementType::Golden)
        return Do([=, this] { return _buildings->CollectPersonalBuildingReward(at); }, {}, store);
    return Do([=, this] { return _buildings->CollectBuildingReward(_model->PoiId(), at); }, {}, store);
}

Task<bool> SettlementActions::Harvest(int dice, bool hitGold, TakeRewards take) {
    const auto store = [take = std::move(take)](const auto& reply) {
        if (reply.has_rewards()) take(reply.rewards(), HarvestTables(reply.settlement_rewards()));
    };
    // No robber comes to the player's own towns.
    const int own = dice == 7 ? 1 : dice;
    switch (_model->Type()) {
        case SettlementType::Golden:
            return Do(
                [=, this] { return _harvests->ResourcesFromPersonalSettlement(own, hitGold, IsTotemMode); },
                {}, store);
        case SettlementType::Solo:
            return Do([=, this] { return _harvests->ResourcesFromSoloSettlement(own, hitGold, IsTotemMode); },
                      {}, store);
        default:
            return Do(
                [=, this] {
                    return _harvests->ResourcesFromSettlement(_model->PoiId(), dice, hitGold, IsTotemMode);
                },
                {}, store);
    }
}

Task<bool> SettlementActions::Remove(const HexVertIndex& plot, Task<> animation) {
    return Do([=, this] { return _buildings->DestroyPersonalSettlementBuilding(ToProto(plot), IsTotemMode); },
              std::move(animation),
              [=, this](const auto& reply) {
                  _model->Store(reply.plot());
                  Fire(BuildingDestroyedSignal{plot});
              });
}

Task<> SettlementActions::Refresh() {
    const std::string place = _model->PoiId();
    if (place.empty() || place == kIntroTutorial) co_return;
    if (_model->Type() == SettlementType::Community) {
        const auto known = _entities ? _entities->Find<Rpc::Entity>(place) : nullptr;
        co_await _ping->GetMapObjectById(place, known);
        co_return;
    }
    if (!co_await _inventory->RequestInventoryAndPoiCollection() || _model->PoiId() != place) co_return;
    if (_model->Type() == SettlementType::Golden)
        _model->Replace(_inventory->Held().Get<Rpc::PersonalSettlementProto>());
    else
        _model->Replace(_inventory->Held().Get<Rpc::SoloSettlementProto>());
}

}  // namespace Orvex
