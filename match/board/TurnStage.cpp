#include "match/board/TurnStage.h"

#include "match/board/BoardLayout.h"
#include "match/board/QuibbletsGameTile.h"
#include "platform/motion/Move.h"
#include "platform/motion/TweenSequence.h"

namespace client {

using namespace platform;

void TurnStage::Describe(Description& d) {
    d.Bind<&TurnStage::WordCompleteScrim, &TurnStage::middleLabel, &TurnStage::middleLabelText,
           &TurnStage::scoreFlyupContainer>();
}

std::shared_ptr<void> TurnStage::RestoreOnExit() {
    return std::shared_ptr<void>(this, [stage = Ref(*this)](void*) {
        if (!stage) return;
        stage->Lower();
        stage->FadeScrim(false);
    });
}

void TurnStage::FadeScrim(bool shown) {
    if (std::exchange(isDark, shown) == shown) return;
    auto& scrim = *WordCompleteScrim;
    if (!scrim.node->IsActive()) scrim.opacity = 0;
    StopTweens(scrim);
    scrim.node->SetActive(true);
    FadeTo(scrim, shown ? 1 : 0, {Part<TurnPace>().Length(.25)}).OnComplete([shown, node = scrim.node] {
        node->SetActive(shown);
    });
}

void TurnStage::Lower() {
    for (const auto& tile : std::exchange(highlightedCells, {}))
        if (tile) {
            if (tile->Clues) tile->Clues->Emphasize(ClueCell::Half::Both);
            tile->Lower();
        }
}

void TurnStage::HighlightCells(std::vector<QuibbletsGameTile*> cells) {
    Lower();
    FadeScrim(true);
    WordCompleteScrim->node->SetAsLastSibling();
    for (auto* tile : cells) {
        tile->Raise();
        highlightedCells.emplace_back(*tile);
    }
}

void TurnStage::HighlightWord(const game::QuibbletHint& word) {
    const auto& layout = Part<BoardLayout>();
    auto cells = layout.TilesOf(word);
    auto* clue = layout.ClueTileOf(word);
    if (clue) cells.push_back(clue); // last, as its arrow reaches into the word
    HighlightCells(std::move(cells));
    if (clue) clue->Clues->Emphasize(word.is_vertical() ? ClueCell::Half::Lower : ClueCell::Half::Upper);
}

Vec3 TurnStage::PositionBeside(const game::QuibbletHint& word) const {
    const auto& layout = Part<BoardLayout>();
    const auto cells = layout.TilesOf(word);
    if (cells.empty()) return Middle();
    const Vec3 first = cells.front()->node->WorldPosition(), last = cells.back()->node->WorldPosition();
    const auto corners = cells.front()->node->WorldCorners();
    const float cell = corners[2].x - corners[0].x;
    Vec3 middle = (first + last) * .5f;
    if (!word.is_vertical())
        middle.y += cell * 1.1f;
    else
        middle.x += word.col() < Model().State().cols() / 2 ? cell * 1.35f : -cell * 1.35f;
    return middle;
}

Vec3 TurnStage::PositionBeside(const QuibbletsGameTile& cell) const {
    const auto corners = cell.node->WorldCorners();
    const bool isLeft = cell.node->WorldPosition().x < Middle().x;
    return {corners[isLeft ? 2 : 0].x, corners[2].y, 0};
}

EndTurnScoreFlyup& TurnStage::CreateScoreFlyup(Vec3 place) {
    return EndTurnScoreFlyup::Create(*scoreFlyupContainer, place, Part<TurnPace>());
}

void TurnStage::FlyScore(Vec3 from, EndTurnScoreFlyup::Points points, Ref<Node> to, std::function<void()> onArrival) {
    flights.push_back(FlyAndCount(&CreateScoreFlyup(from), points, std::move(to), std::move(onArrival)));
}

Task<void> TurnStage::FlyAndCount(EndTurnScoreFlyup* flyup, EndTurnScoreFlyup::Points points, Ref<Node> to,
                                  std::function<void()> onArrival) {
    co_await flyup->Play(points, std::move(to));
    onArrival();
}

Task<void> TurnStage::AwaitFlights() { return AllOf(std::exchange(flights, {})); }

Task<void> TurnStage::PlayMiddleLabel(std::string text) {
    const auto& pace = Part<TurnPace>();
    const Seconds fade = pace.Length(.3), rise = pace.Length(1.1);
    auto& body = *middleLabel->node;
    middleLabelText->SetText(std::move(text));
    StopTweensWithin(body);
    body.SetActive(true);
    body.SetAnchoredPosition({0, 0});
    body.SetScale(0);
    middleLabel->opacity = 0;
    co_await TweenSequence()
        .Then(ScaleTo(body, 1, {fade, Ease::OutBack}))
        .With(FadeTo(*middleLabel, 1, {fade}))
        .With(MoveYTo(body, 100, {rise}))
        .At(rise, FadeTo(*middleLabel, 0, {fade}))
        .Start();
    body.SetActive(false);
}

void TurnStage::Reset() {
    Lower();
    flights.clear();
    for (auto* flyup : scoreFlyupContainer->Children()) Destroy(*flyup);
    isDark = false;
    StopTweensWithin(*WordCompleteScrim->node);
    WordCompleteScrim->node->SetActive(false);
    StopTweensWithin(*middleLabel->node);
    middleLabel->node->SetActive(false);
}

} // namespace client
