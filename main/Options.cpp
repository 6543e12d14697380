#include "main/Options.h"

#include <fmt/format.h>

namespace {

constexpr std::size_t unlimited = 1000;
constexpr struct {
    std::string_view name;
    std::size_t minValues, maxValues; // how many values may follow the option
} knownOptions[] = {{"--backend", 1, 1},  {"--compare", 2, 2}, {"--developer", 0, 0},
                    {"--device", 1, 1},   {"--drive", 1, 1},   {"--gallery", 1, unlimited},
                    {"--headless", 0, 0}, {"--help", 0, 0},    {"--language", 1, 1},
                    {"--link", 1, 1},     {"--open", 0, 1},    {"--profile", 1, 1},
                    {"--screen", 1, 1},   {"--shot", 1, 1},    {"--then", 1, 1}};

} // namespace

std::expected<Options, std::string> Options::Read(std::span<char*> arguments) {
    Options options;
    for (std::size_t i = 1; i < arguments.size();) {
        const std::string name = arguments[i++];
        const auto option = std::ranges::find(knownOptions, name, [](const auto& each) { return each.name; });
        if (option == std::end(knownOptions)) return std::unexpected(fmt::format("unknown option {}", name));
        auto& found = options.values[name];
        while (i < arguments.size() && found.size() < option->maxValues &&
               !std::string_view(arguments[i]).starts_with("--"))
            found.push_back(arguments[i++]);
        if (found.size() < option->minValues) return std::unexpected(fmt::format("{} needs a value", name));
    }
    return options;
}

std::string Options::Value(std::string_view option) const {
    const auto found = Values(option);
    return found.empty() ? "" : found.front();
}

std::span<const std::string> Options::Values(std::string_view option) const {
    const auto found = values.find(option);
    if (found == values.end()) return {};
    return found->second;
}
