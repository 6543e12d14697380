#include "match/rules/TurnProgress.h"

#include "platform/core/Log.h"

namespace client {

namespace {

const platform::Log logger("client.TurnProgressBars");

auto& Answers() {
    static std::array<TurnProgressBars::Answer, TurnProgressBars::End> answers;
    return answers;
}

} // namespace

void TurnProgressBars::Add(Place place, Answer answer) { Answers()[place] = std::move(answer); }

std::optional<TurnProgress> TurnProgressBars::Of(Place place, const TurnNews& turn) {
    const Answer& answer = Answers()[place];
    if (!answer) return std::nullopt;
    try {
        auto progress = answer(turn);
        if (progress && progress->Now != progress->Before && progress->Goal > 0) return progress;
    } catch (const std::exception& error) {
        logger.Error("a feature cannot say what the turn has moved: {}", error.what());
    }
    return std::nullopt;
}

std::vector<TurnProgress> TurnProgressBars::Of(const TurnNews& turn) {
    std::vector<TurnProgress> moved;
    for (int place = 0; place < End; ++place)
        if (auto progress = Of(Place(place), turn)) moved.push_back(std::move(*progress));
    return moved;
}

} // namespace client
