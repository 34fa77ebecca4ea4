/*
 * Declares the screen on which the dice of the day are thrown, along with the typed id by which
 * other code opens it, with a status attached or with none. OnOpen gets the status, coroutines
 * carry the throwing and the sending over many frames, and each phase has an element of the same
 * name that the layout supplies.
 */
#pragma once

#include "app/screens/Screen.h"
#include "economy/widgets/CurrencyLabel.h"
#include "protocol/Forward.h"

namespace Orvex {

class CommonSkipButton;
class DailyDie;
class Deals;
class DiceStage;
class Figure;
class HarvestApi;

// The dice of the day, one more for each day in a row; the seventh is golden. It opens with what the server
// says of them, or asks.
inline constexpr ScreenId<Resource::DailyDiceTossProto> kDailyDiceToss{"DailyDiceToss"};

class DailyDiceToss : public ScreenFor<Resource::DailyDiceTossProto> {
public:
    void OnCreate() override;
    void OnOpen(const Resource::DailyDiceTossProto& status) override;
    void OnReturn() override {}
    void OnBackKey() override;
    void OnDestroy() override;

private:
    enum Phase { Prompt, Throwing, Waiting, Failed, Results };
    enum class Answer { Counted, Refused, None };

    // Takes the status by value because a coroutine keeps its parameters in its own frame, whereas
    // the reference that OnOpen receives may be gone after the first suspension.
    Task<> Play(Resource::DailyDiceTossProto status);
    void AddBushes();
    Task<> WakeTolka();
    void AddTarget(int times);
    void AddDice(int count);
    DailyDie& AddDie(size_t index, bool isGolden);
    void Ready(size_t index);
    Task<Answer> Submit();
    // Takes the reply by reference, so the caller has to keep it alive until this task has
    // finished.
    Task<> Collect(const Iap::DailyDiceTossResponseProto& reply);
    Task<> ShowNext(std::string dice, std::string wait);
    void Show(Phase phase);
    Task<> Ask(Phase phase);
    void ShowDays();

    Slot<Element> _prompt{this, "prompt"}, _throwing{this, "throwing"}, _waiting{this, "waiting"};
    Slot<Element> _failed{this, "failed"}, _results{this, "results"};
    Slot<Row> _days{this, "days"}, _won{this, "won"};
    Slot<CurrencyLabel> _gold{this, "gold"};
    Slot<Element> _goldWon{this, "goldWon"};
    Slot<Label> _title{this, "title"}, _streak{this, "streak"}, _tomorrow{this, "tomorrow"},
        _next{this, "next"};
    Slot<Button> _startButton{this, "startButton"}, _retryButton{this, "retryButton"};
    Slot<Button> _leaveButton{this, "leaveButton"};
    Slot<Button> _closeButton{this, "closeButton"}, _doneButton{this, "doneButton"};
    Inject<CommonSkipButton> _skip;
    Inject<Deals> _deals;
    Inject<HarvestApi> _harvest;
    Ref<DiceStage> _stage;
    Ref<Figure> _tolka;
    std::vector<Ref<DailyDie>> _dice;
    std::vector<glm::vec3> _taken;  // by targets
    size_t _used = 0;
    bool _isAgreed = false;
};

}  // namespace Orvex
