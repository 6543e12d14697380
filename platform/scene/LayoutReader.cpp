#include "platform/scene/LayoutReader.h"

#include "platform/core/Files.h"
#include "platform/scene/Arrangers.h"

namespace platform {

namespace {

std::function<std::optional<std::string>(std::string_view)>& StyleLookup() {
    static std::function<std::optional<std::string>(std::string_view)> find;
    return find;
}

std::map<std::string, LayoutAttribute, std::less<>>& SpecialAttributes() {
    static std::map<std::string, LayoutAttribute, std::less<>> attributes;
    return attributes;
}

/// Applies an attribute with the function that is registered for its name. Returns false if the value has to be
/// assigned to a field instead.
bool ApplySpecial(Node& node, std::string_view name, std::string_view value) {
    const auto special = SpecialAttributes().find(name);
    return special != SpecialAttributes().end() && special->second(node, value);
}

using Report = std::function<void(std::string)>;
const Report* currentReport = nullptr; // called with each problem in the value that is being read

/// Attributes with a fixed meaning, which are not looked up as fields of a component.
constexpr std::string_view reservedAttributes[] = {
    "name", "node", "with", "self",  "repeat",  "off",  "template", "asset", "fill",   "at",   "size",
    "w",    "h",    "move", "pivot", "anchors", "turn", "scale",    "row",   "column", "grid", "fit"};

} // namespace

void SetStyleLookup(std::function<std::optional<std::string>(std::string_view)> find) {
    StyleLookup() = std::move(find);
}
bool ReportLayoutProblem(std::string text) {
    if (currentReport) (*currentReport)(std::move(text));
    return currentReport;
}
void RegisterLayoutAttribute(std::string name, LayoutAttribute apply) {
    SpecialAttributes()[std::move(name)] = std::move(apply);
}

std::string_view TakeWord(std::string_view& text, char separator) {
    while (text.starts_with(separator) || text.starts_with(' ')) text.remove_prefix(1);
    const auto end = std::min(text.find(separator), text.size());
    std::string_view word = text.substr(0, end);
    text.remove_prefix(std::min(end + 1, text.size()));
    while (word.ends_with(' ')) word.remove_suffix(1);
    return word;
}

void* LayoutReader::Owner::Address() const {
    if (component) return component;
    void* address = field->addressIn(outer->Address());
    return index < 0 ? address : field->type->at(address, index);
}

const Description& LayoutReader::Owner::GetDescription() const {
    if (component) return component->Type().GetDescription();
    return (index < 0 ? field->type : field->type->element)->record();
}

LayoutReader::LayoutReader(std::string file, FindTemplate findLook, FindTemplate findAsset)
    : file(std::move(file)), findLook(std::move(findLook)), findAsset(std::move(findAsset)) {}

std::shared_ptr<Node> LayoutReader::Read(const std::string& text) {
    source = &text;
    pugi::xml_document document;
    const auto result = document.load_buffer(text.data(), text.size());
    const Element root = document.document_element();
    if (!result || !root) {
        problems.push_back(
            {file, LineNumberAt(text, result.offset), result ? "no root element" : result.description()});
        return nullptr;
    }
    const auto node = ReadElement(root, nullptr, nullptr);
    for (const auto& finish : deferred) finish();
    CheckRequired();
    return node;
}

// --- Elements

std::shared_ptr<Node> LayoutReader::ReadElement(Element xml, Node* parent, const Scope* outer) {
    const auto [node, isNew] = MakeNode(xml);
    if (parent) node->SetParent(parent);
    const std::string_view element = xml.name();
    if (isNew && element != "Node" && element != "Use" && !AddComponent(xml, *node, xml.name()))
        ReportProblem(xml, fmt::format("there is no component or look named {}", xml.name()));
    AddComponents(xml, *node);
    ReadPlacement(xml, *node, isNew);

    Scope& scope = scopes.emplace_back(outer, node.get(), nullptr);
    for (std::string_view names = xml.attribute("name").value(); !names.empty();)
        if (const auto name = TakeWord(names); !name.empty()) BindName(xml, name, scope);
    if (const auto self = xml.attribute("self")) {
        const Field* field = scope.record ? scope.record->GetDescription().FindField(self.value()) : nullptr;
        if (field)
            BindField(xml, *scope.record, *field, scope);
        else
            ReportProblem(xml, fmt::format("no enclosing record has a field {}", self.value()));
    }
    for (const Attribute attribute : xml.attributes())
        if (std::ranges::find(reservedAttributes, attribute.name()) == std::end(reservedAttributes))
            ReadAttribute(xml, attribute, scope);

    Node* contentNode = isNew ? nullptr : node->Find("content");
    for (const Element child : xml.children()) {
        if (child.type() != pugi::node_element) continue;
        const int count = std::max(1, child.attribute("repeat").as_int(1));
        for (int i = 0; i < count; ++i) ReadElement(child, contentNode ? contentNode : node.get(), &scope);
    }
    if (xml.attribute("off") || xml.attribute("template")) node->active = false;
    return node;
}

std::pair<std::shared_ptr<Node>, bool> LayoutReader::MakeNode(Element xml) {
    const std::string type = xml.name();
    std::string_view names = xml.attribute("name").value();
    std::string name = xml.attribute("node").as_string(std::string(TakeWord(names)).c_str());
    if (const auto dot = name.rfind('.'); dot != name.npos) name = name.substr(dot + 1);
    if (name.empty()) name = type;

    const std::string asset = xml.attribute("asset").value();
    const Node* original = type == "Use" ? findAsset(asset) : type == "Node" ? nullptr : findLook(type);
    if (type == "Use" && !original) ReportProblem(xml, fmt::format("there is no layout {}", asset));
    if (!original) return {Node::Make(std::move(name)), true};

    const std::shared_ptr<Node> copy = Node::CopyOf(*original);
    copy->SetName(std::move(name));
    return {copy, false};
}

Component* LayoutReader::AddComponent(Element xml, Node& node, std::string_view name) {
    const ComponentType* type = FindComponentType(name);
    if (!type) return nullptr;
    Component& component = node.Add(*type);
    addedComponents.emplace_back(&component, xml);
    return &component;
}

void LayoutReader::AddComponents(Element xml, Node& node) {
    for (std::string_view names = xml.attribute("with").value(); !names.empty();)
        if (const auto name = TakeWord(names); !name.empty() && !AddComponent(xml, node, name))
            ReportProblem(xml, fmt::format("there is no component named {}", name));
    if (xml.attribute("row")) node.Add<Row>();
    if (xml.attribute("column")) node.Add<Column>();
    if (xml.attribute("grid")) node.Add<Grid>();
    if (const auto fit = xml.attribute("fit")) {
        auto& content = node.Add<FitContent>();
        content.width = fit.value() != std::string_view("height");
        content.height = fit.value() != std::string_view("width");
    }
}

// --- Attributes

void LayoutReader::ReadAttribute(Element xml, Attribute attribute, Scope& scope) {
    const std::string_view name = attribute.name(), value = attribute.value();
    Node& node = *scope.node;
    if (name == "states") return AddStates(xml, value, node);
    if (name == "in") return AddToStates(xml, value, scope);

    // A name with a dot, such as "Image.colour", sets a field of one of this node's components or of an inner node.
    if (const auto dot = name.find('.'); dot != name.npos) {
        const std::string_view ownerName = name.substr(0, dot), fieldName = name.substr(dot + 1);
        for (Component* component : node.Components())
            if (component->Type().name == ownerName)
                if (const Field* field = component->Type().GetDescription().FindField(fieldName))
                    return SetField(xml, OwnerOf(*component), *field, value, scope);
        const Scope& inner = scopes.emplace_back(&scope, node.Find(ownerName), nullptr);
        if (inner.node) {
            if (ApplySpecial(*inner.node, fieldName, value)) return;
            if (const auto [owner, field] = FindOwnField(inner, fieldName); field)
                return SetField(xml, *owner, *field, value, inner);
        }
        return ReportProblem(xml, fmt::format("there is no field {}", name));
    }

    if (ApplySpecial(node, name, value)) return;
    if (const auto [owner, field] = FindOwnField(scope, name); field)
        return SetField(xml, *owner, *field, value, scope);
    // The attribute can also be the name of a node inside this element. Its value then lists the fields that refer to
    // this node.
    if (Node* inner = node.Find(name)) {
        Scope& partScope = scopes.emplace_back(&scope, inner, nullptr);
        for (std::string_view names = value; !names.empty();) BindName(xml, TakeWord(names), partScope);
        return;
    }
    ReportProblem(xml, fmt::format("{} has no field {}", xml.name(), name));
}

std::pair<LayoutReader::Owner*, const Field*> LayoutReader::FindOwnField(const Scope& scope, std::string_view name) {
    if (scope.record)
        if (const Field* field = scope.record->GetDescription().FindField(name)) return {scope.record, field};
    for (Component* component : scope.node->Components())
        if (const Field* field = component->Type().GetDescription().FindField(name))
            return {&OwnerOf(*component), field};
    return {};
}

void LayoutReader::SetField(Element xml, Owner& owner, const Field& field, std::string_view text, const Scope& scope) {
    owner.filledFields.insert(field.name);
    const FieldType& type = *field.type;
    if (type.kind == FieldType::Event) return ConnectEvent(xml, owner, field, text, scope);
    const std::string value = ResolveStyleValue(xml, text);
    if (value.empty() && !text.empty()) return;
    if (type.kind == FieldType::Value) return SetValue(xml, field, type, field.addressIn(owner.Address()), value);
    if (type.kind == FieldType::List && type.element->kind == FieldType::Value) {
        for (std::string_view rest = value; !rest.empty();) {
            const std::string_view word = TakeWord(rest, ',');
            SetValue(xml, field, *type.element, type.append(field.addressIn(owner.Address())), word);
        }
        return;
    }
    const FieldType& target = type.kind == FieldType::List ? *type.element : type;
    if (target.kind != FieldType::Target)
        return ReportProblem(xml, fmt::format("{} must be bound to an element, not set by an attribute", field.name));
    // Runs after the whole file has been read, since the node to assign may come later in the file.
    deferred.push_back([this, xml, &owner, &field, &target, scope, text] {
        for (std::string_view paths = text; !paths.empty();) {
            const std::string_view path = TakeWord(paths);
            Node* node = FindNearby(scope, path);
            void* address = field.addressIn(owner.Address());
            if (field.type->kind == FieldType::List) address = field.type->append(address);
            if (!node)
                ReportProblem(xml, fmt::format("{}: there is no node {}", field.name, path));
            else if (!target.bind(address, *node))
                ReportProblem(xml, fmt::format("{} needs a {}, which {} does not have", field.name, target.name, path));
        }
    });
}

void LayoutReader::SetValue(Element xml, const Field& field, const FieldType& type, void* address,
                            std::string_view text) {
    if (!type.parse) return ReportProblem(xml, fmt::format("{} cannot be set in a layout", field.name));
    const Report report = [&](std::string problem) { ReportProblem(xml, std::move(problem)); };
    const Report* outer = std::exchange(currentReport, &report);
    const bool isUnderstood = type.parse(address, text);
    currentReport = outer;
    if (!isUnderstood) ReportProblem(xml, fmt::format("{}=\"{}\" is not a valid {}", field.name, text, type.name));
}

std::string LayoutReader::ResolveStyleValue(Element xml, std::string_view text) {
    if (!text.starts_with('@')) return std::string(text);
    const auto value = StyleLookup() ? StyleLookup()(text.substr(1)) : std::nullopt;
    if (!value) ReportProblem(xml, fmt::format("the style does not define {}", text));
    return value.value_or("");
}

// --- Names

void LayoutReader::BindName(Element xml, std::string_view name, Scope& scope) {
    // The name can begin with its owner, as in "LeagueCard.title".
    std::string_view ownerName;
    if (const auto dot = name.rfind('.'); dot != name.npos) {
        ownerName = name.substr(0, dot);
        name = name.substr(dot + 1);
    }
    for (const Scope* at = &scope; at; at = at->outer) {
        if (at->record && (ownerName.empty() || at->record->field->name == ownerName))
            if (const Field* field = at->record->GetDescription().FindField(name))
                return BindField(xml, *at->record, *field, scope);
        for (Component* component : at->node->Components())
            if (ownerName.empty() || component->Type().name == ownerName)
                if (const Field* field = component->Type().GetDescription().FindField(name))
                    return BindField(xml, OwnerOf(*component), *field, scope);
    }
    ReportProblem(xml, fmt::format("no parent component has a field {}", name));
}

void LayoutReader::BindField(Element xml, Owner& owner, const Field& field, Scope& scope) {
    const bool isList = field.type->kind == FieldType::List;
    const FieldType& type = isList ? *field.type->element : *field.type;
    if (!isList && !owner.filledFields.insert(field.name).second)
        return ReportProblem(xml, fmt::format("{} is already bound", field.name));
    owner.filledFields.insert(field.name);

    void* address = field.addressIn(owner.Address());
    if (type.kind == FieldType::Record) {
        Owner& record = owners.emplace_back();
        record.outer = &owner;
        record.field = &field;
        record.element = xml;
        if (isList) {
            record.index = field.type->count(address);
            field.type->append(address);
        }
        scope.record = &record;
    } else if (type.kind == FieldType::Target) {
        if (isList) address = field.type->append(address);
        if (!type.bind(address, *scope.node))
            ReportProblem(xml, fmt::format("{} needs a {}, which {} does not have", field.name, type.name, xml.name()));
    } else {
        ReportProblem(xml, fmt::format("{} is a {}: write it as an attribute", field.name, type.name));
    }
}

LayoutReader::Owner& LayoutReader::OwnerOf(Component& component) {
    Owner*& owner = componentOwners[&component];
    if (!owner) {
        owner = &owners.emplace_back();
        owner->component = &component;
    }
    return *owner;
}

Node* LayoutReader::FindNearby(const Scope& scope, std::string_view path) {
    for (const Scope* at = &scope; at; at = at->outer) {
        if (at->node->Name() == path) return at->node;
        if (Node* found = at->node->Find(path)) return found;
    }
    return nullptr;
}

// --- Events

void LayoutReader::ConnectEvent(Element xml, Owner& owner, const Field& field, std::string_view text,
                                const Scope& scope) {
    const auto openBracket = text.find('(');
    const std::string_view name = text.substr(0, openBracket);
    std::string argument;
    if (openBracket != text.npos) argument = text.substr(openBracket + 1, text.rfind(')') - openBracket - 1);
    for (const Scope* at = &scope; at; at = at->outer)
        for (Component* component : at->node->Components())
            if (const Operation* operation = component->Type().GetDescription().FindOperation(name)) {
                field.type->connect(field.addressIn(owner.Address()), *component, *operation, argument);
                OwnerOf(*component).filledFields.insert(operation->name);
                return;
            }
    ReportProblem(xml, fmt::format("no parent component has an operation {}", name));
}

// --- State switches, which show a different set of nodes for each state

namespace {

/// The list of states of a component. It is recognised by its elements, which have the fields "Name" and "Objects".
struct StateSets {
    void* list = nullptr;
    const Field *field = nullptr, *name = nullptr, *objects = nullptr;

    explicit operator bool() const { return list; }
    void* RecordAt(int index) const { return field->type->at(list, index); }
    std::string& Name(int index) const { return *static_cast<std::string*>(name->addressIn(RecordAt(index))); }
};

StateSets FindStateSets(const Node& node) {
    for (Component* component : node.Components())
        for (const Field& field : component->Type().GetDescription().Fields()) {
            if (field.type->kind != FieldType::List || field.type->element->kind != FieldType::Record) continue;
            const Description& record = field.type->element->record();
            StateSets sets{field.addressIn(component), &field, record.FindField("Name"), record.FindField("Objects")};
            if (sets.name && sets.objects) return sets;
        }
    return {};
}

} // namespace

void LayoutReader::AddStates(Element xml, std::string_view names, Node& node) {
    const StateSets sets = FindStateSets(node);
    if (!sets) return ReportProblem(xml, fmt::format("{} has no states", xml.name()));
    while (!names.empty()) {
        const std::string_view name = TakeWord(names);
        const int index = sets.field->type->count(sets.list);
        sets.field->type->append(sets.list);
        sets.Name(index) = name;
    }
    for (Component* component : node.Components())
        if (component->Type().GetDescription().FindField(sets.field->name))
            OwnerOf(*component).filledFields.insert(sets.field->name);
}

void LayoutReader::AddToStates(Element xml, std::string_view text, const Scope& scope) {
    deferred.push_back([this, xml, text, scope]() mutable {
        std::string_view states = text;
        const std::string_view switchName = TakeWord(states, ':');
        const Node* node = FindNearby(scope, switchName);
        const StateSets sets = node ? FindStateSets(*node) : StateSets();
        if (!sets) return ReportProblem(xml, fmt::format("there is no state switch {}", switchName));
        while (!states.empty()) {
            const std::string_view state = TakeWord(states, ',');
            bool found = false;
            for (int i = 0; i < sets.field->type->count(sets.list); ++i) {
                if (sets.Name(i) != state) continue;
                const FieldType& objects = *sets.objects->type;
                found = objects.element->bind(objects.append(sets.objects->addressIn(sets.RecordAt(i))), *scope.node);
            }
            if (!found) ReportProblem(xml, fmt::format("{} has no state {}", switchName, state));
        }
    });
}

// --- Problems

void LayoutReader::CheckRequired() {
    const auto check = [this](Owner& owner, Element xml, std::string_view ownerName) {
        for (const Field& field : owner.GetDescription().Fields())
            if (field.required && !owner.filledFields.contains(field.name))
                ReportProblem(xml, fmt::format("{} needs {}", ownerName, field.name));
    };
    for (const auto& [component, xml] : addedComponents) {
        Owner& owner = OwnerOf(*component);
        check(owner, xml, component->Type().name);
        for (const Operation& operation : owner.GetDescription().Operations())
            if (operation.required && !owner.filledFields.contains(operation.name))
                ReportProblem(xml, fmt::format("nothing calls {} of {}", operation.name, component->Type().name));
    }
    for (Owner& owner : owners)
        if (owner.field) check(owner, owner.element, owner.field->name);
}

int LayoutReader::LineOf(Element xml) const { return LineNumberAt(*source, xml.offset_debug()); }

void LayoutReader::ReportProblem(Element xml, std::string text) {
    problems.push_back({file, LineOf(xml), std::move(text)});
}

} // namespace platform
