#pragma once

#include "state/GrantContext.h"
#include "state/LivePlayer.h"

#include <map>

namespace game {

/// Everything a command's rule needs besides its payload.
struct CommandScope {
    LivePlayer& player;
    const PlayerCommand& command;
    Time now; // when the command was enqueued; player.commandTime is when its batch started

    /// Creates the context that tells every grant why the command gives or takes something.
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

/// Creates a command from its payload. Every CreateXCommand function ends with `return Command(payload);`.
template <class Payload> PlayerCommand Command(Payload payload) { return Wrap<PlayerCommand>(std::move(payload)); }

/// How a command is saved. By default it is on the disk some milliseconds later, and its result does not wait for that.
enum class SavePolicy {
    Deferred,            // may be lost in a crash: saved within ten seconds, or at once if it changes a resource
    Standard,            // the default
    Urgent,              // also saved in the cloud; the result waits for the disk, and is an error if that fails
    UrgentAndServerOnly, // like Urgent, but RemoteSimulationManager runs it only on the server
};

/// The rule of each kind of command. A rule checks everything first, then changes the player.
class CommandTable {
public:
    using Rule = PlayerCommandResult (*)(const PlayerCommand&, CommandScope&);

    /// Registers the feature's `PlayerCommandResult ExecuteCommand(const Payload&, CommandScope&)`.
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
    /// Throws std::logic_error for a command without a rule.
    PlayerCommandResult Execute(const PlayerCommand& command, CommandScope& scope) const;

private:
    struct Entry {
        Rule execute;
        SavePolicy savePolicy;
    };
    const Entry& Find(const PlayerCommand& command) const;

    std::map<int, Entry> entries;
};

/// Creates a command that changes nothing. Enqueue it after changing the player outside a command, to trigger a save.
PlayerCommand CreateDummyCommand();
void AddDummyCommand(CommandTable& commands);

} // namespace game
