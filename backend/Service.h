#pragma once

#include "backend/Api.h"

namespace backend {

struct Request {
    std::string_view method, target, body;
    std::string_view signature; ///< the header "Session-Id"
};

struct Reply {
    int status = 200;
    std::string body;
    std::string type = "application/json";
};

/// Answers requests, one after the other; each is one transaction.
class Service {
public:
    explicit Service(Settings settings);

    Reply Handle(const Request& request);
    World& GetWorld() { return world; }

    /// Forgets what is too old to be repeated and reminds players of their turns. For the server's timer.
    void Clean();

private:
    Reply Discover(Id app);
    Reply HandleBlob(const Request& request, std::string_view path);
    Reply Publish(std::string_view path) const;
    Reply RunScript(const Request& request);
    Reply Act(const Request& request, std::string_view path, std::string_view query);
    Answer Perform(const Action& action, Call& call, std::string_view digest);

    World world;
    Actions actions;
    std::map<std::string, std::filesystem::path, std::less<>> published;
    std::map<std::string, Id, std::less<>> failures; ///< how often a trial lets which action fail
};

} // namespace backend
