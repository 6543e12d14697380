#pragma once

#include "modes/wordgraph/YaleGraph.h"

#include <iterator>

namespace client {

/// A map from words to payloads, stored as a word graph. For a plain set of words, the payload is `true`. A default
/// payload, such as `false` or an empty list, means that the map does not contain the word.
///
///     const auto words = Dawg<bool>::Load(file);
///     if ((*words)["tea"]) …
///     for (const auto& [word, payload] : words->MatchPrefix("te")) …
template <class Payload> class Dawg {
public:
    using Entry = std::pair<std::string, Payload>;

    /// `payloads[i]` belongs to node `i`. If there are fewer payloads than nodes, no word ends at the remaining nodes.
    Dawg(YaleGraph graph, std::vector<Payload> payloads) : graph(std::move(graph)), payloads(std::move(payloads)) {}

    /// Loads a file in any format except the one with several payloads per word, which LoadMultiDawg() reads.
    static std::expected<Dawg, std::string> Load(std::string_view file);

    Payload operator[](std::string_view word) const { return GetPayload(graph.Find(word)); }
    Payload GetPayload(int node) const {
        return node >= 0 && std::size_t(node) < payloads.size() ? Payload(payloads[node]) : Payload();
    }
    /// Returns the length of the longest prefix of `word` that is also a prefix of a word in the graph; -1 if the graph
    /// has no root.
    int GetLongestCommonPrefixLength(std::string_view word) const;
    /// Returns the words in the graph that are prefixes of `word`, the shortest first.
    std::vector<Entry> GetPrefixes(std::string_view word) const;
    /// Returns all sequences in the graph that take their first letter from the first set, their second letter from the
    /// second set, and so on. A sequence that is only the beginning of a word has the default payload.
    std::vector<Entry> MatchTree(std::span<const std::u16string> letterSets) const;

    class Words;
    /// Returns a range of all words that begin with `prefix`. The words are generated during iteration.
    Words MatchPrefix(std::string_view prefix) const { return Words(*this, graph.Find(prefix), std::string(prefix)); }

    int GetNodeCount() const { return graph.NodeCount(); }
    const YaleGraph& Graph() const { return graph; }

private:
    YaleGraph graph;
    std::vector<Payload> payloads;
};

template <class Payload> class Dawg<Payload>::Words {
public:
    Words(const Dawg& dawg, int node, std::string prefix) : dawg(&dawg), walk(dawg.graph, node, std::move(prefix)) {}

    class Iterator {
    public:
        using difference_type = std::ptrdiff_t;
        using value_type = Entry;
        explicit Iterator(const Words& words) : dawg(words.dawg), walk(words.walk) { ++*this; }
        const Entry& operator*() const { return entry; }
        const Entry* operator->() const { return &entry; }
        Iterator& operator++() {
            while ((isAtEnd = !walk.Next()) == false) {
                entry.second = dawg->GetPayload(walk.Node());
                if (entry.second == Payload()) continue;
                entry.first = walk.Word();
                break;
            }
            return *this;
        }
        void operator++(int) { ++*this; }
        bool operator==(std::default_sentinel_t) const { return isAtEnd; }

    private:
        const Dawg* dawg;
        GraphWalk walk;
        Entry entry;
        bool isAtEnd = false;
    };
    Iterator begin() const { return Iterator(*this); }
    std::default_sentinel_t end() const { return {}; }

private:
    const Dawg* dawg;
    GraphWalk walk;
};

template <class Payload> int Dawg<Payload>::GetLongestCommonPrefixLength(std::string_view word) const {
    int length = graph.Root() == YaleGraph::none ? -1 : 0;
    for (int node = graph.Root(); node != YaleGraph::none && !word.empty(); ++length)
        if ((node = graph.GetChild(node, TakeFirstLetter(word))) == YaleGraph::none) break;
    return length;
}

template <class Payload> auto Dawg<Payload>::GetPrefixes(std::string_view word) const -> std::vector<Entry> {
    std::vector<Entry> prefixes;
    std::string_view remaining = word;
    for (int node = graph.Root(); node != YaleGraph::none; node = graph.GetChild(node, TakeFirstLetter(remaining))) {
        if (Payload payload = GetPayload(node); !(payload == Payload()))
            prefixes.emplace_back(word.substr(0, word.size() - remaining.size()), std::move(payload));
        if (remaining.empty()) break;
    }
    return prefixes;
}

template <class Payload> auto Dawg<Payload>::MatchTree(std::span<const std::u16string> letterSets) const
    -> std::vector<Entry> {
    std::vector<std::pair<std::string, int>> prefixes;
    if (graph.Root() != YaleGraph::none) prefixes.emplace_back("", graph.Root());
    for (const auto& set : letterSets) {
        std::vector<std::pair<std::string, int>> longerPrefixes;
        for (const auto& [word, node] : prefixes)
            for (const char16_t letter : set)
                if (const int child = graph.GetChild(node, letter); child != YaleGraph::none) {
                    longerPrefixes.emplace_back(word, child);
                    AppendLetter(longerPrefixes.back().first, letter);
                }
        prefixes = std::move(longerPrefixes);
    }
    std::vector<Entry> words;
    for (auto& [word, node] : prefixes) words.emplace_back(std::move(word), GetPayload(node));
    return words;
}

/// A word graph with several payloads for each word, in the order in which they were inserted.
template <class Payload> using MultiDawg = Dawg<std::vector<Payload>>;

} // namespace client
