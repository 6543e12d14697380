#pragma once

#include "modes/quest/ProgressionQuest.h"
#include "platform/core/Task.h"
#include "ui/ObservedRun.h"
#include "ui/places/HomeEntries.h"

namespace client {

struct Features;
void RegisterProgressionQuest(Features& features);

/// Runs the quest: its rounds, levels and opponents.
class ProgressionQuestManager : public platform::Object {
public:
    bool IsUnlocked() const;
    /// Whether the quest is open, or the player still has a round or a prize from an earlier period.
    bool IsActive() const;

    /// Returns the current round. The round is marked as over if the player can neither play it nor claim its prize.
    Run CurrentRun() const;

    /// Opens the quest's screen, and starts a new round if there is none. Between two rounds, the player must first
    /// skip the cooldown.
    platform::Task<void> Play();
    /// Opens the next level. Returns false if no round is active or no board could be created.
    platform::Task<bool> PlayLevel();

    platform::Task<void> HandleLevelResult(bool didWin);
    platform::Task<void> HandlePlayerLost();
    /// Ends the round. If `didWin` is true, grants the player's share of the coins.
    platform::Task<void> HandleRoundOver(bool didWin);

    // --- For screens. Call these only while IsActive() returns true.
    const game::ProgressionQuestConfig& GetConfig() const;
    const game::ProgressionQuestState& GetState() const;
    /// `Stage` returns the quest's current stage. While it is above `SeenStage`, the quest's screen has not shown the
    /// last win yet.
    int Stage() const { return game::StageOf(GetConfig(), GetState().level_index()); }
    int SeenStage() const { return game::StageOf(GetConfig(), GetState().last_completed_level()); }
    /// The time until the next round may begin. If `isLast` is true, there is no next round, and the quest closes at
    /// `until`.
    struct Cooldown {
        game::Time until;
        bool isLast = false;
    };
    Cooldown CurrentCooldown() const;
    const game::QuestOpponents& BotInfo();
    std::string AvatarNameOf(int bot);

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
