#pragma once

#include "engine/ui/Widgets.h"

namespace Orvex::PlatformAPI {
class LocalizationManager;
}
namespace Orvex::Rpc {
class GetPlayerSeasonStatsResponseProto;
}

namespace Orvex {

class IPlayerApi;

// The best so many percent of all players, from 1 to 99, and the medal for that.
struct Rank {
    int top = 99;
    const char *color = "", *name = "";  // no name, no medal
    static Rank Of(double percentile);
};

// One number of a season, with its medal.
class StatCell : public Component {
public:
    struct Stat {
        const char *score, *icon, *title;
    };
    static std::span<const Stat> All();

    struct Result {
        const Stat* stat;
        std::string amount;
        Rank rank;
        int reward = 0;  // explorer points
    };
    // What the player has done, the best first.
    static std::vector<Result> Of(const Rpc::GetPlayerSeasonStatsResponseProto& stats,
                                  bool hasExplorerPoints);
    // What they haven't comes last.
    static void AddZeros(std::vector<Result>& results, bool hasExplorerPoints);

    void Show(const Result& result);

private:
    Slot<Picture> _icon{this, "icon"}, _medal{this, "medal"};
    Slot<Label> _title{this, "title"}, _amount{this, "amount"}, _rank{this, "rank"}, _reward{this, "reward"};
    Inject<IPlayerApi> _playerApi;
    Inject<PlatformAPI::LocalizationManager> _texts;
};

}  // namespace Orvex
