#pragma once

#include "modes/word_jumble/WordJumbleData.h"
#include "platform/core/Task.h"

namespace client {

struct Features;
void RegisterWordJumble(Features& features);

/// The word jumble of the week: its words and its phrase.
class WordJumbleManager : public platform::Object {
public:
    void Init();
    /// Whether home offers it. A player who has met all weeks sees it no more.
    bool IsActive() const;
    /// Begins today's round, or goes on with it. One that is completed stays closed.
    platform::Task<void> Play();
    /// Begins today's round on a page that is open already. False when there is nothing to play.
    platform::Task<bool> BeginToday();
    bool CanPlayToday() const;
    /// What tells today's word, or the phrase; for a mode that is active.
    std::string TodaysPicture() const;

    /// The week and the round that the player has begun last.
    static const game::WordJumbleState& Week();
    const WordJumbleData::Puzzle& GetPuzzleData() const;
    bool IsPhraseRound() const;
    bool IsRoundCompleted() const;
    /// Null in the phrase round.
    const WordJumbleData::Round* GetPuzzleRoundData() const;
    /// The letters that the week's words give, in their order: "?" for one that was missed, nothing for one to come.
    std::vector<std::string> GetCompletedRoundLetters() const;
    /// The round that gives the letter at that place.
    int RoundOfLetter(int place) const;

private:
    WordJumbleData data;
    bool isStarting = false;
};

/// For code that runs only while there is one.
const WordJumbleManager& Jumble();

} // namespace client
