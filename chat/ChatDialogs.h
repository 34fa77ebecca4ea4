/*
 * Declares the menu for one chat line and the screen of blocked people with its rows. The menu
 * gets what it needs through Run and keeps no chat data in its fields, while the screen holds the
 * fetched list and hands each person to a row.
 */
#pragma once

#include "app/screens/Dialog.h"
#include "app/screens/Screen.h"
#include "app/widgets/FactionVisuals.h"
#include "app/widgets/ListFace.h"
#include "chat/ChatApi.h"

namespace Engine {
class Device;
}

namespace Orvex {

class GameMasterTemplateUpdate;

namespace PlatformAPI {
class LocalizationManager;
}

inline constexpr ScreenId<> kBlockedPeople{"BlockedPeople"};

// What can be done about something that somebody said: it is reported, or nothing more is heard from them.
class MessageMenu : public Dialog {
public:
    // Both are taken by value, so the menu keeps its line and its room while it waits, whatever
    // the log does meanwhile.
    Task<> Run(std::shared_ptr<ChatRoom> room, ChatLine line);

private:
    Task<> Report(std::shared_ptr<ChatRoom> room, int64_t lineId);
    // Both arguments are text keys, not finished texts.
    Task<> Tell(const char* title, const char* text);

    Slot<Label> _name{this, "name"}, _warning{this, "warning"}, _title{this, "title"}, _text{this, "text"};
    // The pages of the dialog: Run starts with _reasons and _result off, Report swaps _menu for
    // _reasons, and Tell leaves just _result.
    Slot<Node> _menu{this, "menu"}, _reasons{this, "reasons"}, _result{this, "result"};
    Slot<Button> _profileButton{this, "profileButton"}, _reportButton{this, "reportButton"},
        _blockButton{this, "blockButton"}, _guidelinesButton{this, "guidelinesButton"},
        _closeButton{this, "closeButton"};
    Slot<Button> _threatButton{this, "threatButton"}, _hateButton{this, "hateButton"},
        _bullyingButton{this, "bullyingButton"}, _sexualButton{this, "sexualButton"},
        _privacyButton{this, "privacyButton"}, _selfHarmButton{this, "selfHarmButton"},
        _spamButton{this, "spamButton"}, _otherButton{this, "otherButton"};
    Inject<ChatApi> _chat;
    Inject<Device> _device;
    Inject<GameMasterTemplateUpdate> _gameMaster;
};

class BlockedRow : public Component {
public:
    void Show(const BlockedPerson& person);

    // Public because BlockedPeople attaches the tap; the row itself doesn't know whom it shows
    // once Show is done.
    Slot<Button> unblockButton{this, "unblockButton"};

private:
    Slot<UI::FactionImage> _faction{this, "faction"};
    Slot<Label> _name{this, "name"}, _level{this, "level"}, _since{this, "since"};
    Inject<PlatformAPI::LocalizationManager> _texts;
};

// Whom the player doesn't want to hear.
class BlockedPeople : public Screen {
public:
    void OnCreate() override;
    void OnOpen() override { Load(); }

private:
    Task<> Load();
    Task<> Unblock(std::string id);
    void ShowPeople();

    Slot<Button> _backButton{this, "backButton"};
    Slot<ListFace> _face{this, "face"};
    Slot<Column> _people{this, "people"};
    Inject<ChatApi> _chat;
    // What the last successful load brought, less those unblocked since.
    std::vector<BlockedPerson> _blocked;
    // Kept so that its Running() can hold back a second unblock.
    Task<> _unblocking;
};

}  // namespace Orvex
