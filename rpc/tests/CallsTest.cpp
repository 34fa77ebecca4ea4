#include <gtest/gtest.h>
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
#include "protocol/platform/GameMasterRpc.pb.h"
#include "protocol/platform/Inventory.pb.h"
#include "protocol/platform/Localization.pb.h"
#include "protocol/platform/LoginActions.pb.h"
#include "protocol/platform/Notifications.pb.h"
#include "protocol/platform/Ping.pb.h"
#include "protocol/platform/Proxy.pb.h"
#include "protocol/platform/Warnings.pb.h"
#include "protocol/platform/WebToken.pb.h"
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
#include "protocol/social/Social.pb.h"
#include "protocol/social/SocialNotificationClient.pb.h"
#include "protocol/social/SocialV2.pb.h"
#include "protocol/telemetry/ClientTelemetryPlatform.pb.h"
#include "protocol/telemetry/ClientTelemetrySettings.pb.h"
#include "protocol/world/Mapobjectrpc.pb.h"
#include "protocol/world/StrategyMap.pb.h"

#include "engine/core/Owner.h"
#include "rpc/Calls.h"
#include "rpc/ChatActions.h"
#include "rpc/GameActions.h"
#include "rpc/SocialActions.h"

namespace Orvex {
namespace {

template <auto Id>
concept Called = requires {
    typename CallOf<Id>::Request;
};

// Rows of one enumeration: their messages exist, and what they count as success are results of the reply.
template <class Enum, int First, int... Offset>
int CheckRows(std::integer_sequence<int, Offset...>) {
    int rows = 0;
    const auto check = [&]<int Number>() {
        constexpr Enum kId{Number};
        if constexpr (Called<kId>) {
            ++rows;
            EXPECT_FALSE(EnumName(kId).empty());
            EXPECT_TRUE(RequestOf<kId>::descriptor());
            const auto* result = ReplyOf<kId>::descriptor()->FindFieldByName("result");
            for (const int also : CallOf<kId>::template kAlsoSuccess<ReplyOf<kId>>)
                EXPECT_TRUE(also == kAnyResult || result->enum_type()->FindValueByNumber(also))
                    << EnumName(kId);
        }
    };
    (check.template operator()<First + Offset>(), ...);
    return rows;
}

TEST(Calls, HaveMessagesForEveryRow) {
    EXPECT_GT((CheckRows<Method, 0>(std::make_integer_sequence<int, 700>())), 100);
    EXPECT_GT((CheckRows<PlatformClientAction, 5000>(std::make_integer_sequence<int, 50>())), 5);
    EXPECT_GT((CheckRows<SocialAction, 10000>(std::make_integer_sequence<int, 110>())), 20);
    EXPECT_GT((CheckRows<SocialAction, 20000>(std::make_integer_sequence<int, 20>())), 9);
}

TEST(Calls, AreLabelledByName) {
    EXPECT_EQ(EnumText(Method::SETTLEMENT_UPDATE), "SETTLEMENT_UPDATE");
    EXPECT_EQ(int(Method::SETTLEMENT_UPDATE), 999);
    EXPECT_EQ(EnumEntries(Method()).size(), 336u);
    EXPECT_EQ(EnumText(PlatformClientAction(5004)), "DOWNLOAD_GAME_MASTER_TEMPLATES");
    EXPECT_EQ(EnumText(Method(1000)), "1000");
}

}  // namespace
}  // namespace Orvex
