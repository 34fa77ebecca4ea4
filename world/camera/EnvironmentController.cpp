#include "world/camera/EnvironmentController.h"

#include "app/screens/Screen.h"
#include "app/screens/ScreenHistoryManager.h"
#include "engine/core/Euler.h"
#include "engine/render/Light.h"
#include "engine/ui/CameraTouchLayer.h"
#include "world/camera/CameraOrbitController.h"
#include "world/scene/Map.h"

namespace Orvex {

static constexpr float kTurnSeconds = 0.2f;

void EnvironmentController::OnCreate() {
    _sun = Host().Create<Light>().Host();
    SetDefaultSunRotation(FromEuler({52, 40, 0}));
    On<OpenScreenSignal>([this] { ShowWhatIsSeen(); });
    On<CloseScreenSignal>([this] { ShowWhatIsSeen(); });
}

void EnvironmentController::SetSunRotation(const glm::quat& rotation) {
    _overridden = true;
    KillTweensOf(_sun.Get());
    RotateLocal(*_sun, rotation, kTurnSeconds).SetEase(Ease::OutCubic);
}

void EnvironmentController::UseDefaultSunRotation(float delay) {
    RotateLocal(*_sun, _defaultRotation, kTurnSeconds)
        .SetEase(Ease::OutCubic)
        .SetDelay(delay)
        .OnComplete([this] { _overridden = false; });
}

void EnvironmentController::SetDefaultSunRotation(const glm::quat& rotation) {
    _defaultRotation = rotation;
    if (!_overridden) _sun->SetLocalRotation(rotation);
}

void EnvironmentController::EnableAllEnvironment() { Show(All); }

// A screen that lies on another leaves things as they are there.
void EnvironmentController::ShowWhatIsSeen() {
    struct Row {
        uint8_t parts;
        std::vector<std::string_view> screens;
    };
    static const Row kRows[] = {
        {All,
         {"ArTreasureHunter",
          "BoostScreenUI",
          "DailyDiceToss",
          "DailyDiceToss/Instructions",
          "DailyRecap",
          "FogOfWarDiscovered",
          "GoldenSettlementViewUI",
          "Instructions",
          "InvalidPlacement",
          "LevelUpView",
          "MapView",
          "PlaceGoldenSettlement",
          "PlacePersonalParkPlayTile",
          "PlaceSoloSettlement",
          "PlayerLevelUp",
          "PoiInteractionUi",
          "QuestStatus",
          "ResourceCenter",
          "ResourceCenterTutorial",
          "RoadPointsView",
          "SeasonRewardEarned",
          "SettlementChitFlipper",
          "SettlementDiceHarvest",
          "SettlementMayorLeaderboard",
          "SettlementRoadView",
          "SettlementSpecialBuildingHarvest",
          "SettlementViewUI",
          "SettlementViewUIFocused",
          "SettlementViewUiBuildGrow",
          "SoloSettlementRelocationTutorial",
          "SoloSettlementViewUI",
          "TotemInteractionUi",
          "TotemWorld",
          "Tutorials",
          "VictoryPointGained",
          "Video",
          "WarningView",
          "Workshop",
          "WorkshopTutorial",
          "WorldRoadView",
          "WorldTutorial",
          "WorldTutorialWithUi",
          "WorldView",
          "WorldView/Instructions"}},
        {Sun | MapPart | Cameras | Touch, {"BetweenSeasons", "NPCStore", "IntroTutorial", "RevealWorld"}},
        {Sun | MapPart | Objects | Touch, {"CharacterCreation"}},
        {Sun | MapPart | Touch, {"FictionBridge"}},
        {MapPart | Objects | Touch, {"IapShop", "IapShopDetailView", "TradeMenu"}},
        {MapPart | Objects, {"FabledHarvestJoinViewUI", "FabledHarvestLobbyViewUI"}},
        {MapPart | Touch, {"SeasonStatus"}},
        {Sun | Touch, {"WendraTradeMenu", "ResearchCardView"}}};

    const auto screens = _history->ScreenHistory();
    for (auto screen = screens.rbegin(); screen != screens.rend(); ++screen) {
        for (const Row& row : kRows)
            if (std::ranges::find(row.screens, *screen) != row.screens.end()) return Show(row.parts);
        const ScreenEntry* entry = ScreenEntry::Find(*screen);
        if (!entry || entry->below == ScreenEntry::Covered) return Show(Touch);
    }
}

void EnvironmentController::Show(uint8_t parts) {
    _sun->SetActive(parts & Sun);
    _map->Host().SetActive(parts & MapPart);
    if (Node* objects = Host().Parent()->Find("MapObjects")) objects->SetActive(parts & Objects);
    const Camera* seen = Camera::Main(Scope());
    const bool taken = seen && seen != &_camera->Camera();  // by a scene that hides the world
    _camera->Camera().SetEnabled((parts & Cameras) && !taken);
    for (auto* layer : _camera->Host().GetAllInChildren<TouchLayer>(true)) layer->SetEnabled(parts & Touch);
}

}  // namespace Orvex
