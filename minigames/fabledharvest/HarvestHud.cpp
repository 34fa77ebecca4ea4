/*
 * Shows what a room has gathered against its goal, and how the player's own share gets there.
 * Collect turns the tiles a die touched into Fill tasks, which let cards land in a bucket;
 * OnUpdate hands a bucket that is due to Deposit, which flies it to its meter. Bucket::amount ties
 * these together: Refresh holds it back from the total until the flight has arrived, so the meters
 * don't run ahead of what is seen. Apart from that, ShowTime drives the clock, the countdown and
 * the music.
 */
#include "minigames/fabledharvest/HarvestHud.h"

#include "economy/Goods.h"
#include "engine/core/FrameLoop.h"
#include "engine/ui/Tweens.h"
#include "minigames/dicetoss/DiceMinigameDiceController.h"
#include "minigames/dicetoss/DiceMinigameOrvex.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "runtime/media/SoundManager.h"
#include "services/inventory/Currency.h"
#include "world/effects/Celebrations.h"
#include "world/effects/ScreenFlight.h"

namespace Orvex {

static constexpr Resource::ResourceType kAll[] = {Resource::LUMBER, Resource::BRICK, Resource::WOOL,
                                                  Resource::GRAIN, Resource::ORE};

// --- A meter

void HarvestMeter::Show(Resource::ResourceType resource, int have, int coming, int goal) {
    // A goal of 0 counts as reached, which also avoids dividing by it. With 30 there, 20 coming
    // and a goal of 100, this bar stands at 0.5 and _progress at 0.3.
    _coming->SetValue(goal ? float(have + coming) / float(goal) : 1);
    const int left = std::max(goal - have, 0);
    // The rest runs only when the lacking amount has changed. _shown begins at -1, which left
    // cannot be, so the first call gets through.
    if (std::exchange(_shown, left) == left) return;
    _icon->SetIcon(GoodOf(resource)->icon);
    _progress->SetValue(goal ? float(have) / float(goal) : 1);
    // From 0 the number would have to climb; it starts at the whole goal and counts down.
    if (!_counted) _counted = float(goal);
    _counting.Kill();
    _counting = Animate(*this, _counted, float(left), 0.4f, [this, resource](float count) {
        _counted = count;
        // Rounded to tens while it runs: 47 is shown as 50.
        _count->SetText(count > 0 ? AmountText(resource, std::lround(count / 10) * 10) : "");
    });
    if (!left) _count->SetIcon("check");
    PunchScale(_icon->Host(), glm::vec3(0.2f), 0.3f);
}

// --- All of them

void HarvestHud::OnCreate() {
    _panel->SetAlpha(0);
    _glow->SetAlpha(0);
    _time->Transform().SetPivot({1, 1});  // it grows away from the edge
    _countdown->Hide();
    _countdown->SetTextOutline(Rgb(0x14263A), 8);
    _praise->SetAlpha(0);
    _praise->SetTextOutline(Rgb(0x14263A), 6);
}
void HarvestHud::OnDisable() {
    if (std::exchange(_ticks, false)) _sound->StopSfx("dm_fh_clock_ticking");
}

// Has to come before Collect, as BucketOf looks up the labels that are made here.
void HarvestHud::Start(const Resource::CurrencyProto& goal) {
    _goal = goal;
    Refresh();
    _buckets->Show<Label>(kKinds, [](Label& bucket, size_t i) {
        bucket.SetStyle("chip heading");
        bucket.SetIcon(GoodOf(kAll[i])->icon);
    });
    ShowBuckets();
}
void HarvestHud::Show(const Resource::CurrencyProto& total) {
    _total = total;
    Refresh();
}
void HarvestHud::Refresh() {
    _meters->Show<HarvestMeter>(kKinds, [&](HarvestMeter& meter, size_t i) {
        // The total is split in two: with 120 in it and 30 still held, the meter gets 90 as there
        // and 30 as coming.
        const int coming = _held[i].amount;
        meter.Show(kAll[i], Amount(_total, kAll[i]) - coming, coming, Amount(_goal, kAll[i]));
    });
}
bool HarvestHud::IsComplete(size_t kind) const {
    // Judged by what has reached the meter, so cards in a bucket or in flight don't complete a
    // resource yet.
    return Amount(_total, kAll[kind]) - _held[kind].amount >= Amount(_goal, kAll[kind]);
}

// --- The player's dice

void HarvestHud::Collect(const DiceMinigameDiceController& die, int amountPerTile) {
    const int times = die.GetDiceMultiplier();
    size_t counting = 0;
    for (DiceMinigameOrvex* tile : die.DistinctTiles()) {
        // For a tile that yields none of the five, find gives the end of kAll, so kind becomes
        // kKinds and the tile is skipped.
        const auto kind = size_t(std::ranges::find(kAll, ResourceOf(tile->HexType())) - kAll);
        if (kind == kKinds) continue;
        if (IsComplete(kind)) {
            FlytextVFX enough{tile->Host().Position(), "", "check"};
            Play(*_effects, std::move(enough));
            continue;
        }
        ++counting;
        // Not awaited, so that the tiles of one die pay side by side.
        Fill(kind, *tile, amountPerTile * times);
    }
    if (counting) die.CelebrateDouble(counting);
    // One tile gives 0, two give 1, three or more give 2, and a multiplier adds 2 to the last two:
    // three tiles doubled make 4, the last of kWords.
    const int rank = counting < 2 ? 0 : int(std::min<size_t>(counting, 3)) - 1 + (times > 1 ? 2 : 0);
    // Praise that is still showing gives way only to an equal or higher rank; Praise sets _rank
    // back to 0 when it has faded.
    if (rank && rank >= _rank) {
        _praising.Stop();
        _praising = Praise(rank);
    }
}

Task<> HarvestHud::Fill(size_t kind, DiceMinigameOrvex& tile, int amount) {
    constexpr int kHandful = 5;
    Bucket& bucket = _held[kind];
    // Added before the tile pays, so that a total arriving during the flight counts these as
    // coming, not as there.
    bucket.amount += amount;
    ++bucket.coming;
    ShowBuckets();
    Inventory::RewardsProto paid;  // a handful for each card, so that dice can still be seen
    AddAmount(*paid.mutable_currencies(), kAll[kind], kHandful * WholeCards(amount));
    const FlightTarget into{.element = BucketOf(kind).Transform()};
    co_await tile.Pay(std::move(paid), into);
    --bucket.coming;
    // Only now do the cards lie in the bucket, and the new time restarts the pause that OnUpdate
    // waits for.
    bucket.filling += amount;
    bucket.last = Loop().clock.gameTime;
    ShowBuckets();
    PunchScale(BucketOf(kind).Host(), glm::vec3(0.15f), 0.25f);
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
    // Higher ranks stay longer: 0.5 seconds for rank 1, 2 seconds for rank 4.
    co_await Seconds(kHold * float(rank));
    co_await Fade(*_praise, 0, 0.3f);
    _rank = 0;
}

// One that nothing has reached yet keeps its room.
void HarvestHud::ShowBuckets() {
    for (size_t i = 0; i < kKinds; ++i) {
        BucketOf(i).Show(_held[i].filling || _held[i].coming);
        BucketOf(i).SetAlpha(_held[i].filling ? 1 : 0);
        BucketOf(i).SetText("+" + AmountText(kAll[i], _held[i].filling));
    }
}
Label& HarvestHud::BucketOf(size_t kind) const { return *_buckets->Host().Children()[kind]->Get<Label>(); }

void HarvestHud::OnUpdate() {
    constexpr double kPause = 1.1;
    // A bucket leaves when the game is over, when nothing has landed for 1.1 seconds, or when its
    // resource is complete and Collect adds no more to it.
    for (size_t i = 0; i < kKinds; ++i)
        if (_held[i].filling && (_isOver || Loop().clock.gameTime - _held[i].last > kPause || IsComplete(i)))
            Deposit(i);
}

Task<> HarvestHud::Deposit(size_t kind) {
    const auto meters = _meters->Host().GetAllInChildren<HarvestMeter>();
    // Read before ShowBuckets, which may hide the bucket.
    const glm::vec2 from = _effects->ViewportOf({.element = BucketOf(kind).Transform()});
    // Emptied before the flight, so that OnUpdate doesn't send the same cards again in the next
    // frame.
    const int carried = std::exchange(_held[kind].filling, 0);
    ShowBuckets();
    ScreenFlight flight{
        .icon = GoodOf(kAll[kind])->icon, .size = 96, .start = from, .middle = {0.5f, 0.5f}, .seconds = 0.6f};
    if (kind < meters.size()) flight.to.element = *meters[kind]->Host().AsRect();
    co_await Fly(*_effects, std::move(flight));
    // Takes off just what this flight carried, since more may have been thrown meanwhile: 60 held
    // and 40 carried leave 20.
    _held[kind].amount = std::max(_held[kind].amount - carried, 0);
    _sound->PlaySfx("dm_fh_resource_count_update");
    Refresh();
}

// --- Time

void HarvestHud::ShowTime(int64_t left, int64_t whole) {
    constexpr int kBefore = 5, kLast = 10;
    // Before the start, left is larger than whole and the clock stands at the full time. With 60
    // seconds to play and left at 63, it reads 1:00 while the countdown shows 3.
    Tick(std::clamp<int64_t>(left, 0, whole));
    _hourglass->SetLeft(float(left) / float(std::max<int64_t>(whole, 1)));
    if (left > whole) {
        if (left - whole <= kBefore) Count(int(left - whole));
    } else if (!std::exchange(_hasBegun, true)) {
        // Reached once, at the first call within the playing time, even if the countdown was
        // missed.
        Count(0);
        _sound->SetMusicState(MusicStates::Dice);
        _sound->PlayMusic();
    } else if (left > 0 && left <= kLast) {
        Count(int(left));
        if (left == kLast) _glow->SetAlpha(1), Fade(*_glow, 0, 1);
    }
}

void HarvestHud::Tick(int64_t left) {
    char text[16];
    std::snprintf(text, sizeof text, "%d:%02d", int(left / 60), int(left % 60));
    _time->SetText(text);
    const bool ticks = left > 0 && left < 10;
    // Acts only when ticking starts or ends, at 9 seconds and at 0, so the sound isn't started
    // anew with each call.
    if (std::exchange(_ticks, ticks) == ticks) return;
    _time->SetColor(ticks ? Rgb(0xFF6B5E) : kWhite);
    Scale(_time->Host(), glm::vec3(ticks ? 1.3f : 1), 0.3f);
    ticks ? _sound->PlaySfx("dm_fh_clock_ticking") : _sound->StopSfx("dm_fh_clock_ticking");
}

void HarvestHud::Count(int seconds) {
    Fade(*_panel, 1, seconds ? 1.f : 0.f);
    _countdown->Show();
    _countdown->SetTextKey(seconds ? std::to_string(seconds) : "Go!");
    _countdown->SetAlpha(1);
    _countdown->Host().SetLocalScale(glm::vec3(1.6f));
    Scale(_countdown->Host(), glm::vec3(1), 0.3f).SetEase(Ease::OutCubic);
    Fade(*_countdown, 0, 0.8f).SetEase(Ease::InQuad);
    _sound->PlaySfx(seconds ? "dm_fh_counter" : "dm_fh_game_start");
}

}  // namespace Orvex
