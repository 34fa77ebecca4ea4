/*
 * Turns the server's road counts into bars measured against the highest count, and crowns the
 * faction that alone has it.
 */
#include "settlement/roads/RoadStandings.h"

#include "protocol/settlement/HexSettlementRpc.pb.h"

namespace Orvex {

void RoadStandings::Show(const Settlement::GetRoadCountsResponseProto* reply) {
    struct Row {
        Bar& bar;
        Faction::FactionColor faction;
        int64_t count = 0;
    } rows[] = {{_red, Faction::RED}, {_blue, Faction::BLUE}, {_yellow, Faction::YELLOW}};
    int64_t most = 0;
    for (Row& row : rows) {
        if (reply) {
            const auto& counts = reply->road_counts().road_counts();
            const auto count = counts.find(FactionColor_Name(row.faction));
            // A faction that the reply doesn't name keeps its 0.
            if (count != counts.end()) row.count = int64_t(count->second);
        }
        most = std::max(most, row.count);
    }
    // Counts of 3, 5 and 5 give bars of 0.6, 1 and 1, but no leader and no crown. Three zeros are
    // a tie as well.
    const bool isTie = std::ranges::count(rows, most, &Row::count) > 1;
    _leader = isTie ? Faction::UNSET_FACTION : std::ranges::find(rows, most, &Row::count)->faction;
    for (const Row& row : rows) {
        row.bar.bar->SetValue(most > 0 ? float(row.count) / float(most) : 0);
        row.bar.count->SetText(std::to_string(row.count));
        row.bar.crown->SetAlpha(row.faction == _leader ? 1 : 0);
    }
}

}  // namespace Orvex
