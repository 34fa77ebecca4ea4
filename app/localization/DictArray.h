#pragma once

#include <map>
#include <string>
#include <vector>

namespace Corvane::Platform::Localization {

// A table as one list of keys and texts by turns. A text left over at the end counts for nothing.
struct DictArray {
    using Dictionary = std::map<std::string, std::string, std::less<>>;

    DictArray() = default;
    explicit DictArray(const Dictionary& dictionary) {
        for (const auto& [key, value] : dictionary) data.insert(data.end(), {key, value});
    }

    size_t Count() const { return data.size() / 2; }
    const std::string& Key(size_t i) const { return data[2 * i]; }
    const std::string& Value(size_t i) const { return data[2 * i + 1]; }
    // The later text of a key counts.
    Dictionary ToDictionary() const {
        Dictionary dictionary;
        for (size_t i = 0; i < Count(); ++i) dictionary[Key(i)] = Value(i);
        return dictionary;
    }

    std::vector<std::string> data;
};

}  // namespace Corvane::Platform::Localization
