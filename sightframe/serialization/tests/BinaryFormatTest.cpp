/*
 * Checks the binary format against tables of bytes in typed.json and against small records made up
 * here. A value in the tables is a JSON object whose one key names its type: ToValue finds the
 * reader for that name, and As builds the C++ value. The good cases are written, read and written
 * again, and both results must match the table. Registered types and the length limit are shared
 * by all the tests, so the refusal of an unknown Yard.Lamp has to run before the test that
 * registers it.
 */
#include "sightframe/serialization/BinaryFormat.h"

#include <gtest/gtest.h>

#include "engine/device/Json.h"
#include "sightframe/serialization/tests/Hex.h"

using namespace Sightframe;
using nlohmann::json;

namespace {

enum class Colour : uint8_t { Red, Green };
constexpr std::string_view WireName(Colour) { return "Yard.Colour"; }

struct Lamp {
    // Green and a light of 1 are no zeros, which lets a test tell a field that was read as empty
    // from one left at its default.
    Colour colour = Colour::Green;
    std::optional<std::string> label;
    float light = 1;
    static constexpr std::string_view kName = "Yard.Lamp";
    // The same list serves writing and reading, as self is const or not according to what is
    // passed.
    static void Fields(auto field, auto& self) {
        field("colour", self.colour);
        field("label", self.label);
        field("light", self.light);
    }
};
struct Street {
    std::vector<Lamp> lamps;
    static constexpr std::string_view kName = "Yard.Street";
    static void Fields(auto field, auto& self) { field("lamps", self.lamps); }
};
// Stays unregistered throughout: it can be written as itself, but not from inside a Value.
struct Dark {
    static constexpr std::string_view kName = "Yard.Dark";
    static void Fields(auto, auto&) {}
};

// Declared ahead because As calls it for nested values, while its readers call As in turn.
Value ToValue(const json& item);

// Picks the way to build T while compiling. Strings have an allocator_type too, so they are kept
// out of the branch for lists and end in the last one.
template <class T>
T As(const json& value) {
    if constexpr (std::is_same_v<T, Value>) {
        return ToValue(value);
    } else if constexpr (std::is_same_v<T, Guid>) {
        return *Guid::Parse(value.get<std::string>());
    } else if constexpr (std::is_same_v<T, std::optional<std::string>>) {
        return value.is_null() ? T() : T(value.get<std::string>());
    } else if constexpr (requires { T::length(); }) {
        T vector{};
        for (int i = 0; i < T::length(); ++i) vector[i] = value[size_t(i)];
        return vector;
    } else if constexpr (!std::is_same_v<T, std::string> && requires { typename T::allocator_type; }) {
        T elements;
        for (const json& element : value) elements.push_back(As<typename T::value_type>(element));
        return elements;
    } else {
        return value.get<T>();
    }
}

template <class... T>
auto ReadersOf() {
    // The keys come from Body<T>::Name(), so the tables have to spell the types as the format
    // does.
    return std::map<std::string, Value (*)(const json&), std::less<>>{
        {std::string(Body<T>::Name()), [](const json& value) { return Value(As<T>(value)); }}...};
}

Value ToValue(const json& item) {
    // Built once, at the first call. A type that isn't listed makes at() throw, so a new type in
    // the tables needs its place here.
    static const auto kReaders =
        ReadersOf<bool, std::vector<bool>, uint8_t, int8_t, Bytes, int64_t, uint64_t, int32_t, uint32_t,
                  int16_t, uint16_t, float, double, Guid, glm::ivec2, glm::vec3, glm::quat, std::string,
                  std::vector<int32_t>, std::vector<glm::vec3>, std::vector<std::optional<std::string>>,
                  std::vector<Value>>();
    if (item.is_null()) return {};
    // For {"i32": 7} the key finds the reader of int32_t, which is then given the 7.
    return kReaders.at(item.begin().key())(item.begin().value());
}

// Empty if nothing was thrown. Exceptions of another kind pass through and fail the test.
std::string Failure(auto&& action) {
    try {
        action();
        return {};
    } catch (const StreamError& error) {
        return error.what();
    }
}

}  // namespace

TEST(BinaryFormatTest, EveryValueHasItsBytes) {
    const json cases = LoadJson("sightframe/serialization/tests/cases/typed.json");
    for (const json& example : cases["good"]) {
        const Bytes bytes = FromHex(example["bytes"]);
        EXPECT_EQ(ToHex(SerializeToArray(ToValue(example["value"]))), example["bytes"]) << example;
        BinaryDeserializer in(bytes);
        Value read;
        // Null has bytes as well, but Deserialize answers false for it.
        EXPECT_EQ(in.Deserialize(read), !example["value"].is_null());
        EXPECT_TRUE(in.Rest().empty());
        EXPECT_EQ(ToHex(SerializeToArray(read)), example["bytes"]) << example;
    }
    // These bytes can be read but needn't be what would be written, so both sides are compared
    // after writing.
    for (const json& example : cases["loose"])
        EXPECT_EQ(ToHex(SerializeToArray(*DeserializeFromArray<Value>(FromHex(example["bytes"])))),
                  ToHex(SerializeToArray(ToValue(example["value"]))))
            << example;
    for (const json& example : cases["broken"])
        EXPECT_EQ(Failure([&] { DeserializeFromArray<Value>(FromHex(example["bytes"])); }), example["says"])
            << example;
}

TEST(BinaryFormatTest, RecordsAreTheirFieldsInOrder) {
    // After the 01 come the length of the name, 9, the letters of Yard.Dark and 00 for no fields.
    EXPECT_EQ(ToHex(SerializeToArray(Dark())), "01 09 59 61 72 64 2E 44 61 72 6B 00");
    const Street street{{{}, {Colour::Red, "door", 0.5f}}};
    const Bytes bytes = SerializeToArray(street);
    const auto read = DeserializeFromArray<Street>(bytes);
    ASSERT_EQ(read->lamps.size(), 2);
    EXPECT_FALSE(read->lamps[0].label);
    EXPECT_EQ(read->lamps[1].label, "door");
    EXPECT_EQ(read->lamps[1].colour, Colour::Red);
    EXPECT_EQ(SerializeToArray(*read), bytes);

    // Their second kind costs a number each: of the lamp and of its colour, label and light.
    const size_t one = SerializeToArray(Street{{{}}}).size();
    // The second lamp adds ten bytes. Its colour takes a number and one byte, its missing label a
    // single byte, its light a number and the four bytes of a float.
    EXPECT_EQ(SerializeToArray(Street{{{}, {}}}).size(), one + 1 + 1 + 2 + 1 + 5);
}

TEST(BinaryFormatTest, ForeignRecordsAreRefused) {
    const Bytes lamp = SerializeToArray(Lamp());
    EXPECT_EQ(Failure([&] { DeserializeFromArray<Value>(lamp); }),
              "Couldn't find an item deserializer for type Yard.Lamp, which is in the serialization data.");
    EXPECT_EQ(Failure([&] { DeserializeFromArray<Lamp>(SerializeToArray(7)); }),
              "A i32 stands where a Yard.Lamp belongs.");
    Bytes shorter = lamp;
    // Byte 11 is the count of fields, after 01, the length and the nine letters of the name. A
    // Lamp has three.
    shorter[11] = 2;
    EXPECT_EQ(Failure([&] { DeserializeFromArray<Lamp>(shorter); }), "Here a Yard.Lamp has other fields.");
    // A lone 00 is null, which gives no record but is no failure either.
    EXPECT_FALSE(DeserializeFromArray<Lamp>(Bytes{0}));

    // What is missing is empty, whatever a new record has there; missing records are left out.
    const auto dim = DeserializeFromArray<Lamp>(FromHex("01 09 59 61 72 64 2E 4C 61 6D 70 03 00 00 00"));
    // The 03 announces all three fields and each 00 leaves one empty, so the light is 0 and not
    // the default 1.
    EXPECT_EQ(dim->light, 0);
    EXPECT_EQ(dim->colour, Colour::Red);
    // The name ends in 2B, a plus sign, for a list. The 02 announces two elements, both of them
    // null.
    EXPECT_TRUE(
        DeserializeFromArray<std::vector<Lamp>>(FromHex("01 0A 59 61 72 64 2E 4C 61 6D 70 2B 02 00 00"))
            ->empty());
}

TEST(BinaryFormatTest, ATypeHasOneNameAndANameOneType) {
    GlobalSerializer::Register<Street, Lamp, Colour>();
    EXPECT_EQ(DeserializeFromArray<Value>(SerializeToArray(Lamp()))->type(), typeid(Lamp));
    EXPECT_THROW(GlobalSerializer::Register<Lamp>(), std::logic_error);
    // Names are told apart by their case.
    EXPECT_FALSE(GlobalSerializer::TryGetItemSerializer("yard.lamp"));
    // Registering Lamp doesn't bring in lists of it.
    EXPECT_FALSE(GlobalSerializer::TryGetItemSerializer(typeid(std::vector<Lamp>)));
    EXPECT_EQ(Failure([] { SerializeToArray(Value(Dark())); }).substr(0, 39),
              "There's no item serializer for type (an");
}

TEST(BinaryFormatTest, AnItemHoldsOnlySoMuch) {
    // The limit outlasts this test, so the last line has to raise it again for whatever runs next.
    ArrayLengthLimiter::SetLimit(10);
    const std::string says =
        "The requested amount will pass the limit length reserved for this serialization operation.";
    EXPECT_EQ(SerializeToArray(Bytes(8)).size(), 13);  // the name of the type takes two of the ten
    const Bytes most = SerializeToArray(Bytes(8));
    EXPECT_EQ(DeserializeFromArray<Bytes>(most)->size(), 8);
    EXPECT_EQ(Failure([] { SerializeToArray(Bytes(9)); }), says);
    // The name i32+ takes four of the ten, so seven elements are one too many.
    EXPECT_EQ(Failure([] { SerializeToArray(std::vector<int32_t>(7)); }), says);
    Bytes more = most;
    // Byte 4 is the count of elements, after 01, the length of the name and its two letters.
    // Raised from 8 to 9, it breaks the limit, which is reported rather than the lack of a ninth
    // byte.
    ++more[4];
    EXPECT_EQ(Failure([&] { DeserializeFromArray<Bytes>(more); }), says);
    EXPECT_THROW(ArrayLengthLimiter::SetLimit(-1), std::out_of_range);
    ArrayLengthLimiter::SetLimit(10'000'000);
}

TEST(BinaryFormatTest, ValuesEndSomewhereInEachOther) {
    Bytes bytes = FromHex("01 02 6F 2B 01");
    // Each pair opens one more list inside the last: 2 is the number of the type named at the
    // start, 1 the count of its elements. Reading must give up with an error before the stack runs
    // out.
    for (int i = 0; i < 100'000; ++i) bytes.insert(bytes.end(), {2, 1});
    EXPECT_EQ(Failure([&] { DeserializeFromArray<Value>(bytes); }), "Values lie too deep in each other.");
}
