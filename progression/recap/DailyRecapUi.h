/*
 * Declares the screen that runs the daily recap, along with the item types for its lists. Opening
 * the screen starts Play, and the pages are coroutines, so several of them can wait on animations
 * or taps without blocking the frame. The slots tie members to layout elements by name, so a
 * renamed element must be renamed here too. The injected services are only forward declared, which
 * keeps their headers out of whoever includes this one.
 */
#pragma once

#include "app/screens/Screen.h"
#include "app/startup/LoadingGraphic.h"
#include "app/widgets/BarGraph.h"
#include "guide/Speaker.h"
#include "progression/recap/RewardHeap.h"
#include "services/season/Medal.h"

namespace Orvex::PlatformAPI {
class LocalizationManager;
}

namespace Orvex {

class DailyRecapUtility;
class Deals;
class GameMasterTemplateUpdate;
class HarvestApi;
class InventoryApi;
class OrvexTelemetry;
class PlayerApi;
class RegionMapApi;
class SeasonUtility;
class SoundManager;
struct Standings;
// The fixed underlying type makes this a complete type, so the coroutines below can take and
// return it by value without the protocol header.
enum class LeaderboardRankingType : int32_t;

// One activity of yesterday, and the points that it brings.
class DailyRecapTaskItem : public Component {
public:
    void Show(const Medal::Task& task);
    void SetPointFill(float fill);

private:
    Slot<Picture> _icon{this, "icon"};
    Slot<Label> _title{this, "title"}, _measure{this, "measure"}, _amount{this, "amount"},
        _points{this, "points"};
    Inject<ScoreTypeMappings> _scores;
    // Held by value, so the item doesn't depend on the medal it was shown from staying alive.
    Medal::Task _task;
};

// One of today's gifts.
class DailyChoiceItem : public Component {
public:
    Slot<Button> face{this, "face"};
    Slot<Picture> icon{this, "icon"};
    Slot<RewardHeap> heap{this, "heap"};
    Slot<Label> title{this, "title"}, note{this, "note"}, until{this, "until"};
    Slot<Row> rewards{this, "rewards"};
};

// Once a day, page by page: how the factions stand, a medal for yesterday, a gift for today.
class DailyRecapUi : public Screen {
public:
    void OnCreate() override;
    void OnOpen() override { Play(); }
    // Deliberately empty: coming back from a screen opened on top must not start Play a second
    // time.
    void OnReturn() override {}

private:
    Task<> Play();
    Task<LeaderboardRankingType> ShowStandings(LeaderboardRankingType where);
    Task<> ShowMedal();
    Task<> ShowChoice();
    Task<> Leave();
    // The title is taken by value because a coroutine can outlive the caller's string; the page is
    // a reference and must live until the task ends.
    Task<> Turn(Element& page, std::string title);
    // Writes to the caller's variable, which therefore has to outlive the task. Awaiting it in the
    // same scope guarantees that.
    Task<> CountStandings(LeaderboardRankingType& where);
    Task<> Fill(const Medal& medal);
    // The pointer is kept but not the characters, so pass a literal or text that lives until the
    // task is done.
    Task<> Explain(const char* text);
    std::string LeaderText(const Standings& standings, bool isLocal) const;
    void ShowLoot(Stack& row, std::string_view lootId) const;
    void Say(const std::string& text);

    Slot<Speaker> _speaker{this, "speaker"};
    Slot<Label> _text{this, "text"}, _title{this, "title"};
    Slot<Element> _standings{this, "standings"}, _medal{this, "medal"}, _choice{this, "choice"};
    Slot<BarGraph> _graph{this, "graph"};
    Slot<LoadingDots> _loading{this, "loading"};
    Slot<Label> _plusRed{this, "plusRed"}, _plusBlue{this, "plusBlue"}, _plusYellow{this, "plusYellow"};
    Slot<Column> _tasks{this, "tasks"}, _choices{this, "choices"};
    Slot<ProgressBar> _meter{this, "meter"};
    Slot<Label> _bronze{this, "bronze"}, _silver{this, "silver"}, _gold{this, "gold"};
    Slot<Row> _rewards{this, "rewards"};
    Slot<Label> _hint{this, "hint"};
    Slot<Button> _nextButton{this, "nextButton"}, _closeButton{this, "closeButton"};
    Inject<DailyRecapUtility> _recap;
    Inject<Deals> _deals;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<HarvestApi> _harvest;
    Inject<InventoryApi> _inventoryApi;
    Inject<PlatformAPI::LocalizationManager> _texts;
    Inject<OrvexTelemetry> _telemetry;
    Inject<PlayerApi> _playerApi;
    Inject<RegionMapApi> _regions;
    Inject<SeasonUtility> _season;
    Inject<SoundManager> _sound;
    Ref<Element> _page;
};

}  // namespace Orvex
