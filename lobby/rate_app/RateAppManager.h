#pragma once

#include "platform/core/Task.h"

#include <functional>

namespace client {

struct Features;
void RegisterRateApp(Features& features);

enum class RateAppResult { DidNotPrompt = 0, SoftSkip = 1, SoftAccept = 2 };

class RateAppManager : public platform::Object {
public:
    /// A function that opens the game's own dialog, which asks for a rating before the app store does. Returns whether
    /// the player gave five stars.
    using SoftPrompt = std::function<platform::Task<bool>()>;

    explicit RateAppManager(SoftPrompt softPrompt) : softPrompt(std::move(softPrompt)) {}

    bool HasShownOnce() const;
    bool CanShow() const;
    /// Asks the player to rate the game. With `force`, does so even if CanShow() returns false.
    platform::Task<RateAppResult> PromptForRating(bool force);
    /// Asks the app store to show its rating dialog. The store may decide not to show it.
    void NativePromptForRating();

private:
    SoftPrompt softPrompt;
};

} // namespace client
