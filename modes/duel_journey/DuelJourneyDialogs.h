#pragma once

#include "economy/due_rewards/DueRewards.h"
#include "modes/duel_journey/DuelJourneyBoss.h"
#include "services/social/PlayerProfile.h"
#include "ui/BaseDialog.h"
#include "ui/lists/ScrollingGridView.h"

namespace client {

/// The player wants to leave a match on his journey: it would cost him a life.
class DuelJourneyConceedMatchDialog : public AnswerDialog<bool> {
public:
    /// Whether he has given it up, which is noted then.
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnEscapePressed() override {} // he chooses
    void OnResumeClicked() { CloseWith(false); }
    void OnConceedClicked() { WrapErrors(Conceed()); }
    platform::Errand<void> Conceed();

    platform::Ref<StateSwitch> lifeHeartTemplate; // "full", "empty"
    bool isBusy = false;
};

/// Without lives he revives or begins again.
class DuelJourneyOutOfLivesDialog : public AnswerDialog<bool> {
public:
    /// Whether he goes on where he was.
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnEscapePressed() override {}
    void OnResumeClicked() { WrapErrors(Resume(false)); }
    void OnVideoClicked() { WrapErrors(Resume(true)); }
    void OnGiveUpClicked() { WrapErrors(GiveUp()); }
    platform::Errand<void> Resume(bool forVideo);
    platform::Errand<void> GiveUp();

    platform::Ref<platform::Node> heartTemplate, rvButtonContainer, playButtonContainer, reviveInfo;
    std::vector<platform::Ref<platform::Text>> coinCostLabel;
    bool isBusy = false;
};

/// A boss and what he says, with one button: the first journey, the first boss in the collection, the hard mode.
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

/// The bosses that somebody has beaten.
class DuelJourneyBossStatsDialog : public AnswerDialog<bool> {
public:
    using Counts = std::map<std::string, int>; // by boss; hard ones have keys of their own
    static platform::Task<bool> Display(PlayerProfile profile);
    static void Describe(platform::Description& d);

    /// A computer has beaten some of those that the player has met, the same each time.
    static Counts GenerateBotBossCount(std::int64_t botId);
    /// A cell for each boss, and one more for each that was also beaten in hard mode.
    static std::vector<DuelJourneyBossStatsCellData> CellsOf(const Counts& counts);

private:
    void Show() override;

    platform::Ref<ScrollingGridView> gridView;
    platform::Ref<platform::Text> defeatedAmtText;
};

/// What has happened on the journey since he last looked, one thing at a time. Whether there was anything.
platform::Task<bool> ShowJourneyNews();
/// Of a journey that is over.
std::vector<DueReward> FindJourneyReward();
/// At home: the first journey.
platform::Task<bool> PromptDuelJourney(HomeArrival arrival);

} // namespace client
