#include "platform/scene/Assets.h"
#include "platform/scene/Description.h"

namespace platform {

namespace {

void WriteFields(std::string& xml, const Description& described, int depth) {
    const std::string indent(depth * 2, ' ');
    for (const Field& field : described.Fields()) {
        const bool isList = field.type->kind == FieldType::List;
        const FieldType& type = isList ? *field.type->element : *field.type;
        if (!field.required) continue;
        if (type.kind == FieldType::Record) {
            xml += fmt::format("{}<Node name=\"{}\" column=\"\" gap=\"12\">\n", indent, field.name);
            WriteFields(xml, type.record(), depth + 1);
            xml += indent + "</Node>\n";
        } else if (type.kind == FieldType::Target) {
            const ComponentType* component = type.component();
            xml += fmt::format("{}<{} name=\"{}\"/>\n", indent, component ? component->name : "Node", field.name);
        }
    }
}

} // namespace

std::string PlainLayoutFor(const ComponentType& type) {
    const Description& described = type.Described();
    std::string xml = fmt::format("<{} fill=\"\">\n  <Node column=\"\" pad=\"48\" gap=\"12\">\n", type.name);
    WriteFields(xml, described, 2);
    for (const Operation& operation : described.Operations())
        if (operation.required) xml += fmt::format("    <Button node=\"{0}\" tap=\"{0}\"/>\n", operation.name);
    return xml + fmt::format("  </Node>\n</{}>\n", type.name);
}

} // namespace platform
