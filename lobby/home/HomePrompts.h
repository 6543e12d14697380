#pragma once

#include "ui/places/HomeEntries.h"

namespace client {

/// Opens dialogs on the home screen automatically, one at a time.
class HomePrompts : public platform::Object {
public:
    explicit HomePrompts(platform::Engine&) {}
    static HomePrompts& Get() { return platform::Engine::Get().Part<HomePrompts>(); }

    void Arrive(HomeArrival arrival);
    /// Opens the next prompt if one is waiting, or shows the result of an event that has just ended. Called often while
    /// the home screen is visible.
    void Resume();
    /// Looks for a prompt to open on the home screen, now or when the open dialog is closed. Call this when a prompt
    /// becomes due.
    void RetryPrompts();
    /// Makes this prompt the next one to open, because another player is waiting for the answer. It opens as soon as
    /// the player is on the home screen.
    void PrioritizePrompt(HomePrompt prompt) {
        if (!isDisabled) urgentPrompt = prompt;
    }
    bool IsRunning() const { return isRunning; }
    /// Disables all prompts, for example while the game reports that the session has ended.
    void SwitchOff() { isDisabled = true; }
    static std::vector<HomePrompt> OrderFor(HomeArrival arrival);

private:
    platform::Task<void> Run();
    platform::Task<void> TryOpenAll(HomeArrival arrival);
    platform::Task<void> ShowEventResult(HomePrompt prompt);
    /// Opens the prompt if it is due. Returns true if no other prompt should open after it.
    platform::Task<bool> TryOpen(HomePrompt prompt, HomeArrival arrival);

    std::optional<HomeArrival> pendingArrival;
    std::optional<HomePrompt> urgentPrompt;
    bool isRunning = false, isDisabled = false;
};

} // namespace client
