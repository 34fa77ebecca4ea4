#pragma once

#include "engine/core/Task.h"
#include "engine/ui/Widgets.h"
#include "protocol/inventory/Resource.pb.h"

namespace Orvex {

class DiceMinigameOrvex;
class Effects;
class SoundManager;

// One resource on the way to the goal: how much is lacking.
class HarvestMeter : public Component {
public:
    void Show(const char* icon, int have, int goal);

private:
    Slot<Picture> _icon{this, "icon"};
    Slot<ProgressBar> _progress{this, "progress"};
    Slot<Label> _count{this, "count"};
    Tween _counting;
    float _counted = 0;
    int _shown = -1;
};

// What the room has harvested. The player's own dice fill buckets, which are carried to the meters when
// nothing more has come for a moment; what several tiles have brought at once is praised.
class HarvestHud : public Component {
public:
    void Start(const Resource::CurrencyProto& goal);
    void Show(const Resource::CurrencyProto& total);
    void Collect(const std::vector<DiceMinigameOrvex*>& tiles, int amountPerTile, bool isDouble);
    // The seconds before the start, or the last ones.
    void Count(int seconds);
    void ShowTime(int64_t left);
    void EmptyBuckets();  // at once

    void OnCreate() override;
    void OnUpdate() override;
    void OnDisable() override;

private:
    struct Bucket {
        int amount = 0;   // also what is being carried
        int filling = 0;  // lies in the bucket
        double last = 0;
    };
    static constexpr size_t kKinds = 5;

    void Refresh();
    void ShowBuckets();
    Task<> Deposit(size_t kind);
    Task<> Praise(int rank);
    bool IsComplete(size_t kind) const;

    Slot<Row> _meters{this, "meters"}, _buckets{this, "buckets"};
    Slot<Label> _time{this, "time"}, _countdown{this, "countdown"}, _praise{this, "praise"};
    Inject<Effects> _effects;
    Inject<SoundManager> _sound;
    Resource::CurrencyProto _goal, _total;
    std::array<Bucket, kKinds> _held;
    Task<> _praising;
    int _rank = 0;
    bool _ticks = false;
};

}  // namespace Orvex
