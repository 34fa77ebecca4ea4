#include "settlement/harvest/SettlementViewRewardsCollectUi.h"

#include "app/screens/Tapped.h"
#include "economy/Goods.h"
#include "engine/ui/Tweens.h"
#include "services/inventory/Currency.h"

namespace Orvex {

void SettlementViewRewardsCollectUi::OnCreate() { _panel->Hide(); }

void SettlementViewRewardsCollectUi::Show(const std::string& title, const std::string& picture,
                                          const Resource::CurrencyProto& amounts) {
    _title->SetTextKey(title);
    _picture->SetIcon(picture);
    std::vector<const Good*> given;
    for (const Good& good : AllGoods())
        if (Amount(amounts, good.type) > 0) given.push_back(&good);
    _amounts->Show(!given.empty());
    _amounts->Show<Label>(given.size(), [&](Label& label, size_t i) {
        label.SetStyle("tally");
        label.SetIcon(given[i]->icon);
        label.SetText("+" + NumberText(Amount(amounts, given[i]->type)));
    });
}

Task<SettlementViewRewardsCollectUi::Answer> SettlementViewRewardsCollectUi::Ask(bool canCollectAll) {
    _collectAllButton->Show(canCollectAll);
    _panel->Show();
    _panel->SetAlpha(0);
    Fade(*_panel, 1, 0.25f);
    const Button* answer = co_await Tapped(*this, *_collectButton, *_collectAllButton);
    _panel->Hide();
    co_return answer == _collectAllButton.Get() ? AllCollected : Collected;
}

}  // namespace Orvex
