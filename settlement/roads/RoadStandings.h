#pragma once

#include "engine/ui/Widgets.h"
#include "protocol/Forward.h"

namespace Orvex {

// How many roads each faction has, against the one that has most.
class RoadStandings : public Component {
public:
    // All have none when the server doesn't tell.
    void Show(const Settlement::GetRoadCountsResponseProto* reply);
    // Unset when several share the first place.
    Faction::FactionColor Leader() const { return _leader; }

private:
    struct Bar {
        Bar(RoadStandings* standings, const char* bar, const char* count, const char* crown)
            : bar(standings, bar), count(standings, count), crown(standings, crown) {}
        Slot<ProgressBar> bar;
        Slot<Label> count;
        Slot<Picture> crown;  // of the only one who leads
    };
    Bar _red{this, "rankBarRed", "rankRedText", "leaderRed"};
    Bar _blue{this, "rankBarBlue", "rankBlueText", "leaderBlue"};
    Bar _yellow{this, "rankBarYellow", "rankYellowText", "leaderYellow"};
    Faction::FactionColor _leader{};
};

}  // namespace Orvex
