#pragma once

namespace game {

/// Why something that the players' service was asked for has not happened. Service and game read this one list, so that
/// no number means two things.
enum class Refusal {
    Unknown = 1000,
    NoAnswer = 1001,   // of those that the game finds itself
    Unreadable = 1003, // likewise
    BadToken = 1004,
    ExpiredToken = 1005,
    UnknownAccount = 1006,

    EmailTaken = 1100,
    NoEmail = 1102,
    NoPassword = 1104,
    BadEmail = 1105,
    UnknownEmail = 1108,
    AccountNotFound = 1112,
    NoWayBack = 1113, // the device has lost the key to its account
    AccountDeleted = 1114,
    BadPassword = 1115,
    PasswordChanged = 1116, // the device has the key that went with the old one
    LinkIsOver = 1117,      // for a new password: used, or too old

    UnknownCode = 5001,
    CodeAlreadyClaimed = 5005,
    BadClaim = 5007,

    NameTooShort = 9001,
    NameIsRude = 9002,
    NameTaken = 9003,
    NameChangedTooOften = 9004,
    NameTooLong = 9005,
    NoProfile = 9100, // an answer that should bring one has none

    AlreadyInTeam = 15001,
    TeamIsFull = 15003,
    NotInTeam = 15004,
    LeaderCannotLeave = 15005,
    LevelTooLow = 15006,
    TeamNameTooShort = 15008,
    TeamNameTooLong = 15009,
    TeamNameIsRude = 15010,
    BadEmblem = 15011,
    NotAllowed = 15012,
    RenamedTooOften = 15013,

    TooManyMatches = 16001,
    UnknownMatch = 16002,
    CannotBeChallenged = 16017, // one of the two has blocked the other

    // What the game finds after the service has agreed.
    BuyInFailed = 90010,
    MatchIsOver = 90011,
    GuestStays = 90012, // his game could not be brought along
};

} // namespace game
