#include "modes/wordly/WordlyPowerUps.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "modes/wordly/WordlyCommands.h"
#include "state/RandomManager.h"
#include "state/ResourceConversion.h"
#include "state/Resources.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using game::WordlyLetterState;
namespace KnownETs = game::KnownETs;

namespace {

constexpr int lettersToRemove = 2;

/// Takes one out of the list, by the player's own dice.
template <class T> T Draw(std::vector<T>& from) {
    const int index = GameState::Player->Get<game::RandomManager>().RollExclusive(0, int(from.size()));
    T drawn = std::move(from[index]);
    from.erase(from.begin() + index);
    return drawn;
}

std::vector<int> HiddenPlaces(const WordlyActiveBoardWord& word) {
    std::vector<bool> isKnown(word.word.size());
    if (const auto* state = WordlyManager::FindWordState(word)) {
        for (const auto& guess : state->guesses())
            for (size_t i = 0; i < std::min(guess.size(), isKnown.size()); ++i)
                if (guess[i] == word.word[i]) isKnown[i] = true;
        for (const auto& shown : state->shown_letters())
            if (shown.letter_index() >= 0 && shown.letter_index() < int(isKnown.size()))
                isKnown[shown.letter_index()] = true;
    }
    std::vector<int> places;
    for (int i = 0; i < int(isKnown.size()); ++i)
        if (!isKnown[i]) places.push_back(i);
    return places;
}

} // namespace

std::vector<game::PlayerCommand> WordlyPowerUpEffect(int powerUpEtid, const WordlyActiveBoardWord& word,
                                                     const KnownLetters& known, const std::vector<std::string>& keys) {
    std::vector<game::PlayerCommand> effect;
    if (powerUpEtid == KnownETs::WordlyPowerupShow) {
        auto places = HiddenPlaces(word);
        const auto* state = WordlyManager::FindWordState(word);
        if (!places.empty() && state)
            effect.push_back(game::CreateWordlySetShownLetterCommand(word.gameBoardEtid, word.dateOffset, Draw(places),
                                                                     state->guesses_size()));
        return effect;
    }
    const bool marks = powerUpEtid == KnownETs::WordlyPowerupHighlight;
    std::vector<std::string> letters;
    for (const auto& key : keys)
        if (!known.contains(key) && word.word.contains(key) == marks) letters.push_back(key);
    for (int i = 0; i < (marks ? 1 : lettersToRemove) && !letters.empty(); ++i)
        effect.push_back(game::CreateWordlySetPowerUpLetterStateCommand(
            word.gameBoardEtid, word.dateOffset, Draw(letters),
            int(marks ? WordlyLetterState::InWord : WordlyLetterState::NotUsed)));
    return effect;
}

std::optional<ResourcePrice> WordlyPowerUpPrice(int powerUpEtid, int boardEtid) {
    const auto& player = *GameState::Player;
    const auto now = GameTime::Now();
    if (game::GetResourceValue(player, powerUpEtid, now) > 0) return ResourcePrice{1, powerUpEtid};
    const auto offer = game::GetResourceOffer(player, powerUpEtid, 1, now, KnownETs::Coins);
    if (!offer) return std::nullopt;
    const auto* variant = game::WordlyVariant(player, now);
    const int price = offer->CurrencyToPayAmount + (variant ? variant->cost_increase() : 0);
    return ResourcePrice{ServiceLocator::WordlyManager->IsHardMode(boardEtid) ? 2 * price : price};
}

void WordlyPowerUpButton::Show(int powerUpEtid, int boardEtid) const {
    const auto price = WordlyPowerUpPrice(powerUpEtid, boardEtid);
    const bool isOwned = price && price->Etid == powerUpEtid;
    const int shown = isOwned ? game::GetResourceValue(*GameState::Player, powerUpEtid, GameTime::Now())
                      : price ? price->Amount
                              : 0;
    SafeSetText(amountText, std::to_string(shown));
    SafeSetActive(coinIcon, !isOwned);
}

} // namespace client
