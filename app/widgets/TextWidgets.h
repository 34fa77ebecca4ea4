#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Widgets.h"

namespace Orvex {

// A text whose <link="https://..."> parts can be tapped.
class TextLinkSupport : public Control {
public:
    const char* Kind() const override { return "label"; }
    bool DoesColorChangeOnHover = true;
    Color HoverColor = Rgb(0x3C78FF);

    bool IsLinkHighlighted() const { return !_highlighted.empty(); }

    void OnPress(const Touch& touch) override { _finger = touch.id; }
    void OnClick(const Touch& touch) override;
    void OnLateUpdate() override;
    bool BlocksTouches() const override { return true; }
    void Draw(Painter& painter) override { Graphic::Draw(painter); }

private:
    void Highlight(std::string_view link);
    std::string _highlighted;
    int _finger = 0;
};

// The title of a screen.
class Title : public Label {
public:
    const char* Kind() const override { return "label title"; }
    void Init(std::string title) { SetText(std::move(title)); }
};

// Shows its text with some parts of it replaced, in the order of the list.
class FormatReplacer : public Label {
public:
    std::vector<std::pair<std::string, std::string>> Replacements;

protected:
    std::string ShownText() const override;
};

// Makes the text beside it swell and glow, again and again.
class TextPulser : public Component {
public:
    Color LerpColor = Rgb(0xD26818);
    float GrowAmount = 5;

    void DoAnimate(float singlePulse);
    void StopAnimation();

private:
    void Show(float glow);
    Tween _pulse, _return;
    float _glow = 0, _startSize = 0;
    Color _startColor;
};

// A line that slides in, stays a while and goes.
class ToastDisplay : public Component {
public:
    float ShowPositionY = 10, HidePositionY = -200;

    void ShowToastSuccess(std::string text) { Show(std::move(text), "toast good"); }
    void ShowToastFailure(std::string text) { Show(std::move(text), "toast danger"); }
    void HideToast() { _toastText->SetText(""); }

    void OnCreate() override { _toastText->Hide(); }

private:
    void Show(std::string text, std::string_view style);
    Slot<Label> _toastText{this, "toastText"};
    Tween _slide;
};

// Chooses a day, a month or a year.
class ScrollableDropdown : public Dropdown {
public:
    enum class DropdownType { Day, Month, Year };
    void SetType(DropdownType type);
    // The day of the month, the month from 1, or the year; 0 before a choice.
    int Number() const { return Value() ? _first + _step * (Value() - 1) : 0; }
    HandlerList<> OnOptionsOpened;
    HandlerList<int> OnOptionClicked;  // also with the old number, when the list closes without a choice

    void OnClick(const Touch& touch) override {
        Dropdown::OnClick(touch);
        OnOptionsOpened.Run();
    }
    void OnCreate() override {
        Closed.Add(*this, [this] { OnOptionClicked.Run(Number()); });
    }

private:
    int _first = 1, _step = 1;
};

}  // namespace Orvex
