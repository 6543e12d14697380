#include "state/Commands.h"

#include "state/PlayerActions.h"

namespace game {

PlayerCommandResult OkResult() {
    PlayerCommandResult result;
    result.set_successful(true);
    *result.mutable_created_on() = ToTimestamp(platform::UtcClock::now());
    return result;
}

PlayerCommandResult ErrorResult(std::string message) {
    PlayerCommandResult result;
    result.set_error_message(std::move(message));
    *result.mutable_created_on() = ToTimestamp(platform::UtcClock::now());
    return result;
}

void CommandTable::Add(const google::protobuf::FieldDescriptor& kind, Rule rule, SavePolicy savePolicy) {
    if (!entries.emplace(kind.number(), Entry{rule, savePolicy}).second)
        throw std::logic_error(kind.name() + " has two rules");
}

const CommandTable::Entry& CommandTable::Find(const PlayerCommand& command) const {
    const auto* field = CurrentCase(command);
    const auto entry = field ? entries.find(field->number()) : entries.end();
    if (entry == entries.end()) throw std::logic_error("no rule for the command " + CaseName(command));
    return entry->second;
}

SavePolicy CommandTable::SavePolicyOf(const PlayerCommand& command) const { return Find(command).savePolicy; }

PlayerCommandResult CommandTable::Execute(const PlayerCommand& command, CommandScope& scope) const {
    return Find(command).execute(command, scope);
}

PlayerCommand CreateDummyCommand() { return Command(DummyCommand()); }
PlayerCommandResult ExecuteCommand(const DummyCommand&, CommandScope&) { return OkResult(); }
void AddDummyCommand(CommandTable& commands) {
    commands.Add<DummyCommand>();
    MarkAutomatic<DummyCommand>();
}

} // namespace game
