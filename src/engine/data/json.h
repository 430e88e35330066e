#pragma once
#include "engine/data/date_time.h"
#include "engine/data/each.h"
#include "engine/data/ordered_map.h"
#include <memory>
#include <string>
#include <vector>

// A record lists its members once, in the order in which files hold them, class-wide ones included:
//     struct OpeData { int OpeType = 0; bool IsFinished = false; MEMBERS(OpeType, IsFinished); };
//     std::string text = toJson(ope);      bool good = fromJson(text, ope);
// Writing gives the same bytes for the same values on every machine. Reading skips unknown members and leaves
// missing ones as they are.
#define MEMBER_ONE(visit, Name) visit(#Name, Name);
#define MEMBERS(...)                                                                                                   \
    template<class Visit> void members(Visit&& visit) { EACH(MEMBER_ONE, visit, __VA_ARGS__) }                         \
    static_assert(true)

/// Text that was read as JSON.
struct Json {
    enum class Kind { none, boolean, number, text, list, object } kind = Kind::none;
    double number = 0;
    std::string text;                ///< of a text; of a number, as written
    std::vector<std::string> names;  ///< of an object's items
    std::vector<Json> items;
    static bool read(const std::string& text, Json& into);
};

namespace json {
void write(std::string& out, bool);
void write(std::string& out, int);
void write(std::string& out, int64_t);
void write(std::string& out, double);
inline void write(std::string& out, float value) { write(out, double(value)); }
void write(std::string& out, const std::string&);
inline void write(std::string& out, DateTime value) { write(out, value.text()); }
void read(const Json&, bool&);
void read(const Json&, int&);
void read(const Json&, int64_t&);
void read(const Json&, double&);
void read(const Json&, float&);
void read(const Json&, std::string&);
inline void read(const Json& from, DateTime& value) { DateTime::read(from.text, value); }
inline void readKey(const std::string& key, std::string& value) { value = key; }
inline void readKey(const std::string& key, int& value) { value = std::atoi(key.c_str()); }
inline const std::string& keyText(const std::string& key) { return key; }
inline std::string keyText(int key) { return std::to_string(key); }

template<class T>
concept Record = requires(T& record) { record.members([](const char*, auto&) {}); };

// Declared first, so that each finds the others.
template<class Item> void write(std::string&, const std::vector<Item>&);
template<class Key, class Value> void write(std::string&, const OrderedMap<Key, Value>&);
template<class T> void write(std::string&, const std::shared_ptr<T>&);
template<Record T> void write(std::string&, const T&);
template<class Item> void read(const Json&, std::vector<Item>&);
template<class Key, class Value> void read(const Json&, OrderedMap<Key, Value>&);
template<class T> void read(const Json&, std::shared_ptr<T>&);
template<Record T> void read(const Json&, T&);

template<class Item> void write(std::string& out, const std::vector<Item>& list) {
    char before = '[';
    for (auto& item : list) {
        out += before;
        before = ',';
        write(out, item);
    }
    out += list.empty() ? "[]" : "]";
}
template<class Key, class Value> void write(std::string& out, const OrderedMap<Key, Value>& map) {
    char before = '{';
    for (auto& [key, value] : map) {
        out += before;
        before = ',';
        write(out, std::string(keyText(key)));
        out += ':';
        write(out, value);
    }
    out += map.empty() ? "{}" : "}";
}
template<class T> void write(std::string& out, const std::shared_ptr<T>& shared) {
    if (shared) write(out, *shared);
    else out += "null";
}
template<Record T> void write(std::string& out, const T& record) {
    char before = '{';
    const_cast<T&>(record).members([&](const char* name, auto& member) {
        out += before;
        before = ',';
        out += '"';
        out += name;
        out += "\":";
        write(out, member);
    });
    out += '}';
}

template<class Item> void read(const Json& from, std::vector<Item>& list) {
    list.clear();
    for (auto& item : from.items) read(item, list.emplace_back());
}
template<class Key, class Value> void read(const Json& from, OrderedMap<Key, Value>& map) {
    map.clear();
    for (size_t i = 0; i < from.names.size(); ++i) {
        Key key;
        readKey(from.names[i], key);
        read(from.items[i], map[key]);
    }
}
template<class T> void read(const Json& from, std::shared_ptr<T>& shared) {
    if (from.kind == Json::Kind::none) {
        shared = nullptr;
        return;
    }
    shared = std::make_shared<T>();
    read(from, *shared);
}
template<Record T> void read(const Json& from, T& record) {
    record.members([&](const char* name, auto& member) {
        for (size_t i = 0; i < from.names.size(); ++i)
            if (from.names[i] == name) read(from.items[i], member);
    });
}
}

template<class T> std::string toJson(const T& record) {
    std::string out;
    json::write(out, record);
    return out;
}
template<class T> bool fromJson(const std::string& text, T& record) {
    Json tree;
    if (!Json::read(text, tree)) return false;
    json::read(tree, record);
    return true;
}
