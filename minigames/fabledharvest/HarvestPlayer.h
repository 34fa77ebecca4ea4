/*
 * Declares the view of one player in the room, with a face, a banner, an avatar, a totem and marks
 * for friends and readiness. _id is emptied whenever the view is disabled, so PlayerId names
 * nobody from then on until an id is set again.
 */
#pragma once

#include "app/widgets/FactionVisuals.h"
#include "avatar/CustomUiAvatar.h"
#include "avatar/banner/BannerContainer.h"
#include "engine/ui/Widgets.h"
#include "protocol/Forward.h"

namespace Orvex {

class GameMasterTemplateUpdate;

// Somebody in the room of a Fabled Harvest: waits, gets ready, cheers.
class HarvestPlayer : public Component {
public:
    void Show(const Core::ClientPlayerProto& player, bool isTotem = false);
    void SetFriend(bool isFriend) { _heart->Show(isFriend); }
    void SetOwn();
    void SetReady(bool isReady);
    void OnTapped(std::function<void()> then);
    void Cheer();
    void SetNote(const std::string& note);
    // Refers to the member itself, which OnDisable clears; copy it if it has to outlast the view.
    const std::string& PlayerId() const { return _id; }

    void OnDisable() override { _id.clear(); }  // the avatar goes, too

private:
    Slot<Panel> _face{this, "face"};
    Slot<TouchArea> _touch{this, "touch"};
    Slot<BannerContainer> _banner{this, "banner"};
    Slot<UI::FactionImage> _faction{this, "faction"};
    Slot<CustomUiAvatar> _avatar{this, "avatar"};
    Slot<Picture> _totem{this, "totem"}, _heart{this, "heart"}, _ready{this, "ready"};
    Slot<Label> _name{this, "name"}, _note{this, "note"};
    Inject<GameMasterTemplateUpdate> _gameMaster;
    std::string _id;
};

}  // namespace Orvex
