#pragma once

#include "match/turn/BoardPart.h"
#include "platform/draw/Text.h"
#include "platform/scene/Canvas.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// A survivor round: one turn against the clock, in which the player has to place enough correct letters. There is no
/// opponent and no score.
class SurvivorTurn : public BoardPart {
public:
    /// Returns how many correct letters the player has to place; 0 if the match is no survivor round.
    int LettersGoal() const;
    /// Shows the goal of the round, then uncovers the board and sets the timer.
    platform::Task<void> BeginRound();
    /// Tells the player that the turn cannot end yet, since there are fewer letters on the board than the goal.
    platform::Task<void> PopSurvivorLettersSubmit();
    /// Checks the letters, shows whether the player has survived, and then lets the survivor mode continue.
    platform::Task<void> BeginSurvivorModeEndTurn();

    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    void UpdateFromMatch();
    platform::Task<void> ShowResult(bool hasSurvived);

    platform::Ref<platform::Node> SurvivorHudContainer;
    platform::Ref<platform::Text> SurvivorModeObjectiveLabel;
    platform::Ref<platform::OpacityGroup> SurvivorResultContainer;
    platform::Ref<StateSwitch> SurvivorResultState; // states: won, lost
    // The header above the board. In a survivor round, it shows the round and the number of players left. In all other
    // matches, it shows both players with their scores.
    platform::Ref<StateSwitch> HeaderSwitch; // states: round, match
    platform::Ref<platform::Text> RoundLabel, PlayersLeftLabel;
};

} // namespace client
