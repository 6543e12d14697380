#include "match/presentation/MatchFeedback.h"

#include "app/ExperimentNames.h"
#include "app/util/Lists.h"
#include "platform/motion/Move.h"
#include "state/experiments/ExperimentManager.h"
#include "ui/Loc.h"

namespace client {

using platform::Ease;
using platform::Seconds;

namespace {

struct MatchFeedbackInfo {
    int minPoints, maxPoints; // points of the turn; a maximum of 0 means no limit
    std::array<const char*, 3> feedbackKeys;
    float textScale; // scale that the text grows to
};
constexpr MatchFeedbackInfo matchFeedbacks[] = {
    {15, 29, {"match_praise_nice", "match_praise_good", "match_praise_sharp"}, 1},
    {30, 49, {"match_praise_great", "match_praise_strong", "match_praise_brilliant"}, 1.2f},
    {50, 0, {"match_praise_amazing", "match_praise_unbelievable", "match_praise_master"}, 1.4f}};

const MatchFeedbackInfo* FindFeedback(int points) {
    const auto found = std::ranges::find_if(matchFeedbacks, [&](const auto& feedback) {
        return points >= feedback.minPoints && (!feedback.maxPoints || points <= feedback.maxPoints);
    });
    return found == std::end(matchFeedbacks) ? nullptr : found;
}

} // namespace

void MatchFeedback::Describe(platform::Description& d) {
    d.Bind<&MatchFeedback::MatchFeedbackContainer, &MatchFeedback::feedbackLabel>();
}

void MatchFeedback::OnCreated() {
    Model().changed.Add(*this, [this] { // hides the text if the player leaves the match during the animation
        if (Model().Phase() == MatchPhase::Idle) MatchFeedbackContainer->node->SetActive(false);
    });
}

platform::Task<void> MatchFeedback::Play(int points) {
    const auto* feedback = FindFeedback(points);
    if (!feedback || GetExperimentVariant(ExperimentNames::MatchFeedback) < 1) co_return;
    feedbackLabel->SetText(Loc::alize(game::General, PickRandom(feedback->feedbackKeys)));
    auto& label = *feedbackLabel->node;
    MatchFeedbackContainer->node->SetActive(true);
    MatchFeedbackContainer->opacity = 0;
    label.SetScale(.3f);
    FadeTo(*MatchFeedbackContainer, 1, {Seconds(.2)});
    co_await ScaleTo(label, feedback->textScale, {Seconds(.45), Ease::OutBack});
    co_await platform::Wait(std::chrono::milliseconds(600));
    co_await FadeTo(*MatchFeedbackContainer, 0, {Seconds(.2)});
    MatchFeedbackContainer->node->SetActive(false);
}

} // namespace client
