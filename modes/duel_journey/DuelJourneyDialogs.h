#pragma once

#include "economy/due_rewards/DueRewards.h"
#include "modes/duel_journey/DuelJourneyBoss.h"
#include "services/social/PlayerProfile.h"
#include "ui/BaseDialog.h"
#include "ui/lists/ScrollingGridView.h"

namespace client {

/// Warns that leaving a journey match costs a life.
class DuelJourneyConceedMatchDialog : public AnswerDialog<bool> {
public:
    /// Shows the dialog. Returns whether the player has conceded the match. The concession is then already recorded.
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnEscapePressed() override {} // ignored, since the player must choose a button
    void OnResumeClicked() { CloseWith(false); }
    void OnConceedClicked() { WrapErrors(ConcedeMatch()); }
    platform::DetachedTask<void> ConcedeMatch();

    platform::Ref<StateSwitch> lifeHeartTemplate; // states: "full", "empty"
    bool isBusy = false;
};

/// Shown when no lives are left. Offers to restore the lives, or to restart the journey.
class DuelJourneyOutOfLivesDialog : public AnswerDialog<bool> {
public:
    /// Returns whether the player has restored the lives.
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnEscapePressed() override {}
    void OnResumeClicked() { WrapErrors(Resume(false)); }
    void OnVideoClicked() { WrapErrors(Resume(true)); }
    void OnGiveUpClicked() { WrapErrors(GiveUp()); }
    /// Restores the lives for a video or for coins.
    platform::DetachedTask<void> Resume(bool forVideo);
    platform::DetachedTask<void> GiveUp();

    platform::Ref<platform::Node> heartTemplate, reviveInfo;
    platform::Ref<platform::Node> rvButtonContainer, playButtonContainer; // buttons that pay with a video or with coins
    std::vector<platform::Ref<platform::Text>> coinCostLabel;
    bool isBusy = false;
};

class DuelJourneyNewsDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> DisplayFirstJourney();
    static platform::Task<bool> DisplayFirstJourneyComplete();
    static platform::Task<bool> DisplayBossDefeated();
    static platform::Task<bool> DisplayHardMode();
    static void Describe(platform::Description& d);

    struct News {
        const char *layout, *textKey;
        bool isHard = false;
        int defeats = 0;
    };

private:
    static platform::Task<bool> Display(News news);
    void Show() override;
    void OnConfirmClicked() { CloseWith(true); }

    platform::Ref<platform::Text> bodyText;
    platform::Ref<DuelJourneyBoss> boss;
};

struct DuelJourneyBossStatsCellData : GridCellData {
    DuelJourneyManager::Boss boss;
    bool isHard = false;
    int count = 0;
};
class DuelJourneyBossStatsCellItem : public GridCellItem {
public:
    static void Describe(platform::Description& d);

private:
    void OnNewDataReceived() override;

    platform::Ref<platform::Text> bossNameText;
    platform::Ref<DuelJourneyBoss> boss;
};

/// Lists the bosses, and how often the owner of a profile has beaten each of them. Bosses that this player has never
/// beaten are shown as unknown.
class DuelJourneyBossStatsDialog : public AnswerDialog<bool> {
public:
    using Counts = std::map<std::string, int>; // how often the player has beaten each boss, by DuelJourneyBossKey()
    static platform::Task<bool> Display(PlayerProfile profile);
    static void Describe(platform::Description& d);

    /// Generates defeat counts for a bot's profile. They depend on the bot's id, and on the bosses that the player has
    /// met.
    static Counts GenerateBotBossCount(std::int64_t botId);
    /// Returns a list cell for each boss, and a second cell for each boss that was also beaten in hard mode.
    static std::vector<DuelJourneyBossStatsCellData> MakeCells(const Counts& counts);

private:
    void Show() override;

    platform::Ref<ScrollingGridView> gridView;
    platform::Ref<platform::Text> defeatedAmtText;
};

/// Shows the next dialog about the journey that is due. Returns whether one was due, even if an experiment suppresses
/// that dialog.
platform::Task<bool> ShowJourneyNews();
/// Returns the unclaimed reward or the unseen result of an ended journey.
std::vector<DueReward> FindJourneyReward();
/// If the player's first journey is due, introduces and opens it. Returns whether the introduction was shown.
platform::Task<bool> PromptDuelJourney(HomeArrival arrival);

} // namespace client
