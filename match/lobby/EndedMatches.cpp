#include "match/lobby/EndedMatches.h"

#include "state/BoardSizes.h"

namespace client {

const EndedMatches::DifficultyResults* EndedMatches::Find(const std::string& difficulty) const {
    const auto found = std::ranges::find(difficulties, difficulty, &DifficultyResults::Difficulty);
    return found == difficulties.end() ? nullptr : &*found;
}

int EndedMatches::TotalCost() const {
    int cost = 0;
    for (const DifficultyResults& results : difficulties) cost += results.KeepStreakCost;
    return cost;
}

std::map<std::string, int> EndedMatches::NewStreaks(bool keepsLostStreaks) const {
    std::map<std::string, int> streaks;
    for (const DifficultyResults& results : difficulties)
        streaks[results.Difficulty] = keepsLostStreaks || results.Lost.empty() ? results.Streak : 0;
    return streaks;
}

std::vector<std::string> EndedMatches::MatchIds() const {
    std::vector<std::string> ids;
    for (const DifficultyResults& results : difficulties)
        for (const auto* matches : {&results.Won, &results.Lost})
            for (const Match& match : *matches) ids.push_back(match.UniqueId);
    return ids;
}

std::vector<Match> FindUnseenMatches(const std::map<std::string, Match>& matches,
                                     const std::set<std::string>& seenMatchIds, std::int64_t now) {
    constexpr std::int64_t firstReportedTime = 1'658'448'000; // 22 July 2022: earlier matches are not reported
    constexpr std::int64_t minSecondsSinceMove = 172'800;
    std::vector<Match> unseen;
    for (const auto& [id, match] : matches)
        if (std::ranges::count(game::BoardSizes, match.Difficulty) && match.HasEnded() && !match.WasCancelled() &&
            !match.IsPractice && match.TurnCount >= 2 && match.Players.size() >= 2 && !seenMatchIds.contains(id) &&
            match.LastMoveOn >= firstReportedTime && match.LastMoveOn <= now - minSecondsSinceMove)
            unseen.push_back(match);
    return unseen;
}

EndedMatches SummarizeEndedMatches(std::vector<Match> matches,
                                   const std::function<int(const std::string&)>& currentStreak,
                                   const std::function<int(int)>& costToKeep) {
    EndedMatches ended;
    for (const char* difficulty : game::BoardSizes) {
        EndedMatches::DifficultyResults entry{.Difficulty = difficulty};
        for (const Match& match : matches)
            if (match.Difficulty == difficulty) (match.HasWon() ? entry.Won : entry.Lost).push_back(match);
        if (entry.Won.empty() && entry.Lost.empty()) continue;
        entry.Streak = currentStreak(entry.Difficulty) + int(entry.Won.size());
        if (!entry.Lost.empty() && entry.Streak > 0) entry.KeepStreakCost = costToKeep(entry.Streak);
        ended.difficulties.push_back(std::move(entry));
    }
    return ended;
}

} // namespace client
