#pragma once

namespace client {

/// Keeps track of what the player has done on any device, and of what was given up by a choice between two games. Used
/// by tests.
class Games {
public:
    /// Returns a new flag, which stands for an action of the player.
    std::string Next() { return fmt::format("deed {:04}", ++named); }

    /// Records what the player has done in this game. From now on it must not be lost.
    void Look(const game::Player& player) { done.merge(DeedsIn(player)); }
    /// Records a choice between two games. Returns whether each had something that the other lacked.
    bool Choose(const game::Player& chosen, const game::Player& left) {
        const auto leftDeeds = DeedsIn(left), others = DeedsIn(chosen);
        std::ranges::set_difference(leftDeeds, others, std::inserter(givenUp, givenUp.end()));
        return !std::ranges::includes(others, leftDeeds) && !std::ranges::includes(leftDeeds, others);
    }
    int Count() const { return int(done.size()); }
    int CountGivenUp() const { return int(givenUp.size()); }
    /// Returns the actions that no game has any more, and those that this game has lost although the player has not
    /// given them up.
    std::vector<std::string> CountAgain(const game::Player& player, const std::vector<game::Player>& others) const {
        const auto there = DeedsIn(player);
        auto kept = there;
        for (const game::Player& other : others) kept.merge(DeedsIn(other));
        std::vector<std::string> faults;
        for (const std::string& deed : done)
            if (!kept.contains(deed))
                faults.push_back(deed + " is gone for good");
            else if (!there.contains(deed) && !givenUp.contains(deed))
                faults.push_back(deed + " is gone unasked");
        return faults;
    }

private:
    static std::set<std::string> DeedsIn(const game::Player& player) {
        std::set<std::string> found;
        for (const auto& [flag, value] : player.flags())
            if (flag.starts_with("deed ")) found.insert(flag);
        return found;
    }

    std::set<std::string> done, givenUp;
    int named = 0;
};

} // namespace client
