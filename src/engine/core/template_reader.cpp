/*
 * Turns a parsed template into a tree of nodes. A Use ties an element to the file it stands in and
 * to the element that used that file; a `$name` is looked up along this chain of users. `create`
 * builds the tree detached, runs the build steps, binds fields by node name and attaches the root
 * last. `buildElement` and `buildFile` call each other for templates within templates, and `set`
 * offers an attribute to the node, then its components, then a helper component. Mistakes are
 * logged with their place where it is known, and building goes on.
 */
#include "engine/core/template_reader.h"
#include "engine/core/class_wide.h"
#include "engine/core/log.h"
#include "engine/core/missing.h"
#include <algorithm>
#include <sstream>
#include <utility>

namespace {
constexpr int deepestNesting = 40;  // of templates in templates; more means that one uses itself

/// "Key" is "_Kit/Key", "Hud.TopBar" is "_Hud/TopBar".
std::string pathOfTag(const std::string& tag) {
    // Only the first dot splits: "Hud.Top.Bar" is "_Hud/Top.Bar".
    size_t dot = tag.find('.');
    return dot == tag.npos ? "_Kit/" + tag : "_" + tag.substr(0, dot) + "/" + tag.substr(dot + 1);
}

void* fieldOf(Component& component, ptrdiff_t offset) {
    // Offsets count from the start of the whole object. The dynamic cast finds that start even
    // where the Component part does not lie first in it.
    return static_cast<char*>(dynamic_cast<void*>(&component)) + offset;
}

/// One number for all axes, or one for each.
bool readScale(const std::string& text, vec3& scale) {
    float even = 1;
    if (!fromText(text, even)) return fromText(text, scale);
    scale = vec3(even);
    return true;
}

/// A cell's template may be made a hundred times; its mistake is told once.
void tellOnce(const std::string& mistake) {
    static ClassWide<std::set<std::string>> told;
    if (told->insert(mistake).second) logs::error(mistake);
}
}

/// What this element gives for a setting of the template behind it. On the root of a file, its own user wins.
std::optional<std::string> TemplateReader::Use::given(const std::string& name) const {
    // A setting that the file asks for by `$name` is not taken from above here: it reaches this
    // element only through the placeholders in its own attributes.
    if (isRoot && user && !file->asksFor(name))
        if (auto fromAbove = user->given(name)) return fromAbove;
    auto attribute = element.attribute(name.c_str());
    return attribute ? filledIn(attribute.value()) : std::nullopt;
}

/// A value of this element, with what its file's user gave put in. None when something was not given.
std::optional<std::string> TemplateReader::Use::filledIn(const std::string& value) const {
    // Settings given by code have no user above them, so a `$` in them stays as it is.
    if (!user) return value;
    std::string filled;
    size_t done = 0;
    while (auto placeholder = Placeholder::firstIn(value, done)) {
        std::string inserted = user->given(placeholder.name).value_or(placeholder.standard);
        // An empty value counts as not given unless the placeholder has a default. With a default,
        // a given empty value stays empty; only a missing one takes the default.
        if (inserted.empty() && !placeholder.hasStandard) return std::nullopt;
        filled += value.substr(done, placeholder.begin - done) + inserted;
        // Goes on behind the placeholder in the original value, so a `$` within the inserted text
        // is not filled in again.
        done = placeholder.end;
    }
    return filled + value.substr(done);
}

/// In which element `given` finds the value; null where there is none.
const TemplateReader::Use* TemplateReader::Use::giverOf(const std::string& name) const {
    // Must choose in the same order as `given`, or complaints would name the wrong place.
    if (isRoot && user && !file->asksFor(name))
        if (auto above = user->giverOf(name)) return above;
    return element.attribute(name.c_str()) ? &writerOf(name) : nullptr;
}

/// The element where the value of this one's attribute was written: it may have come through any number of templates.
const TemplateReader::Use& TemplateReader::Use::writerOf(const std::string& name) const {
    // Only the first placeholder is followed. For `text="$title"` the search moves to whoever gave
    // title, and on from there if that value is a placeholder too.
    auto placeholder = Placeholder::firstIn(element.attribute(name.c_str()).value(), 0);
    auto giver = placeholder && user ? user->giverOf(placeholder.name) : nullptr;
    return giver ? *giver : *this;
}

/// Null for components and bare nodes.
std::shared_ptr<const TemplateFile> TemplateReader::Use::templateBehind() const {
    std::string tag = element.name();
    // A component class wins over a kit template of the same name. Nesting that is too deep also
    // gives null, which ends the recursion; `buildElement` then complains.
    if (tag == "node" || ComponentClass::named(tag) || depth() > deepestNesting) return nullptr;
    return TemplateFile::of(tag == "use" ? filledIn(element.attribute("template").value()).value_or("")
                                         : pathOfTag(tag));
}

/// Whether the template that this element uses asks for a setting, itself or through the template on its root.
bool TemplateReader::Use::isTakenBy(const TemplateFile& used, const std::string& name) const {
    if (used.asksFor(name)) return true;
    // Treats the root of the used file as an element whose user is this one, just as building
    // does, to look one template further in.
    Use root{used.root(), &used, this, true};
    auto inner = root.templateBehind();
    return inner && root.isTakenBy(*inner, name);
}

void TemplateReader::Use::complain(const std::string& what) const {
    tellOnce((file ? file->placeOf(element) : "created by code") + ": " + element.name() + " " + what);
}

Node* TemplateReader::create(const TemplateFile& file, Node& parent, const Settings& settings) {
    pugi::xml_document call;
    // A made-up element carries the settings as attributes, so a call from code takes the same way
    // as a tag in a file. It has no file and no user.
    auto element = call.append_child(file.path.c_str());
    for (auto& [name, value] : settings) element.append_attribute(name.c_str()) = value.c_str();
    Node* node = buildFile(file, {element});
    // "_Hud/TopBar" gives "TopBar"; without a slash, `rfind` gives npos, which plus 1 is 0, and
    // the whole path is the name.
    if (node->name.empty()) node->name = file.path.substr(file.path.rfind('/') + 1);
    // Build steps come before binding, so that fields can find the children they add. Attaching
    // comes last, so the tree goes under its parent with values and fields in place.
    callBuildSteps(*node);
    bindFields(*node, file.path);
    node->attach(&parent);
    return node;
}

/// The user's attributes that the file does not ask for go to its root.
Node* TemplateReader::buildFile(const TemplateFile& file, const Use& user) {
    // The root's own attributes are set in here, before those of the user below, so the user's
    // value replaces the root's.
    Node* node = buildElement({file.root(), &file, &user, true});
    if (!node) {
        user.complain("lacks something that " + file.path + ".xml needs");
        node = new Node;
    }
    auto apply = [&](pugi::xml_attribute attribute) {
        // What the file or the template on its root asks for has gone in through placeholders and
        // must not be set a second time.
        if (!attribute || user.isTakenBy(file, attribute.name())) return;
        if (auto value = user.filledIn(attribute.value())) set(*node, user, attribute.name(), *value);
    };
    auto code = user.element.attribute("code"), path = user.element.attribute("template");
    apply(code);  // first: the others may be meant for it
    for (auto attribute : user.element.attributes())
        if (attribute != code && attribute != path) apply(attribute);
    return node;
}

/// Null when the element needs a setting that nobody gave.
Node* TemplateReader::buildElement(const Use& use) {
    Settings settings;
    // One attribute that cannot be filled in drops the whole element with its children, before
    // anything is made.
    for (auto attribute : use.element.attributes()) {
        auto value = use.filledIn(attribute.value());
        if (!value) return nullptr;
        settings.emplace_back(attribute.name(), *value);
    }
    // The settings gathered above served only as a check here: `buildFile` reads the attributes
    // again. Children of the element appear only where the template has `<content/>`.
    if (auto inner = use.templateBehind()) return buildFile(*inner, use);

    Node* node = new Node;
    std::string tag = use.element.name();
    if (ComponentClass* type = ComponentClass::named(tag)) node->addOf(*type);
    else if (tag != "node" && use.depth() > deepestNesting) use.complain("uses itself; an empty node is used");
    else if (tag != "node") {
        auto named = std::ranges::find(settings, "template", &Settings::value_type::first);
        std::string path = (tag == "use" && named != settings.end() ? named->second : pathOfTag(tag)) + ".xml";
        use.complain("is no component, and " + path + " is missing or broken; an empty node is used");
        // The other attributes were meant for that template: each would be one more complaint.
        std::erase_if(settings, [](auto& setting) {
            return setting.first != "code" && setting.first != "name" && setting.first != "hidden";
        });
        if (developmentBuild && addComponents(*node, "Text"))
            settings.insert(settings.end(), {{"text", path + "?"}, {"colour", "#FF00FF"}});
    }
    // Components named by `code` must exist before the other attributes look for a taker; these
    // keep their order.
    std::ranges::stable_partition(settings, [](auto& setting) { return setting.first == "code"; });
    for (auto& [name, value] : settings) set(*node, use, name, value);
    addChildren(*node, use);
    return node;
}

void TemplateReader::addChildren(Node& node, const Use& use) {
    for (auto element : use.element.children()) {
        if (element.type() != pugi::node_element) continue;
        if (element.name() == std::string_view("content")) {
            // A childless user that is itself the root of a file passes the question on to its own
            // user. So if A.xml is just `<Popup/>`, the children written inside `<A>` land in the
            // content of Popup.
            const Use* writer = use.user;
            while (!writer->element.first_child() && writer->isRoot && writer->user) writer = writer->user;
            // Goes on with the writer's file and user, so a `$name` in these children means a
            // setting of the file they were written in.
            addChildren(node, *writer);
        } else if (Node* child = buildElement({element, use.file, use.user})) {
            child->attach(&node);
        }
    }
}

void TemplateReader::set(Node& node, const Use& use, const std::string& name, const std::string& value) {
    if (setOnNode(node, name, value) || setOnComponents(node, name, value)) return;
    auto helper = classForAttribute().find(name);
    if (helper != classForAttribute().end() && addComponents(node, helper->second) &&
        setOnComponents(node, name, value))
        return;
    // The value may have come down through several templates; the complaint names the element
    // where it was written.
    const Use& writer = use.writerOf(name);
    if (name != "code") {
        std::string from = &writer != &use && writer.file ? " from " + writer.file->placeOf(writer.element) : "";
        return use.complain("cannot take " + name + "=\"" + value + "\"" + from + "; left out");
    }
    // `code` fails as soon as one name is unknown, though the known ones have been added; each
    // unknown one gets its own complaint.
    std::istringstream names(value);
    for (std::string missing; names >> missing;)
        if (!ComponentClass::named(missing))
            writer.complain("asks for the component " + missing + ", but no source file has COMPONENT(" + missing +
                            "); left out");
}

bool TemplateReader::setOnNode(Node& node, const std::string& name, const std::string& value) {
    if (name == "name") return fromText(value, node.name);
    if (name == "at") return fromText(value, node.position);
    if (name == "angle") return fromText(value, node.angles.z);
    if (name == "angles") return fromText(value, node.angles);
    // A component with a `scale` setting of its own takes the value; otherwise it scales the node.
    if (name == "scale") return setOnComponents(node, name, value) || readScale(value, node.scale);
    if (name == "code") return addComponents(node, value);
    if (bool hidden = false; name == "hidden" && fromText(value, hidden)) {
        // The flag is set directly, as the node is still detached while its attributes are read.
        node.isShown = !hidden;
        return true;
    }
    return name == "needs";  // it only decides whether the element is there
}

bool TemplateReader::setOnComponents(Node& node, const std::string& name, const std::string& value) {
    // Stops at the first component that has the setting and can read the value; one that cannot
    // read it leaves the chance to the next.
    return std::ranges::any_of(node.parts, [&](auto& component) {
        auto& settings = component->type->settings;
        auto setting = std::ranges::find(settings, name, &ComponentClass::Setting::name);
        return setting != settings.end() && setting->read(value, fieldOf(*component, setting->offset));
    });
}

bool TemplateReader::addComponents(Node& node, const std::string& classNames) {
    std::istringstream names(classNames);
    bool allKnown = true;
    for (std::string name; names >> name;) {
        if (ComponentClass* type = ComponentClass::named(name)) node.addOf(*type);
        else allKnown = false;
    }
    return allKnown;
}

void TemplateReader::callBuildSteps(Node& node) {
    // By index, as `onBuild` may add components to this node; they get their build step in the
    // same loop.
    for (size_t i = 0; i < node.parts.size(); ++i) {
        Component& component = *node.parts[i];
        // Marked before the call. A template made within a build step has already had its own
        // steps, and this walk then passes over them.
        if (!std::exchange(component.built, true)) guarded(component.type->name.c_str(), [&] { component.onBuild(); });
    }
    // Copied after this node's own steps, so the children they added are included, while a child's
    // step may change the list without harm to the loop.
    for (Node* child : std::vector(node.below)) callBuildSteps(*child);
}

static std::string whatIsLacking(Node& node, const ComponentClass::Link& link) {
    std::string name = link.name + (link.kind == detail::LinkKind::list ? "[0]" : "");
    // When a node of that name exists, its type is what lacks: the message says "Text in its node
    // Title" rather than just "Title".
    return node.findNode(name) ? link.typeName + (" in its node " + name) : link.name;
}

void TemplateReader::bindFields(Node& node, const std::string& path) {
    for (auto& component : node.parts) {
        if (std::exchange(component->joined, true)) continue;  // of a template that a build step has made
        // Lists count as needed too: one without a first element is reported, and only optional
        // links stay silent.
        for (auto& link : component->type->links)
            if (!bindField(*component, link) && link.kind != detail::LinkKind::optional)
                tellOnce(path + ".xml: " + component->type->name + " finds no " + whatIsLacking(node, link) +
                         "; it stays empty");
    }
    for (Node* child : node.below) bindFields(*child, path);
}

/// A field takes the nearest node of its own name.
bool TemplateReader::bindField(Component& component, const ComponentClass::Link& link) {
    auto bindTo = [&](const std::string& name) {
        Node* found = component.node().findNode(name);
        return found && link.join(*found, fieldOf(component, link.offset));
    };
    if (link.kind != detail::LinkKind::list) return bindTo(link.name);
    // Counts up from [0] to the first gap: with Slot[0], Slot[1] and Slot[3], two are bound and
    // the last is left out.
    int count = 0;
    while (bindTo(link.name + "[" + std::to_string(count) + "]")) ++count;
    return count > 0;
}

bool TemplateReader::callActionOn(Node& node, const std::string& action, const std::string& text) {
    for (auto& component : node.parts) {
        auto& actions = component->type->actions;
        auto offered = std::ranges::find(actions, action, &ComponentClass::Action::name);
        if (offered == actions.end()) continue;
        offered->call(*component, text);
        // True means that the action was found and called, not that it achieved anything.
        return true;
    }
    return false;
}

std::map<std::string, std::string>& TemplateReader::classForAttribute() {
    // Made at first use, so entries can be added even while other files' static objects are being
    // set up.
    static std::map<std::string, std::string> all;
    return all;
}
