#pragma once

#include "modes/wordgraph/Bytes.h"

#include <expected>
#include <optional>
#include <span>

namespace client {

/// A directed acyclic word graph (DAWG): each edge has a letter, and each word is a path from the root.
class YaleGraph {
public:
    static constexpr int none = -1;

    struct Edge {
        char16_t letter;
        int node;
    };
    /// Creates a graph from a list of edges for each node. Returns an error if the graph is invalid.
    static std::expected<YaleGraph, std::string> Make(std::span<const std::vector<Edge>> edgesByNode, int root);

    int Root() const { return root; }
    int NodeCount() const { return int(firstEdge.size()) - 1; }
    /// Returns the node to which the edge with this letter leads; `none` if there is no such edge.
    int GetChild(int node, char16_t letter) const;
    /// Returns the node at the end of the word's path; `none` if the graph does not contain this path.
    int Find(std::string_view word) const;
    std::vector<Edge> Edges(int node) const;
    /// Returns all letters that occur in the graph, sorted.
    const std::u16string& Letters() const { return letters; }

private:
    int IndexOf(char16_t letter) const {
        return letters.empty() || letter < letters.front() || letter > letters.back()
                   ? none
                   : letterIndex[letter - letters.front()];
    }

    int root = none;
    std::u16string letters;
    /// The index in `letters` of each character, beginning with the character `letters.front()`. It is `none` for
    /// characters that `letters` does not contain.
    std::vector<std::int16_t> letterIndex;
    std::vector<int> firstEdge, targets;
    /// For each node, a bitmask of the letters on its edges: bit i stands for `letters[i]`. The edges of a node are
    /// stored in the same order, so the number of lower bits that are set is the position of an edge. If there are more
    /// than 32 letters, or if edges are not sorted by letter, `masks` is empty. Then `edgeLetters` contains the index
    /// of each edge's letter.
    std::vector<std::uint32_t> masks;
    std::vector<std::uint16_t> edgeLetters;
};

/// Visits all paths that begin at a node, in depth-first order.
class GraphWalk {
public:
    GraphWalk(const YaleGraph& graph, int node, std::string prefix);
    /// Moves to the next node. The first call moves to the node at which the walk begins. Returns false at the end.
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
