#pragma once

#include "modes/leagues/LeagueBonus.h"
#include "services/social/LeagueReward.h"
#include "services/social/leagues/LeagueManager.h"
#include "ui/ShownRun.h"

namespace client {

/// How often screens draw anew what counts down.
constexpr std::chrono::milliseconds leagueTickRate(500);

/// What the player does for his league, and what screens ask of it.
class GameLeagueManager : public platform::Object {
public:
    void Init();
    /// Now and then: joins as soon as he may, and keeps the standings fresh.
    void Update();

    /// Whether leagues are played and open for him.
    static bool IsOpen();
    /// Whether leagues have a place of their own: also while nobody knows how his stands.
    static bool IsUnlocked();
    /// Whether his points count: also while the service is away, and there is no league to look at.
    static bool CanEarn();
    /// The season, while there is a league to look at.
    static Run CurrentRun();
    /// The service's side. Without rules where no leagues are played.
    static LeagueManager& Service();
    /// His place in the group, from 1 on; -1 for none.
    int Position() const;
    /// How the last season ended whose end he has not seen.
    std::optional<LeagueReward> GetFirstUnclaimedReward() const;
    /// The league that a computer player seems to be in.
    std::string GetBotLeague(std::int64_t playerId) const;

    LeagueBonusNow BonusFor(std::string_view action) const { return FindLeagueBonus(bonuses, action); }
    /// What doing that so many times brings; 0 for nothing.
    int GetLeaguePointsForAction(const std::string& action, int count, bool withBooster) const;
    /// He has done it. Whether it counts.
    bool LogLeagueAction(const std::string& action, int count);
    /// A gift, whatever the actions bring. The source goes to analytics.
    void GivePoints(int points, const std::string& source);
    /// Points as they are, for what was boosted already.
    void AddPoints(int points);

private:
    void OnAnswered();

    std::vector<LeagueBonus> bonuses;
    platform::Seconds nextLook{};
    int announcedSeason = 0;  // whose end he was told of
    std::string scoredLeague; // that goals have heard of
};

} // namespace client
