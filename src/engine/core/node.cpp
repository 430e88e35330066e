/*
 * Keeps the tree of nodes and leads their parts through life. A part gets onCreate once, when its
 * node is first active, then onShow and onHide as the node gains and loses activity, and onDestroy
 * only if it was created. Activity passes from a parent to its shown children through enter() and
 * leave(), whether nodes are attached, shown, hidden or moved. The parts' calls may change the
 * tree, so these walks go by index or over copies and test the state again. destroy() and
 * removeSelf() only queue their object in the world.
 */
#include "engine/core/log.h"
#include "engine/core/world.h"
#include <algorithm>
#include <unordered_set>

// A standard exception from one part ends only that call; the other parts still get theirs, and
// the log names the class.
static void step(Component& part, void (Component::*operation)()) {
    guarded(part.classInfo().name.c_str(), [&] { (part.*operation)(); });
}

bool Component::active() const { return owner && owner->active(); }
void Component::after(float seconds, std::function<void()> call) {
    world().tweens.after(seconds, this, std::move(call));
}
void Component::stopRoutines() { world().routines.stopAll(*this); }
void Component::removeSelf() { world().doomedParts.push_back(this); }

Node::~Node() {
    while (!below.empty()) {
        Node* last = below.back();
        // Children go before this node's own parts, the last one first. Each leaves `below` before
        // it is deleted, so nothing finds it there half destroyed.
        below.pop_back();
        delete last;
    }
    while (!parts.empty()) parts.pop_back();
}

Ref<Node> Node::addChild(std::string name) {
    auto* child = new Node;
    child->name = std::move(name);
    child->attach(this);
    return child;
}

void Node::attach(Node* parent) {
    above = parent;
    parent->below.push_back(this);
    if (parent->isActive && isShown) enter();
}

void Node::detach() {
    if (above) std::erase(above->below, this);
    above = nullptr;
}

bool Node::isWithin(const Node* other) const { return this == other || (above && above->isWithin(other)); }

std::string Node::path() const {
    // The topmost node is left out: a Button in a Panel below it is "Panel/Button".
    std::string upper = above && above->above ? above->path() : "";
    return upper.empty() || name.empty() ? upper + name : upper + "/" + name;
}

void Node::setParent(Node* parent) {
    if (!parent) parent = &world().scene();
    if (parent->isWithin(this)) throw std::logic_error(path() + " cannot be put below itself");
    detach();
    above = parent;
    parent->below.push_back(this);
    // `isActive` still tells the state under the old parent, so a move between two active parents
    // brings neither onHide nor onShow.
    if (isActive && !parent->isActive) leave();
    if (!isActive && parent->isActive && isShown) enter();
}

size_t Node::index() const { return above ? std::ranges::find(above->below, this) - above->below.begin() : 0; }

void Node::setIndex(size_t index) {
    if (!above) return;
    std::erase(above->below, this);
    // Limited after the removal: with three children, index 9 becomes 2, the last place.
    above->below.insert(above->below.begin() + std::min(index, above->below.size()), this);
}

// Goes level by level, beginning with this node, so the match nearest the top wins.
Ref<Node> Node::findNode(const std::string& wanted) {
    std::vector<Node*> level{this};
    while (!level.empty()) {
        std::vector<Node*> next;
        for (Node* node : level) {
            if (node->name == wanted) return node;
            next.insert(next.end(), node->below.begin(), node->below.end());
        }
        level = std::move(next);
    }
    return nullptr;
}

bool Node::hasPartOfClass(const std::string& className) const {
    return std::ranges::any_of(parts, [&](auto& part) { return part->classInfo().name == className; });
}

Ref<Node> Node::findPath(std::string_view path) {
    size_t slash = path.find('/');
    for (Node* child : below) {
        if (child->name != path.substr(0, slash)) continue;
        if (slash == path.npos) return child;
        // A dead end does not stop the search: the next child of the same name is tried.
        if (auto found = child->findPath(path.substr(slash + 1))) return found;
    }
    return nullptr;
}

RefList<Node> Node::descendants(std::string_view namePart) const {
    RefList<Node> found;
    for (Node* child : below) {
        if (child->name.find(namePart) != std::string::npos) found.push_back(child);
        auto deeper = child->descendants(namePart);
        found.insert(found.end(), deeper.begin(), deeper.end());
    }
    return found;
}

void Node::eachPart(const std::function<void(Component&)>& call) const {
    for (auto& part : parts) call(*part);
    for (Node* child : below) child->eachPart(call);
}

Component* Node::addOf(ComponentClass& type) { return type.addTo(*this); }

void Node::adopt(Component* part, ComponentClass& type) {
    part->owner = this;
    part->type = &type;
    parts.emplace_back(part);
    // On an inactive node the part is only stored; enter() creates it later.
    if (!isActive) return;
    create(*part);
    // Asked again, as onCreate may have hidden the node.
    if (isActive) step(*part, &Component::onShow);
}

void Node::create(Component& part) {
    if (part.created) return;
    // Set before the call, so that an onCreate which hides and shows its own node does not run
    // twice.
    part.created = true;
    world().starting.push_back({&part, world().frameNumber});
    step(part, &Component::onCreate);
}

void Node::show(bool shown) {
    if (isShown == shown) return;
    isShown = shown;
    if (!shown && isActive) leave();
    if (shown && above && above->isActive) enter();
}

/// Components that have become active and have not yet had their `onShow`.
static std::unordered_set<const Component*> awaitingShow;

// All of it is active before the first call, so that a parent's `onCreate` can put its children to work.
void Node::enter() {
    std::vector<Node*> entering;
    auto markActive = [&](auto& markBelow, Node& node) -> void {
        node.isActive = true;
        entering.push_back(&node);
        for (auto& part : node.parts) awaitingShow.insert(part.get());
        // A hidden child keeps its whole branch out.
        for (Node* child : node.below)
            if (child->isShown && !child->isActive) markBelow(markBelow, *child);
    };
    markActive(markActive, *this);

    for (Node* node : entering) {
        if (!node->isActive) continue;  // an earlier call has hidden it
        // By index, as onCreate may add parts and so move the vector's storage.
        for (size_t i = 0; i < node->parts.size(); ++i) create(*node->parts[i]);
        // The erase tells whether the part still waits: one added during these calls has been
        // shown by adopt() already.
        for (size_t i = 0; i < node->parts.size(); ++i)
            if (awaitingShow.erase(node->parts[i].get())) step(*node->parts[i], &Component::onShow);
    }
}

void Node::leave() {
    isActive = false;
    for (size_t i = 0; i < parts.size(); ++i) {
        parts[i]->stopRoutines();
        // A part that was still waiting for its onShow gets no onHide either.
        if (!awaitingShow.erase(parts[i].get())) step(*parts[i], &Component::onHide);
    }
    // Works on a copy, as onHide may add or move children. Nothing more is hidden once a call has
    // made this node active again, and children that moved away are passed over.
    for (Node* child : std::vector(below))
        if (!isActive && child->above == this && child->isActive) child->leave();
}

// Calls onDestroy from the top down and frees nothing.
void Node::bury() {
    for (size_t i = 0; i < parts.size(); ++i) {
        parts[i]->stopRoutines();
        if (parts[i]->created) step(*parts[i], &Component::onDestroy);
    }
    for (Node* child : std::vector(below))
        if (child->above == this) child->bury();
}

void Node::drop(Component& part) {
    part.stopRoutines();
    if (part.created) step(part, &Component::onDestroy);
    part.stopRoutines();  // its node is still active, so that call may have started one
    std::erase_if(parts, [&](auto& each) { return each.get() == &part; });
}

void Node::destroy() {
    // The flag keeps a node from entering the queue twice.
    if (isDoomed) return;
    isDoomed = true;
    world().doomed.push_back(this);
}

void Node::destroyChildren() {
    for (Node* child : std::vector<Node*>(below)) {
        child->destroy();
        // Detached at once, so that searches from the parent no longer meet the child while it
        // waits in the queue. This changes `below`, hence the copy.
        child->detach();
    }
}
