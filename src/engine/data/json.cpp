#include "engine/data/json.h"
#include <cmath>
#include <cstdio>
#include <nlohmann/json.hpp>

namespace {
/// Builds our tree from the reader's events, so that no other file pays for the library's headers.
struct Builder {
    std::vector<Json*> open;
    Json& root;
    std::string name;

    Json& next() {
        if (open.empty()) return root;
        if (open.back()->kind == Json::Kind::object) open.back()->names.push_back(name);
        return open.back()->items.emplace_back();
    }
    bool put(Json::Kind kind, double number, std::string text) {
        Json& item = next();
        item.kind = kind;
        item.number = number;
        item.text = std::move(text);
        return true;
    }
    bool start(Json::Kind kind) {
        Json& item = next();
        item.kind = kind;
        open.push_back(&item);
        return true;
    }
    bool finish() {
        open.pop_back();
        return true;
    }

    bool null() {
        next();
        return true;
    }
    bool boolean(bool value) { return put(Json::Kind::boolean, value, value ? "true" : "false"); }
    bool number_integer(int64_t value) { return put(Json::Kind::number, double(value), std::to_string(value)); }
    bool number_unsigned(uint64_t value) { return put(Json::Kind::number, double(value), std::to_string(value)); }
    bool number_float(double value, const std::string& text) { return put(Json::Kind::number, value, text); }
    bool string(std::string& value) { return put(Json::Kind::text, 0, value); }
    bool binary(std::vector<uint8_t>&) { return false; }
    bool start_object(size_t) { return start(Json::Kind::object); }
    bool start_array(size_t) { return start(Json::Kind::list); }
    bool end_object() { return finish(); }
    bool end_array() { return finish(); }
    bool key(std::string& value) {
        name = value;
        return true;
    }
    bool parse_error(size_t, const std::string&, const nlohmann::json::exception&) { return false; }
};
}

bool Json::read(const std::string& text, Json& into) {
    into = {};
    Builder builder{{}, into, {}};
    return nlohmann::json::sax_parse(text, &builder);
}

namespace json {
void write(std::string& out, bool value) { out += value ? "true" : "false"; }
void write(std::string& out, int value) { out += std::to_string(value); }
void write(std::string& out, int64_t value) { out += std::to_string(value); }
void write(std::string& out, double value) {
    char text[40];
    std::snprintf(text, sizeof text, "%.15G", value);
    out += text;
    if (!std::strpbrk(text, ".EN")) out += ".0";
}
void write(std::string& out, const std::string& value) {
    auto unit = [&](unsigned code) {
        char text[16];
        std::snprintf(text, sizeof text, "\\u%04X", code);
        out += text;
    };
    out += '"';
    for (size_t i = 0; i < value.size();) {
        unsigned char first = value[i];
        int more = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : first >= 0xC0 ? 1 : 0;
        unsigned code = more ? first & (0x3F >> more) : first;
        for (int k = 1; k <= more && i + k < value.size(); ++k) code = code << 6 | (value[i + k] & 0x3F);
        i += more + 1;
        if (code == '"' || code == '\\') {
            out += '\\';
            out += char(code);
        } else if (code == '\n') out += "\\n";
        else if (code == '\r') out += "\\r";
        else if (code == '\t') out += "\\t";
        else if (code >= 0x20 && code <= 0x7E) out += char(code);
        else if (code < 0x10000) unit(code);
        else {
            unit(0xD800 + ((code - 0x10000) >> 10));
            unit(0xDC00 + ((code - 0x10000) & 0x3FF));
        }
    }
    out += '"';
}
void read(const Json& from, bool& value) {
    if (from.kind == Json::Kind::boolean) value = from.number;
}
void read(const Json& from, int& value) {
    if (from.kind == Json::Kind::number) value = int(from.number);
}
void read(const Json& from, int64_t& value) {
    if (from.kind == Json::Kind::number) value = std::strtoll(from.text.c_str(), nullptr, 10);
}
void read(const Json& from, double& value) {
    if (from.kind == Json::Kind::number) value = from.number;
}
void read(const Json& from, float& value) {
    if (from.kind == Json::Kind::number) value = float(from.number);
}
void read(const Json& from, std::string& value) {
    if (from.kind == Json::Kind::text) value = from.text;
}
}
