/*
 * Draws one road between two settlements on a canvas over the map. Init takes the neighbour's
 * record and the player's own data and settles whether the place is discovered and until when the
 * road stands; Dress turns that into colours and widths, which RoadLine paints. Each late update
 * projects both places again and cuts the line short at the screen's border. Select and
 * AnimateCelebrate change the line's fields over time, and the next drawing picks them up.
 */
#include "settlement/roads/SettlementRoadUi.h"

#include "app/widgets/FactionVisuals.h"
#include "engine/core/Euler.h"
#include "engine/ui/Tweens.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "runtime/Epoch.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/IPlayer.h"
#include "world/camera/CameraOrbitController.h"
#include "world/scene/Map.h"

namespace Orvex {

static constexpr float kTouchWidth = 100, kDash = 35, kHighlightWidth = 60;
// How near a neighbour out of sight comes to the sides and the top of the screen.
static constexpr float kSide = 110, kTop = 420;

// --- The line

void RoadLine::Connect(glm::vec2 from, glm::vec2 to) {
    // The pivot sits at the left end, so the element starts at "from" and is turned about it. From
    // (0, 0) to (300, 400) it gets a width of 500 and a turn of about 53 degrees.
    const glm::vec2 way = to - from;
    Transform().SetPivot({0, 0.5f});
    Transform().SetAnchoredPosition(from);
    Transform().SetSize({glm::length(way), kTouchWidth});
    Host().SetLocalRotation(FromEuler({0, 0, glm::degrees(std::atan2(way.y, way.x))}));
}

// Painted from the bottom up: highlight, ground, dashes, sparks. A layer with alpha 0 is left out.
void RoadLine::Draw(Painter& painter) {
    const glm::vec2 end(Transform().Width(), 0);
    if (highlight.a > 0) painter.Line({0, 0}, end, highlightWidth, highlight);
    if (ground.a > 0) painter.Line({0, 0}, end, groundWidth, ground);
    // Dash and gap are equally long, with half a gap first. On a line of 100 the dashes run from
    // 17.5 to 52.5 and from 87.5 to 100, the last one cut at the end.
    for (float at = kDash / 2; dashes.a > 0 && at < end.x; at += 2 * kDash)
        painter.Line({at, 0}, {std::min(at + kDash, end.x), 0}, dashWidth, dashes);
    constexpr float kApart = 10, kFar = 200, kSize = 16;
    // Nothing is drawn at exactly 0 or 1, so a finished animation can leave the value at 1.
    for (int i = 0; sparks > 0 && sparks < 1 && float(i) * kApart < end.x; ++i) {
        // Computed from the index and not drawn at random, so that a spark keeps its direction
        // from frame to frame.
        const float reach = std::sin(float(i * i));  // scattered to both sides
        painter.Circle({float(i) * kApart, kFar * reach * sparks}, kSize * (1 - sparks), Rgb(0xFFD45E));
    }
}

// --- The road

void SettlementRoadUi::OnCreate() {
    const auto click = [this] { Clicked.Run(); };
    _line->Clicked.Add(*this, click);
    _poi->Clicked.Add(*this, click);
}

void SettlementRoadUi::Init(const LatLng& from, const Rpc::NearbySettlementProto& neighbour) {
    _from = from;
    _neighbour = neighbour;
    _discovered = _inventory->Held().Find<Inventory::HarvestedPoiProto>(neighbour.settlement_id());
    const auto& roads = neighbour.road_per_faction();
    const auto road = roads.find(_playerApi->PlayerFaction());
    // An undiscovered neighbour gets 0 even if the faction has a road there.
    _decayTime = _discovered && road != roads.end() ? int64_t(road->second.decay_time()) : 0;
    if (_discovered)
        _poiName->SetText(neighbour.name());
    else
        _poiName->SetTextKey("Unknown");
    _poi->SetIcon(_discovered ? "townHall" : "help");
    if (_discovered) _poiImage->LoadImage(neighbour.image_url());
    _warningIcon->Show(!_discovered);
    Dress();
}

// Compared with the clock at each call, while the colours change only when Dress runs.
bool SettlementRoadUi::IsConstructed() const { return _decayTime > Utils::Epoch::CurrentLong(); }
void SettlementRoadUi::SetDecayTime(int64_t time) {
    _decayTime = time;
    Dress();
}

void SettlementRoadUi::Dress() {
    const Theme& theme = *Scope().Get<Ui>().theme;
    const Color night = Rgb(0x3C3428);
    // Undiscovered is a thin plain line, built a dark ground with dashes in the faction's colour,
    // and not built just dark dashes on no ground.
    _line->ground = !_discovered ? Rgb(0xF19837) : IsConstructed() ? night : kClear;
    _line->groundWidth = _discovered ? 30 : 15;
    _line->dashes = !_discovered      ? kClear
                    : IsConstructed() ? UI::FactionColors::Get(theme, _playerApi->PlayerFaction())
                                      : night;
    _line->dashWidth = IsConstructed() ? 14 : 10;
}

void SettlementRoadUi::Select(bool selected) {
    if (selected == std::exchange(_selected, selected)) return;
    // Starts from the present highlight, so a fade broken off halfway goes on without a jump.
    const Color from = _line->highlight, to(1, 1, 1, selected ? 0.8f : 0);
    _fade.Kill();
    _fade = Animate(*this, 0.3f, [=, this](float t) { _line->highlight = glm::mix(from, to, t); });
    if (selected) Host().MoveToFront();
}

// The old line shrinks away; the new road flares up, wide and bright, and settles.
Task<> SettlementRoadUi::AnimateCelebrate() {
    // The widths are captured once at the start; reading them anew in each step would shrink them
    // faster and faster.
    co_await Animate(*this, 0.25f, [this, ground = _line->groundWidth, dash = _line->dashWidth](float t) {
        _line->groundWidth = ground * (1 - t);
        _line->dashWidth = dash * (1 - t);
    }).SetEase(Ease::InQuad);
    // Brings back the widths that have just gone to 0, so that they can be read below as the goal.
    Dress();
    const Color bright(1, 1, 0.87f, 1), ground = _line->ground;
    const float groundWidth = _line->groundWidth, dashWidth = _line->dashWidth;
    _line->ground = bright;
    co_await Animate(*this, 0.5f, [this](float t) {
        _line->groundWidth = 80 * t;
        _line->dashWidth = 20 * t;
        _line->highlightWidth = kHighlightWidth * (1 + 1.5f * t);
    }).SetEase(Ease::InQuad);
    // Not awaited: the sparks fly while the road settles and for 0.7 seconds after that.
    Animate(*this, 1.2f, [this](float t) { _line->sparks = t; }).SetEase(Ease::OutCubic);
    co_await Animate(*this, 0.5f, [=, this](float t) {
        _line->ground = glm::mix(bright, ground, t);
        // The starting values 80, 20 and 2.5 are where the flare ended; change them together.
        _line->groundWidth = glm::mix(80.f, groundWidth, t);
        _line->dashWidth = glm::mix(20.f, dashWidth, t);
        _line->highlightWidth = kHighlightWidth * (2.5f - 1.5f * t);
    }).SetEase(Ease::OutQuad);
}

void SettlementRoadUi::OnLateUpdate() {
    const RectTransform& canvas = *Host().AsRect();
    const auto on = [&](const LatLng& place) {
        return canvas.ToLocal(_camera->Camera().WorldToScreen(_map->LocationToGlobalMapPosition(place)));
    };
    const glm::vec2 from = on(_from), goal = on({_neighbour.lat_degrees(), _neighbour.lon_degrees()});
    // What lies outside is shown at the border, in its direction.
    const glm::vec2 half = canvas.Size() / 2.f, way = goal - from;
    // The part of the way that is shown; it stays 1 when the neighbour lies within the borders.
    float share = 1;
    const auto limit = [&](float start, float step, float low, float high) {
        // From 0 with a step of 800 and a border at 390, the share becomes 0.4875. A step of 0
        // sets no limit and is not divided by.
        if (step > 0) share = std::min(share, (high - start) / step);
        if (step < 0) share = std::min(share, (low - start) / step);
    };
    limit(from.x, way.x, kSide - half.x, half.x - kSide);
    limit(from.y, way.y, roomBelow - half.y, half.y - kTop);
    // The share is negative when the settlement itself is beyond the border the road heads for;
    // the neighbour is then put on the settlement's point.
    const glm::vec2 to = from + way * std::max(share, 0.f);
    _line->Connect(from, to);
    _poi->Transform().SetAnchoredPosition(to);
    _warningIcon->Transform().SetAnchoredPosition((from + to) / 2.f);
}

}  // namespace Orvex
