#pragma once

#include "match/turn/BoardPart.h"
#include "platform/draw/Text.h"
#include "platform/scene/Canvas.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// A survivor's round is one turn against the clock: whoever finds enough letters stays in. Nobody answers, and nothing
/// scores.
class SurvivorTurn : public BoardPart {
public:
    /// How many letters he needs; 0 in all other matches.
    int Goal() const;
    /// What the round asks for; then the board is open.
    platform::Task<void> BeginRound();
    /// He does not end his turn with fewer letters on the board.
    platform::Task<void> PopSurvivorLettersSubmit();
    /// His letters are judged. Ends when the mode has led him on.
    platform::Task<void> BeginSurvivorModeEndTurn();

    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    void Follow();
    platform::Task<void> ShowResult(bool hasSurvived);

    platform::Ref<platform::Node> SurvivorHudContainer;
    platform::Ref<platform::Text> SurvivorModeObjectiveLabel;
    platform::Ref<platform::OpacityGroup> SurvivorResultContainer;
    platform::Ref<StateSwitch> SurvivorResultState; // won, lost
    // Above the board: which round it is, and how many are still in; in all other matches two players and their scores.
    platform::Ref<StateSwitch> HeaderSwitch; // round, match
    platform::Ref<platform::Text> RoundLabel, PlayersLeftLabel;
};

} // namespace client
