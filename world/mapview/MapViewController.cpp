/*
 * Runs the endless world map: it lays out copies of the picture, puts pins on them, and turns the
 * slider, buttons and gestures into a zoom step and a position. Slider and fingers both end in
 * SetStep, which resizes the map and its pins and later has near pins merged. The position of
 * _mapTransform is the negative of the map point in the middle of the view, and it is counted in
 * unscaled map units, so distances on the screen are divided by the scale.
 */
#include "world/mapview/MapViewController.h"

#include "engine/core/Background.h"
#include "engine/render/Texture.h"
#include "engine/ui/Tweens.h"
#include "platform/plugin/DeviceManager.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "world/hud/HudSignals.h"
#include "world/mapview/MapZoom.h"
#include "world/mapview/WorldPicture.h"

namespace Orvex {

static const ShownBy<MapViewController> kRow{kMapView, {.behind = Behind::World}};

static constexpr float kSide = 2000;  // of the picture, in units of the canvas
static constexpr double kDoubleTapSeconds = 0.35;

void MapViewController::OnCreate() {
    OnTap(_closeButton, &MapViewController::GoBack);
    OnTap(_settlementsButton, [this] { Open(kSettlementNavigation); });
    _settlementsButton->Show(_gameMaster->IsFeatureEnabled("NEAREST_SETTLEMENT_FEATURE"));
    OnTap(_zoomMinButton, [this] { GlideTo(MapZoom::kSteps); });
    OnTap(_zoomMaxButton, [this] {
        GlideTo(1);
        CenterOnPlayer(0.25f);
    });
    _mapSlider->SetRange(1, MapZoom::kSteps, true);
    _mapSlider->SetValueWithoutNotify(MapZoom::kSteps);
    _mapSlider->Changed.Add(*this, [this](float step) {
        SetStep(int(step));
        // Keeps the fingers' scale in line with the slider, so that the next pinch goes on from
        // here and not from an older zoom.
        _desiredDistance = MapZoom::ScaleOf(_step);
    });
    _mapTransform->MaxPosX = _mapTransform->MaxPosY = kSide;
    // The order matters: AddPins ends in SetStep, which fades the grid made here, and
    // CenterOnPlayer needs the player's pin.
    FillWithPictures();
    AddPins();
    CenterOnPlayer(0);

    Node& land = _land->Host();  // and not the slider over it
    _screenTransformGesture = land.Add<TransformGesture>();
    _screenTransformGesture->Changed.Add(*this, &MapViewController::Drag);
    _pressGesture = land.Add<PressGesture>();
    _pressGesture->Pressed.Add(*this, &MapViewController::Press);
    land.Add<ReleaseGesture>().Released.Add(*this, [this] { _inDoubleTapZoomMode = false; });
}

// Lays nine copies of the world, three by three, so that there is a picture beyond each edge of
// the middle one. The textures are drawn once and kept for later openings of the screen.
void MapViewController::FillWithPictures() {
    static const auto kWorld = std::make_shared<Texture>(WorldPicture::Draw()),
                      kGrid = std::make_shared<Texture>(WorldPicture::DrawGrid());
    const auto fill = [](Node& below, const std::shared_ptr<Texture>& texture) {
        for (int x = -1; x <= 1; ++x)
            for (int y = -1; y <= 1; ++y) {
                auto& picture = below.Create<Picture>();
                picture.SetTexture(texture);
                picture.Transform().SetAnchor({0.5f, 0.5f});
                picture.Transform().SetSize(glm::vec2(kSide));
                picture.Transform().SetAnchoredPosition(glm::vec2(x, y) * kSide);
            }
    };
    fill(_mapTransform->Host(), kWorld);
    // The grid has a group of its own, so that SetStep can fade it without the world below.
    _gridCanvas = _mapTransform->Host().Create<CanvasGroup>();
    _gridCanvas->Transform().SetAnchor({0.5f, 0.5f});
    fill(_gridCanvas->Host(), kGrid);
}

Node& MapViewController::AddPin(std::string name, glm::vec2 place) {
    Node& node = _mapTransform->Host().AddChild(std::move(name));
    auto& rect = node.GetOrAdd<RectTransform>();
    rect.SetAnchor({0.5f, 0.5f});
    rect.SetAnchoredPosition(place);
    return node;
}

void MapViewController::AddPins() {
    const auto placeOf = [](double latitude, double longitude) {
        return WorldPicture::PlaceOf(latitude, longitude) * kSide;
    };
    for (const auto& settlement : _inventory->Held().All<Inventory::SettlementPlayerDataProto>()) {
        const glm::vec2 place =
            placeOf(settlement.location().lat_degrees(), settlement.location().lon_degrees());
        auto& pin = AddPin("Outpost", place).Add<MapOutpostPin>();
        pin.Init(settlement, place);
        pin.Pressed.Add(*this, [this](MapOutpostPin& pressed) { _internalView->Init(pressed.Settlement()); });
        _outposts.push_back(pin);
    }
    const auto here = _deviceManager->CurrentLocation();
    _startPlayerPinPos = placeOf(here.LatitudeDeg, here.LongitudeDeg);
    _playerPin = AddPin("playerPin", _startPlayerPinPos);
    _playerPin->Add<CanvasGroup>();
    auto& mark = _playerPin->Add<Picture>();
    mark.SetStyle("hud");
    mark.SetIcon("location");
    // Comes last because it sizes each pin that exists by now.
    SetStep(MapZoom::kSteps);
}

void MapViewController::CenterOnPlayer(float seconds) {
    // The map has to move against the pin to bring it to the middle. OnLateUpdate may have put the
    // pin on another copy, so this goes to the copy in sight and not across the whole world.
    const glm::vec2 home = -_playerPin->AsRect()->AnchoredPosition();
    if (seconds <= 0) return _mapTransform->Transform().SetAnchoredPosition(home);
    MoveAnchored(*_mapTransform, home, seconds).SetEase(Ease::OutQuad);
}

// The map has no end: a pin stands on the copy that is in sight.
void MapViewController::OnLateUpdate() {
    const glm::vec2 middle = -_mapTransform->Transform().AnchoredPosition();
    const auto keepInSight = [&](Node& pin, glm::vec2 place) {
        // Shifts by whole worlds to the copy nearest the middle. With the middle at -800 and a
        // place at 900, -1700 / 2000 rounds to -1, and the pin goes to -1100, 300 away instead of
        // 1700.
        pin.AsRect()->SetAnchoredPosition(place + kSide * glm::round((middle - place) / kSide));
    };
    keepInSight(*_playerPin, _startPlayerPinPos);
    for (const auto& pin : _outposts) keepInSight(pin->Host(), pin->StartPosition());
}

void MapViewController::GlideTo(int step) {
    AnimateTo(*_mapSlider, float(step), 0.25f, &Slider::Value, &Slider::SetValue);
}

// Takes any scale, but the map only changes when that scale reaches another step. The exact value
// is kept between calls, so that many small pinches add up.
void MapViewController::ZoomTo(float scale) {
    _desiredDistance = std::clamp(scale, MapZoom::kMin, MapZoom::kMax);
    const int step = MapZoom::StepOf(_desiredDistance);
    if (step == _step) return;
    // With a notification the Changed handler would set _desiredDistance to the step's own scale:
    // 100 would fall back to 64, and the fingers would lose what they had gained.
    _mapSlider->SetValueWithoutNotify(float(step));
    SetStep(step);
}

// Pins keep their size on the screen.
void MapViewController::SetStep(int step) {
    _step = step;
    const float scale = MapZoom::ScaleOf(step);
    constexpr float kSeconds = 0.5f;
    const auto size = [&](Node& node, float to) {
        // Ends the resizing of an earlier step, which would pull against the new one. SetTarget
        // ties the new tween to the node so that the next call finds it.
        KillTweensOf(&node);
        Scale(node, glm::vec3(glm::vec2(to), 1), kSeconds).SetEase(Ease::OutQuad).SetTarget(&node);
    };
    size(_zoomOrigin->Host(), scale);
    size(*_playerPin, 0.75f / scale);
    for (const auto& pin : _outposts) size(pin->Host(), 0.75f / scale);
    Fade(*_playerPin->Get<CanvasGroup>(), scale >= MapZoom::kMax ? 0.25f : 1, kSeconds);
    // This is 1 - scale / 64: 0.75 at scale 16, 0.5 at 32, and gone from 64 on.
    Fade(*_gridCanvas, std::max(1 - 64 * scale / MapZoom::kMax, 0.f), kSeconds);
    // Waits until the resizing is over. After several quick steps each call reads the _step of
    // that moment, so the late ones agree.
    DelayedCall(*this, kSeconds, [this] { UpdatePinCombine(); });
}

void MapViewController::Press() {
    const double now = Loop().clock.realTime;
    // The time is stored even when the press is too late to be a second one, so it can be the
    // first of the next pair. The initial -1 keeps the very first press from counting as a double.
    if (std::exchange(_lastPress, now) < now - kDoubleTapSeconds) return;
    _inDoubleTapZoomMode = true;
    const glm::vec2 away = _pressGesture->NormalizedPosition() - 0.5f;
    // From the middle of the screen to the finger, in map units. On a width of 1000 at scale 4, a
    // tap at 0.75 gives 0.25 * 1000 / 4 = 62.5, and the map moves back by that to centre the spot.
    const glm::vec2 by = away * Host().AsRect()->Size() / MapZoom::ScaleOf(_step);
    MoveAnchored(*_mapTransform, _mapTransform->Transform().AnchoredPosition() - by, 0.25f)
        .SetEase(Ease::OutQuad);
}

void MapViewController::Drag() {
    const glm::vec2 moved =
        _screenTransformGesture->NormalizedPosition() - _screenTransformGesture->PreviousNormalizedPosition();
    // While the second tap is held, moving up or down zooms instead of shifting the map. The
    // exponent makes equal ways equal factors: 0.1 of the height gives about 1.65, and the same
    // way back undoes it.
    if (_inDoubleTapZoomMode) return ZoomTo(_desiredDistance * std::exp(moved.y * 5));
    ZoomTo(_desiredDistance * _screenTransformGesture->DeltaScale());
    RectTransform& map = _mapTransform->Transform();
    KillTweensOf(&map);
    map.SetAnchoredPosition(map.AnchoredPosition() +
                            moved * Host().AsRect()->Size() / MapZoom::ScaleOf(_step));
}

// Each round takes the first pin left and gathers a chain: a pin joins if it is near the one that
// joined last, not the head. With a reach of 10, pins at 0, 8 and 16 become one pin of 3. The
// others wait in `apart` for the next round; the head never does, so the loop ends.
void MapViewController::UpdatePinCombine() {
    std::vector<MapOutpostPin*> remaining;
    for (const auto& pin : _outposts) remaining.push_back(pin.Get());
    const float scale = MapZoom::ScaleOf(_step);
    // A twentieth of the screen's width in map units. At the largest scale it is 0, which no
    // distance is below, so even pins on the same spot stand alone.
    const float near = scale >= MapZoom::kMax ? 0 : 0.05f * Host().AsRect()->Size().x / scale;
    while (!remaining.empty()) {
        MapOutpostPin *head = remaining.front(), *last = head;
        int amount = 1;
        std::vector<MapOutpostPin*> apart;
        for (MapOutpostPin* pin : std::span(remaining).subspan(1)) {
            if (glm::distance(last->StartPosition(), pin->StartPosition()) >= near) {
                apart.push_back(pin);
                continue;
            }
            pin->UpdateAmount(0, false);
            last = pin;
            ++amount;
        }
        head->UpdateAmount(amount, true);
        remaining = std::move(apart);
    }
}

}  // namespace Orvex
