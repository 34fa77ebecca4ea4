#pragma once

#include "engine/core/Scoped.h"
#include "engine/data/InsertionMap.h"
#include "protocol/Forward.h"
#include "settlement/board/Hex.h"
#include "settlement/board/TownKind.h"

namespace Orvex {

class IntroTutorial;
class IPlayerApi;

using TileTable = InsertionMap<HexFaceIndex, Rpc::HexTileProto>;
using PlotTable = InsertionMap<HexVertIndex, Rpc::BuildPlotProto>;

// Made up by the game: the server doesn't know it.
inline constexpr const char* kIntroTutorial = "IntroTutorial";

// The settlement that is open, of whatever kind, as the server last told it. What changes is announced, in
// this order: SettlementPlotsUpdated, SettlementTilesUpdated, SettlementTownHallUpdated.
class SettlementModel : public Service {
public:
    SettlementModel();
    ~SettlementModel() override;

    // The whole record, at first and whenever the server sends a newer one.
    void Replace(const std::string& poiId, const Rpc::StaticMapEntity& place);
    void Replace(const Rpc::PersonalSettlementProto& golden);
    void Replace(const Rpc::SoloSettlementProto& solo);
    // Parts of it, as replies bring them. Each goes where its own index says.
    void Store(const Rpc::BuildPlotProto& plot);
    void Store(const Rpc::HexTileProto& tile);
    void Store(const Rpc::TownHallProto& townHall);
    // None is open any more.
    void Clear();

    bool IsOpen() const { return !_poiId.empty(); }
    const std::string& PoiId() const { return _poiId; }
    const std::string& Title() const { return _title; }
    // The town in which the game begins: everything there happens on this device alone.
    bool IsIntroTutorial() const;
    SettlementType Type() const { return _type; }
    const TownKind& Kind() const { return *kTownKinds[int(_type)]; }
    int Level() const;
    bool Initialized() const;
    // The highest tier of buildings that may stand here.
    int BuildingTierLevel() const;
    const Rpc::TownHallProto& TownHall() const;
    // In the server's order.
    const TileTable& Tiles() const { return *_tiles; }
    const PlotTable& Plots() const { return *_plots; }
    // Null when there is none.
    const Rpc::HexTileProto* Tile(const HexFaceIndex& face) const;
    const Rpc::BuildPlotProto* Plot(const HexVertIndex& vertex) const;
    // What the record says beyond tiles and plots.
    const Rpc::SettlementProto& Record() const { return *_record; }

    // Whose tiles and plots are the player's here. Unset in a hometown: everything there is.
    FactionColor PlayerFaction() const;
    // Whose colours they wear, in a hometown too.
    FactionColor DisplayPlayerFaction() const;
    // The bank's, for the player's faction.
    const Rpc::SettlementExchangeRates& ExchangeRates() const { return *_rates; }
    int64_t VictoryPoints(FactionColor faction) const;

    // As long as one is held, changes are kept but not announced.
    class [[nodiscard]] Freeze {
    public:
        explicit Freeze(SettlementModel& model) : _model(&model) { ++model._freezes; }
        Freeze(Freeze&& other) noexcept : _model(std::move(other._model)) { other._model = nullptr; }
        Freeze& operator=(Freeze&& other) noexcept {
            std::swap(_model, other._model);
            return *this;
        }
        ~Freeze();

    private:
        Ref<SettlementModel> _model;
    };
    Freeze HoldUpdates() { return Freeze(*this); }

    void OnCreate() override;

private:
    enum Part { kPlots = 1, kTiles = 2, kTownHall = 4, kAll = 7 };
    void Take(SettlementType type, const std::string& poiId, Rpc::SettlementProto record);
    void Announce(int parts);

    Inject<IPlayerApi> _playerApi;
    Inject<IntroTutorial> _introTutorial{Need::Optional};
    SettlementType _type = SettlementType::Community;
    std::string _poiId, _title;
    const std::unique_ptr<Rpc::SettlementProto> _record;
    const std::unique_ptr<Rpc::SettlementExchangeRates> _rates;
    const std::unique_ptr<TileTable> _tiles;
    const std::unique_ptr<PlotTable> _plots;
    int _freezes = 0, _changed = 0;
};

}  // namespace Orvex
