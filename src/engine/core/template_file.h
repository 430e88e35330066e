#pragma once
#include <memory>
#include <pugixml.hpp>
#include <set>
#include <string>

/// The file of a template, read once. Only the template reader needs it.
class TemplateFile {
public:
    /// Null when there is none; one that is no XML is reported too.
    static std::shared_ptr<const TemplateFile> of(const std::string& path);
    /// Takes in what has been saved since; false when nothing has. A file that is broken now stays as it was.
    static bool readSaved();
    static void forgetAll();

    pugi::xml_node root() const { return document.document_element(); }
    bool asksFor(const std::string& setting) const { return askedFor.contains(setting); }  ///< as `$setting`
    std::string placeOf(pugi::xml_node element) const;                                     ///< "file:line"

    std::string path;

private:
    static std::shared_ptr<const TemplateFile> parse(const std::string& path, const std::string& text,
                                                     std::string& fault);
    std::string placeAt(ptrdiff_t offset) const;

    std::string text;
    pugi::xml_document document;
    std::set<std::string> askedFor;
};

/// `$name` or `$name:standard` within a text.
struct Placeholder {
    size_t begin = std::string::npos, end = 0;
    std::string name, standard;
    bool hasStandard = false;

    static Placeholder firstIn(const std::string& text, size_t from);
    explicit operator bool() const { return begin != std::string::npos; }
};
