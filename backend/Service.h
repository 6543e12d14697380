#pragma once

#include "backend/Api.h"
#include "backend/ComputerMembers.h"
#include "backend/Publication.h"
#include "backend/Trouble.h"

namespace backend {

struct Request {
    std::string_view method, target, body;
    std::string_view signature; ///< the header "Session-Id"
    std::string_view session;   ///< the header "Storage-Session", of who writes something
    std::string_view home;      ///< the header "Home", in which the web server tells from where it comes
};

struct Reply {
    int status = 200;
    std::string body;
    std::string type = "application/json";
    std::chrono::milliseconds late{0}; ///< how long it takes, in a trial
    /// The next step of what takes a while, until one of them gives the answer. Others are answered in between. It
    /// still reads the request.
    std::function<Reply()> next;
};

/// Answers requests, one after the other; each is one transaction.
class Service {
public:
    explicit Service(Settings settings);

    Reply Handle(const Request& request);
    /// All steps at once.
    static Reply Finished(Reply reply);
    World& GetWorld() { return world; }

    /// For trials: {"ClockOffset": 3600}, {"Discovery": {members that change}}, {"Trouble": 20, "Seed": 1} for so many
    /// requests in a hundred, or {"Fail": "Social/Init", "Times": 2, "Status": 503, "Body": ""}. With {"Breakdown": 3}
    /// the next three requests are well and all others have this "Status" and "Body", or, without them, their answer
    /// "Late" by so many milliseconds.
    void RunScript(const json::object& script);

    std::vector<std::string> ActionNames() const;

    /// Called each minute: lets computer players live.
    void LiveOn();

    /// Called each second: reminds players of their turns, forgets what is too old to be repeated, and clears old
    /// matches, for some milliseconds. So nobody waits longer the more were ever played.
    void ClearSome();

    /// Called each second. Where that was not so, the service was away, or the device's clock was put right: no match
    /// runs out by that. Damaged data are mended here.
    void StayAwake();

private:
    /// Whom every player expects to find.
    void AddCompany();
    Reply Route(const Request& request);
    /// What fails is logged, and answered so that it is asked again.
    Reply Answered(std::string_view target, const std::function<Reply()>& answer);
    Reply Discover(Id app);
    Reply HandleBlob(const Request& request, std::string_view path);
    Reply Publish(std::string_view path) const;
    Reply Act(const Request& request, std::string_view path, std::string_view query);
    Answer Perform(const Action& action, Call& call, std::string_view digest);
    /// Step after step, as long as there is more to do and nobody has to wait for it.
    void DoSome(std::string_view name, const std::function<bool()>& step);
    /// One duty that fails keeps no other from its work, and nobody from the service.
    void Try(std::string_view name, const std::function<void()>& duty);

    World world;
    Actions actions;
    ComputerMembers computerMembers{world, actions};
    Publication published;
    struct Failure {
        Id times = 0, status = 0;
        std::string body;
        bool isDone = false; // only the answer is lost
    };
    struct Breakdown {
        Id after = 0, status = 0, late = 0;
        std::string body;
    };
    std::map<std::string, Failure, std::less<>> failures; ///< by action; ordered by a trial
    std::optional<Breakdown> breakdown;                   ///< of everything; the same
    Trouble trouble;                                      ///< the same
    Id awakeAt = 0, notesAt = 0;
    bool hasSaidThatItIsFull = false;                  ///< within the last minute
    Id answers = Id(std::random_device()() / 2) << 32; ///< since it began: answers may overtake each other
    Id lastCleared = 0, clearsFrom = 0;                ///< a match, and the time at which the next round begins
};

} // namespace backend
