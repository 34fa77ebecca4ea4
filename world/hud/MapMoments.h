#pragma once

#include "engine/core/Scoped.h"
#include "engine/core/Task.h"

namespace Orvex {

class ScreenHistoryManager;

// Something that comes up on the map by itself.
struct MapMoment {
    std::function<bool()> isDue;
    std::function<Task<>()> play;  // until it ends, nothing else comes up
    bool once = false;             // for each time that the player comes into the world
};

// The list of them, which grows with the features:
//   _moments->Add(*this, {.isDue = [this] { return IsNew(); }, .play = [this] { return Celebrate(); }});
// They are asked in their order, as long as the map is in front and no lesson runs.
class MapMoments : public Service {
public:
    // Until the feature ends.
    void Add(Owner& feature, MapMoment moment) { _rows.push_back({feature, std::move(moment)}); }

    void OnUpdate() override;

private:
    struct Row {
        Ref<Owner> feature;
        MapMoment moment;
    };
    bool IsMapInFront() const;

    Inject<ScreenHistoryManager> _history;
    std::vector<Row> _rows;
    std::function<Task<>()> _play;
    Task<> _playing;
    double _nextLook = 0;
    bool _wasInFront = false;
};

}  // namespace Orvex
