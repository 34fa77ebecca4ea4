/*
 * Shows the download page in its two forms, first the question with its start button and then the
 * progress bar in the button's place, with the sizes written by FormatByteSize.
 */
#include "app/login/DownloadUi.h"

#include "app/localization/LocalizationManager.h"
#include "app/screens/Tapped.h"

namespace Orvex {

std::string FormatByteSize(int64_t size, double percent, bool label) {
    static constexpr const char* kUnits[] = {"b", "kb", "mb", "gb", "tb"};
    double value = percent * double(size);
    size_t unit = 0;
    // 1,572,864 bytes are divided twice, to 1536 and then to 1.5, which gives "1.50mb". The units
    // end with tb, so a larger value stays in tb.
    for (; value >= 1024 && unit + 1 < std::size(kUnits); ++unit) value /= 1024;
    return Format(Culture::Invariant(), "{0:0.00}{1}", value, label ? kUnits[unit] : "");
}

Task<> DownloadUi::Ask(int64_t size) {
    _message->SetTextKey("Please download the necessary content.");
    _packageSize->SetText(FormatByteSize(size, 1, true));
    _progressBar->Hide();
    _startDownloadButton->Show();
    co_await Tapped(*this, *_startDownloadButton);
}

void DownloadUi::ShowProgress(int64_t size, float done) {
    _message->SetTextKey(done < 1 ? "Preparing the download..." : "Download complete.");
    // Each size finds its own unit: half of 1.50mb reads "768.00kb of 1.50mb".
    _packageSize->SetText(
        _texts->Format("{0} of {1}", FormatByteSize(size, done, true), FormatByteSize(size, 1, true)));
    _progressBar->Show();
    _progressBar->SetValue(done);
    _startDownloadButton->Hide();
}

}  // namespace Orvex
