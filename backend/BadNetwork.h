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
    BadNetwork(std::uint32_t seed, unsigned percent) : dice(seed), percent(percent) {}

    bool IsActive() const { return percent > 0; }
    /// Runs `work` as often as the request arrives. Returns false if the answer gets lost.
    bool Transmit(std::function<void()> work) {
        while (!delayed.empty() && delayed.front().after-- <= 0) {
            const auto request = std::move(delayed.front().work);
            delayed.pop_front();
            request();
        }
        if (dice() % 100 >= percent) {
            work();
            return true;
        }
        switch (dice() % 4) {
        case 0: return false;
        case 1: work(); return false;
        case 2:
            work();
            work();
            return true;
        default: delayed.push_back({int(dice() % 12), std::move(work)}); return false;
        }
    }

private:
    struct Delayed {
        int after; // number of other requests that come first
        std::function<void()> work;
    };

    std::mt19937 dice;
    unsigned percent = 0;
    std::deque<Delayed> delayed;
};

} // namespace backend
