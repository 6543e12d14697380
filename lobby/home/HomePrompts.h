#pragma once

#include "ui/places/HomeEntries.h"

namespace client {

/// Opens prompts on the home screen: dialogs that open without a tap. Opens one at a time, and only while no dialog or
/// other screen covers the home screen. A prompt that may not open yet gets its next chance when the player returns to
/// the home screen.
class HomePrompts : public platform::Object {
public:
    explicit HomePrompts(platform::Engine&) {}
    static HomePrompts& Get() { return platform::Engine::Get().Part<HomePrompts>(); }

    /// Called when the player has reached the home screen. Opens the first prompt that is due. If another prompt is
    /// still open, checks the prompts after it is closed.
    void Arrive(HomeArrival arrival);
    /// Called often while the home screen is visible. Opens the prompt that PrioritizePrompt has set, and continues a
    /// call of Arrive that had to wait for a dialog to close. If there is neither, shows the result of an event that
    /// has just ended.
    void Resume();
    /// Call this when a prompt becomes due. On the home screen, opens the first prompt that is due, once no other
    /// dialog is open. Does nothing while another prompt is open. Does nothing during a match either, because the
    /// return to the home screen checks all prompts.
    void RetryPrompts();
    /// Makes this prompt the next one to open, because another player is waiting for the answer. It opens as soon as
    /// the player is on the home screen.
    void PrioritizePrompt(HomePrompt prompt) {
        if (!isDisabled) urgentPrompt = prompt;
    }
    bool IsRunning() const { return isRunning; }
    /// Disables all prompts, so that no dialog covers the screen in screenshots.
    void SwitchOff() { isDisabled = true; }
    /// Returns the prompts that may open on this arrival, in their order. At the start of the game and after a match,
    /// this order differs from that of the enum HomePrompt.
    static std::vector<HomePrompt> OrderFor(HomeArrival arrival);

private:
    platform::Task<void> Run();
    platform::Task<void> TryOpenAll(HomeArrival arrival);
    platform::Task<void> ShowEventResult(HomePrompt prompt);
    /// Calls the prompt's function. Returns its result, which is true if no other prompt should open after this one.
    /// Returns false if the function fails or does not exist.
    platform::Task<bool> TryOpen(HomePrompt prompt, HomeArrival arrival);

    std::optional<HomeArrival> pendingArrival;
    std::optional<HomePrompt> urgentPrompt;
    bool isRunning = false, isDisabled = false;
};

} // namespace client
