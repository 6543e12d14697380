#pragma once

#include "levels/LetterBag.h"
#include "match/board/BoardLayout.h"
#include "match/board/QuibbletsGameTile.h"
#include "match/board/QuibbletsPlaceableLetter.h"
#include "match/board/TurnLetters.h"
#include "match/QuibbletsGameboard.h"
#include "platform/run/Driver.h"

namespace client {

/// Drags a letter from the tray to a cell of the board where it is correct. Returns false if there is no such letter.
inline bool PlaceCorrectLetter(platform::Driver& driver) {
    const platform::Node& board = *ShownBoard()->node;
    for (const auto& letter : board.Get<TurnLetters>()->LettersIn(LetterPlace::Tray))
        for (const auto* tile : board.Get<BoardLayout>()->Tiles())
            if (letter->isDraggable && tile->IsLetterCell() && !tile->IsSolved() && !tile->AttachedLetter() &&
                tile->IsAnswer(letter->Letter())) {
                driver.Drag(letter->node->Name(), tile->node->Name());
                return true;
            }
    return false;
}

/// Places all letters of the tray that have a correct cell on the board.
inline void PlaceCorrectLetters(platform::Driver& driver) {
    for (int letters = 0; letters < game::TraySize && PlaceCorrectLetter(driver); ++letters) {
    }
}

} // namespace client
