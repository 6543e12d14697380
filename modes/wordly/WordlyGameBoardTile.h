#pragma once

#include "platform/core/Task.h"
#include "platform/scene/Canvas.h"
#include "ui/keyboard/LetterLook.h"

namespace client {

/// One letter of a guess, with its animations.
class WordlyGameBoardTile : public platform::Component {
public:
    static void Describe(platform::Description& d);

    const std::string& Letter() const { return look->Letter(); }
    void SetLetter(const std::string& letter) { look->SetLetter(letter); }
    void SetLetterState(game::WordlyLetterState state) { look->SetLetterState(state); }
    /// Whether the player can enter a letter into this tile.
    bool IsFree() const { return !isLockedIn && Letter().empty(); }

    void SetHidden() { group->opacity = 0; }
    void Fade(bool fadeIn, platform::Seconds duration, platform::Seconds delay);
    void PlayLetterSetAnim();
    platform::Task<void> PlayLetterRevealAnim(std::chrono::milliseconds delay, game::WordlyLetterState state);
    platform::Task<void> PlayWordCorrectAnim(std::chrono::milliseconds delay);
    void PlayInvalidAnim();

    bool isLockedIn = false; // true for a fixed letter, which a power-up has revealed or the last guess has found

private:
    platform::Ref<LetterLook> look; // the part of the tile that animations move; the tile's own node stays in place
    platform::Ref<platform::OpacityGroup> group, invalidState;
};

} // namespace client
