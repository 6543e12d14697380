#pragma once

#include "modes/quest/ProgressionQuest.h"
#include "platform/core/Task.h"
#include "ui/places/HomeEntries.h"
#include "ui/ShownRun.h"

namespace client {

struct Features;
void RegisterProgressionQuest(Features& features);

/// The quest as it is played: its rounds, its levels, and who else is still in.
class ProgressionQuestManager : public platform::Object {
public:
    bool IsUnlocked() const;
    /// Whether there is a quest now, or a round of the last one that is not over yet.
    bool IsActive() const;

    /// The round, which is over unless it can be played or its prize fetched.
    Run CurrentRun() const;

    /// The way in, from everywhere: to the round that runs or waits to be paid, else to a new one.
    platform::Task<void> Play();
    /// Opens the next level. False when there was no board.
    platform::Task<bool> PlayLevel();

    platform::Task<void> HandleLevelResult(bool didWin);
    platform::Task<void> HandlePlayerLost();
    /// Pays the player's share; with false he gives up.
    platform::Task<void> HandleRoundOver(bool didWin);

    // --- What the screens show; only while IsActive
    const game::ProgressionQuestConfig& GetConfig() const;
    const game::ProgressionQuestState& GetState() const;
    /// Where he stands, and where he stood when he last looked.
    int Stage() const { return game::StageOf(GetConfig(), GetState().level_index()); }
    int SeenStage() const { return game::StageOf(GetConfig(), GetState().last_completed_level()); }
    /// Between two rounds: when the next one begins by itself. Where the quest ends before, until when one can still be
    /// begun for coins or a video.
    struct Pause {
        game::Time until;
        bool isLast = false;
    };
    Pause CurrentPause() const;
    /// The other players of the round.
    const game::QuestField& BotInfo();
    /// The name of one of the game's avatars.
    std::string PictureOf(int bot);

private:
    platform::Task<bool> PlaySoloLevel();
    platform::Task<bool> PlayWordlyLevel();

    struct Round {
        game::Time startedAt;
        game::QuestField field;
    };
    std::optional<Round> round;
    bool isBeginning = false;
};

/// For code that runs only while there is one.
ProgressionQuestManager& Quest();

} // namespace client
