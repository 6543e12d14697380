#include "match/board/ScoringSpotlight.h"

#include "match/board/BoardLayout.h"
#include "match/board/QuibbletsGameTile.h"
#include "platform/motion/Move.h"
#include "platform/motion/TweenSequence.h"

namespace client {

using namespace platform;

void ScoringSpotlight::Describe(Description& d) {
    d.Bind<&ScoringSpotlight::WordCompleteScrim, &ScoringSpotlight::middleLabel, &ScoringSpotlight::middleLabelText,
           &ScoringSpotlight::scoreFlyupContainer>();
}

std::shared_ptr<void> ScoringSpotlight::RestoreOnExit() {
    return std::shared_ptr<void>(this, [spotlight = Ref(*this)](void*) {
        if (!spotlight) return;
        spotlight->RestoreCells();
        spotlight->FadeScrim(false);
    });
}

void ScoringSpotlight::FadeScrim(bool shown) {
    if (std::exchange(isScrimShown, shown) == shown) return;
    auto& scrim = *WordCompleteScrim;
    if (!scrim.node->IsActive()) scrim.opacity = 0;
    StopTweens(scrim);
    scrim.node->SetActive(true);
    FadeTo(scrim, shown ? 1 : 0, {Part<TurnPace>().Duration(.25)}).OnComplete([shown, node = scrim.node] {
        node->SetActive(shown);
    });
}

void ScoringSpotlight::RestoreCells() {
    for (const auto& tile : std::exchange(highlightedCells, {}))
        if (tile) {
            if (tile->Clues) tile->Clues->Emphasize(ClueCell::Half::Both);
            tile->Lower();
        }
}

void ScoringSpotlight::HighlightCells(std::vector<QuibbletsGameTile*> cells) {
    RestoreCells();
    FadeScrim(true);
    WordCompleteScrim->node->SetAsLastSibling();
    for (auto* tile : cells) {
        tile->Raise();
        highlightedCells.emplace_back(*tile);
    }
}

void ScoringSpotlight::HighlightWord(const game::QuibbletHint& word) {
    const auto& layout = Part<BoardLayout>();
    auto cells = layout.TilesOf(word);
    auto* clue = layout.ClueTileOf(word);
    if (clue) cells.push_back(clue); // raised last, so that its arrow is drawn above the word
    HighlightCells(std::move(cells));
    if (clue) clue->Clues->Emphasize(word.is_vertical() ? ClueCell::Half::Lower : ClueCell::Half::Upper);
}

Vec3 ScoringSpotlight::PositionBeside(const game::QuibbletHint& word) const {
    const auto& layout = Part<BoardLayout>();
    const auto cells = layout.TilesOf(word);
    if (cells.empty()) return Middle();
    const Vec3 first = cells.front()->node->WorldPosition(), last = cells.back()->node->WorldPosition();
    const auto corners = cells.front()->node->WorldCorners();
    const float cellSize = corners[2].x - corners[0].x;
    Vec3 middle = (first + last) * .5f;
    if (!word.is_vertical())
        middle.y += cellSize * 1.1f;
    else
        middle.x += word.col() < Model().State().cols() / 2 ? cellSize * 1.35f : -cellSize * 1.35f;
    return middle;
}

Vec3 ScoringSpotlight::PositionBeside(const QuibbletsGameTile& cell) const {
    const auto corners = cell.node->WorldCorners();
    const bool isLeft = cell.node->WorldPosition().x < Middle().x;
    return {corners[isLeft ? 2 : 0].x, corners[2].y, 0};
}

EndTurnScoreFlyup& ScoringSpotlight::CreateScoreFlyup(Vec3 place) {
    return EndTurnScoreFlyup::Create(*scoreFlyupContainer, place, Part<TurnPace>());
}

void ScoringSpotlight::FlyScore(Vec3 from, EndTurnScoreFlyup::Points points, Ref<Node> to,
                                std::function<void()> onArrival) {
    flights.push_back(FlyScoreAndNotify(&CreateScoreFlyup(from), points, std::move(to), std::move(onArrival)));
}

Task<void> ScoringSpotlight::FlyScoreAndNotify(EndTurnScoreFlyup* flyup, EndTurnScoreFlyup::Points points, Ref<Node> to,
                                               std::function<void()> onArrival) {
    co_await flyup->Play(points, std::move(to));
    onArrival();
}

Task<void> ScoringSpotlight::AwaitFlights() { return AllOf(std::exchange(flights, {})); }

Task<void> ScoringSpotlight::PlayMiddleLabel(std::string text) {
    const auto& pace = Part<TurnPace>();
    const Seconds fadeDuration = pace.Duration(.3), riseDuration = pace.Duration(1.1);
    auto& body = *middleLabel->node;
    middleLabelText->SetText(std::move(text));
    StopTweensWithin(body);
    body.SetActive(true);
    body.SetAnchoredPosition({0, 0});
    body.SetScale(0);
    middleLabel->opacity = 0;
    co_await TweenSequence()
        .Then(ScaleTo(body, 1, {fadeDuration, Ease::OutBack}))
        .With(FadeTo(*middleLabel, 1, {fadeDuration}))
        .With(MoveYTo(body, 100, {riseDuration}))
        .At(riseDuration, FadeTo(*middleLabel, 0, {fadeDuration}))
        .Start();
    body.SetActive(false);
}

void ScoringSpotlight::Reset() {
    RestoreCells();
    flights.clear();
    for (auto* flyup : scoreFlyupContainer->Children()) Destroy(*flyup);
    isScrimShown = false;
    StopTweensWithin(*WordCompleteScrim->node);
    WordCompleteScrim->node->SetActive(false);
    StopTweensWithin(*middleLabel->node);
    middleLabel->node->SetActive(false);
}

} // namespace client
