#pragma once

#include "state/GrantContext.h"
#include "state/LivePlayer.h"

#include <map>

namespace game {

/// The player, the command and its time, for the functions that execute commands.
struct CommandScope {
    LivePlayer& player;
    const PlayerCommand& command;
    Time now; // the time when the command was enqueued; `player.commandTime` is the time when its batch started

    /// Creates the context that every grant needs: the reason why the command gives or takes something.
    GrantContext CreateContext(GrantContextType reason, StatsProps properties = {}) const {
        return {reason, std::move(properties)};
    }
};

PlayerCommandResult OkResult();
PlayerCommandResult ErrorResult(std::string message);
/// Creates a successful result with a payload, for instance the grants that were applied.
template <class Payload> PlayerCommandResult OkResult(Payload payload) {
    auto result = Wrap<PlayerCommandResult>(std::move(payload));
    result.MergeFrom(OkResult());
    return result;
}

/// Creates a command from its payload. Used by functions such as CreateSetFlagCommand.
template <class Payload> PlayerCommand Command(Payload payload) { return Wrap<PlayerCommand>(std::move(payload)); }

/// When and where the player's record is saved after a command.
enum class SavePolicy {
    Deferred, // saved within ten seconds; like Standard if the command changes a resource
    Standard, // the default: written to the disk some milliseconds later
    /// Also uploaded to the service. The command's result waits until the save is on the disk. If saving fails, the
    /// result is an error.
    Urgent,
    UrgentAndServerOnly, // like Urgent, but a RemoteSimulationManager runs it only on the server
};

/// Maps each type of command to the function that executes it. The function first validates everything, then changes
/// the player.
class CommandTable {
public:
    using Rule = PlayerCommandResult (*)(const PlayerCommand&, CommandScope&);

    /// Registers the function `PlayerCommandResult ExecuteCommand(const Payload&, CommandScope&)` of a feature.
    template <class Payload> void Add(SavePolicy savePolicy = SavePolicy::Standard) {
        Add(
            CaseOf<PlayerCommand, Payload>(),
            [](const PlayerCommand& command, CommandScope& scope) {
                return ExecuteCommand(PayloadOf<Payload>(command), scope);
            },
            savePolicy);
    }
    void Add(const google::protobuf::FieldDescriptor& kind, Rule rule, SavePolicy savePolicy = SavePolicy::Standard);

    bool HasRule(int caseNumber) const { return entries.contains(caseNumber); }
    SavePolicy SavePolicyOf(const PlayerCommand& command) const;
    /// Executes a command. Throws std::logic_error if no function is registered for its type.
    PlayerCommandResult Execute(const PlayerCommand& command, CommandScope& scope) const;

private:
    struct Entry {
        Rule execute;
        SavePolicy savePolicy;
    };
    const Entry& Find(const PlayerCommand& command) const;

    std::map<int, Entry> entries;
};

/// Creates a command that changes nothing. Enqueue it to save the player's record after changing it outside a command.
PlayerCommand CreateDummyCommand();
void AddDummyCommand(CommandTable& commands);

} // namespace game
