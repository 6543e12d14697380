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

ProgressList AllOf(TurnProgressBars::Place place, const TurnSummary& turn) {
    const auto& answer = Callbacks()[place];
    if (!answer) return {};
    try {
        ProgressList moved = answer(turn);
        std::erase_if(moved,
                      [](const auto& progress) { return progress.Now == progress.Before || progress.Goal <= 0; });
        return moved;
    } catch (const std::exception& error) {
        progressLog.Error("A feature failed to report the progress of a turn: {}", error.what());
    }
    return {};
}

} // namespace

void TurnProgressBars::Add(Place place, Answer answer) {
    if (!answer) return AddSeveral(place, {});
    AddSeveral(place, [answer = std::move(answer)](const TurnSummary& turn) {
        auto progress = answer(turn);
        return progress ? ProgressList{std::move(*progress)} : ProgressList();
    });
}

void TurnProgressBars::AddSeveral(Place place, std::function<ProgressList(const TurnSummary&)> answer) {
    Callbacks()[place] = std::move(answer);
}

std::optional<TurnProgress> TurnProgressBars::Of(Place place, const TurnSummary& turn) {
    auto moved = AllOf(place, turn);
    return moved.empty() ? std::nullopt : std::optional(std::move(moved.front()));
}

std::vector<TurnProgress> TurnProgressBars::Of(const TurnSummary& turn) {
    ProgressList moved;
    for (int place = 0; place < End; ++place) std::ranges::move(AllOf(Place(place), turn), std::back_inserter(moved));
    return moved;
}

} // namespace client
