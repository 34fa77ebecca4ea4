#pragma once

#include "app/screens/Screen.h"
#include "app/widgets/ListFace.h"
#include "app/widgets/PageTurner.h"
#include "quests/QuestListItem.h"
#include "services/inventory/InventoryManager.h"
#include "world/hud/InboxList.h"
#include "world/hud/NotificationBadge.h"

namespace Orvex {

class GameMasterTemplateUpdate;
class NPCSpawner;
class ProfileTextureGenerator;
class QuestChainController;

// A quest in the journal.
class QuestRow : public Component {
public:
    Slot<QuestListItem> quest{this, "quest"};
    std::string uid, key;
};

// The journal, with everything that the player has taken on, the people they know, and their letters. It
// opens with a quest to look at: its uid, or its key such as "normal_bakers-dozen_rosalind"; with somebody's
// id; or with kLettersOfJournal.
class QuestNpcInboxController : public ScreenFor<std::string> {
public:
    void OnCreate() override;
    void OnOpen(const std::string& quest) override;
    void OnReturn() override {}
    void OnEnable() override;

private:
    struct Entry;
    void Refresh();
    void ShowQuests();
    void ShowRoom(size_t quests);
    void ShowPeople();
    void Fill(Column& list, std::vector<Entry> entries);
    bool KnowsPeople() const;
    Task<> ScrollTo(std::string quest);
    Task<> Expand();

    Slot<Button> _backButton{this, "backButton"};
    Slot<NotificationBadge> _letters{this, "letters"};
    Slot<Toggle> _questsToggle{this, "questsToggle"}, _peopleToggle{this, "peopleToggle"},
        _lettersToggle{this, "lettersToggle"};
    Slot<ToggleGroup> _tabs{this, "tabs"};
    Slot<PageTurner> _pages{this, "pages"};
    Slot<ScrollView> _scroll{this, "scroll"}, _peopleScroll{this, "peopleScroll"},
        _lettersScroll{this, "lettersScroll"};
    Slot<InboxList> _inbox{this, "inbox"};
    Slot<ListFace> _noPeople{this, "noPeople"};
    Slot<Column> _people{this, "people"};
    Slot<Column> _special{this, "special"}, _normal{this, "normal"};
    Slot<Label> _noSpecial{this, "noSpecial"}, _noNormal{this, "noNormal"}, _room{this, "room"};
    Slot<Button> _roomButton{this, "roomButton"};
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<InventoryApi> _inventoryApi;
    Inject<InventoryManager> _inventoryManager;
    Inject<NPCSpawner> _npcs;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<QuestChainController> _chain;
    Ref<ProfileTextureGenerator> _portraits;
    Task<> _scrolling;
};

}  // namespace Orvex
