#pragma once

#include "social/web/WebView.h"

namespace Orvex::StandIns {

// Web pages in a real browser. That is a library of its own, which the first page loads: a game without it
// starts and plays as ever.
class WebViews : public IWebViews {
public:
    static bool AreThere();
    WebView& Create(Node& parent) override;
};

}  // namespace Orvex::StandIns
