#include "match/lifecycle/BotMatches.h"

#include "app/ExperimentNames.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/util/Lists.h"
#include "content/KnownETs.h"
#include "match/bots/BotCommands.h"
#include "match/lifecycle/BotAnswers.h"
#include "match/lifecycle/MatchProperties.h"
#include "match/lifecycle/MatchTimes.h"
#include "match/rules/MatchEnd.h"
#include "platform/core/Dates.h"
#include "platform/core/Log.h"
#include "platform/core/ReentrancyGuard.h"
#include "services/social/SocialManager.h"
#include "state/experiments/ExperimentManager.h"
#include "state/experiments/FTUEExperiments.h"
#include "state/Flags.h"
#include "state/FtueBoards.h"
#include "state/ISimulationManager.h"
#include "state/LivePlayer.h"
#include "ui/Loc.h"

namespace client {

using platform::DetachedTask;

namespace {

const platform::Log botsLog("client.GameMatchManager");

constexpr size_t MaxScheduledBots = 25;
constexpr int hour = 3600, day = 24 * hour, botRetryDelay = 5, manualActivationDelay = 3650 * day;

bool IsFlagUnset(const char* flag) { return game::GetFlag(*GameState::Player, flag, -1) < 1; }
void SetFlag(const char* flag) { WrapErrors(Enqueue(game::CreateSetFlagCommand(flag, 1))); }

} // namespace

// --- The bots' moves

DetachedTask<int> BotMatches::AdvanceBotGames() {
    const ReentrancyGuard guard(isTickingBotGames);
    if (!guard) co_return 0;
    const std::int64_t now = UnixNow();
    std::vector<Match> botTurns;
    for (const auto& [id, match] : service->AllMatches())
        if (match.IsBotMatch && match.IsInProgress() && !match.IsMyTurn()) botTurns.push_back(match);

    int attemptedMoves = 0;
    for (const Match& match : botTurns) {
        const std::pair turnKey(match.UniqueId, match.TurnCount);
        if (IsBotTurnMatchActive(match, now) && announcedTurns.insert(turnKey).second) OnBotMatchTurnStarted(match);
        const bool hasChatMessage = !match.BotMatchChatText.empty() && match.BotMatchChatSendTime > 0;
        if (hasChatMessage && IsBotActionDue(match.BotMatchChatSendTime, now) && postedChats.insert(turnKey).second)
            co_await PostBotChat(match);
        const auto retry = retryTimes.find(match.UniqueId);
        if (!IsBotActionDue(match.BotActsOn, now) || (retry != retryTimes.end() && !IsBotActionDue(retry->second, now)))
            continue;
        co_await (match.PendingTurn ? AdvanceBotGame(match) : PlayMissingReply(match));
        ++attemptedMoves;
    }
    co_return attemptedMoves;
}

DetachedTask<bool> BotMatches::AdvanceBotGame(Match match) {
    const PendingTurn& pending = *match.PendingTurn;
    auto state = pending.NewGameState();
    const TurnTexts texts{.TurnDescription = pending.BotNewMoveDescription};
    PassTurnResult result;
    if (state && pending.BotNextMoveCompleted) {
        const std::int64_t winner = game::DetermineWinner(*state);
        result = co_await turns->CompleteMatch(match, std::move(*state), winner, pending.BotMatchCompletedText, texts);
        if (result.WasSuccessful) LogMatchCompletion();
    } else if (state) {
        result = co_await turns->PassTurn(match, std::move(*state), texts, {}, true);
    }
    if (!result.WasSuccessful) {
        retryTimes[match.UniqueId] = UnixNow() + botRetryDelay;
        co_return false;
    }
    retryTimes.erase(match.UniqueId);
    if (result.MatchState) OnBotMoveMade(*result.MatchState);
    co_return true;
}

DetachedTask<bool> BotMatches::PlayMissingReply(Match match) {
    retryTimes[match.UniqueId] = UnixNow() + botRetryDelay;
    const auto state = co_await boards->FetchMatchState(match);
    const BotAnswer answer = state ? GenerateBotAnswer(match, *state) : BotAnswer();
    if (answer.TurnData.empty()) co_return false;
    match.PendingTurn = PendingTurn{.HappensOn = UnixNow(),
                                    .SerializedNewGameState = answer.TurnData,
                                    .BotNewMoveDescription = answer.NewMoveDescription,
                                    .BotMatchCompletedText = answer.MatchCompletedText,
                                    .BotNextMoveCompleted = answer.NextMoveCompleted};
    co_return co_await AdvanceBotGame(std::move(match));
}

DetachedTask<void> BotMatches::PostBotChat(Match match) {
    const MatchResponse response = co_await service->PostUserChatMessage(match.UniqueId, match.BotMatchChatText, "", "",
                                                                         true, match.BotMatchChatSendTime);
    if (response.NewMatch) OnBotChatPosted(*response.NewMatch);
}

namespace {

bool HasPendingTurn(const Match& match) {
    return match.IsBotMatch && match.IsInProgress() && !match.IsMyTurn() && match.PendingTurn;
}

std::optional<std::string> FindBotName(std::int64_t bot) {
    const PlayerProfile* profile = ServiceLocator::Social->GetCachedProfile(bot);
    return profile ? std::optional(profile->ScreenNameWithoutSuffix()) : std::nullopt;
}

} // namespace

void BotMatches::ScheduleTurnReminders(const ScheduleReminder& schedule) const {
    for (const auto& [id, match] : service->AllMatches())
        if (HasPendingTurn(match))
            schedule(platform::FromUnixTime(match.PendingTurn->HappensOn), match.PendingTurn->BotNextMovePNTitle,
                     match.PendingTurn->BotNextMovePNBody);
}

void BotMatches::ScheduleMessageReminders(const ScheduleReminder& schedule) const {
    for (const auto& [id, match] : service->AllMatches()) {
        if (!HasPendingTurn(match) || match.BotMatchChatSendTime <= 0 || match.BotMatchChatText.empty()) continue;
        if (const auto name = FindBotName(match.OpponentId()))
            schedule(platform::FromUnixTime(match.BotMatchChatSendTime),
                     Loc::alize("pn_chat_message_title", {{"screenName", *name}}), Loc::alize("pn_chat_message_body"));
    }
}

void BotMatches::ScheduleInvitationReminders(const ScheduleReminder& schedule) const {
    if (!service->Me()) return;
    for (const ScheduledBotMatch& match : service->Me()->ScheduledBotMatches)
        if (const auto name = FindBotName(match.OpponentId); name && match.FiresOn > UnixNow())
            schedule(platform::FromUnixTime(match.FiresOn), Loc::alize("bot_invite_title", {{"screenName", *name}}),
                     Loc::alize("bot_invite_body"));
}

// --- Scheduled matches

std::vector<int> BotMatches::ChooseInvitationDelays() const {
    const std::int64_t now = UnixNow();
    int earlyMatches = 0, firstDayMatches = 0, secondDayMatches = 0;
    for (const ScheduledBotMatch& scheduled : service->Me()->ScheduledBotMatches) {
        const std::int64_t secondsLeft = scheduled.FiresOn - now;
        earlyMatches += secondsLeft >= 0 && secondsLeft < 4 * hour;
        firstDayMatches += secondsLeft >= 0 && secondsLeft < day;
        secondDayMatches += secondsLeft >= day && secondsLeft < 2 * day;
    }
    std::vector<int> delays;
    const auto addDelayBetween = [&](int from, int to) { delays.push_back(Random::Shared().Next(from, to)); };
    if (!earlyMatches && IsFlagUnset("early_match_schedule")) {
        SetFlag("early_match_schedule");
        addDelayBetween(hour, 4 * hour);
    }
    if (!firstDayMatches) addDelayBetween(13 * hour, day);
    if (!secondDayMatches) addDelayBetween(25 * hour, 2 * day);

    const auto countMatches = [&](auto condition) { return std::ranges::count_if(service->AllMatches(), condition); };
    if (countMatches([](const auto& entry) { return entry.second.IsInProgress(); }) >= 3 ||
        countMatches([](const auto& entry) { return entry.second.IsInProgress() && entry.second.IsBotMatch; }) > 1)
        delays.clear();
    if (game::FTUEExperiments::EasyBotMatchInvite() && IsFlagUnset("EasyBotMatchInvite") &&
        (game::IsUXScriptComplete(*GameState::Player, KnownETs::CuratedFTUELobbyStep) ||
         game::FTUEExperiments::SkipLobbyTutorial())) {
        SetFlag("EasyBotMatchInvite");
        delays.push_back(0);
    }
    return delays;
}

DetachedTask<int> BotMatches::ScheduleAndActivateBotGames() {
    const bool isReady = GameState::Player && service->Me() && !hasActivationFailed;
    if (!isReady || (GameState::Player->record.bot_match_create_count() <= 0 &&
                     game::GetExperimentVariant(ExperimentNames::CuratedLevelFTUE) <= 0))
        co_return 0;
    if (service->Me()->ScheduledBotMatches.size() >= MaxScheduledBots) co_return 0;
    const ReentrancyGuard guard(isSchedulingBotGames);
    if (!guard) co_return 0;
    int scheduledCount = 0;
    for (const int delay : ChooseInvitationDelays()) {
        const MatchParticipant& me = *service->Me();
        if (CountUnfinishedMatches(*service) + int(me.ScheduledBotMatches.size()) >= me.MatchLimit) break;
        const MatchResponse response = co_await service->ScheduleBotMatch("en-US", delay, false);
        if (!response.Successful) co_return scheduledCount; // the service may be unreachable
        ++scheduledCount;
    }
    const auto scheduled = service->Me()->ScheduledBotMatches;
    for (const ScheduledBotMatch& match : scheduled) {
        if (match.FiresOn >= UnixNow()) continue;
        if (co_await ActivateBotMatch(match)) continue;
        hasActivationFailed = true;
        botsLog.Error("Failed to activate a bot match. Bailing");
        break;
    }
    std::vector<std::int64_t> bots; // load their profiles, since lists and notifications show the names
    for (const ScheduledBotMatch& match : service->Me()->ScheduledBotMatches) bots.push_back(match.OpponentId);
    if (!bots.empty()) WrapErrors(ServiceLocator::Social->LoadPlayerProfiles(std::move(bots)));
    co_return scheduledCount;
}

MatchStarter::Result BotMatches::ActivateBotMatch(ScheduledBotMatch scheduled) {
    ++GameState::BotMatchesActivatedThisSession;
    const MatchResponse response =
        co_await service->ActivateBotMatch(scheduled.UniqueId, "MainQueue", GetInitialBotChat(scheduled.OpponentId));
    if (!response.NewMatch) {
        botsLog.Error("Failed to activate a bot match {}", response.ErrorCode);
        co_return std::unexpected(response.ErrorCode);
    }
    MatchOptions options{.difficulty = GameState::CurrentGameDifficulty()};
    if (game::FTUEExperiments::EasyBotMatchInvite() && IsFlagUnset("EasyBotMatchInviteForceDifficulty")) {
        SetFlag("EasyBotMatchInviteForceDifficulty");
        options.difficulty = "Easy";
    }
    if (GameState::Player && game::ShouldGetFtueBoard(*GameState::Player, "Hard")) options.difficulty = "Hard";
    auto started = co_await starter->StartMatch(*response.NewMatch, response.Opponent, options, true);
    if (started)
        WrapErrors(Enqueue(game::CreateRecordBotMatchCreatedCommand()));
    else
        botsLog.Error("Failed to activate a bot match, start match result was null");
    co_return started;
}

DetachedTask<bool> BotMatches::CreateInstantBotMatch() {
    const MatchResponse response = co_await service->ScheduleBotMatch("en-US", -10, false);
    if (!response.Successful || !service->Me() || service->Me()->ScheduledBotMatches.empty()) co_return false;
    const auto& scheduled = service->Me()->ScheduledBotMatches;
    const auto nextMatch = std::ranges::min_element(scheduled, {}, &ScheduledBotMatch::FiresOn);
    const auto started = co_await ActivateBotMatch(*nextMatch);
    co_return started.has_value();
}

DetachedTask<bool> BotMatches::ScheduleBotMatchIfRequired(int count) {
    if (!service->Me() || int(service->Me()->ScheduledBotMatches.size()) >= count) co_return false;
    co_await service->ScheduleBotMatch("en-US", manualActivationDelay, true);
    co_return true;
}

MatchStarter::Result BotMatches::ActivateWaitingBotMatch(size_t index) {
    if (service->Me() && service->Me()->ScheduledBotMatches.size() > index)
        co_return co_await ActivateBotMatch(service->Me()->ScheduledBotMatches[index]);
    botsLog.Info("Skipping scheduling of a activating bot match as we have none");
    co_return std::unexpected(0);
}

} // namespace client
