#pragma once

namespace client {

/// What a player has done himself, whichever device he did it on, and what he has given up by choosing between two
/// games.
class Games {
public:
    /// He does something that shows in no figure.
    std::string Next() { return fmt::format("deed {:04}", ++named); }

    /// What a game has of it: from now on it must not be missing.
    void Look(const game::Player& player) { done.merge(DeedsIn(player)); }
    /// Whether he had done something in each that was not in the other.
    bool Choose(const game::Player& chosen, const game::Player& left) {
        const auto his = DeedsIn(left), others = DeedsIn(chosen);
        std::ranges::set_difference(his, others, std::inserter(givenUp, givenUp.end()));
        return !std::ranges::includes(others, his) && !std::ranges::includes(his, others);
    }
    int Count() const { return int(done.size()); }
    int CountGivenUp() const { return int(givenUp.size()); }
    /// What is in no game that he still has on one of his devices is gone for good.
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
