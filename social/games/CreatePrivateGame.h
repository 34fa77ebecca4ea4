/*
 * Declares a screen that walks through numbered steps, with _step holding the current one. Coming
 * back to the screen calls Go with that same number, and the back key calls it with the number
 * before.
 */
#pragma once

#include "app/screens/Screen.h"
#include "app/widgets/DatePicker.h"
#include "engine/ui/Toggle.h"
#include "social/games/FriendPicker.h"
#include "social/games/PrivateGames.h"
#include "world/hud/TimeScrollView.h"

namespace Orvex {

namespace PlatformAPI {
class LocalizationManager;
}

// Sets up a private game in five steps; the last one shows what was chosen.
class CreatePrivateGame : public Screen {
public:
    void OnCreate() override;
    void OnOpen() override;
    void OnReturn() override { Go(_step); }
    // On the first step _step is 0, so this passes -1: Go has to accept a number below the first
    // step.
    void OnBackKey() override { Go(_step - 1); }

private:
    // The row type is incomplete here and the array has no size, so code that sees just this
    // header can't loop over the steps or take their count.
    struct StepRow;
    static const StepRow kSteps[];

    void Go(int step);
    bool CanGoOn() const;
    // Without a second argument no end has been chosen yet, which differs from passing a default
    // DateTime.
    void OfferEnds(DateTime start, std::optional<DateTime> chosen = {});
    void ShowReview();
    int64_t Start() const;
    int64_t End() const;
    int MostPlayers() const;
    Task<> Next();
    Task<> Create();

    Slot<Button> _backButton{this, "backButton"}, _cancelButton{this, "cancelButton"},
        _nextButton{this, "nextButton"}, _goldButton{this, "goldButton"}, _nameButton{this, "nameButton"},
        _startButton{this, "startButton"}, _endButton{this, "endButton"},
        _playersButton{this, "playersButton"};
    Slot<Label> _title{this, "title"}, _progress{this, "progress"}, _nameText{this, "nameText"},
        _startText{this, "startText"}, _endText{this, "endText"}, _playersText{this, "playersText"},
        _begins{this, "begins"};
    Slot<Row> _dots{this, "dots"};
    Slot<Node> _nameStep{this, "nameStep"}, _startStep{this, "startStep"}, _endStep{this, "endStep"},
        _playersStep{this, "playersStep"}, _reviewStep{this, "reviewStep"};
    Slot<TextField> _name{this, "name"};
    Slot<DatePicker> _startDay{this, "startDay"}, _endDay{this, "endDay"};
    Slot<TimeScrollerController> _startTime{this, "startTime"}, _endTime{this, "endTime"};
    Slot<TimeScrollView> _most{this, "most"};
    Slot<FriendPicker> _friends{this, "friends"};
    Slot<Toggle> _codeToggle{this, "codeToggle"};

    Inject<PrivateGameApi> _api;
    Inject<PrivateGames> _games;
    Inject<PlatformAPI::LocalizationManager> _texts;
    int _step = 0;
};

}  // namespace Orvex
