#pragma once

#include <cstddef>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace google::protobuf {
class FieldDescriptor;
class Message;
}  // namespace google::protobuf

namespace Orvex {

using google::protobuf::Message;

// Every message from outside comes in through here. Fields that the schema lacks are dropped; a text that is
// not valid UTF-8 is repaired. False, with the message left empty, when the bytes are no valid encoding.
bool ParseMessage(std::string_view bytes, Message& message);

template <class T>
std::optional<T> ParseMessage(std::string_view bytes) {
    std::optional<T> message(std::in_place);
    if (!ParseMessage(bytes, *message)) message.reset();
    return message;
}

// Equal messages give equal bytes, whatever the order in which their maps were filled.
std::string MessageBytes(const Message& message);

std::string MessageJson(const Message& message, bool indented = false);

std::unique_ptr<Message> CloneMessage(const Message& message);

struct MessageEqual {
    bool operator()(const Message& a, const Message& b) const;
};

struct MessageHash {
    std::size_t operator()(const Message& message) const;
};

// A field by its name in the game's texts and settings ("GameProperties"); null when there is none.
const google::protobuf::FieldDescriptor* FindField(const Message& message, std::string_view name);

}  // namespace Orvex
