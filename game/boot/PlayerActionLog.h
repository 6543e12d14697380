#pragma once

namespace client {

/// Used by tests to find lost progress. Records the player's actions on all devices, and which of them were discarded
/// because the player has chosen another save.
class PlayerActionLog {
public:
    /// Returns the name of a new flag. The test sets this flag in a save to represent an action of the player.
    std::string Next() { return fmt::format("deed {:04}", ++flagCount); }

    /// Records the actions in this save. FindLostActions later checks that none of them is lost.
    void RecordActions(const game::Player& player) { recorded.merge(GetActions(player)); }
    /// Records which actions are discarded because the player has chosen another save. Returns whether each of the two
    /// saves contains an action that the other one lacks.
    bool Choose(const game::Player& chosen, const game::Player& rejected) {
        const auto rejectedActions = GetActions(rejected), chosenActions = GetActions(chosen);
        std::ranges::set_difference(rejectedActions, chosenActions, std::inserter(discarded, discarded.end()));
        return !std::ranges::includes(chosenActions, rejectedActions) &&
               !std::ranges::includes(rejectedActions, chosenActions);
    }
    int Count() const { return int(recorded.size()); }
    int CountDiscarded() const { return int(discarded.size()); }
    /// Returns lost actions: those that are in none of the saves, and those that are missing in the current save
    /// although the player has not discarded them.
    std::vector<std::string> FindLostActions(const game::Player& player,
                                             const std::vector<game::Player>& others) const {
        const auto present = GetActions(player);
        auto existing = present;
        for (const game::Player& other : others) existing.merge(GetActions(other));
        std::vector<std::string> faults;
        for (const std::string& action : recorded)
            if (!existing.contains(action))
                faults.push_back(action + " is missing in all saves");
            else if (!present.contains(action) && !discarded.contains(action))
                faults.push_back(action + " is missing, though the player has not discarded it");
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
