#pragma once

#include "app/screens/Screen.h"

namespace Orvex {

class NewsApi;

// Stands where the map will be: the newest post of the inbox.
class WorldPlaceholder : public Screen {
    void OnCreate() override;
    void OnOpen(const OpenScreenSignal&) override { ReadNews(); }
    Task<> ReadNews();

    Slot<Label> _title{this, "title"}, _text{this, "text"};
    Slot<Button> _newsButton{this, "newsButton"}, _backButton{this, "backButton"};
    Inject<NewsApi> _newsApi;
};

}  // namespace Orvex
