#pragma once

#include "engine/ui/ListView.h"
#include "protocol/Forward.h"
#include "protocol/progression/Leaderboard.pb.h"

namespace Orvex {

class PlayerApi;

struct PlayerContribution {
    Leaderboard::PlayerContributionProto record;
    size_t index = 0;
    std::shared_ptr<const Core::ClientPlayerProto> player;  // null while the server hasn't told who it is
};

// What players have given, in the server's order. Who they are comes with one call for all of them.
class PlayerContributionList : public ListSection {
public:
    using Records = google::protobuf::RepeatedPtrField<Leaderboard::PlayerContributionProto>;

    // The rows stand at once and are filled again when the players are known: `setup(row, contribution)`.
    template <class Row, class F>
    Task<> PopulateAtOnce(const Records& records, F setup) {
        Take(records);
        ListSection::Show<Row>(_contributions, std::move(setup));
        return Complete();
    }
    // Only rows with known players, once they are.
    template <class Row, class F>
    Task<> Populate(Records records, F setup) {
        Take(records);
        co_await LoadPlayers();
        std::erase_if(_contributions, [](const PlayerContribution& one) { return !one.player; });
        ListSection::Show<Row>(_contributions, std::move(setup));
    }
    const std::vector<PlayerContribution>& Contributions() const { return _contributions; }

private:
    void Take(const Records& records);
    Task<> Complete();
    Task<> LoadPlayers();

    Inject<PlayerApi> _playerApi;
    std::vector<PlayerContribution> _contributions;
};

}  // namespace Orvex
