#pragma once

#include "match/turn/BoardPart.h"
#include "platform/draw/Text.h"
#include "platform/scene/Canvas.h"

namespace client {

/// Shows a word of praise after a good turn. Exists only in an experiment.
class MatchFeedback : public BoardPart {
public:
    /// Completes when the text has faded out. If the turn has too few points for a text, completes immediately.
    platform::Task<void> Play(int points);

    static void Describe(platform::Description& d);

private:
    void OnCreated() override;

    platform::Ref<platform::OpacityGroup> MatchFeedbackContainer;
    platform::Ref<platform::Text> feedbackLabel;
};

} // namespace client
