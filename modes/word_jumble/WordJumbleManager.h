#pragma once

#include "modes/word_jumble/WordJumbleData.h"
#include "platform/core/Task.h"

namespace client {

struct Features;
void RegisterWordJumble(Features& features);

/// Runs the word jumble: the week's words and its phrase.
class WordJumbleManager : public platform::Object {
public:
    void Init();
    /// Whether the word jumble is available. It ends once the player has played all weeks.
    bool IsActive() const;
    /// Starts or resumes today's round, unless it is completed.
    platform::Task<void> Play();
    /// Starts today's round on the screen that is already open. Returns false if there is nothing to play.
    platform::Task<bool> BeginToday();
    bool CanPlayToday() const;
    /// Returns the picture for today's word or phrase. Valid only while IsActive().
    std::string TodaysPicture() const;

    /// Returns the state of the week, with the round that the player began last.
    static const game::WordJumbleState& Week();
    const WordJumbleData::Puzzle& GetPuzzleData() const;
    bool IsPhraseRound() const;
    bool IsRoundCompleted() const;
    /// Returns null in the phrase round.
    const WordJumbleData::Round* GetPuzzleRoundData() const;
    /// Returns the letters that the week's words give, in order: "?" for a missed one, empty for one still to come.
    std::vector<std::string> GetCompletedRoundLetters() const;
    /// Returns the round that gives the letter at `place`.
    int RoundOfLetter(int place) const;

private:
    WordJumbleData data;
    bool isStarting = false;
};

/// Returns the manager, which must exist.
const WordJumbleManager& Jumble();

} // namespace client
