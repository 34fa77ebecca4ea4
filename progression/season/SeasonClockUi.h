#pragma once

#include "engine/ui/Widgets.h"

namespace Orvex::PlatformAPI {
class LocalizationManager;
}

namespace Orvex {

class SeasonUtility;
struct Standings;

// How long the season still lasts: "2 days, 1 hour".
class SeasonClockUi : public Label {
public:
    void OnUpdate() override;

    static std::string InWords(const PlatformAPI::LocalizationManager& texts, int64_t seconds);
    // Who is ahead of both others, or why nobody is.
    static std::string Standing(const PlatformAPI::LocalizationManager& texts, const Standings& standings);

private:
    Inject<PlatformAPI::LocalizationManager> _texts;
    Inject<SeasonUtility> _season;
    double _next = 0;  // on the real clock
};

// The same in two numbers with their units, "59 Min : 30 Sec", which jump when they change.
class SeasonClockNumbers : public Component {
public:
    void OnUpdate() override;

private:
    Slot<Label> _major{this, "major"}, _majorTitle{this, "majorTitle"}, _colon{this, "colon"},
        _minor{this, "minor"}, _minorTitle{this, "minorTitle"};
    Inject<SeasonUtility> _season;
    int64_t _shown = -1;  // seconds left
};

}  // namespace Orvex
