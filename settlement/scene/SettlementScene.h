#pragma once

#include "engine/ui/Gestures.h"
#include "settlement/SettlementSignals.h"
#include "settlement/scene/BoardBuilding.h"
#include "settlement/scene/BoardCamera.h"
#include "settlement/scene/HexTile.h"
#include "settlement/scene/PurchasableTileOutline.h"
#include "settlement/scene/Spotlight.h"
#include "settlement/scene/TownHall.h"

namespace Orvex::PlatformAPI {
class LocalizationManager;
}

namespace Orvex {

class BuildingApi;
class Effects;
class GameMasterTemplateUpdate;
class PlayerInventoryUpdate;
class ScreenHistoryManager;
class SoundManager;
class TapLimiter;

// The open settlement in the world: shows what the model holds, for all three kinds, and follows its changes.
// Pieces are there or not as the records say; there is no other way to add or remove one. Points are those of
// the board.
class SettlementScene : public Service {
public:
    // For a picture that is taken at once nothing has to fall into place first.
    void Open(bool isForPicture = false);
    // Everything shrinks away; the world's own camera looks on.
    void Close();
    bool IsOpen() const { return bool(_board); }
    // It shrinks away for a while, and grows back.
    Tween Show(bool isShown);

    // The land that is for sale stands out, and only tiles can be tapped.
    void OfferLand(bool isOffered);
    bool IsLandOffered() const { return _isLandOffered; }
    // Nothing on the board can be tapped as long as this is kept.
    [[nodiscard]] std::shared_ptr<void> HoldTaps();
    // Buildings and the places for them.
    bool CanTapVertices() const {
        return CanFocus && !_isLandOffered && !_isFlipping && _tapHold.expired();
    }
    bool CanFocus = true, TapTilesAllowed = true, TapTownCenterAllowed = true;

    BoardCamera& View() const { return *_camera; }
    Spotlight& Light() const { return *_light; }
    FactionColor PlayerFaction() const { return _model->PlayerFaction(); }
    // The side from which the player looks at it: their own sector is the nearest.
    float Yaw() const { return Yaw(_model->PlayerFaction()); }
    static float Yaw(FactionColor faction);
    static float HallYaw(FactionColor faction);  // of the town hall
    // A boost lets every throw pay.
    bool IsWild(const Rpc::HexTileProto& tile) const;
    // What its chit shows, as BoardKit::Number takes it: no number where every throw pays.
    int ChitOf(const Rpc::HexTileProto& tile) const;

    // Null where there is none.
    HexTile* GetTile(const HexFaceIndex& face) const { return Piece(_tiles, face); }
    BoardBuilding* GetBuilding(const HexVertIndex& vertex) const { return Piece(_buildings, vertex); }
    BuildPlot* GetPlot(const HexVertIndex& vertex) const { return Piece(_plots, vertex); }
    PurchasableTileOutline* GetOutline(const HexFaceIndex& face) const { return Piece(_outlines, face); }
    TownHall* GetTownHall() const { return _townHall.Get(); }
    // In the order in which they came.
    std::vector<BoardBuilding*> Buildings() const { return Pieces(_buildings); }
    std::vector<BuildPlot*> Plots() const { return Pieces(_plots); }
    std::vector<PurchasableTileOutline*> Outlines() const { return Pieces(_outlines); }

    // A building as it would look there, until another one or nothing.
    BoardBuilding& PreviewBuilding(const Rpc::BuildPlotProto& plot);
    void RemovePreviewBuilding();

    // A finger on it: selects it if that is allowed now.
    void TapFace(const HexFaceIndex& face);
    void TapVertex(const HexVertIndex& vertex, bool isEmpty);
    void Unselect();
    // How far each building of the player has come with what it makes; from time to time by itself.
    void ShowYields();

    // What stands on it goes with the settlement.
    Node& Board() const { return *_board; }
    // Of a point of the board, for effects.
    glm::vec3 ToWorld(const glm::vec3& point) const { return _board->ToWorld(point); }

    // Whose sector stands out: everybody's for the unset faction, nobody's for TEST_FACTION.
    void FocusFaction(FactionColor faction);
    // Of what belongs to a faction: white, unless the player looks at another one's sector.
    Color TintOf(FactionColor owner) const;
    // Where the player's own ground lies, for cameras.
    std::vector<glm::vec3> OwnGround() const;

    void OnCreate() override;
    void OnUpdate() override;

private:
    template <class Index, class T>
    using Table = InsertionMap<Index, Ref<T>>;
    template <class Index, class T>
    static T* Piece(const Table<Index, T>& table, const Index& index) {
        const auto piece = table.find(index);
        return piece == table.end() ? nullptr : piece->second.Get();
    }
    template <class Index, class T>
    static std::vector<T*> Pieces(const Table<Index, T>& table) {
        std::vector<T*> pieces;
        for (const auto& [index, piece] : table)
            if (piece) pieces.push_back(piece.Get());
        return pieces;
    }
    // Adds, keeps and removes pieces until exactly these are there.
    template <class Index, class T, class Add>
    void Match(Table<Index, T>& table, const std::vector<Index>& wanted, Add add);
    template <class T, class Index>
    T& Stand(const Index& index);

    void OnPlotsUpdated(const SettlementPlotsUpdated& signal);
    void OnTilesUpdated(const SettlementTilesUpdated& signal);
    void OnTownHallUpdated(const SettlementTownHallUpdated& signal);
    void OnFaceSelected(const HexFaceSelectedSignal& signal);
    void OnVertexSelected(const HexVertSelectedSignal& signal);
    bool Shows(FactionColor faction) const;
    Task<> PlaySparks(Ref<BoardBuilding> building);
    void ShowFreePlots();
    void ShowOutlines();
    void ShowGround();
    void FocusModels(std::optional<FactionColor> faction);
    void Flash(const HexFaceIndex& face);
    void Select(BoardPiece* piece);
    void OnTap();
    bool CanTapFaceIndex(const HexFaceIndex& face) const;

    Inject<Node> _scene;
    Inject<SettlementModel> _model;
    Inject<BoardKit> _kit;
    Inject<SceneRenderer> _renderer;
    Inject<TapLimiter> _taps;
    Inject<SoundManager> _sound;
    Inject<Effects> _effects;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<BuildingApi> _buildingApi;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<ScreenHistoryManager> _screens;
    Inject<PlatformAPI::LocalizationManager> _texts;

    std::weak_ptr<void> _tapHold;
    Ref<Node> _root, _board, _ground;
    Ref<BoardCamera> _camera;
    Ref<Spotlight> _light;
    Ref<TapGesture> _tap;
    Ref<TownHall> _townHall;
    Ref<BoardBuilding> _preview;
    Ref<BoardPiece> _selected;
    Table<HexFaceIndex, HexTile> _tiles;
    Table<HexVertIndex, BoardBuilding> _buildings;
    Table<HexVertIndex, BuildPlot> _plots;
    Table<HexFaceIndex, PurchasableTileOutline> _outlines, _laterOutlines;  // later: none can help there yet
    struct Tarp {
        FactionColor faction;
        std::shared_ptr<Material> material;
        float opacity;
    };
    std::vector<Tarp> _tarps;
    Tween _tint, _size;
    std::optional<FactionColor> _focused;  // where the player has selected something
    double _nextYields = 0;
    int _radius = 0;
    bool _isFlipping = false;  // the player chooses a tile for a wildcard
    bool _isLandOffered = false;
    bool _isReady = false;  // what comes from now on arrives in sight of the player
    bool _isForPicture = false;
};

}  // namespace Orvex
