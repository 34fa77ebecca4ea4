#pragma once

#include "app/screens/Screen.h"

namespace Orvex {

class NewsApi;

// Ways from the map to what else there is.
class WorldMenu : public Screen {
    void OnCreate() override;

    Slot<Button> _newsButton{this, "newsButton"}, _nameButton{this, "nameButton"},
        _backpackButton{this, "backpackButton"}, _shopButton{this, "shopButton"};
};

// The newest post of the inbox.
class NewsSheet : public Screen {
    void OnCreate() override;
    Task<> ReadNews();

    Slot<Label> _title{this, "title"}, _text{this, "text"};
    Slot<Button> _backButton{this, "backButton"};
    Inject<NewsApi> _newsApi;
};

}  // namespace Orvex
