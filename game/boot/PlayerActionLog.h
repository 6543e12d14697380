#pragma once

namespace client {

/// Keeps track of what the player has done on any device, and of what was given up by a choice between two games. Used
/// by tests.
class PlayerActionLog {
public:
    /// Returns a new flag, which stands for an action of the player.
    std::string Next() { return fmt::format("deed {:04}", ++flagCount); }

    /// Records what the player has done in this game. From now on it must not be lost.
    void RecordActions(const game::Player& player) { recorded.merge(GetActions(player)); }
    /// Records a choice between two games. Returns whether each had something that the other lacked.
    bool Choose(const game::Player& chosen, const game::Player& rejected) {
        const auto rejectedActions = GetActions(rejected), others = GetActions(chosen);
        std::ranges::set_difference(rejectedActions, others, std::inserter(discarded, discarded.end()));
        return !std::ranges::includes(others, rejectedActions) && !std::ranges::includes(rejectedActions, others);
    }
    int Count() const { return int(recorded.size()); }
    int CountGivenUp() const { return int(discarded.size()); }
    /// Returns the actions that no game has any more, and those that this game has lost although the player has not
    /// given them up.
    std::vector<std::string> FindLostActions(const game::Player& player,
                                             const std::vector<game::Player>& others) const {
        const auto present = GetActions(player);
        auto existing = present;
        for (const game::Player& other : others) existing.merge(GetActions(other));
        std::vector<std::string> faults;
        for (const std::string& deed : recorded)
            if (!existing.contains(deed))
                faults.push_back(deed + " is gone for good");
            else if (!present.contains(deed) && !discarded.contains(deed))
                faults.push_back(deed + " is gone unasked");
        return faults;
    }

private:
    static std::set<std::string> GetActions(const game::Player& player) {
        std::set<std::string> found;
        for (const auto& [flag, value] : player.flags())
            if (flag.starts_with("deed ")) found.insert(flag);
        return found;
    }

    std::set<std::string> recorded, discarded;
    int flagCount = 0;
};

} // namespace client
