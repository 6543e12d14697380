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

LetterPlace ChooseTrashSlot(const DropContext& scene) {
    if (const auto* best = FindMostCovered(scene.trashSlots, scene.letter)) return best->place;
    return scene.trashSlots.empty() ? ChooseTraySlot(scene) : scene.trashSlots.front().place;
}

LetterPlace ChooseCell(const DropContext& scene) {
    const auto* best = FindMostCovered(scene.cells, scene.letter);
    if (!best || (!scene.lockedTargets.empty() && !Contains(scene.lockedTargets, best->place.cell))) return {};
    return best->place;
}

} // namespace

LetterPlace ChooseTraySlot(const DropContext& scene) {
    Spots slots = scene.slots;
    if (std::ranges::any_of(slots, &DropContext::Spot::isHighlighted))
        std::erase_if(slots, [](const auto& slot) { return !slot.isHighlighted; });
    if (const auto* best = FindMostCovered(slots, scene.letter)) return best->place;
    if (scene.from.kind == LetterPlace::Tray) return scene.from;
    return slots.empty() ? LetterPlace() : slots.front().place;
}

LetterPlace ChooseDrop(const DropContext& scene) {
    const auto target = scene.letter.Centre();
    if (scene.openTrashTray && scene.openTrashTray->Contains(target)) return ChooseTrashSlot(scene);
    if (scene.bottomSection.Contains(target))
        return scene.trashIcon && scene.trashIcon->Contains(target) ? ChooseTrashSlot(scene) : ChooseTraySlot(scene);
    const LetterPlace cell = scene.openTrashTray ? LetterPlace() : ChooseCell(scene);
    // A letter from the trash goes to the tray if it misses the board.
    const bool returnsToTray = scene.openTrashTray || scene.from.kind == LetterPlace::Trash;
    return cell.kind == LetterPlace::Nowhere && returnsToTray ? ChooseTraySlot(scene) : cell;
}

} // namespace client
