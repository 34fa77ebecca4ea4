#include "minigames/fabledharvest/HarvestHud.h"

#include "app/widgets/Flytext.h"
#include "economy/Goods.h"
#include "engine/core/FrameLoop.h"
#include "engine/ui/Tweens.h"
#include "engine/ui/Ui.h"
#include "minigames/dicetoss/DiceMinigameOrvex.h"
#include "runtime/media/SoundManager.h"
#include "services/inventory/Currency.h"
#include "world/effects/ScreenFlight.h"

namespace Orvex {

static constexpr Resource::ResourceType kAll[] = {Resource::LUMBER, Resource::BRICK, Resource::WOOL,
                                                  Resource::GRAIN, Resource::ORE};

static std::string Short(float amount) {
    char text[16];
    const char* format = amount >= 1000 ? "%.1fk" : "%.0f";
    std::snprintf(text, sizeof text, format, double(amount >= 1000 ? amount / 1000 : amount));
    return text;
}

// --- A meter

void HarvestMeter::Show(const char* icon, int have, int goal) {
    const int left = std::max(goal - have, 0);
    if (std::exchange(_shown, left) == left) return;
    _icon->SetIcon(icon);
    _progress->SetValue(goal ? float(have) / float(goal) : 1);
    if (!_counted) _counted = float(goal);
    _counting.Kill();
    _counting = Animate(*this, _counted, float(left), 0.4f, [this](float count) {
        _counted = count;
        _count->SetText(count > 0 ? Short(count) : "");
    });
    if (!left) _count->SetIcon("check");
    PunchScale(_icon->Host(), glm::vec3(0.2f), 0.3f);
}

// --- All of them

void HarvestHud::OnCreate() {
    _countdown->Hide();
    _countdown->SetTextOutline(Rgb(0x14263A), 8);
    _praise->SetAlpha(0);
    _praise->SetTextOutline(Rgb(0x14263A), 6);
}
void HarvestHud::OnDisable() {
    if (std::exchange(_ticks, false)) _sound->StopSfx("dm_fh_clock_ticking");
}

void HarvestHud::Start(const Resource::CurrencyProto& goal) {
    _goal = goal;
    Refresh();
    ShowBuckets();
}
void HarvestHud::Show(const Resource::CurrencyProto& total) {
    _total = total;
    Refresh();
}
void HarvestHud::Refresh() {
    _meters->Show<HarvestMeter>(kKinds, [&](HarvestMeter& meter, size_t i) {
        meter.Show(GoodOf(kAll[i])->icon, Amount(_total, kAll[i]) - _held[i].amount, Amount(_goal, kAll[i]));
    });
}
bool HarvestHud::IsComplete(size_t kind) const {
    return Amount(_total, kAll[kind]) - _held[kind].amount >= Amount(_goal, kAll[kind]);
}

// --- The player's dice

void HarvestHud::Collect(const std::vector<DiceMinigameOrvex*>& tiles, int amountPerTile, bool isDouble) {
    int counting = 0;
    for (const DiceMinigameOrvex* tile : tiles) {
        const auto kind = size_t(std::ranges::find(kAll, ResourceOf(tile->HexType())) - kAll);
        if (kind == kKinds) continue;
        if (IsComplete(kind)) {
            Flytext::At(*_praise, "", "check");
            continue;
        }
        ++counting;
        const int amount = amountPerTile * (isDouble ? 2 : 1);
        _held[kind].amount += amount;
        _held[kind].filling += amount;
        _held[kind].last = Loop().clock.gameTime;
    }
    ShowBuckets();
    if (isDouble && counting) Flytext::At(*_praise, "2x");
    const int rank = counting < 2 ? 0 : std::min(counting, 3) - 1 + (isDouble ? 2 : 0);
    if (rank && rank >= _rank) {
        _praising.Stop();
        _praising = Praise(rank);
    }
}

Task<> HarvestHud::Praise(int rank) {
    static constexpr const char* kWords[] = {"", "Two at once!", "Three at once!", "Two, and doubled!",
                                             "A fabled throw!"};
    constexpr float kHold = 0.5f;
    _rank = rank;
    _praise->SetTextKey(kWords[rank]);
    _praise->Host().SetLocalScale(glm::vec3(1.6f));
    Scale(_praise->Host(), glm::vec3(1), 0.3f).SetEase(Ease::OutExpo);
    co_await Fade(*_praise, 1, 0.3f);
    co_await Seconds(kHold * float(rank));
    co_await Fade(*_praise, 0, 0.3f);
    _rank = 0;
}

void HarvestHud::ShowBuckets() {
    std::vector<size_t> full;
    for (size_t i = 0; i < kKinds; ++i)
        if (_held[i].filling) full.push_back(i);
    _buckets->Show<Label>(full.size(), [&](Label& bucket, size_t i) {
        bucket.SetStyle("chip heading");
        bucket.SetIcon(GoodOf(kAll[full[i]])->icon);
        bucket.SetText("+" + std::to_string(_held[full[i]].filling));
        PunchScale(bucket.Host(), glm::vec3(0.15f), 0.25f);
    });
}

void HarvestHud::OnUpdate() {
    constexpr double kPause = 1.1;
    for (size_t i = 0; i < kKinds; ++i)
        if (_held[i].filling && (Loop().clock.gameTime - _held[i].last > kPause || IsComplete(i))) Deposit(i);
}
void HarvestHud::EmptyBuckets() {
    for (Bucket& bucket : _held) bucket = {};
    ShowBuckets();
    Refresh();
}

Task<> HarvestHud::Deposit(size_t kind) {
    const auto meters = _meters->Host().GetAllInChildren<HarvestMeter>();
    const glm::vec2 from = _buckets->Transform().WorldArea().Center() / Ui::In(Scope()).ScreenSize();
    const int carried = std::exchange(_held[kind].filling, 0);
    ShowBuckets();
    ScreenFlight flight{
        .icon = GoodOf(kAll[kind])->icon, .size = 96, .start = from, .middle = {0.5f, 0.5f}, .seconds = 0.6f};
    if (kind < meters.size()) flight.to.element = *meters[kind]->Host().AsRect();
    co_await Fly(*_effects, std::move(flight));
    _held[kind].amount = std::max(_held[kind].amount - carried, 0);
    _sound->PlaySfx("dm_fh_resource_count_update");
    Refresh();
}

// --- Time

void HarvestHud::ShowTime(int64_t left) {
    char text[16];
    std::snprintf(text, sizeof text, "%d:%02d", int(left / 60), int(left % 60));
    _time->SetText(text);
    const bool ticks = left > 0 && left < 10;
    if (std::exchange(_ticks, ticks) == ticks) return;
    _time->SetColor(ticks ? Rgb(0xFF6B5E) : kWhite);
    Scale(_time->Host(), glm::vec3(ticks ? 1.3f : 1), 0.3f);
    ticks ? _sound->PlaySfx("dm_fh_clock_ticking") : _sound->StopSfx("dm_fh_clock_ticking");
}

void HarvestHud::Count(int seconds) {
    _countdown->Show();
    _countdown->SetTextKey(seconds ? std::to_string(seconds) : "Go!");
    _countdown->SetAlpha(1);
    _countdown->Host().SetLocalScale(glm::vec3(1.6f));
    Scale(_countdown->Host(), glm::vec3(1), 0.3f).SetEase(Ease::OutCubic);
    Fade(*_countdown, 0, 0.8f).SetEase(Ease::InQuad);
    _sound->PlaySfx(seconds ? "dm_fh_counter" : "dm_fh_game_start");
}

}  // namespace Orvex
