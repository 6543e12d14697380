#pragma once

#include "services/social/teams/TeamManager.h"

namespace client {

/// Connects the player's team with the game: registers the player, gives the rewards for help once, and posts the
/// player's successes to the team's chat. Adds the player's level and score to requests for teams.
class GameTeamManager : public platform::Object {
public:
    void Init();
    void Update();
    platform::Task<void> OnSessionStart(bool isNewDay);

    /// Whether the game shows teams.
    static bool IsAvailable();
    /// Returns null if the player has no team.
    const Team* MyTeam() const { return service->MyTeam(); }
    TeamManager& Service() const { return *service; }
    TeamRole MyRole() const;
    bool CurrentPlayerIsAtLeastOfficer() const { return MyRole() >= TeamRole::Officer; }
    bool CanJoinTeam(const TeamSummary& team) const;

    // --- Each returns 0 or an error code, which DescribeTeamError explains.
    platform::Task<int> CreateTeam(TeamForm form);
    platform::Task<int> EditTeam(TeamForm form);
    platform::Task<int> JoinTeam(TeamSummary team, std::string source);
    platform::Task<int> LeaveTeam();

    platform::Task<TeamManager::Summaries> Search(std::string searchTerm) { return service->DoSearch(searchTerm); }
    platform::Task<TeamManager::Summaries> Recommend();
    platform::Task<std::optional<TeamSummary>> GetTeamSummary(std::int64_t teamId);

    // --- Help
    /// Returns when the player may ask again; a time in the past if that is now.
    std::int64_t NextRequestTime(const std::string& type = TeamMemberRequest::Coins) const;
    platform::Task<int> PostTeamRequest(std::string type = TeamMemberRequest::Coins);
    /// Whether the service would accept the player's help now.
    bool CanClickRequest(const TeamMemberRequest& request) const;
    /// Returns how many more requests the player may help with now.
    int HelpsLeft(const std::string& type) const;
    /// Returns the helper whose reward the player can claim for a full request of their own; 0 if there is none.
    std::int64_t FindClickerToClaim(const TeamMemberRequest& request) const;
    /// Whether the request is being answered or claimed at the moment.
    bool IsRequestInProgress(const TeamMemberRequest& request) const {
        return requestsInProgress.contains(request.UniqueId);
    }
    /// The rewards given; none if that failed.
    using Rewards = std::optional<std::vector<game::Grant>>;
    platform::Task<Rewards> ClickRequest(TeamMemberRequest request);
    platform::Task<Rewards> ClaimRequest(TeamMemberRequest request);

    /// Returns how many requests wait for the player: to join the team, for help, or to be claimed.
    int CountPendingActions() const;

private:
    /// Tells the player when others have accepted them into a team or removed them from it.
    void DetectTeamChange();
    platform::Task<void> ShowAfterMatch(std::string text);
    platform::Task<void> ChargeForTeam();
    platform::Task<void> ClaimFormerRequests();
    void PostToChat(const char* key, std::initializer_list<std::pair<const char*, std::string>> substitutionValues,
                    ChatMessageSubType subType, const std::optional<game::LocalizationKey>& difficulty = {}) const;
    void OnLevelUp(const game::LevelUpModelEvent& event);
    void PostLevelUp();
    void OnWinStreakIncreased(const game::IncreasedWinStreakModelEvent& event);
    void OnDuelJourneyBossDefeated(const game::DuelJourneyBossDefeatedModelEvent& event);
    platform::Task<Rewards> RequestHelpRewards(TeamMemberRequest request, std::int64_t otherPlayer);

    std::shared_ptr<TeamManager> service;
    std::set<std::string> requestsInProgress,
        claimedFormerRequests; // ids of requests; claimedFormerRequests: of former teams, claimed once
    bool isCreatingTeam = false, isJoining = false, isPaying = false;
    std::optional<std::pair<std::int64_t, std::string>> knownTeam; // id (0: no team) and name
    bool hasUnpostedLevelUp = false;                               // a level-up that was not posted yet
    int postedLevel = 0;
    std::optional<platform::Seconds> lastRefresh;
};

} // namespace client
