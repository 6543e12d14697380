#pragma once

#include "platform/core/Task.h"

#include <functional>

namespace client {

struct Features;
void RegisterRateApp(Features& features);

enum class RateAppResult { DidNotPrompt = 0, SoftSkip = 1, SoftAccept = 2 };

/// Decides when the player may be asked to rate the game. Who gives five stars in the game's own question is sent on to
/// the store's, and is not asked again until the game wants new ratings; all others may be asked again two weeks later.
class RateAppManager : public platform::Object {
public:
    /// The game's own question: ends with whether the player gave five stars.
    using SoftPrompt = std::function<platform::Task<bool>()>;

    explicit RateAppManager(SoftPrompt softPrompt) : softPrompt(std::move(softPrompt)) {}

    bool HasShownOnce() const;
    bool CanShow() const;
    /// With force, asks also when it is too early.
    platform::Task<RateAppResult> PromptForRating(bool force);
    /// The store decides whether the player sees anything.
    void NativePromptForRating();

private:
    SoftPrompt softPrompt;
};

} // namespace client
