#include "match/board/TurnLetters.h"

#include "app/HapticsManager.h"
#include "app/ServiceLocator.h"
#include "app/SoundManager.h"
#include "app/util/Culture.h"
#include "app/ViewEventBus.h"
#include "cosmetics/CosmeticsManager.h"
#include "match/board/BoardLayout.h"
#include "match/board/BoardZoom.h"
#include "match/board/QuibbletLetterTray.h"
#include "match/board/QuibbletsGameTile.h"
#include "match/board/QuibbletsPlaceableLetter.h"
#include "platform/core/Log.h"
#include "platform/motion/Move.h"
#include "platform/scene/Assets.h"

namespace client {

using namespace platform;

namespace {
const Log lettersLog("client.QuibbletLetterTray");
}

void TurnLetters::Describe(Description& d) { d.Bind<&TurnLetters::DragSurface, &TurnLetters::BottomSection>(); }

TurnLetters::Letters TurnLetters::LettersIn(LetterPlace::Kind kind) const {
    Letters found;
    for (const auto& letter : letters)
        if (letter && letter->place.kind == kind) found.push_back(letter);
    return found;
}

void TurnLetters::Clear() {
    ClearTargetHighlight();
    ClearLockedDropTargets();
    HighlightSlots({});
    SetDraggable(false);
    for (const auto& letter : Letters(letters)) Remove(letter);
    letters.clear();
    Part<QuibbletLetterTray>().UpdateTrashBadge(0);
}

void TurnLetters::Remove(Ref<QuibbletsPlaceableLetter> letter) {
    std::erase(letters, letter);
    if (!letter) return;
    if (letter->place.kind == LetterPlace::Tile)
        Part<BoardLayout>().TileAt(letter->place.cell)->SetAttachedLetter(nullptr);
    Destroy(letter->node);
}

QuibbletsPlaceableLetter& TurnLetters::Add(std::string text, LetterPlace place) {
    auto& letter = *Assets::Get().Create("UI/Match/PlaceableLetter", &*DragSurface)->Get<QuibbletsPlaceableLetter>();
    letter.Init(*this, std::move(text));
    if (const auto& cosmetics = ServiceLocator::CosmeticsManager)
        letter.SetTileStyle(cosmetics->GetCosmeticForPlayer(Model().MyPlayerId()));
    const auto& difficulty = Model().State().difficulty();
    letter.LetterScaleFactor = difficulty == "Tutorial" ? 1.5f : difficulty.starts_with("Easy") ? 1.3f : 1.15f;
    letter.node->SetName("Letter_" + letter.Letter());
    letters.push_back(letter);
    MoveLetter(letter, place);
    StopTweens(*letter.node); // new letters appear in their place without moving there
    letter.node->SetAnchoredPosition({0, 0});
    letter.node->SetScale(1);
    return letter;
}

bool TurnLetters::CanHold(const LetterPlace& place) const {
    const auto& tray = Part<QuibbletLetterTray>();
    if (std::ranges::any_of(letters, [&](const auto& other) { return other->place == place; })) return false;
    if (place.kind != LetterPlace::Tile)
        return place.slot >= 0 &&
               place.slot < int((place.kind == LetterPlace::Tray ? tray.Slots : tray.TrashSlots).size());
    const auto* tile = Part<BoardLayout>().TileAt(place.cell);
    return tile && tile->IsLetterCell() && !tile->IsSolved();
}

LetterPlace TurnLetters::FirstFreeSlot() const {
    int slot = 0;
    while (!CanHold(LetterPlace::InTray(slot)) && slot < game::TraySize - 1) ++slot;
    return LetterPlace::InTray(slot);
}

void TurnLetters::Restore(const std::vector<LocallyPlacedLetter>& saved) {
    for (const auto& letter : saved) {
        auto place = letter.InTray    ? LetterPlace::InTray(letter.TrayIndex)
                     : letter.InTrash ? LetterPlace::InTrash(letter.TrayIndex)
                                      : LetterPlace::On({letter.Row, letter.Col});
        if (!CanHold(place)) { // the saved file is damaged
            if (letter.InTray)
                lettersLog.Error(
                    "QuibbletLetterTray AttachLetter letterStateTrayIndex {} out of bounds Slots length {}",
                    letter.TrayIndex, game::TraySize);
            else
                lettersLog.Error("The letter {} cannot lie on row {}, column {}", letter.Letter, letter.Row,
                                 letter.Col);
            place = FirstFreeSlot();
        }
        Add(letter.Letter, place);
    }
}

Task<void> TurnLetters::AnimateNewLetters(std::vector<std::string> newLetters, bool areTossed) {
    const auto& tray = Part<QuibbletLetterTray>();
    const Vec3 rollStart = tray.RollTileStartPosition ? tray.RollTileStartPosition->WorldPosition() : Vec3();
    using enum QuibbletsPlaceableLetter::Intro;
    const auto intro = areTossed ? Toss : tray.ShouldShowRollAnimation() ? Roll : Plain;
    std::vector<Task<void>> intros;
    for (const auto& text : newLetters)
        intros.push_back(Add(text, FirstFreeSlot()).PlayIntro(intro, int(intros.size()), rollStart));
    Save(); // the letters are no longer in the bag, so save them at once
    co_await AllOf(std::move(intros));
    RaiseViewEventLater(game::WordTrayAnimationCompleteViewEvent());
}

std::vector<LocallyPlacedLetter> TurnLetters::ToSavedLetters() const {
    std::vector<LocallyPlacedLetter> saved;
    for (const auto& letter : letters) {
        const auto& place = letter->place;
        saved.push_back({.Letter = letter->Letter(),
                         .InTray = place.kind == LetterPlace::Tray,
                         .InTrash = place.kind == LetterPlace::Trash,
                         .TrayIndex = place.slot,
                         .Row = place.cell.row,
                         .Col = place.cell.col});
    }
    return saved;
}

void TurnLetters::SetDraggable(bool draggable) {
    for (const auto& letter : letters) letter->isDraggable = draggable;
    if (const auto selected = std::exchange(selectedLetter, nullptr)) selected->Lift(false);
    Part<QuibbletLetterTray>().SetTrashEnabled(draggable);
}

void TurnLetters::DisableLetterTray() {
    SetDraggable(false);
    ReturnDraggedLetters();
}

void TurnLetters::ReturnDraggedLetters() {
    ClearTargetHighlight();
    for (const auto& letter : Letters(letters)) {
        if (!letter->IsBeingDragged()) continue;
        letter->StopDragging();
        MoveLetter(*letter, ChooseTraySlot(GetDropContext(*letter)));
        Model().Turn().LocalLetters = ToSavedLetters();
    }
}

void TurnLetters::SetActiveLettersDraggable(bool draggable) {
    for (const auto& letter : LettersIn(LetterPlace::Tile)) letter->isDraggable = draggable;
}

void TurnLetters::SetTrayDraggable(bool draggable) {
    for (const auto& letter : LettersIn(LetterPlace::Tray)) letter->isDraggable = draggable;
}

void TurnLetters::SetLockedDropTargets(std::vector<game::Cell> cells) {
    auto& layout = Part<BoardLayout>();
    for (const auto cell : std::exchange(lockedDropTargets, std::move(cells)))
        if (auto* tile = layout.TileAt(cell)) tile->ToggleFTUEHighlight(false);
    for (const auto cell : lockedDropTargets)
        if (auto* tile = layout.TileAt(cell)) tile->ToggleFTUEHighlight(true);
}

void TurnLetters::HighlightSlots(std::set<int> slots) {
    highlightedSlots = std::move(slots);
    for (const auto& letter : LettersIn(LetterPlace::Tray))
        letter->isDraggable = highlightedSlots.contains(letter->place.slot);
    Part<QuibbletLetterTray>().ShowHighlights(highlightedSlots);
}

void TurnLetters::ClearSlotHighlights() {
    highlightedSlots.clear();
    SetTrayDraggable(true);
    Part<QuibbletLetterTray>().ShowHighlights({});
}

Node& TurnLetters::ParentFor(const LetterPlace& place) const {
    const auto& tray = Part<QuibbletLetterTray>();
    switch (place.kind) {
    case LetterPlace::Tray: return *tray.Slots.at(place.slot);
    case LetterPlace::Trash: return *tray.TrashSlots.at(place.slot);
    case LetterPlace::Tile: return *Part<BoardLayout>().TileAt(place.cell)->AttachmentContainer;
    case LetterPlace::Nowhere: break;
    }
    return *DragSurface;
}

void TurnLetters::MoveLetter(QuibbletsPlaceableLetter& letter, LetterPlace to) {
    auto& layout = Part<BoardLayout>();
    const bool hasMoved = letter.place != to;
    if (letter.place.kind == LetterPlace::Tile) layout.TileAt(letter.place.cell)->SetAttachedLetter(nullptr);
    letter.place = to;
    letter.ExtendedGrabSurface->SetActive(to.kind != LetterPlace::Tile);
    if (to.kind == LetterPlace::Tile) layout.TileAt(to.cell)->SetAttachedLetter(&letter);

    letter.node->SetParent(&ParentFor(to), Keep::PlaceOnScreen);
    StopTweens(*letter.node);
    const Timing timing{Seconds(.14), Ease::OutCubic};
    MoveTo(*letter.node, {0, 0}, timing);
    ScaleTo(*letter.node, 1, timing);

    Part<QuibbletLetterTray>().UpdateTrashBadge(int(LettersIn(LetterPlace::Trash).size()));
    if (to.kind != LetterPlace::Tile) {
        RaiseViewEventLater(game::LetterPlacedInTrayViewEvent());
    } else if (hasMoved) { // a letter that returns to its cell does not complete a step of a lesson
        RaiseViewEventLater(game::LetterPlacedViewEvent());
        LookForCompletedHintsForViewEvent();
    }
}

Task<void> TurnLetters::AnimateAttach(QuibbletsPlaceableLetter& letter, game::Cell cell) {
    auto& tile = *Part<BoardLayout>().TileAt(cell);
    if (auto* displacedLetter = tile.AttachedLetter()) MoveLetter(*displacedLetter, letter.place);
    MoveLetter(letter, LetterPlace::On(cell));
    Save();
    PlayClip("LetterPickUp");

    const Ref node = letter.node;
    StopTweens(*node);
    node->SetParent(&*DragSurface, Keep::PlaceOnScreen); // drawn above everything on its way
    const Vec3 start = node->WorldPosition(), end = tile.AttachmentContainer->WorldPosition(), offset = end - start;
    const Seconds length(.5 + std::min(1.f, (offset.x * offset.x + offset.y * offset.y) / 25));
    const Vec3 curvePoint{start.x + .3f * offset.x, start.y + .8f * offset.y, start.z};
    const auto distance = [](Vec3 a, Vec3 b) { return std::hypot(a.x - b.x, a.y - b.y); };
    const float firstDistance = distance(start, curvePoint), totalDistance = firstDistance + distance(curvePoint, end);
    const float firstShare = totalDistance > 0 ? firstDistance / totalDistance : 1;
    ScaleTo(*node, tile.node->Scale().x, {length});
    co_await MoveInWorldTo(*node, curvePoint, {length * firstShare, Ease::Linear});
    if (!node) co_return;
    co_await MoveInWorldTo(*node, end, {length * (1 - firstShare), Ease::Linear});
    if (!node || letter.place != LetterPlace::On(cell)) co_return;
    node->SetParent(&ParentFor(letter.place), Keep::PlaceOnScreen);
    node->SetAnchoredPosition({0, 0});
    node->SetScale(1);
    PlayClip("LetterSnap");
}

Task<void> TurnLetters::ReturnToTray(QuibbletsPlaceableLetter& letter, int slot, float speed) {
    PlayClip("LetterPickUp");
    MoveLetter(letter, LetterPlace::InTray(slot));
    Node& letterNode = *letter.node;
    StopTweens(letterNode); // stops the short default movement that MoveLetter has started
    const Seconds length(.35 / speed);
    MoveXTo(letterNode, 0, {length, Ease::InCubic});
    ScaleTo(letterNode, 1, {length});
    co_await MoveYTo(letterNode, 0, {length, Ease::Linear});
    if (letter.node) PlayClip("LetterSnap");
}

void TurnLetters::LookForCompletedHintsForViewEvent() const {
    const auto isCorrect = [](const QuibbletsGameTile* tile) {
        return tile->IsSolved() || (tile->AttachedLetter() && tile->IsAnswer(tile->AttachedLetter()->Letter()));
    };
    bool areAllWordsCorrect = true;
    for (const auto& word : Model().State().hints()) {
        if (word.is_solved()) continue;
        if (!std::ranges::all_of(Part<BoardLayout>().TilesOf(word), isCorrect)) {
            areAllWordsCorrect = false;
            continue;
        }
        game::HintCompletedOnBoardViewEvent event;
        event.set_word(ToUpper(word.answer()));
        RaiseViewEventLater(std::move(event));
    }
    if (areAllWordsCorrect) RaiseViewEventLater(game::GameboardCompletedViewEvent());
}

bool TurnLetters::IsFree(const LetterPlace& place, const QuibbletsPlaceableLetter& except) const {
    return std::ranges::none_of(letters, [&](const auto& other) { return other != &except && other->place == place; });
}

DropContext TurnLetters::GetDropContext(const QuibbletsPlaceableLetter& letter) const {
    const auto* zoom = node->GetBelow<BoardZoom>();
    const auto& tray = Part<QuibbletLetterTray>();
    DropContext context{.letter = letter.TargetArea(), .from = letter.place, .trayArea = WorldRect(*BottomSection)};
    const auto addSpot = [&](std::vector<DropContext::Spot>& spots, LetterPlace place, const Node& area) {
        if (IsFree(place, letter)) spots.push_back({place, WorldRect(area)});
    };
    for (int i = 0; i < int(tray.Slots.size()); ++i) addSpot(context.slots, LetterPlace::InTray(i), *tray.Slots[i]);
    for (int i = 0; i < int(tray.TrashSlots.size()); ++i)
        addSpot(context.trashSlots, LetterPlace::InTrash(i), *tray.TrashSlots[i]);
    for (const auto* tile : Part<BoardLayout>().Tiles())
        if (tile->IsLetterCell() && !tile->IsSolved() && (!zoom || zoom->IsCellVisible(*tile->node)))
            addSpot(context.cells, LetterPlace::On(tile->Cell()), *tile->node);
    if (tray.HasTrash()) context.trashIcon = WorldRect(*tray.TrashCan);
    if (tray.IsTrashTrayOpen()) context.openTrashTray = WorldRect(*tray.TrashCanTarget);
    context.lockedTargets = lockedDropTargets;
    for (auto& slot : context.slots) slot.isHighlighted = highlightedSlots.contains(slot.place.slot);
    return context;
}

void TurnLetters::OnLetterBeganDragging(QuibbletsPlaceableLetter& letter) {
    if (const auto previousSelection = std::exchange(selectedLetter, nullptr))
        previousSelection->Lift(previousSelection.Get() == &letter);
    letter.node->SetParent(&*DragSurface, Keep::PlaceOnScreen);
    StopTweens(*letter.node);
    // Scales the letter to the size that it will have on the board.
    const auto& tiles = Part<BoardLayout>().Tiles();
    if (!tiles.empty()) {
        const auto* zoom = node->GetBelow<BoardZoom>();
        ScaleTo(*letter.node, tiles.front()->node->Scale().x * (zoom ? zoom->Zoom() : 1), {Seconds(.12)});
    }
    letterPickedUp();
}

void TurnLetters::OnLetterDragged(QuibbletsPlaceableLetter& letter) {
    // While the trash panel is open, dragging a letter to the panel's cancel area closes it. The drag goes on.
    auto& tray = Part<QuibbletLetterTray>();
    if (tray.IsTrashTrayOpen() && WorldRect(*tray.TrashCanCancelTarget).Contains(letter.TargetArea().Centre()))
        tray.CloseTrashTray();
    const LetterPlace place = ChooseDrop(GetDropContext(letter));
    HighlightTarget(letter, place.kind == LetterPlace::Tile ? Part<BoardLayout>().TileAt(place.cell) : nullptr);
}

void TurnLetters::HighlightTarget(const QuibbletsPlaceableLetter& letter, QuibbletsGameTile* tile) {
    if (target.Get() == tile) return;
    ClearTargetHighlight();
    target = tile;
    if (tile) tile->ShowAsTarget(letter.LetterScaleFactor);
}

void TurnLetters::ClearTargetHighlight() {
    if (target) target->EndAsTarget();
    target = nullptr;
}

float TurnLetters::HeightAboveFinger(float fingerY) const {
    // Over the tray and the trash, the letter is closer to the finger. Otherwise the finger would have to leave the
    // screen to reach them.
    constexpr float overBoard = 150, overTrash = 35, fadeDistance = 300;
    const Rect bottom = WorldRect(*BottomSection);
    const float unit = bottom.height / BottomSection->Size().y;
    const float depth = (bottom.y + bottom.height - fingerY) / unit;
    return unit * std::lerp(overBoard, overTrash, std::clamp(depth / fadeDistance, 0.f, 1.f));
}

void TurnLetters::OnLetterDropped(QuibbletsPlaceableLetter& letter) {
    ClearTargetHighlight();
    DropLetter(letter, ChooseDrop(GetDropContext(letter)));
}

void TurnLetters::DropLetter(QuibbletsPlaceableLetter& letter, LetterPlace chosen) {
    const LetterPlace from = letter.place;
    const LetterPlace to = chosen.kind == LetterPlace::Nowhere ? from : chosen;
    auto& tray = Part<QuibbletLetterTray>();
    const bool isDroppedOnTrashCan = to.kind == LetterPlace::Trash && !tray.IsTrashTrayOpen();
    if (chosen.kind != LetterPlace::Nowhere) {
        PlayClip(isDroppedOnTrashCan ? "TrashIn" : "LetterSnap");
        PlayExpression(HapticsExpression::ImpactLight);
    }
    MoveLetter(letter, to);
    if (isDroppedOnTrashCan) tray.JiggleTrashCan();
    Save();
    letterPutDown();
}

void TurnLetters::OnLetterTapped(QuibbletsPlaceableLetter& letter) {
    const auto previousSelection = std::exchange(selectedLetter, nullptr);
    if (previousSelection) previousSelection->Lift(false);
    if (previousSelection.Get() == &letter || !letter.isDraggable) return;
    selectedLetter = letter;
    letter.Lift(true);
}

bool TurnLetters::MoveSelectedLetter(Vec2 point) {
    const auto letter = std::exchange(selectedLetter, nullptr);
    if (!letter || !letter->isDraggable) return false;
    Node& letterNode = *letter->node;
    const Vec3 oldPosition = letterNode.WorldPosition(), tapPosition = Engine::Get().ScreenToWorld(point);
    letterNode.SetWorldPosition({tapPosition.x, tapPosition.y, oldPosition.z});
    const LetterPlace chosen = ChooseDrop(GetDropContext(*letter));
    letterNode.SetWorldPosition(oldPosition);
    letter->Lift(false);
    if (chosen.kind != LetterPlace::Tile) return true;
    letterPickedUp();
    DropLetter(*letter, chosen);
    return true;
}

} // namespace client
