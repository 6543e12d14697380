#pragma once

#include "backend/Api.h"

#include <deque>
#include <random>

namespace backend {

/// Simulates a bad network in trials: requests and answers get lost, arrive twice or too late. The same seed causes the
/// same failures.
class BadNetwork {
public:
    BadNetwork() = default;
    BadNetwork(std::uint32_t seed, unsigned percent) : random(seed), percent(percent) {}

    bool IsActive() const { return percent > 0; }
    /// Simulates the transmission of a request: calls `handleRequest` once, twice, later or never. Returns whether the
    /// client receives the answer.
    bool Transmit(std::function<void()> handleRequest) {
        while (!delayed.empty() && delayed.front().remainingRequests-- <= 0) {
            const auto request = std::move(delayed.front().handleRequest);
            delayed.pop_front();
            request();
        }
        if (random() % 100 >= percent) {
            handleRequest();
            return true;
        }
        switch (random() % 4) {
        case 0: return false;
        case 1: handleRequest(); return false;
        case 2:
            handleRequest();
            handleRequest();
            return true;
        default: delayed.push_back({int(random() % 12), std::move(handleRequest)}); return false;
        }
    }

private:
    struct Delayed {
        int remainingRequests; // number of requests to let pass; counts down only while first in `delayed`
        std::function<void()> handleRequest;
    };

    std::mt19937 random;
    unsigned percent = 0;
    std::deque<Delayed> delayed;
};

} // namespace backend
