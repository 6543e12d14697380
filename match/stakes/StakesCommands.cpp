#include "match/stakes/StakesCommands.h"

#include "content/KnownETs.h"
#include "platform/core/Log.h"
#include "state/HighStakes.h"
#include "state/Resources.h"

namespace game {

namespace {

HighStakesMatchState* FindRecord(Player& player, const std::string& matchId) {
    auto& matches = *player.mutable_high_stakes()->mutable_matches();
    const auto found = matches.find(matchId);
    return found == matches.end() ? nullptr : &found->second;
}

HighStakesMatchState& MakeRecord(CommandScope& scope, const std::string& matchId, int tableEtid,
                                 const StakesTableComponent& table) {
    HighStakesState& stakes = *scope.player.record.mutable_high_stakes();
    HighStakesMatchState& record = (*stakes.mutable_matches())[matchId];
    record.set_match_id(matchId);
    record.set_table_entity_template_id(tableEtid);
    record.set_stakes_amount(table.buy_in());
    record.set_reward_amount(table.reward_amount());
    *record.mutable_created_date() = ToTimestamp(scope.now);
    AddAuditEntry(stakes, fmt::format("Initialized high stakes state {} - for gems {}", matchId, table.buy_in()));
    return record;
}

} // namespace

PlayerCommand CreateInitializeHighStakesMatchCommand(std::string matchId, int tableEtid, int stakesAmount) {
    InitializeHighStakesMatchCommand payload;
    payload.set_match_id(std::move(matchId));
    payload.set_entity_template_id(tableEtid);
    payload.set_stakes_amount(stakesAmount);
    return Command(std::move(payload));
}

PlayerCommand CreateDepositTableStakesCommand(std::string matchId, int tableEtid) {
    DepositTableStakesCommand payload;
    payload.set_match_id(std::move(matchId));
    payload.set_entity_template_id(tableEtid);
    return Command(std::move(payload));
}

PlayerCommand CreateConcludeStakesMatchCommand(std::string matchId, int tableEtid, const StakesConclusion& conclusion) {
    ConcludeStakesMatchCommand payload;
    payload.set_match_id(std::move(matchId));
    payload.set_entity_template_id(tableEtid);
    payload.set_disposition(conclusion.Disposition);
    payload.set_did_win(conclusion.DidWin);
    payload.set_gem_reward_amount(conclusion.Payout);
    payload.set_did_both_players_deposit(conclusion.DidBothPlayersDeposit);
    return Command(std::move(payload));
}

std::optional<StakesTableComponent> FindStakes(const LivePlayer& player, const std::string& matchId, int stakesAmount) {
    const auto& matches = player.record.high_stakes().matches();
    const auto found = matches.find(matchId);
    const HighStakesMatchState* record = found == matches.end() ? nullptr : &found->second;
    std::optional<StakesTableComponent> stakes;
    for (const EntityTemplate* table : player.Templates().GetEntityTemplatesByTag(TableStakes))
        if (const auto& tableStakes = table->components().table_stakes();
            tableStakes.buy_in() == stakesAmount ||
            (!stakes && record && record->table_entity_template_id() == table->entity_template_id()))
            stakes = tableStakes;
    if (!record) return stakes;
    if (!stakes) stakes.emplace();
    stakes->set_buy_in(record->stakes_amount());
    if (!record->did_conclude() || record->did_win()) stakes->set_reward_amount(record->reward_amount());
    return stakes;
}

static PlayerCommandResult ExecuteCommand(const InitializeHighStakesMatchCommand& command, CommandScope& scope) {
    const auto* table = FindComponent<StakesTableComponent>(scope.player, command.entity_template_id());
    if (!table) return ErrorResult("There is no such table");
    if (FindRecord(scope.player.record, command.match_id()))
        logger.Error("Already found state? wtf? {}", command.match_id());
    else
        MakeRecord(scope, command.match_id(), command.entity_template_id(), *table);
    return OkResult();
}

static PlayerCommandResult ExecuteCommand(const DepositTableStakesCommand& command, CommandScope& scope) {
    const std::string& id = command.match_id();
    HighStakesMatchState* record = FindRecord(scope.player.record, id);
    const auto* table =
        record ? nullptr : FindComponent<StakesTableComponent>(scope.player, command.entity_template_id());
    if (!record && !table) return ErrorResult("There is no such table");
    // Uses the price with which the match began, since the table's price may have changed.
    const int buyIn = record ? record->stakes_amount() : table->buy_in();
    if (record && record->has_deposited()) {
        logger.Error("Attempting to deposit when a player has already deposited, returning ok");
        return OkResult();
    }
    if (record && record->did_conclude()) {
        logger.Error("Attempting to deposit in a match that is over, returning ok");
        return OkResult();
    }
    if (GetGems(scope.player, scope.now) < buyIn)
        return ErrorResult("Failed to buy in, player didn't have enough gems");
    if (!record) {
        logger.Error("Table stakes were deposited before the match was correctly initialized {}", id);
        record = &MakeRecord(scope, id, command.entity_template_id(), *table);
    }
    GrantResource(scope.player, KnownETs::ResourceGems, -buyIn, scope.now,
                  scope.CreateContext(GrantContextType::DepositTableStakes));
    record->set_has_deposited(true);
    AddAuditEntry(*scope.player.record.mutable_high_stakes(),
                  fmt::format("Bought into match {} - for gems {}", id, buyIn));
    return OkResult();
}

static PlayerCommandResult ExecuteCommand(const ConcludeStakesMatchCommand& command, CommandScope& scope) {
    Player& player = scope.player.record;
    HighStakesMatchState* record = FindRecord(player, command.match_id());
    if (!record || record->did_conclude()) {
        logger.Error("{}", record ? "Match was already concluded"
                                  : "Tried to conclude a match, but we couldn't find match state - this should not "
                                    "happen");
        return OkResult();
    }
    const int gems = command.gem_reward_amount();
    record->set_did_conclude(true);
    *record->mutable_ended_date() = ToTimestamp(scope.now);
    record->set_ending_disposition(command.disposition());
    record->set_reward_amount(gems);
    record->set_did_win(command.did_win());
    if (gems > 0) {
        player.set_gems_earned(player.gems_earned() + gems);
        if (command.did_both_players_deposit()) player.set_gems_earned_real(player.gems_earned_real() + gems);
        GrantResource(scope.player, KnownETs::ResourceGems, gems, scope.now,
                      scope.CreateContext(GrantContextType::WinStakesMatch));
    }
    AddAuditEntry(*player.mutable_high_stakes(), fmt::format("Match concluded {} - reward gems {} - disposition: {}",
                                                             command.match_id(), gems, command.disposition()));
    return OkResult();
}

void AddStakesCommands(CommandTable& commands) {
    commands.Add<InitializeHighStakesMatchCommand>();
    // Urgent, so that the payment is saved before it is reported to the service.
    commands.Add<DepositTableStakesCommand>(SavePolicy::Urgent);
    commands.Add<ConcludeStakesMatchCommand>();
}

} // namespace game
