#pragma once

#include "levels/BoardGrid.h"
#include "match/waiting/Opponent.h"

namespace client {

/// Plays the bot's turns in practice matches.
class PracticeOpponent : public Opponent {
public:
    bool PlaysIn(const Match& match) const override { return match.IsPractice; }
    platform::Task<void> TakeTurn() override { return TakePracticeTurn({}); }
    /// `scripted`: the cells that a lesson wants to be filled; empty for a normal turn.
    platform::Task<void> TakePracticeTurn(std::vector<game::Cell> scripted);

    static void Describe(platform::Description&) {}

private:
    platform::Task<void> ShowInterstitialIfDue();
    platform::Errand<void> Store(game::QuibbletGameState state, bool isOver);
};

} // namespace client
