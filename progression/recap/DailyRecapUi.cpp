/*
 * Plays the daily recap as one long routine: the standings around the player and in the world,
 * yesterday's medal, then the choice of today's reward. Play awaits one page after another, and
 * each page comes in through Turn, which first sends the old one away through Leave. _page
 * remembers the page in sight, and the one _nextButton is relabelled for each step, so the pages
 * rely on running strictly in turn. Rewards are collected through _deals, and a failed attempt is
 * put into words by Explain before the routine goes on.
 */
#include "progression/recap/DailyRecapUi.h"

#include "app/localization/LocalizationManager.h"
#include "economy/rewards/Gifts.h"
#include "engine/core/Flow.h"
#include "progression/recap/DailyRecapWatch.h"
#include "progression/season/FinalStandings.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/inventory/Loot.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/ClientEntity.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/progression/Season.pb.h"
#include "protocol/quests/QuestRpc.pb.h"
#include "protocol/telemetry/OrvexClientTelemetry.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "quests/QuestObjectives.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/data/Mappings.h"
#include "runtime/media/SoundManager.h"
#include "services/RegionMapApi.h"
#include "services/inventory/Deals.h"
#include "services/inventory/HarvestApi.h"
#include "services/inventory/InventoryApi.h"
#include "services/player/DailyReset.h"
#include "services/player/PlayerApi.h"
#include "services/player/Standings.h"
#include "services/season/DailyRecapUtility.h"
#include "services/season/SeasonUtility.h"
#include "telemetry/OrvexTelemetry.h"

namespace Orvex {

static constexpr const char* kNoRoom = "Your backpack is full. What doesn't fit waits for you.";

// What the guide says of a faction that leads: around here, by little or by much, and in the world.
static constexpr struct {
    // A tie has no row here, and LeaderText relies on that. The close texts for around here name
    // the faction themselves; the others get its name through {0}.
    Faction::FactionColor faction;
    const char *close, *clear, *closeInWorld, *clearInWorld;
} kLeaders[] = {
    {Faction::RED, "The Wolves are a nose ahead around here!", "The {0} lead the pack around here!",
     "The {0} are a nose ahead in the world!", "The {0} lead the pack in the whole world!"},
    {Faction::BLUE, "The Bears are a paw ahead around here!", "The {0} tower over everybody around here!",
     "The {0} are a paw ahead in the world!", "The {0} tower over the whole world!"},
    {Faction::YELLOW, "The Eagles are a beak ahead around here!", "The {0} soar above everybody around here!",
     "The {0} are a beak ahead in the world!", "The {0} soar above the whole world!"}};

// By type: its name, and what the guide says when the meter gets there and when it stays there.
static constexpr struct {
    // The medal type is the index, so the rows must keep the order of the types. The first row
    // serves Medal::Unset.
    const char *name, *reached, *won;
} kMedals[] = {{"No medal", "", "No medal this time. Today is a new day!"},
               {"Bronze", "Bronze! Keep going!", "A bronze medal for you!"},
               {"Silver", "Silver! Almost there!", "A silver medal for you!"},
               {"Gold", "Gold! Wonderful!", "A gold medal for you!"}};

static const ShownBy<DailyRecapUi> kRow{kDailyRecap, {.behind = Behind::World, .isBusy = true}};

// Rises while something is counted.
class PointsAnimationSfxHandler {
public:
    // The value is reset before the loop starts, so the sound doesn't begin at the height where an
    // earlier count ended.
    PointsAnimationSfxHandler(SoundManager& sound, const char* loop) : _sound(sound), _loop(loop) {
        UpdateScore(0);
        _sound.PlaySfx(_loop);
    }
    PointsAnimationSfxHandler(const PointsAnimationSfxHandler&) = delete;
    // Stopping here ends the loop however the count ends, also when the player moves on halfway
    // and the routine is dropped.
    ~PointsAnimationSfxHandler() {
        _sound.StopSfx(_loop);
        UpdateScore(0);
    }
    void UpdateScore(float part) { _sound.SetRTPC("daily_recap_fill_value", part); }

private:
    SoundManager& _sound;
    const char* _loop;
};

void DailyRecapUi::OnCreate() {
    OnTap(_closeButton, &DailyRecapUi::GoBack);
    // Stays hidden until accepting a reward has failed in ShowChoice.
    _closeButton->Hide();
    for (Element* page : {_standings.Get(), _medal.Get(), _choice.Get()}) page->Hide();
}

// The whole screen. Whoever closes it ends it, wherever it is.
Task<> DailyRecapUi::Play() {
    // The answer tells what was really shown: Global if there was no region here, and then the
    // world isn't shown a second time. A player who goes on before the region is known gets Local
    // back, and the world follows.
    const auto shown = co_await ShowStandings(LeaderboardRankingType::Local);
    if (shown == LeaderboardRankingType::Local) co_await ShowStandings(LeaderboardRankingType::Global);
    // Asked only when the earlier pages are over, so the answer is as fresh as it can be. A medal
    // already taken skips its page.
    if (!_recap->IsMedalTaken()) co_await ShowMedal();
    if (_recap->IsGiftDue()) co_await ShowChoice();
    GoBack();
}

Task<> DailyRecapUi::Leave() {
    // Makes a second call harmless: ShowStandings calls Leave itself, and the Leave inside Turn
    // then has nothing to do.
    if (!_page) co_return;
    co_await MoveAnchored(*_page, {-Host().AsRect()->Width(), 0}, 0.25f).SetEase(Ease::InCubic);
    _page->Hide();
    _page = nullptr;
}

Task<> DailyRecapUi::Turn(Element& page, std::string title) {
    co_await Leave();
    _sound->PlaySfx("gn_menu_board_slide_in_out_medium");
    _title->SetText(title);
    _page = page;
    page.Show();
    // Starts one screen width to the right and slides to 0, while Leave moves a page one width to
    // the left.
    page.Transform().SetAnchoredPosition({Host().AsRect()->Width(), 0});
    co_await MoveAnchored(page, {0, 0}, 0.35f).SetEase(Ease::OutCubic);
}

void DailyRecapUi::Say(const std::string& text) {
    // The same words again would only flicker, as they'd fade in anew.
    if (_text->Text() == text) return;
    _text->SetText(text);
    _text->SetAlpha(0);
    Fade(*_text, 1, 0.25f);
}

// --- How the factions stand

std::string DailyRecapUi::LeaderText(const Standings& standings, bool isLocal) const {
    // A lead of 50 still counts as close, 51 is clear.
    constexpr int64_t kClose = 50;
    // The first place has the highest score, so a zero there means that nobody has any points.
    if (!standings.places[0].score)
        return isLocal ? _texts->Text("Nobody has points around here yet.") + "\n\n" +
                             _texts->Text("Be the first today!")
                       : _texts->Text("Nobody has points in the world yet") + "...";
    const auto* leader =
        std::ranges::find(kLeaders, standings.Leader(), [](auto& row) { return row.faction; });
    // Leader() gives a value without a row at a tie.
    if (leader == std::end(kLeaders)) return _texts->Text("It's a tie! Every point counts.");
    const bool isClose = standings.Lead() <= kClose;
    return _texts->Format(isLocal ? (isClose ? leader->close : leader->clear)
                                  : (isClose ? leader->closeInWorld : leader->clearInWorld),
                          _texts->GetTeamNameByColor(leader->faction));
}

// Whoever doesn't want to wait for the points goes on. Where there is no region, it's the world that shows.
Task<LeaderboardRankingType> DailyRecapUi::ShowStandings(LeaderboardRankingType where) {
    const bool isLocal = where == LeaderboardRankingType::Local;
    Say(isLocal ? _texts->Format("Hello, {0}!", _playerApi->Player().nickname()) + "\n\n" +
                      _texts->Text("Let's see how we stand.")
                : _texts->Text("And this is how the world stands."));
    _nextButton->SetTextKey("Next");
    // The region and the world share the _standings page, so it has to be gone before the graph
    // and the labels are emptied for the next count.
    co_await Leave();
    _graph->Host().SetActive(false);
    _loading->Show();
    for (Slot<Label>* plus : {&_plusRed, &_plusBlue, &_plusYellow}) (*plus)->SetText("");
    co_await Turn(*_standings, _texts->Text(isLocal ? "Your region" : "The whole world"));
    // Runs beside the wait for the button. It gets where by reference and may change it; leaving
    // this routine ends the count, even an unfinished one.
    const Flow counting = CountStandings(where);
    co_await Next(_nextButton->Clicked);
    co_return where;
}

// All bars grow equally fast: the longest arrives last. What isn't in them yet stands below.
Task<> DailyRecapUi::CountStandings(LeaderboardRankingType& where) {
    constexpr float kRankingBarMaxDuration = 2;
    std::string regionId;
    if (where == LeaderboardRankingType::Local) {
        const RegionMapApi::Region region = co_await _regions->FindNearest();
        if (region)
            regionId = region->region_id();
        else
            where = LeaderboardRankingType::Global;
        _title->SetText(region ? region->chat_poi_name() : _texts->Text("The whole world"));
    }
    const bool isLocal = where == LeaderboardRankingType::Local;
    const std::string season = _season->Current().id();
    const Standings standings = co_await CurrentStandings(*this, where, regionId, season);
    _loading->Hide();
    _graph->Host().SetActive(true);
    // Sets the scale for all bars, not just the leader's.
    const int64_t highest = standings.places[0].score;
    PointsAnimationSfxHandler sound(*_sound, "gn_daily_recap_score_loop");
    Owner counting;  // ends with this routine, as what it counts with does
    // Without any points there is nothing to watch grow, so the count is over almost at once.
    co_await Animate(counting, highest ? kRankingBarMaxDuration : 0.1f, [&](float t) {
        std::map<std::string, int64_t> reached;
        for (const auto& [faction, score] : standings.places) {
            // The count is a common mark that each bar follows up to its own score. With a highest
            // of 1000, halfway through the mark is 500: a bar of 300 is already full, and the one
            // of 1000 still shows +500.
            const int64_t part = std::min(score, int64_t(double(highest) * t));
            reached[FactionColor_Name(faction)] = part;
            Label& plus = faction == Faction::RED    ? *_plusRed
                          : faction == Faction::BLUE ? *_plusBlue
                                                     : *_plusYellow;
            // Only the local page shows what is still to come, and a bar that has arrived loses
            // its label.
            plus.SetText(isLocal && part < score ? Format("+{0:N0}", score - part) : "");
        }
        _graph->ShowCounting(reached, highest);
        sound.UpdateScore(t);
    });
    Say(LeaderText(standings, isLocal));
}

// --- Yesterday

void DailyRecapTaskItem::Show(const Medal::Task& task) {
    _task = task;
    const auto& deed = _scores->at(task.score);
    _icon->SetIcon(deed.Icon);
    _title->SetTextKey(deed.Title);
    _measure->SetTextKey(deed.Measure);
    // Starts the row at zero; Fill counts it up later.
    SetPointFill(0);
}
// The fill is the share of the task already counted: an amount of 200 with 10 points at 0.5 shows
// 100 and +5.
void DailyRecapTaskItem::SetPointFill(float fill) {
    _amount->SetText(Format("{0:N0}", double(_task.amount) * fill));
    _points->SetText(Format("+{0:0}", _task.points * fill));
}

// Who doesn't want to wait presses the button.
Task<> DailyRecapUi::Fill(const Medal& medal) {
    // Indexed by the step's type like kMedals, so bronze and silver share a sound and gold has its
    // own.
    static constexpr const char* kMilestone[] = {"", "gn_daily_recap_gold_meter_coin_milestone",
                                                 "gn_daily_recap_gold_meter_coin_milestone",
                                                 "gn_daily_recap_gold_meter_gold_award"};
    const std::pair<const Medal::Step*, Label*> steps[] = {
        {&medal.steps[0], _bronze.Get()}, {&medal.steps[1], _silver.Get()}, {&medal.steps[2], _gold.Get()}};
    // Takes the total so far and measures it against the gold step: with gold at 60, 30 points
    // fill half the meter.
    const auto show = [&, this](float points) {
        _meter->SetValue(points / medal.steps[2].points);
        for (const auto& [step, label] : steps) {
            const bool reached = points >= step->points;
            // The label's alpha doubles as the memory of what has been celebrated. It goes to 1
            // just below, so each step gets its sound and words once per count.
            if (reached && label->Alpha() < 1) {
                PunchScale(label->Host(), glm::vec3(0.3f), 0.4f);
                _sound->PlaySfx(kMilestone[step->type]);
                Say(_texts->Text(kMedals[step->type].reached));
            }
            label->SetAlpha(reached ? 1 : 0.3f);
            label->SetText(Format("{0:0}", step->points));
        }
    };
    // Needed before the first show: a label still at full alpha would pass for celebrated, and its
    // milestone would go by in silence.
    for (const auto& [step, label] : steps) label->SetAlpha(0.3f);
    show(0);
    const auto rows = _tasks->Host().GetAllInChildren<DailyRecapTaskItem>();
    PointsAnimationSfxHandler sound(*_sound, "gn_daily_recap_gold_meter_fill_loop");
    Owner hurry;
    Tween counting;
    bool isHurried = false;
    // One press finishes the running task and leaves the later ones no duration, so the player
    // needn't press once per row.
    _nextButton->Clicked.Add(hurry, [&] {
        isHurried = true;
        counting.Complete();
    });
    float before = 0;
    for (size_t i = 0; i < medal.tasks.size() && i < rows.size(); ++i) {
        // before holds the points of the finished tasks. With tasks of 30 and 20 points, halfway
        // through the second gives 30 + 10 = 40.
        counting = Animate(*this, isHurried ? 0 : 0.6f, [&, i, before](float t) {
            rows[i]->SetPointFill(t);
            show(before + medal.tasks[i].points * t);
            sound.UpdateScore((before + medal.tasks[i].points * t) / medal.points);
        });
        co_await counting;
        before += medal.tasks[i].points;
    }
    // Leaves the full meter in sight for a moment, unless the player was in a hurry or there was
    // nothing to count.
    if (!isHurried && !medal.tasks.empty()) co_await Seconds(1.2f);
    // From here on the button means something else, so its presses must no longer reach the
    // handler above.
    hurry.EndOwned();
}

Task<> DailyRecapUi::ShowMedal() {
    const Inventory::DailyStatsProto* day = _recap->Yesterday();
    // Kept as a plain number before the first wait, as collecting needs it long after; 0 if there
    // is no record of yesterday.
    const uint64_t when = day ? day->timestamp() : 0;
    const Medal medal = _recap->YesterdaysMedal();
    _rewards->Hide();
    _hint->Hide();
    _nextButton->SetTextKey("Skip");
    // Without tasks there is no count to skip, so the button waits until the result stands.
    _nextButton->Show(!medal.tasks.empty());
    // The rows must exist before Fill, which collects them from _tasks and pairs them with the
    // tasks by position.
    _tasks->Show<DailyRecapTaskItem>(medal.tasks.size(),
                                     [&](DailyRecapTaskItem& row, size_t i) { row.Show(medal.tasks[i]); });
    Say(_texts->Text(medal.tasks.empty() ? "A quiet day yesterday. Today brings a new chance!"
                                         : "And this is what you did yesterday."));
    co_await Turn(*_medal, _texts->Text("Your day"));
    co_await Fill(medal);
    // Null if the points reach no step; then there is no loot to show and nothing to collect.
    const Medal::Step* won = medal.At(medal.points);
    _nextButton->SetTextKey(won ? "Take it" : "Next");
    _nextButton->Show();
    const auto& result = kMedals[won ? won->type : Medal::Unset];
    _title->SetTextKey(result.name);
    _hint->Show(!won);
    if (won) ShowLoot(*_rewards, won->loot);
    // After a day without tasks the words about the quiet day stay, rather than giving way to the
    // ones for no medal.
    if (!medal.tasks.empty()) Say(_texts->Text(result.won));
    co_await Next(_nextButton->Clicked);
    if (!won) co_return;
    // Keeps a second press from counting while the request is under way.
    _nextButton->SetInteractable(false);
    const auto take = [this, when] { return _inventoryApi->CollectDailyMedalReward(when); };
    const auto record = [&telemetry = *_telemetry](const auto& reply) {
        if (reply->has_rewards())
            telemetry.RecordLevel<Ledgerline::Proto::CollectedDailyRewardTelemetryProto>();
    };
    const auto taken = co_await _deals->Make(take, record, RewardsShown::OverScreen, Proof::Gain);
    _nextButton->SetInteractable(true);
    // If the answer got lost but the medal is marked as taken by now, the collection did go
    // through, so there is nothing to explain.
    if (taken.Success() || (taken.IsLost() && _recap->IsMedalTaken())) co_return;
    // The loot wasn't handed over, so it mustn't stand beside the explanation.
    _rewards->Hide();
    co_await Explain(taken->result() == taken->SUCCESS_INVENTORY_FULL ? kNoRoom
                     : taken->result() == taken->ALREADY_CLAIMED ? "You have already collected this reward."
                     : taken->result() == taken->TOO_EARLY
                         ? "That was too early. Come back a little later!"
                         : "That didn't work. Nothing is lost: you can take it later.");
}

// Something went wrong; the player reads it before the next page comes.
Task<> DailyRecapUi::Explain(const char* text) {
    Say(_texts->Text(text));
    _nextButton->SetTextKey("Next");
    // The callers may have switched the button off for their request; without this the wait below
    // could never end.
    _nextButton->SetInteractable(true);
    co_await Next(_nextButton->Clicked);
}

void DailyRecapUi::ShowLoot(Stack& row, std::string_view lootId) const {
    const Loot::LootPackageProto* loot = _harvest->FindLootPackage(lootId);
    // The pointer serves as the flag: an unknown loot id hides the row instead of leaving an old
    // one in sight.
    row.Element::Show(loot);
    if (loot) ShowGifts(row, GiftsOf(Scope(), *loot));
}

// --- Today

Task<> DailyRecapUi::ShowChoice() {
    const auto offers = co_await _inventoryApi->GetDailyQuest();
    // Without offers there is nothing to choose, and Play goes on to close the screen.
    if (!offers.Success()) co_return;
    // Lies outside the quests' indices, which start at 0, and is sent as it is when the gift is
    // accepted.
    constexpr int kGift = -1;
    constexpr const char* kUsualGift = "19210160";
    struct Choice {
        int index;  // of the quest
        const char* icon;
        std::string title, note;
        std::vector<Gift> gifts;
        std::vector<RewardHeap::Piece> heap;
    };
    const bool hasTickets = _gameMaster->IsFeatureEnabled(FeatureFlags::FABLED_TICKETING);
    const auto heapOf = [&](const Loot::LootPackageProto* loot, int victoryPoints) {
        return loot ? RewardHeap::Deal(*loot, victoryPoints, hasTickets) : std::vector<RewardHeap::Piece>();
    };
    const std::string& gift = offers->loot_package_id();
    // The usual package steps in when the offers name none. If it can't be found either, the
    // gift's card is still there, but without contents.
    const auto* loot = _harvest->FindLootPackage(gift.empty() ? kUsualGift : gift);
    std::vector<Choice> choices{{kGift, "gift", _texts->Text("A gift, right now"), "",
                                 loot ? GiftsOf(Scope(), *loot) : std::vector<Gift>(), heapOf(loot, 0)}};
    for (int i = 0; i < offers->quests_size(); ++i)
        for (const auto& quest : _inventoryApi->QuestList->quests()) {
            const auto& offer = offers->quests(i);
            // An offer only has an id and perhaps rewards of its own; title and objectives come
            // from the quest list. An offer whose id isn't in the list gets no card, and the
            // others keep their index from the offers.
            if (quest.id() != offer.id()) continue;
            // Rewards made for this player go before the quest's general package.
            const auto* own = offer.has_personalized_rewards()
                                  ? &offer.personalized_rewards()
                                  : _harvest->FindLootPackage(quest.rewards().loot_package_id());
            // Caps the victory points in the heap when exactly two quests are offered: 6 points
            // show as 1 for the first and 4 for the second. With any other number of quests the
            // heap shows none.
            const int mostPoints = offers->quests_size() != 2 ? 0 : i == 0 ? 1 : 4;
            std::string tasks;
            for (const auto& objective : quest.objectives())
                tasks += (tasks.empty() ? "" : "\n") + TextOf(*_texts, objective);
            choices.push_back({i, i ? "crown" : "quest", _texts->Text(TitleOf(quest)), tasks,
                               GiftsOf(Scope(), own, quest.rewards()),
                               heapOf(own, own ? std::min(int(own->vp()), mostPoints) : 0)});
        }
    std::optional<int> picked;
    bool isSent = false;
    const auto pick = [&, this](const Choice& choice) {
        // Picking the same card again changes nothing, nor does picking another one while the
        // request is under way.
        if (isSent || picked == choice.index) return;
        picked = choice.index;
        _title->SetTextKey(choice.index == kGift ? "Free Rewards"
                           : choice.index == 0   ? "Easy Quest"
                                                 : "Hard Quest");
        _sound->PlaySfx("gn_menu_board_slide_in_out_short");
        size_t i = 0;
        // Cards and choices are paired by position, so the cards have to come back in the order in
        // which they were made.
        for (auto* item : _choices->Host().GetAllInChildren<DailyChoiceItem>())
            item->face->SetStyle(choices[i++].index == picked ? "item picked" : "item");
        _nextButton->SetInteractable(true);
    };
    const std::string until = _texts->Format(
        "Until {0}", DailyResetText(int(_gameMaster->PlayerProperties().daily_stats_starting_hour())));
    _choices->Show<DailyChoiceItem>(choices.size(), [&](DailyChoiceItem& item, size_t i) {
        item.icon->SetIcon(choices[i].icon);
        // The icon stands in for the heap when there are no pieces to pile up.
        item.icon->Show(choices[i].heap.empty());
        item.heap->SetPieces(choices[i].heap);
        item.title->SetText(choices[i].title);
        item.note->SetText(choices[i].note);
        item.note->Show(!choices[i].note.empty());
        item.until->SetText(until);
        ShowGifts(*item.rewards, choices[i].gifts);
        item.face->Clicked.Add(*this, [&, i] { pick(choices[i]); });
    });
    Say(_texts->Text("One of these is yours today. Which one?"));
    _nextButton->SetTextKey("Choose");
    // Off until a card is picked, so picked has a value by the time the button can be pressed.
    _nextButton->SetInteractable(false);
    co_await Turn(*_choice, _texts->Text("Daily Rewards"));
    co_await Next(_nextButton->Clicked);
    _nextButton->SetInteractable(false);
    isSent = true;
    // Copies the pick as it is at this moment, so the request doesn't depend on the variable
    // afterwards.
    const auto accept = [this, picked] { return _inventoryApi->AcceptDailyQuest(picked); };
    const auto accepted = co_await _deals->Make(accept, {}, RewardsShown::OverScreen, Proof::Gain);
    // As with the medal, a lost answer counts as success if the gift is no longer due.
    if (accepted.Success() || (accepted.IsLost() && !_recap->IsGiftDue())) co_return;
    _closeButton->Show();
    co_await Explain(accepted->result() == accepted->SUCCESS_INVENTORY_FULL ? kNoRoom
                     : accepted->result() == accepted->DUPLICATE
                         ? "You have already chosen a reward today."
                         : "Your reward could not be collected. Nothing is lost: please try again later.");
}

}  // namespace Orvex
