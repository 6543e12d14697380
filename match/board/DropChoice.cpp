#include "match/board/DropChoice.h"

#include "app/util/Lists.h"

namespace client {

namespace {

using Spots = std::vector<DropContext::Spot>;

const DropContext::Spot* FindMostCovered(const Spots& spots, const platform::Rect& letter) {
    const DropContext::Spot* best = nullptr;
    float largestArea = std::numeric_limits<float>::min();
    for (const auto& spot : spots) {
        const auto shared = spot.area.Intersection(letter);
        if (const float area = shared.width * shared.height; area > largestArea) {
            largestArea = area;
            best = &spot;
        }
    }
    return best;
}

LetterPlace ChooseTrashSlot(const DropContext& context) {
    if (const auto* best = FindMostCovered(context.trashSlots, context.letter)) return best->place;
    return context.trashSlots.empty() ? ChooseTraySlot(context) : context.trashSlots.front().place;
}

LetterPlace ChooseCell(const DropContext& context) {
    const auto* best = FindMostCovered(context.cells, context.letter);
    if (!best || (!context.lockedTargets.empty() && !Contains(context.lockedTargets, best->place.cell))) return {};
    return best->place;
}

} // namespace

LetterPlace ChooseTraySlot(const DropContext& context) {
    Spots slots = context.slots;
    if (std::ranges::any_of(slots, &DropContext::Spot::isHighlighted))
        std::erase_if(slots, [](const auto& slot) { return !slot.isHighlighted; });
    if (const auto* best = FindMostCovered(slots, context.letter)) return best->place;
    if (context.from.kind == LetterPlace::Tray) return context.from;
    return slots.empty() ? LetterPlace() : slots.front().place;
}

LetterPlace ChooseDrop(const DropContext& context) {
    const auto target = context.letter.Centre();
    if (context.openTrashTray && context.openTrashTray->Contains(target)) return ChooseTrashSlot(context);
    if (context.trayArea.Contains(target))
        return context.trashIcon && context.trashIcon->Contains(target) ? ChooseTrashSlot(context)
                                                                        : ChooseTraySlot(context);
    const LetterPlace cell = context.openTrashTray ? LetterPlace() : ChooseCell(context);
    // If no cell accepts the letter, it goes to the tray in two cases: it comes from the trash, or it was dropped
    // beside the open trash panel.
    const bool returnsToTray = context.openTrashTray || context.from.kind == LetterPlace::Trash;
    return cell.kind == LetterPlace::Nowhere && returnsToTray ? ChooseTraySlot(context) : cell;
}

} // namespace client
