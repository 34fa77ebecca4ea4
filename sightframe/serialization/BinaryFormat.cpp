/*
 * Turns values into bytes and back, with the type ahead of each whole item. Writer and reader keep
 * matching lists of types: both append one when its name first passes, so a later number means the
 * same on each side, and a stream must be read from its start. Typed calls bring their own
 * serializer, while values of any type are looked up in a registry shared under a mutex. Lengths
 * are charged to a limiter on both sides, and malformed input ends in a StreamError.
 */
#include "sightframe/serialization/BinaryFormat.h"

#include <mutex>
#include <unordered_map>

#include "engine/core/TypeName.h"

namespace Sightframe {
namespace {

// The keys of byName are views into the serializers' own names, and the tables hold bare pointers,
// so whatever is added must outlive the registry. ItemSerializerOf provides this with its static
// objects.
struct Registry {
    std::mutex lock;
    std::unordered_map<std::string_view, const ItemSerializer*> byName;
    std::unordered_map<std::type_index, const ItemSerializer*> byType;

    Registry() {
        Add<bool, std::vector<bool>, uint8_t, Bytes, int8_t, std::vector<Value>>();
        AddWithArrays<int64_t, uint64_t, int32_t, uint32_t, int16_t, uint16_t, NativeHandle, float, double,
                      Guid, glm::ivec2, glm::vec2, glm::vec3, glm::vec4, glm::quat, glm::mat4>();
        // An array of texts goes by the name "s+" whether or not its elements are optional. This
        // one holds the name, so registering std::vector<std::string> as well would throw.
        Add<std::string, std::vector<std::optional<std::string>>>();
    }
    template <class... T>
    void Add() {
        (Add(ItemSerializerOf<T>()), ...);
    }
    template <class... T>
    void AddWithArrays() {
        (Add<T, std::vector<T>>(), ...);
    }
    // Both checks come before the tables change, so a refused serializer leaves no half entry. The
    // caller holds the lock, except in the constructor, which runs while Known() initializes its
    // static.
    void Add(const ItemSerializer& serializer) {
        if (byType.contains(serializer.dataType))
            throw std::logic_error("An item serializer for type " + serializer.name +
                                   " has already been registered.");
        if (byName.contains(serializer.name))
            throw std::logic_error(
                "There's an item serializer already registered for a different type that is also "
                "named: " +
                serializer.name + ".");
        byType[serializer.dataType] = byName[serializer.name] = &serializer;
    }
};
Registry& Known() {
    static Registry registry;
    return registry;
}

// The pointer stays good after the lock is released, because entries are never removed.
const ItemSerializer* Find(const auto& table, const auto& key) {
    const std::lock_guard lock(Known().lock);
    const auto found = table.find(key);
    return found == table.end() ? nullptr : found->second;
}

// Folds the sign into the lowest bit so that small negative numbers stay short: 3 becomes 6 and -3
// becomes 5, where a plain cast of -3 would take ten bytes in Number.
uint64_t Zigzag(int64_t value) {
    return static_cast<uint64_t>(value) << 1 ^ static_cast<uint64_t>(value >> 63);
}
int64_t Unzigzag(uint64_t turned) { return static_cast<int64_t>(turned >> 1 ^ -(turned & 1)); }

// What consists of floats alone.
template <class T>
void WriteFloats(BinarySerializer& out, const T& value) {
    // T must be nothing but floats without padding. They go out in the order they have in memory,
    // so both ends need the same layout, for quaternions too. The bits are copied, which keeps NaN
    // and negative zero.
    const auto* floats = reinterpret_cast<const float*>(&value);
    for (size_t i = 0; i < sizeof(T) / sizeof(float); ++i) out.Fixed(std::bit_cast<uint32_t>(floats[i]));
}
template <class T>
T ReadFloats(BinaryDeserializer& in) {
    T value{};
    auto* floats = reinterpret_cast<float*>(&value);
    for (size_t i = 0; i < sizeof(T) / sizeof(float); ++i)
        floats[i] = std::bit_cast<float>(in.Fixed<uint32_t>());
    return value;
}

}  // namespace

void GlobalSerializer::Add(const ItemSerializer& serializer) {
    const std::lock_guard lock(Known().lock);
    Known().Add(serializer);
}
const ItemSerializer* GlobalSerializer::TryGetItemSerializer(std::string_view name) {
    return Find(Known().byName, name);
}
const ItemSerializer* GlobalSerializer::TryGetItemSerializer(std::type_index type) {
    return Find(Known().byType, type);
}

// Shared by all limiters and read anew at each reservation, so a change also reaches operations
// under way. Zero is allowed and leaves room for empty texts and arrays only.
void ArrayLengthLimiter::SetLimit(int32_t limit) {
    if (limit < 0) throw std::out_of_range("Limit");
    _limit = limit;
}
void ArrayLengthLimiter::ReserveOrThrow(uint64_t amount) {
    const auto limit = static_cast<uint64_t>(Limit());
    // The first test is needed because the limit may have been lowered since, and the subtraction
    // would then wrap. Subtracting rather than adding keeps a huge amount from overflowing. With a
    // limit of 100 and 90 in use, 10 passes and 11 throws.
    if (_amountInUse > limit || amount > limit - _amountInUse)
        throw StreamError(
            "The requested amount will pass the limit length reserved for this serialization operation.");
    _amountInUse += amount;
}

// --- Writing
void BinarySerializer::Serialize(const Value& value) {
    if (!value.has_value()) return Number(0);
    // The lookup needs the exact type, and it must be registered even if a typed Serialize would
    // manage without. It fails before a byte of this value is written.
    const ItemSerializer* type = GlobalSerializer::TryGetItemSerializer(value.type());
    if (!type) throw StreamError("There's no item serializer for type " + TypeName(value.type()) + ".");
    Type(*type);
    type->serialize(*this, value);
}
void BinarySerializer::Type(const ItemSerializer& type) {
    const auto known = std::ranges::find(_types, &type);
    // 0 is kept for none and 1 for a type that is new here, so the first known type is 2. A record
    // holding two others of one kind thus writes 1 with its name, 1 with theirs, then 3.
    Number(known == _types.end() ? 1 : static_cast<uint64_t>(known - _types.begin()) + 2);
    if (known != _types.end()) return;
    _types.push_back(&type);
    Body<std::string>::Write(*this, type.name);
}
void BinarySerializer::Number(uint64_t value) {
    // Seven bits to a byte, lowest first, with the high bit set while more follow: 300 becomes
    // 172, 2. Zero still takes one byte.
    for (; value > 127; value >>= 7) bytes.push_back(static_cast<uint8_t>(value | 128));
    bytes.push_back(static_cast<uint8_t>(value));
}
// The number written and the amount charged can differ: packed flags count by the flag but are
// charged by the byte.
void BinarySerializer::Length(size_t length, size_t reserved) {
    _limiter.ReserveOrThrow(reserved);
    Number(length);
}
void BinarySerializer::Block(BytesView block) {
    Length(block.size());
    bytes.insert(bytes.end(), block.begin(), block.end());
}

// --- Reading
bool BinaryDeserializer::Deserialize(Value& value) {
    constexpr int kDeepest = 64;
    // Each value inside another costs a level of the call stack, so nesting is bounded: with 64
    // open, the next throws. Typed fields don't count here.
    if (_depth == kDeepest) throw StreamError("Values lie too deep in each other.");
    const ItemSerializer* type = Type(nullptr);
    ++_depth;
    value = type ? type->deserialize(*this) : Value();
    --_depth;
    return type;
}
const ItemSerializer* BinaryDeserializer::Type(const ItemSerializer* expected) {
    const uint64_t index = Number(32);
    if (index == 0) return nullptr;
    if (index >> 31) throw StreamError("The type index is too large.");
    if (index == 1) {
        const std::string name = Body<std::string>::Read(*this);
        // The expected type is taken by name without asking the registry, which lets records be
        // read that were never registered.
        const bool asExpected = expected && name == expected->name;
        const ItemSerializer* type = asExpected ? expected : GlobalSerializer::TryGetItemSerializer(name);
        if (!type)
            throw StreamError("Couldn't find an item deserializer for type " + name +
                              ", which is in the serialization data.");
        // Appended before the body is read, as the writer does. Otherwise the types inside a
        // record would get other numbers.
        return _types.emplace_back(type);
    }
    if (index - 2 >= _types.size()) throw StreamError("Stream contained invalid type index.");
    return _types[index - 2];
}
void BinaryDeserializer::Mismatch(const ItemSerializer& found, const ItemSerializer& expected) {
    throw StreamError("A " + found.name + " stands where a " + expected.name + " belongs.");
}
uint64_t BinaryDeserializer::Number(int bits) {
    uint64_t value = 0;
    for (int shift = 0;; shift += 7) {
        const uint8_t byte = Byte();
        // Groups of zero are skipped, so padding is accepted and no shift reaches 64. With 32 bits
        // the fifth byte starts at 28 and may hold at most 15; anything above throws.
        if (const uint64_t group = byte & 127) {
            if (shift >= bits || (shift + 7 > bits && group >> (bits - shift)))
                throw StreamError("Overflow when reading compressed int.");
            value |= group << shift;
        }
        if (byte < 128) return value;
    }
}
size_t BinaryDeserializer::Length() {
    const uint64_t length = Number(32);
    if (length >> 31) throw StreamError("The length is too large.");
    return length;
}
void BinaryDeserializer::Grow(size_t size) {
    constexpr size_t kMost = 128 << 20;
    // The sum covers all arrays of this reader and never goes down. The length limiter counts
    // elements, but an empty text of one byte on the wire takes a whole std::string in memory.
    if ((_grown += size) > kMost) throw StreamError("The arrays take too much memory.");
}

// Looks at the first item only and never asks the registry, so it also names types that are
// unknown here.
std::string TypeNameOf(BytesView bytes) {
    BinaryDeserializer in(bytes);
    return in.Number(32) == 1 ? Body<std::string>::Read(in) : "";
}

// --- Bodies
#define BODY(Type, write, read)                                                 \
    void Body<Type>::Write(BinarySerializer& out, const Type& value) { write; } \
    Type Body<Type>::Read(BinaryDeserializer& in) { read; }
// Integers of 32 and 64 bits vary in length, those of 16 bits and handles are fixed. Number(32)
// guarantees that the narrowing casts lose nothing. A comma outside parentheses would split a
// macro argument.
BODY(uint8_t, out.Fixed(value), return in.Byte())
BODY(int8_t, out.Fixed(static_cast<uint8_t>(value)), return static_cast<int8_t>(in.Byte()))
BODY(Bytes, out.Block(value), const BytesView block = in.Block(); return Bytes(block.begin(), block.end()))
BODY(std::string, out.Block({reinterpret_cast<const uint8_t*>(value.data()), value.size()}),
     return ToText(in.Block()))
BODY(int64_t, out.Number(Zigzag(value)), return Unzigzag(in.Number(64)))
BODY(uint64_t, out.Number(value), return in.Number(64))
BODY(int32_t, out.Number(Zigzag(value)), return static_cast<int32_t>(Unzigzag(in.Number(32))))
BODY(uint32_t, out.Number(value), return static_cast<uint32_t>(in.Number(32)))
BODY(int16_t, out.Fixed(static_cast<uint16_t>(value)), return static_cast<int16_t>(in.Fixed<uint16_t>()))
BODY(uint16_t, out.Fixed(value), return in.Fixed<uint16_t>())
BODY(NativeHandle, out.Fixed(static_cast<uint64_t>(value.value)),
     return {static_cast<int64_t>(in.Fixed<uint64_t>())})
BODY(double, out.Fixed(std::bit_cast<uint64_t>(value)), return std::bit_cast<double>(in.Fixed<uint64_t>()))
BODY(float, WriteFloats(out, value), return ReadFloats<float>(in))
BODY(glm::vec2, WriteFloats(out, value), return ReadFloats<glm::vec2>(in))
BODY(glm::vec3, WriteFloats(out, value), return ReadFloats<glm::vec3>(in))
BODY(glm::vec4, WriteFloats(out, value), return ReadFloats<glm::vec4>(in))
BODY(glm::quat, WriteFloats(out, value), return ReadFloats<glm::quat>(in))
BODY(glm::mat4, WriteFloats(out, value), return ReadFloats<glm::mat4>(in))
#undef BODY

void Body<bool>::Write(BinarySerializer& out, const bool& value) { out.Fixed(static_cast<uint8_t>(value)); }
bool Body<bool>::Read(BinaryDeserializer& in) {
    const uint8_t byte = in.Byte();
    // Only 0 and 1 are accepted, so each flag has a single spelling.
    if (byte > 1) throw StreamError("Invalid boolean value in stream.");
    return byte;
}

// Written as a block, so a length byte of 16 precedes the id: 17 bytes in all.
void Body<Guid>::Write(BinarySerializer& out, const Guid& value) { out.Block(value.bytes); }
Guid Body<Guid>::Read(BinaryDeserializer& in) {
    const auto guid = Guid::From(AsChars(in.Block()));
    if (!guid) throw StreamError("An id must have 16 bytes.");
    return *guid;
}

void Body<glm::ivec2>::Write(BinarySerializer& out, const glm::ivec2& value) {
    Body<int32_t>::Write(out, value.x);
    Body<int32_t>::Write(out, value.y);
}
glm::ivec2 Body<glm::ivec2>::Read(BinaryDeserializer& in) {
    const int32_t width = Body<int32_t>::Read(in);
    return {width, Body<int32_t>::Read(in)};
}

// Eight to a byte, the first in the highest bit.
void Body<std::vector<bool>>::Write(BinarySerializer& out, const std::vector<bool>& flags) {
    // Rounded up to whole bytes: 10 flags take 2, and the last of them is bit 128 >> 1 of the
    // second byte.
    const size_t size = (flags.size() + 7) / 8;
    out.Length(flags.size(), size);
    const size_t start = out.bytes.size();
    out.bytes.resize(start + size);
    for (size_t i = 0; i < flags.size(); ++i)
        if (flags[i]) out.bytes[start + i / 8] |= static_cast<uint8_t>(128 >> i % 8);
}
std::vector<bool> Body<std::vector<bool>>::Read(BinaryDeserializer& in) {
    const size_t count = in.Length();
    in.Reserve((count + 7) / 8);
    const BytesView packed = in.Take((count + 7) / 8);
    std::vector<bool> flags(count);
    // Runs over the unused bits as well, since they must be zero: with 10 flags, a bit set at 10
    // to 15 throws.
    for (size_t i = 0; i < packed.size() * 8; ++i)
        if (packed[i / 8] & 128 >> i % 8) {
            if (i >= count) throw StreamError("There are more flags than there should be.");
            flags[i] = true;
        }
    return flags;
}

void Body<std::optional<std::string>>::Write(BinarySerializer& out, const std::optional<std::string>& text) {
    // The leading flag keeps an empty text, 1 and 0, apart from none, a single 0.
    Body<bool>::Write(out, text.has_value());
    if (text) Body<std::string>::Write(out, *text);
}
std::optional<std::string> Body<std::optional<std::string>>::Read(BinaryDeserializer& in) {
    if (!Body<bool>::Read(in)) return std::nullopt;
    return Body<std::string>::Read(in);
}

}  // namespace Sightframe
