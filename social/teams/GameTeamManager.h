#pragma once

#include "services/social/teams/TeamManager.h"

namespace client {

/// The player's team as the game meets it: he takes part as soon as he may, his help and that of others is paid once,
/// and his team hears of his successes. All teams are asked for here, with what the game knows of its player.
class GameTeamManager : public platform::Object {
public:
    void Init();
    void Update();
    platform::Task<void> OnSessionStart(bool isNewDay);

    /// Whether anything of teams is to be seen.
    static bool IsAvailable();
    /// Null without one.
    const Team* MyTeam() const { return service->MyTeam(); }
    TeamManager& Service() const { return *service; }
    TeamRole MyRole() const;
    bool CurrentPlayerIsAtLeastOfficer() const { return MyRole() >= TeamRole::Officer; }
    bool CanJoinTeam(const TeamSummary& team) const;

    // --- Each answers 0, or why the service refuses: TeamError tells it in the player's words.
    platform::Task<int> CreateTeam(TeamForm form);
    platform::Task<int> EditTeam(TeamForm form);
    platform::Task<int> JoinTeam(TeamSummary team, std::string source);
    platform::Task<int> LeaveTeam();

    platform::Task<TeamManager::Summaries> Search(std::string searchTerm) { return service->DoSearch(searchTerm); }
    platform::Task<TeamManager::Summaries> Recommend();
    platform::Task<std::optional<TeamSummary>> GetTeamSummary(std::int64_t teamId);

    // --- Help
    /// When he may ask again; in the past when he may do so now.
    std::int64_t NextRequestTime(const std::string& type = TeamMemberRequest::Coins) const;
    platform::Task<int> PostTeamRequest(std::string type = TeamMemberRequest::Coins);
    /// Whether the service would take his help now.
    bool CanClickRequest(const TeamMemberRequest& request) const;
    /// How often he may still help today.
    int HelpsLeft(const std::string& type) const;
    /// Of a full request of his own: whose help he collects with it; 0 when it brings nothing (any more).
    std::int64_t FindClickerToClaim(const TeamMemberRequest& request) const;
    /// A request that is being helped or collected at the moment.
    bool IsUnderway(const TeamMemberRequest& request) const { return underway.contains(request.UniqueId); }
    /// What he got; none when that failed.
    using Rewards = std::optional<std::vector<game::Grant>>;
    platform::Task<Rewards> ClickRequest(TeamMemberRequest request);
    platform::Task<Rewards> ClaimRequest(TeamMemberRequest request);

    /// What waits for the player: those who would like to join, and those whom he can help.
    int CountWaiting() const;

private:
    /// Others may take him in or remove him while he is somewhere else.
    void FollowTeam();
    platform::Task<void> TellAfterMatch(std::string news);
    platform::Task<void> PayForTeam();
    platform::Task<void> CollectWhatWasLeft();
    void SendNews(const char* key, std::initializer_list<std::pair<const char*, std::string>> words,
                  ChatMessageSubType subType, const std::optional<game::LocalizationKey>& difficulty = {}) const;
    void OnLevelUp(const game::LevelUpModelEvent& event);
    void TellLevel();
    void OnWinStreakIncreased(const game::IncreasedWinStreakModelEvent& event);
    void OnDuelJourneyBossDefeated(const game::DuelJourneyBossDefeatedModelEvent& event);
    platform::Task<Rewards> Collect(TeamMemberRequest request, std::int64_t otherPlayer);

    std::shared_ptr<TeamManager> service;
    std::set<std::string> underway, leftRequests; // by id; those that he has left are asked for once
    bool isFounding = false, isJoining = false, isPaying = false;
    std::optional<std::int64_t> knownTeam; // 0 for none
    std::string knownTeamName;
    bool hasRisen = false; // and his team has not heard of it
    int levelTold = 0;
    std::optional<platform::Seconds> lastRefresh;
};

} // namespace client
