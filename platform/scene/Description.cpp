#include "platform/scene/Description.h"

#include "platform/core/Trim.h"

namespace platform {

void Description::Add(Field field) {
    const auto same = std::ranges::find(fields, field.name, &Field::name);
    if (same == fields.end())
        fields.push_back(field);
    else
        *same = field; // a derived class may define a field of its base again, for example to make it required
}

void Description::Add(Operation operation) {
    const auto same = std::ranges::find(operations, operation.name, &Operation::name);
    if (same == operations.end())
        operations.push_back(operation);
    else
        *same = operation;
}

const Field* Description::FindField(std::string_view name) const {
    const auto found = std::ranges::find(fields, name, &Field::name);
    return found == fields.end() ? nullptr : &*found;
}

const Operation* Description::FindOperation(std::string_view name) const {
    const auto found = std::ranges::find(operations, name, &Operation::name);
    return found == operations.end() ? nullptr : &*found;
}

void Description::CopyFields(void* to, const void* from, const Copies& copies) const {
    for (const Field& field : fields)
        field.type->copy(field.addressIn(to), field.addressIn(const_cast<void*>(from)), copies);
}

// --- Texts to values

namespace {

template <class T> bool ReadNumber(std::string_view text, T& value) {
    text = Trim(text);
    if (text.starts_with('+')) text.remove_prefix(1);
    T read{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), read);
    if (text.empty() || error != std::errc() || end != text.data() + text.size()) return false;
    value = read;
    return true;
}

/// Reads numbers that are separated by commas or, as in the size "40x30", by an x.
bool ReadNumbers(std::string_view text, std::span<float> values) {
    for (std::size_t i = 0; i < values.size(); ++i) {
        const auto end = i + 1 < values.size() ? text.find_first_of(",x") : text.size();
        if (end == text.npos || !ReadNumber(text.substr(0, end), values[i])) return false;
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    return true;
}

bool EqualIgnoringCase(std::string_view a, std::string_view b) {
    return std::ranges::equal(a, b, [](char x, char y) { return std::tolower(x) == std::tolower(y); });
}

} // namespace

bool ReadValue(std::string_view text, bool& value) {
    text = Trim(text);
    if (text.empty() || text == "true" || text == "1" || text == "yes") return value = true;
    if (text != "false" && text != "0" && text != "no") return false;
    value = false;
    return true;
}
bool ReadValue(std::string_view text, int& value) { return ReadNumber(text, value); }
bool ReadValue(std::string_view text, float& value) { return ReadNumber(text, value); }
bool ReadValue(std::string_view text, double& value) { return ReadNumber(text, value); }
bool ReadValue(std::string_view text, std::string& value) {
    value = text;
    return true;
}
bool ReadValue(std::string_view text, Vec2& value) {
    float v[2];
    if (!ReadNumbers(text, v)) return false;
    value = {v[0], v[1]};
    return true;
}

int FindName(std::span<const std::string_view> names, std::string_view name) {
    name = Trim(name);
    for (std::size_t i = 0; i < names.size(); ++i)
        if (!names[i].empty() && EqualIgnoringCase(names[i], name)) return int(i);
    return -1;
}

std::string PrintValue(bool value) { return value ? "true" : "false"; }
std::string PrintValue(std::int64_t value) { return std::to_string(value); }
std::string PrintValue(double value) { return fmt::format("{:g}", value); }
std::string PrintValue(const std::string& value) { return value; }

void ThrowBadArgument(std::string_view operation, std::string_view text) {
    throw std::invalid_argument(fmt::format("{} cannot be called with \"{}\"", operation, text));
}

} // namespace platform
