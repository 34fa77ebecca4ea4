#pragma once

#include "quests/trade/TradingMenu.h"

namespace Orvex {

// A card on a table where nothing is traded yet: a tap lays it down, the next one takes it back.
class IntroTutorialResourceTradingCard : public ResourceTradingCard {
public:
    int CardsGained = 0;
    bool IsInTrade() const { return _isInTrade; }
    void SetResource(const char* icon) {
        _icon = icon;
        Refresh();
    }

    void OnCreate() override {
        ResourceTradingCard::OnCreate();
        for (auto* button : {&addButton, &removeButton})
            (*button)->Clicked.Add(*this, [this] {
                _isInTrade = !_isInTrade;
                Refresh();
            });
        Refresh();
    }

private:
    void Refresh() { Show(_icon, _isInTrade, "", true); }
    const char* _icon = "";
    bool _isInTrade = false;
};

}  // namespace Orvex
