#include "economy/piggy_bank/PiggyBank.h"

#include "state/Grants.h"
#include "state/PlayerActions.h"
#include "state/Requirements.h"

namespace game {

namespace {

const EntityTemplate* ChooseBank(const LivePlayer& player, Time now) {
    for (const auto* record : player.Templates().GetEntityTemplatesByTag(EntityTag::PiggyBank)) {
        const auto* content = FindComponent<PiggyBankComponent>(record);
        if (content && CheckRequirements(content->requirements(), player, now)) return record;
    }
    return nullptr;
}

/// Returns the saved state, created if necessary. Null if the player has no bank.
PiggyBankState* PrepareBankState(LivePlayer& player, Time now) {
    const auto bank = GetPiggyBank(player, now);
    if (!bank) return nullptr;
    PiggyBankState& state = *player.record.mutable_piggy_bank_state();
    state.set_etid(bank->Etid);
    return &state;
}

} // namespace

bool PiggyBankContents::IsReminderDue(Time now) const {
    const auto cooldown = std::chrono::seconds(Content->purchase_reminder_cooldown());
    // A reminder further ahead than the cooldown was saved while the clock was wrong, so it counts as due.
    return !NextReminder || *NextReminder <= now || *NextReminder > now + cooldown;
}

Grant PiggyBankContents::PurchasedGrant() const {
    return MakeGrant(ResourceGrant, Content->resource_etid(), std::max(ShownAmount(), Content->purchase_amount()));
}

std::optional<PiggyBankContents> GetPiggyBank(const LivePlayer& player, Time now) {
    const Player& record = player.record;
    const PiggyBankState& state = record.piggy_bank_state();
    int etid = state.etid();
    if (!etid || !FindComponent<PiggyBankComponent>(player, etid)) {
        const auto* chosen = ChooseBank(player, now);
        if (!chosen) return {};
        etid = chosen->entity_template_id();
    }
    PiggyBankContents bank{
        .Content = FindComponent<PiggyBankComponent>(player, etid), .Etid = etid, .Amount = state.amount()};
    if (state.has_next_purchase_reminder_at()) bank.NextReminder = ToTime(state.next_purchase_reminder_at());
    return bank;
}

PlayerCommand CreateFillPiggyBankCommand(int amount) {
    FillPiggyBankCommand payload;
    payload.set_amount(amount);
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const FillPiggyBankCommand& command, CommandScope& scope) {
    if (auto* state = PrepareBankState(scope.player, scope.now)) state->set_amount(state->amount() + command.amount());
    scope.player.Raise(PiggyBankFilledModelEvent());
    return OkResult();
}

PlayerCommand CreateResetPiggyBankCommand() { return Command(ResetPiggyBankCommand()); }

PlayerCommandResult ExecuteCommand(const ResetPiggyBankCommand&, CommandScope& scope) {
    scope.player.record.clear_piggy_bank_state();
    scope.player.Raise(PiggyBankResetModelEvent());
    return OkResult();
}

PlayerCommand CreateResetPiggyBankReminderCommand() { return Command(ResetPiggyBankReminderCommand()); }

PlayerCommandResult ExecuteCommand(const ResetPiggyBankReminderCommand&, CommandScope& scope) {
    auto* state = PrepareBankState(scope.player, scope.now);
    if (!state) return OkResult();
    const auto& content = *FindComponent<PiggyBankComponent>(scope.player, state->etid());
    const auto cooldown = std::chrono::seconds(content.purchase_reminder_cooldown());
    *state->mutable_next_purchase_reminder_at() = ToTimestamp(scope.now + cooldown);
    return OkResult();
}

void AddPiggyBankCommands(CommandTable& commands) {
    commands.Add<FillPiggyBankCommand>();
    commands.Add<ResetPiggyBankCommand>();
    commands.Add<ResetPiggyBankReminderCommand>();
    MarkAutomatic<ResetPiggyBankReminderCommand>();
}

} // namespace game
