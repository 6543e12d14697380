#include "match/board/DropChoice.h"

#include <gtest/gtest.h>

namespace client {

/// In this test, the tray's slots are at y = 0 and the board's cells at y = 100. The trash icon is to the right of the
/// tray.
TEST(DropChoiceTest, ALetterGoesToThePlaceThatItCoversMost) {
    const auto slot = [](int i) { return DropContext::Spot{LetterPlace::InTray(i), {float(i) * 10, 0, 10, 10}}; };
    const auto cell = [](int col) {
        return DropContext::Spot{LetterPlace::On({0, col}), {float(col) * 10, 100, 10, 10}};
    };
    const DropContext context{.from = LetterPlace::InTray(3),
                              .slots = {slot(1), slot(3)},
                              .trashSlots = {{LetterPlace::InTrash(2), {0, -50, 10, 10}}},
                              .cells = {cell(0), cell(1), cell(4)},
                              .trayArea = {-100, -100, 300, 150},
                              .trashIcon = platform::Rect{100, 0, 20, 20}};
    const game::Cell lockedCells[] = {{0, 4}};
    DropContext highlightedSlot = context, openTrash = context, lockedTarget = context, takenFromTrash = context;
    highlightedSlot.slots[0].isHighlighted = true;
    openTrash.openTrashTray = platform::Rect{0, 90, 100, 100};
    lockedTarget.lockedTargets = lockedCells;
    takenFromTrash.from = LetterPlace::InTrash(0);

    const struct {
        const char* name;
        const DropContext& context;
        platform::Vec2 corner;
        LetterPlace expected;
    } cases[] = {
        {"the cell with the largest overlap", context, {6, 100}, LetterPlace::On({0, 1})},
        {"equal overlap: the first cell", context, {5, 100}, LetterPlace::On({0, 0})},
        {"between cells", context, {20, 102}, {}},
        {"a slot", context, {12, 1}, LetterPlace::InTray(1)},
        {"below the board, outside all slots: back to the old slot", context, {60, 30}, LetterPlace::InTray(3)},
        {"the trash icon", context, {105, 5}, LetterPlace::InTrash(2)},
        {"a lesson points at a slot", highlightedSlot, {32, 1}, LetterPlace::InTray(3)},
        {"into the open trash", openTrash, {10, 100}, LetterPlace::InTrash(2)},
        {"outside the open trash", openTrash, {10, 80}, LetterPlace::InTray(3)},
        {"out of the trash, beside the board", takenFromTrash, {60, 120}, LetterPlace::InTray(1)},
        {"a lesson allows another cell", lockedTarget, {0, 100}, {}},
        {"the cell that a lesson allows", lockedTarget, {40, 100}, LetterPlace::On({0, 4})},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        DropContext dropped = c.context;
        dropped.letter = {c.corner.x, c.corner.y, 10, 10};
        EXPECT_EQ(ChooseDrop(dropped), c.expected);
    }
}

} // namespace client
