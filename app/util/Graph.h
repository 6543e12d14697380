#pragma once

#include <map>
#include <vector>

namespace client {

/// An undirected graph.
template <class T> class Graph {
public:
    void Add(const T& data, const std::vector<T>& neighbors) {
        const int node = IndexOf(data);
        for (const T& neighbor : neighbors) {
            const int other = IndexOf(neighbor);
            Link(node, other);
            Link(other, node);
        }
    }

    /// Counts the sets of nodes that form a cycle. Slow for more than a handful of links.
    int CountCycles() const {
        std::set<std::vector<int>> cycles;
        for (int start = 0; start < int(links.size()); ++start) {
            std::vector<int> path{start};
            Search(path, cycles);
        }
        return int(cycles.size());
    }

private:
    int IndexOf(const T& data) {
        const auto [found, isNew] = nodes.try_emplace(data, int(links.size()));
        if (isNew) links.emplace_back();
        return found->second;
    }
    void Link(int from, int to) {
        if (std::ranges::find(links[from], to) == links[from].end()) links[from].push_back(to);
    }
    void Search(std::vector<int>& path, std::set<std::vector<int>>& cycles) const {
        for (const int next : links[path.back()]) {
            if (std::ranges::find(path, next) == path.end()) {
                path.push_back(next);
                Search(path, cycles);
                path.pop_back();
            } else if (next == path.front() && path.size() > 2) {
                std::vector<int> sorted = path;
                std::ranges::sort(sorted);
                cycles.insert(std::move(sorted));
            }
        }
    }

    std::map<T, int> nodes;
    std::vector<std::vector<int>> links;
};

} // namespace client
