#pragma once

#include "ui/Features.h"

namespace client {

/// Announces each feature once when it is unlocked, and leads to it.
class FtueUnlockingFeaturesManager : public platform::Object {
public:
    /// Records which features are unlocked today. If other news delays an announcement for days, it is dropped.
    platform::Task<void> OnSessionStart(bool isNewDay);
    /// Records which features are unlocked, so that they stay unlocked in the next version.
    void OnSuspend();
    /// Announces one unlocked feature that the player has not seen yet. Returns whether there was one.
    bool TryShowFeatureUnlockedDialog();
    /// Whether the feature may be announced now. `prompt` is the announcement to use; null if the record has none.
    static bool CheckFeaturePromptRequirements(int featureEtid, const game::FeatureUnlockedPrompt*& prompt);
    /// Records that the player has seen the feature, here or on its own screen: it is not announced any more.
    static platform::Task<void> MarkFeatureSeen(int featureEtid);

    /// The features that the login calendar unlocks, by day, from 0. Read once, on first use.
    using FeaturesByDay = std::map<std::int64_t, std::vector<std::pair<int, const game::FeatureComponent*>>>;
    const FeaturesByDay& GetFeatureComponentsDaysUnlockDictionary();

    /// Forgets which features the player has seen.
    static void ResetFeatureUnlocks();

private:
    struct Announcement {
        int featureEtid = 0;
        const game::FeatureUnlockedPrompt* prompt = nullptr;
    };
    static std::optional<Announcement> FindAnnouncement();
    static platform::Task<void> RecordFormerUnlocks();
    static bool CanAnnounce(int featureEtid, const game::FeatureUnlockedPrompt*& prompt);

    std::optional<FeaturesByDay> featuresByDay;
};

void RegisterFeatureUnlocks(Features& features);

} // namespace client
