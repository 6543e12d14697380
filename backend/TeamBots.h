#pragma once

#include "backend/Api.h"

namespace backend {

class TeamBots {
public:
    TeamBots(ServiceContext& context, const Actions& actions) : context(context), actions(actions) {}

    /// Creates the teams of the bots, unless an earlier start of the service has already done so.
    void CreateInitialTeams();
    /// Lets the bots join new teams, answer join requests, ask for help and help other members. Called each minute.
    void ActInTeams();

private:
    /// Performs an action in the open transaction. Returns false if it is refused.
    bool Perform(Id bot, std::string_view action, const json::object& body);
    /// Performs an action in a transaction of its own.
    void PerformInTransaction(Id bot, std::string_view action, const json::object& body);
    void AppointOfficers();
    void JoinNewTeams();
    void LeaveDesertedTeams(Int activeSince);
    void AnswerJoinRequests();
    void AskForHelp();
    void AnswerHelpRequests();
    std::vector<Id> FindBotsWithoutTeam(Int count);

    ServiceContext& context;
    const Actions& actions;
};

} // namespace backend
