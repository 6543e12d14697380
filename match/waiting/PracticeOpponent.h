#pragma once

#include "levels/BoardGrid.h"
#include "match/waiting/Opponent.h"

namespace client {

/// The computer's turns in a match on the device.
class PracticeOpponent : public Opponent {
public:
    bool PlaysIn(const Match& match) const override { return match.IsPractice; }
    platform::Task<void> TakeTurn() override { return TakePracticeTurn({}); }
    /// A lesson may say on which cells letters appear.
    platform::Task<void> TakePracticeTurn(std::vector<game::Cell> scripted);

    static void Describe(platform::Description&) {}

private:
    platform::Task<void> ShowInterstitialIfDue();
    platform::Errand<void> Store(game::QuibbletGameState state, bool isOver);
};

} // namespace client
