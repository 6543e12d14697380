#pragma once

#include "match/turn/BoardPart.h"
#include "platform/draw/Text.h"
#include "platform/scene/Canvas.h"

namespace client {

/// Only in an experiment: a word of praise after a good turn.
class MatchFeedback : public BoardPart {
public:
    /// Ends when the board can be seen again; at once after a turn that was not good enough.
    platform::Task<void> Play(int points);

    static void Describe(platform::Description& d);

private:
    void OnCreated() override;

    platform::Ref<platform::OpacityGroup> MatchFeedbackContainer;
    platform::Ref<platform::Text> feedbackLabel;
};

} // namespace client
