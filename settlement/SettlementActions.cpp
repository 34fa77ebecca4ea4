/*
 * Sends what the player does in the open settlement to the server and brings the results into the
 * model. An action hands Do() a call and a store step; Do() lets one action run at a time, waits
 * for the reply and the animation, brings the holdings up to date and then runs the store step.
 * Where the call depends on the kind of town, Here() first picks the matching set of calls. News
 * from the server also arrives through the handler set in OnCreate(), which shares the
 * _awaitsReply flag with Do().
 */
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
#include "rpc/UntilAnswered.h"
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
    // Tests _awaitsReply and not _running, because after a lost reply Do() lowers the first early
    // to let fresh data in while the action still runs.
    On<StaticMapEntityUpdated>([this](const StaticMapEntityUpdated& signal) {
        if (!_awaitsReply && signal.Response.Success() && signal.Entity->id() == _model->PoiId())
            _model->Replace(_model->PoiId(), signal.Entity->static_object());
    });
}

template <class Call, class Store>
Task<bool> SettlementActions::Do(Call call, Task<> animation, Store store, Proof proof) {
    // A refused call returns before it touches the flags, so it can't end the action that is
    // already running.
    if (_running || _model->PoiId() == kIntroTutorial) co_return false;
    _running = _awaitsReply = true;
    _isLost = false;
    // A shared_ptr runs its deleter for a null pointer too, so this works as a guard that clears
    // the flags on each way out from here on.
    const std::shared_ptr<void> end(nullptr, [this](void*) {  // also after a failure
        _running = _awaitsReply = false;
    });
    // The player may open another settlement during the waits below, so later steps compare with
    // this before they touch the model.
    const std::string place = _model->PoiId();
    // Must be taken before the call goes out, as it is the state that Settle() starts from if no
    // answer comes.
    const auto before = co_await _deals->KnowHoldings();
    std::shared_ptr<void> change = _deals->Change();
    const auto reply = co_await call();
    _isLost = reply.TimedOut();
    // The animation may have ended with the screen that played it.
    co_await Until([&] { return !animation.Running(); });
    // First the holdings: whoever hears of the model's changes shows what the player can pay.
    co_await _deals->Follow(reply);
    if (_isLost) _deals->Settle(reply, before, proof);
    change = nullptr;
    // The flag has to fall before Refresh(): for a shared town Refresh() stores nothing itself,
    // and the handler in OnCreate() would ignore the update while a reply is awaited.
    if (_isLost && _model->PoiId() == place) {
        _awaitsReply = false;
        co_await Refresh();
    }
    _deals->TellIfLost(reply);
    // If another settlement is open by now, the reply must not be written into its model. The
    // caller still gets true, since the server did the work.
    if (reply.Success() && _model->PoiId() == place) store(*reply);
    co_return reply.Success();
}

// The calls of each kind of town, by the same names.
struct SettlementActions::SharedTown {
    BuildingApi& buildings;
    HarvestApi& harvests;
    std::string id;
    bool isTotem;

    auto Build(auto& card, auto plot) { return buildings.ConstructBuilding(id, card, plot, isTotem); }
    auto Contribute(auto plot, auto cards) {
        return buildings.ContributeToBuilding(id, plot, cards, isTotem);
    }
    // The replies name the changed plot differently, build_plot here and plot in a hometown. This
    // lets Contribute() read both.
    auto& PlotIn(auto& contributed) { return contributed.build_plot(); }
    auto BuyTile(auto tile, int amount) { return buildings.ContributeToTile(id, amount, tile, isTotem); }
    auto Collect(auto plot) { return buildings.CollectBuildingReward(id, plot); }
    auto Harvest(int dice, bool gold) { return harvests.ResourcesFromSettlement(id, dice, gold, isTotem); }
};
// Redefines all six calls. They hide those of the base by name and are not virtual, so a town must
// be passed on as its own type; through a SharedTown reference the shared calls would run.
struct SettlementActions::Hometown : SharedTown {
    auto Build(auto& card, auto plot) { return buildings.ConstructPersonalBuilding(card, plot, isTotem); }
    auto Contribute(auto plot, auto cards) {
        // The call takes a single card, so the first id is sent and further ones are ignored.
        return buildings.UpgradePersonalBuilding(plot, cards.empty() ? "" : cards[0], isTotem);
    }
    auto& PlotIn(auto& contributed) { return contributed.plot(); }
    auto BuyTile(auto, int) { return buildings.ContributeToPersonalTile(isTotem); }
    auto Collect(auto plot) { return buildings.CollectPersonalBuildingReward(plot); }
    auto Harvest(int dice, bool gold) {
        return harvests.ResourcesFromPersonalSettlement(dice, gold, isTotem);
    }
};
// BuyTile() and Collect() are inherited, so a solo town uses the shared calls with its id for
// these.
struct SettlementActions::SoloTown : SharedTown {
    auto Build(auto& card, auto plot) { return buildings.ConstructSoloBuilding(card, plot, isTotem); }
    auto Contribute(auto plot, auto cards) {
        return buildings.ContributeToSoloBuilding(id, plot, cards, isTotem);
    }
    auto Harvest(int dice, bool gold) { return harvests.ResourcesFromSoloSettlement(dice, gold, isTotem); }
};

// Does it with the calls of the open town.
template <class Act>
Task<bool> SettlementActions::Here(Act act) {
    // The id and the totem mode are fixed here, when the action starts. The act is compiled for
    // each of the three town types, so its body must suit them all.
    const SharedTown town{*_buildings, *_harvests, _model->PoiId(), IsTotemMode};
    if (_model->Type() == SettlementType::Golden) return act(Hometown{town});
    if (_model->Type() == SettlementType::Solo) return act(SoloTown{town});
    return act(town);
}

Task<bool> SettlementActions::Build(const HexVertIndex& plot, const std::string& cardUid, Task<> animation) {
    return Here([&](auto town) {
        // The outer lambda runs at once and may capture by reference. This one runs after Do() has
        // waited for the holdings, when the caller's arguments may be gone, so it holds copies. It
        // is mutable because the town's calls are not const.
        return Do([=]() mutable { return town.Build(cardUid, ToProto(plot)); }, std::move(animation),
                  [this](const auto& reply) {
                      if (reply.has_build_plot()) _model->Store(reply.build_plot());
                      Refresh();
                  });
    });
}

Task<bool> SettlementActions::Contribute(const HexVertIndex& plot, std::span<const std::string> cardUids,
                                         Task<> animation) {
    // A span doesn't own its strings and the call goes out after a wait, so they are copied first.
    const std::vector<std::string> uids(cardUids.begin(), cardUids.end());
    return Here([&](auto town) {
        return Do([=]() mutable { return town.Contribute(ToProto(plot), uids); }, std::move(animation),
                  [this, town](const auto& reply) mutable {
                      // An unset protobuf field reads as a default message, so has_index() tells a
                      // real plot from a missing one.
                      if (const auto& changed = town.PlotIn(reply); changed.has_index())
                          _model->Store(changed);
                      Refresh();  // a higher level may better the bank's rates
                  });
    });
}

Task<bool> SettlementActions::Upgrade(const HexVertIndex& plot, const std::string& cardUid) {
    // Goes past Here(), as the same call serves whatever kind of town is open.
    return Do([=, this] { return _buildings->UpgradeBuilding(_model->PoiId(), ToProto(plot), cardUid); }, {},
              [this](const auto& reply) {
                  if (reply.has_build_plot()) _model->Store(reply.build_plot());
              });
}

Task<bool> SettlementActions::ContributeToTownHall(std::span<const std::string> cardUids, Task<> animation) {
    const std::vector<std::string> uids(cardUids.begin(), cardUids.end());
    return Do([=, this] { return _buildings->ContributeToTownHall(_model->PoiId(), uids, IsTotemMode); },
              std::move(animation),
              [this](const auto& reply) {
                  if (reply.has_town_hall()) _model->Store(reply.town_hall());
                  // Fired after the hall is stored, so that listeners find the new state in the
                  // model.
                  Fire(ContributedToTownHallResponseSignal{reply.town_hall()});
                  // A count of 0 is taken as a level just completed: with 3 contributed the stored
                  // hall is enough, with 0 the settlement is asked for anew.
                  if (!reply.town_hall().contributed()) Refresh();  // a higher level opens new tiles
              });
}

Task<bool> SettlementActions::BuyTile(const HexFaceIndex& tile, int contributions, Task<> animation) {
    // Fired before Do() decides, so it is heard for a refused attempt as well.
    Fire(ContributeToTileActionSignal{});
    return Here([&](auto town) {
        return Do([=]() mutable { return town.BuyTile(ToProto(tile), contributions); }, std::move(animation),
                  [this](const auto& reply) {
                      if (reply.has_tile()) _model->Store(reply.tile());
                      Fire(ContributedToTileResponseSignal{reply.tile()});
                      if (reply.tile().purchased()) Refresh();  // it brings plots
                  });
    });
}

Task<bool> SettlementActions::BuildOutpost(Resource::CurrencyProto resources) {
    // Nothing from the reply is stored; the model learns of the outpost when the settlement is
    // next updated.
    return Do([=, this] { return _buildings->BuildOutpost(_model->PoiId(), resources, IsTotemMode); }, {},
              [](const auto&) {});
}

Task<bool> SettlementActions::Collect(const HexVertIndex& plot, TakeRewards take) {
    // Puts one building's rewards into the same tables that Harvest() uses, so one kind of
    // callback serves both. It isn't called when the action fails or another settlement has been
    // opened meanwhile.
    const auto store = [=, this](const auto& reply) {
        HarvestTables tables;
        auto& given = tables.buildings[plot];
        given.assign(reply.building_rewards().begin(), reply.building_rewards().end());
        take(reply.rewards(), tables);
        Refresh();  // some buildings help the town hall
    };
    return Here([&](auto town) {
        // Proof::Gain goes with the actions that give the player something: this one, Harvest()
        // and Remove().
        return Do([=]() mutable { return town.Collect(ToProto(plot)); }, {}, store, Proof::Gain);
    });
}

Task<bool> SettlementActions::Harvest(int dice, bool hitGold, TakeRewards take) {
    const auto store = [this, take = std::move(take)](const auto& reply) {
        if (reply.has_rewards()) take(reply.rewards(), HarvestTables(reply.settlement_rewards()));
        if (_model->Kind().isShared) Refresh();  // others act there, too
    };
    if (dice == 7 && !_model->Kind().isShared) dice = 1;  // no robber comes to the player's own towns
    return Here([&](auto town) {
        return Do([=]() mutable { return town.Harvest(dice, hitGold); }, {}, store, Proof::Gain);
    });
}

Task<bool> SettlementActions::Remove(const HexVertIndex& plot, Task<> animation) {
    return Do([=, this] { return _buildings->DestroyPersonalSettlementBuilding(ToProto(plot), IsTotemMode); },
              std::move(animation),
              [=, this](const auto& reply) {
                  if (reply.has_plot()) _model->Store(reply.plot());
                  // Fired even if the reply has no plot; when it has one, the model already holds
                  // it.
                  Fire(BuildingDestroyedSignal{plot});
              },
              Proof::Gain);
}

// A shared town is asked for by its id, and the answer reaches the model through the handler in
// OnCreate(). The player's own towns are part of the holdings, so the inventory is requested and
// the matching record is put into the model here.
Task<> SettlementActions::Refresh() {
    const std::string place = _model->PoiId();
    if (place.empty() || place == kIntroTutorial) co_return;
    if (_model->Kind().isShared) {
        // The entity manager is optional; without it the request goes out with a null entity.
        const auto known = _entities ? _entities->Find<Rpc::Entity>(place) : nullptr;
        const auto ask = [&] { return _ping->GetMapObjectById(place, known); };
        co_await UntilAnswered(*this, ask);
        co_return;
    }
    // The right side of the || is evaluated after the wait, so it notices a settlement opened
    // meanwhile, which must not receive this one's record.
    if (!co_await _inventory->RequestInventoryAndPoiCollection() || _model->PoiId() != place) co_return;
    if (_model->Type() == SettlementType::Golden)
        _model->Replace(_inventory->Held().Get<Rpc::PersonalSettlementProto>());
    else
        _model->Replace(_inventory->Held().Get<Rpc::SoloSettlementProto>());
}

}  // namespace Orvex
