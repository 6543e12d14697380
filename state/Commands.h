#pragma once

#include "state/GrantContext.h"
#include "state/LivePlayer.h"

#include <map>

namespace game {

/// Everything a command's rule needs besides its payload.
struct CommandScope {
    LivePlayer& player;
    const PlayerCommand& command;
    Time now; // when the command was enqueued; player.commandTime is its batch's

    /// Why the command gives or takes something, handed on to every grant.
    GrantContext Because(GrantContextType reason, StatsProps properties = {}) const {
        return {reason, std::move(properties)};
    }
};

PlayerCommandResult OkResult();
PlayerCommandResult ErrorResult(std::string message);
/// A success that tells its caller more, for instance which grants it applied.
template <class Payload> PlayerCommandResult OkResult(Payload payload) {
    auto result = Wrap<PlayerCommandResult>(std::move(payload));
    result.MergeFrom(OkResult());
    return result;
}

/// `return Command(payload);` ends every CreateXCommand function.
template <class Payload> PlayerCommand Command(Payload payload) { return Wrap<PlayerCommand>(std::move(payload)); }

/// What a command does is on the disk some milliseconds later, wherever the game is killed, and its answer does not
/// wait for that. Two kinds differ.
enum class CommandMark {
    Counted,             // may be lost with the last ten seconds, unless somebody is paid: nobody would miss it, or a
                         // later command holds it too
    Kept,                // all others
    Urgent,              // saved in the cloud as well; its answer waits, and is a success only if the disk has it
    UrgentAndServerOnly, // the same; a server that executes commands keeps it from the device
};

/// The rule of each kind of command. A rule checks everything first, then changes the player.
class CommandTable {
public:
    using Rule = PlayerCommandResult (*)(const PlayerCommand&, CommandScope&);

    /// Calls `PlayerCommandResult ExecuteCommand(const Payload&, CommandScope&)`, which stands beside the feature's
    /// rules.
    template <class Payload> void Add(CommandMark mark = CommandMark::Kept) {
        Add(
            CaseOf<PlayerCommand, Payload>(),
            [](const PlayerCommand& command, CommandScope& scope) {
                return ExecuteCommand(PayloadOf<Payload>(command), scope);
            },
            mark);
    }
    void Add(const google::protobuf::FieldDescriptor& kind, Rule rule, CommandMark mark = CommandMark::Kept);

    bool HasRule(int caseNumber) const { return entries.contains(caseNumber); }
    CommandMark MarkOf(const PlayerCommand& command) const;
    /// Throws for a command without a rule: a fault of ours, never the player's.
    PlayerCommandResult Execute(const PlayerCommand& command, CommandScope& scope) const;

private:
    struct Entry {
        Rule execute;
        CommandMark mark;
    };
    const Entry& Find(const PlayerCommand& command) const;

    std::map<int, Entry> entries;
};

/// Changes nothing. Enqueued after something has changed the player outside any command, so that it is saved.
PlayerCommand CreateDummyCommand();
void AddDummyCommand(CommandTable& commands);

} // namespace game
