#pragma once

#include "match/rules/Match.h"
#include "match/rules/SavedTurnCheck.h"

namespace client {

/// A letter of the turn that is being played: in a slot of the tray, in the trash, or on the board.
struct LocallyPlacedLetter {
    std::string Letter;
    bool InTray = false;
    bool InTrash = false;
    int TrayIndex = 0; // of the slot, in the tray or in the trash
    int BagIndex = 0;
    int Row = 0, Col = 0; // on the board

    bool operator==(const LocallyPlacedLetter&) const = default;
};

/// A cell that a power-up has shown, or a wrong letter on one.
struct LocallyRevealedLetter {
    std::string Letter;
    int Row = 0, Col = 0;
    bool FullReveal = false;

    bool operator==(const LocallyRevealedLetter&) const = default;
};

/// What a player has done in a turn that is not submitted yet. Kept in a file, so that he finds the turn as he left it.
struct LocalTurnState {
    std::string MatchId;
    int TurnNumber = 0;
    float TimeRemaining = 0; // seconds
    float TimeTaken = 0;     // seconds that ran; help may have brought more than he began with
    bool HasSeenTurnIntro = false;
    bool HasCountedMatch = false; // an intro that was left is shown again, but the match has begun only once
    std::vector<LocallyPlacedLetter> LocalLetters;
    std::vector<LocallyRevealedLetter> RevealedLetters;
    std::vector<LocallyRevealedLetter> IncorrectLetters;

    // --- Power-ups that were spent
    bool HasUsedTimeExtend = false, HasUsedSwap = false, HasUsedSuperSwap = false, HasUsedReveal = false;
    bool HasDoneFreeTimeExtend = false; // more time was offered when it had run out; there is no second offer
    bool DidRVTurnExtend = false, DidGratisTurnExtend = false, DidCoinTurnExtend = false, DidPowerUpTurnExtend = false;
    int PowerUpTurnExtendCount = 0;
    bool SuperSwapInProgress = false;
    std::string SuperSwapChosenLetter;
    int StartTurnTimeOverride = 0; // seconds, 0 for none
    bool SentEmoji = false;
    /// Of a match with somebody else, since letters were dealt or exchanged: the service may not have heard of it.
    std::shared_ptr<const KeptBoard> Board;
    /// The letters of the boards that it has replaced. With any others the turn went on elsewhere, on another device.
    std::vector<std::string> ReplacedLetters;

    /// An untouched turn.
    static LocalTurnState Init(const Match& match);
    /// What was saved for the match's present turn, if anything.
    static std::optional<LocalTurnState> Load(const Match& match);
    static std::expected<LocalTurnState, std::string> Parse(std::string_view text);
    /// None for an id that is no file name.
    static std::optional<std::filesystem::path> GetSavePath(const Match& match);

    std::string ToJson() const;
    void Save(const Match& match) const;
    /// The match needs it no longer.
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
