/*
 * Checks the records against a JSON list of names, tags and fields, and that they come back from
 * their bytes as the same type and give the same bytes again.
 */
#include "sightframe/remote/Records.h"

#include <gtest/gtest.h>

#include <nlohmann/json.hpp>

#include "engine/device/Json.h"
#include "sightframe/serialization/tests/Hex.h"

using namespace Sightframe;
using nlohmann::json;

namespace {

template <class T>
struct Named {
    static std::string Type() { return std::string(Body<T>::Name()); }
};
// An optional goes by the name of what it may hold.
template <class T>
struct Named<std::optional<T>> : Named<T> {};
template <>
struct Named<Unsent> {
    // An empty name turns the type check off.
    static std::string Type() { return ""; }
};

}  // namespace

TEST(RecordsTest, EveryRecordHasItsNameTagAndFields) {
    json expected = LoadJson("sightframe/serialization/tests/cases/records.json");
    ForEachRecord([&]<class T>(std::type_identity<T>) {
        const json record = expected[T::kName];
        SCOPED_TRACE(T::kName);
        EXPECT_TRUE(record.is_object());
        // Only a static ID counts. A plain member gives a pointer to member instead, and the tag
        // isn't compared.
        if constexpr (requires { requires std::is_same_v<decltype(&T::ID), const Guid*>; }) {
            EXPECT_EQ(T::ID.ToString(), record["tag"]);
        }
        // json keeps its keys sorted, so Fields has to name its fields in that order, as
        // AnchorsMessage does.
        auto field = record["fields"].items().begin();
        T value{};
        T::Fields(
            [&]<class F>(const char* name, F&) {
                EXPECT_EQ(name, field.key());
                if (const std::string type = Named<F>::Type(); !type.empty() && field.value() != "") {
                    EXPECT_EQ(type, field.value()) << name;
                }
                ++field;
            },
            value);
        EXPECT_EQ(field, record["fields"].items().end());
        // What is left at the end has no record in the code and fails the last check.
        expected.erase(T::kName);
    });
    EXPECT_TRUE(expected.empty()) << expected;
}

TEST(RecordsTest, TheyTravelAsWhateverTheyAre) {
    RegisterRecords();
    // Registering twice must do no harm.
    RegisterRecords();
    ForEachRecord([]<class T>(std::type_identity<T>) {
        const Bytes bytes = SerializeToArray(T{});
        // Read without naming the type, which has to come from the bytes.
        const auto read = DeserializeFromArray<Value>(bytes);
        ASSERT_TRUE(read && read->type() == typeid(T)) << T::kName;
        EXPECT_EQ(SerializeToArray(*read), bytes) << T::kName;
    });
    EXPECT_FALSE(GlobalSerializer::TryGetItemSerializer("Sightframe.Remote.Data.ARSessionRunMessage+"));

    // The second of a kind goes without its name, an empty message is only that, and a scale one number.
    const size_t name = Body<ARAnchor>::Name().size();
    const size_t one = SerializeToArray(std::vector<ARAnchor>(1)).size();
    EXPECT_LT(SerializeToArray(std::vector<ARAnchor>(2)).size(), 2 * one - name);
    EXPECT_EQ(SerializeToArray(ARSessionPauseMessage()).back(), 0);
    const Bytes scale = SerializeToArray(ARSessionSetWorldScaleMessage());
    // 3F 80 00 00 is the float 1, the default scale.
    EXPECT_EQ(ToHex(BytesView(scale).last(8)), "01 01 01 66 3F 80 00 00");
}
