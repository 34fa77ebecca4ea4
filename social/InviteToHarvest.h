/*
 * Holds what the invitation screen keeps between redraws: the room, its own list of friends and
 * the ids chosen from it. OnOpen sets the room before Load fills the list, and IsSent compares
 * against that room.
 */
#pragma once

#include <set>

#include "app/screens/Screen.h"
#include "app/widgets/ListFace.h"
#include "app/widgets/SortPicker.h"
#include "engine/ui/ListView.h"
#include "minigames/fabledharvest/HarvestScreens.h"
#include "social/Friends.h"

namespace Orvex::PlatformAPI {
class LocalizationManager;
}

namespace Orvex {

class PlayerApi;
class ProfileTextureGenerator;

// Friends are called into a room of a Fabled Harvest, one by one or all at once.
class InviteToHarvest : public ScreenFor<HarvestRoom> {
public:
    void OnCreate() override;
    void OnOpen(const HarvestRoom& room) override;

private:
    Task<> Load();
    Task<> Send();
    void ShowPeople();
    void Sort();
    bool IsSent(const std::string& id) const;
    void Choose(const std::string& id, bool isChosen);

    Slot<SortPicker> _sort{this, "sort"};
    Slot<ListView> _people{this, "people"};
    Slot<ListFace> _face{this, "face"};
    Slot<Button> _backButton{this, "backButton"}, _allButton{this, "allButton"},
        _sendButton{this, "sendButton"};
    Slot<Label> _sentNote{this, "sentNote"};
    Inject<Friends> _all;
    Inject<PlatformAPI::LocalizationManager> _texts;
    Inject<PlayerApi> _playerApi;
    Inject<SocialApi> _social;
    Ref<ProfileTextureGenerator> _portraits;
    HarvestRoom _room;
    // A filtered and sorted copy; the shared list in Friends stays as it is.
    std::vector<Friend> _friends;
    std::set<std::string> _chosen;
    // Place in the picker's labels: 0 by name, 1 online, 2 hearts, 3 faction.
    int _order = 0;
};

}  // namespace Orvex
