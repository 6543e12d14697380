#pragma once

#include "app/Envelope.h"

#include <string_view>
#include <vector>

namespace game {

/// Where content records come from. Ids are positive; what does not exist is null.
class IEntityTemplateProvider {
public:
    virtual ~IEntityTemplateProvider() = default;

    virtual const EntityTemplate* GetEntityTemplateById(int etid) const = 0;
    virtual const EntityTemplate* GetEntityTemplateByNameThisIsExpensive(std::string_view name) const = 0;
    virtual bool EntityTemplateExists(std::string_view name) const = 0;
    virtual std::vector<const EntityTemplate*> GetEntityTemplatesByTag(EntityTag tag,
                                                                       bool includeAbstract = false) const = 0;
    /// As content sources and text keys spell it; "unknown" for an id without one.
    virtual std::string GetEntityTemplateName(int etid) const { return "unknown"; }
};

/// The field of ComponentSet that carries components of this type: each type occurs there once.
const google::protobuf::FieldDescriptor& FindComponentField(const google::protobuf::Descriptor& component);

template <class Component> const Component* FindComponent(const EntityTemplate* record) {
    static const auto& field = FindComponentField(*Component::descriptor());
    if (!record || !record->has_components()) return nullptr;
    const ComponentSet& components = record->components();
    const auto& reflection = *components.GetReflection();
    if (!reflection.HasField(components, &field)) return nullptr;
    return static_cast<const Component*>(&reflection.GetMessage(components, &field));
}

/// A record's component, `FindComponent<ResourceComponent>(player.Templates(), coins)`; null when either is missing.
template <class Component> const Component* FindComponent(const IEntityTemplateProvider& templates, int etid) {
    return FindComponent<Component>(templates.GetEntityTemplateById(etid));
}

} // namespace game
