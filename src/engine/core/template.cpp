/*
 * Entry points through which other code makes and queries templates; TemplateFile looks up and
 * keeps the files, TemplateReader builds the nodes and calls actions. Creating builds only when
 * the file is there, under the given parent or else the world's scene.
 */
#include "engine/core/template.h"
#include "engine/core/missing.h"
#include "engine/core/template_reader.h"
#include "engine/core/world.h"

Ref<Node> createTemplate(const std::string& path, Node* parent, const Settings& settings) {
    auto file = TemplateFile::of(path);
    if (!file) {
        reportMissing("template", path, "there is no " + path + ".xml");
        return nullptr;
    }
    return TemplateReader::create(*file, parent ? *parent : world().scene(), settings);
}

bool templateExists(const std::string& path) { return bool(TemplateFile::of(path)); }

Ref<Node> createIfExists(const std::string& path, Node* parent, const Settings& settings) {
    return templateExists(path) ? createTemplate(path, parent, settings) : nullptr;
}

// The query finds the attribute at any depth, and the set drops repeats. Values come as written: a
// `$name` is not filled in.
std::set<std::string> valuesInTemplate(const std::string& path, const std::string& attribute) {
    std::set<std::string> values;
    if (auto file = TemplateFile::of(path))
        for (auto& found : file->root().select_nodes(("//@" + attribute).c_str()))
            values.insert(found.attribute().value());
    return values;
}

bool reloadTemplates() { return TemplateFile::readSaved(); }

void forgetTemplates() { TemplateFile::forgetAll(); }

// The nearest node that offers the action wins; a null start gives false.
bool callAction(Node* from, const std::string& action, const std::string& text) {
    for (; from; from = from->parent())
        if (TemplateReader::callActionOn(*from, action, text)) return true;
    return false;
}

void addForAttribute(const std::string& attribute, const std::string& component) {
    TemplateReader::classForAttribute()[attribute] = component;
}
