#pragma once

#include "modes/wordgraph/Bytes.h"

#include <expected>
#include <optional>
#include <span>

namespace client {

/// A DAWG: words as paths through a graph. Each edge has a letter, and words with a common prefix or suffix share
/// nodes. Payloads are stored elsewhere.
class YaleGraph {
public:
    static constexpr int none = -1;

    struct Edge {
        char16_t letter;
        int node;
    };
    /// Makes a graph from the edges of each node, in the order in which words are listed. Returns an error for a
    /// dangling edge, two edges with the same letter, or a cycle.
    static std::expected<YaleGraph, std::string> Make(std::span<const std::vector<Edge>> nodes, int root);

    int Root() const { return root; }
    int NodeCount() const { return int(firstEdge.size()) - 1; }
    /// Returns the node that the letter leads to, or `none`.
    int GetChild(int node, char16_t letter) const;
    /// Returns the node in which the word ends, or `none`.
    int Find(std::string_view word) const;
    std::vector<Edge> Edges(int node) const;
    /// Returns all letters, sorted.
    const std::u16string& Letters() const { return letters; }

private:
    int IndexOf(char16_t letter) const {
        return letters.empty() || letter < letters.front() || letter > letters.back()
                   ? none
                   : letterIndex[letter - letters.front()];
    }

    int root = none;
    std::u16string letters;
    std::vector<std::int16_t> letterIndex; // indexed from the first letter; `none` for unused letters
    std::vector<int> firstEdge, targets;
    /// One bitmask per node, with a bit for each letter that has an edge; the bit's rank is the edge's position. Empty
    /// if there are more than 32 letters or the edges are not sorted; `edgeLetters` then holds the letter of each edge.
    std::vector<std::uint32_t> masks;
    std::vector<std::uint16_t> edgeLetters;
};

/// Visits a node and all nodes below it, in depth-first order.
class GraphWalk {
public:
    GraphWalk(const YaleGraph& graph, int node, std::string prefix);
    /// Returns false at the end.
    bool Next();
    int Node() const { return node; }
    const std::string& Word() const { return word; }

private:
    struct Step {
        std::vector<YaleGraph::Edge> edges;
        std::size_t next = 0, wordLength;
    };
    const YaleGraph* graph;
    std::string word;
    int node;
    bool hasBegun = false;
    std::vector<Step> path;
};

} // namespace client
