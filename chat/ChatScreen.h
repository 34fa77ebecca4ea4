/*
 * Declares the chat screen with its two kinds of rows, one for a room and one for a message. The
 * rows only draw what they are given; ChatScreen owns the state, attaches the taps and runs the
 * flows that load and follow.
 */
#pragma once

#include "app/screens/Screen.h"
#include "app/widgets/FactionVisuals.h"
#include "app/widgets/ListFace.h"
#include "app/widgets/UrlImageLoader.h"
#include "chat/ChatApi.h"
#include "engine/core/Flow.h"

namespace Orvex {

class ChatGuidelines;
class HearthlightController;
class OrvexTelemetry;

namespace PlatformAPI {
class LocalizationManager;
}

// A room of the chat.
class RoomRow : public Component {
public:
    void Show(const ChatRoom& room);

    // Public so that ChatScreen can attach the tap that enters the room.
    Slot<Button> face{this, "face"};

private:
    Slot<UI::FactionImage> _faction{this, "faction"};
    Slot<UI::UrlImageLoader> _photo{this, "photo"};
    Slot<Picture> _everybody{this, "everybody"}, _bookmark{this, "bookmark"};
    Slot<Label> _name{this, "name"}, _address{this, "address"}, _news{this, "news"};
    Inject<PlatformAPI::LocalizationManager> _texts;
};

// What somebody said, or the day on which the next ones spoke.
class MessageRow : public Component {
public:
    // Who goes on speaking isn't named again.
    void Show(const RoomLog::Row& row, bool isMine, bool goesOn);

    // The part for other people's lines, public because a tap on it opens the menu. The index
    // below is rewritten whenever the view is filled; the tap and OnScroll read it.
    Slot<TouchArea> other{this, "other"};
    size_t index = 0;  // in the list

private:
    Slot<Node> _mine{this, "mine"}, _sender{this, "sender"};
    Slot<Label> _day{this, "day"}, _name{this, "name"}, _level{this, "level"}, _text{this, "text"},
        _time{this, "time"}, _myText{this, "myText"}, _myTime{this, "myTime"};
    Slot<UI::FactionImage> _faction{this, "faction"};
};

// The rooms near the player; one of them fills the screen.
class ChatScreen : public Screen {
public:
    void OnCreate() override;
    void OnOpen() override;
    void OnReturn() override {}
    void OnBackKey() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    Task<> Begin();
    Task<> LoadRooms();
    void ShowRooms();
    void Fill(Column& list, const std::vector<std::shared_ptr<ChatRoom>>& rooms);
    // Null leads back to the list.
    void Enter(std::shared_ptr<ChatRoom> room);
    void Tint(Faction::FactionColor faction);
    Task<> ToggleBookmark();
    Task<> Follow();
    void ShowMessages();
    void Fill(MessageRow& view, size_t index);
    Task<> OpenMenu(size_t index);
    float Above() const;
    float Below() const;
    void OnScroll();
    Task<> Send();

    Slot<Button> _backButton{this, "backButton"}, _sendButton{this, "sendButton"},
        _bookmarkButton{this, "bookmarkButton"}, _blockedButton{this, "blockedButton"},
        _hearthlightButton{this, "hearthlightButton"};
    Slot<Label> _title{this, "title"}, _place{this, "place"}, _standing{this, "standing"},
        _day{this, "shownDay"}, _warning{this, "warning"};
    Slot<ListFace> _face{this, "face"};
    Slot<Panel> _header{this, "header"};
    Slot<Node> _list{this, "list"}, _room{this, "room"}, _footer{this, "footer"},
        _elsewhere{this, "elsewhere"};
    Slot<Column> _nearRooms{this, "nearRooms"}, _otherRooms{this, "otherRooms"};
    Slot<ListView> _messages{this, "messages"};
    Slot<TextField> _input{this, "input"};

    Inject<ChatApi> _chat;
    Inject<ChatGuidelines> _guidelines;
    Inject<HearthlightController> _hearthlight;
    // May be missing, so test it before use.
    Inject<OrvexTelemetry> _telemetry{Need::Optional};
    Inject<PlayerApi> _playerApi;
    Inject<PlatformAPI::LocalizationManager> _texts;
    // The room that fills the screen, or null while the list is shown. Change it through Enter,
    // which stops the flows first.
    std::shared_ptr<ChatRoom> _open;
    // The rows as last drawn. They point to their lines instead of holding them, so they are
    // fetched again when the log changes.
    std::vector<RoomLog::Row> _rows;
    // Line ids: the first and last row at the last drawing, and the first line in sight at the
    // last scroll.
    int64_t _firstShown = 0, _lastShown = 0, _reading = 0;
    DateTime _dayShown;
    // _loading runs Begin or LoadRooms, _following runs Follow. They are kept so that Enter can
    // stop them.
    Flow _loading, _following;
};

}  // namespace Orvex
