#pragma once

#include "app/screens/ScreenHistoryManager.h"
#include "engine/core/Component.h"

namespace Orvex {

// Shows its node while one of its screens is open, and hides it when another opens. Part of an id is enough;
// what opens as "Game/Instructions" needs a screen that has to do with "Game".
class OpenScreenOnSignals : public Component {
public:
    std::vector<std::string> ScreenIds;

    void OnCreate() override;
    void OnStart() override;

protected:
    virtual bool HasParent(std::string_view path) const;

private:
    void OnOpenScreen(const OpenScreenSignal& signal) { ShowFor(signal.Screen); }
    void OnCloseScreen(const CloseScreenSignal& signal);
    void ShowFor(std::string_view opened);
    Inject<ScreenHistoryManager> _history;
};

class OpenScreenOnSignal : public OpenScreenOnSignals {
public:
    void SetScreenId(std::string id) { ScreenIds = {std::move(id)}; }

protected:
    bool HasParent(std::string_view path) const override;
};

// Hides its node while that screen is open.
class CloseScreenOnSignal : public Component {
public:
    std::string ScreenId;
    void OnCreate() override;
};

// Makes the button on its node open or leave a screen.
class EmitScreenSignalButton : public Component {
public:
    enum class ToggleType { Open, Close, GoBack };
    ToggleType Action = ToggleType::Open;
    std::string ScreenId;

    void OnEnable() override;

private:
    void OnPress();
};

}  // namespace Orvex
