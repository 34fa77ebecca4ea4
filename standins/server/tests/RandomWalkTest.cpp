/*
 * Sends thousands of requests with random contents to the server and checks that its records still
 * hold together. Walk collects the calls, Try fills and sends one, and Fill and IdFor make the
 * contents plausible enough for many to succeed. Balances must not fall below zero, and a refusal
 * must leave the world as it was. At the end a client that learned of changes only through Refresh
 * has to hold the same records as the server.
 */
#include <random>

#include "protocol/platform/Inventory.pb.h"
#include "protocol/platform/Wallet.pb.h"
#include "rpc/calls/Platform.h"
#include "rpc/tests/EachCall.h"
#include "services/inventory/Currency.h"
#include "services/inventory/Holdings.h"
#include "standins/server/tests/SettledWorld.h"

namespace Orvex::StandIns {
namespace {

using namespace google::protobuf;
using namespace Inventory;
using enum Rpc::Method;

// Asks for anything, mostly with ids that exist, and watches that the books stay right.
struct RandomWalkTest : SettledWorld {
    // The seed is fixed and Draw takes a plain remainder, so the sequence of numbers is the same
    // on every platform.
    std::mt19937 random{7};
    Holdings known;  // by a client that refreshes now and then
    int64_t position = 0;
    std::set<std::string> succeeded;

    // Gives 0 to count - 1, and 0 for a count of 0, which also keeps the remainder from dividing
    // by zero. Any still needs a list with something in it.
    int Draw(int count) { return int(random() % unsigned(std::max(1, count))); }
    const auto& Any(const auto& list) { return *std::next(list.begin(), Draw(int(list.size()))); }

    // Chooses by what the field's name contains, so the order of the questions matters: card_uid
    // also contains uid and card and has to come first. One id in twenty names nothing.
    std::string IdFor(const std::string& field) {
        const auto names = [&](const char* part) { return field.find(part) != field.npos; };
        if (Draw(20) == 0) return "none";
        if (names("card_uid")) {
            const auto cards = player.All<CardItemProto>();
            return cards.empty() ? "" : Any(cards)->uid();
        }
        if (names("uid")) {
            const auto letters = player.All<PrivateMessageProto>();
            return letters.empty() ? "" : Any(letters)->uid();
        }
        if (names("card")) return Any(world.Rules().card()).id();
        if (names("quest")) return Any(world.Rules().quest()).id();
        if (names("item")) return Any(world.Rules().store_item()).id();
        if (names("npc")) return Any(world.Rules().npc()).id();
        if (names("offer")) return Any(world.Rules().npc_trade()).id();
        // The home town two times in three, so that calls often meet in the same place.
        if (names("poi") || names("settlement"))
            return Draw(3) ? town : Any(world.State().map_objects()).first;
        return Any(world.State().map_objects()).first;
    }
    // Sets fields through reflection and goes down into nested messages. Maps are left out, one
    // other field in eight is skipped, and a repeated field gets a single element. Types without a
    // branch here, such as 64-bit integers, stay unset.
    void Fill(Message& message) {
        const Reflection& access = *message.GetReflection();
        for (int i = 0; i < message.GetDescriptor()->field_count(); ++i) {
            const FieldDescriptor* field = message.GetDescriptor()->field(i);
            if (field->is_map() || Draw(8) == 0) continue;
            const bool list = field->is_repeated();
            // Numbers are 0 to 12 three times in four, which covers dice and small counts, and
            // otherwise 0, 100, 200 or 300.
            const auto set = [&](auto one, auto more, auto value) {
                list ? (access.*more)(&message, field, value) : (access.*one)(&message, field, value);
            };
            if (field->cpp_type() == FieldDescriptor::CPPTYPE_STRING) {
                set(&Reflection::SetString, &Reflection::AddString, IdFor(field->name()));
            } else if (field->cpp_type() == FieldDescriptor::CPPTYPE_INT32) {
                set(&Reflection::SetInt32, &Reflection::AddInt32, Draw(4) ? Draw(13) : 100 * Draw(4));
            } else if (field->cpp_type() == FieldDescriptor::CPPTYPE_BOOL) {
                set(&Reflection::SetBool, &Reflection::AddBool, Draw(4) == 0);
            } else if (field->cpp_type() == FieldDescriptor::CPPTYPE_ENUM) {
                const auto* type = field->enum_type();
                set(&Reflection::SetEnumValue, &Reflection::AddEnumValue,
                    type->value(Draw(type->value_count()))->number());
            } else if (field->cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE) {
                Message& part =
                    list ? *access.AddMessage(&message, field) : *access.MutableMessage(&message, field);
                // Coordinates made of random numbers would often miss the town, so plots and tiles
                // are taken from it.
                if (auto* plot = dynamic_cast<Coordinates::HexVertIndexProto*>(&part))
                    *plot = Any(Town().plots()).value().index();
                else if (auto* tile = dynamic_cast<Coordinates::HexFaceIndexProto*>(&part))
                    *tile = Any(Town().tiles()).value().index();
                else
                    Fill(part);
            }
        }
    }

    // All that a refusal must leave alone.
    std::string Books() const {
        // Works on a copy, so that what a refused call may still move can be cleared without
        // touching the world.
        World state = world.State();
        state.clear_last_id();
        state.clear_last_change();
        state.clear_chance();
        return MessageBytes(state);
    }
    void Refresh() {
        // Asks for what changed since position and then moves it on; the next delta begins where
        // this one ended.
        const auto delta = Ask<PlatformClientAction::GET_INVENTORY>([&](auto& request) {
                               request.set_timestamp_millis(position);
                           }).inventory_delta();
        known.Apply(delta);
        position = delta.new_timestamp();
    }
    template <class Record>
    void Compare() {
        // Both sides must have equally many records, in the same order.
        const auto same = [](const Message& a, const Message* b) { return MessageEqual()(a, *b); };
        EXPECT_TRUE(std::ranges::equal(known.All<Record>(), player.All<Record>(), same))
            << Record::descriptor()->name();
    }
    template <class... Records>
    void CompareHoldings() {
        (Compare<Records>(), ...);
    }

    template <auto Id>
    void Try() {
        RequestOf<Id> request;
        Fill(request);
        const bool watched = Draw(4) == 0;
        const std::string before = watched ? Books() : "";
        const ReplyOf<Id> reply = Ask<Id>(request);
        const int result =
            reply.GetReflection()->GetEnumValue(reply, reply.GetDescriptor()->FindFieldByName("result"));
        // Results other than 1 can be successes too: a call lists them, or names kAnyResult to
        // accept whatever comes.
        const std::initializer_list<int> also = CallOf<Id>::template kAlsoSuccess<ReplyOf<Id>>;
        // Two refusals count all the same.
        const bool kept = (Id == TRADE_NPC_OFFER && result == Npc::TradeNpcOfferResponseProto::REJECTED) ||
                          Id == COLLECT_FORFEITING_REWARDS;
        if (result == 1 || std::ranges::count(also, result) || std::ranges::count(also, kAnyResult)) {
            succeeded.insert(EnumText(Id));
        } else if (watched && !kept) {
            // Compared as a bool, so that a failure prints the request and not two serialised
            // worlds.
            ASSERT_EQ(Books() == before, true) << EnumText(Id) << " {" << request.ShortDebugString() << "}";
        }
        for (int type = 1; type < Resource::ResourceType_ARRAYSIZE; ++type)
            ASSERT_GE(Amount(Balances(), Resource::ResourceType(type)), 0) << EnumText(Id);
        if (Draw(10) == 0) Refresh();
    }
    // All of the game's calls that the server has a rule for, but beginning anew.
    void Walk(int steps) {
        std::vector<void (RandomWalkTest::*)()> calls;
        // Try looks its result up by name, so calls whose reply has none are dropped at compile
        // time; those without a rule are dropped at run time.
        ForEachCall<Rpc::Method>([&]<Rpc::Method Id>() {
            if constexpr (Id != RESET_PLAYER && requires(ReplyOf<Id> reply) { reply.result(); })
                if (FindAction(Id)) calls.push_back(&RandomWalkTest::Try<Id>);
        });
        // An ASSERT in Try leaves only Try, so the loop has to look for a fatal failure itself.
        for (int i = 0; i < steps && !HasFatalFailure(); ++i) {
            (this->*Any(calls))();
            // Up to 1199 seconds and some 600 on average, so 5000 steps cover about 35 days of
            // cooldowns and daily limits.
            now += Draw(1200) * 1000;
            if (Draw(40) == 0) player.GiveLoot("old-hand");
            if (Draw(20) == 0) Populate(world, kHome);
        }
    }
};

TEST_F(RandomWalkTest, InventoryBalancesAndWorldAgree) {
    Walk(5000);
    // Without this the client would lack whatever changed since its latest refresh, and the
    // comparison would fail.
    Refresh();
    CompareHoldings<
        CardItemProto, PlayerStatsProto, QuestStatusProto, HarvestedPoiProto, AvatarProto,
        Rpc::BuildingMeterProto, Rpc::BuildingTimestampProto, CatalogCardProto, TreasureMapProto,
        ParkTilesVisitedProto, RedeemedPostRewardProto, MinigameHighScoreProto, NpcFriendshipProto,
        Rpc::PersonalSettlementProto, CompletedQuestProto, TrackedBuildingSettlementProto,
        AchievementStatusProto, PlayerBoostProto, PrivateMessageProto, Safety::DismissedWarningProto,
        PurchasedItemsProto, ForfeitingRewardsProto, DailyStatsProto, DailyChoicesProto, PersonalTotemProto,
        Rpc::SoloSettlementProto, PersonalParkPlayTileContainerProto, ClientUiUnlockInventoryProto,
        ClothingItemProto, TradeBoxProto, Badge::BannerProto, SettlementsDiscoveredProto>();
    // A walk that is refused everywhere would show nothing.
    EXPECT_GT(succeeded.size(), 50u) << testing::PrintToString(succeeded);
}

}  // namespace
}  // namespace Orvex::StandIns
