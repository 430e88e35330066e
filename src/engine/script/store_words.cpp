// `set` and `value`: a script's way into the key store.
#include "engine/data/saved.h"
#include "engine/data/text.h"
#include "engine/script/player.h"
#include <cmath>
#include <map>
#include <variant>

namespace {
using Value = std::variant<int, double, std::string>;

/// The store does not tell a key's type, but only a read of the right type ignores its default.
std::optional<Value> stored(const std::string& key) {
    KeyStore& store = keyStore();
    // Two reads with different defaults agree only if the key holds this type: a missing key gives
    // 0 and then 1, a stored 0 gives 0 twice.
    if (int whole = store.getInt(key, 0); whole == store.getInt(key, 1)) return whole;
    if (double real = store.getDouble(key, 0); real == store.getDouble(key, 1)) return real;
    if (std::string text = store.getString(key, ""); text == store.getString(key, "?")) return text;
    return std::nullopt;
}

Value readValue(ScriptLine& line) {
    if (line.accept("true")) return 1;
    if (line.accept("false")) return 0;
    if (line.atQuoted()) return line.text();
    if (!line.atNumber()) line.lacks("a number, true, false or a text in quotes");
    // The dot decides the kind: 5 is a whole number, 5.0 a fraction.
    return line.peek().find('.') == std::string::npos ? Value(line.whole()) : Value(line.number());
}

std::optional<double> numberIn(const Value& value) {
    if (auto* whole = std::get_if<int>(&value)) return *whole;
    if (auto* real = std::get_if<double>(&value)) return *real;
    return std::nullopt;
}

/// The game asks a key for one kind of value only, and does not see another.
[[noreturn]] void failOnKind(const std::string& key, const Value& held, const Value& given) {
    constexpr const char* kinds[] = {"a whole number", "a fraction", "a text"};
    throw ScriptFailure(formatText("{0} holds {1}, not {2}", key, kinds[held.index()], kinds[given.index()]));
}

void set(ScriptLine& line, ScriptPlayer&) {
    std::string key = line.word();
    Value value = readValue(line);
    line.expectEnd();
    // A new key takes the kind it is given. An existing one keeps its own: 5 is stored as 5.0
    // where a fraction was, but 2.5 for a whole number fails before anything is written.
    const Value old = stored(key).value_or(value);
    auto number = numberIn(value);
    if (number && std::holds_alternative<double>(old)) value = *number;
    if (value.index() != old.index()) failOnKind(key, old, value);
    if (auto* whole = std::get_if<int>(&value)) keyStore().setInt(key, *whole);
    else if (number) keyStore().setDouble(key, *number);
    else keyStore().setString(key, std::get<std::string>(value));
}

std::partial_ordering compare(const Value& found, const Value& wanted) {
    auto first = numberIn(found), second = numberIn(wanted);
    // number() reads a float, so 0.1 arrives as about 0.1000000015 and would not equal the same
    // number stored as a double; hence the tolerance.
    if (first && second)
        return std::abs(*first - *second) < 1e-4 ? std::partial_ordering::equivalent : first <=> second;
    // Different texts are unordered: != holds for them, while <, >, <= and >= do not.
    return found == wanted ? std::partial_ordering::equivalent : std::partial_ordering::unordered;
}

/// Designers tune amounts by up to two fifths. From an empty balance on, that still tells one payment from two or none.
bool isAbout(const Value& found, const Value& wanted) {
    // For 100 this takes 60 and 140, but neither 0 nor 200. For 0 it takes only 0.
    auto first = numberIn(found), second = numberIn(wanted);
    return first && second && std::abs(*first - *second) <= std::abs(*second) * 0.41;
}

Condition value(ScriptLine& line) {
    using Test = bool (*)(std::partial_ordering);
    static const std::map<std::string, Test> signs = {{"=", std::is_eq}, {"!=", std::is_neq},  {"<", std::is_lt},
                                                      {">", std::is_gt}, {"<=", std::is_lteq}, {">=", std::is_gteq}};
    std::string key = line.word();
    auto found = [key] {
        auto show = [](const auto& value) { return formatText("{0}", value); };
        return stored(key) ? std::visit(show, *stored(key)) : "no such key";
    };
    // The lambdas copy the key and read the store at each call, so a condition can be asked again
    // while the game goes on.
    if (line.atEnd()) return {[key] { return bool(stored(key)); }, found};
    if (line.accept("about"))
        return {[key, wanted = line.number()] { return stored(key) && isAbout(*stored(key), wanted); }, found};
    // A sign in quotes is a text to compare with, and without a sign the test is for equality.
    Test test = signs.at(!line.atQuoted() && signs.contains(line.peek()) ? line.word() : "=");
    auto holds = [key, test, wanted = readValue(line)] {
        auto value = stored(key);
        if (value && bool(numberIn(*value)) != bool(numberIn(wanted))) failOnKind(key, *value, wanted);
        // A missing key fails each of the tests, even !=.
        return value && test(compare(*value, wanted));
    };
    return {holds, found};
}

const ScriptWord setWord("set", set);
const ScriptCondition valueCondition("value", value);
}
