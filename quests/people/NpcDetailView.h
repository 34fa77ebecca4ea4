#pragma once

#include "app/screens/Screen.h"
#include "app/widgets/RarityVisuals.h"
#include "avatar/CustomUiAvatar.h"

namespace Orvex::PlatformAPI {
class LocalizationManager;
}

namespace Orvex {

class NPCSpawner;
class ProfileTextureGenerator;

// Somebody whom the player has met, by their id.
inline constexpr ScreenId<std::string> kNpcDetail{"NpcDetail"};

// A line about them.
class NpcListViewItem : public Component {
public:
    void Show(const std::string& npcId, ProfileTextureGenerator& portraits);
    // That the player knows nobody as rare.
    void ShowNobody(Rarity::Rarity rarity);
    Slot<Button> selectButton{this, "selectButton"};
    Slot<UI::RarityText> group{this, "group"};  // stands above those who are as rare

private:
    Slot<Label> _name{this, "name"}, _title{this, "title"}, _lastSeen{this, "lastSeen"},
        _level{this, "level"}, _nobody{this, "nobody"};
    Slot<Picture> _portrait{this, "portrait"};
    Slot<UI::RarityColor> _rarity{this, "rarity"};
    Inject<NPCSpawner> _people;
    Inject<PlatformAPI::LocalizationManager> _texts;
    std::string _shown;
};

// What friends of a level get.
class NpcDetailFriendLevelCell : public Component {
public:
    void Show(int level, const char* gives, bool isUnlocked);

private:
    Slot<Label> _name{this, "name"}, _gives{this, "gives"}, _state{this, "state"};
    Inject<PlatformAPI::LocalizationManager> _texts;
};

// All about them: what they and the player have had to do with each other, and what comes next.
class NpcDetailView : public ScreenFor<std::string> {
public:
    void OnCreate() override;
    void OnOpen(const std::string& npcId) override;

private:
    Slot<CustomUiAvatar> _avatar{this, "avatar"};
    Slot<Label> _name{this, "name"}, _title{this, "title"}, _about{this, "about"}, _points{this, "points"},
        _questsDone{this, "questsDone"}, _tradesAccepted{this, "tradesAccepted"},
        _tradesDeclined{this, "tradesDeclined"};
    Slot<ProgressBar> _progress{this, "progress"};
    Slot<Column> _levels{this, "levels"};
    Slot<Button> _backButton{this, "backButton"};
    Inject<NPCSpawner> _people;
    Inject<PlatformAPI::LocalizationManager> _texts;
};

}  // namespace Orvex
