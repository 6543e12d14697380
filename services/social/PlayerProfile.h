#pragma once

#include "app/util/Lists.h"
#include "services/social/LeagueReward.h"
#include "services/social/TeamMemberState.h"

namespace client {

/// A device that gets the player's push notifications.
struct PushNotificationToken {
    std::string IDFA, Token, Platform;
};

/// The player's linked account at the social network.
struct FacebookUser {
    std::int64_t FacebookId = 0;
    std::string FirstName, LastName, Email, Birthday, TokenForBusiness, ProfilePicUrl;

    static FacebookUser Parse(const json::object& members);
};

/// A player's profile from the service. The real name is only sent to friends, and some members, such as
/// FollowingPlayerIds, only to the player.
class PlayerProfile {
public:
    std::int64_t PlayerId = -1, AppId = -1;
    std::string ScreenName; ///< may end in "#" and a number
    std::string AvatarUrl;  ///< "Avatar:Fox", "profile_picture" or a URL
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

    // --- Sent by the player's own client; read with ParseIfNecessary.
    bool HasValidStats = false;
    int ELOScore = -1, PlayerLevel = 1, DailyAchievementCount = 0;
    int CosmeticTileId = 0, CosmeticAvatarId = 0, CosmeticFrameId = 0, CosmeticNameId = 0;
    platform::Time InstallDate;
    std::map<std::string, game::PlayerStatistics> MatchStats; ///< by difficulty
    std::map<std::string, int> AchievementTiers, DuelJourneyBossCounts;

    static PlayerProfile Parse(const json::object& members);
    /// None if a required member is missing; the log says which.
    static std::optional<PlayerProfile> ParseValid(const json::value* members);
    static PlayerProfile CreateOfflinePlayer();
    /// Parses the text from the player's client, unless that was done before. `forcedMeta` replaces the text.
    void ParseIfNecessary(std::string_view forcedMeta = {});

    bool IsValid() const;
    bool IsMe() const;
    /// Whether both look the same to other players: name, picture, flag, league, level and cosmetics.
    bool LooksLike(const PlayerProfile& other) const;
    /// The real name; empty unless the player is a friend.
    std::string PrivateName() const;
    std::string ScreenNameWithoutSuffix() const { return ScreenName.substr(0, ScreenName.rfind('#')); }
    /// Returns "#1234" for "Robin#1234"; the whole name if it has no suffix.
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

/// The name to show: a friend's real name, otherwise the screen name.
std::string GetDisplayName(const PlayerProfile& profile);

} // namespace client
