#pragma once

#include "modes/word_jumble/WordJumbleData.h"
#include "platform/core/Task.h"

namespace client {

struct Features;
void RegisterWordJumble(Features& features);

/// Runs the word jumble: a word a day from Monday to Saturday, and a phrase on Sunday.
class WordJumbleManager : public platform::Object {
public:
    void Init();
    /// Whether the word jumble is available. Returns false once the player has used up the puzzles of all weeks.
    bool IsActive() const;
    /// Starts or resumes today's round and opens its screen. Does nothing if the round is completed.
    platform::Task<void> Play();
    /// Starts or resumes today's round without opening its screen. Returns false if today's round is completed or the
    /// word jumble is unavailable.
    platform::Task<bool> BeginToday();
    bool CanPlayToday() const;
    /// Returns the path of the picture for today's word or phrase. Call this only if IsActive() returns true.
    std::string TodaysPicture() const;

    /// Returns the stored state of the week in which the player last started a round. For the current week, use
    /// game::WordJumbleWeek. In the functions below, the current round is the one that the player started last.
    static const game::WordJumbleState& Week();
    const WordJumbleData::Puzzle& GetPuzzleData() const;
    bool IsPhraseRound() const;
    bool IsRoundCompleted() const;
    /// Returns the word of the current round; null on the day of the phrase.
    const WordJumbleData::Round* GetPuzzleRoundData() const;
    /// Returns the letters that the player has collected for the phrase. A letter is "?" if the player has missed its
    /// word, and empty if the word can still be found.
    std::vector<std::string> GetCompletedRoundLetters() const;
    /// Returns the round whose word contains the letter at this index of GetCompletedRoundLetters.
    int RoundOfLetter(int letterIndex) const;

private:
    WordJumbleData data;
    bool isStarting = false;
};

/// Returns the manager, which must exist.
const WordJumbleManager& Jumble();

} // namespace client
