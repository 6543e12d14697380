#pragma once

#include "app/util/Lists.h"
#include "services/social/LeagueReward.h"
#include "services/social/TeamMemberState.h"

namespace client {

/// A device that receives push notifications for the player.
struct PushNotificationToken {
    std::string IDFA, Token, Platform;
};

/// The player's linked account at the social network.
struct FacebookUser {
    std::int64_t FacebookId = 0;
    std::string FirstName, LastName, Email, Birthday, TokenForBusiness, ProfilePicUrl;

    static FacebookUser Parse(const json::object& members);
};

/// A player's profile, as sent by the service. Some members, such as FollowingPlayerIds, are set only in the current
/// player's own profile.
class PlayerProfile {
public:
    std::int64_t PlayerId = -1, AppId = -1;
    std::string ScreenName; ///< the player's name, chosen or generated; may end in "#" and a number
    /// "Avatar:Fox" for one of the game's avatars, "profile_picture" for an uploaded picture, or a URL.
    std::string AvatarUrl;
    std::string ClientTrustedRawMeta, Country, Language, Platform, AppVersion, CustomAvatarUrl, GuildEmblem;
    int Level = -1, ProgressionScore = 0, ProfilePictureReports = 0;
    std::int64_t GuildId = 0, LastSeenTime = -1, ProfilePictureTimestamp = 0;
    std::string CurrentLeague;
    int LeaguePoints = 0, LeagueSeason = 0;
    bool IsBot = false, IsDeleted = false, HasCustomScreenName = false, HasAttributedInstall = false;
    double Relevancy = 0;
    std::vector<std::int64_t> ClaimableInstallAttributions, FollowingPlayerIds, FollowerPlayerIds;
    std::vector<PushNotificationToken> PushNotificationTokens;
    std::optional<client::FacebookUser> FacebookUser; ///< none if the player has not connected a Facebook account
    std::vector<LeagueReward> LeagueRewards;          ///< results of past seasons
    std::optional<TeamMemberState> TeamState;

    // --- Data that the player's own client has uploaded. Call ParseIfNecessary before reading it.
    bool HasValidStats = false;
    int ELOScore = -1, PlayerLevel = 1, DailyAchievementCount = 0;
    int CosmeticTileId = 0, CosmeticAvatarId = 0, CosmeticFrameId = 0, CosmeticNameId = 0;
    platform::Time InstallDate;
    std::map<std::string, game::PlayerStatistics> MatchStats; ///< key: difficulty
    std::map<std::string, int> AchievementTiers, DuelJourneyBossCounts;

    static PlayerProfile Parse(const json::object& members);
    /// Parses a profile. Returns none if the profile is missing or invalid.
    static std::optional<PlayerProfile> ParseValid(const json::value* members);
    static PlayerProfile CreateOfflinePlayer();
    /// Parses the data that the player's client has uploaded, unless that was done before. If `forcedMeta` is passed,
    /// always parses that text instead. Bots have no such data, so nothing is parsed for them.
    void ParseIfNecessary(std::string_view forcedMeta = {});

    bool IsValid() const;
    bool IsMe() const;
    bool LooksLike(const PlayerProfile& other) const;
    /// Returns the player's real name. Empty unless this player and the current player follow each other.
    std::string PrivateName() const;
    std::string ScreenNameWithoutSuffix() const { return ScreenName.substr(0, ScreenName.rfind('#')); }
    /// Returns the number at the end of the name: "#1234" for "Robin#1234". If the name has none, returns the whole
    /// name.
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

/// Returns the name to display: the real name of a friend, otherwise the name that the player has chosen.
std::string GetDisplayName(const PlayerProfile& profile);

} // namespace client
