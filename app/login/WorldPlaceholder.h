#pragma once

#include "app/screens/Screen.h"

namespace Orvex {

class NewsApi;
class PlayerApi;

// Stands where the map will be: the newest post of the inbox.
class WorldPlaceholder : public Screen {
    void OnCreate() override;
    void OnOpen(const OpenScreenSignal&) override;
    Task<> ReadNews();

    Slot<Label> _title{this, "title"}, _text{this, "text"};
    Slot<Button> _newsButton{this, "newsButton"}, _backButton{this, "backButton"},
        _nameButton{this, "nameButton"};
    Inject<NewsApi> _newsApi;
    Inject<PlayerApi> _playerApi;
};

}  // namespace Orvex
