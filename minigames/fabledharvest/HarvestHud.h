#pragma once

#include "engine/core/Task.h"
#include "engine/ui/Widgets.h"
#include "minigames/fabledharvest/Hourglass.h"
#include "protocol/inventory/Resource.pb.h"

namespace Orvex {

class DiceMinigameDiceController;
class DiceMinigameOrvex;
class Effects;
class SoundManager;

// One resource on the way to the goal: how much is lacking, and how much of that is about to come.
class HarvestMeter : public Component {
public:
    void Show(Resource::ResourceType resource, int have, int coming, int goal);

private:
    Slot<Picture> _icon{this, "icon"};
    Slot<ProgressBar> _coming{this, "coming"}, _progress{this, "progress"};
    Slot<Label> _count{this, "count"};
    Tween _counting;
    float _counted = 0;
    int _shown = -1;
};

// What the room has harvested. Tiles throw what the player's dice bring into buckets, which are carried to
// the meters when nothing more has come for a moment; what several tiles have brought at once is praised.
// It appears with the countdown to the start.
class HarvestHud : public Component {
public:
    void Start(const Resource::CurrencyProto& goal);
    void Show(const Resource::CurrencyProto& total);
    void Collect(const DiceMinigameDiceController& die, int amountPerTile);
    // In seconds until the end, of those that a game has.
    void ShowTime(int64_t left, int64_t whole);
    void EmptyBuckets() { _isOver = true; }

    void OnCreate() override;
    void OnUpdate() override;
    void OnDisable() override;

private:
    struct Bucket {
        int amount = 0;   // also what flies into it, and what is being carried
        int filling = 0;  // lies in the bucket
        int coming = 0;   // tiles that throw into it
        double last = 0;
    };
    static constexpr size_t kKinds = 5;

    void Refresh();
    void ShowBuckets();
    Label& BucketOf(size_t kind) const;
    Task<> Fill(size_t kind, DiceMinigameOrvex& tile, int amount);
    Task<> Deposit(size_t kind);
    Task<> Praise(int rank);
    bool IsComplete(size_t kind) const;
    void Count(int seconds);
    void Tick(int64_t left);

    Slot<CanvasGroup> _panel{this, "panel"};
    Slot<CanvasGroup> _glow{this, "glow"};
    Slot<Row> _meters{this, "meters"}, _buckets{this, "buckets"};
    Slot<Hourglass> _hourglass{this, "hourglass"};
    Slot<Label> _time{this, "time"}, _countdown{this, "countdown"}, _praise{this, "praise"};
    Inject<Effects> _effects;
    Inject<SoundManager> _sound;
    Resource::CurrencyProto _goal, _total;
    std::array<Bucket, kKinds> _held;
    Task<> _praising;
    int _rank = 0;
    bool _hasBegun = false, _isOver = false, _ticks = false;
};

}  // namespace Orvex
