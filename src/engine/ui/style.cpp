/*
 * Reads Styles.xml and the files it includes into four tables by name, answers lookups from these,
 * and paints a look from its numbers. `load` gathers all files first, and only when their text is
 * new and faultless does it empty the tables and enter one file after the other. A look takes its
 * colours and the look it builds on from what has been entered by then, so these must stand
 * further up or in a file gathered before. References from `look` and `text` point into the tables
 * and do not outlive a load that refills them.
 */
#include "engine/ui/style.h"
#include "engine/core/log.h"
#include "engine/core/missing.h"
#include "engine/data/files.h"
#include <algorithm>
#include <charconv>
#include <deque>
#include <pugixml.hpp>
#include <sstream>
#include <unordered_map>

using glm::vec2;

namespace {
std::unordered_map<std::string, Colour> colours;
std::unordered_map<std::string, Look> looks;
std::unordered_map<std::string, TextKind> kinds;
std::unordered_map<std::string, char32_t> icons;
unsigned loads = 0;

template<class Map> auto* found(const Map& map, const std::string& name) {
    auto entry = map.find(name);
    return entry == map.end() ? nullptr : &entry->second;
}

bool readWhole(std::string_view text, uint32_t& value, int base) {
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value, base);
    return error == std::errc() && end == text.data() + text.size();
}

/// The words of one attribute, taken one after the other.
class Words {
public:
    explicit Words(pugi::xml_attribute attribute) : in(attribute.value()) {}
    // Gives 0 for a missing or unreadable number; after an unreadable one the stream has failed,
    // and the words behind it count as missing too.
    float number() {
        float value = 0;
        in >> value;
        return value;
    }
    Colour colour(Colour otherwise = {}) {
        std::string word;
        return in >> word ? styles::colour(word) : otherwise;
    }

private:
    std::istringstream in;
};

TextKind readKind(pugi::xml_node entry) {
    int outline = entry.attribute("outline").as_int();
    return {.colour = entry.attribute("colour").value(),
            .font = entry.attribute("font").value() == std::string("display") ? Font::Display : Font::Text,
            .size = entry.attribute("size").as_float(30),
            .outline = outline,
            .drop = entry.attribute("drop").as_int(outline),
            .second = entry.attribute("second").as_bool()};
}

void readGround(pugi::xml_node entry, Look& look) {
    if (auto ink = entry.attribute("ink")) {
        // An ink begins a new ground: the inherited second colour and outline are dropped, and
        // both inks are the same until the entry says otherwise.
        Colour colour = styles::colour(ink.value());
        look.ground = Ground{.ink = colour, .second = colour, .outlined = false};
    }
    if (!look.ground) return;
    if (auto second = entry.attribute("second")) look.ground->second = styles::colour(second.value());
    if (auto outline = entry.attribute("outline")) {
        look.ground->outline = styles::colour(outline.value());
        look.ground->outlined = true;
    }
}

/// "key.red" is a "key" with differences.
Look readLook(pugi::xml_node entry, const std::string& name) {
    // Cuts at the last dot, so "key.red.big" builds on "key.red". A name without a dot is looked
    // up whole and is not entered yet, so it starts from an empty look.
    const Look* like = found(looks, name.substr(0, name.rfind('.')));
    Look look = like ? *like : Look{};
    for (auto attribute : entry.attributes()) {
        std::string_view what = attribute.name();
        Words words(attribute);
        if (what == "fill") {
            look.filled = true;
            look.top = words.colour();
            look.bottom = words.colour(look.top);
        } else if (what == "edge") {
            look.edge = words.number();
            // A width without a colour does not keep the inherited colour but sets a plain one;
            // lip and shadow do the same.
            look.edgeColour = words.colour();
        } else if (what == "lip") {
            look.lip = words.number();
            look.lipColour = words.colour();
        } else if (what == "shadow") {
            look.shadowDown = words.number();
            look.shadowBlur = words.number();
            look.shadowColour = words.colour();
        } else if (what == "tail") look.tail = words.number();
        else if (what == "radius") look.radius = words.number();
    }
    readGround(entry, look);
    return look;
}

struct StyleFile {
    std::string name, xml, fault;
    pugi::xml_document document;

    std::string placeAt(ptrdiff_t offset) const {
        return name + ":" + std::to_string(1 + std::count(xml.begin(), xml.begin() + offset, '\n'));
    }
};

void readWithIncluded(const std::string& name, std::deque<StyleFile>& files) {
    if (std::ranges::count(files, name, &StyleFile::name)) return;
    // Added before its includes are followed, so files that include each other end the recursion.
    // The deque keeps `file` valid while deeper calls add more.
    StyleFile& file = files.emplace_back();
    file.name = name;
    if (!resources().read(name, file.xml)) file.fault = name + " is missing";
    else if (auto result = file.document.load_string(file.xml.c_str()); !result)
        file.fault = file.placeAt(result.offset) + ": " + result.description();
    for (auto include : file.document.document_element().children("include"))
        readWithIncluded(include.attribute("file").value(), files);
}

using Places = std::unordered_map<std::string, std::string>;  ///< where each name was given: "look key.red"

void enterStyles(const StyleFile& file, Places& places) {
    for (auto entry : file.document.document_element()) {
        auto isNew = [&](const std::string& what, const std::string& name) {
            std::string here = file.placeAt(entry.offset_debug());
            // The first to give a name wins, across all files of a load. The kind is part of the
            // key, so a colour and a look may share a name.
            auto [first, fresh] = places.emplace(what + " " + name, here);
            if (!fresh)
                logs::fault(here + ": the " + first->first + " is at " + first->second + " already, and stays so");
            return fresh;
        };
        std::string what = entry.name(), name = entry.attribute("name").value();
        if (what == "colour" && isNew(what, name)) colours[name] = styles::colour(entry.attribute("is").value());
        if (what == "text" && isNew(what, name)) kinds[name] = readKind(entry);
        if (what == "look" && isNew(what, name)) looks.emplace(name, readLook(entry, name));
        if (what != "icons") continue;
        std::istringstream words(entry.text().get());
        for (uint32_t code; words >> name >> std::hex >> code;)
            if (isNew("icon", name)) icons[name] = code;
    }
}

/// A bar keeps both round ends however little of it is filled. To grow from the start nevertheless, a short one is
/// longer than its share: by the whole of its ends at first, and by nothing once it is twice as long as these.
Canvas::Box filledPart(vec2 size, float radius, Fill fill) {
    if (fill.share >= 1 || fill.from >= FillFrom::clockwise) return {vec2(0), size, radius};
    const int axis = fill.from >= FillFrom::top;
    // With 200 x 20 and a radius of 10, `ends` is 20 and `exact` 40: a share of 0.1 asks for 20
    // and gets 30, one of 0.2 gets its 40. With square corners both are 0 and the length is left
    // alone.
    const float ends = std::min({size.x, size.y, 2 * radius}), exact = std::clamp(size[axis] / 2, ends, 2 * ends);
    vec2 part = size;
    part[axis] *= fill.share;
    if (part[axis] < exact) part[axis] = glm::mix(ends, exact, part[axis] / exact);
    return {fill.from == FillFrom::right || fill.from == FillFrom::bottom ? size - part : vec2(0), part, radius};
}
}

void Look::paint(Canvas& canvas, vec2 size, Fill fill) const {
    if (fill.share <= 0) return;
    Canvas::Box face = filledPart(size, radius, fill);
    // Painted from the bottom up, since each part may cover some of the one before. The shadow
    // reaches further down by the lip.
    if (shadowBlur > 0)
        canvas.shadow({face.at, face.size + vec2(0, lip), radius}, shadowDown, shadowBlur, shadowColour);
    if (tail > 0) {  // a corner of a square looks out below
        const Canvas::Pose before = canvas.pose;
        // For a tail of 40 the square's middle lies 10 above the lower edge and its corner 28
        // below that middle, so about 18 show, less the rounding.
        canvas.pose = before.turned({size.x / 2, size.y - tail / 4}, 45);
        canvas.box({vec2(-tail / 2), vec2(tail), 5}, bottom);
        canvas.pose = before;
    }
    if (lip > 0) canvas.box({face.at + vec2(0, lip), face.size, radius}, lipColour);
    if (filled) canvas.box(face, top, bottom, edge, edgeColour, fill.from >= FillFrom::clockwise ? fill : Fill{});
}

// `value` is left untouched when the text is no colour.
bool fromText(const std::string& text, Colour& value) {
    size_t slash = text.find('/');
    std::string name = text.substr(0, slash);
    uint32_t digits = 0, percent = 0;
    if (slash != text.npos && !(readWhole(text.substr(slash + 1), percent, 10) && percent <= 100)) return false;
    bool written = name.starts_with('#') && readWhole(name.substr(1), digits, 16);
    // The length counts the sign: 7 means six digits without cover, 9 has the cover in the last
    // two, so 80 becomes 128 / 255.
    if (written && name.size() == 7) value = Colour(digits);
    else if (written && name.size() == 9) value = Colour(digits >> 8, (digits & 255) / 255.f);
    else if (auto* named = found(colours, name)) value = *named;
    else return false;
    // Replaces the cover that the colour had instead of multiplying it; adding 50 rounds to the
    // nearest, so 55 becomes 140.
    if (slash != text.npos) value.value.a = uint8_t((percent * 255 + 50) / 100);
    return true;
}

bool styles::load() {
    static std::optional<std::string> known;
    std::deque<StyleFile> files;
    readWithIncluded("Styles.xml", files);
    std::string all;
    for (auto& file : files) all += file.xml;
    if (all == known) return false;
    // Remembered even if a file turns out broken, so the same fault is reported once and not at
    // every call.
    known = all;
    // One broken file keeps all tables as they were, since nothing has been emptied yet.
    if (auto broken = std::ranges::find_if(files, [](auto& file) { return !file.fault.empty(); });
        broken != files.end()) {
        logs::error(broken->fault + "; the styles stay as they are");
        return false;
    }
    colours = {};
    looks = {};
    kinds = {};
    icons = {};
    Places places;
    for (auto& file : files) enterStyles(file, places);
    ++loads;
    return true;
}

const Look& styles::look(const std::string& name) {
    static const Look nothing;
    if (auto* look = found(looks, name)) return *look;
    reportMissing("look", name, "not in Styles.xml");
    return nothing;
}

bool styles::hasLook(const std::string& name) { return looks.contains(name); }

const TextKind& styles::text(const std::string& name) {
    static const TextKind plain;
    if (auto* kind = found(kinds, name)) return *kind;
    reportMissing("kind of text", name, "not in Styles.xml");
    return plain;
}

Colour styles::colour(const std::string& text) {
    Colour value;
    if (!fromText(text, value)) reportMissing("colour", text, "not in Styles.xml");
    return value;
}

// A missing icon is not reported; the 0 is the only sign of it.
char32_t styles::icon(const std::string& name) {
    auto* code = found(icons, name);
    return code ? *code : 0;
}

unsigned styles::generation() { return loads; }
