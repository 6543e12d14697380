#pragma once

#include "match/turn/BoardPart.h"
#include "platform/draw/Image.h"
#include "platform/draw/Text.h"

namespace client {

/// Shows how many letters of a newcomer's first board are found. Letters that are placed but not submitted have a paler
/// colour. Only appears in an experiment.
class TutorialLetterProgressBar : public BoardPart {
public:
    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    void UpdateFromMatch();
    void Init(int numCorrect, int numTotal);
    void RenderPreview(int numPreview, int numCorrect, int numTotal);
    void RenderActual(int numCorrect, int numTotal);

    platform::Ref<platform::Node> TutorialProgress;
    platform::Ref<platform::Image> PreviewFill, FullFill;
    platform::Ref<platform::Text> ProgressLabel;
    std::optional<MatchPhase> phase; // the match's phase at the last update
};

} // namespace client
