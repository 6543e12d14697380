#include "match/lobby/OpponentChoices.h"

#include "app/util/Lists.h"

namespace client {

namespace {

constexpr size_t maxFriends = 5;
constexpr std::int64_t maxAbsenceSeconds = 604'800;

using TextKeys = std::span<const char* const>;
constexpr const char* friendSubtitles[] = {"player_row_friend", "player_row_friend_waits"};
constexpr const char* recentSubtitles[] = {"player_row_recently-played", "player_row_recent_again"};
constexpr const char* matchOfTheDaySubtitles[] = {"player_row_match_of_the_day"};
constexpr const char* botSubtitles[] = {"player_row_bot", "player_row_bot_ready", "player_row_bot_new"};

std::string PickSubtitle(TextKeys textKeys, Random& random) {
    return textKeys[size_t(random.Next(int(textKeys.size())))];
}

/// Chooses the opponents for a list. No player appears in it twice.
struct OpponentPicker {
    const KnownOpponents& known;
    const std::function<bool(std::int64_t)>& isBlocked;
    Random& random;
    std::vector<OpponentChoice> chosen = {};
    std::set<std::int64_t> listedPlayers = {};

    bool Add(std::int64_t player, TextKeys subtitles) {
        if (known.CurrentOpponents.contains(player) || isBlocked(player)) return false;
        chosen.push_back({player, PickSubtitle(subtitles, random)});
        return true;
    }
    /// Moves players from `from` into the list, in order or at random. Returns how many are still missing.
    int Pick(std::vector<std::int64_t>& from, int missingCount, bool isRandom, TextKeys subtitles) {
        while (missingCount > 0 && !from.empty()) {
            const auto next = from.begin() + (isRandom ? random.Next(int(from.size())) : 0);
            const std::int64_t player = *next;
            from.erase(next);
            if (listedPlayers.contains(player) || !Add(player, subtitles)) continue;
            listedPlayers.insert(player);
            --missingCount;
        }
        return missingCount;
    }
};

bool IsIgnored(const Match& match) {
    return match.IsPractice || match.OpponentId() <= 0 || (match.WasSilentInvite && match.TurnCount == 0) ||
           match.Conceded || match.WasCancelled();
}

} // namespace

KnownOpponents FindKnownOpponents(const std::map<std::string, Match>& matches,
                                  const std::set<std::string>& seenMatchIds) {
    KnownOpponents known;
    std::vector<const Match*> ended;
    for (const auto& [id, match] : matches) {
        if (IsIgnored(match)) continue;
        const bool isAwaitingBoard = match.Status == MatchStatus_Init && match.CreatedBy == match.MyPlayerId;
        if (match.IsInProgress() || isAwaitingBoard)
            known.CurrentOpponents.insert(match.OpponentId());
        else if (seenMatchIds.contains(id))
            ended.push_back(&match);
    }
    std::ranges::stable_sort(ended, std::ranges::greater(), &Match::LastMoveOn);
    std::set<std::int64_t> knownPlayers = known.CurrentOpponents;
    for (const Match* match : ended)
        if (knownPlayers.insert(match->OpponentId()).second)
            (match->IsBotMatch ? known.Bots : known.Recent).push_back(match->OpponentId());
    return known;
}

std::vector<OpponentChoice> ChooseFriends(std::vector<PlayerProfile> friends, const KnownOpponents& known,
                                          std::int64_t now, Random& random) {
    std::erase_if(friends, [&](const PlayerProfile& profile) {
        return now - profile.LastSeenTime >= maxAbsenceSeconds || known.CurrentOpponents.contains(profile.PlayerId);
    });
    std::ranges::stable_sort(friends, {}, &PlayerProfile::LastSeenTime);
    std::vector<OpponentChoice> chosen;
    for (const PlayerProfile& profile : friends | std::views::take(maxFriends))
        chosen.push_back({profile.PlayerId, PickSubtitle(friendSubtitles, random)});
    return chosen;
}

std::vector<OpponentChoice> ChooseOpponents(const KnownOpponents& known, std::vector<std::int64_t> bots,
                                            const std::function<bool(std::int64_t)>& isBlocked, Random& random) {
    OpponentPicker picker{known, isBlocked, random};
    auto recent = known.Recent, recentBots = known.Bots;
    const auto addRecent = [&] {
        const int missingCount = picker.Pick(recent, 2, false, recentSubtitles);
        picker.Pick(recentBots, missingCount, false, recentSubtitles);
    };
    const std::int64_t matchOfTheDayBot = bots.empty() ? 0 : PickRandom(bots, random);
    picker.listedPlayers.insert(matchOfTheDayBot);
    addRecent();
    if (matchOfTheDayBot) picker.Add(matchOfTheDayBot, matchOfTheDaySubtitles);
    picker.Pick(bots, 1, true, botSubtitles);
    addRecent();
    picker.Pick(bots, 5, true, botSubtitles);
    return std::move(picker.chosen);
}

} // namespace client
