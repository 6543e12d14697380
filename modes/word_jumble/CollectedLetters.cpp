#include "modes/word_jumble/CollectedLetters.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/PlayerPreferencesManager.h"
#include "app/ServiceLocator.h"
#include "app/util/Culture.h"
#include "modes/word_jumble/WordJumbleManager.h"
#include "modes/word_jumble/WordJumbleRules.h"
#include "platform/motion/Move.h"
#include "ui/Payment.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using platform::Seconds;

namespace {
constexpr platform::Time monday = platform::StartOf(std::chrono::sys_days(std::chrono::year(2024) / 1 / 1));

} // namespace

void CollectedLetters::Describe(platform::Description& d) {
    d.Bind<&CollectedLetters::tiles, &CollectedLetters::makePhraseLabel,
           &CollectedLetters::purchaseMissingLetterContainer, &CollectedLetters::purchaseMissingLetterLabel,
           &CollectedLetters::revealCostLabel, &CollectedLetters::OnRevealMissedClicked,
           &CollectedLetters::CloseOffer>();
}

void CollectedLetters::Render() {
    const auto letters = Jumble().GetCompletedRoundLetters();
    std::string lines(letters.size(), 'x');
    // Inserts a space in the middle, where Setup() begins a second line. Words are easier to find in two lines.
    if (Jumble().IsPhraseRound()) lines.insert((lines.size() + 1) / 2, " ");
    tiles->Setup(lines);
    for (int i = 0; i < int(letters.size()); ++i) {
        auto& tile = *tiles->Tiles()[size_t(i)];
        tile.node->SetName("collected" + std::to_string(i));
        tile.SetEnteredLetter(letters[size_t(i)]);
        if (Jumble().IsPhraseRound() && letters[size_t(i)] == "?")
            tile.clicked.Add(*this, [this, i] { OfferMissedLetter(i); });
    }
    const bool hasNone = std::ranges::count(letters, "?") == std::ssize(letters);
    SafeSetText(makePhraseLabel, game::General, hasNone ? "word_jumble_guess_phrase" : "word_jumble_make_phrase");
    SafeSetText(revealCostLabel, FormatNumber(game::WordJumbleTuning(*GameState::Player).reveal_cost()));
    CloseOffer();
    DimUsedLetters(used);
}

void CollectedLetters::DimUsedLetters(std::string letters) {
    used = letters;
    for (const auto& tile : tiles->Tiles()) {
        const size_t position = tile->Letter().empty() ? std::string::npos : letters.find(tile->Letter());
        const bool isUsed = position != std::string::npos;
        if (isUsed) letters.erase(position, tile->Letter().size());
        tile->SetUsed(isUsed);
        tile->node->GetOrAdd<platform::OpacityGroup>().opacity = isUsed ? .5f : 1;
    }
}

std::vector<platform::Node*> CollectedLetters::TilesOf(int round) const {
    std::vector<platform::Node*> roundTiles;
    for (int i = 0; i < int(tiles->Tiles().size()); ++i)
        if (Jumble().RoundOfLetter(i) == round) roundTiles.push_back(tiles->Tiles()[size_t(i)]->node.Get());
    return roundTiles;
}

void CollectedLetters::OfferMissedLetter(int letterIndex) {
    if (Jumble().IsRoundCompleted()) return; // the player has already solved the phrase and needs no more letters
    const bool isOpen = selectedMissedLetterIndex >= 0;
    if (isOpen) tiles->Tiles()[size_t(selectedMissedLetterIndex)]->SetSelected(false);
    selectedMissedLetterIndex = letterIndex;
    auto& tile = *tiles->Tiles()[size_t(letterIndex)];
    tile.SetSelected(true);
    SafeSetText(purchaseMissingLetterLabel, game::General, "word_jumble_missed",
                {{"day", FormatWeekday(monday + std::chrono::days(Jumble().RoundOfLetter(letterIndex)),
                                       ServiceLocator::Preferences->Locale())}});

    // Places the offer above the letter, but keeps it within the screen.
    auto& offer = *purchaseMissingLetterContainer;
    const float maxOffset = (offer.node->Parent()->Size().x - offer.node->Size().x) / 2 - 15;
    const float x = std::clamp(offer.node->Parent()->BoundsOf(*tile.node).Centre().x, -maxOffset, maxOffset);
    if (isOpen)
        platform::MoveXTo(*offer.node, x, {Seconds(.7), platform::Ease::OutCubic});
    else
        offer.node->SetAnchoredPosition({x, offer.node->AnchoredPosition().y});
    offer.interactable = offer.blocksTouches = true;
    platform::FadeTo(offer, 1, {Seconds(.5), platform::Ease::OutCubic});
}

void CollectedLetters::CloseOffer() {
    auto& offer = *purchaseMissingLetterContainer;
    offer.interactable = offer.blocksTouches = false;
    if (selectedMissedLetterIndex < 0) {
        offer.opacity = 0;
        return;
    }
    tiles->Tiles()[size_t(selectedMissedLetterIndex)]->SetSelected(false);
    selectedMissedLetterIndex = -1;
    platform::FadeTo(offer, 0, {Seconds(.5), platform::Ease::OutCubic});
}

platform::Task<void> CollectedLetters::BuyMissedLetter() {
    const int letterIndex = selectedMissedLetterIndex;
    if (letterIndex < 0) co_return;
    PaidOffer offer;
    offer.Price = [letterIndex]() -> std::optional<ResourcePrice> {
        if (Jumble().GetCompletedRoundLetters().at(size_t(letterIndex)) != "?") return std::nullopt;
        return ResourcePrice{game::WordJumbleTuning(*GameState::Player).reveal_cost()};
    };
    offer.Buy = [letterIndex](ResourcePrice price) {
        return std::vector{game::CreateWordJumbleRevealCommand(letterIndex, price.Amount)};
    };
    if (!co_await Pay(std::move(offer))) co_return;
    Render();
    Stats::Count(StatsAction::jumble_reveal);
}

} // namespace client
