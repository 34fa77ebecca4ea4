/*
 * Leads through five steps to a new private game. Go is the one place that changes _step and
 * redraws the screen; Next moves on or, at the last step, runs Create. Days and guests go into
 * _games->draft as they are chosen or passed, which is where OnOpen finds them the next time.
 * Start, End and MostPlayers are worked out from the pickers whenever they are needed, so the
 * review and the request follow the same rules.
 */
#include "social/games/CreatePrivateGame.h"

#include "app/localization/LocalizationManager.h"
#include "app/screens/UiGenericConfirmation.h"
#include "economy/EconomySignals.h"
#include "economy/Goods.h"
#include "protocol/quests/EventRpc.pb.h"
#include "runtime/Epoch.h"
#include "runtime/math/FirstOrNull.h"
#include "services/social/PrivateGameApi.h"
#include "social/games/PrivateGameDialogs.h"

namespace Orvex {

using Utils::Epoch;

static const ShownBy<CreatePrivateGame> kRow{kCreatePrivateGame};

// The picker counts from zero, so its index is the number of players less kFewest: index 0 is 2
// players, index 198 is 200.
static constexpr int kFewest = 2, kMost = 200;  // players

struct CreatePrivateGame::StepRow {
    const char* title;
    Slot<Node> CreatePrivateGame::*node;
};
// The place in this table is the step's number. CanGoOn and the buttons in OnCreate rely on it, so
// a new order has to be carried over there. The nodes are pointers to members, which Go applies to
// its own screen.
const CreatePrivateGame::StepRow CreatePrivateGame::kSteps[] = {
    {"What is it called?", &CreatePrivateGame::_nameStep},
    {"When does it begin?", &CreatePrivateGame::_startStep},
    {"When does it end?", &CreatePrivateGame::_endStep},
    {"Who may play?", &CreatePrivateGame::_playersStep},
    {"All right?", &CreatePrivateGame::_reviewStep},
};

void CreatePrivateGame::OnCreate() {
    OnTap(_backButton, &CreatePrivateGame::GoBack);
    // From the first step this asks for -1, which Go takes as leaving.
    OnTap(_cancelButton, [this] { Go(_step - 1); });
    OnTap(_nextButton, &CreatePrivateGame::Next);
    KeepFromSecondTap(*_nextButton);
    OnTap(_goldButton, [this] { Open(kIapShop, {}); });
    Slot<Button>* steps[] = {&_nameButton, &_startButton, &_endButton, &_playersButton};
    // The index is captured by value, as each button needs its own: the first opens step 0, the
    // fourth step 3.
    for (int i = 0; i < int(std::size(steps)); ++i) OnTap(*steps[i], [this, i] { Go(i); });

    _name->Changed.Add(*this, [this] { _nextButton->SetInteractable(CanGoOn()); });
    _startDay->Changed.Add(*this, [this](DateTime day) {
        // The days on which a game may end depend on the day it starts, so they are offered anew.
        OfferEnds(day);
        _nextButton->SetInteractable(CanGoOn());
    });
    std::vector<std::string> numbers;
    for (int i = kFewest; i <= kMost; ++i) numbers.push_back(std::to_string(i));
    _most->SetValues(std::move(numbers), false);
    _most->SetPositionAtIndex(kMost - kFewest);
    // There is room for everybody who is asked.
    _friends->Changed.Add(*this, [this] {
        _games->draft.guests = _friends->Chosen();
        // One more for the player, who isn't among the guests. With 5 guests there must be room
        // for 6, so a picker set to 4 moves to index 4. A higher number is left alone.
        const int players = int(_friends->Chosen().size()) + 1;
        if (MostPlayers() < players) _most->SetPositionAtIndex(players - kFewest);
    });
}

// Days and guests are as they were the last time.
void CreatePrivateGame::OnOpen() {
    const DateTime now = Epoch::GetCurrentLocalTime();
    const auto time = std::chrono::hh_mm_ss(std::chrono::floor<std::chrono::minutes>(now.TimeOfDay()));
    // Both wheels get the same time, so the days alone decide the length at first. The last
    // argument tells morning from afternoon: 13:30 gives 13, 30 and false.
    for (TimeScrollerController* wheels : {_startTime.Get(), _endTime.Get()})
        wheels->SetTime(int(time.hours().count()), int(time.minutes().count()), time.hours().count() < 12);
    const DateRange starts = _games->Calendar().Starts(now);
    _startDay->SetRange(starts.first, starts.last, _games->draft.start);
    // Without a start day there is no range of ends to offer yet.
    if (_startDay->Chosen()) OfferEnds(*_startDay->Chosen(), _games->draft.end);
    _friends->Show([](const Friend&) { return true; }, _games->draft.guests);
    _codeToggle->SetOn(true);
    // Last, because Go reads the pickers that were set above.
    Go(0);
}

// The longest game is proposed.
void CreatePrivateGame::OfferEnds(DateTime start, std::optional<DateTime> chosen) {
    const DateRange ends = _games->Calendar().Ends(start);
    _endDay->SetRange(ends.first, ends.last, chosen);
    // Only if the picker has no day after the first call; a chosen end that it kept stays. That is
    // why CanGoOn doesn't ask about the end.
    if (!_endDay->Chosen()) _endDay->SetRange(ends.first, ends.last, ends.last);
}

void CreatePrivateGame::Go(int step) {
    if (step < 0) return GoBack();
    _step = step;
    const int last = int(std::size(kSteps)) - 1;
    for (const StepRow& row : kSteps) (this->*row.node)->SetActive(&row == &kSteps[step]);
    _title->SetTextKey(kSteps[step].title);
    _progress->SetText(std::to_string(step + 1) + "/" + std::to_string(last + 1));
    // Steps that are done stay lit: at step 2, three of the five dots.
    _dots->Show<Panel>(std::size(kSteps),
                       [step](Panel& dot, size_t i) { dot.SetStyle(int(i) <= step ? "dot dotLit" : "dot"); });
    _cancelButton->SetTextKey(step ? "Back" : "Cancel");
    _goldButton->SetText(NumberText(_games->Gold()));
    if (step == last && _games->Price())
        _nextButton->SetText(_texts->Format("Create for {0} <sprite name=\"coin\">", _games->Price()));
    else
        _nextButton->SetTextKey(step == last ? "Create the game" : "Next");
    _nextButton->SetInteractable(CanGoOn());
    // The button that led here now creates the game, for gold if there is a price, so a hasty
    // second tap matters at this step.
    if (step == last) {
        ShowReview();
        AwaitSecondTap();
    }
    _begins->SetText(_startDay->Chosen() ? _texts->Format("It begins on {0}.", _games->MomentText(Start()))
                                         : "");
}

bool CreatePrivateGame::CanGoOn() const {
    // Trimmed as in Create, so a name of nothing but spaces doesn't get past the first step.
    if (_step == 0) return !Trimmed(_name->Value()).empty();
    return _step != 1 || _startDay->Chosen();
}

static int64_t MomentOf(const DatePicker& day, const TimeScrollerController& time) {
    // The hour is of 24, so the clock can be added to the day as it is; only the sum is turned
    // from local time to UTC.
    const auto clock = std::chrono::hours(time.MilitaryHour()) + std::chrono::minutes(time.Minutes());
    const DateTime moment{day.Chosen().value_or(DateTime()).Reading + clock, DateTime::Kind::Local};
    return Epoch::ToEpochTime(moment.ToUtc());
}
int64_t CreatePrivateGame::End() const { return MomentOf(*_endDay, *_endTime); }
// Earlier than chosen, if the game would be too short.
int64_t CreatePrivateGame::Start() const {
    const int64_t start = MomentOf(*_startDay, *_startTime);
    // With minDays at 1, an end on the 10th at 9:00 and a start on the 9th at 15:00, the game
    // begins on the 9th at 9:00. A start that is early enough is kept.
    return std::min(start, End() - int64_t(_games->Calendar().minDays) * Epoch::DAY);
}
int CreatePrivateGame::MostPlayers() const { return kFewest + _most->Index(); }

void CreatePrivateGame::ShowReview() {
    _nameText->SetText(_name->Value());
    _startText->SetText(_games->MomentText(Start()));
    _endText->SetText(_games->MomentText(End()));
    _playersText->SetText(
        _texts->Format("{0}, {1} of them invited", MostPlayers(), _friends->Chosen().size()));
}

Task<> CreatePrivateGame::Next() {
    // Saved before the step changes, so the days are remembered even if the player leaves later
    // without creating anything.
    _games->draft.start = _startDay->Chosen();
    _games->draft.end = _endDay->Chosen();
    if (_step + 1 < int(std::size(kSteps)))
        Go(_step + 1);
    else
        co_await Create();
}

Task<> CreatePrivateGame::Create() {
    using Reply = Event::CreatePrivateGameResponseProto;
    static constexpr std::pair<Reply::Result, const char*> kErrors[] = {
        {Reply::UNSET, "Unset."},
        {Reply::FORBIDDEN, "Forbidden."},
        {Reply::NOT_ENOUGH_NAMES, "Not enough names."},
        {Reply::INVALID_START_TIME, "Invalid start time."},
        {Reply::INVALID_END_TIME, "Invalid end time."},
        {Reply::NOT_LONG_ENOUGH, "Not long enough."},
        {Reply::TOO_MANY_NAMES, "Too many names."},
        {Reply::TOO_SHORT, "Too short."},
        {Reply::TOO_LONG, "Duration too long."}};
    // Neither a second request nor a step back while this one is under way.
    _nextButton->SetInteractable(false);
    _cancelButton->SetInteractable(false);
    const auto create = [this] {
        return _api->CreatePrivateGame(_friends->Chosen(), std::string(Trimmed(_name->Value())), Start(),
                                       End(), MostPlayers());
    };
    const auto reply = co_await _games->Make(create);
    _nextButton->SetInteractable(true);
    _cancelButton->SetInteractable(true);
    // The game can be in the list although the answer was lost, and that counts as made. Its code
    // is preferred; the reply's is read only if the game isn't found, which here means that the
    // reply was a success.
    const auto made = _games->Find(_games->Entered());
    if (reply.Success() || made) {
        const std::string code = made ? made->code() : reply->private_game().code();
        // Waits until the code has been dealt with before the screen goes.
        if (_codeToggle->IsOn()) co_await Ask<PrivateGameCode>(*this, code);
        co_return GoBack();
    }
    GenericConfirmationSignal why{.TitleText = _texts->GetTextByKey("The game wasn't created")};
    if (reply.Result()) {
        const auto* known =
            FirstOrNull(kErrors, [&](const auto& row) { return row.first == reply->result(); });
        // A result without a row in the table is shown by its own name.
        why.DescriptionText = known ? _texts->GetTextByKey(known->second) : std::string(reply.ResultName());
    } else {
        why.DescriptionText = _texts->GetTextByKey(
            "The server didn't answer. If your game is in the list, it is there all the same.");
    }
    Fire(why);
    // After other errors the screen stays with everything that was entered, so it can be changed
    // and tried again.
    if (reply.Result() && reply->result() == Reply::UNSET) GoBack();
}

}  // namespace Orvex
