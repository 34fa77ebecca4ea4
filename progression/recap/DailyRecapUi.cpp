#include "progression/recap/DailyRecapUi.h"

#include "app/localization/LocalizationManager.h"
#include "economy/Goods.h"
#include "engine/core/Flow.h"
#include "progression/recap/DailyRecapWatch.h"
#include "progression/season/StatCell.h"
#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/inventory/Loot.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/ClientEntity.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/progression/Season.pb.h"
#include "protocol/quests/QuestRpc.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "services/RegionMapApi.h"
#include "services/inventory/Deals.h"
#include "services/inventory/HarvestApi.h"
#include "services/inventory/InventoryApi.h"
#include "services/player/PlayerApi.h"
#include "services/player/Standings.h"
#include "services/season/DailyRecapUtility.h"
#include "services/season/SeasonUtility.h"

namespace Orvex {

static const ShownBy<DailyRecapUi> kRow{kDailyRecap, {.behind = Behind::World, .isBusy = true}};

void DailyRecapUi::OnCreate() {
    OnTap(_closeButton, &DailyRecapUi::GoBack);
    for (Element* page : {_standings.Get(), _medal.Get(), _choice.Get()}) page->Hide();
}

// The whole screen. Whoever closes it ends it, wherever it is.
Task<> DailyRecapUi::Play() {
    co_await ShowStandings(LeaderboardRankingType::Local);
    co_await ShowStandings(LeaderboardRankingType::Global);
    if (!_recap->IsMedalTaken()) co_await ShowMedal();
    if (_recap->IsGiftDue()) co_await ShowChoice();
    GoBack();
}

Task<> DailyRecapUi::Turn(Element& page, std::string title) {
    const float width = Host().AsRect()->Width();
    if (_page) {
        co_await MoveAnchored(*_page, {-width, 0}, 0.25f).SetEase(Ease::InCubic);
        _page->Hide();
    }
    _title->SetText(title);
    _page = page;
    page.Show();
    page.Transform().SetAnchoredPosition({width, 0});
    co_await MoveAnchored(page, {0, 0}, 0.35f).SetEase(Ease::OutCubic);
}

void DailyRecapUi::Say(const std::string& text) {
    if (_text->Text() == text) return;
    _text->SetText(text);
    _text->SetAlpha(0);
    Fade(*_text, 1, 0.25f);
}

// --- How the factions stand

std::string DailyRecapUi::LeaderText(const ScoreResponse& scores, bool isLocal) const {
    const std::string place = _texts->Text(isLocal ? "around here" : "in the world");
    const Standings standings(scores);
    constexpr int64_t kClose = 50;
    if (!standings.places[0].score) return _texts->Format("Nobody has points {0} yet. Be the first!", place);
    if (!standings.Leader()) return _texts->Format("It's a tie {0}! Every point counts.", place);
    const std::string leader = _texts->GetTeamNameByColor(standings.Leader());
    return standings.Lead() <= kClose ? _texts->Format("{0} are ahead {1}, but only just!", leader, place)
                                      : _texts->Format("{0} are ahead {1}.", leader, place);
}

Task<> DailyRecapUi::ShowStandings(LeaderboardRankingType where) {
    const bool isLocal = where == LeaderboardRankingType::Local;
    if (isLocal) co_await Until([this] { return bool(_regions->Nearest()); });
    const RegionMapApi::Region region = isLocal ? _regions->Nearest() : nullptr;
    if (isLocal)
        Say(_texts->Format("Good morning, {0}! Let's see how we stand.", _players->Player().nickname()));
    _nextButton->SetTextKey("Next");
    const std::string title = region ? region->chat_poi_name() : _texts->Text("The whole world");
    co_await Turn(*_standings, title);
    const ScoreResponse& scores =
        _players->GetFactionScores(where, region ? region->region_id() : "", _season->Current().id());
    co_await Animate(*this, 1.2f, [this, &scores](float t) {
        const auto part = [&](Faction::FactionColor faction) {
            return int64_t(double(scores.Score(faction)) * t);
        };
        _graph->RefreshLeaderBoards(
            {{"RED", part(Faction::RED)}, {"BLUE", part(Faction::BLUE)}, {"YELLOW", part(Faction::YELLOW)}});
    }).SetEase(Ease::OutCubic);
    Say(LeaderText(scores, isLocal));
    co_await Next(_nextButton->Clicked);
}

// --- Yesterday

void DailyRecapTaskItem::Show(const Medal::Task& task) {
    _task = task;
    const auto all = StatCell::All();
    const auto known = std::ranges::find(all, std::string_view(task.score),
                                         [](const auto& stat) -> std::string_view { return stat.score; });
    _icon->SetIcon(known == all.end() ? "star" : known->icon);
    _title->SetTextKey(known == all.end() ? task.score : known->title);
    SetPointFill(0);
}
void DailyRecapTaskItem::SetPointFill(float fill) {
    _amount->SetText(Format("{0:N0}", double(_task.amount) * fill));
    _points->SetText(Format("+{0:0}", _task.points * fill));
}

Task<> DailyRecapUi::Fill(const Medal& medal) {
    const std::pair<const Medal::Step*, Label*> steps[] = {
        {&medal.steps[0], _bronze.Get()}, {&medal.steps[1], _silver.Get()}, {&medal.steps[2], _gold.Get()}};
    const auto show = [&, this](float points) {
        _meter->SetValue(points / medal.steps[2].points);
        for (const auto& [step, label] : steps) {
            const bool reached = points >= step->points;
            if (reached && label->Alpha() < 1) PunchScale(label->Host(), glm::vec3(0.3f), 0.4f);
            label->SetAlpha(reached ? 1 : 0.3f);
            label->SetText(Format("{0:0}", step->points));
        }
    };
    show(0);
    const auto rows = _tasks->Host().GetAllInChildren<DailyRecapTaskItem>();
    float before = 0;
    for (size_t i = 0; i < medal.tasks.size() && i < rows.size(); ++i) {
        co_await Animate(*this, 0.6f, [&, i, before](float t) {
            rows[i]->SetPointFill(t);
            show(before + medal.tasks[i].points * t);
        });
        before += medal.tasks[i].points;
    }
}

Task<> DailyRecapUi::ShowMedal() {
    const Inventory::DailyStatsProto* day = _recap->Yesterday();
    const uint64_t when = day ? day->timestamp() : 0;
    const Medal medal(_gameMaster->DailyRecapRewardProperties(), day);
    _rewards->Hide();
    _nextButton->Hide();
    _tasks->Show<DailyRecapTaskItem>(medal.tasks.size(),
                                     [&](DailyRecapTaskItem& row, size_t i) { row.Show(medal.tasks[i]); });
    Say(_texts->Text(medal.tasks.empty() ? "A quiet day yesterday. Today brings a new chance!"
                                         : "And this is what you did yesterday."));
    co_await Turn(*_medal, _texts->Text("Your day"));
    co_await Fill(medal);
    const Medal::Step* won = medal.At(medal.points);
    _nextButton->Show();
    if (won) {
        static constexpr const char* kNames[] = {"", "Bronze", "Silver", "Gold"};
        Say(_texts->Format("{0}! That is worth something.", _texts->Text(kNames[won->type])));
        ShowLoot(*_rewards, won->loot);
        _nextButton->SetTextKey("Take it");
    }
    co_await Next(_nextButton->Clicked);
    if (!won) co_return;
    _nextButton->SetInteractable(false);
    const auto take = [this, when] { return _inventoryApi->CollectDailyMedalReward(when); };
    const auto taken = co_await _deals->Make(take);
    _nextButton->SetInteractable(true);
    if (taken.Success()) co_return;
    Say(_texts->Text("That didn't work. Nothing is lost: you can take it later."));
    _nextButton->SetTextKey("Next");
    co_await Next(_nextButton->Clicked);
}

void DailyRecapUi::ShowLoot(Stack& row, std::string_view lootId) const {
    const Loot::LootPackageProto* loot = _harvest->FindLootPackage(lootId);
    row.Element::Show(loot);
    if (!loot) return;
    std::vector<std::pair<std::string, int>> parts;
    for (const Good& good : AllGoods())
        if (const int amount = Shown(good, loot->currencies())) parts.emplace_back(good.icon, amount);
    if (loot->xp()) parts.emplace_back("xp", loot->xp());
    if (loot->card_id_size()) parts.emplace_back("card", loot->card_id_size());
    row.Show<Label>(parts.size(), [&](Label& label, size_t i) {
        label.SetStyle("chip");
        label.SetIcon(parts[i].first);
        label.SetText(std::to_string(parts[i].second));
    });
}

// --- Today

Task<> DailyRecapUi::ShowChoice() {
    const auto offers = co_await _inventoryApi->GetDailyQuest();
    if (!offers.Success()) co_return;
    struct Choice {
        std::optional<int32_t> index;
        std::string icon, title, note, loot;
    };
    std::vector<Choice> choices{{{}, "gift", "A gift, right now", "", offers->loot_package_id()}};
    for (int i = 0; i < offers->quests_size(); ++i)
        for (const auto& quest : _inventoryApi->QuestList->quests())
            if (quest.id() == offers->quests(i).id())
                choices.push_back(
                    {i, i ? "crown" : "quest", _texts->Text(quest.title()),
                     _texts->Text(quest.objectives_size() ? quest.objectives(0).description() : ""),
                     quest.rewards().loot_package_id()});
    std::optional<int32_t> picked;  // without one, the gift
    const auto pick = [&, this](const Choice& choice) {
        picked = choice.index;
        size_t i = 0;
        for (auto* item : _choices->Host().GetAllInChildren<DailyChoiceItem>())
            item->face->SetStyle(choices[i++].index == picked ? "item picked" : "item");
        _nextButton->SetInteractable(true);
    };
    _choices->Show<DailyChoiceItem>(choices.size(), [&](DailyChoiceItem& item, size_t i) {
        item.icon->SetIcon(choices[i].icon);
        item.title->SetText(choices[i].title);
        item.note->SetText(choices[i].note);
        item.note->Show(!choices[i].note.empty());
        ShowLoot(*item.rewards, choices[i].loot);
        item.face->Clicked.Add(*this, [&, i] { pick(choices[i]); });
    });
    Say(_texts->Text("One of these is yours today. Which one?"));
    _nextButton->SetTextKey("Choose");
    _nextButton->SetInteractable(false);
    co_await Turn(*_choice, _texts->Text("Today"));
    co_await Next(_nextButton->Clicked);
    _nextButton->SetInteractable(false);
    const auto accept = [this, picked] { return _inventoryApi->AcceptDailyQuest(picked); };
    co_await _deals->Make(accept);
}

}  // namespace Orvex
