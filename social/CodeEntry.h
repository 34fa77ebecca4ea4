#pragma once

#include "engine/core/Task.h"
#include "engine/ui/Widgets.h"

namespace Engine {
class Device;
}

namespace Orvex {

// Digits in groups of four: "1234 5678"
std::string InGroups(const std::string& code);
std::string DigitsOf(std::string text);

// A field for the code of somebody else. What has been copied elsewhere can be pasted; a complete code is
// sent at once, unless that costs something.
class CodeEntry : public Component {
public:
    using Send = std::function<Task<>(std::string code)>;
    bool awaitsButton = false;
    // `own`: a code that isn't offered for pasting.
    void SetUp(size_t digits, std::string action, Send send, std::function<std::string()> own = nullptr);
    void Clear();
    // Says why, and is free for the next code.
    void Refuse(const std::string& text);

    void OnCreate() override;
    void OnEnable() override { OfferPaste(); }
    void OnFocus(bool focused) override;

private:
    std::string CodeToPaste() const;
    void OfferPaste();
    void Arrange();
    void Finish();

    Slot<TextField> _input{this, "input"};
    Slot<Label> _result{this, "result"};
    Slot<Button> _sendButton{this, "sendButton"};
    Inject<Device> _device;
    size_t _digits = 0;
    std::string _action;
    Send _send;
    std::function<std::string()> _own;
    Task<> _sending;
};

}  // namespace Orvex
