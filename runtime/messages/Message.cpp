/*
 * Parses, writes, compares and searches protobuf messages through their descriptors. Parsing first
 * takes the bytes as they are; only if that fails does RepairTexts rewrite them field by field for
 * a second try. Hashing builds on the deterministic bytes of MessageBytes, so that it agrees with
 * the comparison for maps filled in a different order.
 */
#include "runtime/messages/Message.h"

#include <google/protobuf/io/coded_stream.h>
#include <google/protobuf/io/zero_copy_stream_impl_lite.h>
#include <google/protobuf/message.h>
#include <google/protobuf/util/json_util.h>
#include <google/protobuf/util/message_differencer.h>
#include <google/protobuf/wire_format_lite.h>
#include <unicode/unistr.h>

namespace Orvex {
namespace {

using namespace google::protobuf;
using internal::WireFormatLite;

constexpr int kMaxDepth = 100;  // the library's own limit

// Copies an encoded message with its texts made valid UTF-8.
bool RepairTexts(const Descriptor& type, std::string_view bytes, std::string& repaired, int depth = 0) {
    // The string has its final length only when output and stream are destroyed, so callers read
    // it after the return.
    io::StringOutputStream stream(&repaired);
    io::CodedOutputStream output(&stream);
    io::CodedInputStream input(reinterpret_cast<const uint8_t*>(bytes.data()),
                               static_cast<int>(bytes.size()));
    // ReadTag gives 0 both at the end and for a bad tag; ConsumedEntireMessage tells them apart
    // below.
    while (uint32_t tag = input.ReadTag()) {
        const FieldDescriptor* field = type.FindFieldByNumber(WireFormatLite::GetTagFieldNumber(tag));
        // Unknown fields and plain numbers are copied unchanged, tag included.
        if (!field || WireFormatLite::GetTagWireType(tag) != WireFormatLite::WIRETYPE_LENGTH_DELIMITED) {
            if (!WireFormatLite::SkipField(&input, tag, &output)) return false;
            continue;
        }
        uint32_t length;
        std::string value, valid;
        if (!input.ReadVarint32(&length) || !input.ReadString(&value, static_cast<int>(length))) return false;
        if (field->type() == FieldDescriptor::TYPE_STRING) {
            // A bad byte becomes U+FFFD, which takes three bytes, so the length has to be written
            // anew, also for each message around it.
            icu::UnicodeString::fromUTF8(value).toUTF8String(valid);
        } else if (field->type() == FieldDescriptor::TYPE_MESSAGE) {
            if (depth == kMaxDepth || !RepairTexts(*field->message_type(), value, valid, depth + 1))
                return false;
        } else {
            // Bytes and packed numbers are not text and must stay as they are.
            valid = std::move(value);
        }
        output.WriteTag(tag);
        output.WriteVarint32(static_cast<uint32_t>(valid.size()));
        output.WriteString(valid);
    }
    return input.ConsumedEntireMessage();
}

}  // namespace

bool ParseMessage(std::string_view bytes, Message& message) {
    const auto parse = [&](std::string_view data) {
        return message.ParseFromArray(data.data(), static_cast<int>(data.size()));
    };
    // The size is checked first because parse casts it to int.
    if (std::string repaired;
        bytes.size() > std::numeric_limits<int>::max() ||
        (!parse(bytes) && !(RepairTexts(*message.GetDescriptor(), bytes, repaired) && parse(repaired)))) {
        // A failed parse can leave some fields filled.
        message.Clear();
        return false;
    }
    message.DiscardUnknownFields();
    return true;
}

std::string MessageBytes(const Message& message) {
    std::string bytes;
    io::StringOutputStream stream(&bytes);
    io::CodedOutputStream output(&stream);
    output.SetSerializationDeterministic(true);
    message.SerializeToCodedStream(&output);
    // Gives back unused buffer space, which would otherwise still be at the end of the string when
    // it is returned.
    output.Trim();
    return bytes;
}

std::string MessageJson(const Message& message, bool indented) {
    util::JsonPrintOptions options;
    options.add_whitespace = indented;
    std::string text;
    (void)util::MessageToJsonString(message, &text, options);
    return text;
}

std::unique_ptr<Message> CloneMessage(const Message& message) {
    std::unique_ptr<Message> clone(message.New());
    clone->CopyFrom(message);
    return clone;
}

bool MessageEqual::operator()(const Message& a, const Message& b) const {
    // Equals expects two messages of the same type.
    return a.GetDescriptor() == b.GetDescriptor() && util::MessageDifferencer::Equals(a, b);
}

std::size_t MessageHash::operator()(const Message& message) const {
    return std::hash<std::string>()(MessageBytes(message));
}

const FieldDescriptor* FindField(const Message& message, std::string_view name) {
    const Descriptor& type = *message.GetDescriptor();
    for (int i = 0; i < type.field_count(); ++i) {
        // The stated name, but for the case of its first letter.
        const std::string_view stated = type.field(i)->json_name();
        // "GameProperties" finds gameProperties, but "gameProperties" does not, as only the stated
        // letter is raised. An empty name fails on the size, before substr(1) could throw.
        if (stated.size() == name.size() && stated.substr(1) == name.substr(1) &&
            std::toupper(static_cast<unsigned char>(stated[0])) == name[0])
            return type.field(i);
    }
    return nullptr;
}

}  // namespace Orvex
