#pragma once

namespace game {

/// Error codes of the players' service and the client. They share one list, so that each number has one meaning.
enum class Refusal {
    Unknown = 1000,
    NoAnswer = 1001,   // timeout or no connection, set by the client
    Unreadable = 1003, // invalid response, set by the client
    BadToken = 1004,
    ExpiredToken = 1005,
    UnknownAccount = 1006,

    EmailTaken = 1100,
    NoEmail = 1102,
    NoPassword = 1104,
    BadEmail = 1105,
    UnknownEmail = 1108,
    AccountNotFound = 1112,
    DeviceKeyLost = 1113, // the device has lost its account key
    AccountDeleted = 1114,
    BadPassword = 1115,
    PasswordChanged = 1116,     // the password was changed, which revoked the device's key
    PasswordLinkExpired = 1117, // the link for a new password was used or has expired

    UnknownCode = 5001,
    CodeAlreadyClaimed = 5005,
    BadClaim = 5007,

    NameTooShort = 9001,
    NameIsRude = 9002,
    NameTaken = 9003,
    NameChangedTooOften = 9004,
    NameTooLong = 9005,
    NameHasNumberSign = 9006, // "#" would hide the rest of the name, as it marks a suffix
    NoProfile = 9100,         // the response lacks the profile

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
    TeamRenamedTooOften = 15013,

    TooManyMatches = 16001,
    UnknownMatch = 16002,
    // one of the players has blocked the other, or the opponent was deleted or has too many unanswered challenges
    CannotBeChallenged = 16017,

    // The service does not send the following codes. The client uses them if an action fails after the service has
    // accepted it.
    BuyInFailed = 90010,
    MatchIsOver = 90011,
    GuestSaveNotMoved = 90012, // the guest's save could not be moved to the account
};

} // namespace game
