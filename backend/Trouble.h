#pragma once

#include "backend/Api.h"

#include <deque>
#include <random>

namespace backend {

/// A bad network for trials, the same for the same seed: requests and answers get lost, arrive twice, or so late that
/// nobody waits for them any more.
class Trouble {
public:
    Trouble() = default;
    Trouble(std::uint32_t seed, unsigned percent) : dice(seed), percent(percent) {}

    bool IsThere() const { return percent > 0; }
    /// Does the work as often as the request arrives; false when its answer does not.
    bool Carry(std::function<void()> work) {
        while (!late.empty() && late.front().after-- <= 0) {
            const auto request = std::move(late.front().work);
            late.pop_front();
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
        default: late.push_back({int(dice() % 12), std::move(work)}); return false;
        }
    }

private:
    struct Late {
        int after; // so many others
        std::function<void()> work;
    };

    std::mt19937 dice;
    unsigned percent = 0;
    std::deque<Late> late;
};

} // namespace backend
