#pragma once
#include "engine/core/fields.h"
#include "engine/core/life.h"
#include <functional>
#include <memory>
#include <new>

/// What game code derives from. The frame loop calls the `on...` steps in the order in which they stand here.
/// Constructors do nothing: templates and openers fill the fields later.
class Component : public Living {
public:
    virtual void onBuild() {}        ///< only from a template: may add children, before any BIND looks for them
    virtual void onCreate() {}       ///< inside the call that created the object; template values are set
    virtual void onShow() {}         ///< whenever the object becomes active
    virtual void onFirstFrame() {}   ///< the frame after; the opener has set its fields
    virtual void onPhysicsStep() {}  ///< just before the bodies move; not in a pause
    virtual void onFrame() {}
    virtual void onLateFrame() {}  ///< after all steps, routines and tweens
    virtual void onHide() {}
    virtual void onDestroy() {}  ///< end of the frame, whatever the cause

    bool enabled = true;  ///< false: no steps, though the object stays

    Node& node() const { return *owner; }
    bool active() const;
    const ComponentClass& classInfo() const { return *type; }

    /// Belongs to this component: dies with it, and no cancelling of tweens touches it.
    void after(float seconds, std::function<void()> call);
    void stopRoutines();
    void removeSelf();  ///< at the end of the frame; the object and its other components stay

private:
    friend class Node;
    friend class World;
    friend class TemplateReader;
    friend class Routines;
    Node* owner = nullptr;
    ComponentClass* type = nullptr;
    bool built = false, joined = false, created = false, hasRoutines = false;
};

/// A place in the tree: a name, a pose, components and children. Owned by its parent.
/// What it hands out are weak references, so that a routine may keep them over a wait.
class Node final : public Living {
public:
    std::string name;
    vec3 position{0}, angles{0}, scale{1};  ///< in the parent's space; angles in degrees, 0 to 360

    ~Node() override;
    Ref<Node> parent() const { return above; }
    RefList<Node> children() const { return {below.begin(), below.end()}; }  ///< as they are now
    const std::vector<Node*>& childList() const { return below; }  ///< without references, for layout and drawing
    Component* firstPart() const { return parts.empty() ? nullptr : parts[0].get(); }
    Ref<Node> child(size_t index) const { return index < below.size() ? below[index] : nullptr; }
    bool isWithin(const Node* other) const;  ///< it is that node, or lies below it
    std::string path() const;                ///< the names from the top down to it, for messages
    Ref<Node> addChild(std::string name);
    void setParent(Node* parent);  ///< the pose stays as it is in the parent's space
    size_t index() const;          ///< among its siblings; later ones are drawn on top
    void setIndex(size_t);

    template<class T> Ref<T> add() { return static_cast<T*>(addOf(classOf<T>())); }
    /// The first component of a class or interface: on this node; also below, in tree order; or on the nearest above.
    template<class T> Ref<T> find() const {
        for (auto& part : parts)
            if (auto* found = dynamic_cast<T*>(part.get())) return {*part, found};
        return {};
    }
    template<class T> Ref<T> findBelow() const {
        if (auto here = find<T>()) return here;
        for (Node* child : below)
            if (auto found = child->findBelow<T>()) return found;
        return {};
    }
    template<class T> Ref<T> findOrAdd() {
        auto found = find<T>();
        return found ? found : add<T>();
    }
    template<class T> Ref<T> findAbove() const {
        auto here = find<T>();
        return here || !above ? here : above->findAbove<T>();
    }
    template<class T> RefList<T> findAll() const {
        RefList<T> all;
        eachPart([&](Component& part) {
            if (auto* found = dynamic_cast<T*>(&part)) all.push_back({part, found});
        });
        return all;
    }
    bool hasPartOfClass(const std::string& className) const;
    Ref<Node> findNode(const std::string& name);  ///< nearest of that name, level by level
    Ref<Node> findPath(std::string_view path);    ///< "Mask/CarIcon": each name is a child of the one before
    /// All below it, at any depth and in tree order, whose names hold these letters.
    RefList<Node> descendants(std::string_view namePart = "") const;

    void show(bool shown = true);
    void hide() { show(false); }
    bool shown() const { return isShown; }
    bool doomed() const { return isDoomed; }  ///< `destroy` was called
    bool active() const { return isActive; }  ///< shown, and so is everything above

    /// Takes effect at the end of the frame. Until then the object works and hears events.
    void destroy();
    void destroyChildren();  ///< the child list is empty at once

    template<class T> static ComponentClass& classOf();

private:
    friend class World;
    friend class TemplateReader;
    void eachPart(const std::function<void(Component&)>&) const;
    Component* addOf(ComponentClass&);
    void adopt(Component*, ComponentClass&);
    void attach(Node* parent);
    void detach();
    void enter();  // becomes active, with what is shown below
    void leave();
    void bury();  // last calls before deletion
    void create(Component&);
    void drop(Component&);
    Node* above = nullptr;
    std::vector<Node*> below;
    std::vector<std::unique_ptr<Component>> parts;
    bool isShown = true, isActive = false, isDoomed = false;
};

template<class T> ComponentClass& Node::classOf() {
    static ComponentClass type = [] {
        ComponentClass made;
        made.name = readableName(typeid(T));
        made.physicsSteps = !std::is_same_v<decltype(&T::onPhysicsStep), void (Component::*)()>;
        made.steps = !std::is_same_v<decltype(&T::onFrame), void (Component::*)()>;
        made.lateSteps = !std::is_same_v<decltype(&T::onLateFrame), void (Component::*)()>;
        made.addTo = [](Node& node) -> Component* {
            ComponentClass& self = classOf<T>();
            void* memory = ::operator new(sizeof(T));
            auto outer = detail::describing;
            detail::describing = self.described ? detail::Describing{} : detail::Describing{&self, (char*)memory};
            T* part = new (memory) T;
            detail::describing = outer;
            self.described = true;
            node.adopt(part, self);
            return part;
        };
        return made;
    }();
    return type;
}

template<class T> detail::EnterClass<T>::EnterClass(const char* name) {
    auto& type = Node::classOf<T>();
    type.name = name;
    ComponentClass::enter(type);
}
template<class T> bool detail::joinTo(Node& node, Ref<T>& field) {
    if constexpr (std::is_same_v<T, Node>) field = &node;
    else field = node.findBelow<T>();  // a kit widget answers for the text or picture inside it
    return bool(field.get());
}
