#pragma once

#include <algorithm>
#include <cstdint>
#include <random>
#include <string>
#include <utility>

#include <fmt/ranges.h>

namespace client {

/// A random generator that gives the same numbers for the same seed on all platforms.
class Random {
public:
    /// Uses a random seed.
    Random() : generator(std::random_device{}()) {}
    explicit Random(std::int32_t seed) : generator(std::uint32_t(seed)) {}

    /// Uniform in [0, bound); the bound is at least 1.
    int Next(int bound);
    /// Uniform in [from, to).
    int Next(int from, int to) { return int(from + std::int64_t(NextBelow(std::uint32_t(std::int64_t(to) - from)))); }
    /// Uniform in [0, 1).
    double NextDouble() { return generator() / 4294967296.0; }

    /// Global generator, for choices that need not be reproducible.
    static Random& Shared();

private:
    std::uint32_t NextBelow(std::uint32_t bound);

    std::mt19937 generator;
};

template <class List, class Value> bool Contains(const List& list, const Value& value) {
    return std::ranges::find(list, value) != std::ranges::end(list);
}

/// `drawBelow(n)` must return a random number in [0, n).
template <class List, class DrawBelow>
    requires std::invocable<DrawBelow&, int>
void Shuffle(List& list, DrawBelow&& drawBelow) {
    for (int n = int(list.size()); n > 1; --n) {
        const int k = drawBelow(n);
        if (k != n - 1) std::swap(list[k], list[n - 1]);
    }
}
template <class List> void Shuffle(List& list, Random& random = Random::Shared()) {
    Shuffle(list, [&](int n) { return random.Next(n); });
}
template <class List> void ShuffleSeeded(List& list, std::int32_t seed) {
    Random random(seed);
    Shuffle(list, random);
}

/// Returns a random element. The list must not be empty.
template <class List> auto& PickRandom(List& list, Random& random = Random::Shared()) {
    return list[random.Next(int(list.size()))];
}

/// Removes an element and returns it.
template <class List> auto Pop(List& list, int index) {
    auto element = std::move(list[index]);
    list.erase(list.begin() + index);
    return element;
}

/// Formats a list for logs, such as "[1, 2]". Each inner list gets a line of its own.
template <class List> std::string Print(const List& list) {
    std::string text = "[";
    for (bool first = true; const auto& element : list) {
        using Element = std::remove_cvref_t<decltype(element)>;
        if constexpr (std::ranges::range<Element> && !std::convertible_to<Element, std::string_view>)
            text += (first ? "" : "\n") + Print(element);
        else
            text += fmt::format("{}{}", first ? "" : ", ", element);
        first = false;
    }
    return text + ']';
}

} // namespace client
