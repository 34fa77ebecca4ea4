#include "progression/profile/PreferredResource.h"

#include "economy/Goods.h"
#include "protocol/economy/TradingRpc.pb.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/player/ClientEntity.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "services/player/PlayerApi.h"
#include "services/social/TradeboxApi.h"

namespace Orvex {

using Resource::ResourceType;

static constexpr ResourceType kResources[] = {Resource::GRAIN, Resource::LUMBER, Resource::WOOL,
                                              Resource::BRICK, Resource::ORE};

ResourceType PreferredResource::Of(const Core::ClientPlayerProto& player) {
    return player.preferred_resource() ? player.preferred_resource() : Resource::LUMBER;
}

void PreferredResource::Mark(ResourceType chosen) {
    _resources->Show<Button>(std::size(kResources), [&](Button& button, size_t i) {
        button.SetStyle(kResources[i] == chosen ? "button square picked" : "button square");
        button.SetIcon(GoodOf(kResources[i])->icon);
    });
}

Task<> PreferredResource::Run() {
    const ResourceType before = Of(_players->Player());
    ResourceType chosen = before;
    Mark(chosen);
    const auto buttons = _resources->Host().GetAllInChildren<Button>();
    for (size_t i = 0; i < buttons.size(); ++i)
        buttons[i]->Clicked.Add(*this, [this, &chosen, i] { Mark(chosen = kResources[i]); });
    co_await Choice(*_closeButton);
    for (Button* button : buttons) button->Clicked.Clear();
    if (chosen == before) co_return;
    _closeButton->SetInteractable(false);
    const auto reply = co_await _trades->SetPreferredResource(chosen);
    if (reply.Success()) co_await _players->GetPlayer();
}

}  // namespace Orvex
