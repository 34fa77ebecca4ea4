/*
 * Shows the list of chat rooms or one open room on the same screen; _open decides which, and is
 * null for the list. Begin checks the guidelines and then loads the rooms, and Enter switches
 * between the two views, stopping the flows of the one it leaves. In a room, Follow asks for news
 * in a loop and ShowMessages takes the log's rows into _rows. The ids remembered from the last
 * drawing let the list grow at both ends without losing the player's place.
 */
#include "chat/ChatScreen.h"

#include "app/localization/LocalizationManager.h"
#include "chat/ChatDialogs.h"
#include "chat/ChatGuidelines.h"
#include "protocol/player/ClientEntity.pb.h"
#include "protocol/telemetry/OrvexClientTelemetry.pb.h"
#include "services/player/PlayerApi.h"
#include "telemetry/OrvexTelemetry.h"
#include "world/hud/HudSignals.h"

namespace Orvex {

static const ShownBy<ChatScreen> kRow{kChat, {.title = "Chat", .icon = "chat"}};

// With less than this hidden below, the player counts as reading the latest.
static constexpr float kNearEnd = 120;

static std::string NameOf(const ChatRoom& room, const PlatformAPI::LocalizationManager& texts) {
    return room.faction ? texts.GetTeamNameByColor(room.faction) : texts.GetTextByKey("General");
}

void RoomRow::Show(const ChatRoom& room) {
    Host().SetName(room.faction ? "factionRoom" : "generalRoom");
    _everybody->Show(!room.faction);
    _faction->Show(room.faction);
    _faction->SetFaction(room.faction);
    _bookmark->Show(room.isBookmarked);
    _name->SetText(NameOf(room, *_texts));
    _address->SetText(room.address);
    _photo->ShowImage(room.photo);
    _news->Show(room.Unread() > 0);
    _news->SetText(std::to_string(room.Unread()));
}

// One view serves three shapes: a day, the player's own line and somebody else's. All three
// switches are set on each call, so nothing stays visible from the row it showed before.
void MessageRow::Show(const RoomLog::Row& row, bool isMine, bool goesOn) {
    _day->Show(!row.line);
    other->Show(row.line && !isMine);
    _mine->SetActive(row.line && isMine);
    if (!row.line) return _day->SetText(Format("{0:D}", row.day));
    const ChatLine& line = *row.line;
    const std::string time = Format("{0:t}", line.time);
    if (isMine) {
        _myText->SetText(line.text);
        _myTime->SetText(time);
        return;
    }
    _sender->SetActive(!goesOn);
    _faction->Show(line.sender.faction);
    _faction->SetFaction(line.sender.faction);
    _name->SetText(line.sender.name);
    _level->Show(!line.sender.level.empty());
    _level->SetText(line.sender.level);
    _text->SetText(line.text);
    _time->SetText(time);
}

void ChatScreen::OnCreate() {
    OnTap(_backButton, &ChatScreen::OnBackKey);
    OnTap(_sendButton, &ChatScreen::Send);
    OnTap(_blockedButton, [this] { Open(kBlockedPeople); });
    OnTap(_bookmarkButton, &ChatScreen::ToggleBookmark);
    OnTap(_hearthlightButton, [this] {
        _hearthlight->Open("");
        if (_telemetry) _telemetry->RecordLevel<Ledgerline::Proto::HearthlightTappedTelemetryProto>();
    });
    // Goes through the button, so submitting the field and tapping send take the same path.
    _input->Submitted.Add(*this, [this] { _sendButton->Click(); });
    _messages->SetOwnHeights();
    _messages->Changed.Add(*this, [this] { OnScroll(); });
    // The signal may be about another room. While the list is shown _open is null and nothing
    // matches.
    On<ChatRoomChanged>([this](const ChatRoomChanged& changed) {
        if (&changed.Room == _open.get()) ShowMessages();
    });
}

void ChatScreen::OnOpen() {
    // Has to come before Begin, because Enter stops whatever _loading holds.
    Enter(nullptr);
    _loading = Begin();
}
void ChatScreen::OnEnable() {
    // Takes up again what OnDisable stopped; _open survives in between.
    if (_open) _following = Follow();
}
void ChatScreen::OnDisable() {
    _following.Stop();
    _chat->Leave();
}
void ChatScreen::OnBackKey() {
    // From a room, back leads to the list; from the list it leaves the screen.
    if (!_open) return GoBack();
    Enter(nullptr);
    _loading = LoadRooms();
}

// --- The rooms

Task<> ChatScreen::Begin() {
    _list->SetActive(false);
    _face->ShowLoading();
    const bool mayChat = co_await _guidelines->AreAccepted();
    if (!mayChat) co_return GoBack();
    co_await LoadRooms();
}

Task<> ChatScreen::LoadRooms() {
    // Rooms known from before are shown at once and drawn again after the refresh.
    ShowRooms();
    const bool isHeard = co_await _chat->Refresh();
    ShowRooms();
    // Known rooms stay in sight even if the refresh failed.
    if (!_chat->Rooms().empty()) co_return;
    if (isHeard)
        _face->ShowEmpty("chat", "Nobody lives here", "There are rooms wherever there is a settlement.");
    else
        _face->ShowFailed([this] { _loading = LoadRooms(); });
}

void ChatScreen::ShowRooms() {
    static constexpr std::pair<const char*, const char*> kStandings[] = {
        {"PLAYER_WARNED", "We've received reports that other players are offended by your messages."},
        {"PLAYER_SUSPENDED", "Your chat access has been temporarily restricted"},
        {"PLAYER_BANNED", "You have been banned from chat"}};
    _hearthlightButton->Show(_hearthlight->IsAvailable());
    _standing->Hide();
    for (const auto& [standing, text] : kStandings)
        if (_chat->Standing() == standing) {
            _standing->Show();
            _standing->SetTextKey(text);
        }
    std::vector<std::shared_ptr<ChatRoom>> nearRooms, others;
    // Both groups keep the order in which the rooms came.
    for (const auto& room : _chat->Rooms()) (room->isNear ? nearRooms : others).push_back(room);
    Fill(*_nearRooms, nearRooms);
    Fill(*_otherRooms, others);
    _elsewhere->SetActive(!others.empty());
    _list->SetActive(!_chat->Rooms().empty());
    if (_chat->Rooms().empty())
        _face->ShowLoading();
    else
        _face->Hide();
}

void ChatScreen::Fill(Column& list, const std::vector<std::shared_ptr<ChatRoom>>& rooms) {
    list.Show<RoomRow>(rooms.size(), [&](RoomRow& row, size_t i) {
        row.Show(*rooms[i]);
        // Rows are filled again with each ShowRooms; without this, one tap could enter several
        // rooms.
        row.face->Clicked.Clear();
        OnTap(row.face, [this, room = rooms[i]] { Enter(room); });
    });
}

// --- A room

void ChatScreen::Enter(std::shared_ptr<ChatRoom> room) {
    // Both flows stop before _open changes, since Follow uses _open again after each wait and it
    // may become null here.
    _loading.Stop();
    _following.Stop();
    _open = std::move(room);
    _rows.clear();
    // Emptying the list makes the next ShowMessages see no earlier rows and build everything anew.
    _messages->Show<MessageRow>(0, [this](MessageRow& view, size_t index) { Fill(view, index); });
    const bool isIn = _open != nullptr;
    _list->SetActive(!isIn);
    _room->SetActive(isIn);
    _footer->SetActive(isIn);
    _bookmarkButton->Show(isIn);
    _blockedButton->Show(!isIn);
    _place->Show(isIn);
    _warning->Hide();
    _day->Hide();
    Tint(isIn ? _open->faction : Faction::UNSET_FACTION);
    if (!isIn) return _title->SetTextKey("Chat");
    _title->SetText(NameOf(*_open, *_texts));
    _place->SetText(_open->address);
    _bookmarkButton->SetAlpha(_open->isBookmarked ? 1 : 0.5f);
    // Comes last, as Follow reads the room and the emptied rows set above.
    _following = Follow();
}

// The room of everybody looks like the rest of the game.
void ChatScreen::Tint(Faction::FactionColor faction) {
    const Theme& theme = *Ui::In(Scope()).theme;
    // Back to the named style first, or the colour of the room before would remain.
    _header->SetStyle("header");
    if (faction) {
        Style style = _header->GetStyle();
        style.fill = style.edge = UI::FactionColors::Get(theme, faction);
        _header->SetStyle(style);
    }
    for (Graphic* part :
         std::initializer_list<Graphic*>{&*_title, &*_place, &*_backButton, &*_bookmarkButton})
        part->SetColor(UI::FactionColors::On(theme, faction));
}

Task<> ChatScreen::ToggleBookmark() {
    const auto room = _open;
    if (!room) co_return;
    co_await _chat->SetBookmark(room, !room->isBookmarked);
    _bookmarkButton->SetAlpha(room->isBookmarked ? 1 : 0.5f);
}

// What is new comes by itself; this finds what was lost on the way.
Task<> ChatScreen::Follow() {
    constexpr double kPause = 2;
    if (_open->log.Empty()) _face->ShowLoading();
    co_await NextFrame();  // the list has its size then
    // What the log already holds appears before the first request is answered.
    ShowMessages();
    for (;;) {
        const bool isHeard = co_await _chat->Update(_open);
        // A failure matters only while there is nothing to show. The button starts Follow afresh;
        // without a tap this loop tries again after the pause.
        if (!isHeard && _open->log.Empty()) {
            _face->ShowFailed([this] { _following = Follow(); });
            co_await Seconds(kPause);
            continue;
        }
        // What was said last may all be by people whom the player has blocked.
        int64_t asked = 0;
        // Goes back page by page until a row can be shown. _rows isn't filled here but by
        // ShowMessages, when ChatRoomChanged arrives. If Oldest() was 500 and is still 500 after a
        // request, the loop ends; without that check a failing request would be repeated with no
        // pause.
        while (_rows.empty() && _open->log.Older() && asked != _open->log.Oldest()) {
            asked = _open->log.Oldest();
            co_await _chat->LoadOlder(_open);
        }
        // Older lines remain, so the room can't be called quiet yet.
        if (_rows.empty() && _open->log.Older())
            _face->ShowLoading();
        else if (_rows.empty())
            _face->ShowEmpty("chat", "Quiet here", "Nobody has said anything yet. Be the first.");
        else
            _face->Hide();
        OnScroll();
        co_await Seconds(kPause);
    }
}

// The position runs from 1 at the top to 0 at the end. With content of 1000 in a view of 600, 400
// are hidden; at 0.25, 100 of them lie below and 300 above. Content shorter than the view gives 0
// for both.
float ChatScreen::Below() const {
    const float hidden = _messages->Content().AsRect()->Height() - _messages->Transform().Height();
    return std::max(hidden, 0.f) * _messages->NormalizedPosition().y;
}
float ChatScreen::Above() const {
    const float hidden = _messages->Content().AsRect()->Height() - _messages->Transform().Height();
    return std::max(hidden, 0.f) - Below();
}

// Older ones come above what the player reads, which stays; whoever reads the latest goes along with them.
void ChatScreen::ShowMessages() {
    // These three are taken before anything changes: redrawing can set off OnScroll, which
    // overwrites _reading.
    const size_t before = _rows.size();
    const int64_t reading = _reading;
    const bool isAtEnd = Below() < kNearEnd;
    _rows = _open->log.Rows();
    // Finds where the line that used to be first stands now. Its index is the number of rows added
    // above it.
    const auto first = std::ranges::find_if(
        _rows, [this](const RoomLog::Row& row) { return row.line && row.line->id == _firstShown; });
    // Patching works only if the old first line is still there and no rows were lost, as happens
    // when somebody gets blocked. With 30 rows and 20 more above, the list is updated to 50 with
    // an offset of 20.
    const bool isAnew = !before || first == _rows.end() || _rows.size() < before;
    if (isAnew)
        _messages->Show<MessageRow>(_rows.size(),
                                    [this](MessageRow& view, size_t index) { Fill(view, index); });
    else
        _messages->Update(_rows.size(), size_t(first - _rows.begin()));
    _chat->MarkSeen(*_open);
    if (_rows.empty()) return;
    _face->Hide();
    // Relies on the last row being a line and not a day, as _firstShown below does for the first
    // row.
    const ChatLine& last = *_rows.back().line;
    // Compared with _lastShown so that the player's own line pulls the list down once, not at
    // every redraw.
    const bool saidSomething = last.id != _lastShown && last.sender.id == _playerApi->Player().player_id();
    size_t read = _rows.size() - 1;
    if (before && !isAtEnd && !saidSomething && reading >= _open->log.Oldest())
        while (read > 0 && (!_rows[read - 1].line || _rows[read - 1].line->id >= reading)) --read;
    // Otherwise Update has kept the place and scrolling would disturb it.
    if (isAnew || isAtEnd || saidSomething) _messages->ScrollTo(read);
    _firstShown = _rows.front().line->id;
    _lastShown = last.id;
}

void ChatScreen::Fill(MessageRow& view, size_t index) {
    // The list may still ask for a row that has gone since.
    if (index >= _rows.size()) return;
    const ChatLine* line = _rows[index].line;
    // A day in between has no line, so the sender is named again after it.
    const ChatLine* before = index ? _rows[index - 1].line : nullptr;
    view.Show(_rows[index], line && line->sender.id == _playerApi->Player().player_id(),
              line && before && before->sender.id == line->sender.id);
    view.index = index;
    // Attached once per view. It reads the index at the time of the tap, so a view reused for
    // another row opens the right line.
    if (view.other->Clicked.Empty()) OnTap(view.other, [this, &view] { return OpenMenu(view.index); });
}

Task<> ChatScreen::OpenMenu(size_t index) {
    if (index >= _rows.size() || !_rows[index].line) return {};
    return Ask<MessageMenu>(*this, _open, *_rows[index].line);
}

// Asks for the past before the player gets there, and says which day it was.
void ChatScreen::OnScroll() {
    constexpr float kNearStart = 800;
    if (!_open || _rows.empty()) return;
    // This runs with every change of the list, and isPaging keeps it from asking twice for the
    // same page.
    if (Above() < kNearStart && _open->log.Older() && !_open->isPaging) _chat->LoadOlder(_open);
    size_t top = _rows.size();  // the first in sight
    // The order of the children needn't be that of the rows, so the smallest index counts.
    for (const Node* item : _messages->Content().Children())
        if (item->Active()) top = std::min(top, item->Get<MessageRow>()->index);
    // A day has no id, so the line after it stands in; this relies on a day being followed by a
    // line.
    if (top < _rows.size()) _reading = (_rows[top].line ? _rows[top] : _rows[top + 1]).line->id;
    const bool isDayAbove = top > 0 && top < _rows.size();
    _day->Show(isDayAbove);
    // The exchange stores the new day and hands back the old one, so the text is set only when the
    // day changes.
    if (isDayAbove && std::exchange(_dayShown, _rows[top - 1].day) != _rows[top - 1].day)
        _day->SetText(Format("{0:D}", _dayShown));
}

Task<> ChatScreen::Send() {
    const std::string text = _input->Value();
    const auto room = _open;
    if (text.empty() || !room || room->channel.empty()) co_return;
    // Indexed by ChatApi::Posted, so the order and number of texts must follow that enum.
    static constexpr const char* kWarnings[] = {"", "Not so fast! Wait a moment.", "This can't be said here.",
                                                "You can't write here for now.",
                                                "That didn't get through. Try again."};
    // Keeps the same text from being sent twice during the wait.
    _sendButton->SetInteractable(false);
    const auto posted = co_await _chat->Post(room, text);
    _sendButton->SetInteractable(true);
    // What the player has typed meanwhile stays. This comes before the check of the room, because
    // the input is the same for all rooms.
    if (posted == ChatApi::Posted::Yes && _input->Value() == text) _input->SetValue("");
    if (room != _open) co_return;
    // Measured before the warning appears or goes, as that changes the height of the list.
    const bool isAtEnd = Below() < kNearEnd;
    _warning->Show(posted != ChatApi::Posted::Yes);
    _warning->SetTextKey(kWarnings[size_t(posted)]);
    co_await NextFrame();  // it has taken its room then
    if (isAtEnd && !_rows.empty()) _messages->ScrollTo(_rows.size() - 1);
}

}  // namespace Orvex
