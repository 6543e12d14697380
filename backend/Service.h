#pragma once

#include "backend/Api.h"
#include "backend/BadNetwork.h"
#include "backend/Publication.h"
#include "backend/TeamBots.h"

namespace backend {

struct Request {
    std::string_view method, target, body;
    std::string_view signature;     ///< the header "Session-Id"
    std::string_view session;       ///< the header "Storage-Session", which uploads carry
    std::string_view clientAddress; ///< the header "Home": the client's address, set by the web server
};

struct Reply {
    int status = 200;
    std::string body;
    std::string type = "application/json";
    std::chrono::milliseconds delay{0}; ///< artificial delay, in trials
    /// The next step of a long request. The reply without a next step is the answer. Other requests are handled between
    /// the steps. The request must stay valid until the last one.
    std::function<Reply()> next;
};

/// Answers requests, one after the other. Each action is one transaction.
class Service {
public:
    explicit Service(Settings settings);

    Reply Handle(const Request& request);
    /// Runs all remaining steps at once.
    static Reply RunToEnd(Reply reply);
    ServiceContext& GetContext() { return context; }

    /// Changes the service's behaviour in trials. {"ClockOffset": 3600} moves the clock, {"Discovery": {...}} replaces
    /// settings, {"Trouble": 20, "Seed": 1} disturbs 20 % of the requests, and {"Fail": "Social/Init", "Times": 2,
    /// "Status": 503, "Body": ""} fails an action. {"Breakdown": 3} answers three more requests normally, and all
    /// others with "Status" and "Body", or, without these, "Late" milliseconds late.
    void RunScript(const json::object& script);

    std::vector<std::string> ActionNames() const;

    /// Called each minute: computer players act in their teams and chat.
    void RunBots();

    /// Called each second: sends turn reminders, and deletes old records of requests, old matches and the contents of
    /// free pieces. Each duty takes a few milliseconds at a time, however much is due.
    void RunMaintenance();

    /// Called each second and before each request. A gap of more than ten seconds means that the service was down or
    /// the clock was set. Deadlines of open matches then move by this time, unless an on-demand service was stopped.
    /// Also repairs damaged data.
    void HandleDownTime();

private:
    /// Adds the computer players and their teams, if they are missing, and lets them act.
    void AddBotsAndTeams();
    Reply Route(const Request& request);
    /// Logs an exception and answers 500, so that the client retries.
    Reply CatchErrors(std::string_view target, const std::function<Reply()>& answer);
    Reply Discover(Id app);
    Reply HandleBlob(const Request& request, std::string_view path);
    Reply AnswerFile(std::string_view path) const;
    Reply HandleAction(const Request& request, std::string_view path, std::string_view query);
    Answer PerformAction(const Action& action, Call& call, std::string_view digest);
    /// Repeats `step` while it returns true, for at most 5 ms.
    void RunBriefly(std::string_view name, const std::function<bool()>& step);
    /// Logs exceptions: one failing duty stops neither the others nor the service.
    void RunDuty(std::string_view name, const std::function<void()>& duty);

    ServiceContext context;
    Actions actions;
    TeamBots teamBots{context, actions};
    Publication published;
    struct Failure {
        Int times = 0, status = 0;
        std::string body;
        bool performsAction = false; // performs the action, but loses the answer
    };
    struct Breakdown {
        Int remainingRequests = 0, status = 0, delay = 0;
        std::string body;
    };
    std::map<std::string, Failure, std::less<>> failures; ///< actions that RunScript makes fail; key: action
    std::optional<Breakdown> breakdown;                   ///< failure of all requests, set by RunScript
    BadNetwork badNetwork;                                ///< simulated network, set by RunScript
    Int lastAlive = 0, nextAliveRecord = 0;
    bool hasLoggedFullDisk = false; ///< a full disk was logged within the last minute
    /// Number of the last answer; clients use it, as answers may overtake each other.
    Int answerNumber = Int(std::random_device()() / 2) << 32;
    Id lastClearedMatch = 0; ///< the last match that ClearOldMatches checked
    /// Time at which ClearOldMatches starts again with the first match.
    Int nextMatchCleanup = 0;
};

} // namespace backend
