#include "engine/core/log.h"
#include "engine/core/world.h"
#include <algorithm>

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

void Node::setParent(Node* parent) {
    detach();
    above = parent;
    parent->below.push_back(this);
    if (isActive && !parent->isActive) leave();
    if (!isActive && parent->isActive && isShown) enter();
}

size_t Node::index() const { return std::find(above->below.begin(), above->below.end(), this) - above->below.begin(); }
void Node::setIndex(size_t index) {
    std::erase(above->below, this);
    above->below.insert(above->below.begin() + std::min(index, above->below.size()), this);
}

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

void Node::eachPart(const std::function<void(Component&)>& call) const {
    for (auto& part : parts) call(*part);
    for (Node* child : below) child->eachPart(call);
}

Component* Node::addOf(ComponentClass& type) { return type.addTo(*this); }

void Node::adopt(Component* part, ComponentClass& type) {
    part->owner = this;
    part->type = &type;
    parts.emplace_back(part);
    if (!isActive) return;
    create(*part);
    step(*part, &Component::onShow);
}

void Node::create(Component& part) {
    if (part.created) return;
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

void Node::enter() {
    isActive = true;
    for (size_t i = 0; i < parts.size(); ++i) create(*parts[i]);
    for (size_t i = 0; i < parts.size() && isActive; ++i) step(*parts[i], &Component::onShow);
    for (size_t i = 0; i < below.size() && isActive; ++i)
        if (below[i]->isShown && !below[i]->isActive) below[i]->enter();
}

void Node::leave() {
    isActive = false;
    for (size_t i = 0; i < parts.size(); ++i) {
        parts[i]->stopRoutines();
        step(*parts[i], &Component::onHide);
    }
    for (size_t i = 0; i < below.size(); ++i)
        if (below[i]->isActive) below[i]->leave();
}

void Node::bury() {
    for (size_t i = 0; i < parts.size(); ++i) {
        parts[i]->stopRoutines();
        if (parts[i]->created) step(*parts[i], &Component::onDestroy);
    }
    for (size_t i = 0; i < below.size(); ++i) below[i]->bury();
}

void Node::drop(Component& part) {
    part.stopRoutines();
    if (part.created) step(part, &Component::onDestroy);
    std::erase_if(parts, [&](auto& each) { return each.get() == &part; });
}

void Node::destroy() {
    if (isDoomed) return;
    isDoomed = true;
    world().doomed.push_back(this);
}

void Node::destroyChildren() {
    for (Node* child : std::vector<Node*>(below)) {
        child->destroy();
        child->detach();
    }
}
