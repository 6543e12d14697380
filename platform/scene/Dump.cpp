#include "platform/scene/Assets.h"
#include "platform/scene/Description.h"
#include "platform/scene/Engine.h"

namespace platform {

namespace {

void AppendNode(std::string& out, const Node& node, int depth) {
    const Vec3 position = node.LocalPosition();
    const Vec2 size = node.Size();
    out += fmt::format("{:{}}{}{} {:.0f}x{:.0f} at {:.0f},{:.0f}", "", depth * 2, node.Name(),
                       node.IsActive() ? "" : " (off)", size.x, size.y, position.x, position.y);
    for (Component* component : node.Components()) {
        out += fmt::format(" {}{}", component->Type().name, component->IsEnabled() ? "" : " (off)");
        for (const Field& field : component->Type().GetDescription().Fields())
            if (field.type == &fieldType<std::string>)
                if (const auto& text = *static_cast<const std::string*>(field.addressIn(component)); !text.empty())
                    out += fmt::format(" {}=\"{}\"", field.name, text);
    }
    out += '\n';
    for (const Node* child : node.Children()) AppendNode(out, *child, depth + 1);
}

} // namespace

std::string Dump(const Node& node) {
    std::string out;
    AppendNode(out, node, 0);
    return out;
}

std::string DumpScene() {
    std::string out;
    for (const Node* root : Engine::Get().Roots()) AppendNode(out, *root, 0);
    return out;
}

} // namespace platform
