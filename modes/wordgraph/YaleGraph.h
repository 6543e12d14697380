#pragma once

#include "modes/wordgraph/Bytes.h"

#include <expected>
#include <optional>
#include <span>

namespace client {

/// Words as ways through a graph: each edge bears a letter, and words with a common beginning or end share their nodes.
/// It knows nothing of what is stored with them.
class YaleGraph {
public:
    static constexpr int none = -1;

    struct Edge {
        char16_t letter;
        int node;
    };
    /// The edges of each node, in the order in which words are listed. Says what is wrong with a graph that is none: an
    /// edge that leads nowhere, two with the same letter, or a circle.
    static std::expected<YaleGraph, std::string> Make(std::span<const std::vector<Edge>> nodes, int root);

    int Root() const { return root; }
    int NodeCount() const { return int(firstEdge.size()) - 1; }
    /// The node behind the edge with that letter; none where there is no such edge.
    int GetChild(int node, char16_t letter) const;
    /// The node in which the word ends.
    int Find(std::string_view word) const;
    std::vector<Edge> Edges(int node) const;
    /// All letters, in their order.
    const std::u16string& Letters() const { return letters; }

private:
    int IndexOf(char16_t letter) const {
        return letters.empty() || letter < letters.front() || letter > letters.back()
                   ? none
                   : letterIndex[letter - letters.front()];
    }

    int root = none;
    std::u16string letters;
    std::vector<std::int16_t> letterIndex; // from the first letter on; none for those that no edge bears
    std::vector<int> firstEdge, targets;
    /// A bit for each letter that leads on: where it stands among them is where its edge stands. Empty for more than 32
    /// letters, and where edges do not stand in their order; then each edge has its letter in `edgeLetters`.
    std::vector<std::uint32_t> masks;
    std::vector<std::uint16_t> edgeLetters;
};

/// Visits the nodes at and below one, a word before those that begin with it.
class GraphWalk {
public:
    GraphWalk(const YaleGraph& graph, int node, std::string prefix);
    /// False at the end.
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
    std::vector<Step> way;
};

} // namespace client
