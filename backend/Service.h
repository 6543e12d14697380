#pragma once

#include "backend/Api.h"
#include "backend/BadNetwork.h"
#include "backend/Publication.h"
#include "backend/TeamBots.h"

namespace backend {

struct Request {
    std::string_view method, target, body;
    std::string_view signature;     ///< the header "Session-Id": a hash of the body and a secret salt
    std::string_view session;       ///< the header "Storage-Session" of uploads: the client's session
    std::string_view clientAddress; ///< the header "Home": the client's address, set by the web server
};

struct Reply {
    int status = 200;
    std::string body;
    std::string type = "application/json";
    std::chrono::milliseconds delay{0}; ///< delay before the reply is sent; simulates a slow service in tests
    /// Does the next step of a long request, and returns a new reply. Empty once the reply is complete. The `Request`
    /// must stay valid until then.
    std::function<Reply()> next;
};

/// Answers requests. Long requests are answered in steps, with other requests in between. Each action that changes data
/// is one transaction.
class Service {
public:
    explicit Service(Settings settings);

    Reply Handle(const Request& request);
    /// Runs all remaining steps of a reply, and returns the last one, which is the answer.
    static Reply RunToEnd(Reply reply);
    ServiceContext& GetContext() { return context; }

    /// Simulates problems, for tests. The script may contain these members:
    /// {"ClockOffset": 3600} moves the clock by an hour.
    /// {"Discovery": {...}} replaces settings.
    /// {"Trouble": 20, "Seed": 1} disturbs 20 % of the requests.
    /// {"Fail": "Social/Init", "Times": 2, "Status": 503, "Body": ""} makes the next two requests for this action fail.
    /// {"Breakdown": 3, "Status": 503, "Body": ""} handles three more requests, then answers all others like this.
    /// {"Breakdown": 3, "Late": 500} handles three more requests, then delays all other answers by 500 ms.
    /// {"Recovered": true} ends the breakdown.
    void RunScript(const json::object& script);

    std::vector<std::string> ActionNames() const;

    /// Lets the bots act in their teams and chat. Call this each minute.
    void RunBots();

    /// Sends due turn reminders and deletes old data. Call this each second.
    void RunMaintenance();

    /// Adjusts the deadlines of matches if the service was down, and repairs the database if it is damaged. Call this
    /// each second. Handle() also calls it before each request.
    void HandleDownTime();

private:
    /// Adds the bots and their teams, if they are missing. Then lets the bots catch up on their activity in the teams.
    void AddBotsAndTeams();
    Reply Route(const Request& request);
    /// Returns the reply of `answer`. If `answer` throws, logs the exception and replies with status 500, so that the
    /// client retries.
    Reply CatchErrors(std::string_view target, const std::function<Reply()>& answer);
    Reply Discover(Id app);
    Reply HandleBlob(const Request& request, std::string_view path);
    Reply AnswerFile(std::string_view path) const;
    Reply HandleAction(const Request& request, std::string_view path, std::string_view query);
    Answer PerformAction(const Action& action, Call& call, std::string_view digest);
    /// Repeats `step` until it returns false or 5 ms have passed.
    void RunBriefly(std::string_view name, const std::function<bool()>& step);
    /// Runs a background task and logs its exceptions, so that they stop neither the other tasks nor the service.
    void RunDuty(std::string_view name, const std::function<void()>& duty);

    ServiceContext context;
    Actions actions;
    TeamBots teamBots{context, actions};
    Publication published;
    struct Failure {
        Int times = 0, status = 0;
        std::string body;
        bool performsAction = false; // if true, the action is performed, and only its answer is lost
    };
    struct Breakdown {
        Int remainingRequests = 0, status = 0, delay = 0;
        std::string body;
    };
    std::map<std::string, Failure, std::less<>> failures; ///< failures of single actions, by action; set by RunScript
    std::optional<Breakdown> breakdown;                   ///< simulated failure of all requests, set by RunScript
    BadNetwork badNetwork;                                ///< simulated network, set by RunScript
    Int lastAlive = 0, nextAliveRecord = 0;
    bool hasLoggedFullDisk = false; ///< whether the error about a nearly full disk was logged in the last minute
    /// Number of the latest answer. Each answer contains its number, so that clients can ignore an older answer that
    /// arrives late.
    Int answerNumber = Int(std::random_device()() / 2) << 32;
    Id lastClearedMatch = 0; ///< the last match that ClearOldMatches checked
    /// Earliest time at which ClearOldMatches starts again from the first match.
    Int nextMatchCleanup = 0;
};

} // namespace backend
