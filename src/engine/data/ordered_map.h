#pragma once
#include <list>
#include <stdexcept>
#include <string>
#include <unordered_map>
#include <utility>

/// A map walked in the order in which its keys were first put in. References stay valid until their key is erased.
/// Read with `at` or `find`: `[]` adds a key that is missing.
template<class Key, class Value, class Hash = std::hash<Key>> class OrderedMap {
public:
    OrderedMap() = default;
    OrderedMap(std::initializer_list<std::pair<const Key, Value>> from) {
        for (auto& [key, value] : from) (*this)[key] = value;
    }
    OrderedMap(const OrderedMap& other) : items(other.items) {
        for (auto item = items.begin(); item != items.end(); ++item) places[item->first] = item;
    }
    OrderedMap(OrderedMap&& other) noexcept : items(std::move(other.items)), places(std::move(other.places)) {}
    OrderedMap& operator=(OrderedMap other) {
        items.swap(other.items);
        places.swap(other.places);
        return *this;
    }

    Value& operator[](const Key& key) {
        if (Value* found = find(key)) return *found;
        items.emplace_back(key, Value{});
        places[key] = std::prev(items.end());
        return items.back().second;
    }
    /// Null when the key is missing.
    Value* find(const Key& key) {
        auto found = places.find(key);
        return found == places.end() ? nullptr : &found->second->second;
    }
    const Value* find(const Key& key) const { return const_cast<OrderedMap*>(this)->find(key); }
    /// Throws, naming the key, when it is missing.
    Value& at(const Key& key) {
        if (Value* found = find(key)) return *found;
        throw std::out_of_range("no entry for the key " + keyText(key));
    }
    const Value& at(const Key& key) const { return const_cast<OrderedMap*>(this)->at(key); }
    Value valueOr(const Key& key, Value otherwise = {}) const {
        const Value* found = find(key);
        return found ? *found : otherwise;
    }
    bool has(const Key& key) const { return places.contains(key); }

    void erase(const Key& key) {
        if (auto found = places.find(key); found != places.end()) {
            items.erase(found->second);
            places.erase(found);
        }
    }
    /// Erases the entries whose value passes the test, and tells how many.
    template<class Test> size_t eraseIf(Test test) {
        return items.remove_if([&](auto& item) { return test(item.second) && places.erase(item.first); });
    }
    void clear() {
        items.clear();
        places.clear();
    }

    size_t size() const { return items.size(); }
    bool empty() const { return items.empty(); }
    auto begin() { return items.begin(); }
    auto end() { return items.end(); }
    auto begin() const { return items.begin(); }
    auto end() const { return items.end(); }

private:
    static std::string keyText(const Key& key) {
        if constexpr (std::is_convertible_v<Key, std::string>) return '"' + key + '"';
        else if constexpr (std::is_integral_v<Key> || std::is_enum_v<Key>) return std::to_string(int64_t(key));
        else return "asked for";
    }

    using Items = std::list<std::pair<const Key, Value>>;
    Items items;
    std::unordered_map<Key, typename Items::iterator, Hash> places;
};
