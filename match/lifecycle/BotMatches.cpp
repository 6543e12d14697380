#include "match/lifecycle/BotMatches.h"

#include "app/ExperimentNames.h"
#include "app/GameState.h"
#include "app/util/Lists.h"
#include "match/bots/BotCommands.h"
#include "match/lifecycle/BotAnswers.h"
#include "match/lifecycle/MatchTimes.h"
#include "match/rules/MatchEnd.h"
#include "platform/core/Log.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Flags.h"
#include "state/FtueBoards.h"
#include "state/ISimulationManager.h"
#include "state/LivePlayer.h"

namespace client {

using platform::Errand;

namespace {

const platform::Log logger("client.GameMatchManager");

constexpr size_t MaxScheduledBots = 25;
constexpr int hour = 3600, day = 24 * hour, retryAfter = 5, untilCalled = 3650 * day;

/// One run at a time; ends with its scope, also after a failure.
class Running {
public:
    explicit Running(bool& mark) : mark(mark) { mark = true; }
    ~Running() { mark = false; }
    Running(const Running&) = delete;

private:
    bool& mark;
};

bool IsFlagOpen(const char* flag) { return game::GetFlag(*GameState::Player, flag, -1) < 1; }
void SetFlag(const char* flag) { WrapErrors(Enqueue(game::CreateSetFlagCommand(flag, 1))); }

} // namespace

// --- Their moves

Errand<int> BotMatches::AdvanceBotGames() {
    if (isTickingBotGames) co_return 0;
    const Running running(isTickingBotGames);
    const std::int64_t now = UnixNow();
    std::vector<Match> waiting;
    for (const auto& [id, match] : service->AllMatches())
        if (match.IsBotMatch && match.IsInProgress() && !match.IsMyTurn()) waiting.push_back(match);

    int played = 0;
    for (const Match& match : waiting) {
        const std::pair turn(match.UniqueId, match.TurnCount);
        if (IsBotTurnMatchActive(match, now) && announced.insert(turn).second) OnBotMatchTurnStarted(match);
        const bool hasLine = !match.BotMatchChatText.empty() && match.BotMatchChatSendTime > 0;
        if (hasLine && now >= match.BotMatchChatSendTime && answered.insert(turn).second) co_await PostBotChat(match);
        const auto retry = retryTimes.find(match.UniqueId);
        if (!match.PendingTurn || now < match.PendingTurn->HappensOn ||
            (retry != retryTimes.end() && now < retry->second))
            continue;
        co_await AdvanceBotGame(match);
        ++played;
    }
    co_return played;
}

Errand<bool> BotMatches::AdvanceBotGame(Match match) {
    const PendingTurn& pending = *match.PendingTurn;
    auto state = pending.NewGameState();
    const TurnTexts texts{.TurnDescription = pending.BotNewMoveDescription};
    PassTurnResult result;
    if (state && pending.BotNextMoveCompleted) {
        const std::int64_t winner = game::DetermineWinner(*state);
        result = co_await turns->CompleteMatch(match, std::move(*state), winner, pending.BotMatchCompletedText, texts);
    } else if (state) {
        result = co_await turns->PassTurn(match, std::move(*state), texts, {}, true);
    }
    if (!result.WasSuccessful) {
        retryTimes[match.UniqueId] = UnixNow() + retryAfter;
        co_return false;
    }
    retryTimes.erase(match.UniqueId);
    if (result.MatchState) OnBotMoveMade(*result.MatchState);
    co_return true;
}

Errand<void> BotMatches::PostBotChat(Match match) {
    const MatchAnswer answer = co_await service->PostUserChatMessage(match.UniqueId, match.BotMatchChatText, "", "",
                                                                     true, match.BotMatchChatSendTime);
    if (answer.NewMatch) OnBotChatPosted(*answer.NewMatch);
}

// --- How they turn up

std::vector<int> BotMatches::ChooseDelays() const {
    const std::int64_t now = UnixNow();
    int early = 0, firstDay = 0, secondDay = 0;
    for (const ScheduledBotMatch& scheduled : service->Me()->ScheduledBotMatches) {
        const std::int64_t left = scheduled.FiresOn - now;
        early += left >= 0 && left < 4 * hour;
        firstDay += left >= 0 && left < day;
        secondDay += left >= day && left < 2 * day;
    }
    std::vector<int> delays;
    const auto between = [&](int from, int to) { delays.push_back(Random::Shared().Next(from, to)); };
    if (!early && IsFlagOpen("early_match_schedule")) {
        SetFlag("early_match_schedule");
        between(hour, 4 * hour);
    }
    if (!firstDay) between(13 * hour, day);
    if (!secondDay) between(25 * hour, 2 * day);

    const auto isBusy = [&](auto counts) { return std::ranges::count_if(service->AllMatches(), counts); };
    const bool hasEnough =
        isBusy([](const auto& entry) { return entry.second.IsInProgress(); }) >= 3 ||
        isBusy([](const auto& entry) { return entry.second.IsInProgress() && entry.second.IsBotMatch; }) > 1;
    return hasEnough ? std::vector<int>() : delays;
}

Errand<int> BotMatches::ScheduleAndActivateBotGames() {
    const bool isReady = GameState::Player && service->Me() && !isPanicked && !isSchedulingBotGames;
    if (!isReady || (GameState::Player->record.bot_match_create_count() <= 0 &&
                     game::GetExperimentVariant(ExperimentNames::CuratedLevelFTUE) <= 0))
        co_return 0;
    if (service->Me()->ScheduledBotMatches.size() >= MaxScheduledBots) co_return 0;
    const Running running(isSchedulingBotGames);
    int asked = 0;
    for (const int delay : ChooseDelays()) {
        const MatchParticipant& me = *service->Me();
        if (int(me.ActiveMatches.size() + me.ScheduledBotMatches.size()) >= me.MatchLimit) break;
        const MatchAnswer answer = co_await service->ScheduleBotMatch("en-US", delay, false);
        if (!answer.Successful) co_return asked; // perhaps the service is away
        ++asked;
    }
    const auto scheduled = service->Me()->ScheduledBotMatches;
    for (const ScheduledBotMatch& match : scheduled) {
        if (match.FiresOn >= UnixNow()) continue;
        if (co_await ActivateBotMatch(match)) continue;
        isPanicked = true;
        logger.Error("Failed to activate a bot match. Bailing");
        break;
    }
    co_return asked;
}

MatchStarter::Result BotMatches::ActivateBotMatch(ScheduledBotMatch scheduled) {
    ++GameState::BotMatchesActivatedThisSession;
    const MatchAnswer answer =
        co_await service->ActivateBotMatch(scheduled.UniqueId, "MainQueue", GetInitialBotChat(scheduled.OpponentId));
    if (!answer.NewMatch) {
        logger.Error("Failed to activate a bot match {}", answer.ErrorCode);
        co_return std::unexpected(answer.ErrorCode);
    }
    MatchWish wish{.difficulty = GameState::CurrentGameDifficulty()};
    if (GameState::Player && game::ShouldGetFtueBoard(*GameState::Player, "Hard")) wish.difficulty = "Hard";
    auto started = co_await starter->StartMatch(*answer.NewMatch, answer.Opponent, wish, true);
    if (started)
        WrapErrors(Enqueue(game::CreateRecordBotMatchCreatedCommand()));
    else
        logger.Error("Failed to activate a bot match, start match result was null");
    co_return started;
}

Errand<bool> BotMatches::CreateInstantBotMatch() {
    const MatchAnswer answer = co_await service->ScheduleBotMatch("en-US", -10, false);
    if (!answer.Successful || !service->Me() || service->Me()->ScheduledBotMatches.empty()) co_return false;
    const auto& scheduled = service->Me()->ScheduledBotMatches;
    const auto first = std::ranges::min_element(scheduled, {}, &ScheduledBotMatch::FiresOn);
    const auto started = co_await ActivateBotMatch(*first);
    co_return started.has_value();
}

Errand<bool> BotMatches::ScheduleBotMatchIfRequired(int count) {
    if (!service->Me() || int(service->Me()->ScheduledBotMatches.size()) >= count) co_return false;
    co_await service->ScheduleBotMatch("en-US", untilCalled, true);
    co_return true;
}

MatchStarter::Result BotMatches::ActivateWaitingBotMatch(size_t which) {
    if (service->Me() && service->Me()->ScheduledBotMatches.size() > which)
        co_return co_await ActivateBotMatch(service->Me()->ScheduledBotMatches[which]);
    logger.Info("Skipping scheduling of a activating bot match as we have none");
    co_return std::unexpected(0);
}

} // namespace client
