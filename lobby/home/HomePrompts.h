#pragma once

#include "ui/places/HomeEntries.h"

namespace client {

/// Opens what waits for the player at home: one thing at a time, in the order of HomePrompt, and only while nothing
/// else is in front. Whatever finds no room waits for the next arrival.
class HomePrompts : public platform::Object {
public:
    explicit HomePrompts(platform::Engine&) {}
    static HomePrompts& Get() { return platform::Engine::Get().Part<HomePrompts>(); }

    /// The player has arrived. While an earlier arrival is still being dealt with, this one comes after it.
    void Arrive(HomeArrival arrival);
    /// An arrival that met an open dialog is dealt with once that is closed, and what has been earned meanwhile is
    /// told. Said often while home is shown.
    void GoOn();
    /// Something has come up while he is there. It follows a dialog that he has opened himself; in a match, and while
    /// something else is told, it waits for the next arrival.
    void LookAgain();
    /// Somebody waits for his answer at this moment: it comes before all others, now or as soon as he is at home.
    void AskFirst(HomePrompt place) {
        if (!isOff) urgent = place;
    }
    bool IsRunning() const { return isRunning; }
    /// Nothing opens any more: for pictures of what would lie below.
    void SwitchOff() { isOff = true; }
    /// What is asked after which arrival, each once: after a match, what the match may have brought comes first.
    static std::vector<HomePrompt> OrderFor(HomeArrival arrival);

private:
    platform::Task<void> Run();
    platform::Task<void> AskAll(HomeArrival arrival);
    platform::Task<void> ShowEnding(HomePrompt place);
    /// Whether it has opened something.
    platform::Task<bool> Ask(HomePrompt place, HomeArrival arrival);

    std::optional<HomeArrival> next;
    std::optional<HomePrompt> urgent;
    bool isRunning = false, isOff = false;
};

} // namespace client
