#pragma once

#include "platform/core/Task.h"

#include <functional>

namespace client {

struct Features;
void RegisterRateApp(Features& features);

enum class RateAppResult { DidNotPrompt = 0, SoftSkip = 1, SoftAccept = 2 };

/// Decides when to ask the player for a rating. After five stars in the game's own dialog, the store's dialog follows,
/// and the player is not asked again until Environment::RateAppVersion increases. All others may be asked again two
/// weeks later.
class RateAppManager : public platform::Object {
public:
    /// Opens the game's own dialog. Returns whether the player gave five stars.
    using SoftPrompt = std::function<platform::Task<bool>()>;

    explicit RateAppManager(SoftPrompt softPrompt) : softPrompt(std::move(softPrompt)) {}

    bool HasShownOnce() const;
    bool CanShow() const;
    /// `force` asks even if CanShow() is false.
    platform::Task<RateAppResult> PromptForRating(bool force);
    /// Requests the store's dialog. The store decides whether it opens.
    void NativePromptForRating();

private:
    SoftPrompt softPrompt;
};

} // namespace client
