#pragma once

#include "modes/solo/board/SoloPowerups.h"

namespace client {

/// Offers power-ups on a solo board: for mistakes on a full board, after some idle time, and on leaving.
class SoloPrompts : public platform::Component {
public:
    static void Describe(platform::Description&) {}

    void Init(SoloGridGame& board, SoloPowerups& help);
    /// Restarts the idle time after which letters are offered.
    void ResetHintPromptTimer();
    /// Called each frame while the play clock runs.
    void OnUpdate();
    /// Offers to mark the mistakes on a full board, once per board.
    bool TryPromptSeeWrong();
    /// Offers letters to a leaving player. Returns true if the player accepts them and stays.
    platform::Task<bool> OfferOnLeaving();

private:
    enum class Moment { InGame, ExitGame };
    /// Returns whether the player accepted the letters.
    platform::Task<bool> OfferLetters(int etid, Moment moment);
    bool WasPromptedRecently() const;

    platform::Ref<SoloGridGame> grid;
    platform::Ref<SoloPowerups> powerups;
    platform::Seconds lastHintPromptTime{0};
    int numHintPrompts = 0;
    bool hasPromptedSeeWrong = false;
};

} // namespace client
