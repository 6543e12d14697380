#pragma once

#include "backend/Api.h"

namespace backend {

/// Computer players in teams, so that nobody is alone in his: they found teams, join, ask for help and give it. They
/// act as people do and are held to the same rules. What was due while the service was closed is made up for.
class ComputerMembers {
public:
    ComputerMembers(World& world, const Actions& actions) : world(world), actions(actions) {}

    /// Once in the life of the data.
    void FoundTeams();
    /// From time to time.
    void Live();

private:
    /// Belongs to the change that is open.
    bool Try(Id computer, std::string_view action, const json::object& body);
    /// A change of its own.
    void Act(Id computer, std::string_view action, const json::object& body);
    void AppointOfficers();
    void JoinNewTeams();
    void LeaveDesertedTeams(Id since);
    void AnswerJoinRequests();
    void AskForHelp();
    void Help();
    std::vector<Id> FindFree(Id count);

    World& world;
    const Actions& actions;
};

} // namespace backend
