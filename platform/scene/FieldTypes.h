// Creates a FieldType for each C++ type that a component's field can have. The FieldType defines, for example, how a
// layout's text is parsed into the field.
#pragma once

#include "platform/scene/Description.h"

#include <google/protobuf/generated_enum_reflection.h>

namespace platform {

// --- Texts to values. Numbers, flags, texts and vectors are read by plain functions.
bool ReadValue(std::string_view text, bool& value);
bool ReadValue(std::string_view text, int& value);
bool ReadValue(std::string_view text, float& value);
bool ReadValue(std::string_view text, double& value);
bool ReadValue(std::string_view text, std::string& value);
bool ReadValue(std::string_view text, Vec2& value);
/// Returns the index of a name in a list, ignoring case; -1 for none.
int FindName(std::span<const std::string_view> names, std::string_view name);

template <auto Value> constexpr std::string_view NameOfValue() {
    std::string_view text = __PRETTY_FUNCTION__; // "…Value = client::Mood::Calm]", or "…(client::Mood)7]" if unnamed
    text.remove_suffix(1);
    text.remove_prefix(text.find("Value = ") + 8);
    return text.front() == '(' ? std::string_view() : text.substr(text.rfind(':') + 1);
}

template <class E> std::span<const std::string_view> NamesOfValues() {
    static constexpr auto names = []<std::size_t... I>(std::index_sequence<I...>) {
        return std::array{NameOfValue<E(I)>()...};
    }(std::make_index_sequence<40>());
    return names;
}

template <class T>
concept Parsable = requires(std::string_view text) {
    { T::Parse(text) } -> std::convertible_to<std::optional<T>>;
};

template <class T>
    requires Parsable<T> || std::is_enum_v<T>
bool ReadValue(std::string_view text, T& value) {
    if constexpr (Parsable<T>) {
        const std::optional<T> parsed = T::Parse(text);
        if (parsed) value = *parsed;
        return parsed.has_value();
    } else if constexpr (google::protobuf::is_proto_enum<T>::value) {
        const auto* found = google::protobuf::GetEnumDescriptor<T>()->FindValueByName(std::string(text));
        if (found) value = T(found->number());
        return found;
    } else {
        const int index = FindName(NamesOfValues<T>(), text);
        if (index >= 0) value = T(index);
        return index >= 0;
    }
}

/// Reads a value into a std::optional.
template <class T>
    requires requires(T& value) { ReadValue(std::string_view(), value); }
bool ReadValue(std::string_view text, std::optional<T>& value) {
    return ReadValue(text, value.emplace());
}

std::string PrintValue(bool value);
std::string PrintValue(std::int64_t value);
std::string PrintValue(double value);
std::string PrintValue(const std::string& value);

// --- One table per type.
// Each supported type has a specialisation with the function `static constexpr FieldType Make()`.
template <class T> struct TypeOfField;
template <class T> inline constexpr FieldType fieldType = TypeOfField<T>::Make();

template <class T> void CopyValue(void* to, const void* from, const Copies&) {
    *static_cast<T*>(to) = *static_cast<const T*>(from);
}

template <class T> struct TypeOfField {
    static constexpr bool isRecord = requires(Description& d) { T::Describe(d); };

    static constexpr FieldType Make() {
        if constexpr (isRecord) {
            return {.kind = FieldType::Record,
                    .name = NameOfType<T>(),
                    .copy = [](void* to, const void* from,
                               const Copies& copies) { GetDescription().CopyFields(to, from, copies); },
                    .record = &GetDescription};
        } else {
            FieldType type{.kind = FieldType::Value, .name = NameOfType<T>(), .copy = &CopyValue<T>};
            if constexpr (requires(T& value) { ReadValue(std::string_view(), value); })
                type.parse = [](void* field, std::string_view text) {
                    return ReadValue(text, *static_cast<T*>(field));
                };
            if constexpr (std::is_same_v<T, std::string> || std::is_arithmetic_v<T>)
                type.print = [](const void* field) {
                    const T& value = *static_cast<const T*>(field);
                    if constexpr (std::is_same_v<T, bool> || std::is_same_v<T, std::string>)
                        return PrintValue(value);
                    else if constexpr (std::is_integral_v<T>)
                        return PrintValue(std::int64_t(value));
                    else
                        return PrintValue(double(value));
                };
            return type;
        }
    }
    static const Description& GetDescription() {
        static const Description described = [] {
            Description d;
            T::Describe(d);
            return d;
        }();
        return described;
    }
};

template <class T> struct TypeOfField<Ref<T>> {
    static constexpr FieldType Make() {
        return {.kind = FieldType::Target,
                .name = NameOfType<T>(),
                .copy =
                    [](void* to, const void* from, const Copies& copies) {
                        *static_cast<Ref<T>*>(to) = copies.Of(static_cast<const Ref<T>*>(from)->Get());
                    },
                .bind =
                    [](void* field, Node& target) {
                        T* found = nullptr;
                        if constexpr (std::is_same_v<T, Node>)
                            found = &target;
                        else
                            found = target.Get<T>();
                        if (found) *static_cast<Ref<T>*>(field) = found;
                        return found != nullptr;
                    },
                .target = [](const void* field) -> Node* {
                    T* found = static_cast<const Ref<T>*>(field)->Get();
                    if constexpr (std::is_same_v<T, Node>)
                        return found;
                    else
                        return found ? found->node.Get() : nullptr;
                },
                .component = []() -> const ComponentType* {
                    if constexpr (std::is_same_v<T, Node>)
                        return nullptr;
                    else
                        return &TypeOf<T>();
                }};
    }
};

template <class T> struct TypeOfField<std::vector<T>> {
    static_assert(!std::is_same_v<T, bool>, "elements of std::vector<bool> have no address: use std::vector<int>");
    using List = std::vector<T>;

    static constexpr FieldType Make() {
        return {.kind = FieldType::List,
                .name = NameOfType<T>(),
                .copy =
                    [](void* to, const void* from, const Copies& copies) {
                        const List& source = *static_cast<const List*>(from);
                        List copied(source.size());
                        for (std::size_t i = 0; i < source.size(); ++i)
                            fieldType<T>.copy(&copied[i], &source[i], copies);
                        *static_cast<List*>(to) = std::move(copied);
                    },
                .element = &fieldType<T>,
                .append = [](void* list) -> void* { return &static_cast<List*>(list)->emplace_back(); },
                .count = [](const void* list) { return int(static_cast<const List*>(list)->size()); },
                .at = [](void* list, int index) -> void* { return &static_cast<List*>(list)->at(index); }};
    }
};

template <class S> struct SignalField;
template <class... Args> struct SignalField<Signal<Args...>> {
    static void Connect(void* signal, Component& target, const Operation& operation, std::string text) {
        auto& entries = static_cast<Signal<Args...>*>(signal)->handlers;
        auto handler = std::make_shared<std::function<void(Args...)>>([&target, &operation, text](Args... args) {
            Argument argument{text};
            if constexpr (sizeof...(Args) == 1)
                ((argument.type = &typeid(Args), argument.value = std::addressof(args)), ...);
            operation.call(target, argument);
        });
        entries.push_back({&target, std::move(handler), &operation, std::move(text)});
    }
    static void Copy(void* to, const void* from, const Copies& copies) {
        for (const auto& entry : static_cast<const Signal<Args...>*>(from)->handlers)
            if (auto* target = entry.operation ? static_cast<const Component*>(entry.owner.Get()) : nullptr)
                Connect(to, *copies.Of(const_cast<Component*>(target)), *entry.operation, entry.argument);
    }
};

template <class... Args> struct TypeOfField<Signal<Args...>> {
    using Connections = SignalField<Signal<Args...>>;
    static constexpr FieldType Make() {
        return {
            .kind = FieldType::Event, .name = "event", .copy = &Connections::Copy, .connect = &Connections::Connect};
    }
};

// --- Members.
template <auto Member> constexpr std::string_view NameOfMember() {
    std::string_view text = __PRETTY_FUNCTION__; // "… [Member = &client::TeaBreakDialog::giftLabel]"
    text.remove_suffix(1);
    return text.substr(text.rfind(':') + 1);
}

template <class M> struct MemberOf;
template <class W, class F> struct MemberOf<F W::*> {
    using Class = W;
    using Type = F;
};

[[noreturn]] void ThrowBadArgument(std::string_view operation, std::string_view text);

template <class F> struct OperationCaller;
template <class R, class... Args> struct OperationCaller<R(Args...)> {
    static_assert(sizeof...(Args) <= 1, "layouts call operations with at most one argument");
    template <auto Member> static void Call(Component& self, const Argument& argument) {
        auto& object = static_cast<typename MemberOf<decltype(Member)>::Class&>(self);
        const auto logErrors = [](auto&& result) {
            if constexpr (requires { WrapErrors(std::move(result)); }) WrapErrors(std::move(result));
        };
        const auto call = [&](auto&... args) {
            if constexpr (std::is_void_v<R>)
                (object.*Member)(args...);
            else
                logErrors((object.*Member)(args...));
        };
        if constexpr (sizeof...(Args) == 0) {
            call();
        } else {
            using T = std::remove_cvref_t<std::tuple_element_t<0, std::tuple<Args...>>>;
            if (argument.type && *argument.type == typeid(T) && argument.text.empty())
                return call(*static_cast<T*>(const_cast<void*>(argument.value)));
            if constexpr (requires(T& value) { ReadValue(std::string_view(), value); }) {
                T value{};
                if (ReadValue(argument.text, value)) return call(value);
            }
            ThrowBadArgument(NameOfMember<Member>(), argument.text);
        }
    }
};
template <class R, class... Args> struct OperationCaller<R(Args...) const> : OperationCaller<R(Args...)> {};

template <auto Member> void Description::Add(bool required, std::string_view name) {
    using Class = typename MemberOf<decltype(Member)>::Class;
    using Type = typename MemberOf<decltype(Member)>::Type;
    if (name.empty()) name = NameOfMember<Member>();
    if constexpr (std::is_function_v<Type>) {
        Add(Operation{name, &OperationCaller<Type>::template Call<Member>, required});
    } else {
        Add(Field{name, required, &fieldType<Type>, [](void* object) -> void* {
                      if constexpr (std::derived_from<Class, Component>)
                          return &(static_cast<Class*>(static_cast<Component*>(object))->*Member);
                      else
                          return &(static_cast<Class*>(object)->*Member);
                  }});
    }
}

} // namespace platform
