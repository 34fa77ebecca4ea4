#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <variant>

namespace Engine {

// What the game remembers on this device, by key. A key of another type reads as missing.
class StoredSettings {
public:
    explicit StoredSettings(std::filesystem::path file);
    ~StoredSettings() { Save(); }
    StoredSettings(const StoredSettings&) = delete;
    StoredSettings& operator=(const StoredSettings&) = delete;

    int GetInt(std::string_view key, int fallback = 0) const { return Get(key, fallback); }
    float GetFloat(std::string_view key, float fallback = 0) const { return Get(key, fallback); }
    std::string GetString(std::string_view key, std::string fallback = {}) const {
        return Get(key, fallback);
    }
    void SetInt(std::string_view key, int value) { Set(key, value); }
    void SetFloat(std::string_view key, float value) { Set(key, value); }
    void SetString(std::string_view key, std::string value) { Set(key, std::move(value)); }

    bool HasKey(std::string_view key) const { return _values.contains(key); }
    void DeleteKey(std::string_view key);
    // Begins the keys of what somebody is still owed who may come back.
    static constexpr std::string_view kKept = "Kept.";
    // But for that.
    void DeleteAll();
    // Writes what has changed; also done at the end of the program.
    void Save();

private:
    using Value = std::variant<int, float, std::string>;

    template <class T>
    T Get(std::string_view key, const T& fallback) const {
        auto found = _values.find(key);
        const T* value = found == _values.end() ? nullptr : std::get_if<T>(&found->second);
        return value ? *value : fallback;
    }
    void Set(std::string_view key, Value value);

    std::filesystem::path _file;
    std::map<std::string, Value, std::less<>> _values;
    bool _changed = false;
};

}  // namespace Engine
