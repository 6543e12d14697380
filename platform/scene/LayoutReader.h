// Turns a layout file into a tree of nodes. Include this header only in this folder; all other code uses Assets.h. The
// name of an XML element is "Node" for an empty node, "Use" for a copy of another layout, or the name of a component
// class or of a shared template, called a look.
#pragma once

#include "platform/scene/Assets.h"
#include "platform/scene/Description.h"

#include <deque>

namespace platform {

class LayoutReader {
public:
    /// Returns the shared node tree of a look or an asset; null if it does not exist.
    using FindTemplate = std::function<Node*(const std::string& path)>;

    LayoutReader(std::string file, FindTemplate findLook, FindTemplate findAsset);
    /// Creates the node tree that the XML text of a layout describes. Returns null if the text is not valid XML.
    std::shared_ptr<Node> Read(const std::string& text);

    std::vector<LayoutProblem> problems;

private:
    /// Something whose fields get their values from the layout file: a component, or a record in one of its fields.
    struct Owner {
        Component* component = nullptr;
        Owner* outer = nullptr; // for a record: the component or record that contains it
        const Field* field = nullptr;
        int index = -1;         // for a record in a list: its position
        pugi::xml_node element; // for a record: the element that fills it
        std::set<std::string_view> filledFields;

        void* Address() const;
        const Description& GetDescription() const;
    };
    struct Scope {
        const Scope* outer;
        Node* node;
        Owner* record;
    };
    using Element = pugi::xml_node;
    using Attribute = pugi::xml_attribute;

    std::shared_ptr<Node> ReadElement(Element xml, Node* parent, const Scope* outer);
    /// Creates the node for an element. The second result is true if the node is new, and false if it is a copy of a
    /// template.
    std::pair<std::shared_ptr<Node>, bool> MakeNode(Element xml);
    void AddComponents(Element xml, Node& node);
    Component* AddComponent(Element xml, Node& node, std::string_view name);
    void ReadPlacement(Element xml, Node& node, bool isNew);
    void ReadAttribute(Element xml, Attribute attribute, Scope& scope);

    void BindName(Element xml, std::string_view name, Scope& scope);
    void BindField(Element xml, Owner& owner, const Field& field, Scope& scope);
    void SetField(Element xml, Owner& owner, const Field& field, std::string_view text, const Scope& scope);
    void SetValue(Element xml, const Field& field, const FieldType& type, void* address, std::string_view text);
    void ConnectEvent(Element xml, Owner& owner, const Field& field, std::string_view text, const Scope& scope);
    /// A state switch shows a different set of nodes in each of its states. AddStates defines the states of a switch.
    /// AddToStates sets the states in which the element's node is shown.
    void AddStates(Element xml, std::string_view names, Node& node);
    void AddToStates(Element xml, std::string_view text, const Scope& scope);

    Owner& OwnerOf(Component& component);
    /// Finds the field with this name. Searches the record that the element fills, if any, and then the components of
    /// the element's node.
    std::pair<Owner*, const Field*> FindOwnField(const Scope& scope, std::string_view name);
    static Node* FindNearby(const Scope& scope, std::string_view path);
    void CheckRequired();
    int LineOf(Element xml) const;
    void ReportProblem(Element xml, std::string text);
    std::string ResolveStyleValue(Element xml, std::string_view text);

    std::string file;
    FindTemplate findLook, findAsset;
    const std::string* source = nullptr;
    std::deque<Owner> owners;
    std::deque<Scope> scopes; // kept until the functions in `deferred` have run, since these use the scopes
    std::map<const Component*, Owner*> componentOwners;
    std::vector<std::pair<Component*, Element>> addedComponents;
    std::vector<std::function<void()>> deferred; // resolve references to nodes that come later in the file
};

/// Removes the first word, up to the separator, from a text and returns it.
std::string_view TakeWord(std::string_view& text, char separator = ' ');

} // namespace platform
