#pragma once

#include "modes/wordgraph/Dawg.h"

#include <map>

namespace client {

/// Gathers words and makes them into a graph. Siblings are listed in the order in which they first came.
template <class Payload> class DawgBuilder {
public:
    /// A word that is there already gets the new payload.
    void Insert(std::string_view word, Payload payload) {
        int node = 0;
        while (!word.empty()) node = GetOrAddEdge(node, NextLetter(word));
        nodes[node].payload = std::move(payload);
    }

    /// Whatever goes on alike from two words to their ends becomes one.
    Dawg<Payload> BuildDawg() const {
        // Nodes stand behind the one that they were reached from, so that all below one is done before it.
        std::map<Node, int> known;
        std::vector<int> merged(nodes.size());
        std::vector<const Node*> kept;
        std::vector<Node> done(nodes);
        for (int i = int(nodes.size()) - 1; i >= 0; --i) {
            for (auto& [letter, child] : done[i].children) child = merged[child];
            Node sorted = done[i];
            std::ranges::sort(sorted.children);
            const auto [same, isNew] = known.emplace(std::move(sorted), int(kept.size()));
            if (isNew || i == 0) { // nobody shares the root
                merged[i] = int(kept.size());
                kept.push_back(&done[i]);
            } else {
                merged[i] = same->second;
            }
        }
        std::vector<std::vector<YaleGraph::Edge>> edges;
        std::vector<Payload> payloads;
        for (const Node* node : kept) {
            auto& row = edges.emplace_back();
            for (const auto& [letter, child] : node->children) row.push_back({letter, child});
            payloads.push_back(node->payload);
        }
        return Dawg<Payload>(YaleGraph::Make(edges, merged[0]).value(), std::move(payloads));
    }

private:
    struct Node {
        std::vector<std::pair<char16_t, int>> children;
        Payload payload{};
        auto operator<=>(const Node&) const = default;
    };
    int GetOrAddEdge(int node, char16_t letter) {
        for (const auto& [known, child] : nodes[node].children)
            if (known == letter) return child;
        nodes[node].children.emplace_back(letter, int(nodes.size()));
        nodes.emplace_back();
        return int(nodes.size()) - 1;
    }

    std::vector<Node> nodes{1};
};

template <class Payload> using MultiDawgBuilder = DawgBuilder<std::vector<Payload>>;

} // namespace client
