/*
 * Turns a service's table of calls into one templated call per row, so that a test can reach the
 * types that belong to each row. The table is constexpr, which lets its entries serve as template
 * arguments, and an index sequence spells out the rows. The body of act is instantiated for each
 * of them, so the messages it uses must be complete types.
 */
#pragma once

#include "protocol/chat/ChatRpc.pb.h"
#include "protocol/economy/TradingRpc.pb.h"
#include "protocol/gamemaster/FactionRpc.pb.h"
#include "protocol/gamemaster/GmtRpc.pb.h"
#include "protocol/gamemaster/HexBuildingRpc.pb.h"
#include "protocol/gamemaster/HexLevelRpc.pb.h"
#include "protocol/inventory/CardActions.pb.h"
#include "protocol/inventory/HarvestActions.pb.h"
#include "protocol/inventory/Loot.pb.h"
#include "protocol/inventory/MinigameActions.pb.h"
#include "protocol/inventory/PurchaseActions.pb.h"
#include "protocol/inventory/TreasureMapActions.pb.h"
#include "protocol/platform/Localization.pb.h"
#include "protocol/player/FabledHarvestRpc.pb.h"
#include "protocol/player/PlayerDebugRpc.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/player/SettingsRpc.pb.h"
#include "protocol/player/Totem.pb.h"
#include "protocol/progression/BadgeRpc.pb.h"
#include "protocol/progression/SeasonRpc.pb.h"
#include "protocol/quests/EventRpc.pb.h"
#include "protocol/quests/NpcRpc.pb.h"
#include "protocol/quests/QuestRpc.pb.h"
#include "protocol/settlement/HexSettlementRpc.pb.h"
#include "protocol/social/PlayerNotificationSettings.pb.h"
#include "protocol/world/Mapobjectrpc.pb.h"
#include "protocol/world/StrategyMap.pb.h"
#include "rpc/calls/Game.h"

namespace Orvex {

// Goes through all that the client asks of a service. Above are the messages of the game's own calls.
//   ForEachCall<Method>([]<Method Id>() { ... });
template <class Service>
void ForEachCall(auto act) {
    constexpr auto kCalls = CallsOf(Service());
    // Rows come in table order, since a comma fold runs left to right, and share one act, so what
    // it counts adds up. Id can't be deduced, hence the explicit operator().
    const auto actAll = [&]<size_t... Row>(std::index_sequence<Row...>) {
        (act.template operator()<kCalls[Row]>(), ...);
    };
    actAll(std::make_index_sequence<kCalls.size()>());
}

}  // namespace Orvex
