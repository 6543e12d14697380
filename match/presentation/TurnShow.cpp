#include "match/presentation/TurnShow.h"

#include "app/HapticsManager.h"
#include "app/SoundManager.h"
#include "app/util/Culture.h"
#include "app/ViewEventBus.h"
#include "match/board/BoardButtons.h"
#include "match/board/BoardLayout.h"
#include "match/board/QuibbletLetterTray.h"
#include "match/board/QuibbletsGameTile.h"
#include "match/board/QuibbletsPlaceableLetter.h"
#include "match/board/QuibbletsScoreDisplay.h"
#include "match/board/TurnLetters.h"
#include "match/board/TurnLine.h"
#include "platform/devices/Devices.h"
#include "platform/devices/DeviceStore.h"
#include "platform/motion/Move.h"
#include "ui/Loc.h"

namespace client {

using namespace platform;

namespace {

constexpr auto fastForwardKey = "FastForwardEnabled";

bool IsHintOf(const game::QuibbletHint& hint, const game::QuibbletTurnModifierWordCompleted& word) {
    return hint.answer() == word.word() && hint.row() == word.tile_row() && hint.col() == word.tile_col();
}

} // namespace

void TurnShow::Describe(Description& d) {
    d.Bind<&TurnShow::TurnSummary, &TurnShow::TurnSummaryLabel, &TurnShow::WordFlyup, &TurnShow::WordFlyupLabel,
           &TurnShow::FastForwardButton, &TurnShow::FastForwardOnButton, &TurnShow::FastForwardOffButton,
           &TurnShow::OnFastForwardClicked, &TurnShow::OnFastForwardClickedOff>();
}

void TurnShow::OnCreated() {
    Part<TurnLetters>().touched.Add(*this, &TurnShow::ClearRecentHighlights);
    Part<BoardButtons>().hurried.Add(*this, [this] { speed = hurried; });
}

void TurnShow::Reset() {
    speed = usual;
    StopTweensWithin(*TurnSummary->node);
    TurnSummary->node->SetActive(false);
    WordFlyup->node->SetActive(false);
    FastForwardButton->SetActive(false);
    ClearRecentHighlights();
}

void TurnShow::KeepFastForward(bool on) {
    auto& preferences = Devices::Get().store.preferences;
    preferences.SetInt(fastForwardKey, on);
    (void)preferences.Save(); // it counts for this session all the same
    SetFastForward(on);
}

void TurnShow::SetFastForward(bool on) {
    speed = on ? hurried : usual;
    FastForwardOnButton->SetActive(on);
    FastForwardOffButton->SetActive(!on);
}

void TurnShow::ClearRecentHighlights() {
    for (auto* tile : Part<BoardLayout>().Tiles()) tile->ClearRecentHighlight();
}

Task<void> TurnShow::Pause(int milliseconds) {
    // In short pieces, so that a tap also ends the pause in which it comes.
    for (float left = float(milliseconds); left > 0;) {
        const float piece = std::min(left / speed, 50.f);
        left -= piece * speed;
        co_await Wait(std::chrono::milliseconds(std::max(1, int(piece))));
    }
}

Task<void> TurnShow::Announce(std::string text, int milliseconds) {
    StopTweensWithin(*TurnSummary->node);
    TurnSummaryLabel->SetText(std::move(text));
    TurnSummary->node->SetActive(true);
    TurnSummary->opacity = 1;
    TurnSummary->node->SetScale(.7f);
    ScaleTo(*TurnSummary->node, 1, {Seconds(.25 / speed), Ease::OutBack});
    co_await Pause(milliseconds);
}

Task<void> TurnShow::ShowLetters(std::vector<Ref<QuibbletsPlaceableLetter>> right, bool lettersScore) {
    for (const auto& letter : right) {
        if (!letter) continue;
        auto& tile = *Part<BoardLayout>().TileAt(letter->place.cell);
        tile.SetAsSolved(true);
        PlayClip("LetterScoreCorrect");
        WrapErrors(letter->PlayCorrectSequence(speed));
        if (lettersScore) {
            WrapErrors(tile.PlayScoreFlyup(speed));
            Part<QuibbletsScoreDisplay>().TickScoreUp(Played().MyPlayerId(), 1);
        }
        co_await Pause(170);
    }
    if (!right.empty()) co_await Pause(250);
    for (const auto& letter : right) Part<TurnLetters>().Remove(letter);
}

Task<void> TurnShow::ReturnLetters(std::vector<Returned> wrong) {
    for (const auto& [letter, slot] : wrong) {
        if (letter) co_await letter->PlayIncorrectSequence(speed);
        if (!letter) co_return; // the player has left
        co_await Part<TurnLetters>().FlyHome(*letter, slot, speed);
    }
    if (!wrong.empty()) co_await Pause(250);
}

Task<void> TurnShow::ShowWord(std::int64_t player, game::QuibbletTurnModifierWordCompleted word) {
    const int points = word.is_themed() ? 2 * word.len_bonus() : word.len_bonus();
    PlayClip("LetterScoreWordBonus");
    Part<TurnLine>().Add({.kind = game::TurnReason::Word, .points = points, .word = word.word()});
    for (const auto& hint : Played().State().hints()) {
        if (!IsHintOf(hint, word)) continue;
        FloatPoints(hint, points);
        for (auto* tile : Part<BoardLayout>().TilesOf(hint)) {
            WrapErrors(tile->PlayWordComplete(speed));
            co_await Pause(70);
        }
        break;
    }
    Part<QuibbletsScoreDisplay>().TickScoreUp(player, points);
    co_await Pause(650);
}

void TurnShow::FloatPoints(const game::QuibbletHint& word, int points) {
    const auto* clue = Part<BoardLayout>().ClueTileOf(word);
    if (!clue) return;
    Node& flyup = *WordFlyup->node;
    StopTweensWithin(flyup); // of the word before
    WordFlyupLabel->SetText("+" + FormatNumber(points));
    flyup.SetWorldPosition(clue->node->WorldPosition());
    flyup.SetActive(true);
    flyup.SetScale(.5f);
    ScaleTo(flyup, 1, {Seconds(.2 / speed), Ease::OutBack});
    WordFlyup->opacity = 1;
    FadeTo(*WordFlyup, 0, {.length = Seconds(.3 / speed), .ease = Ease::InCubic, .delay = Seconds(.6 / speed)});
}

Task<void> TurnShow::ShowModifier(std::int64_t player, game::QuibbletTurnModifier modifier, int base) {
    const bool isMultiplier = modifier.has_multiplier();
    const game::Cell cell = isMultiplier
                                ? game::Cell{modifier.multiplier().tile_row(), modifier.multiplier().tile_col()}
                                : game::Cell{modifier.bonus().tile_row(), modifier.bonus().tile_col()};
    const int points =
        isMultiplier ? base * (modifier.multiplier().multiplier_amount() - 1) : modifier.bonus().bonus_amount();
    auto* tile = Part<BoardLayout>().TileAt(cell);
    if (!tile || points == 0) co_return;
    PlayClip(isMultiplier ? "LetterScoreMultiplierBonus" : "LetterScoreTileBonus");
    WrapErrors(tile->PlayItemFlyup(speed));
    Part<QuibbletsScoreDisplay>().TickScoreUp(player, points);
    Part<TurnLine>().Add({.kind = isMultiplier ? game::TurnReason::Multiplier : game::TurnReason::Bonus,
                          .points = points,
                          .factor = modifier.multiplier().multiplier_amount()});
    co_await Pause(800);
}

Task<void> TurnShow::DisplayPlayerTurnSequence(game::ScoredTurn scored,
                                               std::vector<Ref<QuibbletsPlaceableLetter>> right,
                                               std::vector<Returned> wrong) {
    const std::int64_t me = Played().MyPlayerId();
    RaiseViewEventLater(game::ScoringSequenceBeganViewEvent());
    SetFastForward(Devices::Get().store.preferences.GetInt(fastForwardKey) > 0);
    FastForwardButton->SetActive(true);
    PlayExpression(HapticsExpression::NotificationSuccess);
    auto& line = Part<TurnLine>();
    line.Begin(me);
    co_await ReturnLetters(std::move(wrong));
    if (scored.letterPoints > 0) line.Add({.kind = game::TurnReason::Letters, .points = scored.letterPoints});
    co_await ShowLetters(right, scored.letterPoints > 0);

    std::vector<game::QuibbletTurnModifier> words, items;
    for (const auto& modifier : scored.turn.modifiers())
        if (modifier.has_word_completed())
            words.push_back(modifier);
        else if (!modifier.has_tray_emptied())
            items.push_back(modifier);
    std::ranges::stable_sort(words, {}, [](const auto& modifier) { return modifier.word_completed().len_bonus(); });
    std::ranges::stable_partition(items, [](const auto& modifier) { return modifier.has_multiplier(); });
    for (const auto& word : words) {
        co_await ShowWord(me, word.word_completed());
    }
    for (const auto& item : items) {
        co_await ShowModifier(me, item, scored.base);
    }
    if (scored.perfect) {
        PlayClip("LetterScoreTrayBonus");
        line.Add({.kind = game::TurnReason::Perfect, .points = game::TrayClearBonus});
        co_await Part<QuibbletLetterTray>().PlayEmptyTrayBonus(
            [scores = Ref(Part<QuibbletsScoreDisplay>()), me] { scores->TickScoreUp(me, 1); }, speed);
        co_await Pause(600);
    }
    co_await Part<QuibbletLetterTray>().AnimateTrashDecrement(speed);
    line.Show(scored.turn);
    co_await Pause(700);
    FastForwardButton->SetActive(false);
    RaiseViewEventLater(game::ScoringSequenceCompletedViewEvent());
}

Task<void> TurnShow::DoBotTurnIntroSequence() {
    return Announce(Loc::alize(game::General, "waiting_for_text_live", {{"screenName", Played().OpponentName()}}),
                    1300);
}

Task<void> TurnShow::DisplayOpponentTurnSequence(game::QuibbletTurn turn) {
    auto& layout = Part<BoardLayout>();
    auto& scores = Part<QuibbletsScoreDisplay>();
    const std::int64_t opponent = Played().OpponentId();
    TurnSummary->node->SetActive(false);
    for (const auto& letter : turn.letters_placed())
        if (auto* tile = layout.TileAt(letter)) tile->SetAsUnsolved();
    for (const auto& letter : turn.letters_placed()) {
        if (auto* tile = layout.TileAt(letter)) WrapErrors(tile->PlayAsOpponentMove(speed));
        co_await Pause(480);
    }
    for (const auto& modifier : turn.modifiers())
        if (modifier.has_word_completed())
            for (const auto& hint : Played().State().hints())
                if (IsHintOf(hint, modifier.word_completed()))
                    for (auto* tile : layout.TilesOf(hint)) WrapErrors(tile->PlayWordComplete(speed));
    auto& line = Part<TurnLine>();
    line.Begin(opponent);
    for (const auto& reason : game::ReasonsOf(turn)) {
        if (reason.points <= 0) continue;
        PlayClip("LetterScoreCorrect");
        line.Add(reason);
        scores.TickScoreUp(opponent, reason.points);
        co_await Pause(350);
    }
    line.Show(turn);
    co_await Pause(500);
    scores.SyncScore(); // his letters stay lit until the player takes one of his own
    RaiseViewEventLater(game::OpponentScoringSequenceCompletedViewEvent());
}

} // namespace client
