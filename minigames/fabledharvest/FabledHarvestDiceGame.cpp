/*
 * Runs one player's part in a shared dice game, from the opening camera move to the rewards.
 * OnOpen lays the board and starts Play, which runs ThrowDice while the game is on and then
 * Finish, which opens the result. Beside each other run the player's dice, from NextDie through
 * HandleDieThrown to DieFinished, and TalkToServer, which sends what _tally has gathered and takes
 * over the room's new state. _isRunning ends both, and _flying makes Finish wait until the last
 * die has been counted.
 */
#include "minigames/fabledharvest/FabledHarvestDiceGame.h"

#include "engine/core/FrameLoop.h"
#include "engine/core/Log.h"
#include "engine/device/Files.h"
#include "engine/ui/Tweens.h"
#include "minigames/dicetoss/DiceMinigameDiceController.h"
#include "minigames/dicetoss/DiceMinigameOrvex.h"
#include "minigames/fabledharvest/GhostDie.h"
#include "minigames/fabledharvest/PlayerBalloon.h"
#include "minigames/island/DiceStage.h"
#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/player/ClientEntity.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/Epoch.h"
#include "runtime/math/Random.h"
#include "runtime/media/AndroidBackButton.h"
#include "runtime/media/CommonSkipButton.h"
#include "runtime/media/SoundManager.h"
#include "services/inventory/Currency.h"
#include "services/inventory/HarvestApi.h"
#include "services/minigames/FabledHarvest.h"
#include "services/player/PlayerApi.h"
#include "world/effects/Celebrations.h"

namespace Orvex {

using namespace FabledHarvest;

static const ShownBy<FabledHarvestDiceGame> kRow{kFabledHarvestGame, {.music = {}, .isBusy = true}};

void FabledHarvestDiceGame::OnCreate() {
    _exitButton->Hide();
    _leave->Hide();
    _ending->Hide();
    _hint->Hide();
    OnTap(_exitButton, [this] { _leave->Show(); });
    OnTap(_stayButton, [this] { _leave->Hide(); });
    OnTap(_leaveButton, &FabledHarvestDiceGame::Leave);
    _stayButton->Host().Add<AndroidBackButton>();
}
void FabledHarvestDiceGame::OnDestroy() {
    // The stage is created under the root and not under this screen, so it has to be destroyed by
    // hand.
    if (_stage) _stage->Host().Destroy();
}

void FabledHarvestDiceGame::OnOpen(const HarvestRecord& record) {
    // A set _tally means the game is already under way. Going on would discard the rolls and lay a
    // second board.
    if (_tally) return;
    _record = record;
    _tally.emplace(_playerApi->Player().player_id(),
                   _gameMaster->FabledHarvestProperties().resource_amount_per_roll());
    // The room may already hold results, as when a player rejoins, so the tally starts from the
    // server's state.
    _tally->Answered(_record.room().state());
    auto& sound = Scope().Get<SoundManager>();
    sound.PlaySfx("dm_fh_world_zoom_out");
    sound.StopMusic();  // until it begins
    LayBoard();
    _hud->Start(Goal().target_amount_per_resource());
    _hud->Show(_tally->Total());
    Play();
}

const FabledHarvestDifficultyRewardsProto& FabledHarvestDiceGame::Goal() const {
    const auto& all = _gameMaster->FabledHarvestProperties().difficulty_rewards();
    // A difficulty that isn't listed gives the default instance. That one is static, so the
    // returned reference stays valid.
    const auto found = all.find(_record.difficulty());
    return found == all.end() ? FabledHarvestDifficultyRewardsProto::default_instance() : found->second;
}
int64_t FabledHarvestDiceGame::TimeLeft() const {
    // With a start at 1000, 90 seconds of play and the clock at 1030, 60 are left. Before the
    // start the value is above 90, after the end it is negative.
    return _record.room().start_time_s() + Goal().game_time_seconds() - Utils::Epoch::CurrentLong();
}
DiceMinigameCameraController& FabledHarvestDiceGame::CameraController() const { return _stage->Eye(); }

void FabledHarvestDiceGame::LayBoard() {
    constexpr int kBoard = -10000;
    std::vector<HexMap> boards;
    // No room scores -10000 percent, so such a tier is no reward: its loot_package_id holds the
    // text of a map instead.
    for (const auto& tier : Goal().rewards())
        if (tier.min_percentage() <= kBoard) boards.push_back(HexMap::Parse(tier.loot_package_id()));
    if (boards.empty()) {
        Log::Warning("Falling back to backup map");
        for (const IslandLevel& island : ReadIslands(Scope().Get<Files>(), "harvest"))
            boards.push_back(island.map);
    }
    _stage = Host().Root().Create<DiceStage>(DiceStage::Mode::FabledHarvest);
    // The upper bound of the integer Range is exclusive, as the indexing in TargetOf relies on, so
    // this picks a type from 1 to 5.
    _stage->Lay(PickRandom(boards), DiceMinigameResourceType(OrvRandom::Range(1, 6)));
    _stage->Frame(48, 0.33f, 0.8f);
    _curtain->SetBlocksTouches(false);
    _stage->Eye().curtain = *_curtain;
    // ThrowDice sets StartAnimFinished only after this call and then waits for it, so the
    // animation must not end within the call itself.
    _stage->Eye().FabledHarvestStartAnimation(_record.room().players_size());
}

// --- Time

void FabledHarvestDiceGame::OnUpdate() {
    if (!_isRunning) return;
    const int64_t left = TimeLeft();
    // Runs each frame, but the clock is redrawn only when the second has changed.
    if (std::exchange(_shownSecond, left) != left) _hud->ShowTime(left, Goal().game_time_seconds());
}

// Who comes when all is over only waits for the rewards.
Task<> FabledHarvestDiceGame::Play() {
    const auto& settings = _gameMaster->FabledHarvestProperties();
    // Stays empty when the game is already over. The wait below then ends at once and Finish
    // follows.
    Task<> throwing;
    if (!IsGameOver(_record, settings, Utils::Epoch::CurrentLong())) throwing = ThrowDice();
    co_await Until([&] { return !throwing.Running(); });
    co_await Finish();
}

Task<> FabledHarvestDiceGame::ThrowDice() {
    _isRunning = true;
    std::vector<std::string> ids;
    for (const auto& player : _record.room().players()) ids.push_back(player.player_id());
    bool hasArrived = false;
    // Set before the lookup, because the eye may arrive while the answer is still on its way. In
    // that case the balloons are skipped.
    _stage->Eye().StartAnimFinished = [&hasArrived] { hasArrived = true; };
    const auto players = co_await _playerApi->GetPlayerInfo(ids);
    // Kept for ThrowGhosts, which colours the dice of the others by faction.
    for (const auto& player : players->players()) _factions[player.player_id()] = player.faction();
    if (!hasArrived) ShowBalloons(*players);
    co_await Until([&] { return hasArrived; });
    for (const auto& balloon : _balloons) balloon->Host().Destroy();
    // The callback refers to the local hasArrived, so it has to go before this coroutine ends.
    _stage->Eye().StartAnimFinished = nullptr;
    auto& sound = Scope().Get<SoundManager>();
    sound.PlaySfx("gn_menu_board_slide_in_out_medium");
    _exitButton->Show();
    // Kept in _talk so that Finish can wait for the last exchange.
    _talk = TalkToServer();
    // The first die is readied one second early: for a start at 1000 this goes on at 999.
    co_await Until([this] { return Utils::Epoch::CurrentLong() >= _record.room().start_time_s() - 1; });
    _hint->Show();
    sound.PlaySfx("dm_fh_show_first_dice");
    _next = NextDie(0);
    // game_complete changes when Sync replaces _record, so the others can end the game before the
    // time is up.
    co_await Until([this] { return TimeLeft() < 1 || _record.room().game_complete(); });
}

Task<> FabledHarvestDiceGame::Finish() {
    // Comes first: it stops the clock, lets TalkToServer end after its current round and keeps
    // HandleDieThrown from readying another die.
    _isRunning = false;
    // Stopped before the die in hand is destroyed, otherwise a delayed NextDie could still put a
    // new one there.
    _next.Stop();
    if (_inHand) _inHand->Host().Destroy();
    _hint->Hide();
    _exitButton->Hide();
    _leave->Hide();
    _hud->EmptyBuckets();
    Scope().Get<SoundManager>().PlaySfx("dm_fh_game_end");
    if (_record.room().game_complete()) Celebrate();
    _ending->Show();
    _ending->SetTextKey("Tabulating Scores...");
    // DieFinished adds the roll to the tally, so dice still in the air have to land before the
    // rest is sent.
    co_await Until([this] { return _flying == 0; });
    // TalkToServer may be in the middle of a Sync. Waiting for it keeps that batch from
    // overlapping with those sent below.
    co_await Until([this] { return !_talk.Running(); });
    const auto& settings = _gameMaster->FabledHarvestProperties();
    const auto isReady = [&] { return ReadyToRedeemRewards(_record, settings, Utils::Epoch::CurrentLong()); };
    int failures = 0;
    // Goes on until the tally is settled and the room can be redeemed. A trial game never syncs,
    // so it has to skip the loop or it would stay in it.
    while (_record.game_id() != kTrialGame && (!_tally->IsSettled() || !isReady())) {
        const bool answered = co_await Sync(true);
        failures = answered ? 0 : failures + 1;
        // The fourth failure in a row offers the exit while the tries go on. An answer resets the
        // count but leaves the button there.
        if (failures > 3) _exitButton->Show();  // the rewards wait at the settlement
        if (!isReady()) co_await Seconds(OrvRandom::Range(0.7f, 1.5f));
    }
    _ending->SetTextKey("Gathering Rewards...");
    Fire(Instead(kFabledHarvestComplete, _record));
}

// The player's own in front of all others.
void FabledHarvestDiceGame::ShowBalloons(const Orvex::Rpc::GetPlayerInfoResponseProto& reply) {
    constexpr float kAside = 22, kBehind = 16, kUp = 26, kSize = 1.8f;
    constexpr size_t kPlaces = 9;
    auto players = reply.players();
    const std::string own = _playerApi->Player().player_id();
    // Moves the own player to index 0 and keeps the order of the rest. Those past the ninth place
    // get no balloon.
    std::ranges::stable_partition(players, [&](const auto& player) { return player.player_id() == own; });
    const size_t count = std::min(size_t(players.size()), kPlaces);
    for (size_t i = 0; i < count; ++i) {
        auto& balloon = _stage->Board().Create<PlayerBalloon>();
        // Places alternate outwards from the middle: i = 0, 1, 2, 3, 4 gives 0, -1, 1, -2, 2. For
        // i = 3 that is 44 to the left along x and 32 - 30 = 2 along z.
        const float side = i ? (i % 2 ? -1.f : 1.f) * float((i + 1) / 2) : 0;
        balloon.Host().SetLocalPosition(_stage->Middle() +
                                        glm::vec3(kAside * side, kUp, kBehind * std::abs(side) - 30));
        balloon.Host().SetLocalScale(glm::vec3(kSize));
        // The last argument is largest for the player's own balloon: with three players it is
        // about 0.63, 0.57 and 0.5.
        balloon.Show(players[int(i)], players[int(i)].player_id() == own,
                     float(count - i - 1) / 1.5f * 0.1f + 0.5f);
        _balloons.emplace_back(balloon);
    }
}

void FabledHarvestDiceGame::Celebrate() {
    constexpr float kBefore = 20;  // the eye
    const Node& eye = CameraController().camera->Host();
    // The rain starts 20 units in front of the camera. The free Play below needs its full name
    // because the member Play hides it.
    ConfettiRainVFX rain{.over = eye.Position() + kBefore * eye.Forward(),
                         .type = FocusType::Townhall,
                         .rarity = Rarity::LEGENDARY};
    ::Orvex::Play(Scope().Get<Effects>(), std::move(rain));
    auto& sound = Scope().Get<SoundManager>();
    sound.PlaySfx("stg_fabled_harvest_success");
    sound.PlaySfx("gn_success_confetti");
}

// --- The server

Task<> FabledHarvestDiceGame::TalkToServer() {
    while (_isRunning) {
        // The random half second either way keeps the players of a room from all asking at the
        // same moment.
        const float seconds =
            DiceBatchSeconds(_gameMaster->FabledHarvestProperties(), _record.room().players_size()) +
            OrvRandom::Range(-0.5f, 0.5f);
        // Gets the same span as the wait that follows, so the others' dice fill the time until the
        // next answer.
        _ghosts = ThrowGhosts(seconds);
        co_await Seconds(seconds);
        co_await Sync(false);
    }
}

Task<bool> FabledHarvestDiceGame::Sync(bool isLast) {
    if (_record.game_id() == kTrialGame) co_return false;
    // With no batch there is nothing to ask. The false returned then counts as a failure in
    // Finish.
    const auto batch = _tally->Send();
    if (!batch) co_return false;
    const auto reply = co_await _harvest->GetOrUpdateFabledHarvest(_record.game_id(), *batch, isLast, false);
    // After a timeout it is open whether the server got the batch, after a refusal there was an
    // answer. The tally is told which of the two it was.
    if (reply.TimedOut())
        _tally->Lost();
    else if (!reply.Success())
        _tally->Refused();
    if (!reply.Success() || !reply->has_room()) co_return false;
    _record = *reply;
    // The total is shown after this, so that it includes what the others have added.
    _tally->Answered(reply->room().state());
    _hud->Show(_tally->Total());
    co_return true;
}

// What has been thrown still counts.
Task<> FabledHarvestDiceGame::Leave() {
    constexpr int kTries = 3;
    _isRunning = false;
    _leave->Hide();
    _ending->Show();
    _ending->SetTextKey("Tabulating Scores...");
    // Three tries at most, with half a second after each that leaves rolls unsettled. Then the
    // screen closes either way.
    for (int i = 0; i < kTries && !_tally->IsSettled(); ++i) {
        co_await Sync(true);
        if (!_tally->IsSettled()) co_await Seconds(0.5f);
    }
    GoBack();
}

// What others have won since the last answer, spread over the time until the next. Their dice come from all
// sides but the player's.
Task<> FabledHarvestDiceGame::ThrowGhosts(float seconds) {
    constexpr float kFrom = 120, kHigh = 25;
    const auto ghosts = _tally->Ghosts();
    for (const auto& ghost : ghosts) {
        // A resource that doesn't grow on this board has no target, so its ghost is passed over
        // without a pause.
        DiceMinigameOrvex* onto = TargetOf(ghost.resource);
        if (!onto) continue;
        const glm::vec3 away = _stage->Hand().Host().LocalPosition() - _stage->Middle();
        // Measured from the direction of the player's hand. Adding 15 to 344 degrees leaves a gap
        // of about 30 degrees around that side.
        const float angle = std::atan2(away.x, away.z) + glm::radians(OrvRandom::Range(15.f, 344.f));
        Node& node = _stage->Board().AddChild("GhostDie");
        node.SetLocalPosition(_stage->Middle() +
                              glm::vec3(kFrom * std::sin(angle), kHigh, kFrom * std::cos(angle)));
        // A player missing from the first lookup gets faction 0, which operator[] adds to the map.
        auto& die = node.Add<GhostDie>(Faction::FactionColor(_factions[ghost.player]), *onto);
        auto& body = *die.Host().Get<RigidBody>();
        _stage->Hand().ThrowProjectile(
            _stage->Hand().CalculateThrowData(body, {.Position = onto->Host().Position()}));
        // Four ghosts in six seconds come 1.5 seconds apart.
        co_await Seconds(seconds / float(ghosts.size()));
    }
}

// Mostly one of the three in the middle of that land. Null where nothing of it grows.
DiceMinigameOrvex* FabledHarvestDiceGame::TargetOf(Resource::ResourceType resource) const {
    constexpr int kNear = 3, kMostly = 86;  // percent
    std::vector<DiceMinigameOrvex*> tiles;
    glm::vec3 middle(0);
    for (const auto& tile : _stage->Land())
        if (ResourceOf(tile->HexType()) == resource) {
            tiles.push_back(&*tile);
            middle += tile->Host().LocalPosition();
        }
    if (tiles.empty()) return nullptr;
    middle /= float(tiles.size());
    // Sorted by distance from the average position, so the first kNear tiles are the middle ones.
    std::ranges::sort(tiles, {}, [&](const DiceMinigameOrvex* tile) {
        return glm::distance(tile->Host().LocalPosition(), middle);
    });
    const int count = int(tiles.size());
    // With ten tiles, 86 throws in 100 go to index 0 to 2 and the others to 3 to 9. With three or
    // fewer isNear is true, which also keeps the second Range from being empty.
    const bool isNear = count <= kNear || OrvRandom::Range(0, 100) < kMostly;
    return tiles[size_t(isNear ? OrvRandom::Range(0, std::min(count, kNear))
                               : OrvRandom::Range(kNear, count))];
}

// --- The player's dice

Task<> FabledHarvestDiceGame::NextDie(float delay) {
    co_await Seconds(delay);
    Node& node = _stage->Hand().Host().AddChild("Die");
    // Starts four units below the hand and rises into it within 0.1 seconds.
    node.SetLocalPosition({0, -4, 0});
    auto& die = node.Add<DiceMinigameDiceController>();
    // Passes this screen as the generator, through which the die reports back to HandleDieThrown
    // and DieFinished.
    die.InitializeForMinigame(*this, _stage->Board());
    _inHand = die;
    MoveLocal(node, glm::vec3(0), 0.1f);
}

void FabledHarvestDiceGame::HandleDieThrown(DiceMinigameDiceController& die, const glm::vec3&) {
    die.Host().SetName("ThrownDie");
    // A thrown die must not stay in _inHand: Finish would destroy it in flight, and _flying would
    // not get back to 0.
    _lead = _inHand = nullptr;
    ++_flying;
    _hint->Hide();
    Loop().clock.scale = Scope().Get<CommonSkipButton>().DiceTossSpeed();
    // A die thrown at the very end still counts, but no new one follows it.
    if (_isRunning) ReadyNextDie();
}

void FabledHarvestDiceGame::DieFinished(DiceMinigameDiceController& die) {
    // Nothing in this method suspends, so when Finish sees 0 the roll below is already in the
    // tally.
    --_flying;
    HarvestTally::Roll roll;
    roll.set_multiplier(1);
    // Just two values are sent: a multiplier above 1 counts as DOUBLE, whatever its size.
    roll.set_dice_value(die.GetDiceMultiplier() > 1 ? roll.DOUBLE : roll.SINGLE);
    for (const auto type : die.GetResourceTypesFromTiles()) roll.add_resource_type(type);
    _tally->Add(std::move(roll));
    _hud->Collect(die, _gameMaster->FabledHarvestProperties().resource_amount_per_roll());
    _hud->Show(_tally->Total());
}

}  // namespace Orvex
