#pragma once
#include "engine/core/node.h"
#include <set>

/// Templates describe scenes, popups and widgets in XML. A tag is a component class, else a template of the kit:
///     <Popup title="ui_set_title" code="GameSettingsPopup">    _Kit/Popup.xml, with a game component on its root
///       <Key name="BuyBtn" text="ui_key_buy" press="ClickChildBtn"/>
///       <Hud.TopBar/>                                           _Hud/TopBar.xml
///     </Popup>
/// Inside a template `$text` stands for the setting that the user of the template gave, `$text:now` has a default; what
/// needs a setting that nobody gave is left out. `<content/>` is replaced by the children that the user wrote.
/// All other attributes go to the root of the template.
using Settings = std::vector<std::pair<std::string, std::string>>;

/// Without a parent the object belongs to the scene. A missing template is reported once and gives null.
Ref<Node> createTemplate(const std::string& path, Node* parent = nullptr, const Settings& settings = {});

/// For callers to whom "missing" is a normal answer: these say nothing.
bool templateExists(const std::string& path);
Ref<Node> createIfExists(const std::string& path, Node* parent = nullptr, const Settings& settings = {});

/// A component of a template; null when there is none.
template<class T> Ref<T> create(const std::string& path, Node* parent = nullptr, const Settings& settings = {}) {
    auto node = createTemplate(path, parent, settings);
    return node ? node->findBelow<T>() : nullptr;
}

/// What a template's own file writes for an attribute, without making any object: the models of a scene, say.
std::set<std::string> valuesInTemplate(const std::string& path, const std::string& attribute);

/// Takes in what has been saved since, for all that is made from now on. What stands already stays as it is.
bool reloadTemplates();

void forgetTemplates();  ///< their files are read again when next needed; each new world does so

/// Calls an action that a component, or one above it, offers to templates. False when nobody has it.
bool callAction(Node* from, const std::string& action, const std::string& text);

/// What a node gets when an attribute fits none of its parts, for example a Touchable for `press`.
void addForAttribute(const std::string& attribute, const std::string& component);
