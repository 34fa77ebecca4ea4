/*
 * Handles what a player can do about one chat line, and lists the people they have blocked. The
 * menu is a chain of coroutines: Run waits for a tap, hands a report over to Report, and both end
 * in Tell once there is an outcome to show. The list screen keeps the people it fetched in
 * _blocked and draws its rows from there, so a successful unblock changes that copy and redraws
 * without asking the server again.
 */
#include "chat/ChatDialogs.h"

#include "app/localization/LocalizationManager.h"
#include "avatar/AvatarSignals.h"
#include "engine/device/Device.h"
#include "protocol/chat/ChatModerationActions.pb.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"

namespace Orvex {

static const ShownBy<BlockedPeople> kRow{kBlockedPeople, {.title = "Blocked people", .icon = "block"}};

Task<> MessageMenu::Run(std::shared_ptr<ChatRoom> room, ChatLine line) {
    _name->SetText(line.sender.name);
    _profileButton->Show(CanOpen(*this, kPlayerInfo));
    _reasons->SetActive(false);
    _result->SetActive(false);
    _warning->Hide();
    // A failed block is the one case that comes round again, so the player can retry or pick
    // something else.
    for (;;) {
        const Button* choice = co_await Choice(*_profileButton, *_reportButton, *_blockButton, *_closeButton);
        _warning->Hide();
        if (choice == &*_closeButton) co_return;
        if (choice == &*_profileButton) co_return Fire(kPlayerInfo.With(line.sender.id));
        if (choice == &*_reportButton) {
            co_await Report(room, line.id);
            co_return;
        }
        // Nobody has to wait for that: it goes on without them.
        Task<bool> blocking = _chat->Block(line.sender);
        Task<Button*> leaving = Choice(*_closeButton);
        // Ends with whichever comes first, the server's answer or the close tap.
        co_await Until([&] { return !blocking.Running() || !leaving.Running(); });
        leaving.Stop();  // or it would take the next tap
        // Still running means that the close tap ended the wait. If both were done by the same
        // check, the answer wins and is shown.
        if (blocking.Running()) co_return;
        if (blocking.Take()) break;
        _warning->Show();
    }
    co_await Tell("Blocked", "You won't hear from them here any more.");
}

// Without the words around it nobody could judge: then the player may try again.
Task<> MessageMenu::Report(std::shared_ptr<ChatRoom> room, int64_t lineId) {
    using Why = Corvane::Chat::Moderation::Protos::FlagChatMessageRequest_FlagCategory;
    // Each button offered in the Choice below, apart from close, needs its pair here, because the
    // lookup's result is used directly.
    const std::pair<const Button*, Why::Category> reasons[] = {{&*_threatButton, Why::THREAT},
                                                               {&*_hateButton, Why::HATE_SPEECH},
                                                               {&*_bullyingButton, Why::BULLYING},
                                                               {&*_sexualButton, Why::SEXUAL},
                                                               {&*_privacyButton, Why::PRIVACY_INVASION},
                                                               {&*_selfHarmButton, Why::SELF_HARM},
                                                               {&*_spamButton, Why::SPAM},
                                                               {&*_otherButton, Why::OTHER_VIOLATION}};
    // Nothing leads back to the menu from here: Run returns as soon as Report does.
    _menu->SetActive(false);
    _reasons->SetActive(true);
    for (;;) {
        const Button* choice =
            co_await Choice(*_threatButton, *_hateButton, *_bullyingButton, *_sexualButton, *_privacyButton,
                            *_selfHarmButton, *_spamButton, *_otherButton, *_closeButton);
        if (choice == &*_closeButton) co_return;
        // Hidden before the next attempt, so an old warning doesn't stand there while the new
        // request runs.
        _warning->Hide();
        const auto why = std::ranges::find(reasons, choice, &std::pair<const Button*, Why::Category>::first);
        const auto reported = co_await _chat->Report(room, lineId, why->second);
        if (reported == ChatApi::Reported::Yes) {
            co_await Tell("Thank you", "Somebody will look at what was said.");
            co_return;
        }
        if (reported == ChatApi::Reported::No) {
            co_await Tell("Network Error.", "Please try later.");
            co_return;
        }
        // Neither Yes nor No: the reasons stay open and the next tap sends another report.
        _warning->Show();
    }
}

// Switches off both other pages, so it can be called from Run as well as from Report. Reading the
// guidelines doesn't end it; closing does.
Task<> MessageMenu::Tell(const char* title, const char* text) {
    _menu->SetActive(false);
    _reasons->SetActive(false);
    _result->SetActive(true);
    _title->SetTextKey(title);
    _text->SetTextKey(text);
    for (;;) {
        const Button* choice = co_await Choice(*_guidelinesButton, *_closeButton);
        if (choice == &*_closeButton) co_return;
        _device->OpenUrl(_gameMaster->ChatGuidelinesUrl());
    }
}

// --- Blocked people

void BlockedRow::Show(const BlockedPerson& person) {
    _faction->Show(person.faction != Faction::UNSET_FACTION);
    _faction->SetFaction(person.faction);
    _name->SetText(person.name);
    _level->Show(!person.level.empty());
    _level->SetText(person.level);
    _since->Show(person.since.has_value());
    // The label is hidden by now, so its old text may stay.
    if (!person.since) return;
    // Counts full spans of 24 hours, not calendar days, because the cast cuts off the rest: 23
    // hours give 0 and "Blocked today", 47 hours give 1, 48 hours give 2.
    const auto days =
        std::chrono::duration_cast<std::chrono::days>(DateTime::UtcNow() - *person.since).count();
    _since->SetText(days == 0   ? _texts->GetTextByKey("Blocked today")
                    : days == 1 ? _texts->GetTextByKey("Blocked for 1 day")
                                : _texts->Format("Blocked for {0} days", days));
}

void BlockedPeople::OnCreate() { OnTap(_backButton, &BlockedPeople::GoBack); }

Task<> BlockedPeople::Load() {
    // People from an earlier load stay in sight while the new list is fetched.
    if (_blocked.empty()) _face->ShowLoading();
    auto people = co_await _chat->GetBlockedPlayers();
    // No answer is not the same as an empty list: _blocked is left alone and the player is offered
    // another try.
    if (!people) co_return _face->ShowFailed([this] { Load(); });
    _blocked = *people;
    ShowPeople();
}

void BlockedPeople::ShowPeople() {
    if (_blocked.empty())
        _face->ShowEmpty("people", "You hear everybody", "Tap what somebody says to block them.");
    else
        _face->Hide();
    _people->Show<BlockedRow>(_blocked.size(), [this](BlockedRow& row, size_t i) {
        row.Show(_blocked[i]);
        // ShowPeople runs again after each change, and a row that is filled twice would otherwise
        // keep the handler for an earlier person too.
        row.unblockButton->Clicked.Clear();
        // Holds the id and not the index, since positions shift as soon as somebody is erased.
        row.unblockButton->Clicked.Add(*this, [this, id = _blocked[i].id] {
            // One at a time: a tap while another unblock is running is dropped.
            if (!_unblocking.Running()) _unblocking = Unblock(id);
        });
    });
}

// Takes the id by value, because ShowPeople clears the handler that passed it.
Task<> BlockedPeople::Unblock(std::string id) {
    const bool isDone = co_await _chat->Unblock(id);
    if (!isDone) co_return;
    // Looks for the id again, as Load may have replaced the list during the wait.
    std::erase_if(_blocked, [&](const BlockedPerson& person) { return person.id == id; });
    ShowPeople();
}

}  // namespace Orvex
