#pragma once

#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"

namespace client {

/// Shows the round's goal before its timer starts. The answer is the time limit in seconds, which the player can extend
/// with a video.
class SurvivorRoundStartDialog : public AnswerDialog<int> {
public:
    static platform::Task<int> Display();
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnEscapePressed() override {} // the back button does nothing: the player must start the round
    void OnStartClicked() { Close(); }
    void OnStartRvClicked() { WrapErrors(StartWithVideo()); }
    platform::Task<void> StartWithVideo();

    platform::Ref<platform::Text> HeaderLabel, GoalLabel, PlayersRemainingLabel, SecondsAddLabel;
    platform::Ref<platform::Node> RvContainer;
    bool isBusy = false;
};

} // namespace client
