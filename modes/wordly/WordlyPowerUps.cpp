#include "modes/wordly/WordlyPowerUps.h"

#include "app/GameState.h"
#include "content/KnownETs.h"
#include "modes/wordly/WordlyCommands.h"
#include "state/RandomManager.h"

namespace client {

using game::WordlyLetterState;
namespace KnownETs = game::KnownETs;

namespace {

constexpr int lettersToRemove = 2;

/// Removes a random element and returns it. Uses the random generator of the player's record.
template <class T> T TakeRandom(std::vector<T>& from) {
    const int index = GameState::Player->Get<game::RandomManager>().RollExclusive(0, int(from.size()));
    T drawn = std::move(from[index]);
    from.erase(from.begin() + index);
    return drawn;
}

std::vector<int> HiddenPositions(const WordlyActiveBoardWord& word) {
    std::vector<bool> isKnown(word.word.size());
    if (const auto* state = WordlyManager::FindWordState(word)) {
        for (const auto& guess : state->guesses())
            for (size_t i = 0; i < std::min(guess.size(), isKnown.size()); ++i)
                if (guess[i] == word.word[i]) isKnown[i] = true;
        for (const auto& shown : state->shown_letters())
            if (shown.letter_index() >= 0 && shown.letter_index() < int(isKnown.size()))
                isKnown[shown.letter_index()] = true;
    }
    std::vector<int> positions;
    for (int i = 0; i < int(isKnown.size()); ++i)
        if (!isKnown[i]) positions.push_back(i);
    return positions;
}

/// Returns the keyboard letters whose state the player does not know yet. If `isInWord` is true, returns those that
/// occur in the word, else those that do not.
std::vector<std::string> UnknownLetters(bool isInWord, const WordlyActiveBoardWord& word, const KnownLetters& known,
                                        const std::vector<std::string>& keys) {
    std::vector<std::string> letters;
    for (const auto& key : keys)
        if (!known.contains(key) && word.word.contains(key) == isInWord) letters.push_back(key);
    return letters;
}

} // namespace

bool CanWordlyPowerUpHelp(int powerUpEtid, const WordlyActiveBoardWord& word, const KnownLetters& known,
                          const std::vector<std::string>& keys) {
    if (powerUpEtid == KnownETs::WordlyPowerupShow) return !HiddenPositions(word).empty();
    return !UnknownLetters(powerUpEtid == KnownETs::WordlyPowerupHighlight, word, known, keys).empty();
}

std::vector<game::PlayerCommand> WordlyPowerUpEffect(int powerUpEtid, const WordlyActiveBoardWord& word,
                                                     const KnownLetters& known, const std::vector<std::string>& keys) {
    std::vector<game::PlayerCommand> effect;
    if (powerUpEtid == KnownETs::WordlyPowerupShow) {
        auto positions = HiddenPositions(word);
        const auto* state = WordlyManager::FindWordState(word);
        if (!positions.empty() && state)
            effect.push_back(game::CreateWordlySetShownLetterCommand(word.gameBoardEtid, word.dateOffset,
                                                                     TakeRandom(positions), state->guesses_size()));
        return effect;
    }
    const bool isHighlight = powerUpEtid == KnownETs::WordlyPowerupHighlight;
    auto letters = UnknownLetters(isHighlight, word, known, keys);
    for (int i = 0; i < (isHighlight ? 1 : lettersToRemove) && !letters.empty(); ++i)
        effect.push_back(game::CreateWordlySetPowerUpLetterStateCommand(
            word.gameBoardEtid, word.dateOffset, TakeRandom(letters),
            int(isHighlight ? WordlyLetterState::InWord : WordlyLetterState::NotUsed)));
    return effect;
}

} // namespace client
