#pragma once

#include "avatar/PersonRow.h"
#include "services/inventory/Deals.h"
#include "social/games/PrivateGameRules.h"

namespace Orvex {

class GameMasterTemplateUpdate;
class PlayerApi;
class PrivateGameApi;
class SeasonUtility;

namespace PlatformAPI {
class LocalizationManager;
}

inline constexpr ScreenId<> kPrivateGames{"PrivateGames"}, kCreatePrivateGame{"CreatePrivateGame"};
inline constexpr ScreenId<std::string> kPrivateGame{"PrivateGame"};  // its id

struct PrivateGamesChanged {};

// The games that the player is in or invited to, and those who play in them.
class PrivateGames : public Service {
public:
    using Game = Event::PrivateGameClientProto;

    const std::vector<std::shared_ptr<const Game>>& All() const { return _games; }
    std::shared_ptr<const Game> Find(std::string_view id) const;
    GamePhase PhaseOf(const Game& game) const;
    // Over, and its reward still waits for the player.
    bool IsUnclaimed(const Game& game) const;
    // Pending and running ones that the player is in.
    std::vector<std::string> Played() const;
    int InUse() const { return int(Played().size()); }

    int Price() const { return InUse() ? kPrivateGamePrice : 0; }  // of the next one
    int Gold() const;
    bool CanPay() const { return Gold() >= Price(); }
    GameCalendar Calendar() const;
    // Too little of the season is left for a new one.
    bool IsOutOfSeason() const;

    const std::string& Me() const;
    // "5 Mar 2027, 5:05 PM", where the player is.
    std::string MomentText(int64_t seconds) const;
    std::string PointsText(const Event::PrivateGamePlayerRecordProto& record) const;
    // Without a name as long as nobody has told of them.
    const Acquaintance& PersonOf(const std::string& playerId) const;

    // What was chosen for a new one the last time.
    struct {
        std::optional<DateTime> start, end;
        std::vector<std::string> guests;
    } draft;

    // False when the server can't say; what is known of the player's games remains.
    Task<bool> Refresh();
    // Something that changes the player's games, in the way of all deals. The lists know of it at the end.
    template <class Send>
    auto Make(Send send, Proof proof = Proof::Payment) {
        return Begin(this, std::move(send), proof);
    }
    // The game that the last of these has brought the player into, even if the answer got lost; empty for
    // none.
    const std::string& Entered() const { return _entered; }

private:
    // Belongs to whoever awaits it, as what it sends does.
    template <class Send>
    static auto Begin(PrivateGames* self, Send send, Proof proof)
        -> Task<std::decay_t<std::invoke_result_t<Send&>>> {
        const std::vector<std::string> before = self->Played();
        const auto reply = co_await self->_deals->Make(std::move(send), {}, RewardsShown::OverScreen, proof);
        co_await self->Refresh();
        self->NoteEntered(before);
        co_return reply;
    }
    Task<> MeetPlayers();
    void NoteEntered(const std::vector<std::string>& before);

    Inject<Deals> _deals;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<PlayerApi> _playerApi;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<PrivateGameApi> _api;
    Inject<SeasonUtility> _seasons;
    Inject<PlatformAPI::LocalizationManager> _texts;
    std::vector<std::shared_ptr<const Game>> _games;
    std::string _entered;
    std::map<std::string, Acquaintance> _people;
};

}  // namespace Orvex
