#pragma once

#include "levels/BoardGrid.h"
#include "match/waiting/Opponent.h"

namespace client {

/// Plays the bot's turns in practice matches.
class PracticeOpponent : public Opponent {
public:
    bool PlaysIn(const Match& match) const override { return match.IsPractice; }
    platform::Task<void> TakeTurn() override { return TakePracticeTurn({}); }
    /// Plays the bot's turn. In a lesson, `scriptedCells` are the cells that the bot should fill. If the list is empty,
    /// or if the bot has a difficulty setting, the bot chooses the cells.
    platform::Task<void> TakePracticeTurn(std::vector<game::Cell> scriptedCells);

    static void Describe(platform::Description&) {}

private:
    platform::Task<void> ShowInterstitialIfDue();
    platform::DetachedTask<void> StoreTurn(game::QuibbletGameState state, bool isOver);
};

} // namespace client
