#pragma once

#include "backend/RuleHistory.h"
#include "backend/Secrets.h"
#include "protocol/Limits.h"
#include "protocol/Refusal.h"

#include <boost/json.hpp>

#include <expected>
#include <functional>

namespace backend {

namespace json = boost::json;

using game::Refusal;
namespace Limits = game::Limits;

struct Settings {
    std::filesystem::path folder;  ///< where the service keeps its data
    std::string publicName;        ///< host name for remote players, who connect with TLS; empty: local players only
    std::filesystem::path content; ///< files to publish; empty: none
    json::object discovery;        ///< the game's configuration, which clients download at start
    json::object promoCodes;       ///< rewards by promotion code
    json::object community;        ///< rules and rewards of leagues, events and teams; what is missing is switched off
    std::filesystem::path levels;  ///< folder with boards for clients that request one, by difficulty
    json::object rewarded;         ///< partners' offers and how they are paid out; empty: there are none
    std::string signingSalt;       ///< secret shared with the game, to check signatures of requests; empty: no check
    std::string helpSalt;          ///< secret shared with the game, to sign rewards for help in teams
    bool isOnDemand = false;       ///< runs only while a game does; its down time does not extend match deadlines
    std::filesystem::path outbox;  ///< file for mails and push notifications, one per line; empty: they are dropped
    bool isTrial = false;          ///< tests may set the clock, make actions fail and sign in as "test:NAME"
    Int tokenLife = 30 * 24 * 60 * 60;
};

struct Caller {
    Id account = 0, player = 0;
};

/// Maximum bytes by which the data grow per client address and day, so that strangers cannot fill the disk.
constexpr Int dailyBytesPerAddress = 1 << 30;

/// Daily quotas per client address, so that strangers cannot use up what all players share.
class DailyQuotas {
public:
    /// Uses `amount` of the client's daily quota, which is `limit`. Returns false if too little is left.
    bool Take(std::string_view clientAddress, Int amount, Int limit);

private:
    Int today = 0;
    std::map<std::string, Int> usedByAddress;
};

/// A notification for a connected player, or for everybody in a chat room if `to` is 0.
struct Notification {
    Id to = 0;
    json::object message;
    std::string roomToLeave;  ///< the room that the player has to leave
    bool endsSession = false; ///< the session has ended: closes the player's connections
};

/// The state that all actions share.
struct ServiceContext {
    static constexpr std::string_view signingKey = "signing key";

    explicit ServiceContext(Settings settings);

    /// The game's time. In a trial it may differ from the device's.
    Int Now() const { return DeviceNow() + clockOffset; }
    static Int DeviceNow();
    /// The device's time without the service's down time. The records of answered requests expire by this clock, since
    /// clients can retry only while the service runs.
    Int UptimeClock() const { return DeviceNow() - downTime; }
    /// Sets the clock for tests, which then run the same on every day.
    static void SetTestDate(Int now);
    /// Adopts the owner's changes to the rules.
    void AdoptRules() { ruleHistory.Adopt(settings, data, Now()); }
    std::string EnsureSetting(std::string_view name, const std::function<std::string()>& createValue);
    /// Restores the signing key after it was lost with damaged data, so that players stay signed in.
    void RestoreSigningKey() {
        EnsureSetting(signingKey, [this] { return signer.Key(); });
    }
    /// The URL of the service for "http" or "ws", without a trailing slash.
    std::string ServiceUrl(std::string_view protocol) const;
    /// Takes the bytes from the client address's daily quota. Returns false if too little is left. Turns may use twice
    /// as much as saves, since a player who cannot move loses the match.
    bool TakeStorageQuota(std::string_view clientAddress, Int bytes, bool isSave = false);
    void AddToOutbox(json::object line) { mails.push_back(std::move(line)); }
    /// Sends the queued notifications and mails after a commit. DropNotifications removes them after a rollback.
    void SendNotifications();
    void DropNotifications();

    Settings settings;
    Database data;
    RuleHistory ruleHistory{data};
    Signer signer;
    Int clockOffset = 0;
    Int downTime = 0;    ///< total down time in seconds, without breaks of less than an hour
    std::string address; ///< host and port at which clients reach the service
    std::vector<Notification> notifications;
    std::vector<json::object> mails;
    struct WrongGuesses {
        int wrong = 0; ///< wrong guesses in a row
        Int lastTime = 0;
        std::map<std::string, int> wrongByAddress;
    };
    std::map<Id, WrongGuesses> passwordGuesses; ///< by account
    /// Device and start time of the latest session, by player.
    std::map<Id, std::pair<std::string, Int>> lastSessionStarts;
    /// Send times of password mails, by account. Key 0 has those of all new accounts together.
    std::map<Id, std::vector<Int>> passwordMails;
    std::function<void(const Notification&)> deliverNotification; ///< delivers a notification; empty without a chat
    std::size_t connectedPlayers = 0;
    std::set<Id> piecesInUse;    ///< pieces of blobs that are being written
    Id lastWipedPiece = 0;       ///< the last free piece that WipeFreePiece overwrote
    bool restartsWiping = false; ///< an account was deleted, so WipeFreePiece starts again from the first piece
    DailyQuotas unverifiedMails, storageQuotas;
};

/// Default limits for what players send: bytes of a text, entries of a list. Thousands of numbers up
/// to `maxNumber` add up without overflow.
constexpr std::size_t maxText = 16 << 10, maxList = 1000;
constexpr std::size_t maxPushText = 500; ///< maximum bytes of a push notification
constexpr Int maxNumber = 1'000'000'000'000;

/// A request. The caller's ids are 0 for actions that require no sign-in.
struct Call {
    ServiceContext& context;
    const json::object& body;
    Caller caller;
    Id app = 0;
    std::string_view clientAddress; ///< the client's address; empty: unknown

    Database& Data() const { return context.data; }
    Int Now() const { return context.Now(); }
    /// Each returns a member of the request; empty, 0 or false if it is missing or has another type.
    std::string Text(std::string_view name, std::size_t limit = maxText) const;
    Int Number(std::string_view name) const;
    /// Returns the number, clamped to the range from 0 to `max`.
    Int Amount(std::string_view name, Int max) const { return std::clamp(Number(name), Int(0), max); }
    bool Flag(std::string_view name) const;
    std::vector<Id> Numbers(std::string_view name) const;
    const json::object& Object(std::string_view name) const;
};

/// Serialises an answer. Replaces invalid UTF-8, for which clients would reject the whole text.
std::string ToJson(const json::value& value);
/// Parses JSON from a player. Returns null if it is malformed, or made so that parsing it would take long.
json::value ParseUntrustedJson(std::string_view text, json::storage_ptr memory = {});
/// Parses JSON that the service has stored. If it is damaged, throws, and the file is repaired before the next request.
json::value ParseStoredJson(Database& data, std::string_view text);
/// Returns a text member, cut to `limit` bytes between two characters; empty if it is missing.
std::string TextOf(const json::object& object, std::string_view name, std::size_t limit = std::string::npos);
Int NumberOf(const json::object& object, std::string_view name);
/// Reads a number from a player, clamped to `maxNumber`.
Int ClampedNumberOf(const json::object& sent, std::string_view name);
/// Reads a delay in seconds, clamped to the range from 0 to 30 days.
Int DelayOf(const json::object& object, std::string_view name);
bool FlagOf(const json::object& object, std::string_view name);

enum class Needs { NoSignIn, Account, Player };

/// The id of what an action has created or changed, for its answer.
using ChangeResult = std::expected<Id, Refusal>;
using Answer = std::expected<json::object, Refusal>;

/// An action changes something, then builds its answer from the stored state. For a repeated request only the answer is
/// built again.
struct Action {
    Needs needs = Needs::Player;
    std::function<ChangeResult(const Call&)> change;
    std::function<Answer(const Call&, Id changedId)> answer;
    /// Repeated requests run `change` again, as they must authenticate again.
    bool runsOnRetry = false;
};

/// Actions by path and names, such as "Social/Match/PassTurn".
using Actions = std::map<std::string, Action, std::less<>>;

inline Answer EmptyAnswer(const Call&, Id) { return json::object(); }
inline std::unexpected<Refusal> Refuse(Refusal reason) { return std::unexpected(reason); }

} // namespace backend
