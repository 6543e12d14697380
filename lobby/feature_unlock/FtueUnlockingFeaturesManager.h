#pragma once

#include "ui/Features.h"

namespace client {

/// Announces newly unlocked features, each only once. A button of the announcement opens the feature.
class FtueUnlockingFeaturesManager : public platform::Object {
public:
    /// Records which features are unlocked. Features that were unlocked days ago, or that the player already knows, are
    /// no longer announced.
    platform::Task<void> OnSessionStart(bool isNewDay);
    /// Records which features are unlocked, so that they stay unlocked if the next version has other rules.
    void OnSuspend();
    /// Announces one unlocked feature that the player has not seen yet. Returns false if there is none.
    bool TryShowFeatureUnlockedDialog();
    /// Sets `prompt` to the feature's first announcement whose requirements the player meets; null if there is none.
    /// Returns true if there is one, or if the feature has no announcements at all.
    static bool CheckFeaturePromptRequirements(int featureEtid, const game::FeatureUnlockedPrompt*& prompt);
    /// Records that the player has seen the feature or its announcement, so that it is not announced again.
    static platform::Task<void> MarkFeatureSeen(int featureEtid);

    /// The features that the login calendar unlocks. The key is the day, counted from 0. The map is built on first use.
    using FeaturesByDay = std::map<std::int64_t, std::vector<std::pair<int, const game::FeatureComponent*>>>;
    const FeaturesByDay& GetFeatureComponentsDaysUnlockDictionary();

    /// Deletes the records of which features were unlocked and announced, so that features are announced again.
    static void ResetFeatureUnlocks();

private:
    struct Announcement {
        int featureEtid = 0;
        const game::FeatureUnlockedPrompt* prompt = nullptr;
    };
    static std::optional<Announcement> RefreshAnnouncements();
    static platform::Task<void> RecordFormerUnlocks();
    static bool CanAnnounce(int featureEtid, const game::FeatureUnlockedPrompt*& prompt);

    std::optional<FeaturesByDay> featuresByDay;
};

void RegisterFeatureUnlocks(Features& features);

} // namespace client
