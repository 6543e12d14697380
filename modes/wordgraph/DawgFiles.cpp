#include "modes/wordgraph/DawgFiles.h"

namespace client::dawg_files {

std::u16string ReadLetters(ByteReader& from) {
    std::u16string letters;
    for (int left = from.ReadCount(); left > 0 && !from.IsBroken(); --left) letters += from.ReadLetter();
    return letters;
}

void ReadRows(ByteReader& from, const std::u16string& letters, Nodes& nodes, std::size_t first, std::size_t count) {
    const int size = int(letters.size());
    for (std::size_t node = first; node < first + count && !from.IsBroken(); ++node) {
        const int children = from.ReadSmall(size + 1);
        if (node >= nodes.size() || children > size) {
            from.ReadBytes(from.Left() + 1); // reads past the end, which marks the file as broken
            return;
        }
        for (int i = 0; i < children && !from.IsBroken(); ++i) {
            const int letter = from.ReadSmall(size);
            const int child = from.Read<std::int32_t>();
            if (letter < size)
                nodes[node].push_back({letters[letter], child});
            else
                from.ReadBytes(from.Left() + 1);
        }
    }
}

std::expected<YaleGraph, std::string> MakeGraph(const ByteReader& from, const Nodes& nodes, int root) {
    if (from.IsBroken()) return std::unexpected("ends too early");
    return YaleGraph::Make(nodes, root);
}

std::vector<int> ReachableNodes(const YaleGraph& graph) {
    std::vector<int> nodes;
    std::vector<bool> isVisited(graph.NodeCount());
    std::vector<int> pending{graph.Root()};
    while (!pending.empty()) {
        const int node = pending.back();
        pending.pop_back();
        if (isVisited[node]) continue;
        isVisited[node] = true;
        nodes.push_back(node);
        const auto edges = graph.Edges(node);
        for (const auto& edge : std::views::reverse(edges)) pending.push_back(edge.node);
    }
    return nodes;
}

Numbering::Numbering(const YaleGraph& graph, std::vector<int> nodes)
    : order(std::move(nodes)), numberOf(graph.NodeCount(), YaleGraph::none) {
    for (std::size_t i = 0; i < order.size(); ++i) numberOf[order[i]] = int(i);
}

void WriteLetters(ByteWriter& to, const YaleGraph& graph) {
    to.PutInt(graph.Letters().size());
    for (const char16_t letter : graph.Letters()) to.PutLetter(letter);
}

std::size_t CountEdges(const YaleGraph& graph, std::span<const int> nodes) {
    std::size_t count = 0;
    for (const int node : nodes) count += graph.Edges(node).size();
    return count;
}

void WriteRows(ByteWriter& to, const YaleGraph& graph, const Numbering& numbering, std::span<const int> nodes) {
    const auto& letters = graph.Letters();
    for (const int node : nodes) {
        auto edges = graph.Edges(node);
        std::ranges::sort(edges, {}, &YaleGraph::Edge::letter);
        to.PutSmall(edges.size(), letters.size() + 1);
        for (const auto& edge : edges) {
            to.PutSmall(std::ranges::lower_bound(letters, edge.letter) - letters.begin(), letters.size());
            to.PutInt(numbering.numberOf[edge.node]);
        }
    }
}

} // namespace client::dawg_files
