/*
 * Turns the hex text of the test tables into bytes and back, so that tests can compare and print
 * bytes as strings.
 */
#pragma once

#include <nlohmann/json.hpp>
#include <sstream>

#include "sightframe/serialization/Bytes.h"

namespace Sightframe {

// The bytes of the tables of cases: "01 FF".
inline Bytes FromHex(const std::string& text) {
    std::istringstream words(text);
    Bytes bytes;
    for (std::string word; words >> word;)
        bytes.push_back(static_cast<uint8_t>(std::stoi(word, nullptr, 16)));
    return bytes;
}
inline std::string ToHex(BytesView bytes) {
    static constexpr std::string_view kDigits = "0123456789ABCDEF";
    std::string text;
    for (const uint8_t byte : bytes) {
        // The tables must be spelt just like this, with capitals and single spaces, since texts
        // are compared.
        if (!text.empty()) text += ' ';
        text += kDigits[byte >> 4];
        text += kDigits[byte & 15];
    }
    return text;
}

}  // namespace Sightframe
