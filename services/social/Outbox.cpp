#include "services/social/Outbox.h"

#include "app/util/Guid.h"
#include "platform/core/Files.h"
#include "platform/core/Log.h"
#include "platform/core/ReentrancyGuard.h"
#include "protocol/Limits.h"

namespace client {

using namespace std::chrono_literals;
using platform::Task;

namespace {

/// Whether the request has to be sent again: there was no response, or the service only refused the session token.
bool IsLost(const ServiceResponse& response) {
    return response.Members.empty() || response.ErrorCode == ServiceError::InvalidUserSessionToken ||
           response.ErrorCode == ServiceError::ExpiredUserSessionToken;
}

/// Returns the subject of a request. Requests with the same subject must be sent in their original order.
std::string SubjectOf(const OutboxRequest& request) {
    return fmt::format("{}/{}", request.Action, SafeGetLong(request.Members, "EventId"));
}

std::string ToLine(const OutboxRequest& request) {
    return json::serialize(json::object{{"Action", request.Action},
                                        {"SubAction", request.SubAction},
                                        {"Members", request.Members},
                                        {"Amount", request.Amount},
                                        {"Name", request.Name}}) +
           '\n';
}

} // namespace

Outbox::Outbox(std::filesystem::path path, Post post) : post(std::move(post)) {
    if (path.empty()) return;
    std::istringstream lines(platform::ReadFile(path).value_or(""));
    for (std::string line; std::getline(lines, line);) {
        const auto raw = ParseJsonObject(line);
        const json::object* members = raw ? SafeGetDict(*raw, "Members") : nullptr;
        if (!raw) continue; // the line is incomplete, since the device was switched off while it was written
        OutboxRequest request{SafeGetString(*raw, "Action"), SafeGetString(*raw, "SubAction"),
                              members ? *members : json::object(), SafeGetLong(*raw, "Amount"),
                              SafeGetString(*raw, "Name")};
        const auto existing = std::ranges::find(pending, request.Name, &OutboxRequest::Name);
        if (!members)
            std::erase_if(pending, [&](const OutboxRequest& other) { return other.Name == request.Name; });
        else if (existing != pending.end())
            *existing = std::move(request);
        else
            pending.push_back(std::move(request));
    }
    // Writes the file again, without the answered requests and incomplete lines.
    std::string remainingLines;
    for (const OutboxRequest& request : pending) remainingLines += ToLine(request);
    platform::ReplaceFile(path, remainingLines);
    file.open(path, std::ios::app);
    this->path = std::move(path);
}

void Outbox::Write(const std::string& line) { file << line << std::flush; }

void Outbox::MarkAnswered(const OutboxRequest& request) {
    if (!pending.empty()) return Write(json::serialize(json::object{{"Name", request.Name}}) + '\n');
    if (!path.empty()) file = std::ofstream(path); // clears the file, since no request is pending
}

void Outbox::Add(OutboxRequest request) {
    const auto canMerge = [&](const OutboxRequest& other) {
        return other.Amount > 0 && other.Amount + request.Amount <= game::Limits::MaxLeaguePointsPerRequest &&
               other.Action == request.Action && other.SubAction == request.SubAction &&
               other.Members == request.Members;
    };
    const auto mergeTarget = std::find_if(pending.end() - std::ptrdiff_t(mergeableCount), pending.end(), canMerge);
    if (request.Amount > 0 && request.Name.empty() && mergeTarget != pending.end()) {
        mergeTarget->Amount += request.Amount;
        return Write(ToLine(*mergeTarget));
    }
    mergeableCount = request.Name.empty() ? mergeableCount + 1 : 0;
    if (request.Name.empty()) request.Name = NewGuid();
    Write(ToLine(request));
    pending.push_back(std::move(request));
    WrapErrors(SendSoon());
}

Task<bool> Outbox::SendPending() {
    const platform::TaskLock taskLock(sendLockQueue);
    co_await taskLock.Acquired();
    std::set<std::string> failedSubjects;
    bool hasLastRequestFailed = false;
    for (std::size_t next = 0; next < pending.size();) {
        const OutboxRequest request = pending[next];
        if (failedSubjects.contains(SubjectOf(request))) {
            ++next;
            continue;
        }
        if (ApiHost().empty()) co_return false;
        mergeableCount = std::min(mergeableCount, pending.size() - 1 - next);
        const ServiceResponse response = co_await post(request);
        if (IsLost(response)) {
            // After one lost request, only requests with the same action and event are skipped. Two lost requests in a
            // row end the attempt.
            if (std::exchange(hasLastRequestFailed, true)) co_return false;
            failedSubjects.insert(SubjectOf(request));
            continue;
        }
        hasLastRequestFailed = false;
        if (!response.Successful)
            logger.Error("{} {} was rejected: {}", request.Action, request.SubAction, response.ErrorCode);
        const auto handler = ResponseHandlers.find(request.Action + '/' + request.SubAction);
        const bool isHandled =
            !response.Successful || handler == ResponseHandlers.end() || co_await handler->second(request, response);
        if (!isHandled) co_return false;
        pending.erase(pending.begin() + std::ptrdiff_t(next));
        MarkAnswered(request);
        answered(request, response);
    }
    co_return pending.empty();
}

Task<void> Outbox::SendSoon() {
    const ReentrancyGuard guard(isDelivering);
    if (!guard) co_return;
    for (const auto retryDelay : {0s, 5s, 30s}) {
        co_await platform::Wait(retryDelay);
        // Stops if all requests were sent, or if the game has no service.
        if (co_await SendPending() || ApiHost().empty()) co_return;
    }
}

} // namespace client
