#pragma once

#include "ui/places/HomeEntries.h"

namespace client {

/// Opens the prompts at home: one at a time, in the order of HomePrompt, and only while nothing else is in front. A
/// prompt that may not open yet is asked again at the next arrival.
class HomePrompts : public platform::Object {
public:
    explicit HomePrompts(platform::Engine&) {}
    static HomePrompts& Get() { return platform::Engine::Get().Part<HomePrompts>(); }

    /// Asks the prompts after the player has arrived at home. If an earlier arrival is still being handled, this one
    /// follows it.
    void Arrive(HomeArrival arrival);
    /// Continues an arrival that an open dialog had interrupted. Otherwise shows the result of an event that has just
    /// ended. Called often while home is shown.
    void Resume();
    /// Call it when a prompt becomes due. At home, asks the prompts again, if necessary after the open dialog has
    /// closed. In a match, or while another prompt is open, does nothing: the next arrival asks them.
    void RetryPrompts();
    /// Asks this prompt before all others, now or as soon as the player is at home, because another player waits for
    /// the answer.
    void OpenFirst(HomePrompt prompt) {
        if (!isDisabled) urgentPrompt = prompt;
    }
    bool IsRunning() const { return isRunning; }
    /// Disables all prompts, so that screenshots show the screen below them.
    void SwitchOff() { isDisabled = true; }
    /// Returns the prompts for this arrival in their order, each once. After a match, those that the match may have
    /// caused come first.
    static std::vector<HomePrompt> OrderFor(HomeArrival arrival);

private:
    platform::Task<void> Run();
    platform::Task<void> TryOpenAll(HomeArrival arrival);
    platform::Task<void> ShowEventResult(HomePrompt prompt);
    /// Returns whether the prompt has opened something.
    platform::Task<bool> TryOpen(HomePrompt prompt, HomeArrival arrival);

    std::optional<HomeArrival> pendingArrival;
    std::optional<HomePrompt> urgentPrompt;
    bool isRunning = false, isDisabled = false;
};

} // namespace client
