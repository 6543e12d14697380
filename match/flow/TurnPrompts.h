#pragma once

#include "match/guides/MatchFeaturePrompt.h"
#include "match/turn/BoardPart.h"

namespace client {

/// What a button is for, told once to each player, at the beginning of a turn.
class TurnPrompts : public BoardPart {
public:
    /// Shows the first prompt that is due; while it is read, the time stands still.
    platform::Task<void> ShowOnce();
    /// Closes the prompt that is shown. Whether one was there.
    bool CloseCurrent() { return featurePrompt->Close(); }

    static void Describe(platform::Description& d);

private:
    void OnCreated() override;

    struct Prompt {
        const char *flag, *textKey;
        platform::Ref<platform::Node> button; // none: it is not due
    };
    std::vector<Prompt> Due() const;

    platform::Ref<MatchFeaturePrompt> featurePrompt;
};

} // namespace client
