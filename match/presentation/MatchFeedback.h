#pragma once

#include "match/turn/BoardPart.h"
#include "platform/draw/Text.h"
#include "platform/scene/Canvas.h"

namespace client {

/// Shows a word of praise after a good turn. Exists only in an experiment.
class MatchFeedback : public BoardPart {
public:
    /// Shows a text if the turn has enough points. Completes when the text has faded out.
    platform::Task<void> Play(int points);

    static void Describe(platform::Description& d);

private:
    void OnCreated() override;

    platform::Ref<platform::OpacityGroup> MatchFeedbackContainer;
    platform::Ref<platform::Text> feedbackLabel;
};

} // namespace client
