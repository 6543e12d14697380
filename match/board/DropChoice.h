#pragma once

#include "levels/BoardGrid.h"
#include "platform/core/Geometry.h"

namespace client {

/// Where a letter of the turn can lie.
struct LetterPlace {
    enum Kind { Nowhere, Tray, Trash, Tile };
    Kind kind = Nowhere;
    int slot = 0; // of the tray or the trash
    game::Cell cell = {};

    static LetterPlace InTray(int slot) { return {Tray, slot}; }
    static LetterPlace InTrash(int slot) { return {Trash, slot}; }
    static LetterPlace On(game::Cell cell) { return {Tile, 0, cell}; }
    bool operator==(const LetterPlace&) const = default;
};

/// All that decides where a dropped letter goes. Rectangles are as they appear on screen.
struct DropScene {
    struct Spot {
        LetterPlace place;
        platform::Rect area;
        bool isLit = false; // a lesson points at it: then letters go back to such slots alone
    };
    platform::Rect letter;
    LetterPlace from;
    std::vector<Spot> slots, trashSlots, cells; // those that are free, or the letter's own
    platform::Rect bottomSection;
    std::optional<platform::Rect> trashIcon;        // none in matches without a trash
    std::optional<platform::Rect> openTrash;        // the trash tray, while it is open
    std::span<const game::Cell> lockedTargets = {}; // not empty: the only cells that take a letter
};

/// The place that the letter covers most. Nowhere: it goes back where it came from.
LetterPlace ChooseDrop(const DropScene& scene);
/// The slot that it covers most, else the one it came from, else the first that is free.
LetterPlace ChooseTraySlot(const DropScene& scene);

} // namespace client
