#include "engine/ui/style.h"
#include "engine/core/log.h"
#include <pugixml.hpp>
#include <sstream>
#include <unordered_map>

namespace {
std::unordered_map<std::string, Colour> colours;
std::unordered_map<std::string, Look> looks;
std::unordered_map<std::string, TextKind> kinds;
std::unordered_map<std::string, std::string> icons, words;

std::string utf8(uint32_t code) {
    return {char(0xE0 | code >> 12), char(0x80 | (code >> 6 & 63)), char(0x80 | (code & 63))};
}
template<class Map> auto* found(const Map& map, const std::string& name) {
    auto at = map.find(name);
    return at == map.end() ? nullptr : &at->second;
}
}

bool styles::colour(const std::string& text, Colour& value) {
    size_t slash = text.find('/');
    std::string name = text.substr(0, slash);
    if (!name.empty() && name[0] == '#') value = Colour(uint32_t(std::stoul(name.substr(1), nullptr, 16)));
    else if (auto* named = found(colours, name)) value = *named;
    else return false;
    if (slash != std::string::npos) value.value.a = uint8_t(std::stof(text.substr(slash + 1)) * 2.55f + 0.5f);
    return true;
}

void styles::load(const std::string& xml) {
    pugi::xml_document document;
    if (!document.load_string(xml.c_str())) return logs::error("Styles.xml cannot be read");
    colours.clear(), looks.clear(), kinds.clear(), icons.clear();
    auto read = [](const std::string& name, Colour& value) {
        if (!colour(name, value)) logs::error("Styles.xml: no colour " + name);
    };
    for (auto entry : document.document_element()) {
        std::string what = entry.name(), name = entry.attribute("name").value();
        if (what == "colour") read(entry.attribute("is").value(), colours[name]);
        if (what == "icons") {
            std::istringstream in(entry.text().get());
            std::string key, code;
            while (in >> key >> code) icons[key] = utf8(uint32_t(std::stoul(code, nullptr, 16)));
        }
        if (what == "text") {
            TextKind kind;
            kind.font = entry.attribute("font").value() == std::string("display") ? Font::Display : Font::Text;
            kind.size = entry.attribute("size").as_float(), kind.outline = entry.attribute("outline").as_int(),
            kind.drop = entry.attribute("drop").as_int(kind.outline);
            kind.second = entry.attribute("second").as_bool(), kind.shrinks = kind.font == Font::Display;
            kind.colour = entry.attribute("colour").value();
            kinds[name] = kind;
        }
        if (what != "look") continue;
        Look look;
        if (auto* like = found(looks, name.substr(0, name.rfind('.'))))
            look = *like;  // "key.red" is a "key" with differences
        for (auto attribute : entry.attributes()) {
            std::string key = attribute.name(), a, b, c, d;
            std::istringstream in(attribute.value());
            in >> a >> b >> c >> d;
            if (key == "fill") read(a, look.top), read(b.empty() ? a : b, look.bottom), look.filled = true;
            if (key == "edge") look.edge = std::stof(a), read(b, look.edgeColour);
            if (key == "lip") look.lip = std::stof(a), read(b, look.lipColour);
            if (key == "tail") look.tail = std::stof(a);
            if (key == "radius") look.radius = std::stof(a);
            if (key == "shadow")
                look.shadowDown = std::stof(a), look.shadowBlur = std::stof(b), read(c, look.shadowColour);
            if (key == "ink")
                read(a, look.ground.ink), look.hasInk = true, look.ground.second = look.ground.ink,
                                          look.ground.outlined = false;
        }
        if (auto second = entry.attribute("second")) read(second.value(), look.ground.second);
        if (auto outline = entry.attribute("outline"))
            read(outline.value(), look.ground.outline), look.ground.outlined = true;
        looks[name] = look;
    }
}

const Look* styles::look(const std::string& name) { return found(looks, name); }
const TextKind& styles::text(const std::string& name) {
    static const TextKind plain;
    auto* kind = found(kinds, name);
    return kind ? *kind : plain;
}
const std::string* styles::icon(const std::string& name) { return found(icons, name); }

void texts::load(const std::string& lines) {
    words.clear();
    std::istringstream in(lines);
    for (std::string line; std::getline(in, line);) {
        size_t at = line.find(" = ");
        if (at != std::string::npos && line.compare(0, 2, "//")) words[line.substr(0, at)] = line.substr(at + 3);
    }
}
const std::string& texts::of(const std::string& key) {
    auto* text = found(words, key);
    return text ? *text : key;
}
