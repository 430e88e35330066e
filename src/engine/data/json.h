#pragma once
#include "engine/data/date_time.h"
#include "engine/data/each.h"
#include "engine/data/ordered_map.h"
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>
#include <memory>
#include <string>
#include <vector>

// A record lists its members once, in the order in which files hold them, class-wide ones included:
//     struct OpeData { int Index = 0; bool IsFinished = false; MEMBERS(Index, IsFinished); };
//     std::string text = toJson(ope);      bool good = fromJson(text, ope, "cars.rec");
// Writing gives the same bytes for the same values on every machine. Reading skips unknown members, leaves missing
// ones as they are, and skips and reports those of the wrong kind. A record's `afterReading()` is called if it has one.
#define MEMBER_ONE(visit, Name) visit(#Name, Name);
#define VISIT_MEMBERS(visit, ...) EACH(MEMBER_ONE, visit, __VA_ARGS__) static_assert(true)
#define MEMBERS(...)                                                                                                   \
    template<class Visit> void members(Visit&& visit) { VISIT_MEMBERS(visit, __VA_ARGS__); }                           \
    static_assert(true)

// Names the texts of a record that stand as null in its file while they are empty.
#define IS_SAME_MEMBER(text, Name) || &text == &Name
#define NULL_WHEN_EMPTY(...)                                                                                           \
    bool isNullWhenEmpty(const std::string& text) const { return false EACH(IS_SAME_MEMBER, text, __VA_ARGS__); }      \
    static_assert(true)

/// Text that was read as JSON.
struct Json {
    enum class Kind { none, boolean, number, text, list, object } kind = Kind::none;
    double number = 0;
    std::string text;                ///< of a text; of a number, as written
    std::vector<std::string> names;  ///< of an object's items
    std::vector<Json> items;

    /// When the text is no JSON and `source` names its file, the log tells where it goes wrong.
    static bool read(const std::string& text, Json& into, const std::string& source = "");
    const Json* find(std::string_view name) const;  ///< the last member of that name, or null
};

namespace json {
/// Where a value stands, for reports: "cars.rec: AllCarDic: 10001: BuyPrice". Without a file's name nothing is
/// reported.
struct Place {
    std::string_view name;
    const Place* within = nullptr;
    /// True when the value is of that kind. Another kind is reported; null is not, it only means "nothing".
    bool holds(const Json& value, Json::Kind kind) const;
    void report(const std::string& what) const;
};

template<class T>
concept Record = requires(T& record) { record.members([](const char*, auto&) {}); };
template<class T>
concept Enumeration = std::is_enum_v<T>;

void write(std::string& out, bool);
void write(std::string& out, int);
void write(std::string& out, int64_t);
void write(std::string& out, double);
void write(std::string& out, const std::string&);
inline void write(std::string& out, float value) { write(out, double(value)); }
inline void write(std::string& out, DateTime value) { write(out, value.text()); }
template<Enumeration T> void write(std::string& out, T value) { write(out, int(value)); }
inline void writeKey(std::string& out, const std::string& key) { write(out, key); }
inline void writeKey(std::string& out, int key) { write(out, std::to_string(key)); }

// Each `read` tells whether it has assigned the value.
bool read(const Json&, bool&, const Place&);
bool read(const Json&, int&, const Place&);
bool read(const Json&, int64_t&, const Place&);
bool read(const Json&, double&, const Place&);
bool read(const Json&, float&, const Place&);
bool read(const Json&, std::string&, const Place&);
bool read(const Json&, DateTime&, const Place&);
bool read(const Json&, glm::vec2&, const Place&);  ///< vectors are lists of their numbers
bool read(const Json&, glm::vec3&, const Place&);
bool read(const Json&, glm::vec4&, const Place&);
bool readKey(const std::string& name, std::string& key, const Place&);
bool readKey(const std::string& name, int& key, const Place&);
template<Enumeration T> bool read(const Json& from, T& value, const Place& place) {
    int number = 0;
    if (!read(from, number, place)) return false;
    value = T(number);
    return true;
}
/// Curves and the like stand as a text, written as in templates.
template<class T>
    requires std::is_class_v<T> && requires(T& value) { fromText(std::string(), value); }
bool read(const Json& from, T& value, const Place& place) {
    if (!place.holds(from, Json::Kind::text)) return false;
    if (fromText(from.text, value)) return true;
    place.report('"' + from.text + "\" does not read");
    return false;
}

// Declared first, so that each finds the others.
template<class Item> void write(std::string&, const std::vector<Item>&);
template<class Key, class Value> void write(std::string&, const OrderedMap<Key, Value>&);
template<class T> void write(std::string&, const std::shared_ptr<T>&);
template<Record T> void write(std::string&, const T&);
template<class Item> bool read(const Json&, std::vector<Item>&, const Place&);
template<class Key, class Value> bool read(const Json&, OrderedMap<Key, Value>&, const Place&);
template<class T> bool read(const Json&, std::shared_ptr<T>&, const Place&);
template<Record T> bool read(const Json&, T&, const Place&);

/// Every item is followed by a comma; the last one's makes way for the bracket.
inline void closeWith(std::string& out, char bracket) {
    if (out.back() == ',') out.back() = bracket;
    else out += bracket;
}

template<class Item> void write(std::string& out, const std::vector<Item>& list) {
    out += '[';
    for (const Item& item : list) {
        write(out, item);
        out += ',';
    }
    closeWith(out, ']');
}

template<class Key, class Value> void write(std::string& out, const OrderedMap<Key, Value>& map) {
    out += '{';
    for (auto& [key, value] : map) {
        writeKey(out, key);
        out += ':';
        write(out, value);
        out += ',';
    }
    closeWith(out, '}');
}

template<class T> void write(std::string& out, const std::shared_ptr<T>& shared) {
    if (shared) write(out, *shared);
    else out += "null";
}

template<Record T> void write(std::string& out, const T& record) {
    out += '{';
    const_cast<T&>(record).members([&](const char* name, auto& member) {
        bool isNull = false;
        if constexpr (requires { record.isNullWhenEmpty(member); })
            isNull = member.empty() && record.isNullWhenEmpty(member);
        out.append("\"").append(name).append("\":");
        if (isNull) out += "null";
        else write(out, member);
        out += ',';
    });
    closeWith(out, '}');
}

template<class Item> bool read(const Json& from, std::vector<Item>& list, const Place& place) {
    if (!place.holds(from, Json::Kind::list)) return false;
    list.clear();
    for (size_t i = 0; i < from.items.size(); ++i) {
        Item item{};
        if (read(from.items[i], item, Place{std::to_string(i), &place})) list.push_back(std::move(item));
    }
    return true;
}

template<class Key, class Value> bool read(const Json& from, OrderedMap<Key, Value>& map, const Place& place) {
    if (!place.holds(from, Json::Kind::object)) return false;
    map.clear();
    for (size_t i = 0; i < from.names.size(); ++i) {
        Key key{};
        Value value{};
        Place entry{from.names[i], &place};
        if (readKey(from.names[i], key, entry) && read(from.items[i], value, entry)) map[key] = std::move(value);
    }
    return true;
}

template<class T> bool read(const Json& from, std::shared_ptr<T>& shared, const Place& place) {
    auto fresh = from.kind == Json::Kind::none ? nullptr : std::make_shared<T>();
    if (fresh && !read(from, *fresh, place)) return false;
    shared = std::move(fresh);
    return true;
}

template<Record T> bool read(const Json& from, T& record, const Place& place) {
    if (!place.holds(from, Json::Kind::object)) return false;
    record.members([&](const char* name, auto& member) {
        if (const Json* value = from.find(name)) read(*value, member, Place{name, &place});
    });
    if constexpr (requires { record.afterReading(); }) record.afterReading();
    return true;
}
}

template<class T> std::string toJson(const T& record) {
    std::string out;
    json::write(out, record);
    return out;
}

/// False, with `record` untouched, when the text is no JSON or as a whole of the wrong kind.
/// With the name of the text's file in `source`, whatever is wrong goes to the log with its place.
template<class T> bool fromJson(const std::string& text, T& record, const std::string& source = "") {
    Json tree;
    return Json::read(text, tree, source) && json::read(tree, record, json::Place{source});
}
