/*
 * Keeps the open settlement in memory and tells listeners what has changed. The Replace methods
 * bring three kinds of record into one shape and hand it to Take, which moves tiles and plots into
 * tables of their own and leaves the rest in the record; Store changes a single part. Both ways
 * clamp the numbers and end in Announce, which gathers the changed parts as bits and fires their
 * signals once no Freeze is held. Tiles and plots have to be read from the tables, since the
 * record's own lists are emptied.
 */
#include "settlement/board/SettlementModel.h"

#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "guide/IntroTutorial.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "services/player/IPlayer.h"
#include "settlement/SettlementSignals.h"
#include "world/objects/PoiDepletedTimer.h"

namespace Orvex {

namespace {

// The work for a board grows with the square of its size, and sums have to fit: a damaged record ends where
// any board does.
constexpr int kHighestLevel = HexGrid::MapSize, kEdge = 2 * HexGrid::MapSize, kMostCards = 1'000'000;

// Each coordinate may run from -14 to 14, twice the map size either way. That the three add up to
// 0 isn't checked here.
bool IsOnBoard(const auto& index) {
    return std::ranges::all_of(std::array{index.x(), index.y(), index.z()},
                               [](int way) { return way >= -kEdge && way <= kEdge; });
}

// Works for tiles, plots and the town hall alike, as they share these three fields. A level of 500
// is kept as 7, a negative count as 0.
template <class Record>
void Limit(Record& record) {
    record.set_level(std::clamp(record.level(), 0, kHighestLevel));
    record.set_contributed(std::clamp(record.contributed(), 0, kMostCards));
    record.set_required_contributions(std::clamp(record.required_contributions(), 0, kMostCards));
}

template <class Index, class Record>
void Put(InsertionMap<Index, Record>& table, Record record) {
    // A record beyond the board is dropped silently; a later one for the same place replaces the
    // earlier.
    if (!IsOnBoard(record.index())) return;
    Limit(record);
    const Index index(record.index());
    table.insert_or_assign(index, std::move(record));
}

}  // namespace

SettlementModel::SettlementModel()
    : _record(std::make_unique<Rpc::SettlementProto>()),
      _rates(std::make_unique<Rpc::SettlementExchangeRates>()),
      _tiles(std::make_unique<TileTable>()),
      _plots(std::make_unique<PlotTable>()) {}
SettlementModel::~SettlementModel() = default;

void SettlementModel::OnCreate() {
    // Whoever fires this signal has all parts announced again, even if nothing changed.
    On<UpdateSettlementSignal>([this] { Announce(kAll); });
}

void SettlementModel::Replace(const std::string& poiId, const Rpc::StaticMapEntity& place) {
    // Set before Take, because Take announces and listeners may read the title then.
    _title = place.title();
    Take(SettlementType::Community, poiId, place.settlement_info());
}
void SettlementModel::Replace(const Rpc::PersonalSettlementProto& golden) {
    Rpc::SettlementProto record;
    const auto copy = [](const auto& from, auto& to) {
        for (const auto& entry : from) {
            auto& added = *to.Add();
            added.set_key(entry.key());
            *added.mutable_value() = entry.value();
        }
    };
    copy(golden.tiles(), *record.mutable_tiles());
    copy(golden.plots(), *record.mutable_plots());
    *record.mutable_town_hall() = golden.town_hall();
    record.set_initialized(golden.initialized());
    _title.clear();
    Take(SettlementType::Golden, kPersonalSettlement, std::move(record));
}
void SettlementModel::Replace(const Rpc::SoloSettlementProto& solo) {
    _title.clear();
    Take(SettlementType::Solo, kSoloSettlement, solo.settlement());
}

void SettlementModel::Take(SettlementType type, const std::string& poiId, Rpc::SettlementProto record) {
    _type = type;
    // Has to come before the new id is stored: rates outlast a newer record of the same
    // settlement, but not the change to another one.
    if (poiId != _poiId) _rates->Clear();
    _poiId = poiId;
    _tiles->clear();
    for (auto& entry : *record.mutable_tiles()) Put(*_tiles, std::move(*entry.mutable_value()));
    _plots->clear();
    for (auto& entry : *record.mutable_plots()) Put(*_plots, std::move(*entry.mutable_value()));
    // The values were moved out above, so what is left here are empty shells.
    record.clear_tiles();
    record.clear_plots();
    if (record.has_town_hall()) Limit(*record.mutable_town_hall());
    for (int& cards : *record.mutable_tile_contribution_at_level()) cards = std::clamp(cards, 0, kMostCards);
    *_record = std::move(record);
    // A record without those of the player's faction leaves them as they were.
    if (const auto rates = _record->exchange_rates().find(_playerApi->PlayerFaction());
        rates != _record->exchange_rates().end())
        *_rates = rates->second;
    else if (Kind().isShared && !IsIntroTutorial())
        Log::Warning(Format("Settlement is missing exchange rate: {0}, {1}", poiId,
                            EnumText(_playerApi->PlayerFaction())));
    // Comes last, when id, tables, record and rates belong together again.
    Announce(kAll);
}

void SettlementModel::Store(const Rpc::BuildPlotProto& plot) {
    Put(*_plots, plot);
    Announce(kPlots);
}
void SettlementModel::Store(const Rpc::HexTileProto& tile) {
    Put(*_tiles, tile);
    Announce(kTiles);
}
void SettlementModel::Store(const Rpc::TownHallProto& townHall) {
    *_record->mutable_town_hall() = townHall;
    Limit(*_record->mutable_town_hall());
    Announce(kTownHall);
}
void SettlementModel::Clear() {
    _poiId.clear();
    _title.clear();
    _record->Clear();
    _rates->Clear();
    _tiles->clear();
    _plots->clear();
    // Changes still waiting are forgotten, so a Freeze that ends later has nothing to announce for
    // the closed settlement.
    _changed = 0;
}

void SettlementModel::Announce(int parts) {
    _changed |= parts;
    if (_freezes || !IsOpen()) return;
    // Emptied before the signals go out, so that a listener which stores something begins a new
    // set of bits and doesn't repeat this one.
    parts = std::exchange(_changed, 0);
    if (parts & kPlots) Fire(SettlementPlotsUpdated{*_plots});
    if (parts & kTiles) Fire(SettlementTilesUpdated{*_tiles});
    if (parts & kTownHall) Fire(SettlementTownHallUpdated{TownHall()});
    if (parts) Fire(SettlementUpdated{});
}
SettlementModel::Freeze::~Freeze() {
    // A Freeze that was moved from has no model and does nothing. Of several held at once, the one
    // that brings the count to 0 announces; the 0 passed adds no part but lets the gathered ones
    // out.
    if (_model && !--_model->_freezes) _model->Announce(0);
}

bool SettlementModel::IsIntroTutorial() const {
    return _poiId == kIntroTutorial && _introTutorial && _introTutorial->IsRunning();
}
int SettlementModel::Level() const { return Kind().isShared ? _record->level() : 0; }
bool SettlementModel::Initialized() const { return _record->initialized(); }
int SettlementModel::BuildingTierLevel() const { return Kind().isShared ? TownHall().level() : 100; }
const Rpc::TownHallProto& SettlementModel::TownHall() const { return _record->town_hall(); }

template <class Table, class Key>
static auto* Found(const Table& table, const Key& key) {
    // The pointer leads into the table itself, so it must not be kept beyond the next Replace or
    // Clear.
    const auto entry = table.find(key);
    return entry == table.end() ? nullptr : &entry->second;
}
const Rpc::HexTileProto* SettlementModel::Tile(const HexFaceIndex& face) const {
    return Found(*_tiles, face);
}
const Rpc::BuildPlotProto* SettlementModel::Plot(const HexVertIndex& vertex) const {
    return Found(*_plots, vertex);
}

FactionColor SettlementModel::PlayerFaction() const {
    return _type == SettlementType::Golden ? Faction::UNSET_FACTION : _playerApi->PlayerFaction();
}
FactionColor SettlementModel::DisplayPlayerFaction() const { return _playerApi->PlayerFaction(); }
int64_t SettlementModel::VictoryPoints(FactionColor faction) const {
    const auto& amounts = _record->faction_vp_amounts();
    const auto found = amounts.find(faction);
    // While the tutorial runs, its offset is added for the player's own faction, even if the
    // record has no amount for it.
    const int more = IsIntroTutorial() && faction == PlayerFaction() ? _introTutorial->VpDisplayOffset() : 0;
    return (found == amounts.end() ? 0 : found->second) + more;
}

}  // namespace Orvex
