/*
 * Finds objects of the running world by name or text, and works out where on the screen a finger
 * would meet them. objectsNamed walks down from the world's root one piece of the path at a time;
 * the two pointTo functions take the first object of a list that yields a point. Objects of the
 * interface are placed by the ui functions, objects in space through the main camera, and
 * isOfInterface decides between them. The world and the screen are read anew on each call and no
 * result is kept, so a point may be out of date once the game has moved on.
 */
#include "engine/script/sight.h"
#include "engine/engine.h"
#include "engine/script/script.h"
#include "engine/space/camera.h"
#include "engine/space/collider.h"
#include "engine/space/surface.h"
#include "engine/ui/inspect.h"
#include <algorithm>

namespace {
// An inactive object hides all that is below it. A match is searched as well, so a Card inside a
// Card is found too, after the outer one.
void collectNamed(Node& node, const std::string& name, RefList<Node>& found) {
    for (Node* child : node.childList()) {
        if (!child->active()) continue;
        if (child->name == name || child->hasPartOfClass(name)) found.push_back(child);
        collectNamed(*child, name, found);
    }
}

/// One piece of a path: "Card", or "Card:2".
RefList<Node> namedBelow(const RefList<Node>& holders, std::string name) {
    int ordinal = 0;
    if (size_t colon = name.rfind(':'); colon != name.npos) {
        if (!fromText(name.substr(colon + 1), ordinal) || ordinal < 1)
            throw ScriptFailure("objects are counted from 1, not as in " + name);
        name.resize(colon);
    }
    RefList<Node> found;
    // A holder inside the last one searched is passed over: its objects are in the list already
    // and would spoil the count. The ordinal counts over all holders, so "Card/BuyBtn:2" is the
    // second BuyBtn of all cards together, while "Card:2/BuyBtn" looks below the second card.
    Node* searched = nullptr;
    for (Node* holder : holders)
        if (!holder->isWithin(searched)) collectNamed(*(searched = holder), name, found);
    if (ordinal == 0) return found;
    return found[ordinal - 1] ? RefList<Node>{found[ordinal - 1]} : RefList<Node>{};
}

/// An object in space may carry a canvas, as tools do; it is still found in space.
bool isOfInterface(const Node& node) {
    return Widget::of(node) || (node.findBelow<Widget>() && !node.findBelow<Visible>() && !node.find<Collider>());
}

// Objects in space pass without a look at the camera, so for them isShown only asks whether an
// active one of that name exists.
bool isInSight(const Node& node) {
    if (!isOfInterface(node)) return true;
    return std::ranges::any_of(node.findAll<Widget>(), [](const Widget* widget) { return ui::isVisible(*widget); });
}

/// Where a player would aim: at its collider, else at the middle of its triangles, else at its origin.
vec3 middleInSpace(const Node& node) {
    if (auto box = node.find<BoxCollider>()) return toWorld(&node, box->box().middle());
    if (auto sphere = node.find<SphereCollider>()) return toWorld(&node, sphere->centre);
    Bounds bounds;
    if (auto surface = node.find<Surface>(); surface && surface->part)
        for (int i = 0; i < surface->part->meshCount; ++i)
            bounds.add(surface->model->meshes[surface->part->mesh + i].bounds);
    return toWorld(&node, bounds.empty() ? vec3(0) : bounds.middle());
}

std::optional<vec2> middleOnScreen(const Node& node) {
    if (isOfInterface(node)) return isInSight(node) ? std::optional(ui::pointAt(ui::placeOf(&node))) : std::nullopt;
    Ref<Camera> camera = Camera::main();
    if (!camera) return std::nullopt;
    vec3 seen = camera->toScreen(middleInSpace(node));
    vec2 size = ui::screen().size;
    if (seen.z <= 0 || seen.x < 0 || seen.y < 0 || seen.x > size.x || seen.y > size.y) return std::nullopt;
    // Turns y around, as scripts count from the top: on a screen 720 high, 100 becomes 620.
    return vec2(seen.x, size.y - seen.y);
}

/// Nothing lies there but the bare scene, or a widget that hands touches on to it.
bool touchReachesScene(vec2 point) {
    Node* listener = ui::listenerAt(point);
    return ui::takesTouches() && (listener ? !listener->find<Touchable>() : !ui::hit(point));
}

std::optional<vec2> reachablePoint(const Node& node) {
    if (isOfInterface(node)) {
        if (auto point = ui::reach(node)) return point;
        // With a PointerListener below it or a Touchable above it, an object counts as reachable
        // through ui::reach alone. Other widgets go on to the test for a touch that gets through
        // to the scene.
        if (node.findBelow<PointerListener>() || node.findAbove<Touchable>()) return std::nullopt;
    }
    auto middle = middleOnScreen(node);
    return middle && touchReachesScene(*middle) ? middle : std::nullopt;
}

std::string listed(const std::vector<std::string>& items, const std::string& quote) {
    std::string all;
    for (auto& item : items) all += " " + quote + item + quote;
    return all.empty() ? " none" : all;
}
}

RefList<Node> objectsNamed(const std::string& name) {
    if (name.starts_with('_')) throw ScriptFailure(name + " is a template; its object is named after the file alone");
    RefList<Node> found{&world().root()};
    for (size_t from = 0, end; from < name.size(); from = end + 1) {
        end = std::min(name.find('/', from), name.size());
        found = namedBelow(found, name.substr(from, end - from));
    }
    return found;
}

RefList<Node> objectsSaying(const std::string& words) {
    RefList<Node> found;
    for (Text* text : world().root().findAll<Text>())
        if (text->active() && text->words() == words) found.push_back(&text->node());
    return found;
}

bool isShown(const std::string& name) {
    return std::ranges::any_of(objectsNamed(name), [](const Node* node) { return isInSight(*node); });
}

std::optional<std::string> shownText(const std::string& name) {
    // What ui::textOf finds comes first; the fallback takes the first active text in tree order
    // and does not ask whether it can be seen.
    if (auto topmost = ui::textOf(name)) return topmost;
    for (Node* node : objectsNamed(name))
        for (Text* text : node->findAll<Text>())
            if (text->active()) return text->words();
    return std::nullopt;
}

std::optional<vec2> pointToTouch(const RefList<Node>& objects) {
    for (Node* node : objects)
        if (auto point = reachablePoint(*node)) return point;
    return std::nullopt;
}

std::optional<vec2> pointToLookAt(const RefList<Node>& objects) {
    for (Node* node : objects)
        if (auto point = middleOnScreen(*node)) return point;
    return std::nullopt;
}

std::string describeScreen() {
    return formatText("  at {0:F1} s, in the scene \"{1}\"{2}\n  texts:{3}\n  within reach:{4}", world().clocks.real,
                      world().sceneName(), ui::takesTouches() ? "" : ", with touches switched off",
                      listed(ui::visibleTexts(), "\""), listed(ui::reachableNames(), ""));
}
