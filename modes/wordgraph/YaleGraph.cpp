#include "modes/wordgraph/YaleGraph.h"

#include <algorithm>

namespace client {

namespace {

bool HasCycle(std::span<const std::vector<YaleGraph::Edge>> edgesByNode) {
    std::vector<std::vector<int>> parents(edgesByNode.size());
    std::vector<std::size_t> edgesLeft(edgesByNode.size());
    std::vector<int> removed;
    for (std::size_t i = 0; i < edgesByNode.size(); ++i) {
        edgesLeft[i] = edgesByNode[i].size();
        if (edgesLeft[i] == 0) removed.push_back(int(i));
        for (const auto& edge : edgesByNode[i]) parents[edge.node].push_back(int(i));
    }
    for (std::size_t i = 0; i < removed.size(); ++i)
        for (const int parent : parents[removed[i]])
            if (--edgesLeft[parent] == 0) removed.push_back(parent);
    return removed.size() < edgesByNode.size();
}

} // namespace

std::expected<YaleGraph, std::string> YaleGraph::Make(std::span<const std::vector<Edge>> edgesByNode, int root) {
    const int count = int(edgesByNode.size());
    if (root < none || root >= count) return std::unexpected("the index of the root is invalid");
    YaleGraph graph;
    graph.root = root;
    bool isSorted = true;
    for (const auto& edges : edgesByNode)
        for (std::size_t i = 0; i < edges.size(); ++i) {
            if (edges[i].node < 0 || edges[i].node >= count) return std::unexpected("an edge has an invalid target");
            if (i > 0 && edges[i - 1].letter >= edges[i].letter) isSorted = false;
            graph.letters += edges[i].letter;
        }
    std::ranges::sort(graph.letters);
    graph.letters.erase(std::ranges::unique(graph.letters).begin(), graph.letters.end());
    if (!graph.letters.empty())
        graph.letterIndex.resize(graph.letters.back() - graph.letters.front() + 1, std::int16_t(none));
    if (graph.letters.size() > std::size_t(std::numeric_limits<std::int16_t>::max()))
        return std::unexpected("has too many letters");
    for (std::size_t i = 0; i < graph.letters.size(); ++i)
        graph.letterIndex[graph.letters[i] - graph.letters.front()] = std::int16_t(i);

    const bool hasMasks = isSorted && graph.letters.size() <= 32;
    for (const auto& edges : edgesByNode) {
        graph.firstEdge.push_back(int(graph.targets.size()));
        std::uint32_t mask = 0;
        std::vector<int> seenLetters;
        for (const Edge& edge : edges) {
            const int letter = graph.IndexOf(edge.letter);
            graph.targets.push_back(edge.node);
            if (hasMasks)
                mask |= 1u << letter;
            else
                graph.edgeLetters.push_back(std::uint16_t(letter));
            if (!isSorted) seenLetters.push_back(letter);
        }
        std::ranges::sort(seenLetters);
        if (std::ranges::adjacent_find(seenLetters) != seenLetters.end())
            return std::unexpected("two edges have the same letter");
        if (hasMasks) graph.masks.push_back(mask);
    }
    graph.firstEdge.push_back(int(graph.targets.size()));
    if (HasCycle(edgesByNode)) return std::unexpected("the graph has a cycle");
    return graph;
}

int YaleGraph::GetChild(int node, char16_t letter) const {
    const int index = IndexOf(letter);
    if (index == none) return none;
    const int first = firstEdge[node];
    if (!masks.empty()) {
        const std::uint32_t mask = masks[node], bit = 1u << index;
        return mask & bit ? targets[first + std::popcount(mask & (bit - 1))] : none;
    }
    for (int edge = first; edge < firstEdge[node + 1]; ++edge)
        if (edgeLetters[edge] == index) return targets[edge];
    return none;
}

int YaleGraph::Find(std::string_view word) const {
    int node = root;
    while (node != none && !word.empty()) node = GetChild(node, TakeFirstLetter(word));
    return node;
}

std::vector<YaleGraph::Edge> YaleGraph::Edges(int node) const {
    std::vector<Edge> edges;
    std::uint32_t mask = masks.empty() ? 0 : masks[node];
    for (int edge = firstEdge[node]; edge < firstEdge[node + 1]; ++edge, mask &= mask - 1)
        edges.push_back({letters[masks.empty() ? edgeLetters[edge] : std::countr_zero(mask)], targets[edge]});
    return edges;
}

GraphWalk::GraphWalk(const YaleGraph& graph, int node, std::string prefix)
    : graph(&graph), word(std::move(prefix)), node(node) {}

bool GraphWalk::Next() {
    if (node == YaleGraph::none) return false;
    if (!std::exchange(hasBegun, true)) return true;
    path.push_back({graph->Edges(node), 0, word.size()});
    while (!path.empty()) {
        Step& step = path.back();
        word.resize(step.wordLength);
        if (step.next < step.edges.size()) {
            const auto& edge = step.edges[step.next++];
            AppendLetter(word, edge.letter);
            node = edge.node;
            return true;
        }
        path.pop_back();
    }
    node = YaleGraph::none;
    return false;
}

} // namespace client
