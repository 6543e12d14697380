#include "content/EntityTemplateProvider.h"

namespace game {

const google::protobuf::FieldDescriptor& FindComponentField(const google::protobuf::Descriptor& component) {
    const auto& components = *ComponentSet::descriptor();
    for (int i = 0; i < components.field_count(); ++i)
        if (components.field(i)->message_type() == &component) return *components.field(i);
    throw std::logic_error(fmt::format("no template can have a {}", component.name()));
}

} // namespace game
