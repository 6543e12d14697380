#pragma once

#include "ui/Features.h"

namespace client {

/// Announces features as they open, once each, and leads there.
class FtueUnlockingFeaturesManager : public platform::Object {
public:
    /// What has opened counts from today on, so that nobody hears of it days later because other news came first.
    platform::Task<void> OnSessionStart(bool isNewDay);
    /// Notes what is open, so that it stays open in the next version as well.
    void OnSuspend();
    /// Announces one feature that is open and that the player has not met. Whether there was one.
    bool TryShowFeatureUnlockedDialog();
    /// Whether the feature may be announced now, also by a dialog of its own; and with which prompt, if it has one.
    static bool CheckFeaturePromptRequirements(int featureEtid, const game::FeatureUnlockedPrompt*& prompt);
    /// He has met the feature, here or on its own screen: it is not announced any more.
    static platform::Task<void> MarkFeatureSeen(int featureEtid);

    /// What each day of the login calendar opens, from day 0 on, by its number. Read once, when it is first asked for.
    using FeaturesByDay = std::map<std::int64_t, std::vector<std::pair<int, const game::FeatureComponent*>>>;
    const FeaturesByDay& GetFeatureComponentsDaysUnlockDictionary();

    /// As if the player had met none.
    static void ResetFeatureUnlocks();

private:
    struct Announcement {
        int featureEtid = 0;
        const game::FeatureUnlockedPrompt* prompt = nullptr;
    };
    static std::optional<Announcement> FindAnnouncement();
    static platform::Task<void> KeepWhatWasOpen();
    static bool CanAnnounce(int featureEtid, const game::FeatureUnlockedPrompt*& prompt);

    std::optional<FeaturesByDay> featuresByDay;
};

void RegisterFeatureUnlocks(Features& features);

} // namespace client
