#pragma once

#include "modes/solo/board/SoloPowerups.h"

namespace client {

/// Offers power-ups while the player solves a board: when the board is full but has mistakes, when the player is idle,
/// and when the player leaves.
class SoloPrompts : public platform::Component {
public:
    static void Describe(platform::Description&) {}

    void Init(SoloGridGame& board, SoloPowerups& newPowerups);
    /// Restarts the idle timer. When it expires, the player is offered letters.
    void ResetHintPromptTimer();
    /// Offers letters if the player has been idle for long enough. Call this in each frame while the board's clock is
    /// running.
    void OnUpdate();
    /// Offers to mark the mistakes if the board is full but not solved. Does so only once per board. Returns whether
    /// the offer was shown.
    bool TryPromptSeeWrong();
    /// Offers to reveal letters when the player leaves the board, unless there was such an offer recently. Returns true
    /// if the player accepts the letters and stays.
    platform::Task<bool> OfferOnLeaving();

private:
    enum class PromptSource { InGame, ExitGame };
    /// Offers to reveal letters. Returns whether the player accepted.
    platform::Task<bool> OfferLetters(int etid, PromptSource source);
    bool WasPromptedRecently() const;

    platform::Ref<SoloGridGame> grid;
    platform::Ref<SoloPowerups> powerups;
    platform::Seconds idleSince{0};
    int numHintPrompts = 0;
    bool hasPromptedSeeWrong = false;
};

} // namespace client
