/*
 * Runs one visit to the daily dice, from the server's status to the rewards. OnCreate builds the
 * island, and OnOpen starts Play, which leads through the rest: it waits for the player to start,
 * then for the dice to be thrown, sends them until they are counted or refused, and tells what
 * comes tomorrow. The throws themselves run beside it through signals: each one raises _used and
 * brings the next die into the hand, while Play only waits until all dice are done. _used also
 * decides whether the player may still leave.
 */
#include "minigames/daily/DailyDiceToss.h"

#include "app/localization/LocalizationManager.h"
#include "app/widgets/Flytext.h"
#include "avatar/model/Sheep.h"
#include "engine/core/Euler.h"
#include "engine/device/Files.h"
#include "minigames/daily/DailyDie.h"
#include "minigames/daily/DailyReward.h"
#include "minigames/dicetoss/DiceMinigameOrvex.h"
#include "minigames/island/DiceStage.h"
#include "protocol/inventory/MinigameActions.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/inventory/Resource.pb.h"
#include "runtime/Epoch.h"
#include "runtime/data/Pieces.h"
#include "runtime/math/Random.h"
#include "runtime/media/CommonSkipButton.h"
#include "services/inventory/Deals.h"
#include "services/inventory/HarvestApi.h"
#include "services/inventory/InventorySignals.h"
#include "services/inventory/RewardSignals.h"
#include "settlement/scene/BoardModels.h"

namespace Orvex {

static const ShownBy<DailyDiceToss> kRow{kDailyDiceToss, {.music = MusicStates::Dice, .isBusy = true}};

// The golden die is the one with index 6, so it appears only when there are seven dice.
constexpr int kMostDice = 7;

void DailyDiceToss::OnCreate() {
    // Start and retry set the same flag, because it is Ask that waits for either of them.
    OnTap(_startButton, [this] { _isAgreed = true; });
    OnTap(_retryButton, [this] { _isAgreed = true; });
    OnTap(_closeButton, &DailyDiceToss::GoBack);
    OnTap(_leaveButton, &DailyDiceToss::GoBack);
    OnTap(_doneButton, &DailyDiceToss::GoBack);
    _gold->Follow(Resource::GOLD);
    _won->Hide();
    Show(Waiting);
    _stage = Host().Root().Create<DiceStage>(DiceStage::Mode::DailyDice);
    const auto islands = ReadIslands(Scope().Get<Files>(), "daily");
    _stage->Lay(PickRandom(islands).map, DiceMinigameResourceType::Grain);
    _stage->Frame(56, 0.3f, 0.88f);
    _stage->Fence(25);  // dice stay on the inner ring
    AddBushes();
}

void DailyDiceToss::OnOpen(const Resource::DailyDiceTossProto& status) { Play(status); }
// Dice that have been thrown are not left behind, unless the server refuses them.
void DailyDiceToss::OnBackKey() {
    if (!_used || _failed->Host().Active() || _results->Host().Active()) GoBack();
}
// The stage was created under the root and not under this screen, so it has to be removed here.
void DailyDiceToss::OnDestroy() {
    if (_stage) _stage->Host().Destroy();
}

// Takes the status by value, because the coroutine goes on after OnOpen has returned, when a
// reference might no longer hold.
Task<> DailyDiceToss::Play(Resource::DailyDiceTossProto status) {
    const auto& texts = Scope().Get<PlatformAPI::LocalizationManager>();
    if (!status.can_roll()) {
        // A status that allows no roll may be out of date, so the server is asked once more before
        // the player is turned away.
        const auto check = co_await _harvest->CheckDailyDiceStatus();
        if (!check.Success()) co_return co_await ShowNext("Cannot complete request", "An Error Has Occured");
        status = check->dice_toss_info();
    }
    const int count = std::min(status.num_normal_rolls() + status.num_special_rolls(), kMostDice);
    const auto tell = [&](int dice, int64_t seconds) {
        const std::string wait =
            Utils::ToShortDHMS(std::chrono::seconds(seconds), 2, "{0} ", texts.UnitLetters());
        return ShowNext(texts.Format("{0}x <sprite name=dice5> tomorrow", dice),
                        texts.Format("Daily Dice Resets <b>{0}</b>", wait));
    };
    if (!status.can_roll()) co_return co_await tell(count, status.seconds_until_next_roll());

    AddTarget(2);
    if (count == kMostDice) AddTarget(3);
    AddDice(count);
    _title->SetText(texts.Format("Dice today: {0}", count));
    _streak->SetTextKey(count < kMostDice ? "7-Day Streaks get the <b>Golden Die</b>."
                                          : "You got the <b>GOLDEN DIE</b>!");
    co_await Ask(Prompt);
    Show(Throwing);
    Ready(0);
    co_await Until(
        [this] { return std::ranges::all_of(_dice, [](const auto& die) { return die->IsDone(); }); });
    co_await Seconds(0.6f);
    Answer answer = co_await Submit();
    while (answer == Answer::None) {
        co_await Ask(Failed);
        answer = co_await Submit();
    }
    if (answer == Answer::Refused)
        co_return co_await ShowNext("These dice don't count", "New ones wait for you on the map.");
    const auto next = co_await _harvest->CheckDailyDiceStatus();
    // Three dice today make four tomorrow; after seven it stays at seven.
    if (next.Success())
        co_await tell(std::min(count + 1, kMostDice), next->dice_toss_info().seconds_until_next_roll());
    else
        co_await ShowNext("Cannot complete request", "An Error Has Occured");
}

// --- Panels

void DailyDiceToss::Show(Phase phase) {
    Element* const panels[] = {&*_prompt, &*_throwing, &*_waiting, &*_failed, &*_results};
    // The number of the phase picks the panel, so the list above must keep the order of the values
    // of Phase.
    for (size_t i = 0; i < std::size(panels); ++i) panels[i]->Show(i == size_t(phase));
    _closeButton->Show(!_used && phase != Results);
}
// Until the player agrees.
Task<> DailyDiceToss::Ask(Phase phase) {
    // Cleared first, or the tap that started the throwing would also answer the question about a
    // retry.
    _isAgreed = false;
    Show(phase);
    co_await Until([this] { return _isAgreed; });
    Show(Waiting);
}

// It closes by itself.
Task<> DailyDiceToss::ShowNext(std::string dice, std::string wait) {
    constexpr float kSeconds = 6;
    _tomorrow->SetTextKey(dice);
    _next->SetTextKey(wait);
    Show(Results);
    co_await Seconds(kSeconds);
    GoBack();
}

// A dot for each day; those of thrown dice go out.
void DailyDiceToss::ShowDays() {
    _days->Show<Panel>(kMostDice, [&](Panel& day, size_t i) {
        // The first test also keeps _dice[i] within its range. With three dice, one of them
        // thrown, there is one spent dot, two lit ones and four plain ones.
        day.SetStyle(i >= _dice.size()      ? "dot"
                     : i < _used            ? "dot dotSpent"
                     : _dice[i]->IsGolden() ? "dot dotGolden"
                                            : "dot dotLit");
    });
}

// --- The island

// Around the inner ring, where the dice stay. In the gap between them lies Tolka.
void DailyDiceToss::AddBushes() {
    // Targets lie less than 20 from the middle, so the bushes stand outside them.
    constexpr float kAway = 23;
    constexpr int kCorners = 6;
    for (int i = 0; i < kCorners; ++i) {
        const float angle = glm::radians(60.f * float(i));
        Node& place = _stage->Board().AddChild("Corner");
        const glm::vec3 way(std::cos(angle), 0, std::sin(angle)), top(0, BoardModels::kTileTop, 0);
        place.SetLocalPosition(_stage->Middle() + kAway * way + top);
        // Corner 3 is at 180 degrees, so at -23 on the x axis from the middle. WakeTolka goes on
        // in the same direction, by another 14.
        if (i != kCorners / 2) {
            place.Add<DailyDiceTossShrub>();
            continue;
        }
        place.SetLocalScale(glm::vec3(2));
        place.SetLocalRotation(FromEuler({0, 200, 0}));
        _tolka = place.Add<Sheep>();
        _tolka->CharacterAnimator().Play("Sleep");
    }
}

// To the shore, and away.
Task<> DailyDiceToss::WakeTolka() {
    constexpr float kToShore = 14;
    Node& tolka = _tolka->Host();
    _tolka->CharacterAnimator().Play("Jump");
    // Not awaited: the turn takes 0.4 seconds and is over before the 0.6 seconds of the jump are.
    RotateLocal(tolka, FromEuler({0, 270, 0}), 0.4f);
    co_await Seconds(0.6f);
    _tolka->CharacterAnimator().Play("Walk");
    co_await MoveLocalBy(tolka, {-kToShore, 0, 0}, 1.2f).SetEase(Ease::InQuad);
    co_await Scale(tolka, glm::vec3(0), 0.3f);
    tolka.Destroy();
}

// In the free middle of one of the tiles that dice can reach.
void DailyDiceToss::AddTarget(int times) {
    constexpr float kNear = 20;
    std::vector<glm::vec3> places;
    for (const auto& tile : _stage->Land())
        if (const glm::vec3 at = tile->Host().LocalPosition();
            glm::distance(at, _stage->Middle()) < kNear && !std::ranges::count(_taken, at))
            places.push_back(at);
    // Remembered so that a second target can't be put on the same tile.
    _taken.push_back(PickRandom(places));
    auto& target = _stage->Board().Create<ScoreTarget>(times);
    target.Host().SetLocalPosition(_taken.back() + glm::vec3(0, BoardModels::kTileTop, 0));
}

void DailyDiceToss::AddDice(int count) {
    for (int i = 0; i < count; ++i) _dice.emplace_back(AddDie(size_t(i), i == kMostDice - 1));
    ShowDays();
}

DailyDie& DailyDiceToss::AddDie(size_t index, bool isGolden) {
    constexpr float kNearTheEye = 0.9f;  // so long after the throw
    Node& node = _stage->Hand().Host().AddChild("Die" + std::to_string(index));
    node.SetLocalPosition({DiceStage::kApart * float(index), 0, 0});
    auto& die = node.Add<DailyDie>(isGolden);
    die.board = _stage->Board();
    // Stays hidden until Ready brings it into the row.
    node.SetActive(false);
    die.Thrown.Add(*this, [this](DailyDie& thrown) {
        Loop().clock.scale = _skip->DiceTossSpeed();
        DelayedCall(thrown, kNearTheEye, [this, &thrown] {
            if (!thrown.IsDone()) _stage->Eye().TrackDie(&thrown.Host(), true);
        });
        // Has to look at _used before it is raised: only the first throw wakes the sheep, whose
        // node is destroyed at the end of WakeTolka.
        if (!_used) WakeTolka();
        // The number of dice thrown is also the index of the next one: after the first throw, die
        // 1 comes.
        Ready(++_used);
    });
    die.Done.Add(*this, [this](DailyDie&) {
        _skip->StopSkipping();
        _stage->Eye().ResetPosition(0);
    });
    return die;
}

// It comes into the hand, and those behind it follow.
void DailyDiceToss::Ready(size_t index) {
    _closeButton->Show(!_used);
    ShowDays();
    _throwing->Show(index < _dice.size());
    // With index 1 and three dice, die 1 moves to 0 and die 2 to one step beside it.
    for (size_t i = index; i < _dice.size(); ++i) {
        _dice[i]->Host().SetActive(true);
        MoveLocal(_dice[i]->Host(), {DiceStage::kApart * float(i - index), 0, 0}, 0.25f);
    }
    // Both delays are longer than the 0.25 seconds of the slide, so a die can be grabbed only once
    // it has arrived. After the last throw index equals the number of dice, and none is left to
    // come.
    if (index < _dice.size())
        DelayedCall(*this, index ? 1 : 0.3f, [die = _dice[index]] { die->SetGrabbable(true); });
}

// --- What they bring

// Without an answer the same dice are sent again: whoever asks for the day's status first may be dealt new
// ones in their place. If the server had counted them, it refuses them now, and says that there are none
// today.
auto DailyDiceToss::Submit() -> Task<Answer> {
    // The normal dice are sent in the order of _dice, and Collect matches the rewards to them in
    // that order.
    std::vector<Iap::DailyDiceValueProto> values;
    Iap::SpecialDiceRollProto special;
    for (const auto& die : _dice) {
        const std::string times = die->Times() > 1 ? std::to_string(die->Times()) + "x" : "";
        if (die->IsGolden()) {
            special.set_side(die->Result().side);
            special.set_reward_multiplier_key(times);
        } else {
            auto& value = values.emplace_back();
            value.set_resource(die->Result().resource);
            value.set_reward_multiplier_key(times);
        }
    }
    Show(Waiting);
    // The request uses values and special by reference; they live as long as this coroutine waits.
    // The golden die is sent only if it has a side.
    const auto reply = co_await _deals->Make(
        [&] { return _harvest->SubmitDailyDiceRoll(values, special.side() ? &special : nullptr); }, [] {},
        RewardsShown::Later, Proof::Gain);
    if (reply.Success()) {
        co_await Collect(*reply);
        co_return Answer::Counted;
    }
    // Without a result the player may try again. Any other failure is settled by the day's status:
    // if dice can still be rolled, these were refused, otherwise the server has counted them
    // already.
    if (!reply->result()) co_return Answer::None;
    const auto check = co_await _harvest->CheckDailyDiceStatus();
    if (!check.Success()) co_return Answer::None;
    co_return check->dice_toss_info().can_roll() ? Answer::Refused : Answer::Counted;
}

Task<> DailyDiceToss::Collect(const Iap::DailyDiceTossResponseProto& reply) {
    constexpr float kApart = 0.15f, kFlight = 2.2f;
    // Points into reply, which Submit keeps until Collect is done.
    std::vector<const Inventory::RewardsProto*> won;
    _waiting->Hide();
    if (reply.dice_rewards().empty())  // an answer that got lost didn't tell which die brought what
        co_return Fire(RewardsCollectedSignal{reply.rewards(), RewardsCollectedSignal::ScreenSpace});
    Fire(InventoryButtonPeepSignal{4, 15});
    for (const auto& die : _dice) {
        // The rewards found so far give the index of the next one. This works because the golden
        // die comes last and takes the special rewards: with seven dice and six entries in
        // dice_rewards, dice 0 to 5 take those in turn. A normal die without an entry is passed
        // over.
        const auto next = int(won.size());
        if (!die->IsGolden() && next >= reply.dice_rewards_size()) continue;
        won.push_back(die->IsGolden() ? &reply.special_rewards() : &reply.dice_rewards(next));
        die->Collect(*won.back());
        co_await Seconds(kApart);
    }
    _won->Show();
    _won->Show<DailyReward>(won.size(), [&](DailyReward& reward, size_t i) { reward.Show(*won[i]); });
    int gold = 0;
    for (const auto* rewards : won) gold += rewards->currencies().gold();
    if (gold) Flytext::At(*_goldWon, "+" + AmountText(Resource::GOLD, gold));
    co_await Seconds(kFlight);
    Fire(InventoryButtonPeepSignal{});  // what comes next needs the place
}

}  // namespace Orvex
