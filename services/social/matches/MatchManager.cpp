#include "services/social/matches/MatchManager.h"

#include "app/GameConstants.h"
#include "app/util/Lists.h"
#include "platform/core/Log.h"
#include "platform/core/ReentrancyGuard.h"
#include "services/social/SocialManager.h"

namespace client {

using platform::Task;

namespace {

/// Actions after which OnMatchUpdated is emitted, so that open screens show the change.
constexpr std::string_view updatingActions[] = {"CompleteMatch", "ConcedeMatch", "CreateCustomMatch"};

json::value ToJson(const ExpiryNotifications& messages) {
    json::array jsonMessages;
    for (const ExpiryNotification& message : messages) jsonMessages.push_back(message.ToJSONObject());
    return jsonMessages;
}

std::string SerializedBoardOf(const Match& match) {
    return match.StoreGameStateOnMatch && match.Board ? match.Board->Serialized() : std::string();
}

json::object ToJson(const Match& match, const TurnTexts& texts) {
    return {{"MatchId", match.UniqueId},
            {"TurnMeta", texts.TurnMeta},
            {"TurnDescription", texts.TurnDescription},
            {"PushNotifText", texts.PushNotifText},
            {"PushNotifTitle", texts.PushNotifTitle}};
}

/// Returns a key that changes when a player joins the match, moves or writes a message, and when the match ends. The
/// time alone is not sufficient, since two moves may be made in the same second.
auto GetStateKey(const Match& match) {
    return std::tuple(match.LastMoveOn, match.TurnCount, match.IsComplete(), match.Players.size(),
                      match.ChatMessages.size());
}

json::object ToJson(const MatchRequest& request) {
    return {{"GameMeta", request.GameMeta},      {"Difficulty", request.Difficulty},
            {"IsBotMatch", request.IsBotMatch},  {"Format", request.Format},
            {"Stakes", request.Stakes},          {"ExpiryMessages", ToJson(request.ExpiryMessages)},
            {"TryId", TextOrNull(request.TryId)}};
}

} // namespace

MatchManager::MatchManager(SocialManager& social) : social(social) {}

bool MatchManager::Init(const json::object& initResponse) {
    if (const json::object* state = SafeGetDict(initResponse, "MatchState")) {
        // Formats are read first, since some matches use their rules.
        const json::object* rawFormats = SafeGetDict(*state, "Formats");
        for (const auto& [key, format] : rawFormats ? *rawFormats : json::object())
            if (format.is_object()) {
                auto parsed = FormatConfiguration::Parse(format.get_object());
                formats[parsed.FormatName] = std::move(parsed);
            }
        LoadRawMatchData(initResponse, *state, false, {});
        expirySeconds = SafeGetInt(*state, "ExpirySeconds", -1);
        expiryReminders = SafeGetIntList(*state, "ExpiryReminders");
    }
    enabled = me.has_value();
    logger.Info("Initialized match manager");
    return enabled;
}

const Match* MatchManager::Find(const std::string& matchId) const {
    const auto found = matches.find(matchId);
    return found == matches.end() ? nullptr : &found->second;
}

const FormatConfiguration* MatchManager::FindFormat(const std::string& name) const {
    const auto found = formats.find(name);
    return found == formats.end() ? nullptr : &found->second;
}

void MatchManager::CacheMatch(Match match) {
    const Match* cachedMatch = Find(match.UniqueId);
    if (cachedMatch && !IsAtLeastAsNew(match, *cachedMatch)) return;
    // If the board has not changed, keeps the known one, since it may already be parsed.
    if (cachedMatch && cachedMatch->Board && match.Board &&
        cachedMatch->Board->Serialized() == match.Board->Serialized())
        match.Board = cachedMatch->Board;
    matches[match.UniqueId] = std::move(match);
}

void MatchManager::ShowMatch(Match match) {
    const std::string id = match.UniqueId;
    matches[id] = std::move(match);
    OnMatchUpdated(id);
}

void MatchManager::SetMe(const json::object& response, const json::object& members, std::string_view key) {
    const json::object* raw = SafeGetDict(members, key);
    auto parsed = raw ? MatchParticipant::Parse(*raw) : std::nullopt;
    if (!parsed || !latestStateResponse.AcceptIfLatest(response)) return;
    me = std::move(*parsed);
    OnMyMatchDataUpdated(*me);
}

void MatchManager::LoadRawMatchData(const json::object& response, const json::object& state, bool cleanMissingMatches,
                                    const std::set<std::string>& knownBefore) {
    SetMe(response, state, "MatchParticipant");
    std::set<std::string> receivedIds;
    std::vector<std::string> changedIds;
    missingMatches = 0;
    const json::object* data = SafeGetDict(state, "MatchData");
    for (const auto& [key, entry] : data ? *data : json::object()) {
        auto match =
            entry.is_object() ? Match::Parse(entry.get_object(), social->Me().PlayerId, formats) : std::nullopt;
        if (!match) {
            logger.Error("{} match could not be read", std::string_view(key));
            ++missingMatches;
            continue;
        }
        const std::string id = match->UniqueId;
        const Match* cachedMatch = Find(id);
        const auto previousKey = cachedMatch ? std::optional(GetStateKey(*cachedMatch)) : std::nullopt;
        CacheMatch(std::move(*match));
        if (GetStateKey(matches[id]) != previousKey) changedIds.push_back(id);
        receivedIds.insert(id);
    }
    const json::object* profiles = SafeGetDict(state, "PlayerProfiles");
    for (const auto& [key, profile] : profiles ? *profiles : json::object()) social->CacheProfile(profile);
    // Removes missing matches only if the response contains a list of matches.
    if (cleanMissingMatches && data)
        std::erase_if(matches, [&](const auto& entry) {
            return knownBefore.contains(entry.first) && !receivedIds.contains(entry.first);
        });
    for (const std::string& id : changedIds)
        if (Find(id)) OnMatchUpdated(id);
}

Task<bool> MatchManager::RefreshMatches(bool cleanMissingMatches) {
    std::set<std::string> knownBefore;
    for (const auto& [id, match] : matches) knownBefore.insert(id);
    json::object members;
    if (!GameConstants::IsReleaseBuild) members["AllowMatchPruning"] = true;
    const ServiceResponse response =
        co_await social->PostCommand("Match", std::move(members), "MatchAction", "RefreshMatches");
    const json::object* state = SafeGetDict(response.Members, "MatchState");
    if (response.Successful && state) LoadRawMatchData(response.Members, *state, cleanMissingMatches, knownBefore);
    OnMatchDataRefreshed();
    co_return response.Successful;
}

void MatchManager::ProcessMatchUpdated(const std::string& matchId) {
    changedMatches.insert(matchId);
    WrapErrors(FetchChangedMatches());
}

Task<void> MatchManager::FetchChangedMatches() {
    const ReentrancyGuard guard(isFetching);
    while (guard && !changedMatches.empty()) { // other matches may change during the request
        std::map<std::string, std::int64_t> previousMoveTimes;
        for (const std::string& id : std::exchange(changedMatches, {}))
            previousMoveTimes[id] = Find(id) ? Find(id)->LastMoveOn : 0;
        co_await RefreshMatches(false);
        for (const auto& [id, lastMove] : previousMoveTimes) {
            const Match* match = Find(id);
            if (!match) continue;
            // After a new move, RefreshMatches has already emitted OnMatchUpdated. After other changes, it may not have
            // done so.
            if (lastMove == match->LastMoveOn) OnMatchUpdated(id);
            if (!lastMove) OnMatchCreated(id);
        }
        // Limits the number of requests if another player keeps changing a match.
        co_await platform::Wait(std::chrono::seconds(1));
    }
}

Task<MatchResponse> MatchManager::SendAction(std::string action, json::object members) {
    const ServiceResponse response = co_await social->PostCommand("Match", std::move(members), "MatchAction", action);
    MatchResponse result{response.Successful, response.ErrorCode};
    if (!response.Successful) logger.Error("{} was refused with error {}", action, response.ErrorCode);
    SetMe(response.Members, response.Members, "MyState");
    if (const json::object* opponent = SafeGetDict(response.Members, "Opponent"))
        result.Opponent = MatchParticipant::Parse(*opponent);
    if (action == "SendInvitations") result.SentInvites = ParseSentInvitations(response.Members);
    const json::object* raw = SafeGetDict(response.Members, "NewMatch");
    result.NewMatch = raw ? Match::Parse(*raw, social->Me().PlayerId, formats) : std::nullopt;
    if (!result.NewMatch) co_return result;
    const std::string id = result.NewMatch->UniqueId;
    CacheMatch(*result.NewMatch);
    if (Contains(updatingActions, action)) OnMatchUpdated(id);
    co_return result;
}

Task<MatchResponse> MatchManager::ClearRecentMatches(const std::set<std::string>& keptIds) {
    json::object keep;
    for (const std::string& id : keptIds) keep[id] = true;
    return SendAction("ClearRecentMatches", {{"Keep", std::move(keep)}});
}

Task<MatchResponse> MatchManager::FindMatch(MatchRequest request, bool isActiveMatch) {
    json::object members = ToJson(request);
    members.insert({{"ScoreName", "DefaultMatchmaking"},
                    {"QueueName", request.QueueName},
                    {"Locale", request.Locale},
                    {"BotMoveFirst", false}, // false, since the game itself plays the first turn of a bot
                    {"IsActiveMatch", isActiveMatch}});
    return SendAction("FindMatch", std::move(members));
}

Task<MatchResponse> MatchManager::CreateCustomMatch(std::int64_t opponentId, MatchRequest request) {
    json::object members = ToJson(request);
    members.insert({{"OpponentPlayerId", opponentId},
                    {"RematchId", request.RematchId},
                    {"Source", request.Source},
                    {"InvitationId", request.InvitationId}});
    return SendAction("CreateCustomMatch", std::move(members));
}

Task<MatchResponse> MatchManager::StartMatch(Match match, std::string levelId, std::string difficulty,
                                             std::string locale, std::string gameMeta) {
    return SendAction("StartMatch", {{"MatchId", match.UniqueId},
                                     {"GameMeta", gameMeta},
                                     {"LevelId", levelId},
                                     {"Difficulty", difficulty},
                                     {"Locale", locale},
                                     {"StoreGameStateOnMatch", match.StoreGameStateOnMatch},
                                     {"SerializedGameState", SerializedBoardOf(match)}});
}

Task<MatchResponse> MatchManager::PassTurn(Match match, TurnTexts texts, BotAnswer bot, bool isBotTurn,
                                           ExpiryNotifications expiry) {
    json::object members = ToJson(match, texts);
    members.insert({{"BotTurnData", bot.TurnData},
                    {"BotTurnDelay", bot.TurnDelay},
                    {"BotNewMoveDescription", bot.NewMoveDescription},
                    {"BotNextMovePNTitle", bot.NextMovePNTitle},
                    {"BotNextMovePNBody", bot.NextMovePNBody},
                    {"BotNextMoveCompleted", bot.NextMoveCompleted},
                    {"IsBotTurn", isBotTurn},
                    {"BotMatchCompletedText", bot.MatchCompletedText},
                    {"BotChatMessagePendingText", bot.ChatMessage},
                    {"BotChatMessageSendDelay", bot.ChatDelay},
                    {"SerializedGameState", SerializedBoardOf(match)},
                    {"ExpiryMessages", ToJson(expiry)},
                    {"NotYourTurnIsSuccess", true}});
    return SendAction("PassTurn", std::move(members));
}

Task<MatchResponse> MatchManager::CompleteMatch(Match match, std::int64_t winningPlayer,
                                                std::string completeDescription, TurnTexts texts, BotAnswer bot) {
    json::object members = ToJson(match, texts);
    members.insert({{"WinningPlayer", winningPlayer},
                    {"CompleteDescription", completeDescription},
                    {"BotChatMessagePendingText", bot.ChatMessage},
                    {"BotChatMessageSendDelay", bot.ChatDelay},
                    {"SerializedGameState", SerializedBoardOf(match)}});
    return SendAction("CompleteMatch", std::move(members));
}

Task<MatchResponse> MatchManager::ConcedeMatch(std::string matchId, TurnTexts texts, bool isEarlyConcede) {
    Match match;
    match.UniqueId = std::move(matchId);
    json::object members = ToJson(match, texts);
    members["IsEarlyConcede"] = isEarlyConcede;
    return SendAction("ConcedeMatch", std::move(members));
}

Task<MatchResponse> MatchManager::UpdateMatchState(Match match) {
    return SendAction("UpdateMatchState",
                      {{"MatchId", match.UniqueId}, {"SerializedGameState", SerializedBoardOf(match)}});
}

Task<MatchResponse> MatchManager::ExtendMatch(std::string matchId, int extendBy, std::string reason,
                                              ExpiryNotifications expiry) {
    return SendAction(
        "ExtendMatch",
        {{"MatchId", matchId}, {"ExtendBy", extendBy}, {"ExtendReason", reason}, {"ExpiryMessages", ToJson(expiry)}});
}

Task<MatchResponse> MatchManager::DepositStakes(std::string matchId, int amount) {
    return SendAction("DepositStakes", {{"MatchId", matchId}, {"StakeDepositAmount", amount}});
}

Task<MatchResponse> MatchManager::PostUserChatMessage(std::string matchId, std::string contents, std::string pnTitle,
                                                      std::string pnBody, bool postAsBot, std::int64_t timeStamp) {
    return SendAction("PostMessage", {{"MatchId", matchId},
                                      {"PushNotifText", pnBody},
                                      {"PushNotifTitle", pnTitle},
                                      {"PostASBot", postAsBot},
                                      {"PostTime", timeStamp},
                                      {"MessageContents", contents},
                                      {"MessageType", 0}});
}

Task<MatchResponse> MatchManager::ScheduleBotMatch(std::string locale, int secondDelay, bool requireNotCanned) {
    logger.Info("Scheduling a new bot match with {}", secondDelay);
    return SendAction("ScheduleBotMatch", {{"SecondDelay", secondDelay},
                                           {"RequireNotCanned", requireNotCanned},
                                           {"RequiredBotId", -1},
                                           {"RequiredBotPlayerId", -1},
                                           {"Locale", locale}});
}

Task<MatchResponse> MatchManager::ActivateBotMatch(std::string scheduledBotMatchId, std::string queueName,
                                                   std::string greeting) {
    return SendAction("ActivateBotMatch", {{"ScoreName", nullptr},
                                           {"GameMeta", ""},
                                           {"QueueName", queueName},
                                           {"PendingBotMatchId", scheduledBotMatchId},
                                           {"BotGreeting", greeting}});
}

Task<MatchResponse> MatchManager::RegisterForMatches(std::string queueName, std::string scoreName) {
    return SendAction("Register", {{"ScoreName", scoreName}, {"QueueName", queueName}});
}

Task<MatchResponse> MatchManager::RegisterForInvitations(int secondDelay) {
    return SendAction("RegisterForInvitations", {{"DelaySeconds", secondDelay}});
}

Task<MatchResponse> MatchManager::SendInvites(int batchSize, std::string pushNotifTitle, std::string pushNotifBody) {
    return SendAction("SendInvitations",
                      {{"BatchSize", batchSize}, {"PushNotifText", pushNotifBody}, {"PushNotifTitle", pushNotifTitle}});
}

Task<MatchResponse> MatchManager::UpdateBlockList(std::int64_t playerId, bool isBlocked) {
    return SendAction("UpdateBlockList", {{"TargetPlayer", playerId}, {"IsAdd", isBlocked}});
}

} // namespace client
