#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Widgets.h"

namespace Orvex::PlatformAPI {
class LocalizationManager;
}

namespace Orvex {

// The scores of the three factions as bars.
class BarGraph : public Component {
public:
    // By faction name ("RED").
    void RefreshLeaderBoards(const std::map<std::string, int64_t>& factionScores);
    // While they are counted, in full; the highest score gives the longest bar once it is reached.
    void ShowCounting(const std::map<std::string, int64_t>& reached, int64_t highest);
    void DisplayLockedResult();

    float MinHeight = 28, MaxHeight = 320;

    void OnCreate() override;

private:
    // True when that changed something.
    bool Fill(const std::map<std::string, int64_t>& factionScores, int64_t highest, bool inFull = false);
    // Gold, silver and bronze; equals get the same.
    void ShowPlaces(int64_t highest);
    void FadeTo(float alpha);
    std::string Abbreviated(int64_t value) const;
    struct Bar {
        Bar(BarGraph* graph, const char* bar, const char* score, const char* place)
            : bar(graph, bar), score(graph, score), place(graph, place) {}
        Slot<Panel> bar;
        Slot<Label> score;
        Slot<Picture> place;
        int64_t value = -1;
    };
    Slot<CanvasGroup> _bars{this, "bars"};
    Slot<Label> _lockedState{this, "lockedState"};
    Inject<PlatformAPI::LocalizationManager> _texts;
    Tween _fade;
    bool _locked = false;
    Bar _red{this, "redBar", "redScore", "redPlace"};
    Bar _blue{this, "blueBar", "blueScore", "bluePlace"};
    Bar _yellow{this, "yellowBar", "yellowScore", "yellowPlace"};
};

}  // namespace Orvex
