#include "match/lifecycle/GameMatchManager.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/Lists.h"
#include "match/lifecycle/MatchTimes.h"
#include "match/lifecycle/MissedResults.h"
#include "match/lifecycle/Rematches.h"
#include "match/records/CompletedMatches.h"
#include "match/records/MatchResult.h"
#include "match/rules/MatchHooks.h"
#include "protocol/Limits.h"
#include "services/social/chat/ChatManager.h"
#include "services/social/SocialManager.h"
#include "state/ISimulationManager.h"
#include "state/PlayerStats.h"
#include "ui/places/HomeEntries.h"

namespace client {

using platform::DetachedTask;

namespace {

DetachedTask<void> ReportSeenResults(std::shared_ptr<std::set<std::string>> reportedMatchIds) {
    if (!OnlineMatches()) co_return;
    std::vector<std::string> seenMatchIds;
    for (const auto& [id, match] : OnlineMatches()->AllMatches())
        if (match.HasEnded() && (match.WasCancelled() || !IsResultUnrecorded(match)) &&
            reportedMatchIds->insert(id).second)
            seenMatchIds.push_back(id);
    if (seenMatchIds.empty() ||
        (co_await WhenSaved() && ServiceLocator::Social &&
         (co_await ServiceLocator::Social->PostCommand("Match", {{"SeenEnds", json::value_from(seenMatchIds)}},
                                                       "MatchAction", "NoteSeenEnds"))
             .Successful))
        co_return;
    for (const std::string& id : seenMatchIds) reportedMatchIds->erase(id); // try again with the next refresh
}

} // namespace

GameMatchManager::GameMatchManager() : GameMatchManager(ServiceLocator::Social->Matches) {}

GameMatchManager::GameMatchManager(std::shared_ptr<MatchManager> matchManager)
    : service(std::move(matchManager)), boards(std::make_shared<MatchBoards>()),
      starter(std::make_shared<MatchStarter>(service, boards)), turns(std::make_shared<MatchTurns>(service, boards)),
      bots(std::make_shared<BotMatches>(service, starter, turns, boards)),
      invitations(std::make_shared<MatchInvitations>(service, starter)) {}

void GameMatchManager::Init() {
    UpdateManager::Register(*this);
    service->OnMatchUpdated.Add(*this, [this](const std::string& id) {
        if (const Match* match = service->Find(id)) {
            SubscribeToOpponent(*match);
            OnMatchUpdated(Match(*match));
        }
    });
    service->OnMatchCreated.Add(*this, [this](const std::string& id) { OnMatchCreated(Match(*service->Find(id))); });
    MatchHooks::MoreTimeRequested.Add(*this, [this](const Match& match, int seconds, const std::string& reason) {
        // SecondsTillExpires() returns no limit for the first turn. In duels, however, the first turn has a time limit.
        const std::int64_t expiryTime = match.LastMoveOn + match.FormatConfiguration.ExpirySeconds;
        const std::int64_t secondsLeft =
            match.IsDuelMatch() ? expiryTime - UnixNow() : match.SecondsTillExpires(GameTime::Now());
        if (!match.IsPractice && Enabled() && secondsLeft < seconds)
            WrapErrors(turns->ExtendMatch(match, seconds, reason));
    });
    service->OnMatchDataRefreshed.Add(*this, [reportedMatchIds = std::make_shared<std::set<std::string>>()] {
        // Handles matches that were cancelled. While a match is open, its board does this instead.
        if (!HomeEntries::Get().isMatchShown()) WrapErrors(DiscardCancelledMatches());
        WrapErrors(ReportSeenResults(reportedMatchIds));
    });
    service->OnMyMatchDataUpdated.Add(*this, [this](const MatchParticipant& me) { SynchronizeELO(me); });
    if (service->Me()) SynchronizeELO(*service->Me());
}

/// Subscribes to the opponent's online status.
void GameMatchManager::SubscribeToOpponent(const Match& match) {
    const std::int64_t opponent = match.OpponentId();
    const auto& social = ServiceLocator::Social;
    if (match.IsBotMatch || match.IsComplete() || opponent <= 0 || !social ||
        social->Chat->IsPresenceRequested(opponent))
        return;
    WrapErrors(social->Chat->DoPresenceSubscribe({opponent}));
}

void GameMatchManager::SynchronizeELO(const MatchParticipant& me) {
    const auto rating = me.Scores.find(game::DefaultMatchMakingScore);
    const std::int64_t elo = rating == me.Scores.end() ? game::DefaultMatchmakingScoreValue : rating->second;
    if (GameState::Player && GameState::Player->record.my_elo() != elo)
        WrapErrors(Enqueue(game::CreateSyncELOCommand(elo)));
}

void GameMatchManager::Update() {
    if (!Enabled() || HomeEntries::Get().isTutorialRunning()) return;
    WrapErrors(bots->AdvanceBotGames());
    WrapErrors(bots->ScheduleAndActivateBotGames());
    WrapErrors(invitations->ActivatePendingInvitations());
}

int GameMatchManager::CountMyTurns() const {
    return int(std::ranges::count_if(
        AllMatches(), [](const auto& entry) { return !entry.second.IsComplete() && entry.second.IsMyTurn(); }));
}

std::vector<Match> GameMatchManager::FindPlayable() const {
    std::vector<Match> found;
    for (const auto& [id, match] : AllMatches())
        if (!boards->IsBoardUnusable(match)) found.push_back(match);
    return found;
}

int GameMatchManager::CountUnfinishedMatches() const { return client::CountUnfinishedMatches(*service); }

bool GameMatchManager::IsMatchPlayerOnline(const Match& match, std::int64_t playerId) const {
    if (match.IsBotMatch) return IsBotOnline(match.OpponentId());
    const auto& social = ServiceLocator::Social;
    return social && social->Chat && social->Chat->IsPlayerOnline(playerId);
}

bool GameMatchManager::IsBotOnline(std::int64_t playerId) const {
    return std::ranges::any_of(AllMatches(), [&](const auto& entry) {
        return Contains(entry.second.Players, playerId) && IsBotOnlineForMatch(entry.second, UnixNow());
    });
}

DetachedTask<int> GameMatchManager::TimeOutGames() {
    std::vector<Match> abandoned, duels;
    for (const auto& [id, match] : AllMatches()) {
        // Do not end a duel while the opponent waits at the board.
        if (match.IsComplete() || IsOpponentWaitingInDuel(match)) continue;
        const std::int64_t lastActivity = match.LastMoveOn ? match.LastMoveOn : match.CreatedOn;
        // Also ends a match for gems that the player has paid for but that never began, so that the player gets the
        // gems back.
        const bool isStuck = match.IsStakesMatch() && match.Status == MatchStatus_Init && match.IsMyTurn();
        if (match.IsDuelMatch())
            duels.push_back(match);
        else if (isStuck || (match.TurnCount <= 1 &&
                             UnixNow() >= std::max(lastActivity + game::Limits::AbandonAfterSeconds, match.ExpiresOn)))
            abandoned.push_back(match);
    }
    for (const Match& match : abandoned) co_await turns->ConcedeMatch(match, GivenUpBy::Opponent);
    for (const Match& match : duels)
        co_await turns->ConcedeMatch(match, match.TurnCount < 2 ? GivenUpBy::Opponent : GivenUpBy::Player);
    co_return int(abandoned.size());
}

GameMatchManager* OnlineMatches() {
    const auto& matches = ServiceLocator::Matches;
    return matches && matches->Enabled() ? matches.get() : nullptr;
}

} // namespace client
