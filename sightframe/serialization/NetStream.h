#pragma once

#include <bit>
#include <concepts>
#include <glm/gtc/quaternion.hpp>
#include <glm/vec4.hpp>

#include "sightframe/serialization/Bytes.h"

// The bytes in which shared objects tell each other what
// changed: small, without names, the lowest byte first.
namespace Sightframe {

class NetWriter;
class NetReader;

// How values of a type are written, unless somebody names another way.
template <class T>
struct Net;

class NetWriter {
public:
    Bytes bytes;

    template <class T>
    void Fixed(T value) {
        for (size_t i = 0; i < sizeof(T); ++i) bytes.push_back(static_cast<uint8_t>(value >> (8 * i)));
    }
    void Block(BytesView block) { bytes.insert(bytes.end(), block.begin(), block.end()); }
    template <class T>
    void Put(const T& value) {
        Net<T>::Write(*this, value);
    }
    void Patch(size_t place, uint16_t value) {
        bytes[place] = static_cast<uint8_t>(value);
        bytes[place + 1] = static_cast<uint8_t>(value >> 8);
    }
};

class NetReader : public ByteReader {
public:
    using ByteReader::ByteReader;

    template <class T>
    T Fixed() {
        uint64_t value = 0;
        const BytesView taken = Take(sizeof(T));
        for (size_t i = 0; i < sizeof(T); ++i) value |= uint64_t{taken[i]} << (8 * i);
        return static_cast<T>(value);
    }
    template <class T>
    T Get() {
        return Net<T>::Read(*this);
    }
};

// In as many bytes as it needs; ten if it is negative.
struct NetNumber {
    static void Write(NetWriter& out, uint64_t value);
    static uint64_t Read(NetReader& in);
};
template <std::integral T>
struct Net<T> {
    static void Write(NetWriter& out, T value) { NetNumber::Write(out, static_cast<uint64_t>(value)); }
    static T Read(NetReader& in) { return static_cast<T>(NetNumber::Read(in)); }
};
template <>
struct Net<bool> {
    static void Write(NetWriter& out, bool value) { out.Fixed(static_cast<uint8_t>(value)); }
    static bool Read(NetReader& in) { return in.Byte(); }
};
// In as many bytes as its type has.
template <std::integral T>
struct NetFixed {
    static void Write(NetWriter& out, T value) { out.Fixed(value); }
    static T Read(NetReader& in) { return in.Fixed<T>(); }
};

template <>
struct Net<float> {
    static void Write(NetWriter& out, float value) { out.Fixed(std::bit_cast<uint32_t>(value)); }
    static float Read(NetReader& in) { return std::bit_cast<float>(in.Fixed<uint32_t>()); }
};
// From 0 to 1, in one byte.
struct NetFraction {
    static void Write(NetWriter& out, float value);
    static float Read(NetReader& in) { return static_cast<float>(in.Byte()) / 255; }
};
// What consists of floats alone, each written in the given way.
template <class T, class Float = Net<float>>
struct NetFloats {
    static void Write(NetWriter& out, const T& value) {
        for (int i = 0; i < T::length(); ++i) Float::Write(out, value[i]);
    }
    static T Read(NetReader& in) {
        T value{};
        for (int i = 0; i < T::length(); ++i) value[i] = Float::Read(in);
        return value;
    }
};
template <>
struct Net<glm::vec3> : NetFloats<glm::vec3> {};
template <>
struct Net<glm::vec4> : NetFloats<glm::vec4> {};
template <>
struct Net<glm::quat> : NetFloats<glm::quat> {};

template <>
struct Net<std::string> {
    static void Write(NetWriter& out, const std::string& text);
    static std::string Read(NetReader& in);
};

// A record lists its fields, which follow each other.
template <class T>
requires requires(T& record) {
    T::Fields([](const char*, auto&) {}, record);
}
struct Net<T> {
    static void Write(NetWriter& out, const T& record) {
        T::Fields([&](const char*, const auto& field) { out.Put(field); }, record);
    }
    static T Read(NetReader& in) {
        T record{};
        T::Fields([&]<class Field>(const char*, Field& field) { field = in.Get<Field>(); }, record);
        return record;
    }
};

// What doesn't count as a change.
template <class T>
bool NetEqual(const T& a, const T& b) {
    return a == b;
}
bool NetEqual(const glm::vec3& a, const glm::vec3& b);
bool NetEqual(const glm::vec4& a, const glm::vec4& b);
bool NetEqual(const glm::quat& a, const glm::quat& b);

}  // namespace Sightframe
