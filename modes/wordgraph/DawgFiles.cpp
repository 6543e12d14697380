#include "modes/wordgraph/DawgFiles.h"

namespace client::dawg_files {

std::u16string ReadLetters(ByteReader& reader) {
    std::u16string letters;
    for (int remaining = reader.ReadCount(); remaining > 0 && !reader.IsBroken(); --remaining)
        letters += reader.ReadLetter();
    return letters;
}

void ReadRows(ByteReader& reader, const std::u16string& letters, Nodes& nodes, std::size_t firstNode,
              std::size_t count) {
    const int size = int(letters.size());
    for (std::size_t node = firstNode; node < firstNode + count && !reader.IsBroken(); ++node) {
        const int children = reader.ReadSmall(size + 1);
        if (node >= nodes.size() || children > size) {
            reader.ReadBytes(reader.BytesLeft() + 1); // reads past the end, which marks the file as broken
            return;
        }
        for (int i = 0; i < children && !reader.IsBroken(); ++i) {
            const int letter = reader.ReadSmall(size);
            const int child = reader.Read<std::int32_t>();
            if (letter < size)
                nodes[node].push_back({letters[letter], child});
            else
                reader.ReadBytes(reader.BytesLeft() + 1);
        }
    }
}

std::expected<YaleGraph, std::string> MakeGraph(const ByteReader& reader, const Nodes& nodes, int root) {
    if (reader.IsBroken()) return std::unexpected("ends too early");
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

void WriteLetters(ByteWriter& writer, const YaleGraph& graph) {
    writer.PutInt(graph.Letters().size());
    for (const char16_t letter : graph.Letters()) writer.PutLetter(letter);
}

std::size_t CountEdges(const YaleGraph& graph, std::span<const int> nodes) {
    std::size_t count = 0;
    for (const int node : nodes) count += graph.Edges(node).size();
    return count;
}

void WriteRows(ByteWriter& writer, const YaleGraph& graph, const Numbering& numbering, std::span<const int> nodes) {
    const auto& letters = graph.Letters();
    for (const int node : nodes) {
        auto edges = graph.Edges(node);
        std::ranges::sort(edges, {}, &YaleGraph::Edge::letter);
        writer.PutSmall(edges.size(), letters.size() + 1);
        for (const auto& edge : edges) {
            writer.PutSmall(std::ranges::lower_bound(letters, edge.letter) - letters.begin(), letters.size());
            writer.PutInt(numbering.numberOf[edge.node]);
        }
    }
}

} // namespace client::dawg_files
