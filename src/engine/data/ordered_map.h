#pragma once
#include <list>
#include <unordered_map>
#include <utility>

/// A map walked in the order in which its keys were first put in. References stay valid until their key is erased.
template<class Key, class Value> class OrderedMap {
    using Items = std::list<std::pair<const Key, Value>>;
    Items items;
    std::unordered_map<Key, typename Items::iterator> places;

public:
    OrderedMap() = default;
    OrderedMap(std::initializer_list<std::pair<const Key, Value>> from) {
        for (auto& [key, value] : from) (*this)[key] = value;
    }
    OrderedMap(const OrderedMap& other) : items(other.items) { index(); }
    OrderedMap(OrderedMap&& other) noexcept : items(std::move(other.items)), places(std::move(other.places)) {}
    OrderedMap& operator=(OrderedMap other) {
        items.swap(other.items);
        places.swap(other.places);
        return *this;
    }

    Value& operator[](const Key& key) {
        if (auto found = places.find(key); found != places.end()) return found->second->second;
        items.emplace_back(key, Value{});
        return (places[key] = std::prev(items.end()))->second;
    }
    Value* find(const Key& key) {
        auto found = places.find(key);
        return found == places.end() ? nullptr : &found->second->second;
    }
    const Value* find(const Key& key) const { return const_cast<OrderedMap*>(this)->find(key); }
    bool has(const Key& key) const { return places.count(key); }
    void erase(const Key& key) {
        if (auto found = places.find(key); found != places.end()) {
            items.erase(found->second);
            places.erase(found);
        }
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
    void index() {
        for (auto item = items.begin(); item != items.end(); ++item) places[item->first] = item;
    }
};
