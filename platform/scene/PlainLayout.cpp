#include "platform/scene/Assets.h"
#include "platform/scene/Description.h"

namespace platform {

namespace {

class Writer {
public:
    std::string xml;

    void Open(std::string_view element, int depth) { Line(depth, "<{}>", element); }
    void Close(std::string_view element, int depth) { Line(depth, "</{}>", element); }
    void Button(std::string_view type, std::string_view attributes, std::string_view caption, int depth) {
        // The minimum size lets buttons shrink if there are many.
        Line(depth, R"(<{} {} with="Image LayoutItem" preferred="-1,120" minimum="0,40" Image.colour="#22B8A6">)", type,
             attributes);
        Line(depth + 1, R"(<Text text="{}" colour="white"/>)", caption);
        Close(type, depth);
    }
    void Fields(const Description& described, int depth) {
        for (const Field& field : described.Fields()) {
            if (!field.required) continue;
            const FieldType& type = field.type->kind == FieldType::List ? *field.type->element : *field.type;
            if (type.kind == FieldType::Record) {
                Open(fmt::format(R"(Node name="{}" column="" gap="12")", field.name), depth);
                Fields(type.record(), depth + 1);
                Close("Node", depth);
            } else if (type.kind == FieldType::Target) {
                Target(field.name, type.component(), depth);
            }
        }
    }

private:
    template <class... Args> void Line(int depth, fmt::format_string<Args...> text, Args&&... args) {
        xml += std::string(depth * 2, ' ') + fmt::format(text, std::forward<Args>(args)...) + '\n';
    }
    void Target(std::string_view name, const ComponentType* component, int depth) {
        const std::string_view type = component ? component->name : "Node";
        const std::string binding = fmt::format("name=\"{}\"", name);
        if (component && component->GetDescription().FindField("tap"))
            Button(type, binding, name, depth);
        else if (component && component->GetDescription().FindField("text"))
            Line(depth, R"(<{} {} text="{}"/>)", type, binding, name);
        else
            Line(depth, "<{} {}/>", type, binding);
    }
};

} // namespace

std::string PlainLayoutFor(const ComponentType& type) {
    Writer writer;
    writer.Open(type.name, 0);
    writer.Open(R"(Image fill="24" colour="#FFFDF8" catch="" column="" pad="48" gap="12")", 1);
    writer.Fields(type.GetDescription(), 2);
    const auto operations = type.GetDescription().Operations();
    const bool hasRequired = std::ranges::any_of(operations, &Operation::required);
    for (const Operation& operation : operations)
        if (operation.required || !hasRequired)
            writer.Button("Button", fmt::format(R"(node="{0}" tap="{0}")", operation.name), operation.name, 2);
    writer.Close("Image", 1);
    writer.Close(type.name, 0);
    return writer.xml;
}

} // namespace platform
