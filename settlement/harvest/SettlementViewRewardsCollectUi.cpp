#include "settlement/harvest/SettlementViewRewardsCollectUi.h"

#include "app/screens/Tapped.h"
#include "economy/Goods.h"
#include "engine/ui/Tweens.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "services/inventory/Currency.h"

namespace Orvex {

void SettlementViewRewardsCollectUi::OnCreate() { _panel->Hide(); }

void SettlementViewRewardsCollectUi::Show(const std::string& title, const std::string& picture,
                                          const Inventory::RewardsProto& rewards, int cards) {
    _title->SetTextKey(title);
    _picture->SetIcon(picture);
    struct Given {
        std::string icon;
        int amount;
    };
    std::vector<Given> given;
    for (const Good& good : AllGoods()) given.push_back({good.icon, Amount(rewards.currencies(), good.type)});
    given.push_back({"xp", rewards.xp()});
    given.push_back({"card", cards});
    std::erase_if(given, [](const Given& line) { return line.amount <= 0; });
    _amounts->Show(!given.empty());
    _amounts->Show<Label>(given.size(), [&](Label& label, size_t i) {
        label.SetStyle("tally");
        label.SetIcon(given[i].icon);
        label.SetText("+" + NumberText(given[i].amount));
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
