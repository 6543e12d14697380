#include "services/social/PlayerProfile.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/util/Culture.h"
#include "app/util/TimeFormat.h"
#include "content/KnownETs.h"
#include "platform/core/Log.h"
#include "services/social/SocialManager.h"
#include "state/BoardSizes.h"
#include "state/Feature.h"
#include "state/LivePlayer.h"
#include "ui/Loc.h"
#include "ui/UntrustedText.h"

namespace client {

namespace {

std::vector<std::int64_t> DistinctIds(const json::object& members, std::string_view key) {
    std::vector<std::int64_t> ids;
    for (const std::int64_t id : SafeGetPidList(members, key))
        if (!Contains(ids, id)) ids.push_back(id);
    return ids;
}

/// Reads a JSON object with numbers. Skips values that are not numbers.
std::map<std::string, int> ReadCounts(const json::object& members, std::string_view key) {
    std::map<std::string, int> counts;
    const json::object* found = SafeGetDict(members, key);
    for (const auto& [name, value] : found ? *found : json::object())
        if (value.is_int64() && std::in_range<int>(value.get_int64()))
            counts[name] = int(value.get_int64());
        else
            logger.Error("Error parsing {}: key \"{}\" is not an int", key, std::string_view(name));
    return counts;
}

struct Statistic {
    const char* key;
    void (game::PlayerStatistics::*set)(std::int32_t);
    const char* missing; // error to log if the member is missing; null if the member is optional
};
using Statistics = game::PlayerStatistics;
constexpr Statistic statistics[] = {
    {"TurnsSubmitted", &Statistics::set_turns_submitted, "Missing turns submitted"},
    {"PerfectTurnsSubmitted", &Statistics::set_perfect_turns_submitted, "Missing perfect turns submitted"},
    {"GamesPlayed", &Statistics::set_games_played, "Missing games played"},
    {"GamesLost", &Statistics::set_games_lost, "Missing games lost"},
    {"GamesWon", &Statistics::set_games_won, "Missing games won"},
    {"GamesTied", &Statistics::set_games_tied, "Missing games tied"},
    {"TotalPointsWon", &Statistics::set_total_points_won, "Missing total points won"},
    {"TotalLettersPlayed", &Statistics::set_total_letters_played, "Missing total letters played"},
    {"TotalLettersCompleted", &Statistics::set_total_letters_completed, "Missing total letters completed"},
    {"TotalBonusSquares", &Statistics::set_total_bonus_squares, "Missing total bonus squares"},
    {"BestTurnToDate", &Statistics::set_best_turn_to_date, "Missing best turn to date"},
    {"BestGameToDate", &Statistics::set_best_game_to_date, "Missing best game to date"},
    {"TotalWordsCompleted", &Statistics::set_total_words_completed, "Missing total words completed"},
    {"CurWinStreak", &Statistics::set_cur_win_streak, nullptr},
    {"MaxWinStreak", &Statistics::set_max_win_streak, nullptr}};

constexpr int maxCount = 100'000'000; // higher than any real value; sums of larger numbers would overflow

std::optional<Statistics> ParseStatistics(const json::object& members) {
    Statistics parsed;
    for (const auto& [key, set, missing] : statistics) {
        const int value = std::min(SafeGetInt(members, key, missing ? -1 : 0), maxCount);
        if (missing && value < 0) {
            logger.Error("{}", missing);
            return {};
        }
        (parsed.*set)(value);
    }
    return parsed;
}

} // namespace

FacebookUser FacebookUser::Parse(const json::object& members) {
    const auto text = [&](const char* key) { return SafeGetString(members, key); };
    return {.FacebookId = SafeGetLong(members, "FacebookId"),
            .FirstName = text("FirstName"),
            .LastName = text("LastName"),
            .Email = text("Email"),
            .Birthday = text("Birthday"),
            .TokenForBusiness = text("TokenForBusiness"),
            .ProfilePicUrl = text("ProfilePicUrl")};
}

PlayerProfile PlayerProfile::Parse(const json::object& members) {
    PlayerProfile profile;
    const auto text = [&](const char* key) { return SafeGetString(members, key); };
    profile.PlayerId = SafeGetLong(members, "PlayerId", -1);
    profile.AppId = SafeGetLong(members, "AppId", -1);
    profile.ScreenName = text("ScreenName");
    profile.AvatarUrl = text("AvatarUrl");
    profile.ClientTrustedRawMeta = text("ClientTrustedMeta");
    profile.Level = SafeGetInt(members, "Level", -1);
    profile.Country = text("Country");
    profile.IsBot = profile.Country == "BOT";
    profile.Relevancy = double(SafeGetFloat(members, "Relevancy"));
    profile.Platform = text("Platform");
    profile.Language = text("Language");
    profile.AppVersion = text("AppVersion");
    profile.HasCustomScreenName = SafeGetBool(members, "HasCustomScreenName");
    profile.LastSeenTime = SafeGetLong(members, "LastSeenTimestamp", -1);
    profile.privateName = text("PrivateName");
    profile.CustomAvatarUrl = text("CustomAvatarUrl");
    profile.GuildId = SafeGetLong(members, "GuildId");
    profile.GuildEmblem = text("GuildEmblem");
    profile.IsDeleted = SafeGetBool(members, "IsDeleted");
    profile.ProgressionScore = SafeGetInt(members, "ProgressionScore");
    profile.CurrentLeague = text("CurrentLeague");
    profile.LeaguePoints = SafeGetInt(members, "LeaguePoints");
    profile.LeagueSeason = SafeGetInt(members, "LeagueSeason");
    profile.ProfilePictureTimestamp = SafeGetLong(members, "ProfilePictureTimestamp");
    profile.ProfilePictureReports = SafeGetInt(members, "ProfilePictureReports");
    profile.HasAttributedInstall = SafeGetBool(members, "HasAttributedInstall");
    if (const json::object* networks = SafeGetDict(members, "SocialNetworkSettings"))
        if (const json::object* user = SafeGetDict(*networks, "FacebookSettings"))
            profile.FacebookUser = client::FacebookUser::Parse(*user);
    profile.ClaimableInstallAttributions = DistinctIds(members, "InstallAttributions");
    profile.FollowerPlayerIds = DistinctIds(members, "FollowerPlayerIds");
    profile.FollowingPlayerIds = DistinctIds(members, "FollowingPlayerIds");
    if (const json::array* tokens = SafeGetList(members, "DeviceTokens"))
        for (const json::value& entry : *tokens) {
            if (!entry.is_object()) continue;
            const auto& token = entry.get_object();
            PushNotificationToken parsedToken{SafeGetString(token, "IDFA"), SafeGetString(token, "Token"),
                                              SafeGetString(token, "Platform")};
            if (!parsedToken.IDFA.empty() && !parsedToken.Token.empty() && !parsedToken.Platform.empty())
                profile.PushNotificationTokens.push_back(std::move(parsedToken));
        }
    if (const json::array* rewards = SafeGetList(members, "LeagueRewards"))
        for (const json::value& entry : *rewards) {
            auto reward = entry.is_object() ? LeagueReward::Parse(profile.PlayerId, entry.get_object()) : std::nullopt;
            if (reward)
                profile.LeagueRewards.push_back(std::move(*reward));
            else
                logger.Error("Failed to parse a league reward");
        }
    if (const json::object* state = SafeGetDict(members, "TeamMemberState"))
        profile.TeamState = TeamMemberState::Parse(*state);
    if (profile.IsDeleted) profile.ScreenName = profile.privateName = Loc::alize(game::System, "deleted_user");
    return profile;
}

std::optional<PlayerProfile> PlayerProfile::ParseValid(const json::value* members) {
    if (!members || !members->is_object()) return {};
    PlayerProfile profile = Parse(members->get_object());
    return profile.IsValid() ? std::optional(std::move(profile)) : std::nullopt;
}

PlayerProfile PlayerProfile::CreateOfflinePlayer() {
    PlayerProfile profile;
    profile.ScreenName = Loc::alize("offline_player");
    profile.AvatarUrl = "Avatar:Anon";
    return profile;
}

void PlayerProfile::ParseIfNecessary(std::string_view forcedMeta) {
    if (parsedMeta && forcedMeta.empty()) return;
    if (IsBot) {
        if (!parsedMeta) parsedMeta.emplace();
        return;
    }
    const std::string_view text = forcedMeta.empty() ? std::string_view(ClientTrustedRawMeta) : forcedMeta;
    parsedMeta = text.empty() ? json::object() : ParseJsonObject(text).value_or(json::object());
    ParsePlayerStats();
}

void PlayerProfile::ParsePlayerStats() {
    const json::object& meta = *parsedMeta;
    MatchStats.clear();
    HasValidStats = false;
    ELOScore = SafeGetInt(meta, "ELO", -1);
    if (ELOScore < 0) return;
    CosmeticTileId = SafeGetInt(meta, "CosmeticTileId");
    CosmeticAvatarId = SafeGetInt(meta, "CosmeticAvatarId");
    CosmeticFrameId = SafeGetInt(meta, "CosmeticFrameId");
    CosmeticNameId = SafeGetInt(meta, "CosmeticNameId");
    if (SafeGetLong(meta, "InstallDate", -1) < 0) return logger.Error("Player was missing install date");
    InstallDate = SafeGetDateTime(meta, "InstallDate");
    PlayerLevel = std::clamp(SafeGetInt(meta, "PlayerLevel", 1), 1, 99'999); // limited to what fits into the badge
    const json::object* stats = SafeGetDict(meta, "MatchStats");
    if (!stats) return logger.Error("Player was missing match stats");
    for (const char* difficulty : game::BoardSizes) {
        const json::value* entry = stats->if_contains(difficulty);
        if (!entry) continue;
        if (!entry->is_object()) return logger.Error("Failed to parse match stats for difficulty - not a dictionary");
        if (entry->get_object().empty()) continue;
        auto parsedStatistics = ParseStatistics(entry->get_object());
        if (!parsedStatistics) return logger.Error("Failed to parse difficulty stats {}", difficulty);
        MatchStats[difficulty] = std::move(*parsedStatistics);
    }
    DuelJourneyBossCounts = ReadCounts(meta, "DuelJourneyBossCounts");
    DailyAchievementCount = SafeGetInt(meta, "DailyAchievementCount");
    AchievementTiers = ReadCounts(meta, "AchievementTiers");
    HasValidStats = true;
}

bool PlayerProfile::IsValid() const {
    const char* fault = PlayerId < 0         ? "Player id was wrong"
                        : AppId < 0          ? "App id was wrong"
                        : ScreenName.empty() ? "Screen name was empty"
                        : AvatarUrl.empty()  ? "Avatar url was empty"
                                             : nullptr;
    if (fault) logger.Error("{}", fault);
    return !fault;
}

bool PlayerProfile::IsMe() const { return GameState::Player && GameState::Player->record.id() == PlayerId; }

bool PlayerProfile::LooksLike(const PlayerProfile& other) const {
    const auto visibleMembers = [](const PlayerProfile& profile) {
        const std::string flag = profile.parsedMeta ? SafeGetString(*profile.parsedMeta, "CustomCountry") : "";
        return std::tuple(flag, profile.Country, profile.HideCountry(), profile.IsDeleted, profile.ScreenName,
                          profile.PrivateName(), profile.AvatarUrl, profile.ProfilePictureTimestamp,
                          profile.CanUseUploadedProfilePicture(), profile.GuildEmblem, profile.CurrentLeague,
                          profile.PlayerLevel, profile.CosmeticAvatarId, profile.CosmeticFrameId,
                          profile.CosmeticNameId);
    };
    return visibleMembers(*this) == visibleMembers(other);
}

std::string PlayerProfile::PrivateName() const {
    return ServiceLocator::Social && ServiceLocator::Social->IsFriend(PlayerId) ? privateName : "";
}

std::string PlayerProfile::CustomCountry() {
    ParseIfNecessary();
    const std::string chosen = SafeGetString(*parsedMeta, "CustomCountry");
    return chosen.empty() ? Country : chosen;
}

std::string PlayerProfile::ScreenNameSuffix() const {
    const std::size_t hashPosition = ScreenName.rfind('#');
    return ScreenName.substr(hashPosition == ScreenName.npos ? 0 : hashPosition);
}

std::string PlayerProfile::LevelLocalized() const {
    return Loc::alize(game::General, "level_label", {{"levelNum", FormatNumber(Level)}});
}

std::string PlayerProfile::LastSeenLocalized() const {
    return Loc::alize(game::General, "player_profile_last_seen", {{"lastSeenAgo", FormatAgo(LastSeenTime)}});
}

std::string PlayerProfile::WordsPlayedLocalized() {
    ParseIfNecessary();
    const int words = SafeGetInt(*parsedMeta, "WordsSubmitted", 10);
    return Loc::alize(game::General, "player_profile_words_played", {{"num", std::to_string(words)}});
}

bool PlayerProfile::HideCountry() const { return parsedMeta && SafeGetBool(*parsedMeta, "HideCountry"); }

int PlayerProfile::Smarts() {
    if (ProgressionScore > 0) return ProgressionScore;
    ParseIfNecessary();
    return SafeGetInt(*parsedMeta, "ProgressionScore", 1);
}

bool PlayerProfile::CanUseUploadedProfilePicture() const {
    if (ProfilePictureTimestamp < 1 || !Feature::IsUnlocked(KnownETs::FeatureCustomProfilePic)) return false;
    if (IsMe()) return true;
    const bool wasReported =
        GameState::Player && Contains(GameState::Player->record.profile_pictures_reported(), PlayerId);
    return ProfilePictureReports <= 1 && !wasReported;
}

std::string GetDisplayName(const PlayerProfile& profile) {
    const std::string privateName = profile.PrivateName();
    return EscapeUntrustedText(privateName.empty() ? profile.ScreenNameWithoutSuffix() : privateName, 40);
}

} // namespace client
