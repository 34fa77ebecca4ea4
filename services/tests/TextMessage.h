/*
 * Builds a protobuf message from its text form for tests, throwing with type and text if it does
 * not parse.
 */
#pragma once

#include <google/protobuf/text_format.h>

namespace Orvex {

// TextMessage<CurrencyProto>("brick: 5 gold: 1")
template <class T>
T TextMessage(const std::string& text) {
    T message;
    if (!google::protobuf::TextFormat::ParseFromString(text, &message))
        throw std::invalid_argument("not a " + message.GetTypeName() + ": " + text);
    return message;
}

}  // namespace Orvex
