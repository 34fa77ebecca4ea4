/*
 * Shows the player's balance of one resource as a number and keeps it current. Follow and OnEnable
 * set it at once from the inventory, while each currency signal lets it run to the new number in
 * 0.3 seconds. Both ways end in Count, which keeps the number last aimed at in _shown.
 */
#include "economy/widgets/CurrencyLabel.h"

#include <nlohmann/json.hpp>

#include "economy/Goods.h"
#include "engine/text/EnumNames.h"
#include "protocol/inventory/Resource.pb.h"
#include "services/inventory/Currency.h"
#include "services/inventory/PlayerInventoryUpdate.h"

namespace Orvex {

void CurrencyLabel::Configure(const nlohmann::json& look) {
    Label::Configure(look);
    if (const auto type = ParseEnum<Resource::ResourceType>(look.value("resource", ""))) Follow(*type);
}

void CurrencyLabel::Follow(Resource::ResourceType type) {
    _type = type;
    // The layout can name a resource before the inventory is there; OnEnable counts then.
    if (_inventory.Get()) Count(_inventory->Balances(), 0);
}

void CurrencyLabel::OnEnable() {
    On<PlatformApiCurrencySignal>(
        [this](const PlatformApiCurrencySignal& signal) { Count(signal.Balances, 0.3f); });
    Count(_inventory->Balances(), 0);
}

void CurrencyLabel::Count(const Resource::CurrencyProto& balances, float seconds) {
    const Good* good = GoodOf(_type);
    int count = good ? Shown(*good, balances) : 0;
    if (good && IsInPieces(good->type) && DisplayTokenPercent)
        count = Amount(balances, _type) % kPiecesPerCard;
    // Replaces the number from above, so that either kind of ticket shows the sum of both.
    if (_type == Resource::FABLED || _type == Resource::FABLED_TIMED)
        count = Amount(balances, Resource::FABLED) + Amount(balances, Resource::FABLED_TIMED);
    // An animation already on its way to this number goes on undisturbed.
    if (count == _shown) return;
    const int before = std::exchange(_shown, count);
    _counting.Kill();
    // Below zero nothing has been shown yet, so there is no number to count from.
    if (before < 0 || seconds <= 0) return SetText(NumberText(count));
    _counting = Animate(*this, float(before), float(count), seconds,
                        [this](float number) { SetText(NumberText(int(std::lround(number)))); });
    _counting.SetUnscaled();
}

}  // namespace Orvex
