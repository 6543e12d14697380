#include "match/rules/TurnProgress.h"

#include "platform/core/Log.h"

namespace client {

namespace {

const platform::Log progressLog("client.TurnProgressBars");

using ProgressList = std::vector<TurnProgress>;

auto& Callbacks() {
    static std::array<std::function<ProgressList(const TurnSummary&)>, TurnProgressBars::End> callbacks;
    return callbacks;
}

ProgressList AllOf(TurnProgressBars::Kind kind, const TurnSummary& turn) {
    const auto& describe = Callbacks()[kind];
    if (!describe) return {};
    try {
        ProgressList changes = describe(turn);
        std::erase_if(changes,
                      [](const auto& progress) { return progress.Now == progress.Before || progress.Goal <= 0; });
        return changes;
    } catch (const std::exception& error) {
        progressLog.Error("A feature failed to report the progress of a turn: {}", error.what());
    }
    return {};
}

} // namespace

void TurnProgressBars::Add(Kind kind, DescribeProgress describe) {
    if (!describe) return AddSeveral(kind, {});
    AddSeveral(kind, [describe = std::move(describe)](const TurnSummary& turn) {
        auto progress = describe(turn);
        return progress ? ProgressList{std::move(*progress)} : ProgressList();
    });
}

void TurnProgressBars::AddSeveral(Kind kind, std::function<ProgressList(const TurnSummary&)> describe) {
    Callbacks()[kind] = std::move(describe);
}

std::optional<TurnProgress> TurnProgressBars::Of(Kind kind, const TurnSummary& turn) {
    auto changes = AllOf(kind, turn);
    return changes.empty() ? std::nullopt : std::optional(std::move(changes.front()));
}

std::vector<TurnProgress> TurnProgressBars::Of(const TurnSummary& turn) {
    ProgressList changes;
    for (int kind = 0; kind < End; ++kind) std::ranges::move(AllOf(Kind(kind), turn), std::back_inserter(changes));
    return changes;
}

} // namespace client
