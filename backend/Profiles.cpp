// Profiles, names, pictures and friends, and what clients load at start.
#include "backend/Profiles.h"

#include "backend/Bots.h"
#include "backend/BotScores.h"
#include "backend/Events.h"
#include "backend/Leagues.h"
#include "backend/Matches.h"
#include "backend/Names.h"
#include "backend/Pairing.h"
#include "backend/Participants.h"
#include "backend/SocialNetwork.h"
#include "backend/Standings.h"
#include "backend/Teams.h"

namespace backend {

namespace {

constexpr std::size_t metaLimit = 8 << 10, maxSearchResults = 100;
/// Maximum number of followers that a profile lists. A player may have hundreds of thousands of followers, and the game
/// loads the list at each start.
constexpr Int maxFollowers = 5000;

json::array ToArray(const std::vector<Id>& ids) { return json::array(ids.begin(), ids.end()); }

Answer OwnProfile(const Call& call, Id) {
    return json::object{
        {"CurrentPlayer", DescribePlayer(call.context, call.caller.player, call.caller.player).value()}};
}

/// Returns the values in `meta` that other players see on many screens. When one of them changes, the clients of other
/// players reload the profile. The rest of `meta` contains values such as coins, which change with each turn.
json::array VisibleMembers(std::string_view meta) {
    const json::value members = ParseUntrustedJson(meta);
    json::array visible;
    for (const char* name : {"PlayerLevel", "CustomCountry", "HideCountry", "CosmeticTileId", "CosmeticAvatarId",
                             "CosmeticFrameId", "CosmeticNameId"}) {
        const json::value* member = members.is_object() ? members.get_object().if_contains(name) : nullptr;
        visible.push_back(member ? *member : json::value());
    }
    return visible;
}

ChangeResult StoreMeta(const Call& call) {
    const std::string meta = call.Text("ClientMeta");
    const auto storedMeta = call.Data().Find<std::string>("SELECT meta FROM player WHERE id = ?", call.caller.player);
    // A text that is too long is ignored, not rejected, because the player must still be able to sign in.
    if (meta.size() <= metaLimit && meta != storedMeta) {
        call.Data().Run("UPDATE player SET meta = ? WHERE id = ?", meta, call.caller.player);
        if (VisibleMembers(meta) != VisibleMembers(storedMeta.value_or(""))) NotifyContacts(call, call.caller.player);
    }
    call.Data().Run("UPDATE player SET level = ?, progression = MAX(progression, ?), app_version = ?, platform = ?, "
                    "seen = ? WHERE id = ?",
                    call.Amount("Level", maxLevel), call.Amount("ProgressionScore", maxLevel),
                    call.Text("AppVersion", 50), call.Text("Platform", 50), call.Now(), call.caller.player);
    return 0;
}

ChangeResult Init(const Call& call) {
    ExpireMatches(call);
    DeclineOldChallenges(call);
    FillWaitingMatches(call);
    DeleteOldEvents(call);
    const std::string country = call.Text("Country", 16);
    call.Data().Run("UPDATE player SET language = ?, country = ? WHERE id = ?", call.Text("Language", 16),
                    country.size() == 2 ? country : "", call.caller.player);
    return StoreMeta(call);
}

Answer AnswerInit(const Call& call, Id) {
    ServiceContext& context = call.context;
    json::array friends;
    for (const Id followed : call.Data().All<Id>("SELECT followed FROM follow WHERE follower = ?", call.caller.player))
        if (auto profile = DescribePlayer(context, followed, call.caller.player))
            friends.push_back(std::move(*profile));
    json::array avatars;
    for (const char* name : {"Bear", "Cat", "Fox", "Frog", "Owl", "Panda", "Rabbit", "Robot"})
        avatars.push_back(json::value(fmt::format("Avatar:{}", name)));
    json::object answer{{"CurrentPlayer", DescribePlayer(context, call.caller.player, call.caller.player).value()},
                        {"Friends", std::move(friends)},
                        {"AvatarOptions", std::move(avatars)},
                        {"Bots", ToArray(CompetingBots())},
                        {"MatchState", DescribeMatches(call)}};
    DescribeLeagues(call, answer);
    DescribeEvents(call, answer);
    DescribeTeams(call, answer);
    if (context.deliverNotification)
        answer["Chat"] = {{"Enabled", true}, {"ChatUrl", context.ServiceUrl("ws") + "/"}, {"Rooms", json::array()}};
    return answer;
}

Answer ResolveProfiles(const Call& call, Id) {
    return json::object{{"Results", DescribePlayers(call.context, call.Numbers("PlayerIds"), call.caller.player)}};
}

Answer SearchPlayers(const Call& call, Id) {
    const std::string term = TextOf(call.Object("QueryArgs"), "SearchTerm", 200);
    if (term.empty()) return json::object{{"SearchResults", json::object()}};
    std::string pattern;
    for (const char letter : term) {
        if (letter == '%' || letter == '_' || letter == '\\') pattern += '\\';
        pattern += letter;
    }
    const Int requestedCount = call.Number("Count"),
              count = requestedCount > 0 ? std::min(requestedCount, Int(maxSearchResults)) : Int(maxSearchResults);
    const auto found =
        call.Data().All<Id>("SELECT p.id FROM player p JOIN account a ON a.id = p.account "
                            "WHERE fold(p.name) LIKE fold(?) ESCAPE '\\' AND a.deleted = 0 AND p.id <> ? "
                            "ORDER BY length(p.name), p.id LIMIT ? OFFSET ?",
                            pattern + "%", call.caller.player, count, std::max(Int(0), call.Number("Offset")));
    return json::object{{"SearchResults", DescribePlayers(call.context, found, call.caller.player)}};
}

ChangeResult UpdateScreenName(const Call& call) {
    const std::string name = CleanName(call.Text("NewScreenName")), avatar = call.Text("AvatarUrl", 300);
    if (Utf16Length(name) < Limits::MinScreenNameLength) return Refuse(Refusal::NameTooShort);
    if (Utf16Length(name) > Limits::MaxScreenNameLength) return Refuse(Refusal::NameTooLong);
    // A name that the player already has is not checked again. The rules may have changed since, and the player
    // must still be able to change the picture.
    const bool isUnchanged =
        call.Data().Find<Id>("SELECT id FROM player WHERE name = ? AND id = ?", name, call.caller.player).has_value();
    if (!isUnchanged && IsRude(name, call.context.settings.community)) return Refuse(Refusal::NameIsRude);
    if (!isUnchanged && name.contains('#')) return Refuse(Refusal::NameHasNumberSign);
    if (call.Data().Find<Id>("SELECT id FROM player WHERE fold(name) = fold(?) AND id <> ?", name, call.caller.player))
        return Refuse(Refusal::NameTaken);
    call.Data().Run("UPDATE player SET name = ?1, has_own_name = 1, avatar = CASE ?2 WHEN '' THEN avatar ELSE ?2 END "
                    "WHERE id = ?3",
                    name, avatar, call.caller.player);
    NotifyContacts(call, call.caller.player);
    return 0;
}

ChangeResult UpdatePrivateProfile(const Call& call) {
    call.Data().Run(
        "UPDATE player SET private_name = ?1, private_avatar = CASE ?2 WHEN '' THEN private_avatar ELSE ?2 END "
        "WHERE id = ?3",
        CleanName(call.Text("PrivateName", 200)), call.Text("PrivateAvatarUrl", 300), call.caller.player);
    NotifyContacts(call, call.caller.player);
    return 0;
}

ChangeResult UpdateProfilePicture(const Call& call) {
    call.Data().Run("UPDATE player SET picture_time = ?, reports = 0 WHERE id = ?",
                    call.Number("ProfilePictureTimestamp"), call.caller.player);
    NotifyContacts(call, call.caller.player);
    return 0;
}

ChangeResult UpdateFollowing(const Call& call) {
    const Id followed = call.Number("FollowingPid"), player = call.caller.player;
    if (followed == player || !call.Data().Find<Id>("SELECT id FROM player WHERE id = ?", followed))
        return Refuse(Refusal::Unknown);
    // Following a player makes the real name of `player` visible to the followed player, and unfollowing hides it. So
    // the followed player's client has to reload profiles.
    const auto notify = [&](const char* subject) {
        call.context.notifications.push_back({followed, {{"Subject", subject}, {"SentBy", player}}});
    };
    if (!call.Flag("IsFollowing")) {
        const bool wasFollowing =
            call.Data().Run("DELETE FROM follow WHERE follower = ? AND followed = ?", player, followed) > 0;
        notify("Player");
        if (wasFollowing) notify("Profile");
        return 0;
    }
    constexpr Int maxFollowed = 1000; // the game loads all of them at each start
    if (call.Data().Find<Int>("SELECT COUNT(*) FROM follow WHERE follower = ?", player) >= maxFollowed)
        return Refuse(Refusal::Unknown);
    const bool isNewFollower = call.Data().Run("INSERT OR IGNORE INTO follow VALUES (?, ?)", player, followed) > 0;
    if (isNewFollower) notify("Player"), notify("Profile"); // the followed player's profile lists its followers
    if (isNewFollower && call.Flag("SendPushNotif") && !HasBlocked(call.Data(), followed, player) &&
        RecordOnce(call, fmt::format("follow {}", followed)))
        call.context.AddToOutbox({{"Kind", "Push"}, {"To", followed}, {"Reason", "Follow"}, {"From", player}});
    return 0;
}

ChangeResult RegisterPushToken(const Call& call) {
    const json::object& registered = call.Object("Register");
    const std::string token = TextOf(registered, "Token", 4096);
    if (!token.empty()) {
        call.Data().Run("DELETE FROM push_token WHERE token = ?", token); // removes the device from its former player
        call.Data().Run("INSERT OR REPLACE INTO push_token (player, device, platform, token) VALUES (?, ?, ?, ?)",
                        call.caller.player, call.Text("DeviceId", 100), call.Text("Platform", 50), token);
        constexpr Int maxDevices = 20; // maximum per player; above it, only the new device is kept
        call.Data().Run("DELETE FROM push_token WHERE player = ?1 AND token <> ?2 AND (SELECT COUNT(*) FROM push_token "
                        "WHERE player = ?1) > ?3",
                        call.caller.player, token, maxDevices);
    }
    if (call.body.contains("TestNotif"))
        call.context.AddToOutbox({{"Kind", "Push"}, {"To", call.caller.player}, {"Reason", "Test"}});
    return 0;
}

ChangeResult ClaimInstalls(const Call& call) {
    const std::string claimed = call.Text("ClaimedPids");
    for (const auto part : std::views::split(claimed, ',') | std::views::take(maxList)) {
        const std::string_view id(part);
        Id player = 0;
        std::from_chars(id.data(), id.data() + id.size(), player);
        call.Data().Run("UPDATE install SET is_claimed = 1 WHERE player = ? AND inviter = ?", player,
                        call.caller.player);
    }
    return 0;
}

/// Reports another player's profile picture. Each player can report a picture only once, since two reports are enough
/// to hide it.
ChangeResult ReportPicture(const Call& call) {
    const Id player = call.Number("PlayerId");
    const Int picture = call.Data().Find<Int>("SELECT picture_time FROM player WHERE id = ?", player).value_or(0);
    if (picture <= 0 || !RecordOnce(call, fmt::format("report {} {}", player, picture))) return 0;
    NotifyContacts(call, player);
    return call.Data().Run("UPDATE player SET reports = reports + 1 WHERE id = ?", player);
}

/// Guesses the player's country from the language: "en-US" gives "US", "ru" gives "RU". Used if the client sends no
/// country.
std::string CountryOf(std::string_view language) {
    std::string country(language.substr(language.rfind('-') + 1));
    std::ranges::transform(country, country.begin(), [](unsigned char c) { return std::toupper(c); });
    return country.size() == 2 ? country : ""; // never "BOT", which marks bots
}

/// Returns a made-up time within the last eight hours, at which the bot seems to have played.
Int SimulatedLastPlayed(const ServiceContext& context, Id bot) {
    const double chance = PseudoRandom(fmt::format("played {} {}", bot, context.Now() / (6 * hour)));
    return context.Now() - Int(chance * 8 * hour);
}

/// Adds what only the player may see, such as friends, rewards and devices.
void AddPrivateMembers(ServiceContext& context, Id player, json::object& profile) {
    if (auto user = DescribeNetworkUser(context, player))
        profile["SocialNetworkSettings"] = {{"FacebookSettings", std::move(*user)}};
    json::array rewards;
    for (const auto& [text, isClaimed] : context.data.All<std::string, bool>(
             "SELECT reward, is_claimed FROM league_reward WHERE player = ? ORDER BY season DESC LIMIT 10", player)) {
        json::value reward = ParseStoredJson(context.data, text);
        reward.as_object()["Claimed"] = isClaimed;
        rewards.push_back(std::move(reward));
    }
    profile["LeagueRewards"] = std::move(rewards);
    profile["FollowingPlayerIds"] =
        ToArray(context.data.All<Id>("SELECT followed FROM follow WHERE follower = ?", player));
    profile["FollowerPlayerIds"] =
        ToArray(context.data.All<Id>("SELECT follower FROM follow WHERE followed = ? LIMIT ?", player, maxFollowers));
    profile["InstallAttributions"] =
        ToArray(context.data.All<Id>("SELECT player FROM install WHERE inviter = ? AND is_claimed = 0", player));
    profile["HasAttributedInstall"] =
        context.data.Find<Int>("SELECT 1 FROM install WHERE player = ? AND inviter <> 0", player).has_value();
    json::array tokens;
    for (const auto& [device, system, token] : context.data.All<std::string, std::string, std::string>(
             "SELECT device, platform, token FROM push_token WHERE player = ?", player))
        tokens.push_back({{"IDFA", device}, {"Platform", system}, {"Token", token}});
    profile["DeviceTokens"] = std::move(tokens);
}

} // namespace

std::optional<json::object> DescribePlayer(ServiceContext& context, Id player, Id reader) {
    const auto found =
        context.data.Find<Id, std::string, std::string, std::string, std::string, std::string, std::string, std::string,
                          std::string, std::string, Int, Int, Int, Int, Int, bool, bool>(
            "SELECT p.app, p.name, p.avatar, p.private_name, p.private_avatar, p.language, p.country, p.platform, "
            "p.app_version, p.meta, p.level, p.progression, p.picture_time, p.reports, p.seen, p.has_own_name, "
            "COALESCE(a.deleted, 0) <> 0 FROM player p LEFT JOIN account a ON a.id = p.account WHERE p.id = ?",
            player);
    if (!found) return {};
    const auto& [app, name, avatar, privateName, privateAvatar, language, country, platform, appVersion, meta, level,
                 progression, pictureTime, reports, seen, hasOwnName, isDeleted] = *found;
    json::object profile{{"PlayerId", player},
                         {"AppId", app},
                         {"ScreenName", name},
                         {"AvatarUrl", avatar},
                         {"ClientTrustedMeta", meta},
                         {"Level", level},
                         {"Country", country.empty() ? CountryOf(language) : country},
                         {"Language", language},
                         {"Platform", platform},
                         {"AppVersion", appVersion},
                         {"HasCustomScreenName", hasOwnName},
                         {"LastSeenTimestamp", country == "BOT" ? SimulatedLastPlayed(context, player) : seen},
                         {"ProgressionScore", progression},
                         {"IsDeleted", isDeleted},
                         {"ProfilePictureTimestamp", pictureTime},
                         {"ProfilePictureReports", reports}};
    if (const auto league = context.data.Find<std::string, Int, Int>(
            "SELECT league, league_season, COALESCE((SELECT s.score FROM league_seat l "
            "JOIN league_group g ON g.id = l.league_group JOIN score s ON s.player = l.player "
            "AND s.board = 'league ' || g.id WHERE l.player = p.id AND g.season = p.league_season), 0) FROM player p "
            "WHERE id = ? AND league <> ''",
            player)) {
        const auto& [tier, season, points] = *league;
        profile.insert(
            {{"CurrentLeague", CurrentLeague(context, tier)}, {"LeagueSeason", season}, {"LeaguePoints", points}});
    }
    if (const auto team = context.data.Find<Id, std::string>(
            "SELECT t.id, t.emblem FROM team_member m JOIN team t ON t.id = m.team WHERE m.player = ?", player))
        profile.insert({{"GuildId", std::get<0>(*team)}, {"GuildEmblem", std::get<1>(*team)}});
    // The real name is visible only to the player and to those whom the player follows.
    const bool isOwn = player == reader;
    if (isOwn || (context.data.Find<Int>("SELECT 1 FROM follow WHERE follower = ? AND followed = ?", player, reader) &&
                  !HasBlocked(context.data, player, reader)))
        profile["PrivateName"] = privateName;
    if (!isOwn) return profile;
    profile["CustomAvatarUrl"] = privateAvatar;
    AddPrivateMembers(context, player, profile);
    return profile;
}

json::object DescribePlayers(ServiceContext& context, const std::vector<Id>& players, Id reader) {
    json::object profiles;
    for (const Id player : players) {
        json::value& described = profiles[std::to_string(player)];
        if (!described.is_null()) continue; // the id is listed twice
        if (auto profile = DescribePlayer(context, player, reader)) described = std::move(*profile);
    }
    return profiles;
}

void NotifyContacts(const Call& call, Id player) {
    for (const Id other :
         call.Data().All<Id>("SELECT * FROM (SELECT follower FROM follow WHERE followed = ?1 LIMIT ?2) "
                             "UNION SELECT o.player FROM seat s JOIN seat o ON o.match = s.match AND o.player <> ?1 "
                             "WHERE s.player = ?1 AND s.hidden = 0 AND o.hidden = 0 "
                             "UNION SELECT o.player FROM team_member m JOIN team_member o ON o.team = m.team "
                             "AND o.player <> ?1 WHERE m.player = ?1",
                             player, maxFollowers))
        if (!IsBot(other)) call.context.notifications.push_back({other, {{"Subject", "Player"}, {"SentBy", player}}});
}

void AddProfileActions(Actions& actions) {
    actions["Social/Init"] = {Needs::Player, Init, AnswerInit};
    actions["Social/UpdateMeta"] = {Needs::Player, StoreMeta, EmptyAnswer};
    actions["Social/ResolveProfiles"] = {Needs::Player, {}, ResolveProfiles};
    actions["Social/Search/FindPlayer"] = {Needs::Player, {}, SearchPlayers};
    actions["Social/UpdateScreenName"] = {Needs::Player, UpdateScreenName, OwnProfile};
    actions["Social/UpdatePrivateProfile"] = {Needs::Player, UpdatePrivateProfile, OwnProfile};
    actions["Social/UpdateProfilePicture"] = {Needs::Player, UpdateProfilePicture, OwnProfile};
    actions["Social/UpdateFollowing"] = {Needs::Player, UpdateFollowing, OwnProfile};
    actions["Social/ClaimInstallAttribution"] = {Needs::Player, ClaimInstalls, OwnProfile};
    actions["Social/Notifications"] = {Needs::Player, RegisterPushToken, EmptyAnswer};
    actions["Social/PlayerReporting/ProfilePicture"] = {Needs::Player, ReportPicture, EmptyAnswer};
}

} // namespace backend
