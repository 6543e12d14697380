#pragma once

#include "match/rules/Match.h"
#include "match/rules/SavedTurnCheck.h"

namespace client {

/// A letter of the turn that is being played: in a slot of the tray, in the trash, or on the board.
struct LocallyPlacedLetter {
    std::string Letter;
    bool InTray = false;
    bool InTrash = false;
    int TrayIndex = 0; // slot in the tray or in the trash
    int BagIndex = 0;
    int Row = 0, Col = 0; // on the board

    bool operator==(const LocallyPlacedLetter&) const = default;
};

/// A letter on the board: one that a power-up has revealed, or a wrong one that the player has placed.
struct LocallyRevealedLetter {
    std::string Letter;
    int Row = 0, Col = 0;
    bool FullReveal = false;

    bool operator==(const LocallyRevealedLetter&) const = default;
};

/// The player's unsubmitted turn. It is saved to a file, so that it survives leaving the match.
struct LocalTurnState {
    std::string MatchId;
    int TurnNumber = 0;
    float TimeRemaining = 0; // seconds
    float TimeTaken = 0;     // seconds; may exceed the time limit if power-ups added time
    bool HasSeenTurnIntro = false;
    /// Whether the match start was logged. It is logged only once, even if the intro is shown again.
    bool HasCountedMatch = false;
    std::vector<LocallyPlacedLetter> LocalLetters;
    std::vector<LocallyRevealedLetter> RevealedLetters;
    std::vector<LocallyRevealedLetter> IncorrectLetters;

    // --- Power-ups that were used in this turn
    bool HasUsedTimeExtend = false, HasUsedSwap = false, HasUsedSuperSwap = false, HasUsedReveal = false;
    bool HasDoneFreeTimeExtend = false; // whether more time was offered in this turn, which happens only once
    bool DidRVTurnExtend = false, DidGratisTurnExtend = false, DidCoinTurnExtend = false, DidPowerUpTurnExtend = false;
    int PowerUpTurnExtendCount = 0;
    bool SuperSwapInProgress = false;
    std::string SuperSwapChosenLetter;
    int StartTurnTimeOverride = 0; // time limit from a video watched before the turn, in seconds; 0 for none
    bool SentEmoji = false;
    /// The board of an online match after letters were dealt or swapped. The service may not have it yet.
    std::shared_ptr<const StoredBoard> Board;
    /// The letters in the tray and the bag before each deal or swap of this turn. A loaded board with one of these sets
    /// of letters is older than `Board`.
    std::vector<std::string> ReplacedLetters;

    /// Returns the state of a new turn, without letters.
    static LocalTurnState Init(const Match& match);
    /// Loads the saved state of the match's current turn, if there is one.
    static std::optional<LocalTurnState> Load(const Match& match);
    static std::expected<LocalTurnState, std::string> Parse(std::string_view text);
    /// Returns the path of the file that stores the match's current turn. Returns none if the match's id and level do
    /// not make a valid file name.
    static std::optional<std::filesystem::path> GetSavePath(const Match& match);

    std::string ToJson() const;
    void Save(const Match& match) const;
    /// Deletes the file that contains the turn of this match.
    static void Remove(const Match& match);

    void AddLetter(std::string letter, int trayIndex) {
        LocalLetters.push_back({.Letter = std::move(letter), .InTray = true, .TrayIndex = trayIndex});
    }
    void AddIncorrectLetter(std::string letter, int row, int col) {
        IncorrectLetters.push_back({std::move(letter), row, col});
    }
    game::SavedTurnFacts Facts() const;
};

} // namespace client
