#pragma once

#include "modes/wordgraph/Dawg.h"

namespace client {

namespace dawg_files {

/// The numbers that identify the file formats. `multiSignature` is the text "MDWG".
constexpr std::int32_t matrixVersion = 1, yaleVersion = 2, multiSignature = 0x4757444D;

using Nodes = std::vector<std::vector<YaleGraph::Edge>>;

std::u16string ReadLetters(ByteReader& reader);
/// Reads the edges of `count` nodes into `nodes`, starting at the index `firstNode`. Stops if the file is damaged.
void ReadRows(ByteReader& reader, const std::u16string& letters, Nodes& nodes, std::size_t firstNode,
              std::size_t count);
std::expected<YaleGraph, std::string> MakeGraph(const ByteReader& reader, const Nodes& nodes, int root);

/// Returns the reachable nodes in depth-first order.
std::vector<int> ReachableNodes(const YaleGraph& graph);
/// Maps nodes to their numbers in a file (`numberOf`) and back (`order`).
struct Numbering {
    Numbering(const YaleGraph& graph, std::vector<int> order);
    std::vector<int> order, numberOf;
};
void WriteLetters(ByteWriter& writer, const YaleGraph& graph);
void WriteRows(ByteWriter& writer, const YaleGraph& graph, const Numbering& numbering, std::span<const int> nodes);
std::size_t CountEdges(const YaleGraph& graph, std::span<const int> nodes);

template <class Payload> std::vector<Payload> ReadPayloads(ByteReader& reader) {
    std::vector<Payload> payloads(reader.ReadCount());
    for (std::size_t i = 0; i < payloads.size(); ++i) {
        Payload payload{};
        ReadPayload(reader, payload);
        payloads[i] = std::move(payload);
    }
    return payloads;
}

template <class Payload> std::expected<Dawg<Payload>, std::string> ReadMatrixOrYale(ByteReader reader, bool isYale) {
    const int count = reader.ReadCount(), root = reader.Read<std::int32_t>();
    auto payloads = ReadPayloads<Payload>(reader);
    const auto letters = ReadLetters(reader);
    Nodes nodes(count);
    if (isYale) {
        reader.Read<std::int32_t>(); // skips the number of edges, which is not needed
        ReadRows(reader, letters, nodes, 0, nodes.size());
    } else {
        for (const std::size_t first : {std::size_t(0), payloads.size()})
            ReadRows(reader, letters, nodes, first, std::size_t(reader.ReadCount()));
    }
    auto graph = MakeGraph(reader, nodes, root);
    if (!graph) return std::unexpected(graph.error());
    if (payloads.size() > nodes.size()) return std::unexpected("has more payloads than nodes");
    return Dawg<Payload>(std::move(*graph), std::move(payloads));
}

/// Reads the oldest format, in which each node contains the letter of the edge that leads to it.
template <class Payload> std::expected<Dawg<Payload>, std::string> ReadOld(ByteReader reader, std::int32_t count) {
    const int root = reader.Read<std::int32_t>();
    // Minimum size of a node: one byte for its letter, and two for its number of children.
    constexpr std::size_t minBytes = 3;
    if (count < 0 || std::size_t(count) > reader.BytesLeft() / minBytes) return std::unexpected("ends too early");
    std::u16string letters;
    for (int i = 0; i < count; ++i) letters += reader.ReadLetter();
    Nodes nodes(count);
    std::vector<Payload> payloads(count);
    for (int i = 0; i < count; ++i) {
        for (int remaining = reader.Read<std::int16_t>(); remaining > 0 && !reader.IsBroken(); --remaining) {
            const int child = reader.Read<std::int32_t>();
            if (child < 0 || child >= i) return std::unexpected("a node precedes its children");
            nodes[i].push_back({letters[child], child});
        }
        Payload payload{};
        ReadPayload(reader, payload);
        payloads[i] = std::move(payload);
    }
    auto graph = MakeGraph(reader, nodes, root);
    if (!graph) return std::unexpected(graph.error());
    return Dawg<Payload>(std::move(*graph), std::move(payloads));
}

} // namespace dawg_files

template <class Payload> std::expected<Dawg<Payload>, std::string> Dawg<Payload>::Load(std::string_view file) {
    ByteReader reader(file);
    const auto count = reader.Read<std::int32_t>();
    if (reader.IsBroken()) return std::unexpected("ends too early");
    if (count != 0) return dawg_files::ReadOld<Payload>(reader, count);
    const auto version = reader.Read<std::int32_t>();
    if (reader.IsBroken()) return std::unexpected("ends too early");
    if (version != dawg_files::matrixVersion && version != dawg_files::yaleVersion)
        return std::unexpected("This file was produced by a more recent version of Nodalith.");
    return dawg_files::ReadMatrixOrYale<Payload>(reader, version == dawg_files::yaleVersion);
}

template <class Payload> std::expected<MultiDawg<Payload>, std::string> LoadMultiDawg(std::string_view file) {
    using namespace dawg_files;
    ByteReader reader(file);
    if (reader.Read<std::int32_t>() != multiSignature) return std::unexpected("Invalid signature.");
    if (reader.Read<std::int32_t>() != 0 || reader.IsBroken()) return std::unexpected("Invalid version.");
    Nodes nodes(reader.ReadCount());
    const int root = reader.Read<std::int32_t>();
    std::vector<std::vector<Payload>> payloads;
    for (int payloadIndex = 0, maxPayloadsPerWord = reader.ReadCount(4);
         payloadIndex < maxPayloadsPerWord && !reader.IsBroken(); ++payloadIndex) {
        const auto column = ReadPayloads<Payload>(reader);
        if (column.size() > (payloadIndex == 0 ? nodes.size() : payloads.size()))
            return std::unexpected("has more payloads than nodes");
        if (payloadIndex == 0) payloads.resize(column.size());
        for (std::size_t node = 0; node < column.size(); ++node) payloads[node].push_back(column[node]);
    }
    const auto letters = ReadLetters(reader);
    reader.Read<std::int32_t>();
    ReadRows(reader, letters, nodes, 0, nodes.size());
    auto graph = MakeGraph(reader, nodes, root);
    if (!graph) return std::unexpected(graph.error());
    return MultiDawg<Payload>(std::move(*graph), std::move(payloads));
}

/// Serializes the graph in the Yale format, which is the default, since it is small and fast to load.
template <class Payload> std::string SaveAsYaleDawg(const Dawg<Payload>& dawg) {
    using namespace dawg_files;
    const YaleGraph& graph = dawg.Graph();
    auto order = ReachableNodes(graph);
    const auto hasPayload = [&](int node) { return !(dawg.GetPayload(node) == Payload()); };
    const auto payloadCount = std::ranges::stable_partition(order, hasPayload).begin() - order.begin();
    const Numbering numbering(graph, std::move(order));
    ByteWriter writer;
    writer.PutInt(0);
    writer.PutInt(yaleVersion);
    writer.PutInt(numbering.order.size());
    writer.PutInt(numbering.numberOf[graph.Root()]);
    writer.PutInt(payloadCount);
    for (const int node : std::span(numbering.order).first(payloadCount)) WritePayload(writer, dawg.GetPayload(node));
    WriteLetters(writer, graph);
    writer.PutInt(CountEdges(graph, numbering.order));
    WriteRows(writer, graph, numbering, numbering.order);
    return writer.bytes;
}

/// Serializes the graph in the matrix format. Nodes with a payload are stored first, and nodes without children have no
/// row of edges.
template <class Payload> std::string SaveAsMatrixDawg(const Dawg<Payload>& dawg) {
    using namespace dawg_files;
    const YaleGraph& graph = dawg.Graph();
    // The nodes in four groups: with payload and children, with payload only, with children only, with neither.
    std::array<std::vector<int>, 4> groups;
    for (const int node : ReachableNodes(graph))
        groups[(dawg.GetPayload(node) == Payload() ? 2 : 0) + (graph.Edges(node).empty() ? 1 : 0)].push_back(node);
    std::vector<int> order;
    for (const auto& group : groups) order.insert(order.end(), group.begin(), group.end());
    const Numbering numbering(graph, std::move(order));
    const std::size_t payloadCount = groups[0].size() + groups[1].size();
    ByteWriter writer;
    writer.PutInt(0);
    writer.PutInt(matrixVersion);
    writer.PutInt(numbering.order.size());
    writer.PutInt(numbering.numberOf[graph.Root()]);
    writer.PutInt(payloadCount);
    for (const int node : std::span(numbering.order).first(payloadCount)) WritePayload(writer, dawg.GetPayload(node));
    WriteLetters(writer, graph);
    for (const auto* group : {&groups[0], &groups[2]}) {
        writer.PutInt(group->size());
        WriteRows(writer, graph, numbering, *group);
    }
    return writer.bytes;
}

template <class Payload> std::string SaveMultiDawg(const MultiDawg<Payload>& dawg) {
    using namespace dawg_files;
    const YaleGraph& graph = dawg.Graph();
    auto order = ReachableNodes(graph);
    const auto payloadCountOf = [&](int node) { return dawg.GetPayload(node).size(); };
    std::ranges::stable_sort(order, std::greater(), payloadCountOf);
    const Numbering numbering(graph, std::move(order));
    ByteWriter writer;
    writer.PutInt(multiSignature);
    writer.PutInt(0);
    writer.PutInt(numbering.order.size());
    writer.PutInt(numbering.numberOf[graph.Root()]);
    const std::size_t maxPayloadsPerWord = payloadCountOf(numbering.order.front());
    writer.PutInt(maxPayloadsPerWord);
    for (std::size_t payloadIndex = 0; payloadIndex < maxPayloadsPerWord; ++payloadIndex) {
        const auto payloadCount =
            std::ranges::count_if(numbering.order, [&](int node) { return payloadCountOf(node) > payloadIndex; });
        writer.PutInt(payloadCount);
        for (const int node : std::span(numbering.order).first(payloadCount))
            WritePayload(writer, Payload(dawg.GetPayload(node)[payloadIndex]));
    }
    WriteLetters(writer, graph);
    writer.PutInt(CountEdges(graph, numbering.order));
    WriteRows(writer, graph, numbering, numbering.order);
    return writer.bytes;
}

} // namespace client
