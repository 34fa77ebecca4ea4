#pragma once

#include <deque>

#include "app/widgets/RarityVisuals.h"
#include "engine/core/Task.h"
#include "engine/ui/Widgets.h"
#include "quests/sidebar/QuestBubbles.h"
#include "world/hud/IQuestSidebar.h"
#include "world/hud/NotificationBadge.h"

namespace Orvex::Npc {
class NpcProto;
}
namespace Orvex::PlatformAPI {
class LocalizationManager;
}

namespace Orvex {

class GameMasterTemplateUpdate;
class InventoryApi;
class InventoryManager;
class NPCSpawner;
class PlayerInventoryUpdate;
class ProfileTextureGenerator;
class QuestChainController;
class ScreenHistoryManager;
class SoundManager;
class TapLimiter;

// What is told beside a button, for a while.
class SidebarFlyout : public Button {
public:
    void Tell(const QuestNews& news);
    void Dismiss();

private:
    Slot<Picture> _stamp{this, "stamp"};  // on what is done
    Tween _life;
};

// A quest or a promotion beside the map.
class SidebarBubble : public Component {
public:
    Slot<Button> button{this, "button"};
    Slot<SidebarFlyout> flyout{this, "flyout"};
    std::string uid;
    int64_t end = 0;  // to which it counts down
    int accuracy = 1;

    // `chapter`: its number in a row of quests, if any. `icon`: its own, if it has one. `giver`: null for the
    // guide.
    void ShowQuest(const QuestBubble& quest, const std::string& chapter, const std::string& icon,
                   const Npc::NpcProto* giver, ProfileTextureGenerator& portraits);
    void ShowPromotion(const PromotionData& promotion);
    // Beside the sheet of one of them: that one is larger, the other quests pale, promotions away.
    void SetSelected(bool isAnySelected, bool isThis);
    void CountDown();
    // Asks to be looked at: promotions always, quests when there is something new about them.
    void Fidget();

    void OnCreate() override { flyout->Hide(); }

private:
    void SetLabel(const std::string& text);

    Slot<CanvasGroup> _group{this, "group"};
    Slot<Label> _mark{this, "mark"}, _label{this, "label"};
    Slot<Picture> _portrait{this, "portrait"}, _heart{this, "heart"};  // the latter on a friendship's quests
    Slot<UI::RarityColor> _rarity{this, "rarity"};                     // of who gave it
    std::string _giver;
    bool _isPromotion = false, _isSelected = false;
};

// The column of bubbles at the side of the map, above the way into the journal.
class SidebarController : public Component, public IQuestSidebar {
public:
    void SetGlobalNotificationsOnly(bool globalOnly) override;
    Node* GetQuestBubbleObj(std::string_view uid) override;
    void AddPromotion(PromotionData promotion) override;
    void RemovePromotion(std::string_view id) override;
    void ShakeBubble(std::string_view uid) override;
    void QueueFlyout(std::string_view uid, std::string text) override;

    void OnJoin() override;
    void OnCreate() override;

private:
    void Refresh();
    void TellOfLetters();
    void ShowBubbles();
    void Slide(Node& bubble, float from);
    void Dismiss(Node& bubble);
    SidebarBubble* Find(std::string_view uid) const;
    SidebarBubble& BubbleFor(const std::string& uid);
    void Tap(const std::string& uid);
    void DismissFlyout(const std::string& uid);
    void OpenQuest(const QuestBubble& quest);
    bool IsQuickView() const { return !_selected.empty(); }
    bool IsGlobalOnly() const { return _isCovered && !IsQuickView(); }
    Task<> TellNews();
    Task<> Live();

    Slot<CanvasGroup> _root{this, "root"};
    Slot<Column> _bubbles{this, "bubbles"};
    Slot<Button> _journalButton{this, "journalButton"};
    Slot<SidebarFlyout> _journalFlyout{this, "journalFlyout"};
    Slot<NotificationBadge> _notifications{this, "notifications"};
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<InventoryApi> _inventoryApi;
    Inject<InventoryManager> _inventoryManager;
    Inject<NPCSpawner> _people;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<QuestChainController> _chain;
    Inject<ScreenHistoryManager> _history;
    Inject<SoundManager> _sound;
    Inject<Engine::StoredSettings> _settings;
    Inject<TapLimiter> _taps;
    Inject<PlatformAPI::LocalizationManager> _texts;
    Ref<ProfileTextureGenerator> _portraits;
    QuestBubbles _quests;
    std::vector<PromotionData> _promotions;  // in their order
    std::deque<QuestNews> _news;
    std::string _selected;       // whose sheet is open, with the others beside it
    std::string _toldGlobally;   // over whatever covers the map
    std::string _toldAtJournal;  // what has no bubble
    int _letters = 0;            // that are new
    bool _isCovered = false, _isShown = true;
    Task<> _telling;
};

}  // namespace Orvex
