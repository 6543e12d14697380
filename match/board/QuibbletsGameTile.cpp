#include "match/board/QuibbletsGameTile.h"

#include "app/SoundManager.h"
#include "app/util/Culture.h"
#include "match/board/QuibbletsPlaceableLetter.h"
#include "platform/motion/Move.h"
#include "platform/motion/TweenSequence.h"
#include "platform/scene/Description.h"
#include "ui/Icons.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using namespace platform;

namespace {

/// The label colour for one value of a bonus or multiplier.
struct BonusLabelColor {
    int amount;
    Colour colour;
};
constexpr BonusLabelColor multiplierLabelColors[] = {{2, Colour::FromBytes(0x7A, 0x6C, 0xF0)},
                                                     {3, Colour::FromBytes(0xB0, 0x4F, 0xD0)}};
constexpr BonusLabelColor bonusLabelColors[] = {{5, Colour::FromBytes(0x7A, 0x6C, 0xF0)},
                                                {10, Colour::FromBytes(0xB0, 0x4F, 0xD0)}};

Colour GetBonusColor(std::span<const BonusLabelColor> colours, int amount) {
    const auto found = std::ranges::find(colours, amount, &BonusLabelColor::amount);
    return (found == colours.end() ? colours.front() : *found).colour;
}

} // namespace

void QuibbletsGameTile::Describe(Description& d) {
    d.Bind<&QuibbletsGameTile::UnsolvedState, &QuibbletsGameTile::SolvedState,
           &QuibbletsGameTile::SolvedBackgroundImage, &QuibbletsGameTile::WordCompleteHighlight,
           &QuibbletsGameTile::MultiplierGlow, &QuibbletsGameTile::BonusGlow, &QuibbletsGameTile::ItemHighlight,
           &QuibbletsGameTile::LetterLabel, &QuibbletsGameTile::IncorrectLabel, &QuibbletsGameTile::HighlightedLabel,
           &QuibbletsGameTile::MultiplierState, &QuibbletsGameTile::MultiplierLabel, &QuibbletsGameTile::BonusState,
           &QuibbletsGameTile::BonusLabel, &QuibbletsGameTile::AttachmentContainer, &QuibbletsGameTile::RecentBg>();
    d.Optional<&QuibbletsGameTile::OriginState, &QuibbletsGameTile::OriginIcon, &QuibbletsGameTile::ThemeBackground,
               &QuibbletsGameTile::SeasonalState, &QuibbletsGameTile::RevealedState, &QuibbletsGameTile::CheatLabel,
               &QuibbletsGameTile::FTUETileHighlight, &QuibbletsGameTile::TargetEdge, &QuibbletsGameTile::mySolved,
               &QuibbletsGameTile::opponentSolved, &QuibbletsGameTile::nobodysSolved, &QuibbletsGameTile::myLetter,
               &QuibbletsGameTile::opponentLetter, &QuibbletsGameTile::myStyledLetter, &QuibbletsGameTile::myStyledEdge,
               &QuibbletsGameTile::opponentStyledLetter>();
}

void QuibbletsGameTile::SetAsOrigin() { SafeSetActive(OriginState, true); }

void QuibbletsGameTile::SetAsSimpleHint(const game::QuibbletHint& hint, const std::string& locale) {
    Clues = ClueCell::MakeIn(*node);
    Clues->Show(hint.is_vertical() ? nullptr : &hint, hint.is_vertical() ? &hint : nullptr, locale);
}

void QuibbletsGameTile::SetAsSplitHint(const game::QuibbletHint& right, const game::QuibbletHint& down) {
    Clues = ClueCell::MakeIn(*node);
    Clues->Show(&right, &down, "");
}

void QuibbletsGameTile::SetAnswerLetter(std::string answer) {
    letter = std::move(answer);
    LetterLabel->SetText(ToUpper(letter));
    if (CheatLabel) CheatLabel->SetText(ToUpper(letter));
    Refresh();
}

void QuibbletsGameTile::SetTheme(const Colour* colour) {
    if (!ThemeBackground) return;
    ThemeBackground->node->SetActive(colour != nullptr);
    if (colour) ThemeBackground->SetColour(*colour);
}

void QuibbletsGameTile::SetThemeIcon(const std::string& path) {
    SafeSetActive(OriginIcon, true);
    SafeSetSprite(OriginIcon, path);
}

void QuibbletsGameTile::SetAsSolved(Owner owner) {
    const bool isMine = owner == Owner::Me;
    if (const auto& sprite = isMine ? mySolved : owner == Owner::Opponent ? opponentSolved : nobodysSolved)
        SolvedBackgroundImage->sprite = sprite;
    const auto* style = isMine ? myStyle : owner == Owner::Opponent ? opponentStyle : nullptr;
    if (style) SetSprite(*SolvedBackgroundImage, *style);
    LetterLabel->node->SetScale(style ? StyledLetterScale : 1);
    // Styled tiles are pale, so the colour of the letter shows who has placed it. The player's own letters also have an
    // edge, for colour-blind players.
    LetterLabel->SetLook(style && isMine ? FontLook{.edge = myStyledEdge, .edgeWidth = .11f} : FontLook());
    if (style)
        LetterLabel->SetColour(isMine ? myStyledLetter : opponentStyledLetter);
    else
        LetterLabel->SetColour(isMine ? myLetter : opponentLetter);
    Show(Look::Solved);
}

void QuibbletsGameTile::Show(Look newLook) {
    look = newLook;
    Refresh();
}

void QuibbletsGameTile::SetAsIncorrect(std::string_view incorrectLetter) {
    IncorrectLabel->SetText(ToUpper(incorrectLetter));
    Show(Look::Incorrect);
}

void QuibbletsGameTile::SetAsHighlighted(std::string_view suggestion) {
    HighlightedLabel->SetText(ToUpper(suggestion));
    Show(Look::Highlighted);
}

void QuibbletsGameTile::Reveal(bool fullReveal) {
    isRevealed = true;
    isFullyRevealed |= fullReveal;
    Refresh();
}

void QuibbletsGameTile::HideReveal() {
    isRevealed = isFullyRevealed = false;
    Refresh();
}

void QuibbletsGameTile::ToggleCheat(bool on) {
    isCheating = on;
    Refresh();
}

void QuibbletsGameTile::AttachMultiplier(int amount) {
    multiplier = amount;
    MultiplierLabel->SetText("x" + FormatNumber(amount));
    const Colour colour = GetBonusColor(multiplierLabelColors, amount);
    MultiplierGlow->SetColour(colour);
    ItemHighlight->SetColour(colour);
    Refresh();
}

void QuibbletsGameTile::AttachBonus(int amount) {
    bonus = amount;
    BonusLabel->SetText("+" + FormatNumber(amount));
    const Colour colour = GetBonusColor(bonusLabelColors, amount);
    BonusLabel->SetColour(colour);
    BonusGlow->SetColour(colour);
    if (multiplier == 0) ItemHighlight->SetColour(colour);
    Refresh();
}

void QuibbletsGameTile::AttachSeasonal(const game::AssetRef& icon) {
    hasSeasonal = true;
    SafeSetIcon(SeasonalState, icon);
    Refresh();
}

void QuibbletsGameTile::SetAttachedLetter(QuibbletsPlaceableLetter* placed) {
    attachedLetter = placed;
    Refresh();
}

void QuibbletsGameTile::ShowAsTarget(float letterScale) {
    if (!TargetEdge) return;
    TargetEdge->SetScale(letterScale);
    TargetEdge->SetActive(true);
    Raise();
}

void QuibbletsGameTile::EndAsTarget() {
    if (!TargetEdge) return;
    TargetEdge->SetActive(false);
    Lower();
}

void QuibbletsGameTile::Refresh() {
    const bool isOpen = IsLetterCell() && look != Look::Solved;
    const bool showsItems = isOpen && look == Look::Unsolved && !isFullyRevealed;
    UnsolvedState->SetActive(isOpen);
    SolvedState->SetActive(IsLetterCell() && look == Look::Solved);
    IncorrectLabel->node->SetActive(isOpen && look == Look::Incorrect);
    HighlightedLabel->node->SetActive(isOpen && look == Look::Highlighted);
    MultiplierState->SetActive(showsItems && multiplier > 0);
    BonusState->SetActive(showsItems && bonus > 0 && multiplier == 0);
    SafeSetActive(SeasonalState, (showsItems && hasSeasonal) || isSeasonalHopping);
    SafeSetActive(RevealedState, isOpen && isRevealed);
    ItemHighlight->node->SetActive(isOpen && attachedLetter && (multiplier > 0 || bonus > 0));
    if (CheatLabel) CheatLabel->node->SetActive(isOpen && (isCheating || isFullyRevealed));
}

void QuibbletsGameTile::Raise() {
    ++raiseCount;
    node->SetAsLastSibling();
}

void QuibbletsGameTile::Lower() {
    if (--raiseCount > 0 || !node) return;
    IsLetterCell() ? node->SetAsFirstSibling() : node->SetAsLastSibling();
}

Task<void> QuibbletsGameTile::PlayWordComplete(float speed) {
    StopTweens(*SolvedState); // the cell may still be moving for another word
    StopTweens(*WordCompleteHighlight->node);
    SolvedState->SetAnchoredPosition({0, 0});
    WordCompleteHighlight->SetOpacity(0);
    Raise();
    PunchPosition(*SolvedState, {0, 26}, Seconds(.45 / speed), {1, 0});
    const Timing flash{Seconds(.35 / speed)};
    co_await TweenSequence()
        .Then(FadeTo(*WordCompleteHighlight, .55f, flash))
        .Then(FadeTo(*WordCompleteHighlight, 0, flash))
        .Start();
    Lower();
}

Task<void> QuibbletsGameTile::PlayAsOpponentMove(float speed) {
    SetAsSolved(Owner::Opponent);
    RecentBg->node->SetActive(true);
    RecentBg->SetOpacity(0);
    FadeTo(*RecentBg, 1, {Seconds(.2 / speed)});
    Raise();
    SolvedState->SetScale(1.7f);
    PlayClip("LetterSnapOpponent");
    co_await ScaleTo(*SolvedState, 1, {Seconds(.28 / speed), Ease::OutBack});
    Lower();
}

Task<void> QuibbletsGameTile::PlaySeasonalFound() {
    if (!hasSeasonal || !SeasonalState) co_return;
    isSeasonalHopping = true;
    Refresh();
    co_await Wait(std::chrono::milliseconds(1700));
    co_await PunchScale(*SeasonalState->node, {.4f, .4f, 0}, Seconds(.8), {8, .1f});
    isSeasonalHopping = false;
    Refresh();
}

void QuibbletsGameTile::ClearRecentHighlight() { RecentBg->node->SetActive(false); }

void QuibbletsGameTile::ToggleFTUEHighlight(bool on) {
    if (!FTUETileHighlight) return;
    highlightPulse.Stop();
    FTUETileHighlight->SetActive(on);
    auto& group = FTUETileHighlight->GetOrAdd<OpacityGroup>();
    group.opacity = 0;
    if (on)
        highlightPulse =
            FadeTo(group, 1, {.length = Seconds(1.5), .ease = Ease::Linear, .loops = Endless, .backAndForth = true});
}

} // namespace client
