/*
 * Keeps its entries in a linked list, which gives the order, and a hash set of iterators into that
 * list, which finds them by key. New entries come in through try_emplace, and erase takes them out
 * of both, so the two hold the same entries. List iterators stay valid while other entries come
 * and go, even across a swap, and the set depends on that. Lookups wrap the key in a Probe, so no
 * K has to be built to search.
 */
#pragma once

#include <list>
#include <stdexcept>
#include <string>
#include <string_view>
#include <unordered_set>

#include "engine/text/EnumNames.h"

namespace Engine {

// A hash map that is walked in the order in which its keys were first added. Entries stay where they are
// until they are erased. Used like std::unordered_map; texts as keys are found by std::string_view.
template <class K, class V, class Hash = std::hash<K>>
class InsertionMap {
public:
    using value_type = std::pair<const K, V>;
    using iterator = typename std::list<value_type>::iterator;
    using const_iterator = typename std::list<value_type>::const_iterator;
    using Key = std::conditional_t<std::is_same_v<K, std::string>, std::string_view, const K&>;

    InsertionMap() = default;
    InsertionMap(std::initializer_list<value_type> entries) { Assign(entries); }
    // Builds an index of its own, as copied iterators would point into the other map's list.
    InsertionMap(const InsertionMap& other) { Assign(other); }
    InsertionMap(InsertionMap&& other) noexcept { swap(other); }
    // Takes its argument by value: a copy that throws does so before this map has changed, and a
    // moved one costs little more than a swap.
    InsertionMap& operator=(InsertionMap other) noexcept {
        swap(other);
        return *this;
    }
    void swap(InsertionMap& other) noexcept {
        _entries.swap(other._entries);
        _index.swap(other._index);
    }

    iterator begin() { return _entries.begin(); }
    iterator end() { return _entries.end(); }
    const_iterator begin() const { return _entries.begin(); }
    const_iterator end() const { return _entries.end(); }
    size_t size() const { return _entries.size(); }
    bool empty() const { return _entries.empty(); }

    iterator find(Key key) {
        const auto found = _index.find(Probe{key});
        return found == _index.end() ? end() : *found;
    }
    const_iterator find(Key key) const { return const_cast<InsertionMap*>(this)->find(key); }
    bool contains(Key key) const { return _index.contains(Probe{key}); }
    V& at(Key key) {
        const auto found = find(key);
        if (found == end()) throw std::out_of_range("No such key in the map");
        return found->second;
    }
    const V& at(Key key) const { return const_cast<InsertionMap*>(this)->at(key); }

    template <class... Args>
    std::pair<iterator, bool> try_emplace(Key key, Args&&... args) {
        // A key that is there leaves its value and the arguments untouched.
        if (const auto found = find(key); found != end()) return {found, false};
        _entries.emplace_back(std::piecewise_construct, std::forward_as_tuple(key),
                              std::forward_as_tuple(std::forward<Args>(args)...));
        const auto added = std::prev(end());
        try {
            _index.insert(added);
        } catch (...) {
            // The entry has to be in the list first, as the index stores its iterator. Without
            // this step a failed insert would leave an entry that is walked but not found.
            _entries.pop_back();
            throw;
        }
        return {added, true};
    }
    // A key that is there keeps its place.
    template <class Value>
    std::pair<iterator, bool> insert_or_assign(Key key, Value&& value) {
        const auto found = find(key);
        if (found == end()) return try_emplace(key, std::forward<Value>(value));
        found->second = std::forward<Value>(value);
        return {found, false};
    }
    V& operator[](Key key) { return try_emplace(key).first->second; }

    iterator erase(iterator entry) {
        // The index goes first, because its lookup reads the key that lies in the entry. The entry
        // must belong to this map and not be end().
        _index.erase(_index.find(Probe{entry->first}));
        return _entries.erase(entry);
    }
    size_t erase(Key key) {
        const auto found = find(key);
        if (found == end()) return 0;
        erase(found);
        return 1;
    }
    void clear() {
        _index.clear();
        _entries.clear();
    }

    // Compares the lists, so the same entries in another order are not equal.
    bool operator==(const InsertionMap& other) const { return _entries == other._entries; }

private:
    struct Probe {
        // For texts a view and otherwise a reference, so a Probe is good for the length of one
        // call.
        Key key;
    };
    struct Hasher {
        using is_transparent = void;
        size_t operator()(Probe probe) const {
            // Texts hash as views, so an entry and a view with the same letters get the same hash.
            if constexpr (std::is_same_v<Hash, std::hash<std::string>>)
                return std::hash<std::string_view>()(probe.key);
            else
                return Hash()(probe.key);
        }
        size_t operator()(iterator entry) const { return (*this)(Probe{entry->first}); }
    };
    struct Equal {
        using is_transparent = void;
        static Key KeyOf(Probe probe) { return probe.key; }
        static Key KeyOf(iterator entry) { return entry->first; }
        bool operator()(const auto& a, const auto& b) const { return KeyOf(a) == KeyOf(b); }
    };

    void Assign(const auto& entries) {
        // Later duplicates overwrite the value but keep the first place: b 1, a 2, b 3 becomes b
        // 3, a 2.
        for (const auto& [key, value] : entries) insert_or_assign(key, value);
    }

    std::list<value_type> _entries;
    std::unordered_set<iterator, Hasher, Equal> _index;
};

// Tables in content files are objects: `json.get<InsertionMap<Color, std::string>>()`. Enums go by their
// names; members that no enumerator is named after are left out.
template <class Json, class K, class V, class Hash>
void from_json(const Json& json, InsertionMap<K, V, Hash>& map) {
    map.clear();
    for (const auto& [name, value] : json.items())
        if constexpr (std::is_same_v<K, std::string>)
            map[name] = value.template get<V>();
        else if (const auto key = ParseEnum<K>(name))
            map[*key] = value.template get<V>();
}

}  // namespace Engine
