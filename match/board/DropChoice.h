#pragma once

#include "levels/BoardGrid.h"
#include "platform/core/Geometry.h"

namespace client {

/// The place of a letter in the player's current turn.
struct LetterPlace {
    enum Kind { Nowhere, Tray, Trash, Tile };
    Kind kind = Nowhere;
    int slot = 0; // index in the tray or in the trash
    game::Cell cell = {};

    static LetterPlace InTray(int slot) { return {Tray, slot}; }
    static LetterPlace InTrash(int slot) { return {Trash, slot}; }
    static LetterPlace On(game::Cell cell) { return {Tile, 0, cell}; }
    bool operator==(const LetterPlace&) const = default;
};

/// Everything that decides where a dropped letter goes. All rectangles are in world units.
struct DropContext {
    struct Spot {
        LetterPlace place;
        platform::Rect area;
        /// Whether this slot of the tray is highlighted. While some slots are highlighted, a letter cannot be moved to
        /// the others.
        bool isHighlighted = false;
    };
    platform::Rect letter;
    LetterPlace from;
    std::vector<Spot> slots, trashSlots, cells; // free places, and the old place of the dropped letter
    platform::Rect trayArea;
    std::optional<platform::Rect> trashIcon;        // none in matches without a trash
    std::optional<platform::Rect> openTrashTray;    // the trash tray, while it is open
    std::span<const game::Cell> lockedTargets = {}; // if not empty, the only cells that accept a letter
};

/// Returns where a dropped letter goes. `Nowhere` means that the letter returns to its old place.
LetterPlace ChooseDrop(const DropContext& context);
/// Returns the tray slot that the letter covers most. If it covers none, a letter from the tray returns to its old
/// slot, and any other letter goes to the first free slot.
LetterPlace ChooseTraySlot(const DropContext& context);

} // namespace client
