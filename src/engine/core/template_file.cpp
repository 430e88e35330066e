/*
 * Reads template files by path, keeps their text and hands out the parsed documents as shared
 * pointers. A path stays known once asked for, even without a file, so `of` does not read it again
 * until `forgetAll`; new text comes in through `readSaved`. Documents beyond a limit are dropped,
 * the longest unasked first, and parsed again from the kept text on demand. Placeholder finds the
 * `$name` marks that tell which settings a file asks for.
 */
#include "engine/core/template_file.h"
#include "engine/core/log.h"
#include "engine/core/missing.h"
#include "engine/data/files.h"
#include <algorithm>
#include <cctype>
#include <map>
#include <utility>

namespace {
struct Known {
    std::string text;  ///< empty when there was no file
    std::shared_ptr<const TemplateFile> file;
    bool putAside = false;  ///< `file` has been given up, and can be had again from the text
    uint64_t lastAsked = 0;
    std::string broken;  ///< what has been saved since, when it is no XML
};
std::map<std::string, Known> known;
uint64_t asked = 0;

/// A parsed file takes 32 kilobytes, however short, and is parsed again in some microseconds.
void putOldestAside() {
    constexpr size_t mostParsed = 64;
    std::vector<Known*> parsed;
    for (auto& [path, entry] : known)
        if (entry.file) parsed.push_back(&entry);
    if (parsed.size() <= mostParsed) return;
    // One is enough, as `of` adds at most one document per call; that one has the highest number
    // and is not chosen. Whoever still holds the dropped pointer keeps its document.
    Known& oldest = **std::ranges::min_element(parsed, {}, &Known::lastAsked);
    oldest.file.reset();
    oldest.putAside = true;
}

bool isNameLetter(char letter) { return std::isalnum(static_cast<unsigned char>(letter)) || letter == '_'; }
}

std::shared_ptr<const TemplateFile> TemplateFile::of(const std::string& path) {
    auto [place, isNew] = known.try_emplace(path);
    Known& entry = place->second;
    entry.lastAsked = ++asked;
    // A known path is parsed again only when its document was put aside; one that was missing or
    // broken gives null without a new attempt.
    const bool canParse = isNew ? resources().read(path + ".xml", entry.text) : std::exchange(entry.putAside, false);
    if (canParse) {
        std::string fault;
        entry.file = parse(path, entry.text, fault);
        if (!entry.file) reportMissing("template", path, fault);
        putOldestAside();
    }
    return entry.file;
}

std::shared_ptr<const TemplateFile> TemplateFile::parse(const std::string& path, const std::string& text,
                                                        std::string& fault) {
    auto file = std::make_shared<TemplateFile>();
    // Path and text come first, since `placeAt` needs both to name the line of a fault.
    file->path = path;
    file->text = text;
    if (auto result = file->document.load_buffer(text.data(), text.size()); !result) {
        fault = file->placeAt(result.offset) + ": " + result.description();
        return nullptr;
    }
    // Goes on just behind the `$`, not behind the whole placeholder, so that `$a:$b` yields both a
    // and b.
    for (auto found = Placeholder::firstIn(text, 0); found; found = Placeholder::firstIn(text, found.begin + 1))
        file->askedFor.insert(found.name);
    return file;
}

bool TemplateFile::readSaved() {
    bool any = false;
    for (auto& [path, entry] : known) {
        std::string text, fault;
        const bool written = resources().read(path + ".xml", text) && !text.empty();  // it may be on its way
        // The same broken text is reported only once.
        if (!written || text == entry.broken) continue;
        entry.broken.clear();
        if (text == entry.text) continue;
        if (parse(path, text, fault)) {
            // The fresh entry lets go of the old document; `of` parses the new text when next
            // asked.
            entry = {.text = text, .putAside = true};
            any = true;
        } else {
            entry.broken = text;
            logs::error(fault + "; it stays as it was");
        }
    }
    return any;
}

void TemplateFile::forgetAll() { known.clear(); }

std::string TemplateFile::placeOf(pugi::xml_node element) const { return placeAt(element.offset_debug()); }

std::string TemplateFile::placeAt(ptrdiff_t offset) const {
    auto before = std::string_view(text).substr(0, std::max<ptrdiff_t>(offset, 0));
    return path + ".xml:" + std::to_string(1 + std::ranges::count(before, '\n'));
}

Placeholder Placeholder::firstIn(const std::string& text, size_t from) {
    size_t begin = text.find('$', from);
    // A `$` before a digit, as in `$5`, is plain text. Behind the last character the index reads
    // the closing null, which is no letter.
    while (begin != text.npos && !std::isalpha(static_cast<unsigned char>(text[begin + 1])))
        begin = text.find('$', begin + 1);
    if (begin == text.npos) return {};

    size_t nameEnd = std::find_if_not(text.begin() + begin + 1, text.end(), isNameLetter) - text.begin();
    Placeholder found{begin, nameEnd, text.substr(begin + 1, nameEnd - begin - 1)};
    if (text[nameEnd] == ':') {
        // The default runs to the next space or the end: `$size:12 px` has the default 12 and ends
        // before the space.
        found.end = std::min(text.find(' ', nameEnd), text.size());
        found.standard = text.substr(nameEnd + 1, found.end - nameEnd - 1);
        found.hasStandard = true;
    }
    return found;
}
