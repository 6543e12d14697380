#pragma once

#include "services/social/teams/TeamManager.h"

namespace client {

class GameTeamManager : public platform::Object {
public:
    void Init();
    void Update();
    platform::Task<void> OnSessionStart(bool isNewDay);

    /// Whether teams are available to the player.
    static bool IsAvailable();
    /// Returns the player's team; null if the player has none.
    const Team* MyTeam() const { return service->MyTeam(); }
    TeamManager& Service() const { return *service; }
    TeamRole MyRole() const;
    bool CurrentPlayerIsAtLeastOfficer() const { return MyRole() >= TeamRole::Officer; }
    bool CanJoinTeam(const TeamSummary& team) const;

    // --- These functions return 0 or an error code. DescribeTeamError returns its text.
    platform::Task<int> CreateTeam(TeamForm form);
    platform::Task<int> EditTeam(TeamForm form);
    platform::Task<int> JoinTeam(TeamSummary team, std::string source);
    platform::Task<int> LeaveTeam();

    platform::Task<TeamManager::Summaries> Search(std::string searchTerm) { return service->DoSearch(searchTerm); }
    platform::Task<TeamManager::Summaries> Recommend();
    platform::Task<std::optional<TeamSummary>> GetTeamSummary(std::int64_t teamId);

    // --- Requests for help
    /// Returns the Unix time from which the player may ask for help again. That time is in the past if the player may
    /// ask now, and the maximum value if such requests are not available.
    std::int64_t NextRequestTime(const std::string& type = TeamMemberRequest::Coins) const;
    platform::Task<int> PostTeamRequest(std::string type = TeamMemberRequest::Coins);
    /// Whether the player may help with this request now.
    bool CanClickRequest(const TeamMemberRequest& request) const;
    /// Returns how many more requests the player may help with now.
    int CountRemainingHelps(const std::string& type) const;
    /// Returns the id of a member who has helped with this request, for the claim of its reward. Returns 0 if the
    /// player cannot claim the reward now.
    std::int64_t FindClickerToClaim(const TeamMemberRequest& request) const;
    /// Whether the player has just helped with this request, or claimed its reward, and the service has not answered
    /// yet.
    bool IsRequestInProgress(const TeamMemberRequest& request) const {
        return requestsInProgress.contains(request.UniqueId);
    }
    /// The rewards that the player receives for helping or for being helped. None if the service has not confirmed the
    /// request.
    using Rewards = std::optional<std::vector<game::Grant>>;
    platform::Task<Rewards> ClickRequest(TeamMemberRequest request);
    platform::Task<Rewards> ClaimRequest(TeamMemberRequest request);

    /// Returns how many requests need the player's attention: players who want to join, members who need help, and
    /// rewards to claim.
    int CountPendingTeamActions() const;

private:
    /// Shows a message if the player is no longer in the previous team or has a new one. Shows none after the player
    /// has created or joined a team on this device.
    void DetectTeamChange();
    platform::Task<void> ShowTextAfterMatch(std::string text);
    platform::Task<void> ChargeForNewTeam();
    platform::Task<void> ClaimFormerTeamRewards();
    void PostToChat(const char* key, std::initializer_list<std::pair<const char*, std::string>> substitutionValues,
                    ChatMessageSubType subType, const std::optional<game::LocalizationKey>& difficulty = {}) const;
    void OnLevelUp(const game::LevelUpModelEvent& event);
    void PostLevelUp();
    void OnWinStreakIncreased(const game::IncreasedWinStreakModelEvent& event);
    void OnDuelJourneyBossDefeated(const game::DuelJourneyBossDefeatedModelEvent& event);
    platform::Task<Rewards> RequestHelpRewards(TeamMemberRequest request, std::int64_t otherPlayer);

    std::shared_ptr<TeamManager> service;
    /// Ids of help requests: those for which a call to the service is running, and those of former teams whose reward
    /// was already requested.
    std::set<std::string> requestsInProgress, claimedFormerRequests;
    bool isCreatingTeam = false, isJoining = false, isCharging = false;
    /// Id and name of the player's team at the last check; the id is 0 for no team. Used to notice when the player's
    /// team has changed.
    std::optional<std::pair<std::int64_t, std::string>> knownTeam;
    /// Whether a level-up is still to be posted to the chat.
    bool hasUnpostedLevelUp = false;
    int postedLevel = 0;
    std::optional<platform::Seconds> lastRefresh;
};

} // namespace client
