/*
 * Checks the message helpers on encodings written out in hex: what parsing accepts, repairs or
 * refuses, which bytes are written back, and how messages are merged, compared, copied and
 * searched for fields. Bytes turns the hex into raw bytes, and Parsed builds a message from it.
 */
#include "runtime/messages/Message.h"

#include <gtest/gtest.h>

#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/player/Card.pb.h"

namespace Orvex {
namespace {

using Card::CardProto;
using Gmt::FeatureConfigProto;

std::string Bytes(std::string_view hex) {
    std::string bytes;
    // Takes two digits and skips the space behind them; an empty text gives no bytes.
    for (std::size_t i = 0; i + 1 < hex.size(); i += 3)
        bytes += static_cast<char>(std::stoi(std::string(hex.substr(i, 2)), nullptr, 16));
    return bytes;
}

template <class T>
T Parsed(std::string_view hex) {
    // Hex that cannot be parsed fails the test, which then goes on with an empty message.
    auto message = ParseMessage<T>(Bytes(hex));
    EXPECT_TRUE(message) << hex;
    return message.value_or(T());
}

TEST(MessageTest, ReadsAndWritesByTheConventionsOfTheWire) {
    const Message& card = CardProto::default_instance();
    const Message& features = FeatureConfigProto::default_instance();
    // A key byte is the field number times 8 plus the wire type: 4A is 74, so field 9 with type 2,
    // a length and its bytes. In the broken text C3 lacks its second byte and becomes EF BF BD, so
    // the length grows from 3 to 5.
    const struct {
        const char* rule;
        const Message& type;
        const char *read, *written;
    } kCases[] = {
        {"defaults are not written", card, "08 00 12 00 28 00", ""},
        {"a set one-of member is written, even when empty", card, "4A 00", "4A 00"},
        {"a set one-of member is written, even when 0", card, "50 00", "50 00"},
        {"the later one-of member replaces the earlier", card, "4A 01 61 60 05", "60 05"},
        {"numbers are read packed and single, in order", card, "68 03 6A 02 01 02 68 05",
         "6A 04 03 01 02 05"},
        {"the last of two texts counts", card, "12 01 61 12 01 62", "12 01 62"},
        {"two occurrences of a message merge", card, "3A 02 10 01 3A 02 0A 00", "3A 04 0A 00 10 01"},
        {"a number without a name is kept", card, "08 63", "08 63"},
        {"an unknown field is dropped", card, "08 01 A2 06 01 61", "08 01"},
        {"a known number of another wire type is dropped", card, "08 01 10 05", "08 01"},
        {"the last map entry of a key counts", features, "0A 05 0A 01 61 10 01 0A 05 0A 01 61 10 02",
         "0A 05 0A 01 61 10 02"},
        {"a map entry without value holds the default", features, "0A 03 0A 01 61", "0A 05 0A 01 61 10 00"},
        {"map entries are written in order of their keys", features,
         "0A 05 0A 01 62 10 01 0A 05 0A 01 61 10 02", "0A 05 0A 01 61 10 02 0A 05 0A 01 62 10 01"},
        {"a broken text is repaired, the rest is kept", card, "08 01 12 03 61 C3 28 1A 01 62",
         "08 01 12 05 61 EF BF BD 28 1A 01 62"},
        {"a broken key inside a map entry too", features, "0A 05 0A 01 FF 10 02",
         "0A 07 0A 03 EF BF BD 10 02"},
    };
    for (const auto& row : kCases) {
        // Makes an empty message of the row's own type, so one loop serves both types.
        std::unique_ptr<Message> message(row.type.New());
        EXPECT_TRUE(ParseMessage(Bytes(row.read), *message)) << row.rule;
        EXPECT_EQ(MessageBytes(*message), Bytes(row.written)) << row.rule;
    }
}

TEST(MessageTest, RefusesWhatIsNoEncodingAsAWhole) {
    // In order: a text shorter than its length, wire type 7, which does not exist, a length near 4
    // GB, a repairable text before one that is cut off, and a key without a value.
    for (const char* hex :
         {"08 01 12 05 61", "08 01 0F", "08 01 12 FF FF FF FF 0F 61", "12 01 FF 1A 05 61", "08"}) {
        CardProto card;
        card.set_id("old");
        EXPECT_FALSE(ParseMessage(Bytes(hex), card)) << hex;
        // Neither the old id nor the fields read before the error remain.
        EXPECT_EQ(card.ByteSizeLong(), 0u) << hex;
    }
}

TEST(MessageTest, MergesWhatTheSourceHolds) {
    auto target = Parsed<CardProto>("08 01 12 01 61 3A 02 10 01 4A 01 62 6A 01 01");
    // The nested messages merge, the number lists are joined, and the one-of takes the source's
    // member although its value is 0. Fields the source lacks keep the target's value.
    target.MergeFrom(Parsed<CardProto>("1A 01 63 3A 02 0A 00 50 00 6A 01 02"));
    EXPECT_EQ(MessageBytes(target), Bytes("08 01 12 01 61 1A 01 63 3A 04 0A 00 10 01 50 00 6A 02 01 02"));
}

TEST(MessageTest, ComparesByValue) {
    const auto ab = Parsed<FeatureConfigProto>("0A 05 0A 01 61 10 01 0A 05 0A 01 62 10 02");
    const auto ba = Parsed<FeatureConfigProto>("0A 05 0A 01 62 10 02 0A 05 0A 01 61 10 01");
    EXPECT_TRUE(MessageEqual()(ab, ba));
    // The order in which map entries arrived must not count, for equal messages need equal hashes.
    EXPECT_EQ(MessageHash()(ab), MessageHash()(ba));

    const CardProto empty;
    EXPECT_FALSE(MessageEqual()(empty, Parsed<CardProto>("3A 00")))
        << "an empty message is not an absent one";
    EXPECT_FALSE(MessageEqual()(empty, Parsed<CardProto>("4A 00"))) << "the case of a one-of counts";
    EXPECT_FALSE(MessageEqual()(Parsed<CardProto>("6A 02 01 02"), Parsed<CardProto>("6A 02 02 01")));
    // Messages of different types are unequal, even when both are empty.
    EXPECT_FALSE(MessageEqual()(empty, FeatureConfigProto()));

    std::unique_ptr<Message> copy = CloneMessage(ab);
    EXPECT_TRUE(MessageEqual()(*copy, ab));
}

TEST(MessageTest, FindsFieldsByTheirStatedNames) {
    const Gmt::GamePropertiesProto settings;
    const struct {
        const char* name;
        int number;
    } kFields[] = {{"PoiRadius", 21}, {"DEPRECATEDExchangeRate", 2}, {"TransferableCardTypeLevels", 50}};
    for (const auto& [name, number] : kFields) {
        const auto* field = FindField(settings, name);
        ASSERT_TRUE(field) << name;
        EXPECT_EQ(field->number(), number);
    }
    // A name must match in full and in case; a mere beginning of one finds nothing.
    for (const char* name : {"", "poiRadius", "Poi", "PoiRadiu5"})
        EXPECT_FALSE(FindField(settings, name)) << name;
}

}  // namespace
}  // namespace Orvex
