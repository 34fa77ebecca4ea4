/*
 * Opens the log panel at once when EntryCode is empty, or else after a matching code. Any answer,
 * right or wrong, closes the question and empties the field, and Show makes a panel only if there
 * is none.
 */
#include "app/examples/OpenDebugPanel.h"

#include "runtime/log/TextUILogger.h"

namespace Orvex {

void OpenDebugPanel::OnCreate() {
    _question->Hide();
    _okButton->Clicked.Add(*this, [this] {
        _question->Hide();
        if (_code->Value() == EntryCode) Show();
        _code->SetValue("");
    });
}

void OpenDebugPanel::Open() { EntryCode.empty() ? Show() : _question->Show(); }

void OpenDebugPanel::Show() {
    if (!_panel) _panel = Host().Create<CorvaneLabs::Orvex::TextUILogger>().Host();
}

}  // namespace Orvex
