#include "engine/core/template.h"
#include "engine/core/missing.h"
#include "engine/core/template_reader.h"
#include "engine/core/world.h"
#include <algorithm>
#include <utility>

bool templatesReload = false;

namespace {
/// How to make an object anew when its file changes.
struct Made {
    Ref<Node> node;
    std::string path;
    Settings settings;
};
std::vector<Made> made;

bool liesInsideAnother(const Made& inner, const std::vector<Made>& all) {
    return std::ranges::any_of(all,
                               [&](auto& outer) { return outer.node && inner.node->parent()->isWithin(outer.node); });
}

bool makeAnew(const Made& old) {
    Ref<Node> parent = old.node->parent();
    size_t index = old.node->index();
    Ref<Node> fresh = createTemplate(old.path, parent, old.settings);
    if (!fresh) return false;
    old.node->hide();
    old.node->destroy();
    fresh->setIndex(index);
    return true;
}
}

Ref<Node> createTemplate(const std::string& path, Node* parent, const Settings& settings) {
    auto file = TemplateFile::of(path);
    if (!file) {
        reportMissing("template", path, "there is no " + path + ".xml");
        return nullptr;
    }
    Ref<Node> node = TemplateReader::create(*file, parent ? *parent : world().scene(), settings);
    if (templatesReload) made.push_back({node, path, settings});
    return node;
}

bool templateExists(const std::string& path) { return bool(TemplateFile::of(path)); }

Ref<Node> createIfExists(const std::string& path, Node* parent, const Settings& settings) {
    return templateExists(path) ? createTemplate(path, parent, settings) : nullptr;
}

std::set<std::string> valuesInTemplate(const std::string& path, const std::string& attribute) {
    std::set<std::string> values;
    if (auto file = TemplateFile::of(path))
        for (auto& found : file->root().select_nodes(("//@" + attribute).c_str()))
            values.insert(found.attribute().value());
    return values;
}

int reloadTemplates() {
    std::erase_if(made, [](const Made& each) { return !each.node || !each.node->parent(); });
    if (!TemplateFile::anyChangedOnDisk()) return 0;
    TemplateFile::forgetAll();
    int count = 0;
    auto before = std::exchange(made, {});
    for (const Made& old : before) {
        if (!old.node->parent() || liesInsideAnother(old, before)) continue;
        if (makeAnew(old)) ++count;
        else made.push_back(old);  // it stays as it is until its file is mended
    }
    return count;
}

void forgetTemplates() {
    TemplateFile::forgetAll();
    made.clear();
}

bool callAction(Node* from, const std::string& action, const std::string& text) {
    for (; from; from = from->parent())
        if (TemplateReader::callActionOn(*from, action, text)) return true;
    return false;
}

void addForAttribute(const std::string& attribute, const std::string& component) {
    TemplateReader::classForAttribute()[attribute] = component;
}
