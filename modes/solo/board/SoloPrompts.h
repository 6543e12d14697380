#pragma once

#include "modes/solo/board/SoloPowerups.h"

namespace client {

/// Offers help on a solo board without being asked: when it is full of mistakes, after a long pause, and on leaving.
class SoloPrompts : public platform::Component {
public:
    static void Describe(platform::Description&) {}

    void Init(SoloGridGame& board, SoloPowerups& help);
    /// The player did something: the pause begins anew.
    void ResetHintPromptTimer();
    /// Called while the board is played.
    void OnUpdate();
    /// Mistakes on a full board, once for each.
    bool TryPromptSeeWrong();
    /// Before the player leaves. True when he took them, and stays.
    platform::Task<bool> OfferOnLeaving();

private:
    enum class Moment { InGame, ExitGame };
    /// True when he took them.
    platform::Task<bool> OfferLetters(int etid, Moment moment);
    bool WasAskedLately() const;

    platform::Ref<SoloGridGame> grid;
    platform::Ref<SoloPowerups> powerups;
    platform::Seconds lastHintPromptTime{0};
    int numHintPrompts = 0;
    bool hasPromptedSeeWrong = false;
};

} // namespace client
