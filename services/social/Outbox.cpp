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

/// Whether there is no answer, or only one that refuses the session.
bool IsLost(const ServiceResponse& answer) {
    return answer.Members.empty() || answer.ErrorCode == ServiceError::InvalidUserSessionToken ||
           answer.ErrorCode == ServiceError::ExpiredUserSessionToken;
}

/// Requests with the same subject have to stay in order.
std::string SubjectOf(const Letter& letter) {
    return fmt::format("{}/{}", letter.Action, SafeGetLong(letter.Members, "EventId"));
}

std::string LineOf(const Letter& letter) {
    return json::serialize(json::object{{"Action", letter.Action},
                                        {"SubAction", letter.SubAction},
                                        {"Members", letter.Members},
                                        {"Amount", letter.Amount},
                                        {"Name", letter.Name}}) +
           '\n';
}

} // namespace

Outbox::Outbox(std::filesystem::path path, Post post) : post(std::move(post)) {
    if (path.empty()) return;
    std::istringstream lines(platform::ReadFile(path).value_or(""));
    for (std::string line; std::getline(lines, line);) {
        const auto raw = ParseJsonObject(line);
        const json::object* members = raw ? SafeGetDict(*raw, "Members") : nullptr;
        if (!raw) continue; // cut off, as the device was switched off
        Letter letter{SafeGetString(*raw, "Action"), SafeGetString(*raw, "SubAction"),
                      members ? *members : json::object(), SafeGetLong(*raw, "Amount"), SafeGetString(*raw, "Name")};
        const auto known = std::ranges::find(waiting, letter.Name, &Letter::Name);
        if (!members)
            std::erase_if(waiting, [&](const Letter& other) { return other.Name == letter.Name; });
        else if (known != waiting.end())
            *known = std::move(letter);
        else
            waiting.push_back(std::move(letter));
    }
    // Rewrites the file without answered requests and incomplete lines.
    std::string still;
    for (const Letter& letter : waiting) still += LineOf(letter);
    platform::ReplaceFile(path, still);
    file.open(path, std::ios::app);
    this->path = std::move(path);
}

void Outbox::Write(const std::string& line) { file << line << std::flush; }

void Outbox::MarkAnswered(const Letter& letter) {
    if (!waiting.empty()) return Write(json::serialize(json::object{{"Name", letter.Name}}) + '\n');
    if (!path.empty()) file = std::ofstream(path); // empties the file, as no request is waiting
}

void Outbox::Add(Letter letter) {
    const auto goesAlong = [&](const Letter& other) {
        return other.Amount > 0 && other.Amount + letter.Amount <= game::Limits::LeaguePointsAtOnce &&
               other.Action == letter.Action && other.SubAction == letter.SubAction && other.Members == letter.Members;
    };
    const auto companion = std::find_if(waiting.end() - std::ptrdiff_t(open), waiting.end(), goesAlong);
    if (letter.Amount > 0 && letter.Name.empty() && companion != waiting.end()) {
        companion->Amount += letter.Amount;
        return Write(LineOf(*companion));
    }
    open = letter.Name.empty() ? open + 1 : 0;
    if (letter.Name.empty()) letter.Name = NewGuid();
    Write(LineOf(letter));
    waiting.push_back(std::move(letter));
    WrapErrors(DeliverSoon());
}

Task<bool> Outbox::Deliver() {
    const platform::TaskLock taskLock(turns);
    co_await taskLock.Acquired();
    std::set<std::string> stuck;
    bool wasLost = false;
    for (std::size_t next = 0; next < waiting.size();) {
        const Letter letter = waiting[next];
        if (stuck.contains(SubjectOf(letter))) {
            ++next;
            continue;
        }
        if (ApiHost().empty()) co_return false;
        open = std::min(open, waiting.size() - 1 - next);
        const ServiceResponse answer = co_await post(letter);
        if (IsLost(answer)) {
            // The service may fail for this request only: it waits, while other subjects go on. After two failures in a
            // row the service counts as unreachable.
            if (std::exchange(wasLost, true)) co_return false;
            stuck.insert(SubjectOf(letter));
            continue;
        }
        wasLost = false;
        if (!answer.Successful)
            logger.Error("{} {} was refused: {}", letter.Action, letter.SubAction, answer.ErrorCode);
        const auto settle = Settlements.find(letter.Action + '/' + letter.SubAction);
        const bool isSettled =
            !answer.Successful || settle == Settlements.end() || co_await settle->second(letter, answer);
        if (!isSettled) co_return false;
        waiting.erase(waiting.begin() + std::ptrdiff_t(next));
        MarkAnswered(letter);
        answered(letter, answer);
    }
    co_return waiting.empty();
}

/// Retries twice. After that the queue waits for the next request, the next start, or another call of Deliver.
Task<void> Outbox::DeliverSoon() {
    const ReentrancyGuard guard(isDelivering);
    if (!guard) co_return;
    for (const auto retryDelay : {0s, 5s, 30s}) {
        co_await platform::Wait(retryDelay);
        if (co_await Deliver() || ApiHost().empty()) co_return; // done, or there is no service
    }
}

} // namespace client
