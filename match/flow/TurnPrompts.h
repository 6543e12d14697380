#pragma once

#include "match/guides/MatchFeaturePrompt.h"
#include "match/turn/BoardPart.h"

namespace client {

/// Explains buttons at the beginning of a turn, each once per player.
class TurnPrompts : public BoardPart {
public:
    /// Shows the prompts that are due, one after the other, and pauses the clock meanwhile. Shows fewer prompts if the
    /// player has seen others recently. Shows none in a duel or during a lesson.
    platform::Task<void> ShowDuePrompts();
    /// Closes the prompt that is shown. Returns whether a prompt was shown.
    bool CloseCurrent() { return featurePrompt->Close(); }

    static void Describe(platform::Description& d);

private:
    void OnCreated() override;

    struct Prompt {
        const char *flag, *textKey;
        platform::Ref<platform::Node> button; // the button that the prompt explains; null if it does not exist
    };
    std::vector<Prompt> FindDuePrompts() const;

    platform::Ref<MatchFeaturePrompt> featurePrompt;
};

} // namespace client
