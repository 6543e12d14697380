#include "backend/Service.h"

#include "backend/Accounts.h"
#include "backend/Blobs.h"
#include "backend/BotChat.h"
#include "backend/Bots.h"
#include "backend/Events.h"
#include "backend/Leagues.h"
#include "backend/LevelCreation.h"
#include "backend/LinksAndCodes.h"
#include "backend/Matches.h"
#include "backend/MatchRecord.h"
#include "backend/Pairing.h"
#include "backend/Participants.h"
#include "backend/Profiles.h"
#include "backend/Rewarded.h"
#include "backend/SocialNetwork.h"
#include "backend/Standings.h"
#include "backend/Teams.h"
#include "backend/Tokens.h"
#include "backend/Turns.h"

namespace backend {

namespace {

constexpr std::size_t actionLimit = 1 << 20, sharedBlobLimit = 512 << 10, ownBlobLimit = 16 << 20;
/// Disk space, in bytes, that a public service reserves for matches. If less is free, the service refuses new saves and
/// saves that have grown.
constexpr std::uintmax_t spaceForMatches = 512 << 20;
constexpr Int requestKeepTime = 24 * 60 * 60, maxTickGap = 10; // seconds

Reply RefusalReply(Refusal reason) {
    return {.body = fmt::format(R"({{"Successful":false,"ErrorCode":{}}})", int(reason))};
}

std::string_view QueryValue(std::string_view query, std::string_view name) {
    for (const auto part : std::views::split(query, '&')) {
        const std::string_view entry(part.begin(), part.end());
        if (const auto sign = entry.find('='); sign != std::string_view::npos && entry.substr(0, sign) == name)
            return entry.substr(sign + 1);
    }
    return {};
}

/// Copies the members of `changes`. Nested objects are merged, not replaced.
void Merge(const json::object& changes, json::object& into) {
    for (const auto& [name, value] : changes)
        if (json::value& old = into[name]; old.is_object() && value.is_object())
            Merge(value.get_object(), old.get_object());
        else
            old = value;
}

bool IsDeleted(ServiceContext& context, Id player) {
    return context.data
        .Find<bool>("SELECT a.deleted <> 0 FROM player p JOIN account a ON a.id = p.account WHERE p.id = ?", player)
        .value_or(true);
}

/// Corrects the timestamps after the clock was set back by `ahead` seconds. Subtracts this time from all timestamps
/// that now lie in the future.
void MoveTimestampsBack(Database& data, Int now, Int ahead) {
    constexpr std::pair<const char*, const char*> timestampColumns[] = {
        {"match", "created"},       {"match", "last_move"}, {"player", "seen"},        {"install", "at"},
        {"team", "created"},        {"team", "renamed"},    {"team_member", "joined"}, {"team_waiting", "at"},
        {"help_request", "posted"}, {"help_click", "at"}};
    for (const auto& [table, column] : timestampColumns)
        data.Run(fmt::format("UPDATE {0} SET {1} = {1} - ? WHERE {1} > ?", table, column), ahead, now);
}

/// Builds a key such as "Social/Match/PassTurn" from the path and the query parameters whose names end in "Action".
std::string ActionKey(std::string_view path, std::string_view query) {
    path.remove_prefix(1);
    std::string key(path == "SocialCompressed" ? "Social" : path);
    for (const auto part : std::views::split(query, '&')) {
        const std::string_view entry(part.begin(), part.end());
        const auto sign = entry.find('=');
        if (sign != std::string_view::npos && entry.substr(0, sign).ends_with("Action"))
            key.append("/").append(entry.substr(sign + 1));
    }
    return key;
}

/// Returns a reply that is computed in steps, so that the service can handle other requests in between. Each step calls
/// `step`, until it returns the finished reply.
Reply InSteps(const std::function<std::optional<Reply>()>& step) {
    return {.next = [step] {
        auto reply = step();
        return reply ? std::move(*reply) : InSteps(step);
    }};
}

/// Thrown if a request would exceed the storage that its client's IP address may use per day. The client retries later.
struct QuotaExceeded {};

/// MD5 of the sample secrets. A public service must not use these secrets, since anyone can read them in the source
/// code.
constexpr std::string_view sampleSecretDigests[] = {"B2F1085976A80951E69841C0F9F9AEC3",
                                                    "093E7A1CF514CCE76C00F73FB416C8EF"};

/// Checks the settings of a service that has a public name. Throws if the name is invalid, if the service uses the
/// sample secrets, or if it is a trial, which accepts any login.
Settings CheckPublicSettings(Settings settings) {
    const std::string& name = settings.publicName;
    if (name.empty()) return settings;
    if (!std::ranges::all_of(name, [](unsigned char c) { return std::isalnum(c) || c == '.' || c == '-' || c == ':'; }))
        throw std::runtime_error(fmt::format("{} is not a valid public host name such as play.example.org", name));
    if (settings.isTrial) throw std::runtime_error("a trial service accepts any login and must not have a public name");
    for (const std::string& secret : {settings.signingSalt, settings.helpSalt})
        if (std::ranges::find(sampleSecretDigests, Md5(secret)) != std::end(sampleSecretDigests))
            throw std::runtime_error("a public service must not use the sample secrets of the source code");
    return settings;
}

} // namespace

Service::Service(Settings settings) : context(CheckPublicSettings(std::move(settings))) {
    AddAccountActions(actions);
    AddStorageActions(actions);
    AddProfileActions(actions);
    AddSocialNetworkActions(actions);
    AddLinkAndCodeActions(actions);
    AddMatchActions(actions);
    AddPairingActions(actions);
    AddTurnActions(actions);
    AddParticipantActions(actions);
    AddStandingsActions(actions);
    AddLeagueActions(actions);
    AddEventActions(actions);
    AddTeamActions(actions);
    AddLevelActions(actions);
    if (!context.settings.rewarded.empty()) AddRewardedActions(actions);
    AddBotsAndTeams();
    HandleDownTime();
    if (!context.settings.content.empty()) published = ReadPublication(context.settings.content);
}

void Service::AddBotsAndTeams() {
    AddBots(context.data);
    // Lets the bots catch up on what was due during the down time, before the first player connects.
    RunDuty("creating the initial teams", [&] { teamBots.CreateInitialTeams(); });
    RunDuty("bot activity in teams", [&] { teamBots.ActInTeams(); });
    context.DropNotifications();
}

void Service::HandleDownTime() {
    if (context.data.HasFoundDamage())
        RunDuty("repairing the database", [&] {
            context.data.Reopen();
            context.RestoreSigningKey();
            AddBotsAndTeams();
        });
    const Int now = ServiceContext::DeviceNow();
    const bool isFirstCall = lastAlive == 0;
    const bool wasDown = std::abs(now - std::exchange(lastAlive, now)) > maxTickGap;
    if (!wasDown && now < nextAliveRecord) return;
    nextAliveRecord = now + minute;
    // If the service was down, first moves the deadlines of matches by the down time. Then stores the current time,
    // from which the next down time is calculated.
    RunDuty("recording the service's uptime", [&] {
        Database::Transaction transaction(context.data);
        const Int timeGap =
            now - context.data.Find<Int>("SELECT value FROM setting WHERE name = 'awake'").value_or(now);
        if (wasDown || std::abs(timeGap) > 2 * minute) {
            // An on-demand service stops when no client is connected. This down time does not extend the deadlines of
            // matches.
            const bool keepsDeadlines = isFirstCall && timeGap > 0 && context.settings.isOnDemand;
            ExtendDeadlines(context.data, context.Now(), keepsDeadlines ? 0 : timeGap);
            if (timeGap < 0) MoveTimestampsBack(context.data, context.Now(), -timeGap);
        }
        const Int downTime = context.downTime + (std::abs(timeGap) > hour ? timeGap : 0);
        // Reads the clock again. With millions of matches, ExtendDeadlines takes a minute, which must not count as down
        // time.
        context.data.Run("INSERT OR REPLACE INTO setting (name, value) VALUES ('awake', ?), ('away', ?)",
                         std::to_string(ServiceContext::DeviceNow()), std::to_string(downTime));
        transaction.Commit();
        context.downTime = downTime;
    });
    lastAlive = ServiceContext::DeviceNow();
}

Reply Service::Handle(const Request& request) {
    // If the computer was asleep, a request can arrive before the periodic update has handled the down time.
    HandleDownTime();
    const bool isScript = request.target.starts_with("/Script");
    const auto answer = [this](const Request& asked) {
        return CatchErrors(asked.target, [&] { return Route(asked); });
    };
    if (breakdown && !isScript && breakdown->remainingRequests-- <= 0) {
        Reply reply = breakdown->status ? Reply{int(breakdown->status), breakdown->body} : RunToEnd(answer(request));
        reply.delay = std::chrono::milliseconds(breakdown->delay);
        return reply;
    }
    if (!badNetwork.IsActive() || isScript) return answer(request);
    const auto reply = std::make_shared<Reply>();
    const bool arrives = badNetwork.Transmit(
        [answer, reply, method = std::string(request.method), target = std::string(request.target),
         body = std::string(request.body), signature = std::string(request.signature),
         session = std::string(request.session), clientAddress = std::string(request.clientAddress)] {
            *reply = RunToEnd(answer({method, target, body, signature, session, clientAddress}));
        });
    return arrives ? std::move(*reply) : Reply{.status = 503};
}

Reply Service::CatchErrors(std::string_view target, const std::function<Reply()>& answer) {
    try {
        Reply reply = answer();
        if (reply.next) reply.next = [this, target, next = std::move(reply.next)] { return CatchErrors(target, next); };
        return reply;
    } catch (const std::exception& error) { // such as a full disk
        spdlog::error("{} failed: {}", target.substr(0, target.find('?')), error.what());
        context.DropNotifications();
        return {.status = 500};
    }
}

Reply Service::RunToEnd(Reply reply) {
    while (reply.next) reply = reply.next();
    return reply;
}

Reply Service::Route(const Request& request) {
    const auto end = std::min(request.target.find('?'), request.target.size());
    const std::string_view path = request.target.substr(0, end);
    const std::string_view query = request.target.substr(std::min(end + 1, request.target.size()));
    if (path == "/Discover") {
        const std::string_view app = QueryValue(query, "AppId");
        Int number = 0;
        std::from_chars(app.data(), app.data() + app.size(), number);
        return Discover(number);
    }
    if (path.starts_with("/Blob/")) return HandleBlob(request, path);
    if (path == "/Script" && context.settings.isTrial) {
        RunScript(json::parse(json::string_view(request.body.data(), request.body.size())).as_object());
        return {};
    }
    return request.method == "POST" ? HandleAction(request, path, query) : AnswerFile(path);
}

Reply Service::Discover(Id app) {
    json::object answer = context.settings.discovery;
    answer["currentTimeNano"] = fmt::format("{}000000000", context.Now());
    answer.insert({{"fullCatalog", {{"products", json::object()}}},
                   {"geoIpInformation", {{"countryIso", "US"}}},
                   {"appDetails", json::object()}});
    json::object& details = answer["appDetails"].as_object();
    details.insert({{"appId", app}, {"productId", app}, {"appConfiguration", json::object()}});
    json::object& configuration = details["appConfiguration"].as_object();
    configuration.insert({{"extra", {{"DisableSocialCompression", "true"}}}});
    // `cdnUrl` tells clients where to download the files that the service publishes. It is omitted if there are none.
    if (!published.files.empty())
        Merge({{"cdnUrl", context.address},
               {"Android", {{"defaultManifestVersion", published.version}, {"manifestVersionMap", nullptr}}}},
              configuration);
    return {.body = json::serialize(answer)};
}

Reply Service::HandleBlob(const Request& request, std::string_view path) {
    const auto query = request.target.substr(std::min(path.size() + 1, request.target.size()));
    const auto requestedBlob = ParseBlobPath(path);
    const bool isWriting = request.method == "PUT", isBoard = requestedBlob && requestedBlob->name == "MatchState";
    const Id player = !requestedBlob ? 0 : isBoard ? std::atoll(requestedBlob->id.c_str()) : requestedBlob->owner;
    // Rejects invalid paths and the files of deleted accounts. The signature alone is not enough, because the signed
    // URLs of a deleted account are still valid.
    if (!requestedBlob || (!isBoard && IsDeleted(context, player))) return {.status = 403};
    // Rejects uploads from a session that has ended. Checks this before the signature, because a client with an ended
    // session needs status 409 to learn the reason. Older clients send no session.
    const auto mayWrite = [this, player, session = std::string(request.session)] {
        return session.empty() || IsCurrentSession(context, player, session);
    };
    if (isWriting && !mayWrite()) return {.status = 409};
    auto blob =
        VerifyBlobUrl(context, request.method, path, QueryValue(query, "expires"), QueryValue(query, "signature"));
    if (blob && isBoard) blob = FindBoardBlob(context, *blob, isWriting);
    if (!blob) return {.status = 403};
    if (isWriting) {
        const bool isForOthers = isBoard || blob->name == "ProfilePicture";
        if (request.body.size() > (isForOthers ? sharedBlobLimit : ownBlobLimit)) return {.status = 413};
        if (const Int growth = StorageGrowth(context, *blob, request.body.size()); growth > 0) {
            std::error_code error;
            const auto freeSpace = std::filesystem::space(context.settings.folder, error).available;
            const bool isPublic = !context.settings.publicName.empty();
            const bool isNearlyFull = isPublic && !isBoard && !error && freeSpace < spaceForMatches;
            if (isNearlyFull && !std::exchange(hasLoggedFullDisk, true))
                spdlog::error("rejecting new accounts and larger saves: the disk is nearly full");
            if (isNearlyFull || !context.TakeStorageQuota(request.clientAddress, growth, !isBoard))
                return {.status = 507};
        }
        const auto writer = std::make_shared<BlobWriter>(context, *blob, request.body);
        return InSteps([writer, mayWrite]() -> std::optional<Reply> {
            if (writer->WriteNext()) return {};
            if (!mayWrite()) return Reply{.status = 409}; // another device has taken over the session meanwhile
            writer->Commit();
            return Reply();
        });
    }
    const auto reader = std::make_shared<BlobReader>(context, *blob);
    return InSteps([reader]() -> std::optional<Reply> {
        if (reader->ReadNext()) return {};
        return reader->bytes ? Reply{.body = std::move(*reader->bytes), .type = "application/binary"}
                             : Reply{.status = 403};
    });
}

Reply Service::AnswerFile(std::string_view path) const {
    const auto found = published.files.find(path);
    if (found == published.files.end()) return {.status = 404};
    return {.body = found->second, .type = "application/octet-stream"};
}

void Service::RunScript(const json::object& script) {
    if (script.contains("ClockOffset")) context.clockOffset = NumberOf(script, "ClockOffset");
    if (const json::value* discovery = script.if_contains("Discovery"))
        Merge(discovery->as_object(), context.settings.discovery);
    if (script.contains("Trouble"))
        badNetwork = BadNetwork(std::uint32_t(NumberOf(script, "Seed")), unsigned(NumberOf(script, "Trouble")));
    if (script.contains("Breakdown"))
        breakdown = Breakdown{NumberOf(script, "Breakdown"), NumberOf(script, "Status"), NumberOf(script, "Late"),
                              TextOf(script, "Body")};
    if (FlagOf(script, "Recovered")) breakdown.reset();
    if (const std::string action = TextOf(script, "Fail"); !action.empty())
        failures[action] = {NumberOf(script, "Times"), NumberOf(script, "Status"), TextOf(script, "Body"),
                            FlagOf(script, "IsDone")};
}

Reply Service::HandleAction(const Request& request, std::string_view path, std::string_view query) {
    if (request.body.size() > actionLimit) return {.status = 413};
    const std::string key = path.empty() ? "" : ActionKey(path, query);
    const auto action = actions.find(key);
    if (action == actions.end()) return RefusalReply(Refusal::Unknown);
    if (const auto failing = failures.find(key); failing != failures.end() && failing->second.times > 0) {
        Failure& failure = failing->second;
        const Int remainingTimes = std::exchange(failure.times, 0) - 1;
        if (failure.performsAction) HandleAction(request, path, query);
        failure.times = remainingTimes;
        return {.status = int(failure.status), .body = failure.body};
    }
    const std::string& salt = context.settings.signingSalt;
    const bool isSigned = key.starts_with("Social/") || key.starts_with("Link") || key.starts_with("Rewarded/");
    if (isSigned && !salt.empty() && !AreEqual(Md5(fmt::format("{}:{}", request.body, salt)), request.signature))
        return RefusalReply(Refusal::Unknown);

    const json::value body = ParseUntrustedJson(request.body);
    if (!body.is_object()) return RefusalReply(Refusal::Unknown);
    Call call{.context = context, .body = body.get_object(), .clientAddress = request.clientAddress};
    call.app = std::max(call.Number("AppId"), call.Number("appId"));

    Answer answer = Refuse(Refusal::Unknown);
    try {
        // Clients repeat requests whose response was lost. PerformAction recognises a repeated request by a hash, and
        // makes the change only once. The hash covers the whole request. For matches, it covers the "TryId" instead,
        // because the rest may differ between the attempts.
        const std::string id = key.starts_with("Social/Match/") ? call.Text("TryId") : "";
        answer = PerformAction(action->second, call,
                               Sha256(id.empty() ? fmt::format("{}\n{}", request.target, request.body)
                                                 : fmt::format("{}\n{}\n{}", key, call.Text("GameSessionToken"), id)));
    } catch (const QuotaExceeded&) {
        context.DropNotifications();
        return {.status = 507};
    } catch (const std::exception& error) { // status 500 makes the client retry, unlike a refusal
        spdlog::error("{} failed: {}", key, error.what());
        context.DropNotifications();
        return {.status = 500};
    }
    if (!answer) {
        context.DropNotifications();
        return RefusalReply(answer.error());
    }
    context.SendNotifications();
    // An action may set "Successful" itself.
    if (!answer->contains("Successful")) answer->emplace("Successful", true);
    answer->emplace("ErrorCode", 0);
    answer->emplace("AnswerNumber", ++answerNumber);
    return {.body = ToJson(*answer)};
}

Answer Service::PerformAction(const Action& action, Call& call, std::string_view digest) {
    const bool isRemembered = action.change && !action.runsOnRetry;
    std::optional<Database::Transaction> transaction;
    if (action.change) transaction.emplace(context.data);
    const Int sizeBefore = transaction ? context.data.Size() : 0;
    std::optional<Id> changedId;
    if (isRemembered) changedId = context.data.Find<Id>("SELECT made FROM done WHERE digest = ?", digest);

    const std::string accountToken = call.Text("UserSessionToken");
    const auto caller =
        IdentifyCaller(context, action.needs, accountToken.empty() ? call.Text("sessionToken") : accountToken,
                       call.Text("GameSessionToken"));
    // Clients repeat the deletion of an account if the first response was lost. The deletion has made their tokens
    // invalid, so the repeated request succeeds without them.
    if (!caller && changedId && caller.error() == Refusal::AccountDeleted) return json::object();
    if (!caller) return Refuse(caller.error());
    call.caller = *caller;

    if (action.change && !changedId) {
        const ChangeResult result = action.change(call);
        if (!result) return Refuse(result.error());
        changedId = *result;
        if (isRemembered)
            context.data.Run("INSERT INTO done (digest, made, at) VALUES (?, ?, ?)", digest, *changedId,
                             context.UptimeClock());
    }
    Answer answer = action.answer(call, changedId.value_or(0));
    if (!transaction || !answer) return answer;
    if (!context.TakeStorageQuota(call.clientAddress, context.data.Size() - sizeBefore)) throw QuotaExceeded();
    transaction->Commit();
    return answer;
}

std::vector<std::string> Service::ActionNames() const {
    std::vector<std::string> names;
    for (const auto& [name, action] : actions) names.push_back(name);
    return names;
}

void Service::RunBots() {
    hasLoggedFullDisk = false;
    const std::pair<const char*, std::function<void()>> duties[] = {
        {"bot activity in teams", [&] { teamBots.ActInTeams(); }},
        {"bot chat in teams", [&] { PostBotMessages(context); }}};
    for (const auto& [name, duty] : duties)
        RunDuty(name, [&] {
            duty();
            context.SendNotifications();
        });
}

void Service::RunMaintenance() {
    RunBriefly("deleting old requests", [&] {
        return context.data.Run("DELETE FROM done WHERE digest IN (SELECT digest FROM done WHERE at < ? LIMIT 10)",
                                context.UptimeClock() - requestKeepTime) > 0;
    });
    RunBriefly("sending reminders", [&] {
        const bool hasMore = SendReminders(context);
        context.SendNotifications();
        return hasMore;
    });
    RunBriefly("overwriting free storage", [&] { return WipeFreePiece(context); });
    if (!lastClearedMatch && ServiceContext::DeviceNow() < nextMatchCleanup) return;
    nextMatchCleanup = ServiceContext::DeviceNow() + day;
    RunBriefly("clearing old matches", [&] {
        lastClearedMatch = ClearOldMatches(context, std::exchange(lastClearedMatch, 0));
        return lastClearedMatch > 0;
    });
}

void Service::RunBriefly(std::string_view name, const std::function<bool()>& step) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(5);
    RunDuty(name, [&] {
        while (step() && std::chrono::steady_clock::now() < end) {
        }
    });
}

void Service::RunDuty(std::string_view name, const std::function<void()>& duty) {
    try {
        duty();
    } catch (const std::exception& error) {
        spdlog::error("{} failed: {}", name, error.what());
        context.DropNotifications();
    }
}

} // namespace backend
