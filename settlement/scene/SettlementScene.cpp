/*
 * Builds the view of a settlement, keeps its pieces in step with the model and turns taps into
 * selections. Open creates root, board, camera and gestures and then asks for an update; the
 * handlers for tiles, plots and town hall fill the board through Match, which adds and removes
 * only what differs. A tap goes from OnTap through a piece or a face to a selection signal, and
 * the handlers of that signal move the focus and lift the piece. The handlers stay registered
 * while nothing is open, so each board handler first checks _board.
 */
#include "settlement/scene/SettlementScene.h"

#include "app/localization/LocalizationManager.h"
#include "app/screens/ScreenHistoryManager.h"
#include "app/screens/TapLimiter.h"
#include "economy/boosts/ChitFlipperPlacementScreen.h"
#include "engine/core/Euler.h"
#include "engine/render/Light.h"
#include "engine/render/Shapes.h"
#include "engine/text/Format.h"
#include "engine/ui/Gestures.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/inventory/HexModifier.pb.h"
#include "protocol/world/SettlementInfo.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/Epoch.h"
#include "runtime/media/SoundManager.h"
#include "services/inventory/Boosts.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/settlements/BuildingApi.h"
#include "services/settlements/SettlementRules.h"
#include "settlement/board/BoardRules.h"
#include "world/WorldSignals.h"
#include "world/effects/Celebrations.h"
#include "world/looks/TeamColor.h"

namespace Orvex {

using Faction::FactionColor;

void SettlementScene::OnCreate() {
    On(&SettlementScene::OnPlotsUpdated);
    On(&SettlementScene::OnTilesUpdated);
    On(&SettlementScene::OnTownHallUpdated);
    On(&SettlementScene::OnFaceSelected);
    On(&SettlementScene::OnVertexSelected);
    On<ChitFlipperBoost>([this](const ChitFlipperBoost& signal) { _isFlipping = signal.Begin; });
    On<RoadViewOpened>([this] { Show(false); });
    On<RoadViewClosed>([this] { Show(true); });
}

// The board grows to 1 or shrinks to 0. The root is switched on before growing but off only after
// shrinking, so that the movement can be seen both ways. With nothing open the tween is empty.
Tween SettlementScene::Show(bool isShown) {
    if (!_board) return {};
    if (isShown) _root->SetActive(true);
    _size.Kill();
    _size = Scale(*_board, glm::vec3(isShown), 0.3f).SetEase(Ease::InOutCubic).OnComplete([this, isShown] {
        if (_root && !isShown) _root->SetActive(false);
    });
    return _size;
}

void SettlementScene::Open(bool isForPicture) {
    Close();
    _isForPicture = isForPicture;
    // Far below the map, so that neither sees the other.
    _root = _scene->AddChild("Settlement");
    _root->SetLocalPosition({0, -6000, 0});
    _root->Add<Stage>();
    _board = _root->AddChild("Board");
    _camera = _root->AddChild("BoardCamera").Add<BoardCamera>();
    _camera->yaw = Yaw();
    _light = _camera->Host().Add<Spotlight>();
    auto& sun = _root->Create<Engine::Light>();
    sun.intensity = 0.56f;  // a little more than that of the world
    sun.Host().SetLocalRotation(FromEuler({52, Yaw() + 35, 0}));
    auto& sea = _root->Create<MeshRenderer>();
    sea.mesh = std::make_shared<Mesh>(Shapes::Cylinder(2600, 0.4f, 48));
    sea.SetMaterial(_kit->Plain(Rgb(0x2C86B4)));
    sea.castsShadow = sea.solid = false;
    sea.Host().SetLocalPosition({0, -1.9f, 0});

    _root->Add<TouchLayer>().MoveToFront();
    _tap = _root->Add<TapGesture>();
    _tap->Tapped.Add(*_board, [this] { OnTap(); });
    auto& move = _root->Add<TransformGesture>();
    move.Changed.Add(*_board, [this, &move] {
        if (!CanFocus) return;
        _camera->Pan(move.PreviousScreenPosition(), move.ScreenPosition());
        // Fingers spread to twice their distance give a scale of 2 and so a zoom of 0.5. A scale
        // of zero is left out, as it can't be divided by.
        if (move.DeltaScale() > 0) _camera->Zoom(1 / move.DeltaScale());
    });

    _isLandOffered = false;
    _focused.reset();
    CanFocus = TapTilesAllowed = TapTownCenterAllowed = true;
    // No ground has this radius yet, so the first ShowGround won't take it for unchanged and
    // builds one.
    _radius = 0;
    // While this is false, pieces created in answer to the signal make no sound and buildings
    // neither fall nor spark. They are meant to be there already when the view opens.
    _isReady = false;
    Fire(UpdateSettlementSignal{});
    _isReady = true;
    const BoardCamera::View above{.pitch = 75, .low = {0.3f, 0.4f}, .high = {0.7f, 0.6f}};
    // Starts steeply from above and glides to the usual view within a second. Both need the pieces
    // of the update before, because OwnGround collects its points from them.
    _camera->Frame(OwnGround(), above, 0);
    _camera->Frame(OwnGround(), {}, 1);
}

void SettlementScene::Close() {
    if (!_board) return;
    _camera->Host().DestroyNow();  // the world is seen at once
    _root->Destroy();
    // An empty _board is the sign for closed: the signal handlers and OnUpdate then do nothing.
    _board = _ground = nullptr;
    _townHall = nullptr;
    _preview = nullptr;
    _selected = nullptr;
    _isFlipping = false;
    _tiles.clear();
    _buildings.clear();
    _plots.clear();
    _outlines.clear();
    _laterOutlines.clear();
    _tarps.clear();
    _tint.Kill();
    _size.Kill();
}

float SettlementScene::Yaw(FactionColor faction) {
    constexpr float kYaws[] = {0, 150, 30, -90};
    // A faction outside the table gets the first yaw.
    return kYaws[size_t(faction) < std::size(kYaws) ? faction : 0];
}
// Its ground fits between the tiles only in steps of 60 degrees.
float SettlementScene::HallYaw(FactionColor faction) { return std::ceil(Yaw(faction) / 60) * 60; }
// Depends on the present time, so the same tile can give another answer later.
bool SettlementScene::IsWild(const Rpc::HexTileProto& tile) const {
    return HasWildcardChit(tile, _gameMaster->GetBoostLifetime(Modifier::CHIT_WILDCARD),
                           Utils::Epoch::CurrentLong());
}
// The wildcard comes first and hides whatever number the tile has; a starting resource has 0
// instead of its chit value.
int SettlementScene::ChitOf(const Rpc::HexTileProto& tile) const {
    return IsWild(tile)                                   ? BoardKit::kWild
           : tile.earn_method() == Rpc::STARTING_RESOURCE ? 0
                                                          : tile.chit_value();
}
// A small settlement shows only pieces of the player's faction and those of none; the others show
// everybody's.
bool SettlementScene::Shows(FactionColor faction) const {
    return !_model->Kind().isSmall || !faction || faction == _model->PlayerFaction();
}

// The node is named after its index, and the piece has index and resting place before the caller
// gets it, since Show and Drop build on them.
template <class T, class Index>
T& SettlementScene::Stand(const Index& index) {
    T& piece = _board->AddChild(ToText(index)).template Add<T>();
    piece.index = index;
    piece.Rest(ToWorldPosition(index));
    return piece;
}

// With A and B in the table and B and C wanted, A leaves, B stays untouched and C is added. A
// leaving piece is out of the table at once though its node still shrinks, so the same place can
// get a new piece meanwhile. A place wanted twice is added once, as the second time it is found.
template <class Index, class T, class Add>
void SettlementScene::Match(Table<Index, T>& table, const std::vector<Index>& wanted, Add add) {
    for (auto entry = table.begin(); entry != table.end();)
        if (std::ranges::count(wanted, entry->first)) {
            ++entry;
        } else {
            if (entry->second) entry->second->Leave(T::kLeaveSeconds);
            entry = table.erase(entry);
        }
    for (const Index& index : wanted)
        if (!table.contains(index)) table[index] = add(index);
}

void SettlementScene::OnTilesUpdated(const SettlementTilesUpdated& signal) {
    if (!_board) return;
    std::vector<HexFaceIndex> bought;
    // The town hall's tile is left out because the hall is a piece of its own.
    for (const auto& [face, tile] : signal.UpdatedTiles)
        if (tile.purchased() && tile.earn_method() != Rpc::TOWN_HALL && Shows(tile.faction()))
            bought.push_back(face);
    Match(_tiles, bought, [&](const HexFaceIndex& face) {
        auto& tile = Stand<HexTile>(face);
        if (!_isForPicture) tile.Drop(0.5f, Ease::InCubic);
        if (_isReady) _sound->PlaySfx("st_grow_hex_falling");
        return &tile;
    });
    // Every face left in the table came from this signal, so at() finds it. Tiles that stayed are
    // shown again too, as their resource, faction or chit may have changed.
    for (const auto& [face, tile] : _tiles) tile->Show(signal.UpdatedTiles.at(face));
    for (const auto& [vertex, building] : _buildings) building->UpdateBeam();
    for (const auto& [vertex, plot] : _plots) plot->UpdateBeam();
    ShowOutlines();
    ShowFreePlots();
    ShowGround();
}

void SettlementScene::OnPlotsUpdated(const SettlementPlotsUpdated& signal) {
    if (!_board) return;
    std::vector<HexVertIndex> built;
    for (const auto& [vertex, plot] : signal.UpdatedPlots)
        if (!plot.building_id().empty() && Shows(plot.faction())) built.push_back(vertex);
    Match(_buildings, built, [&](const HexVertIndex& vertex) {
        auto& building = Stand<BoardBuilding>(vertex);
        // Same place, but turned a little so that the houses don't stand in line. The remainder
        // keeps its sign: X 1 and Y 2 give 27 % 5 = 2, or 10 degrees, while X -1 and Y 0 give -3,
        // or -15 degrees.
        building.Rest(building.RestingPlace(), Yaw() + float((vertex.X * 13 + vertex.Y * 7) % 5) * 5);
        if (_isReady) {
            building.Drop(0.75f, Ease::OutBounce);
            PlaySparks(building);
        }
        return &building;
    });
    for (const auto& [vertex, building] : _buildings) building->Show(signal.UpdatedPlots.at(vertex));
    ShowFreePlots();
}

// Where it falls to.
Task<> SettlementScene::PlaySparks(Ref<BoardBuilding> building) {
    // The building takes 0.75 seconds to fall and bounce, so the sparks come during the fall. It
    // may be gone after the wait.
    co_await Seconds(0.25f);
    if (!building) co_return;
    _sound->PlaySfx("st_play_card_settlement_sparks");
    ActionSparksVFX sparks{.at = ToWorld(building->RestingPlace() + glm::vec3(0, 1, 0)),
                           .faction = _model->DisplayPlayerFaction()};
    co_await Play(*_effects, std::move(sparks));
}

void SettlementScene::OnTownHallUpdated(const SettlementTownHallUpdated& signal) {
    if (!_board) return;
    if (!_townHall) {
        _townHall = _board->AddChild("TownHall").Add<TownHall>();
        // HallYaw rounds up to the next multiple of 60, so 150 becomes 180 and -90 becomes -60.
        _townHall->Rest({}, HallYaw(_model->PlayerFaction()));
    }
    // A shared settlement wears the colour of the faction that leads there, any other that of the
    // player.
    const FactionColor leader = _model->Kind().isShared
                                    ? LeadingFaction(_model->Record().faction_vp_amounts())
                                    : _model->DisplayPlayerFaction();
    _townHall->Show(signal.UpdatedTownHallProto.level(), leader);
    ShowOutlines();
    ShowGround();
}

void SettlementScene::ShowFreePlots() {
    float delay = 0;
    Match(_plots, BoardRules::BuildableVerts(*_model), [&](const HexVertIndex& vertex) {
        auto& plot = Stand<BuildPlot>(vertex);
        plot.Show(_model->DisplayPlayerFaction());
        // New plots pop up one after the other, the first after 0.55 seconds, the second after
        // 0.6. Plots that were there already don't count.
        if (_isReady) plot.Grow(0.3f, 0.5f + (delay += 0.05f));
        return &plot;
    });
}

void SettlementScene::ShowOutlines() {
    if (_isForPicture || _model->IsIntroTutorial()) return;  // nothing grows in the first town
    const auto add = [&](const HexFaceIndex& face) {
        auto& outline = Stand<PurchasableTileOutline>(face);
        outline.Show(HexGrid::CubeIndexToFaction(face));
        return &outline;
    };
    // An outline that waited in _laterOutlines moves over when its tile comes up for sale, and so
    // keeps its node and lit pieces. It has to be out of that table before the next Match, which
    // would otherwise send it away.
    Match(_outlines, BoardRules::PurchasableTiles(*_model), [&](const HexFaceIndex& face) {
        PurchasableTileOutline* outline = Piece(_laterOutlines, face);
        if (outline)
            _laterOutlines.erase(face);
        else
            outline = add(face);
        outline->Open();
        // A new outline starts without its offer, so it takes over the state that OfferLand left.
        outline->Offer(_isLandOffered);
        return outline;
    });
    Match(_laterOutlines, BoardRules::LaterTiles(*_model), add);
    for (PurchasableTileOutline* outline : Outlines()) outline->UpdateProgress();
}

void SettlementScene::ShowGround() {
    const int radius = BoardRules::Radius(*_model);
    // Ground, wall and tarps depend on the radius, so they are built anew only when it changes.
    if (radius == _radius) return;
    _radius = radius;
    constexpr int kOwnTowns = 4;  // as large as they get
    // Outside shared settlements the camera limits stay at 80 and 240 however small the town still
    // is. A shared one of radius 6 gets 120 and 360.
    const auto reach = float(_model->Kind().isShared ? radius : kOwnTowns);
    _camera->panRadius = reach * 20;
    _camera->maxDistance = reach * 60;
    if (_ground) _ground->Destroy();
    _ground = _board->AddChild("Ground");
    const std::string size = std::to_string(radius);
    // The radius is part of the model's name because the mesh depends on it.
    const auto show = [&](const char* name, auto make) -> MeshRenderer& {
        return _kit->Show(*_ground, _kit->Model(name + size, make));
    };
    show("plates", [&] { return BoardModels::Plates(radius + 1); }).castsShadow = false;
    if (radius >= 2) {
        Node& wall = show("wall", [&] { return BoardModels::Wall(radius); }).Host();
        // The wall closes in from 15 percent further out. While opening it already has its final
        // size, and the tween changes nothing.
        if (_isReady) wall.SetLocalScale({1.15f, 1, 1.15f});
        Scale(wall, glm::vec3(1), 1).SetEase(Ease::OutCubic);
    }
    const bool isHome = _model->Type() == SettlementType::Golden;  // all of it is the player's
    _tarps.clear();
    for (const FactionColor faction : {Faction::RED, Faction::BLUE, Faction::YELLOW}) {
        auto& tarp = show(Faction::FactionColor_Name(faction).c_str(),
                          [&] { return BoardModels::Tarp(faction, radius); });
        tarp.castsShadow = false;
        // Each tarp has a material of its own, as its opacity changes apart from the others.
        auto material = Material::Lit(isHome ? Rgb(0xBFD98A) : TeamColor(faction));
        material->blend = Material::Blend::Transparent;
        tarp.SetMaterial(material);
        _tarps.push_back({faction, material, 0});
    }
    // Has to follow the filling of _tarps: it replaces the tween that still counted on the old
    // ones and fades the new ones in from 0.
    FocusFaction(_model->PlayerFaction());
}

void SettlementScene::FocusFaction(FactionColor faction) {
    constexpr float kStrong = 0.42f, kWeak = 0.22f;
    _tint.Kill();
    std::vector<float> before;
    // Starts from the opacities of this moment, so a change of focus in the middle of a fade makes
    // no jump. Halfway from 0.22 to 0.42 a tarp has 0.32. Without a faction all of them become
    // strong.
    for (const Tarp& tarp : _tarps) before.push_back(tarp.opacity);
    _tint = Animate(*this, 0.3f, [this, before, faction](float t) {
        for (size_t i = 0; i < _tarps.size(); ++i) {
            Tarp& tarp = _tarps[i];
            const float to = !faction || faction == tarp.faction ? kStrong : kWeak;
            tarp.opacity = glm::mix(before[i], to, t);
            tarp.material->Set("_Opacity", tarp.opacity);
        }
    });
}

Color SettlementScene::TintOf(FactionColor owner) const {
    constexpr float kTouch = 0.18f;
    const FactionColor focused = _focused.value_or(_model->PlayerFaction());
    // Only in a shared settlement, and only for what belongs to a faction other than the focused
    // one. Without a focus the player's own faction takes its place.
    const bool isAside = focused && _model->Kind().isShared && owner && owner != focused;
    return isAside ? glm::mix(kWhite, TeamColor(owner), kTouch) : kWhite;
}
void SettlementScene::FocusModels(std::optional<FactionColor> faction) {
    if (std::exchange(_focused, faction) == faction) return;
    for (HexTile* tile : Pieces(_tiles)) tile->ShowFocus();
    for (BoardBuilding* building : Buildings()) building->ShowFocus();
}

// A light that says which tile was meant.
void SettlementScene::Flash(const HexFaceIndex& face) {
    constexpr float kSeconds = 0.7f, kAbove = 0.4f;
    auto& light = _kit->Show(*_board, _kit->Model("outlineGround", BoardModels::OutlineGround));
    light.castsShadow = light.solid = false;
    light.Host().SetLocalPosition(ToWorldPosition(face) + glm::vec3(0, BoardModels::kTileTop + kAbove, 0));
    // A new material for each flash, so that two at once don't change each other's opacity.
    const auto shine = Material::Unlit(kWhite);
    shine->blend = Material::Blend::Transparent;
    light.SetMaterial(shine);
    Animate(light, 0.6f, 0.f, kSeconds, [shine](float now) { shine->Set("_Opacity", now); })
        .SetEase(Ease::InCirc)
        .OnComplete([node = Ref<Node>(light.Host())] { node->Destroy(); });
}

std::vector<glm::vec3> SettlementScene::OwnGround() const {
    const FactionColor own = _model->PlayerFaction();
    // Eight units from a place towards the side that the yaw faces, so the view leaves a margin
    // there.
    const glm::vec3 outwards = FromEuler({0, Yaw(), 0}) * glm::vec3(0, 0, -8);
    const glm::vec3 aside = FromEuler({0, Yaw(), 0}) * glm::vec3(14, 0, 0);
    // In a wide window the name would lie over the balloon of a harvest.
    const float top = _model->Kind().isShared && _camera->Lens().Aspect() > 1 ? 37 : 16;
    // These four points around the town hall are there even when no tile is, so the camera has
    // something to frame.
    std::vector<glm::vec3> points{{0, top, 0}, outwards, aside, -aside};
    // Takes the tiles of the player's sector and the ring around the centre, whoever owns it; a
    // player without a faction gets all tiles.
    for (const auto& [face, tile] : _tiles)
        if (!own || HexGrid::CubeIndexToFaction(face) == own || OrvexMath::CubeDistance(face, {}) == 1) {
            const glm::vec3 at = ToWorldPosition(face);
            points.insert(points.end(), {at, at + outwards, at + aside, at - aside});
        }
    for (const auto& [face, outline] : _outlines) points.push_back(ToWorldPosition(face));
    for (const BuildPlot* plot : Plots()) points.push_back(plot->Host().LocalPosition() + outwards * 0.6f);
    return points;
}

// The preview is kept outside _buildings, so an update of the plots neither removes nor changes
// it. There is one at a time: a new one replaces the last.
BoardBuilding& SettlementScene::PreviewBuilding(const Rpc::BuildPlotProto& plot) {
    RemovePreviewBuilding();
    _preview = Stand<BoardBuilding>(HexVertIndex(plot.index()));
    // Stand named it after its place, where a real building may be looked up by the same name.
    _preview->Host().SetName("PreviewBuilding");
    _preview->Rest(_preview->RestingPlace(), Yaw());
    Rpc::BuildPlotProto finished = plot;
    // A plot of level 0 is shown as level 1, the way it will look once built.
    finished.set_level(std::max(plot.level(), 1));
    _preview->Show(finished);
    _preview->Grow(0.2f);
    _preview->Lift(true);
    return *_preview;
}
void SettlementScene::RemovePreviewBuilding() {
    if (_preview) _preview->Host().Destroy();
    _preview = nullptr;
}

// --- What buildings make

void SettlementScene::OnUpdate() {
    const double now = Loop().clock.realTime;
    if (!_board || now < _nextYields) return;
    // Yields run with the time and not with signals, so they are worked out again once a second.
    _nextYields = now + 1;
    ShowYields();
}
void SettlementScene::ShowYields() {
    if (_model->IsIntroTutorial()) return;  // nothing can be collected there
    const FactionColor own = _model->PlayerFaction();
    for (const auto& [vertex, building] : _buildings) {
        const auto* plan = _buildingApi->GetBuildingProto(building->BuildingId());
        // Buildings of other factions show no yield to a player who has one.
        if (!plan || (own && building->Faction() != own)) continue;
        const Rpc::BuildPlotProto* plot = _model->Plot(vertex);
        // A building that isn't finished gets an empty yield, which also replaces one shown
        // before.
        const auto yield = plot && plot->level() > 0
                               ? YieldOf(*plan, _inventory->Held(), BuildingGuid(_model->PoiId(), vertex),
                                         Utils::Epoch::CurrentLong())
                               : BuildingYield();
        building->ShowYield(yield);
        // Only the selected building counts down; the others get an empty text.
        const bool isWaitedFor = _selected == building.Get() && yield.SecondsLeft > 0;
        building->ShowTime(isWaitedFor ? _texts->FormatTime(yield.SecondsLeft) : "");
    }
}

// --- What the player selects

void SettlementScene::OnTap() {
    const Ray ray = _camera->ScreenRay(_tap->ScreenPosition());
    const auto hit = _renderer->HitTest(ray);
    // The mesh that was hit may lie deep inside a piece, so its parents are searched. A tap on
    // anything else counts for the face under that point of the ground.
    if (auto* piece = hit ? hit.renderer->Host().GetInParents<BoardPiece>() : nullptr)
        piece->OnTapped();
    else if (const auto ground = _camera->GroundAt(_tap->ScreenPosition()))
        TapFace(OrvexMath::WorldPositionToCubeIndex(*ground));
}

// A tile with an outline can be tapped in any settlement. Apart from these, a Golden one allows
// its purchased tiles and the others only the centre.
bool SettlementScene::CanTapFaceIndex(const HexFaceIndex& face) const {
    if (GetOutline(face)) return true;
    const Rpc::HexTileProto* tile = _model->Tile(face);
    return _model->Type() == SettlementType::Golden ? tile && tile->purchased() : face == HexFaceIndex();
}

void SettlementScene::OfferLand(bool isOffered) {
    // Remembered for outlines that are created or opened later.
    _isLandOffered = isOffered;
    for (PurchasableTileOutline* outline : Outlines()) outline->Offer(isOffered);
}

// Taps on faces are held for as long as someone keeps the returned pointer. The scene itself has
// only a weak one, so the hold ends with its last owner, and callers at the same time share it.
std::shared_ptr<void> SettlementScene::HoldTaps() {
    std::shared_ptr<void> hold = _tapHold.lock();
    if (!hold) _tapHold = hold = std::make_shared<bool>();
    return hold;
}

void SettlementScene::TapFace(const HexFaceIndex& face) {
    // Flipping comes before all other checks: any face counts then, and no selection follows.
    if (_isFlipping) {
        Flash(face);
        return Fire(ChitFlipperTileTapped{Format("{0},{1},{2}", face.X, face.Y, face.Z), _model->Tile(face)});
    }
    const bool isCenter = face == HexFaceIndex();
    if (!CanFocus || !CanTapFaceIndex(face)) return;
    // The centre and the other tiles have a switch each, and the centre of a small settlement
    // can't be selected by a tap at all.
    if (!(isCenter ? TapTownCenterAllowed && !_model->Kind().isSmall : TapTilesAllowed)) return;
    // With the build screen open only the centre still answers.
    if (!_tapHold.expired() || (!isCenter && _screens->CurrentScreenId() == kBuildScreen)) return;
    // The limiter is asked last, when nothing else stands against the tap.
    if (_taps->TakeTap()) Fire(HexFaceSelectedSignal{.Face = face, .IsTapped = true});
}

void SettlementScene::TapVertex(const HexVertIndex& vertex, bool isEmpty) {
    if (!CanTapVertices()) return;
    // A second tap on the selected building does nothing. The check for a selection matters: with
    // none, an empty vertex would compare equal and its tap would be lost.
    if ((_selected && _selected.Get() == GetBuilding(vertex)) || !_taps->TakeTap()) return;
    Fire(HexVertSelectedSignal{.Vertex = vertex, .IsTapped = true, .IsIndexEmpty = isEmpty});
}

void SettlementScene::Select(BoardPiece* piece) {
    if (_selected == piece) return;
    // The old piece goes down before the new one rises, and choosing the same piece again returns
    // earlier, so it doesn't move.
    if (_selected) _selected->Lift(false);
    _selected = piece;
    if (_selected) _selected->Lift(true);
    // Moves the countdown to the new selection at once instead of with the next second.
    ShowYields();
}
void SettlementScene::Unselect() {
    Select(nullptr);
    FocusModels({});
}

void SettlementScene::OnFaceSelected(const HexFaceSelectedSignal& signal) {
    if (!_board) return;
    const bool isCenter = signal.Face == HexFaceIndex();
    FocusFaction(isCenter ? Faction::TEST_FACTION : HexGrid::CubeIndexToFaction(signal.Face));
    FocusModels(HexGrid::CubeIndexToFaction(signal.Face));
    // A selection that didn't come from a tap has no flash.
    if (signal.IsTapped && !isCenter) Flash(signal.Face);
    PurchasableTileOutline* outline = GetOutline(signal.Face);
    // A face without an outline gives null here, which only lowers the piece selected before.
    Select(isCenter ? static_cast<BoardPiece*>(_townHall.Get()) : outline);
}
void SettlementScene::OnVertexSelected(const HexVertSelectedSignal& signal) {
    if (!_board) return;
    BoardBuilding* building = GetBuilding(signal.Vertex);
    // An empty vertex has no owner, so the sector it lies in decides the focus, and nothing is
    // lifted.
    const FactionColor faction = building ? building->Faction() : HexGrid::CubeIndexToFaction(signal.Vertex);
    FocusFaction(faction);
    FocusModels(faction);
    Select(building);
}

}  // namespace Orvex
