#pragma once

#include "app/net/ServiceClient.h"
#include "platform/core/Task.h"
#include "platform/scene/Signal.h"
#include "services/social/EventLeaderboard.h"
#include "services/social/leagues/LeagueConfiguration.h"

namespace client {

struct Letter;
struct LeagueReward;
class PlayerProfile;

/// The leagues as the service tells of them: their rules, the player's own place, and when the season ends. What he
/// earns counts here at once, though the service may hear of it later.
class LeagueManager : public platform::Object {
public:
    /// From what the service told when the session began.
    void Init(const json::object& initAnswer);
    /// The service cannot be reached. By the rules that it told last, what he earns counts as soon as it hears of it.
    void InitAway(json::object lastRules);
    /// Whether the service could not be reached, so that nobody knows how his league stands.
    bool IsAway() const { return isAway; }

    /// Null where no leagues are played.
    const LeagueConfiguration* Rules() const { return rules ? &*rules : nullptr; }
    /// Whether he is in a league, or will be as soon as the service has heard of him.
    bool IsRegistered() const;
    /// Counted from 1; -1 where no leagues are played.
    int CurrentSeason() const;
    platform::Time SeasonEnd() const;
    /// Null for a player without one.
    const LeagueTier* CurrentTier() const;
    /// How past seasons ended for him.
    const std::vector<LeagueReward>& Rewards() const;

    /// His group with all that he has earned; none before his first points of a season, or when it was not loaded yet.
    std::optional<EventLeaderboard> Standings() const;
    /// Of this season.
    int Points() const;

    // --- What the service hears of, however long that takes.
    void Register();
    void Earn(int points);

    /// Whether the standings should be asked for: they are old, or a season has begun since.
    bool IsOutdated() const;
    /// Asks for them, with all his points: one request, however many ask.
    platform::Task<bool> Refresh();
    /// For developers.
    platform::Task<bool> AdminAction(std::string type);
    /// The service has told something new.
    platform::Signal<> changed;

private:
    bool IsAsking() const { return refreshing && !refreshing->IsReady(); }
    platform::Task<bool> AskForStandings();
    void OnAnswered(const Letter& letter, const ServiceAnswer& answer);
    void Read(const ServiceAnswer& answer);
    platform::Task<bool> Ask(std::string action, json::object members);

    std::optional<LeagueConfiguration> rules;
    std::optional<EventLeaderboard> board;
    int boardSeason = 0, askedSeason = 0; // in which the standings were told, and asked for
    platform::Seconds nextAsk{}, nextRegistration{};
    int answers = 0; // so many of them tell of the player: of two on the way, the later request wins
    std::optional<platform::Task<bool>> refreshing;
    bool isAway = false;
};

} // namespace client
