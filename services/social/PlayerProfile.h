#pragma once

#include "app/util/Lists.h"
#include "services/social/LeagueReward.h"
#include "services/social/TeamMemberState.h"

namespace client {

/// A device that the service can reach its player on.
struct PushNotificationToken {
    std::string IDFA, Token, Platform;
};

/// Who a player is at the social network that he has linked.
struct FacebookUser {
    std::int64_t FacebookId = 0;
    std::string FirstName, LastName, Email, Birthday, TokenForBusiness, ProfilePicUrl;

    static FacebookUser Parse(const json::object& members);
};

/// A player as the service tells of him: public, except for what only his friends learn.
class PlayerProfile {
public:
    std::int64_t PlayerId = -1, AppId = -1;
    std::string ScreenName; ///< may end in "#" and a number
    std::string AvatarUrl;  ///< "Avatar:Fox", "profile_picture" or an address
    std::string ClientTrustedRawMeta, Country, Language, Platform, AppVersion, CustomAvatarUrl, GuildEmblem;
    int Level = -1, ProgressionScore = 0, ProfilePictureReports = 0;
    std::int64_t GuildId = 0, LastSeenTime = -1, ProfilePictureTimestamp = 0;
    std::string CurrentLeague;
    int LeaguePoints = 0, LeagueSeason = 0;
    bool IsBot = false, IsDeleted = false, HasCustomScreenName = false, HasAttributedInstall = false;
    double Relevancy = 0;
    std::vector<std::int64_t> ClaimableInstallAttributions, FollowingPlayerIds, FollowerPlayerIds;
    std::vector<PushNotificationToken> PushNotificationTokens;
    std::optional<client::FacebookUser> FacebookUser; ///< none for a player who is not linked
    std::vector<LeagueReward> LeagueRewards;          ///< of past seasons
    std::optional<TeamMemberState> TeamState;

    // --- What his game tells of him; read with ParseIfNecessary.
    bool HasValidStats = false;
    int ELOScore = -1, PlayerLevel = 1, DailyAchievementCount = 0;
    int CosmeticTileId = 0, CosmeticAvatarId = 0, CosmeticFrameId = 0, CosmeticNameId = 0;
    platform::Time InstallDate;
    std::map<std::string, game::PlayerStatistics> MatchStats; ///< by difficulty
    std::map<std::string, int> AchievementTiers, DuelJourneyBossCounts;

    static PlayerProfile Parse(const json::object& members);
    /// None for one that lacks what every profile has; the log says what.
    static std::optional<PlayerProfile> ParseValid(const json::value* members);
    static PlayerProfile CreateOfflinePlayer();
    /// A text given goes before what the service sent.
    void ParseIfNecessary(std::string_view forcedMeta = {});

    bool IsValid() const;
    bool IsMe() const;
    /// Whether one sees no difference: name, picture and what he wears.
    bool LooksLike(const PlayerProfile& other) const;
    /// His real name, for friends only.
    std::string PrivateName() const;
    std::string ScreenNameWithoutSuffix() const { return ScreenName.substr(0, ScreenName.rfind('#')); }
    /// "#1234"; the whole name where it has none.
    std::string ScreenNameSuffix() const;
    std::string LevelLocalized() const;
    std::string LastSeenLocalized() const;
    std::string WordsPlayedLocalized();
    std::string CustomCountry();
    bool HideCountry() const;
    int Smarts();
    bool CanUseUploadedProfilePicture() const;

private:
    void ParsePlayerStats();

    std::string privateName;
    std::optional<json::object> parsedMeta;
};

/// As it goes to a label: what he is called among friends, or his screen name.
std::string GetDisplayName(const PlayerProfile& profile);

} // namespace client
