#pragma once

#include "app/Envelope.h"

#include <string_view>
#include <vector>

namespace game {

/// Provides content records by id, name or tag. Ids are positive. Functions that return a single record return null if
/// there is none.
class IEntityTemplateProvider {
public:
    virtual ~IEntityTemplateProvider() = default;

    virtual const EntityTemplate* GetEntityTemplateById(int etid) const = 0;
    virtual const EntityTemplate* GetEntityTemplateByNameThisIsExpensive(std::string_view name) const = 0;
    virtual bool EntityTemplateExists(std::string_view name) const = 0;
    virtual std::vector<const EntityTemplate*> GetEntityTemplatesByTag(EntityTag tag,
                                                                       bool includeAbstract = false) const = 0;
    /// Returns the name of a content record, such as "e_resource_coin". Returns "unknown" if the provider does not know
    /// the name.
    virtual std::string GetEntityTemplateName(int etid) const { return "unknown"; }
};

/// Returns the field of ComponentSet that contains components of this type. Each type has exactly one field.
const google::protobuf::FieldDescriptor& FindComponentField(const google::protobuf::Descriptor& component);

template <class Component> const Component* FindComponent(const EntityTemplate* record) {
    static const auto& field = FindComponentField(*Component::descriptor());
    if (!record || !record->has_components()) return nullptr;
    const ComponentSet& components = record->components();
    const auto& reflection = *components.GetReflection();
    if (!reflection.HasField(components, &field)) return nullptr;
    return static_cast<const Component*>(&reflection.GetMessage(components, &field));
}

/// Returns a component of the content record `etid`; null if the record does not exist or has no such component.
template <class Component> const Component* FindComponent(const IEntityTemplateProvider& templates, int etid) {
    return FindComponent<Component>(templates.GetEntityTemplateById(etid));
}

} // namespace game
