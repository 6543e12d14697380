#pragma once

#include "modes/quest/ProgressionQuest.h"
#include "platform/core/Task.h"
#include "ui/places/HomeEntries.h"
#include "ui/ShownRun.h"

namespace client {

struct Features;
void RegisterProgressionQuest(Features& features);

/// Runs the quest: its rounds, levels and opponents.
class ProgressionQuestManager : public platform::Object {
public:
    bool IsUnlocked() const;
    /// Whether a quest is open, or a round of the last one is unfinished or its prize unclaimed.
    bool IsActive() const;

    /// Returns the current round. It is over unless it can be played or its prize claimed.
    Run CurrentRun() const;

    /// Opens the quest with the active or unclaimed round, else with a new one. During a cooldown, first offers to skip
    /// it.
    platform::Task<void> Play();
    /// Opens the next level. Returns false if no board could be made.
    platform::Task<bool> PlayLevel();

    platform::Task<void> HandleLevelResult(bool didWin);
    platform::Task<void> HandlePlayerLost();
    /// Ends the round: pays the player's share, or gives up if `didWin` is false.
    platform::Task<void> HandleRoundOver(bool didWin);

    // --- For screens; valid only while IsActive()
    const game::ProgressionQuestConfig& GetConfig() const;
    const game::ProgressionQuestState& GetState() const;
    /// The player's stage now, and when the tower was last shown.
    int Stage() const { return game::StageOf(GetConfig(), GetState().level_index()); }
    int SeenStage() const { return game::StageOf(GetConfig(), GetState().last_completed_level()); }
    /// The cooldown after a round. `until` is when the next round may begin. If the quest ends before that, `isLast` is
    /// set and `until` is the end of the quest.
    struct Cooldown {
        game::Time until;
        bool isLast = false;
    };
    Cooldown CurrentCooldown() const;
    /// Returns the bots of the round.
    const game::QuestOpponents& BotInfo();
    /// Returns the name of the bot's avatar.
    std::string PictureOf(int bot);

private:
    platform::Task<bool> PlaySoloLevel();
    platform::Task<bool> PlayWordlyLevel();

    struct Round {
        game::Time startedAt;
        game::QuestOpponents opponents;
    };
    std::optional<Round> round;
    bool isBeginning = false;
};

/// Returns the manager, which must exist.
ProgressionQuestManager& Quest();

} // namespace client
