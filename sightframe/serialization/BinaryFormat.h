#pragma once

#include <any>
#include <atomic>
#include <bit>
#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>
#include <optional>
#include <typeindex>

#include "sightframe/kit/records/Record.h"
#include "sightframe/serialization/Bytes.h"

// The format in which records travel between a phone and a desk: each value says its type, by name
// the first time and by number from then on. Numbers of a fixed width have their highest byte first.
//   const Bytes bytes = SerializeToArray(message);
//   const auto message = DeserializeFromArray<ARSessionInitMessage>(bytes);
namespace Sightframe {

using Value = std::any;  // of any registered type, or none

class BinarySerializer;
class BinaryDeserializer;

// A field that stays on this device: it goes out as none, and what comes in is dropped.
struct Unsent {};

// How values of one type are written after their type's name or number.
struct ItemSerializer {
    std::string name;
    std::type_index dataType;
    void (*serialize)(BinarySerializer&, const Value&);
    Value (*deserialize)(BinaryDeserializer&);
};
template <class T>
const ItemSerializer& ItemSerializerOf();

// The types that can stand where any value can. All threads share them.
class GlobalSerializer {
public:
    // Each can be registered once.
    template <class... T>
    static void Register() {
        (Add(ItemSerializerOf<T>()), ...);
    }
    // Null when there is none.
    static const ItemSerializer* TryGetItemSerializer(std::string_view name);
    static const ItemSerializer* TryGetItemSerializer(std::type_index type);

private:
    static void Add(const ItemSerializer& serializer);
};

// How much all texts and arrays of one item may hold together.
class ArrayLengthLimiter {
public:
    static int32_t Limit() { return _limit; }
    static void SetLimit(int32_t limit);

    void ReserveOrThrow(uint64_t amount);

private:
    static inline std::atomic<int32_t> _limit = 10'000'000;
    uint64_t _amountInUse = 0;
};

class BinarySerializer {
public:
    Bytes bytes;

    // A value with its type.
    template <class T>
    void Serialize(const T& value);
    template <class T>
    void Serialize(const std::optional<T>& value) {
        value ? Serialize(*value) : Number(0);
    }
    void Serialize(const Value& value);
    void Serialize(Unsent) { Number(0); }

    template <class T>
    void Fixed(T value) {
        for (size_t i = sizeof(T); i-- > 0;) bytes.push_back(static_cast<uint8_t>(value >> (8 * i)));
    }
    void Number(uint64_t value);  // in as many bytes as it needs
    void Length(size_t length, size_t reserved);
    void Length(size_t length) { Length(length, length); }
    void Block(BytesView block);  // after its length

private:
    void Type(const ItemSerializer& type);

    ArrayLengthLimiter _limiter;
    std::vector<const ItemSerializer*> _types;  // that have a number
};

class BinaryDeserializer : public ByteReader {
public:
    using ByteReader::ByteReader;

    // False for none, which leaves an empty value.
    template <class T>
    bool Deserialize(T& value);
    template <class T>
    bool Deserialize(std::optional<T>& value) {
        if (T read{}; Deserialize(read))
            value = std::move(read);
        else
            value.reset();
        return value.has_value();
    }
    bool Deserialize(Value& value);
    bool Deserialize(Unsent&) {
        Value dropped;
        return Deserialize(dropped);
    }

    template <class T>
    T Fixed() {
        T value = 0;
        for (const uint8_t byte : Take(sizeof(T))) value = static_cast<T>(uint64_t{value} << 8 | byte);
        return value;
    }
    uint64_t Number(int bits);
    size_t Length();  // reserved by whoever asks
    size_t ReservedLength() {
        const size_t length = Length();
        Reserve(length);
        return length;
    }
    void Reserve(size_t amount) { _limiter.ReserveOrThrow(amount); }
    BytesView Block() { return Take(ReservedLength()); }
    // For another element of an array: a few bytes must not fill the memory.
    void Grow(size_t size);

private:
    // Null for none. The type that is expected need not be registered.
    const ItemSerializer* Type(const ItemSerializer* expected);
    [[noreturn]] static void Mismatch(const ItemSerializer& found, const ItemSerializer& expected);

    ArrayLengthLimiter _limiter;
    std::vector<const ItemSerializer*> _types;
    size_t _grown = 0;
    int _depth = 0;
};

// What a type is called and how its values are written. Records
// need none: they say their name and list their fields.
//   struct Lamp {
//       float light = 1;
//       static constexpr std::string_view kName = "Yard.Lamp";
//       static void Fields(auto field, auto& self) { field("light", self.light); }
//   };
template <class T>
struct Body;

template <class T>
void BinarySerializer::Serialize(const T& value) {
    Type(ItemSerializerOf<T>());
    Body<T>::Write(*this, value);
}

template <class T>
bool BinaryDeserializer::Deserialize(T& value) {
    const ItemSerializer& expected = ItemSerializerOf<T>();
    const ItemSerializer* type = Type(&expected);
    if (type && type != &expected) Mismatch(*type, expected);
    value = type ? Body<T>::Read(*this) : T{};
    return type;
}

template <class T>
const ItemSerializer& ItemSerializerOf() {
    static const ItemSerializer serializer{
        std::string(Body<T>::Name()), typeid(T),
        [](BinarySerializer& out, const Value& value) { Body<T>::Write(out, *std::any_cast<T>(&value)); },
        [](BinaryDeserializer& in) { return Value(Body<T>::Read(in)); }};
    return serializer;
}

#define SIGHTFRAME_BODY(Type, name)                            \
    template <>                                                \
    struct Body<Type> {                                        \
        static std::string_view Name() { return name; }        \
        static void Write(BinarySerializer& out, const Type&); \
        static Type Read(BinaryDeserializer& in);              \
    };
SIGHTFRAME_BODY(bool, "2")
SIGHTFRAME_BODY(std::vector<bool>, "3")
SIGHTFRAME_BODY(uint8_t, "b")
SIGHTFRAME_BODY(Bytes, "b+")
SIGHTFRAME_BODY(int8_t, "-b")
SIGHTFRAME_BODY(int64_t, "i64")
SIGHTFRAME_BODY(uint64_t, "ui64")
SIGHTFRAME_BODY(int32_t, "i32")
SIGHTFRAME_BODY(uint32_t, "ui32")
SIGHTFRAME_BODY(int16_t, "i16")
SIGHTFRAME_BODY(uint16_t, "ui16")
SIGHTFRAME_BODY(NativeHandle, "iptr")
SIGHTFRAME_BODY(float, "f")
SIGHTFRAME_BODY(double, "d")
SIGHTFRAME_BODY(Guid, "g")
SIGHTFRAME_BODY(glm::ivec2, "r")
SIGHTFRAME_BODY(glm::vec2, "v2")
SIGHTFRAME_BODY(glm::vec3, "v3")
SIGHTFRAME_BODY(glm::vec4, "v4")
SIGHTFRAME_BODY(glm::quat, "q")
SIGHTFRAME_BODY(glm::mat4, "m4x4")
SIGHTFRAME_BODY(std::string, "s")
#undef SIGHTFRAME_BODY

// An enumeration says its name: `constexpr std::string_view WireName(Light) { return "Yard.Light"; }`.
template <class E>
requires std::is_enum_v<E>
struct Body<E> {
    using Integer = std::underlying_type_t<E>;
    static std::string_view Name() { return WireName(E{}); }
    static void Write(BinarySerializer& out, E value) {
        Body<Integer>::Write(out, static_cast<Integer>(value));
    }
    static E Read(BinaryDeserializer& in) { return static_cast<E>(Body<Integer>::Read(in)); }
};

template <class T>
concept Record = requires {
    T::kName;
};

template <Record T>
struct Body<T> {
    static std::string_view Name() { return T::kName; }
    static void Write(BinarySerializer& out, const T& record) {
        out.Length(Count(record));
        T::Fields([&](const char*, const auto& field) { out.Serialize(field); }, record);
    }
    static T Read(BinaryDeserializer& in) {
        T record{};
        if (in.ReservedLength() != Count(record))
            throw StreamError("Here a " + std::string(T::kName) + " has other fields.");
        T::Fields([&](const char*, auto& field) { in.Deserialize(field); }, record);
        return record;
    }

private:
    static size_t Count(const T& record) {
        size_t count = 0;
        T::Fields([&](const char*, const auto&) { ++count; }, record);
        return count;
    }
};

// Elements that can only be of one type come bare, one after
// the other; records and values of any type as whole items.
template <class T>
struct Body<std::vector<T>> {
    static std::string_view Name() {
        static const std::string name = std::string(Body<T>::Name()) + "+";
        return name;
    }
    static void Write(BinarySerializer& out, const std::vector<T>& elements) {
        out.Length(elements.size());
        for (const T& element : elements)
            if constexpr (Record<T>)
                out.Serialize(element);
            else
                Body<T>::Write(out, element);
    }
    // Records that are missing are left out.
    static std::vector<T> Read(BinaryDeserializer& in) {
        std::vector<T> elements;
        for (size_t left = in.ReservedLength(); left > 0; --left)
            if constexpr (!Record<T>) {
                in.Grow(sizeof(T));
                elements.push_back(Body<T>::Read(in));
            } else if (T element; in.Deserialize(element)) {
                in.Grow(sizeof(T));
                elements.push_back(std::move(element));
            }
        return elements;
    }
};
template <>
struct Body<Value> {  // only as an element
    static std::string_view Name() { return "o"; }
    static void Write(BinarySerializer& out, const Value& value) { out.Serialize(value); }
    static Value Read(BinaryDeserializer& in) {
        Value value;
        in.Deserialize(value);
        return value;
    }
};
template <>
struct Body<std::optional<std::string>> {  // only as an element
    static std::string_view Name() { return Body<std::string>::Name(); }
    static void Write(BinarySerializer& out, const std::optional<std::string>& text);
    static std::optional<std::string> Read(BinaryDeserializer& in);
};

template <class T>
Bytes SerializeToArray(const T& value) {
    BinarySerializer out;
    out.Serialize(value);
    return std::move(out.bytes);
}
// Empty for none.
std::string TypeNameOf(BytesView bytes);
// None when the bytes say so. What comes after the value is left alone.
template <class T>
std::optional<T> DeserializeFromArray(BytesView bytes) {
    BinaryDeserializer in(bytes);
    std::optional<T> value;
    in.Deserialize(value);
    return value;
}

}  // namespace Sightframe
