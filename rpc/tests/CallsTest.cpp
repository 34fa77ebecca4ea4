/*
 * Checks the tables that describe the calls to four services. CheckRows walks one table and asks
 * each row for its request, its reply and the results it counts as success; the tests then hold
 * row counts and names to expected values. The protocol headers are needed though the tests name
 * none of their messages: CheckRows compiles only when the messages of each row are complete
 * types.
 */
#include <google/protobuf/empty.pb.h>
#include <gtest/gtest.h>

#include "protocol/chat/ChatActionsCommon.pb.h"
#include "protocol/chat/ChatModerationActions.pb.h"
#include "protocol/chat/ChatProxyActions.pb.h"
#include "protocol/chat/PrivateGroupChatActions.pb.h"
#include "protocol/chat/PublicGroupChatActions.pb.h"
#include "protocol/platform/GameMasterRpc.pb.h"
#include "protocol/platform/Inventory.pb.h"
#include "protocol/platform/LoginActions.pb.h"
#include "protocol/platform/Notifications.pb.h"
#include "protocol/platform/Ping.pb.h"
#include "protocol/platform/Proxy.pb.h"
#include "protocol/platform/Wallet.pb.h"
#include "protocol/platform/Warnings.pb.h"
#include "protocol/platform/WebToken.pb.h"
#include "protocol/social/Social.pb.h"
#include "protocol/social/SocialNotificationClient.pb.h"
#include "protocol/social/SocialV2.pb.h"
#include "protocol/telemetry/ClientTelemetryPlatform.pb.h"
#include "protocol/telemetry/ClientTelemetrySettings.pb.h"
#include "rpc/GameActions.h"
#include "rpc/calls/Chat.h"
#include "rpc/calls/Platform.h"
#include "rpc/calls/Social.h"
#include "rpc/tests/EachCall.h"

namespace Orvex {
namespace {

// The messages of its rows exist, and what they count as success are results of the reply.
template <class Service>
int CheckRows() {
    int rows = 0;
    ForEachCall<Service>([&]<Service Id>() {
        ++rows;
        EXPECT_TRUE(RequestOf<Id>::descriptor());
        const auto& reply = *ReplyOf<Id>::descriptor();
        const auto* result = reply.FindFieldByName("result");
        if (!result) result = reply.FindFieldByName("status");
        // kAnyResult has to be tested first: a reply with neither field leaves result null, and
        // then there is no enum to look into.
        for (const int also : CallOf<Id>::template kAlsoSuccess<ReplyOf<Id>>)
            EXPECT_TRUE(also == kAnyResult || result->enum_type()->FindValueByNumber(also)) << EnumName(Id);
    });
    return rows;
}

TEST(Calls, HaveMessagesForEveryRow) {
    // A table that came out empty would pass every check above, so a least number of rows is asked
    // for.
    EXPECT_GT(CheckRows<Method>(), 130);
    EXPECT_GT(CheckRows<PlatformClientAction>(), 10);
    EXPECT_GT(CheckRows<SocialAction>(), 35);
    EXPECT_GT(CheckRows<ChatAction>(), 15);
}

TEST(Calls, AreLabelledByName) {
    EXPECT_EQ(EnumText(Method::SETTLEMENT_UPDATE), "SETTLEMENT_UPDATE");
    EXPECT_EQ(int(Method::SETTLEMENT_UPDATE), 999);
    EXPECT_EQ(EnumEntries(Method()).size(), 336u);
    EXPECT_EQ(EnumText(PlatformClientAction(5004)), "DOWNLOAD_GAME_MASTER_TEMPLATES");
    // No method has this number, so its digits stand in for a name.
    EXPECT_EQ(EnumText(Method(1000)), "1000");
}

}  // namespace
}  // namespace Orvex
