#pragma once

#include "modes/wordgraph/Dawg.h"

#include <map>

namespace client {

/// Builds a word graph. The edges of a node keep the order in which they were inserted. If BuildDawg merges several
/// nodes, the order of one of them remains.
template <class Payload> class DawgBuilder {
public:
    /// Adds a word. If it already exists, replaces its payload.
    void Insert(std::string_view word, Payload payload) {
        int node = 0;
        while (!word.empty()) node = GetOrAddEdge(node, TakeFirstLetter(word));
        nodes[node].payload = std::move(payload);
    }

    /// Returns the graph. Words with the same payload share the nodes of a common suffix.
    Dawg<Payload> BuildDawg() const {
        // Children have higher indices than their parents. Iterating backwards therefore processes children first.
        std::map<Node, int> indexByNode;
        std::vector<int> newIndices(nodes.size());
        std::vector<const Node*> uniqueNodes;
        std::vector<Node> updatedNodes(nodes);
        for (int i = int(nodes.size()) - 1; i >= 0; --i) {
            for (auto& [letter, child] : updatedNodes[i].children) child = newIndices[child];
            Node sorted = updatedNodes[i];
            std::ranges::sort(sorted.children);
            const auto [existing, isNew] = indexByNode.emplace(std::move(sorted), int(uniqueNodes.size()));
            if (isNew || i == 0) { // i == 0: the root must keep its own node
                newIndices[i] = int(uniqueNodes.size());
                uniqueNodes.push_back(&updatedNodes[i]);
            } else {
                newIndices[i] = existing->second;
            }
        }
        std::vector<std::vector<YaleGraph::Edge>> edges;
        std::vector<Payload> payloads;
        for (const Node* node : uniqueNodes) {
            auto& row = edges.emplace_back();
            for (const auto& [letter, child] : node->children) row.push_back({letter, child});
            payloads.push_back(node->payload);
        }
        return Dawg<Payload>(YaleGraph::Make(edges, newIndices[0]).value(), std::move(payloads));
    }

private:
    struct Node {
        std::vector<std::pair<char16_t, int>> children;
        Payload payload{};
        auto operator<=>(const Node&) const = default;
    };
    int GetOrAddEdge(int node, char16_t letter) {
        for (const auto& [edgeLetter, child] : nodes[node].children)
            if (edgeLetter == letter) return child;
        nodes[node].children.emplace_back(letter, int(nodes.size()));
        nodes.emplace_back();
        return int(nodes.size()) - 1;
    }

    std::vector<Node> nodes{1};
};

template <class Payload> using MultiDawgBuilder = DawgBuilder<std::vector<Payload>>;

} // namespace client
