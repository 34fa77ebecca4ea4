/*
 * Keeps the column of bubbles beside the map, with promotions above quests, and tells news in
 * flyouts next to them. Each inventory update runs Refresh, which lets QuestBubbles compare the
 * quests, queues the news and calls ShowBubbles to build the column anew from both lists. TellNews
 * is the one coroutine that empties _news; _telling is checked before it is started. Taps arrive
 * with a uid and lead to a promotion's callback, a quest's screen or the journal. Where the
 * feature is off, QuestToasts takes the place of all this.
 */
#include "quests/sidebar/SidebarController.h"

#include "app/localization/LocalizationManager.h"
#include "app/screens/ScreenEntry.h"
#include "app/screens/ScreenHistoryManager.h"
#include "app/screens/TapLimiter.h"
#include "avatar/ProfileTextureGenerator.h"
#include "engine/core/FrameLoop.h"
#include "engine/device/StoredSettings.h"
#include "guide/QuestChainController.h"
#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/quests/Npc.pb.h"
#include "protocol/quests/QuestRpc.pb.h"
#include "quests/QuestSignals.h"
#include "quests/people/NPCSpawner.h"
#include "quests/sidebar/QuestToasts.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/Epoch.h"
#include "runtime/media/SoundManager.h"
#include "runtime/messages/Entries.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/InventorySignals.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "settlement/workshop/WorkshopSignals.h"
#include "world/hud/HudSignals.h"

namespace Orvex {

using Inventory::QuestStatusProto;
using State = QuestSidebarBubbleState;
using Utils::Epoch;

// Shared by both kinds, with promotions served first: two of them leave three places for quests.
static constexpr size_t kSlots = 5;
static constexpr int kBehindScreens = -9, kOverScreens = 9;

// The looks of promotions, by the beginning of their ids; the first ones stand above.
struct PromotionLook {
    const char *id, *icon;
    bool isMuted = false;  // it can't be used now
};
static constexpr PromotionLook kPromotions[] = {
    {"fabledharvestrewards", "gift"}, {"fabledharvestrejoin", "eventTicket"},
    {"fabledharvestinvite", "mail"},  {"levelup", "star"},
    {"dailydice", "dice5"},           {"dailydicedisabled", "dice5", true},
    {"dailyrecap", "calendar"},
};
static size_t PlaceOf(const PromotionData& promotion) {
    // What follows the first underscore is no part of the kind: "levelup_12" is looked up as
    // "levelup". Without an underscore the whole id is used.
    const std::string_view id = std::string_view(promotion.id).substr(0, promotion.id.find('_'));
    const auto* found = std::ranges::find_if(kPromotions, [&](const auto& row) { return row.id == id; });
    // An unknown id yields the table's size, 7, and so sorts behind all the known ones.
    return size_t(found - kPromotions);
}
static PromotionLook LookOf(const PromotionData& promotion) {
    const size_t place = PlaceOf(promotion);
    return place < std::size(kPromotions) ? kPromotions[place] : PromotionLook{"", "spark"};
}

// The number at the end of a title: "Resource Gardens IV".
static std::string ChapterOf(std::string_view title) {
    title = Trimmed(title);
    const std::string last = ToUpper(title.substr(title.find_last_of(' ') + 1));
    // "IV" passes, while "I" and words with other letters give an empty string. In a title without
    // spaces the whole title is tested.
    return last != "I" && last.find_first_not_of("XIV") == std::string::npos ? last : "";
}

void SidebarFlyout::Tell(const QuestNews& news) {
    SetIcon(news.icon);
    SetTextKey(news.text);
    _stamp->Show(news.text.empty());
    _stamp->Host().SetLocalScale(glm::vec3(2));
    Scale(_stamp->Host(), glm::vec3(1), 0.2f).SetEase(Ease::InCubic).SetUnscaled();
    Show();
    SetAlpha(1);
    // The fade of the previous news has to end first, or it would hide this one before its two
    // seconds are over.
    _life.Kill();
    _life = Fade(*this, 0, 0.25f);
    _life.SetDelay(2).SetUnscaled().OnComplete([this] { Hide(); });
}
void SidebarFlyout::Dismiss() {
    _life.Kill();
    Hide();
}

// --- A bubble

void SidebarBubble::SetLabel(const std::string& text) {
    _label->SetText(text);
    _label->Show(!text.empty());
}

void SidebarBubble::ShowQuest(const QuestBubble& quest, const std::string& chapter, const std::string& icon,
                              const Npc::NpcProto* giver, ProfileTextureGenerator& portraits) {
    // An icon of the quest's own comes before the giver's face, and the face before the general
    // icons chosen below.
    const bool hasIcon = FindSprite(icon);
    const bool hasFace = giver && !hasIcon;
    const bool isDone = quest.state == State::Completed;
    _mark->Show(isDone || quest.state == State::New);
    _mark->SetStyle(isDone ? "label badge good" : "label badge");
    _mark->SetIcon(isDone ? "check" : "");
    _mark->SetText(isDone ? "" : "!");
    _portrait->Show(hasFace);
    _rarity->Show(hasFace);
    _heart->Show(quest.isFriendship);
    button->SetIcon(hasIcon              ? icon
                    : hasFace            ? ""
                    : isDone             ? "gift"
                    : quest.isFriendship ? "heart"
                                         : "scroll");
    // The portrait is made anew just when the giver changes, as this runs at each rebuild of the
    // column. Without a face the exchange isn't reached, and _giver keeps its value.
    if (hasFace && std::exchange(_giver, quest.npcId) != quest.npcId) {
        _rarity->SetRarity(giver->rarity());
        portraits.SetProfileImage(*_portrait, giver->avatar(), Faction::FactionColor(0));
    }
    // The time left is counted in the Normal state alone; zero switches the countdown off.
    end = quest.state == State::Normal ? quest.end : 0;
    SetLabel(chapter);
    // Comes after the label, because with an end set the time replaces the chapter.
    CountDown();
}

void SidebarBubble::ShowPromotion(const PromotionData& promotion) {
    const PromotionLook look = LookOf(promotion);
    const size_t text = promotion.id.find('_');
    _isPromotion = true;
    _mark->Hide();
    _heart->Hide();
    _portrait->Hide();
    _rarity->Hide();
    button->SetStyle(look.isMuted ? "button bubble muted" : "button bubble");
    button->SetIcon(look.icon);
    end = promotion.expiration;
    // At least one unit is shown, even if the promotion names no accuracy.
    accuracy = std::max(promotion.expirationAccuracy, 1);
    // The rest of the id is the label, "3" for "dailydice_3", until a countdown overwrites it.
    SetLabel(text == std::string::npos ? "" : promotion.id.substr(text + 1));
    CountDown();
}

void SidebarBubble::SetSelected(bool isAnySelected, bool isThis) {
    constexpr float kSelected = 1.5f, kOthers = 0.5f;
    // Scaled on a change alone; otherwise each rebuild of the column would start the movement
    // again.
    if (std::exchange(_isSelected, isThis) != isThis)
        Scale(button->Host(), glm::vec3(isThis ? kSelected : 1), 0.15f).SetEase(Ease::OutBack).SetUnscaled();
    // While a quest is selected the promotions disappear, and the other quests stay at half
    // strength.
    _group->SetShown(!isAnySelected || !_isPromotion);
    if (isAnySelected && !isThis && !_isPromotion) _group->SetAlpha(kOthers);
}

void SidebarBubble::CountDown() {
    // Without an end the label is left alone, so a chapter stays readable.
    if (!end) return;
    using std::chrono::hours;
    const auto letters = Scope().Get<PlatformAPI::LocalizationManager>().UnitLetters();
    const std::chrono::seconds left = Epoch::TimeUntil(end);
    if (left.count() <= 0) return SetLabel("");
    // Around a day nobody counts its hours.
    if (_isPromotion && left > hours(12) && left < hours(48))
        return SetLabel((left < hours(36) ? "1" : "2") + std::string(letters.Days));
    // Quests always come here as long as time is left, promotions up to 12 hours and from 48 on.
    // In between, a promotion with 30 hours left reads as 1 day and one with 40 as 2.
    SetLabel(Utils::ToShortDHMS(left, accuracy, "{0} ", letters));
}

void SidebarBubble::Fidget() {
    // Promotions and quests with a mark move; a quest that is simply under way stays still.
    if (_isPromotion || _mark->Host().Active()) PunchScale(button->Host(), glm::vec3(0.1f), 0.4f);
}

// --- The column

void SidebarController::OnJoin() { Host().GetOrAdd<Canvas>().SetOrder(kBehindScreens); }

void SidebarController::OnCreate() {
    _journalFlyout->Hide();
    // Returns before anything is subscribed or started, so the notes and the column don't both
    // tell the same change.
    if (!_gameMaster->IsFeatureEnabled(FeatureFlags::QUEST_SIDEBAR)) {
        _root->Hide();
        Host().Create<QuestToasts>();
        return;
    }
    // Has to exist before the first Refresh, since ShowBubbles passes it on for each quest.
    _portraits = Host().Create<ProfileTextureGenerator>();
    _notifications->CountOnlyLetters();
    _journalButton->Clicked.Add(*this, [this] { Tap(""); });
    _journalFlyout->Clicked.Add(*this, [this] { Tap(_toldAtJournal); });
    On<NewNPCMet>([this](const NewNPCMet& met) { QueueFlyout(met.NpcId, "New Varsan Met!"); });
    On<ToggleSidebarVisuals>([this](const ToggleSidebarVisuals& signal) {
        _isShown = signal.On;
        ShowBubbles();
    });
    On<InventoryApiUpdatedSignal>(&SidebarController::Refresh);
    // Fills the column once by hand, as the signal above comes only with the next update.
    Refresh();
    Live();
}

void SidebarController::SetGlobalNotificationsOnly(bool globalOnly) {
    // Read before the selection may be cleared, so that the comparison below can notice a change.
    const bool wasQuickView = IsQuickView();
    // A selection lasts no longer than the quest's own screen.
    if (_history->CurrentScreenId() != kQuestStatus) _selected.clear();
    if (std::exchange(_isCovered, globalOnly) != globalOnly || wasQuickView != IsQuickView()) ShowBubbles();
}

void SidebarController::Refresh() {
    std::vector<QuestBubbles::Quest> quests;
    for (const QuestStatusProto& status : _inventory->Held().All<QuestStatusProto>())
        if (const auto* quest = FindById(_inventoryApi->QuestList->quests(), status.id()))
            quests.push_back({*quest, status});
    // A copy, because Follow replaces the list that Shown refers to.
    const std::vector<QuestBubble> before = _quests.Shown();
    const int resetHour = int(_gameMaster->PlayerProperties().daily_stats_starting_hour());
    for (QuestNews& news : _quests.Follow(quests, *_settings, Epoch::CurrentLong(), resetHour))
        _news.push_back(std::move(news));
    // Of what the player no longer has, only that it is done.
    std::erase_if(_news, [&](const QuestNews& news) {
        // Being in the earlier list marks the uid as a quest's. News of letters, people and
        // promotions isn't found there and therefore stays.
        return !news.isGlobal && std::ranges::count(before, news.uid, &QuestBubble::uid) &&
               !_inventory->Held().Find<QuestStatusProto>(news.uid);
    });
    TellOfLetters();
    ShowBubbles();
    // A running TellNews finds the new entries by itself.
    if (!_news.empty() && !_telling.Running()) _telling = TellNews();
}

void SidebarController::TellOfLetters() {
    // The count is remembered at each call: more letters than before are news, fewer take the
    // flyout back, and an equal count does nothing.
    const int now = _notifications->GetNotifications(), before = std::exchange(_letters, now);
    if (now > before) _news.push_back({kLettersOfJournal, "New Inbox Message"});
    if (now < before) DismissFlyout(kLettersOfJournal);
}

SidebarBubble* SidebarController::Find(std::string_view uid) const {
    // Bubbles about to go are passed over. Dismiss also empties their uid, so a quest that returns
    // while its old bubble shrinks gets a new one.
    for (Node* child : _bubbles->Host().Children())
        if (auto* bubble = child->Get<SidebarBubble>(); bubble && !child->Destroying() && bubble->uid == uid)
            return bubble;
    return nullptr;
}

SidebarBubble& SidebarController::BubbleFor(const std::string& uid) {
    // An existing bubble is used again, which keeps its flyout and its movements going through a
    // rebuild.
    if (SidebarBubble* known = Find(uid)) return *known;
    auto& bubble = _bubbles->Host().Create<SidebarBubble>();
    bubble.uid = uid;
    // The flyout is a button too, and a tap on it counts as one on the bubble.
    for (Button* button : {bubble.button.Get(), static_cast<Button*>(bubble.flyout.Get())})
        button->Clicked.Add(*this, [this, &bubble] { Tap(bubble.uid); });
    bubble.button->Host().SetLocalScale(glm::vec3(0.8f));
    Scale(bubble.button->Host(), glm::vec3(1), 0.35f).SetEase(Ease::OutBack).SetUnscaled();
    return bubble;
}

static float HeightOf(const Node& node) { return node.AsRect()->WorldArea().Center().y; }

void SidebarController::ShowBubbles() {
    std::map<const Node*, float> stood;
    // Noted before anything is moved, as Slide needs to know where each bubble stood on the
    // screen.
    for (const Node* child : _bubbles->Host().Children()) stood[child] = HeightOf(*child);
    std::set<const Node*> shown;
    const bool isGlobalOnly = IsGlobalOnly();
    const auto put = [&](SidebarBubble& bubble) {
        bubble.SetSelected(IsQuickView(), bubble.uid == _selected);
        // The order of the calls becomes the order in the column, hence promotions are put before
        // quests.
        bubble.Host().MoveToFront();
        shown.insert(&bubble.Host());
    };
    for (const PromotionData& promotion : _promotions) {
        // Away from the map promotions have no place at all.
        if (isGlobalOnly || shown.size() == kSlots) break;
        SidebarBubble& bubble = BubbleFor(promotion.id);
        bubble.ShowPromotion(promotion);
        put(bubble);
    }
    for (const QuestBubble& quest : _quests.Shown()) {
        if (shown.size() == kSlots) break;
        // Away from the map the one quest that TellNews is just telling about may appear.
        if (isGlobalOnly && quest.uid != _toldGlobally) continue;
        const auto* known = FindById(_inventoryApi->QuestList->quests(), quest.questId);
        // A quest without a definition is skipped and takes up no place.
        if (!known) continue;
        const auto* giver = _people->Find(quest.npcId);
        SidebarBubble& bubble = BubbleFor(quest.uid);
        // Its number is the same in all languages.
        const std::string title =
            known->title().empty() ? _texts->Text(known->title_loc_key()) : known->title();
        bubble.ShowQuest(quest, ChapterOf(title), known->small_quest_bubble_icon(), giver, *_portraits);
        put(bubble);
    }
    // Walks a copy, so that changes to the children can't disturb the loop.
    for (Node* child : std::vector(_bubbles->Host().Children()))
        if (!shown.contains(child)) Dismiss(*child);
    for (Node* child : _bubbles->Host().Children()) {
        // A bubble that wasn't there before comes from the height of the journal button.
        const auto from = stood.find(child);
        Slide(*child, from == stood.end() ? HeightOf(_journalButton->Host()) : from->second);
    }
    _journalButton->Show(!isGlobalOnly);
    // Away from the map the whole column is hidden except while global news is being told.
    _root->SetShown(_isShown && (!isGlobalOnly || !_toldGlobally.empty()));
    Host().Get<Canvas>()->SetOrder(_isCovered ? kOverScreens : kBehindScreens);
}

// To its place, from where it stood on the screen.
void SidebarController::Slide(Node& bubble, float from) {
    constexpr float kSeconds = 0.15f;
    // Turns a distance on the screen into local units: 60 at a scale of 2 makes 30. The lower
    // bound prevents a division by zero while the host is scaled to nothing.
    const float way = (from - HeightOf(bubble)) / std::max(Host().WorldScale().y, 1e-6f);
    auto& button = *bubble.Get<SidebarBubble>()->Host().Get<Element>();
    // Less than one unit isn't worth a movement, and bubbles that kept their place are left alone.
    if (std::abs(way) < 1) return;
    button.Transform().SetAnchoredPosition({0, way});
    MoveAnchored(button, {0, 0}, kSeconds).SetEase(Ease::OutExpo).SetUnscaled();
}

// It shrinks before the others close up.
void SidebarController::Dismiss(Node& node) {
    auto* bubble = node.Get<SidebarBubble>();
    // Emptying the uid marks the bubble as leaving: Find no longer returns it, and a second call
    // ends here instead of starting another tween.
    if (!bubble || std::exchange(bubble->uid, "").empty()) return;
    bubble->button->SetInteractable(false);
    Scale(bubble->button->Host(), glm::vec3(0), 0.15f)
        .SetEase(Ease::OutCubic)
        .SetUnscaled()
        .OnComplete([this, &node] {
            node.Destroy();
            // Once the bubble is gone the column is built again, which lets the others slide into
            // the gap.
            ShowBubbles();
        });
}

Node* SidebarController::GetQuestBubbleObj(std::string_view uid) {
    SidebarBubble* bubble = Find(uid);
    // The name may also be a quest's id: when no bubble has it as uid, it is translated through
    // the list of shown quests.
    if (const auto quest = std::ranges::find(_quests.Shown(), uid, &QuestBubble::questId);
        !bubble && quest != _quests.Shown().end())
        bubble = Find(quest->uid);
    return bubble ? &bubble->button->Host() : nullptr;
}

// --- Promotions

void SidebarController::AddPromotion(PromotionData promotion) {
    // Copied first, as the promotion itself is moved into the list before these are used.
    const std::string id = promotion.id, flyout = promotion.flyout;
    std::erase_if(_promotions, [&](const auto& other) { return other.id == promotion.id; });
    // The list stays sorted by place in the table; a newcomer goes behind those of the same place.
    _promotions.insert(std::ranges::upper_bound(_promotions, PlaceOf(promotion), {}, PlaceOf),
                       std::move(promotion));
    ShowBubbles();
    // Queued after the rebuild, so that the flyout finds its bubble; a promotion beyond the free
    // places is told at the journal instead.
    if (!flyout.empty()) QueueFlyout(id, flyout);
}
void SidebarController::RemovePromotion(std::string_view id) {
    if (std::erase_if(_promotions, [&](const auto& other) { return other.id == id; })) ShowBubbles();
}
void SidebarController::ShakeBubble(std::string_view uid) {
    SidebarBubble* bubble = Find(uid);
    if (!bubble) return;
    // Running tweens are completed first, or a second shake would start from a shifted position.
    CompleteTweensOf(&bubble->button->Host());
    PunchPosition(bubble->button->Host(), {10, 0, 0}, 0.5f);
}
void SidebarController::QueueFlyout(std::string_view uid, std::string text) {
    _news.push_back({std::string(uid), std::move(text)});
    if (!_telling.Running()) _telling = TellNews();
}

// --- Taps

void SidebarController::DismissFlyout(const std::string& uid) {
    // Removes what still waits in the queue too, so that news already answered by a tap doesn't
    // appear later.
    std::erase_if(_news, [&](const QuestNews& news) { return news.uid == uid; });
    if (SidebarBubble* bubble = Find(uid))
        bubble->flyout->Dismiss();
    else if (_toldAtJournal == uid)
        _journalFlyout->Dismiss();
}

void SidebarController::Tap(const std::string& uid) {
    if (!_taps->TakeTap()) return;
    DismissFlyout(uid);
    if (ScreenEntry::Of(_history->CurrentScreenId()).isBusy) return;  // such as a harvest that goes on
    const auto promotion = std::ranges::find(_promotions, uid, &PromotionData::id);
    if (promotion != _promotions.end()) {
        const auto callback = promotion->callback;  // it may take the promotion away
        // Recorded before the callback, which may lead elsewhere or change the promotions.
        _inventoryApi->AddPlayerCompletedTutorialStep("V3_PROMO_" + uid + "_OPENBUBBLE");
        if (callback) callback();
        return;
    }
    const auto quest = std::ranges::find(_quests.Shown(), uid, &QuestBubble::uid);
    // Passed as a copy, because OpenQuest calls Refresh, which rebuilds the list that the iterator
    // points into.
    if (quest != _quests.Shown().end() && Find(uid)) return OpenQuest(QuestBubble(*quest));
    // Whatever is neither a promotion nor a quest with a bubble ends up in the journal, after an
    // open quick view has been closed.
    if (IsQuickView()) Fire(GoBackScreenSignal{});
    Fire(kQuestInbox.With(uid));
}

void SidebarController::OpenQuest(const QuestBubble& quest) {
    using Display = QuestItemDisplayType;
    const auto* known = FindById(_inventoryApi->QuestList->quests(), quest.questId);
    const std::string step = "V3_QUEST_" + (known ? known->type() : "") + "_" + quest.questId;
    if (known && (known->type() == "MAIN" || known->type() == "CHALLENGE"))
        _inventoryApi->AddPlayerCompletedTutorialStep(step + "_OPENBUBBLE");

    const bool canStart = _chain->CanStartQuestTutorialStep(quest.questId);
    // The quick view is the default and also what remains when another quest is tapped while one
    // is open; the start and completion screens below mostly need it to be closed.
    Display display = Display::QuestQuickView;
    if (quest.state == State::Completed) {
        if (!IsQuickView()) display = Display::QuestComplete;
    } else if (canStart && (quest.state == State::New ||
                            !_inventoryManager->IsTutorialStepCompleted(step + "_TAPSTART"))) {
        display = Display::MainQuestStart;
    } else if (quest.state == State::New) {
        if (!IsQuickView()) display = Display::QuestStart;
        // Seen once, the quest is no longer New; the Refresh at the end reads this and takes its
        // mark away.
        QuestBubbles::Save(quest.uid, State::Normal, *_settings, Epoch::CurrentLong());
    }
    // The other displays select nothing, so no bubble is enlarged for them.
    _selected = display == Display::QuestQuickView ? quest.uid : "";
    Fire(kQuestStatus.With({quest.uid, display}));
    Refresh();
}

// --- News

// One after the other; away from the map only what concerns everybody, over whatever is there.
Task<> SidebarController::TellNews() {
    constexpr double kBetween = 0.5, kShown = 2.25;
    while (!_news.empty()) {
        const auto next = [this] {
            return std::ranges::find_if(
                _news, [this](const auto& news) { return news.isGlobal || !IsGlobalOnly(); });
        };
        // The entry is searched again after the wait, since news may be added or dismissed
        // meanwhile. If the queue runs empty here, the loop waits for the next entry.
        co_await Until([this, next] { return !IsQuickView() && next() != _news.end(); });
        const QuestNews news = *next();
        _news.erase(next());
        if (IsGlobalOnly()) {
            // The steps that led there don't come after it.
            std::erase_if(_news, [&](const QuestNews& earlier) { return earlier.uid == news.uid; });
            // Set before the rebuild: ShowBubbles then lets this quest's bubble through, so that
            // Find can return it.
            _toldGlobally = news.uid;
            ShowBubbles();
        }
        SidebarBubble* bubble = Find(news.uid);
        // News without a bubble appears at the journal button. The uid is kept for a tap on that
        // flyout and for DismissFlyout.
        if (!bubble) _toldAtJournal = news.uid;
        if (news.icon.empty()) _sound->PlaySfx("wm_inventory_notification");  // not for each step
        (bubble ? *bubble->flyout : *_journalFlyout).Tell(news);
        // On the map half a second is enough, and flyouts of different bubbles may overlap.
        // Elsewhere the wait matches a flyout's whole life, 2 seconds and 0.25 of fading, before
        // the column hides again.
        co_await RealSeconds(_toldGlobally.empty() ? kBetween : kShown);
        if (!std::exchange(_toldGlobally, "").empty()) ShowBubbles();
    }
}

// Every second another bubble asks to be looked at, from the lowest up; after a round they rest.
Task<> SidebarController::Live() {
    constexpr size_t kRound = 10;
    for (size_t second = 0;; ++second) {
        co_await Seconds(1);
        // A copy of the children, so the indices below hold for the whole pass.
        const std::vector<Node*> bubbles(_bubbles->Host().Children());
        for (size_t i = 0; i < bubbles.size(); ++i) {
            auto* bubble = bubbles[i]->Get<SidebarBubble>();
            if (!bubble || bubbles[i]->Destroying()) continue;
            if (bubble->end) bubble->CountDown();
            // With three bubbles, second 0 picks the last child, second 2 the first, and seconds 3
            // to 9 none. While screens cover the map nothing moves, though the countdowns go on.
            if (!_isCovered && bubbles.size() - 1 - i == second % kRound) bubble->Fidget();
        }
    }
}

}  // namespace Orvex
