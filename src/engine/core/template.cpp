#include "engine/core/template.h"
#include "engine/core/log.h"
#include "engine/core/missing.h"
#include "engine/core/world.h"
#include "engine/data/files.h"
#include <algorithm>
#include <cctype>
#include <cstring>
#include <map>
#include <memory>
#include <pugixml.hpp>
#include <utility>

namespace {
/// A template file, read once. `settings` are the names that stand behind a "$" in it.
struct Sheet {
    std::string path, text;
    pugi::xml_document document;
    std::vector<std::string> settings;
    bool takes(std::string_view name) const {
        return std::find(settings.begin(), settings.end(), name) != settings.end();
    }
};
struct Made {
    Ref<Node> node;
    std::string path;
    Settings settings;
};
std::map<std::string, std::shared_ptr<Sheet>> sheets;
std::vector<Made> made;
std::map<std::string, std::string> forAttribute;

bool isNameLetter(char c) { return std::isalnum((unsigned char)c) || c == '_'; }

/// One number for all axes, or one for each.
bool readScale(const std::string& text, vec3& scale) {
    float even = 1;
    if (!fromText(text, even)) return fromText(text, scale);
    scale = vec3(even);
    return true;
}

std::shared_ptr<Sheet> sheetOf(const std::string& path) {
    auto known = sheets.find(path);
    if (known != sheets.end()) return known->second;  // also when there was none
    auto& sheet = sheets[path];
    auto fresh = std::make_shared<Sheet>();
    fresh->path = path;
    if (!resources().read(path + ".xml", fresh->text)) return nullptr;
    auto result = fresh->document.load_buffer(fresh->text.data(), fresh->text.size());
    if (!result) {
        logs::error(path + ".xml:" +
                    std::to_string(1 + std::count(fresh->text.begin(), fresh->text.begin() + result.offset, '\n')) +
                    ": " + result.description());
        return nullptr;
    }
    for (size_t at = 0; (at = fresh->text.find('$', at)) != std::string::npos;) {
        size_t end = ++at;
        while (end < fresh->text.size() && isNameLetter(fresh->text[end])) ++end;
        if (end > at && std::isalpha((unsigned char)fresh->text[at]))
            fresh->settings.push_back(fresh->text.substr(at, end - at));
    }
    return sheet = fresh;
}
}

class TemplateReader {
public:
    static Node* create(const std::string& path, Node* parent, const Settings& settings) {
        pugi::xml_document call;
        auto element = call.append_child("use");
        for (auto& [name, value] : settings) element.append_attribute(name.c_str()) = value.c_str();
        auto sheet = sheetOf(path);
        if (!sheet) return nullptr;
        Use outside{element, nullptr, nullptr, false};
        Node* node = buildSheet(*sheet, outside);
        if (node->name.empty()) node->name = path.substr(path.rfind('/') + 1);
        callBuildSteps(*node);
        join(*node, path);
        node->attach(parent ? parent : &world().scene());
        return node;
    }

    static bool callOn(Node& node, const std::string& action, const std::string& text) {
        for (auto& part : node.parts)
            for (auto& offered : part->type->actions)
                if (offered.name == action) {
                    offered.call(*part, text);
                    return true;
                }
        return false;
    }

private:
    /// The element that uses a template, the sheet in which it stands, and who uses that one.
    struct Use {
        pugi::xml_node element;
        const Sheet* sheet;
        const Use* user;
        bool isRoot;  // of its sheet: it hands on what its own user gave and nobody took
    };

    static void complain(const Use& use, pugi::xml_node element, const std::string& what) {
        if (!use.sheet) {
            logs::error("created by code: " + what);
            return;
        }
        auto& text = use.sheet->text;
        logs::error(use.sheet->path + ".xml:" +
                    std::to_string(1 + std::count(text.begin(), text.begin() + element.offset_debug(), '\n')) + ": " +
                    what);
    }

    /// What was given for a name. On the root of a sheet, what its own user gives wins.
    static bool lookUp(const Use* use, const std::string& name, std::string& value) {
        if (use->isRoot && use->user && !use->sheet->takes(name) && lookUp(use->user, name, value)) return true;
        auto attribute = use->element.attribute(name.c_str());
        value = attribute.value();
        return attribute && (!use->user || fill(value, use->user));
    }

    /// Puts in what the user gave. False when something is missing.
    static bool fill(std::string& value, const Use* use) {
        size_t at = value.find('$');
        if (at == std::string::npos) return true;
        std::string all = value.substr(0, at);
        while (at < value.size()) {
            if (value[at] != '$' || at + 1 == value.size() || !std::isalpha((unsigned char)value[at + 1])) {
                all += value[at++];
                continue;
            }
            size_t end = ++at;
            while (end < value.size() && isNameLetter(value[end])) ++end;
            std::string name = value.substr(at, end - at), found, standard;
            bool hasStandard = end < value.size() && value[end] == ':';
            if (hasStandard) {
                size_t from = ++end;
                while (end < value.size() && value[end] != ' ') ++end;
                standard = value.substr(from, end - from);
            }
            at = end;
            if (!lookUp(use, name, found)) found = standard;
            if (found.empty() && !hasStandard) return false;
            all += found;
        }
        value = all;
        return true;
    }

    static Node* buildSheet(const Sheet& sheet, const Use& use) {
        Node* node = build(sheet.document.document_element(), sheet, use, true);
        if (!node) {
            complain(use, use.element,
                     std::string(use.element.name()) + " lacks something that " + sheet.path + ".xml needs");
            node = new Node;
        }
        apply(*node, use, sheet);
        return node;
    }

    /// Attributes that the sheet did not ask for go to its root.
    static void apply(Node& node, const Use& use, const Sheet& sheet) {
        if (auto code = use.element.attribute("code"); code && !takes(sheet, use, "code"))
            set(node, use, "code", code.value());
        for (auto attribute : use.element.attributes()) {
            std::string name = attribute.name(), value = attribute.value();
            if (name == "template" || name == "code" || takes(sheet, use, name)) continue;
            if (use.user && !fill(value, use.user)) continue;
            set(node, use, name, value);
        }
    }
    static bool takes(const Sheet& sheet, const Use& use, const std::string& name) {
        if (sheet.takes(name)) return true;
        auto root = sheet.document.document_element();
        auto inner = sheetFor(root, use);
        return inner && takes(*inner, Use{root, &sheet, &use, true}, name);
    }
    /// The template behind a tag; null for components and bare nodes.
    static std::shared_ptr<Sheet> sheetFor(pugi::xml_node element, const Use& use) {
        std::string tag = element.name(), path = element.attribute("template").value();
        if (tag == "node" || ComponentClass::named(tag)) return nullptr;
        return sheetOf(tag == "use" && fill(path, &use) ? path : pathOf(tag));
    }
    static std::string pathOf(const std::string& tag) {
        size_t dot = tag.find('.');
        return dot == std::string::npos ? "_Kit/" + tag : "_" + tag.substr(0, dot) + "/" + tag.substr(dot + 1);
    }

    static void set(Node& node, const Use& use, const std::string& name, const std::string& value) {
        auto offer = [&] {
            return std::any_of(node.parts.begin(), node.parts.end(),
                               [&](auto& part) { return setPart(*part, name, value); });
        };
        bool fits = name == "name"     ? (node.name = value, true)
                    : name == "at"     ? fromText(value, node.position)
                    : name == "angle"  ? fromText(value, node.angles.z)
                    : name == "angles" ? fromText(value, node.angles)
                    : name == "scale"  ? offer() || readScale(value, node.scale)
                    : name == "hidden" ? fromText(value, node.isShown) && (node.isShown = !node.isShown, true)
                    : name == "code"   ? addCode(node, value)
                    : name == "needs"  ? true  // of the element, which is there because it was given
                                       : offer();
        if (!fits && forAttribute.count(name) && addCode(node, forAttribute[name])) fits = offer();
        if (!fits)
            complain(use, use.element,
                     std::string(use.element.name()) + " cannot take " + name + "=\"" + value + "\"; left out");
    }

    static bool addCode(Node& node, const std::string& names) {
        for (size_t from = 0, end; from < names.size(); from = end + 1) {
            end = std::min(names.find(' ', from), names.size());
            auto* type = ComponentClass::named(names.substr(from, end - from));
            if (!type) return false;
            node.addOf(*type);
        }
        return true;
    }

    /// `use` is who uses the sheet in which the element stands. Null: something that it needs was not given.
    static Node* build(pugi::xml_node element, const Sheet& sheet, const Use& use, bool isRoot) {
        std::string tag = element.name();
        Use here{element, &sheet, &use, isRoot};
        Settings given;
        for (auto attribute : element.attributes()) {
            given.emplace_back(attribute.name(), attribute.value());
            if (!fill(given.back().second, &use)) return nullptr;
        }
        if (auto inner = sheetFor(element, use)) return buildSheet(*inner, here);
        ComponentClass* type = ComponentClass::named(tag);
        if (!type && tag != "node")
            complain(here, element, "neither a component nor a template; an empty node is used");
        Node* node = new Node;
        if (type) node->addOf(*type);
        std::stable_partition(given.begin(), given.end(),
                              [](auto& each) { return each.first == "code"; });  // others may be for it
        for (auto& [name, value] : given) set(*node, here, name, value);
        addChildren(*node, element, sheet, use);
        return node;
    }

    static void addChildren(Node& node, pugi::xml_node element, const Sheet& sheet, const Use& use) {
        for (auto child : element.children()) {
            if (child.type() != pugi::node_element) continue;
            if (!std::strcmp(child.name(), "content")) {
                const Use* from = &use;
                while (!from->element.first_child() && from->isRoot && from->user) from = from->user;
                if (from->sheet) addChildren(node, from->element, *from->sheet, *from->user);
                continue;
            }
            Node* below = build(child, sheet, use, false);
            if (below) {
                below->above = &node;
                node.below.push_back(below);
            }
        }
    }

    static bool setPart(Component& part, const std::string& name, const std::string& value) {
        for (auto& setting : part.type->settings)
            if (setting.name == name) return setting.read(value, (char*)dynamic_cast<void*>(&part) + setting.offset);
        return false;
    }

    static void callBuildSteps(Node& node) {
        for (size_t i = 0; i < node.parts.size(); ++i) {
            Component& part = *node.parts[i];
            if (!std::exchange(part.built, true)) guarded(part.type->name.c_str(), [&] { part.onBuild(); });
        }
        for (Node* child : std::vector(node.below)) callBuildSteps(*child);
    }

    // Fields take the nearest node of their own name below the component.
    static void join(Node& node, const std::string& path) {
        for (auto& part : node.parts) {
            if (std::exchange(part->joined, true)) continue;  // part of a template that a build step has made
            for (auto& link : part->type->links) {
                void* field = (char*)dynamic_cast<void*>(part.get()) + link.offset;
                auto joinNamed = [&](const std::string& name) {
                    Node* found = node.findNode(name);
                    return found && link.join(*found, field);
                };
                int items = 0;
                if (link.kind == detail::LinkKind::list)
                    while (joinNamed(link.name + "[" + std::to_string(items) + "]")) ++items;
                else if (joinNamed(link.name)) ++items;
                if (!items && link.kind != detail::LinkKind::optional)
                    logs::error(path + ".xml: " + part->type->name + " finds no " + link.name + "; it stays empty");
            }
        }
        for (Node* child : node.below) join(*child, path);
    }
};

void addForAttribute(const std::string& attribute, const std::string& component) {
    forAttribute[attribute] = component;
}

bool templatesReload = false;

Ref<Node> createTemplate(const std::string& path, Node* parent, const Settings& settings) {
    Ref<Node> node = TemplateReader::create(path, parent, settings);
    if (!node) reportMissing("template", path, "no readable file " + path + ".xml");
    if (node && templatesReload) made.push_back({node, path, settings});
    return node;
}

bool templateExists(const std::string& path) { return bool(sheetOf(path)); }

Ref<Node> createIfExists(const std::string& path, Node* parent, const Settings& settings) {
    return templateExists(path) ? createTemplate(path, parent, settings) : nullptr;
}

void forgetTemplates() {
    sheets.clear();
    made.clear();
}

int reloadTemplates() {
    bool changed = false;
    for (auto& [path, sheet] : sheets) {
        std::string text;
        if (!resources().read(path + ".xml", text) || (sheet && text == sheet->text))
            continue;  // a file half written is read later
        changed = true;
    }
    if (!changed) return 0;
    sheets.clear();
    auto old = std::move(made);
    made.clear();
    int count = 0;
    for (auto& each : old) {
        if (!each.node || !each.node->parent()) continue;  // gone, or made anew together with what holds it
        auto parent = each.node->parent();
        bool inside = std::any_of(old.begin(), old.end(), [&](auto& other) {
            for (Node* up = parent; up; up = up->parent())
                if (other.node && up == other.node.get()) return true;
            return false;
        });
        if (inside) continue;
        size_t index = each.node->index();
        auto fresh = createTemplate(each.path, parent, each.settings);
        if (!fresh) continue;
        each.node->hide();
        each.node->destroy();
        fresh->setIndex(index);
        ++count;
    }
    return count;
}

bool callAction(Node* from, const std::string& action, const std::string& text) {
    for (; from; from = from->parent())
        if (TemplateReader::callOn(*from, action, text)) return true;
    return false;
}
