#pragma once

#include "platform/core/Colour.h"
#include "platform/scene/Component.h"
#include "platform/scene/Signal.h"

#include <concepts>
#include <expected>
#include <optional>
#include <span>
#include <unordered_map>

namespace platform {

class Description;

/// Maps each object of a copied tree of nodes to its copy.
class Copies {
public:
    void Add(const Object& original, Object& copy) { copies[&original] = &copy; }
    /// Returns the object's copy. If the object was not copied, returns the object itself.
    template <class T> T* Of(T* original) const {
        const auto found = copies.find(original);
        return found == copies.end() ? original : static_cast<T*>(found->second);
    }

private:
    std::unordered_map<const Object*, Object*> copies;
};

/// The argument with which a signal calls a member function that the layout has connected to it: either a text from the
/// layout, or the value that the signal sends.
struct Argument {
    std::string_view text;
    const std::type_info* type = nullptr;
    const void* value = nullptr;
};

/// A member function that layouts may call by name.
struct Operation {
    std::string_view name;
    void (*call)(Component& self, const Argument& argument);
    bool required = false; // whether each layout of the component has to connect the operation
};

/// The type of a field that layouts can set. If the comment of a member begins with a kind, such as "Value:", the
/// member is null for all other kinds.
struct FieldType {
    enum Kind { Value, Target, Record, List, Event } kind;
    std::string_view name;
    void (*copy)(void* to, const void* from, const Copies& copies);
    bool (*parse)(void* field, std::string_view text) = nullptr; // Value: parses a text into the field
    std::string (*print)(const void* field) = nullptr;           // Value: returns the field as text
    // Target: points the field at the node or its component.
    bool (*bind)(void* field, Node& target) = nullptr;
    Node* (*target)(const void* field) = nullptr; // Target: returns the node that the field points at
    // Target: returns the component's class; null for a plain node.
    const ComponentType* (*component)() = nullptr;
    const Description& (*record)() = nullptr;     // Record: describes the record's own fields
    const FieldType* element = nullptr;           // List: type of the elements
    void* (*append)(void* list) = nullptr;        // List: adds an element and returns it
    int (*count)(const void* list) = nullptr;     // List: returns the number of elements
    void* (*at)(void* list, int index) = nullptr; // List: returns an element
    // Event: connects the signal to an operation.
    void (*connect)(void* signal, Component& target, const Operation& operation, std::string argument) = nullptr;
};

struct Field {
    std::string_view name;
    bool required;
    const FieldType* type;
    void* (*addressIn)(void* object); // returns the field's address in `object`, a Component or a record
};

/// Lists the fields and operations of a component class. The list is used to load and check layouts, and to copy nodes.
/// If a layout's file is missing, a simple layout with all required fields is generated from the list.
///
///     void TeaBreakDialog::Describe(Description& d) {
///         AnswerDialog::Describe(d);
///         d.Bind<&TeaBreakDialog::giftLabel, &TeaBreakDialog::OnTakeClicked>();  // the layout must have these
///         d.Optional<&TeaBreakDialog::steamSpeed>();
///     }
///
/// A field may be a Ref to a node or component, a text, number, flag, enumeration, Colour or vector, any type with
/// `static std::optional<T> Parse(std::string_view)`, a struct with a Describe of its own, or a std::vector of these.
class Description {
public:
    template <auto... Members> void Bind() { (Add<Members>(true, {}), ...); }
    template <auto... Members> void Optional() { (Add<Members>(false, {}), ...); }
    /// Like Optional, but layouts use `name` instead of the field's own name.
    template <auto Member> void OptionalAs(std::string_view name) { Add<Member>(false, name); }
    /// Adds a Signal that layouts can connect to an operation. For example, `d.Event<&Button::tapped>("tap")` allows
    /// `tap="OnOkClicked"`.
    template <auto Member> void Event(std::string_view attribute) { Add<Member>(false, attribute); }

    const Field* FindField(std::string_view name) const;
    const Operation* FindOperation(std::string_view name) const;
    std::span<const Field> Fields() const { return fields; }
    std::span<const Operation> Operations() const { return operations; }
    void CopyFields(void* to, const void* from, const Copies& copies) const;

private:
    template <auto Member> void Add(bool required, std::string_view name);
    void Add(Field field);
    void Add(Operation operation);

    std::vector<Field> fields;
    std::vector<Operation> operations;
};

} // namespace platform

#include "platform/scene/FieldTypes.h" // defines the templates that Description uses
