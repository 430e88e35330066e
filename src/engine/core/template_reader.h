#pragma once
#include "engine/core/template.h"
#include "engine/core/template_file.h"
#include <map>
#include <optional>

/// Turns the XML of a template into objects. Game code calls `createTemplate`.
class TemplateReader {
public:
    static Node* create(const TemplateFile& file, Node& parent, const Settings& settings);
    static bool callActionOn(Node& node, const std::string& action, const std::string& text);
    static std::map<std::string, std::string>& classForAttribute();

private:
    /// An element, with the chain of those through which its file came to be used.
    struct Use {
        pugi::xml_node element;
        const TemplateFile* file = nullptr;  ///< in which it stands; null for the settings that code gave
        const Use* user = nullptr;           ///< the element that uses that file
        bool isRoot = false;                 ///< of its file: it hands on what its user gave and nobody took

        std::optional<std::string> given(const std::string& name) const;
        std::optional<std::string> filledIn(const std::string& value) const;
        const Use* giverOf(const std::string& name) const;
        const Use& writerOf(const std::string& name) const;
        std::shared_ptr<const TemplateFile> templateBehind() const;
        bool isTakenBy(const TemplateFile& used, const std::string& name) const;
        int depth() const { return user ? user->depth() + 1 : 0; }
        void complain(const std::string& what) const;
    };

    static Node* buildFile(const TemplateFile& file, const Use& user);
    static Node* buildElement(const Use& use);
    static void addChildren(Node& node, const Use& use);
    static void set(Node& node, const Use& use, const std::string& name, const std::string& value);
    static bool setOnNode(Node& node, const std::string& name, const std::string& value);
    static bool setOnComponents(Node& node, const std::string& name, const std::string& value);
    static bool addComponents(Node& node, const std::string& classNames);
    static void callBuildSteps(Node& node);
    static void bindFields(Node& node, const std::string& path);
    static bool bindField(Component& component, const ComponentClass::Link& link);
};
