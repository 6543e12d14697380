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

std::vector<TurnProgress> TurnProgressBars::Of(const TurnNews& turn) {
    std::vector<TurnProgress> moved;
    for (const Answer& answer : Answers()) try {
            const auto progress = answer ? answer(turn) : std::nullopt;
            if (progress && progress->Now != progress->Before && progress->Goal > 0) moved.push_back(*progress);
        } catch (const std::exception& error) {
            logger.Error("a feature cannot say what the turn has moved: {}", error.what());
        }
    return moved;
}

} // namespace client
