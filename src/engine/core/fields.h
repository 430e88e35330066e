#pragma once
#include "engine/core/life.h"
#include "engine/data/each.h"
#include <functional>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>
#include <string>
#include <string_view>
#include <vector>

using glm::vec2;
using glm::vec3;
using glm::vec4;
class Component;
class Node;

// How a component class tells templates what it has. In the class body:
//   BIND(Text, CarNameTxt, CarPriceTxt);     references, filled from the template's nodes of the same name
//   BIND_OPTIONAL(Node, RvIcon);             the same, but may be missing
//   BIND_LIST(Node, BtnState);               the nodes "BtnState[0]", "BtnState[1]", ...
//   SETTING(float, alphaTime, 0.3f);         a value that a template may override
//   ACTIONS(ClosePopup, ClickChildBtn);      operations and routines that a template may bind to a press
// and once in its source file:
//   COMPONENT(GameCarSalePopup);

/// Text from a template into a value; false when it does not fit.
bool fromText(const std::string& text, bool& value);
bool fromText(const std::string& text, int& value);
bool fromText(const std::string& text, float& value);
inline bool fromText(const std::string& text, std::string& value) {
    value = text;
    return true;
}
bool fromText(const std::string& text, vec2& value);
bool fromText(const std::string& text, vec3& value);  ///< the third number may be missing
bool fromText(const std::string& text, vec4& value);  ///< four numbers, or a colour "#RRGGBB" or "#RRGGBBAA"
/// Items stand between bars: "red|green|blue".
template<class T> bool fromText(const std::string& text, std::vector<T>& list) {
    list.clear();
    for (size_t from = 0, end; from < text.size(); from = end + 1) {
        end = std::min(text.find('|', from), text.size());
        if (!fromText(text.substr(from, end - from), list.emplace_back())) return false;
    }
    return true;
}

namespace detail {
enum class LinkKind { needed, optional, list };
}

/// What templates and the frame loop know of a class of components. Offsets are those of fields within an object.
struct ComponentClass {
    struct Setting {
        std::string name;
        ptrdiff_t offset;
        bool (*read)(const std::string&, void*);
    };
    struct Link {
        std::string name;
        ptrdiff_t offset;
        detail::LinkKind kind;
        bool (*join)(Node&, void*);
        const char* typeName;
    };
    struct Action {
        std::string name;
        std::function<void(Component&, const std::string&)> call;
    };

    std::string name;
    Component* (*addTo)(Node&) = nullptr;
    bool physicsSteps = false, steps = false, lateSteps = false;  ///< which of these the class has
    bool described = false;  ///< the lists below are filled when its first object is made
    std::vector<Setting> settings;
    std::vector<Link> links;
    std::vector<Action> actions;

    static ComponentClass* named(const std::string& name);
    static void enter(ComponentClass&);
};

namespace detail {
/// The class whose first object is being built, and where that object lies; none at any other time.
struct Describing {
    ComponentClass* type = nullptr;
    char* object = nullptr;
};
inline Describing describing;

void describeLink(void* field, const char* name, LinkKind, bool (*join)(Node&, void*), const char* typeName);
void describeSetting(void* field, const char* name, bool (*read)(const std::string&, void*));
void describeAction(const char* name, std::function<void(Component&, const std::string&)>);
template<class T> bool joinTo(Node& node, Ref<T>& field);

template<class T> Ref<T> link(void* field, const char* name, LinkKind kind, const char* typeName) {
    if (describing.type)
        describeLink(field, name, kind, [](Node& node, void* at) { return joinTo(node, *(Ref<T>*)at); }, typeName);
    return {};
}
template<class T> RefList<T> linkList(void* field, const char* name, const char* typeName) {
    if (describing.type)
        describeLink(
            field, name, LinkKind::list,
            [](Node& node, void* at) {
                Ref<T> item;
                if (!joinTo(node, item)) return false;
                ((RefList<T>*)at)->push_back(item);
                return true;
            },
            typeName);
    return {};
}
template<class T> T setting(void* field, const char* name, T initial = {}) {
    if (describing.type)
        describeSetting(field, name, [](const std::string& text, void* at) { return fromText(text, *(T*)at); });
    return initial;
}
struct Nothing {};
// An operation returns nothing, or it is a routine.
template<class T, class Result> Nothing action(const char* name, Result (T::*operation)()) {
    if (describing.type)
        describeAction(name, [operation](Component& on, const std::string&) { (static_cast<T&>(on).*operation)(); });
    return {};
}
template<class T, class Result> Nothing action(const char* name, Result (T::*operation)(std::string)) {
    if (describing.type)
        describeAction(name,
                       [operation](Component& on, const std::string& text) { (static_cast<T&>(on).*operation)(text); });
    return {};
}
template<class T> struct EnterClass {
    EnterClass(const char* name);
};
}

#define BIND_ONE(Type, Name) Ref<Type> Name = detail::link<Type>(&Name, #Name, detail::LinkKind::needed, #Type);
#define BIND_OPTIONAL_ONE(Type, Name)                                                                                  \
    Ref<Type> Name = detail::link<Type>(&Name, #Name, detail::LinkKind::optional, #Type);
#define BIND(Type, ...) EACH(BIND_ONE, Type, __VA_ARGS__) static_assert(true)
#define BIND_OPTIONAL(Type, ...) EACH(BIND_OPTIONAL_ONE, Type, __VA_ARGS__) static_assert(true)
#define BIND_LIST(Type, Name) RefList<Type> Name = detail::linkList<Type>(&Name, #Name, #Type)
#define SETTING(Type, Name, ...) Type Name = detail::setting<Type>(&Name, #Name __VA_OPT__(, ) __VA_ARGS__)
#define ACTION_ONE(unused, Name)                                                                                       \
    [[no_unique_address]] detail::Nothing Name##Action =                                                               \
        detail::action(#Name, &std::remove_pointer_t<decltype(this)>::Name);
#define ACTIONS(...) EACH(ACTION_ONE, , __VA_ARGS__) static_assert(true)
#define COMPONENT(Type)                                                                                                \
    static const detail::EnterClass<Type> enter##Type { #Type }
