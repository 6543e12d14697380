#include "match/stakes/GameStakesManager.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/EntityTemplateProvider.h"
#include "match/stakes/StarsEvent.h"
#include "platform/core/Dates.h"
#include "platform/core/Log.h"
#include "platform/core/ReentrancyGuard.h"
#include "services/social/SocialManager.h"
#include "services/storage/StorageManager.h"
#include "state/HighStakes.h"
#include "state/ISimulationManager.h"
#include "state/Resources.h"
#include "state/Tuning.h"
#include "ui/Loc.h"
#include "ui/Payment.h"

namespace client {

using platform::DetachedTask;
using platform::Task;

namespace {

const game::StakesTableComponent& Config(const game::EntityTemplate& table) {
    return table.components().table_stakes();
}

/// Finds the match's stakes in the player's record; null if there are none.
const game::HighStakesMatchState* FindRecord(const std::string& matchId) {
    const auto& matches = GameState::Player->record.high_stakes().matches();
    const auto found = matches.find(matchId);
    return found == matches.end() ? nullptr : &found->second;
}

/// Whether the buy-in is paid, but the match is not concluded yet.
bool IsStakeOpen(const game::HighStakesMatchState& record) { return record.has_deposited() && !record.did_conclude(); }

/// Whether the buy-in need not be sent to the service again: the service has it, a request for the match is still
/// pending, or the match is over.
bool IsDepositSettled(const Match* match) {
    return match && (match->IsUnconfirmed || match->IsComplete() || match->HasCurrentPlayerDepositedStakes());
}

/// Whether the match ended so long ago that the record of its payout may have been deleted.
bool IsConclusionExpired(const Match& match) {
    return match.FinishedOn > 0 &&
           platform::FromUnixTime(match.FinishedOn) + game::concludedStakesRetention < GameTime::Now();
}

/// Whether the service has recorded a buy-in that is missing from this save, and the player has enough gems to pay it.
/// The player may have paid on another device, or in a save that is lost. Always false for matches that are older than
/// this save.
bool CanPayOwedStakes(const Match& match) {
    return match.HasCurrentPlayerDepositedStakes() && !GameStakesManager::HasPaid(match) &&
           match.CreatedOn >=
               std::int64_t(platform::ToUnixTime(game::ToTime(GameState::Player->record.install_date()))) &&
           game::GetGems(*GameState::Player, GameTime::Now()) >= match.StakesAmount;
}

} // namespace

GameStakesManager::GameStakesManager() : service(ServiceLocator::Social->Matches) {}

void GameStakesManager::Init() {
    for (const int etid : Tuning(*GameState::Player).available_table_stakes()) {
        const game::EntityTemplate* table = GameState::Player->Templates().GetEntityTemplateById(etid);
        if (table && table->components().has_table_stakes())
            allTables.push_back(table);
        else
            logger.Error("Global tuning listed something that wasn't a table stakes {}", etid);
    }
    service->OnMatchUpdated.Add(*this, [this](const std::string&) { WrapErrors(SynchronizeAllMatches()); });
    service->OnMatchDataRefreshed.Add(*this, [this] { WrapErrors(SynchronizeAllMatches()); });
    WrapErrors(SynchronizeAllMatches());
}

const game::EntityTemplate* GameStakesManager::GetTableByStakesLevel(int stakesLevel) const {
    const auto found = std::ranges::find(allTables, stakesLevel, [](auto* table) { return Config(*table).buy_in(); });
    return found == allTables.end() ? nullptr : *found;
}

std::string GameStakesManager::GetTableName(const game::EntityTemplate& table) {
    return Loc::alize(GameState::Player->Templates().GetEntityTemplateName(table.entity_template_id()) + "_tableName");
}

game::StakesConclusion GameStakesManager::GetMatchConclusion(const Match& match, bool hasPaid) const {
    const auto stakes = game::FindStakes(*GameState::Player, match.UniqueId, match.StakesAmount);
    if (!stakes) {
        logger.Error("Failed to draw match conclusion, couldn't find an ET for {}", match.StakesAmount);
        return {};
    }
    const int buyIn = stakes->buy_in(), reward = stakes->reward_amount();
    const bool hasPlayerDeposited = match.HasCurrentPlayerDepositedStakes(),
               hasOpponentDeposited = match.HasOpponentDepositedStakes(), won = match.HasWon();
    const auto conclude = [&](int payout, const char* disposition) {
        const int unpaid = hasPlayerDeposited && !hasPaid ? buyIn : 0;
        return game::StakesConclusion{std::max(0, payout - unpaid), won,
                                      won && hasPlayerDeposited && hasOpponentDeposited, disposition};
    };
    if (hasPaid && !hasPlayerDeposited)
        return conclude(buyIn, "// Case 10 - The buy-in was paid but never reached the table. Result: Refund table "
                               "stakes.");
    if (match.Players.size() == 1)
        return hasPlayerDeposited
                   ? conclude(buyIn, "// Case 1 - Only one player is seated and they have deposited table stakes. "
                                     "Result: Refund table stakes.")
                   : conclude(0, "// Case 2 - Only one player is seated and they have not deposited table stakes. "
                                 "Result: No gem change.");
    if (won && hasPlayerDeposited && hasOpponentDeposited)
        return conclude(reward, "// Case 3 - This player has won, and both players have deposited stakes. Result: "
                                "Award them the full amount of gems.");
    if (won && hasPlayerDeposited)
        return conclude(buyIn, "// Case 4 - This player has won, and only they have deposited stakes. Result: Refund "
                               "table stakes.");
    if (won && hasOpponentDeposited)
        return conclude(0, "// Case 5 - This player has won, and only the opponent has deposited stakes. This should "
                           "generally not happen. Result: Eat the gems.");
    if (won)
        return conclude(0, "// Case 6 - This player has won, and neither player has deposited stakes. This should "
                           "generally not happen. Result: No change in gems.");
    if (hasPlayerDeposited && !hasOpponentDeposited)
        return conclude(buyIn, "// Case 8 - Player deposited stakes on a rematch or direct challenge, but then "
                               "conceded the match before the other player deposited their stakes. Refund their buy "
                               "in");
    const bool hasNoWinner = match.WasDraw() || match.WinningPlayers.empty(); // cancelled, or a draw
    if (hasNoWinner && hasPlayerDeposited)
        return conclude(buyIn, "// Case 9 - This match was a draw, refund players their buy in");
    return conclude(0, "// Case 7 - This player has not won and will not receive any payout. Result: No change in "
                       "gems.");
}

Task<std::optional<Match>> GameStakesManager::Deposit(Match match) {
    const MatchResponse response = co_await service->DepositStakes(match.UniqueId, match.StakesAmount);
    if (!response.NewMatch || !response.NewMatch->HasCurrentPlayerDepositedStakes()) co_return std::nullopt;
    co_return response.NewMatch;
}

bool GameStakesManager::HasPaid(const Match& match) {
    const auto* record = FindRecord(match.UniqueId);
    return record && IsStakeOpen(*record);
}

DetachedTask<bool> GameStakesManager::PayBuyIn(Match match) {
    if (co_await DetectOtherDevice()) co_return false;
    const game::EntityTemplate* table = GetTableByStakesLevel(match.StakesAmount);
    const auto* record = FindRecord(match.UniqueId);
    const bool isOver = record && record->did_conclude(); // the match ended while the player was reading the price
    const bool isPriceKnown = table || record; // the recorded price applies even if its stakes table was removed
    if (!isPriceKnown || isOver || game::GetGems(*GameState::Player, GameTime::Now()) < match.StakesAmount) {
        logger.Error("Failed to do buy in!");
        co_return false;
    }
    const int etid = record ? record->table_entity_template_id() : table->entity_template_id();
    std::vector<game::PlayerCommand> commands;
    if (!record)
        commands.push_back(game::CreateInitializeHighStakesMatchCommand(match.UniqueId, etid, match.StakesAmount));
    commands.push_back(game::CreateDepositTableStakesCommand(match.UniqueId, etid));
    const auto results = co_await EnqueueTogether(std::move(commands));
    co_return results.back().successful();
}

DetachedTask<std::optional<Match>> GameStakesManager::DoBuyIn(Match match) {
    if (!HasPaid(match) && !co_await PayBuyIn(match)) co_return std::nullopt;
    auto updatedMatch = co_await Deposit(std::move(match));
    // The deposit fails, for example, if the match is already over. No update of the match follows then, so the
    // synchronization, which settles the stake, has to start here.
    if (!updatedMatch) WrapErrors(SynchronizeAllMatches());
    co_return updatedMatch;
}

DetachedTask<bool> GameStakesManager::SynchronizeAllMatches() {
    isSyncRequested = true;
    const ReentrancyGuard guard(isSynchronizing);
    if (!guard) co_return false; // the call that is already running sees `isSyncRequested` and synchronizes once more
    while (std::exchange(isSyncRequested, false)) {
        std::vector<Match> stakesMatches;
        for (const auto& [id, match] : service->AllMatches())
            if (match.IsStakesMatch() && !match.IsUnconfirmed) stakesMatches.push_back(match);
        for (const Match& match : stakesMatches) co_await Synchronize(match);
        if (!GameState::Player) co_return false;
        std::vector<game::HighStakesMatchState> unconfirmedDeposits;
        for (const auto& [id, record] : GameState::Player->record.high_stakes().matches())
            if (IsStakeOpen(record) && !IsDepositSettled(service->Find(id))) unconfirmedDeposits.push_back(record);
        for (const auto& record : unconfirmedDeposits) co_await ResendDeposit(record);
    }
    co_return true;
}

DetachedTask<void> GameStakesManager::ResendDeposit(game::HighStakesMatchState deposit) {
    const MatchResponse response = co_await service->DepositStakes(deposit.match_id(), deposit.stakes_amount());
    if (response.NewMatch) co_return co_await Synchronize(*response.NewMatch);
    // Refunds the stake only if the service does not know the match. After any other error, the match may still exist.
    if (response.ErrorCode != int(game::Refusal::UnknownMatch)) co_return;
    co_await Enqueue(game::CreateConcludeStakesMatchCommand(
        deposit.match_id(), deposit.table_entity_template_id(),
        {.Payout = deposit.stakes_amount(),
         .Disposition = "// Case 11 - The match does not exist for this player any more. Result: Refund table "
                        "stakes."}));
}

DetachedTask<void> GameStakesManager::Synchronize(Match match) {
    if (!GameState::Player) co_return;
    const game::EntityTemplate* table = GetTableByStakesLevel(match.StakesAmount);
    const auto* record = FindRecord(match.UniqueId);
    if (record ? record->did_conclude() : !table || IsConclusionExpired(match)) co_return;
    const int etid = record ? record->table_entity_template_id() : table->entity_template_id();
    if (!record) {
        co_await Enqueue(game::CreateInitializeHighStakesMatchCommand(match.UniqueId, etid, match.StakesAmount));
        record = FindRecord(match.UniqueId);
        if (!record) co_return;
    }
    if (CanPayOwedStakes(match)) co_await Enqueue(game::CreateDepositTableStakesCommand(match.UniqueId, etid));
    if (!match.IsComplete()) co_return;
    const game::StakesConclusion conclusion = GetMatchConclusion(match, HasPaid(match));
    if (conclusion.DidWin && conclusion.DidBothPlayersDeposit) CountForStarsEvent(match.UniqueId, conclusion.Payout);
    co_await Enqueue(game::CreateConcludeStakesMatchCommand(match.UniqueId, etid, conclusion));
}

} // namespace client
